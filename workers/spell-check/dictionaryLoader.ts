/*
 * Works out where the affix file and the word list of a language are, downloads both at once and
 * returns their raw bytes. The address depends on whether the language is a plain code or a record
 * with its own dictionary, and on whether local copies are used. While the bodies come in, each
 * chunk is reported to the caller, which can add up both files. Any failure rejects the whole
 * load.
 */
import { spellLanguages } from "../../renderer/model/environment/spellLanguages.ts";
import type { SpellCheckInit } from "../../renderer/spellcheck/types.ts";

export type DictionaryFile = "aff" | "dic";
export type DictionaryFiles = Readonly<Record<DictionaryFile, Uint8Array>>;

type OnProgress = (
  file: DictionaryFile,
  progress: { readonly loaded: number; readonly total: number },
) => void;

/** Fetches the two files of a language's dictionary. */
export const dictionaryLoader = {
  async load(init: SpellCheckInit, onProgress: OnProgress): Promise<DictionaryFiles> {
    const fetchOne = (file: DictionaryFile) =>
      requestDicResource(dictionaryLoader.resolveDicPath(init, file), (loaded, total) =>
        onProgress(file, { loaded, total }),
      );
    const [aff, dic] = await Promise.all([fetchOne("aff"), fetchOne("dic")]);
    return { aff, dic };
  },

  // The order of the cases counts: a dictionary from the file system is refused first unless it is
  // local, then any local one goes by its id, and only then do addresses on other hosts come into
  // question.
  resolveDicPath(init: SpellCheckInit, file: DictionaryFile): string {
    const { dictionaryHost, downloadAndUsingLocalDic: isLocal, language } = init;
    if (typeof language === "string") {
      return isLocal
        ? `/dynamic-resources/${encodeURIComponent(language)}/index.${file}`
        : spellLanguages.resolveTolvaneDicUrl(dictionaryHost, language, `.${file}`);
    }
    const { dic, id, lang, type } = language;
    if (dic?.sourceType === "fs" && !isLocal) {
      throw new Error(
        "Spellcheck Dictionary was added from Offline version by owner, which is not available for Online Version",
      );
    }
    // Of a local dictionary the host has a copy, which it finds by the id.
    if (isLocal) return `/hunspell-dics?${new URLSearchParams({ dicId: id, resourceType: file })}`;
    if (type === "preset-lang" && dic?.sourceType === "tv-url") {
      return spellLanguages.resolveTolvaneDicUrl(dictionaryHost, lang, `.${file}`);
    }
    // Reads `affUrl` or `dicUrl`.
    const address = dic?.[`${file}Url`];
    if (!address) throw new Error("not supported");
    return address;
  },
};

async function requestDicResource(
  address: string,
  onProgress: (loaded: number, total: number) => void,
): Promise<Uint8Array> {
  // fetch rejects only when no response comes at all; an error status such as 404 arrives as a
  // response and is caught below.
  const response = await fetch(address).catch(() => {
    throw new Error(`NetworkError for: ${address}`);
  });
  if (!response.ok || !response.body) {
    // The status text can be empty, as with HTTP/2; then the number stands in.
    throw new Error(`${response.statusText || response.status} : ${response.url}`);
  }
  // Without the header this is Number(null), which is 0.
  const announced = Number(response.headers.get("content-length"));
  const chunks: Uint8Array[] = [];
  let loaded = 0;
  const reader = response.body.getReader();
  for (let part = await reader.read(); !part.done; part = await reader.read()) {
    chunks.push(part.value);
    loaded += part.value.length;
    // Keeps the total from falling below what has come in. A compressed body may announce 100
    // bytes and unpack to 250: then the total is 250.
    onProgress(loaded, Math.max(loaded, announced));
  }
  return new Uint8Array(await new Blob(chunks as BlobPart[]).arrayBuffer());
}
