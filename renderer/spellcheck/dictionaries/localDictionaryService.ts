/*
 * Sends the host the dictionaries to copy or to delete. Both methods return without a request when
 * the environment does not use local copies, so callers need not check that themselves. A failed
 * request rejects, and the caller must handle it.
 */
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { spellLanguages } from "../../model/environment/spellLanguages.ts";
import type { AddedDictionary, DictionarySource } from "../../model/records/types.ts";
import { httpClient } from "../../services/httpClient.ts";

const path = "/api/hunspell-dics/";

/** Has the host keep its own copies of the dictionaries that the user added. */
export const localDictionaryService = {
  async setDic(language: AddedDictionary): Promise<void> {
    if (!appEnvironment.downloadAndUsingLocalDic()) return;
    await httpClient.httpPost(path, createRequest(language));
  },

  async deleteDic(language: AddedDictionary): Promise<void> {
    if (!appEnvironment.downloadAndUsingLocalDic()) return;
    await httpClient.httpDelete(path, { id: language.id, dic: language.dic });
  },
};

function createRequest({ dic, id, lang }: AddedDictionary): {
  readonly id: string;
  readonly dic: DictionarySource | undefined;
} {
  // Other sources already carry their paths and go out unchanged, as does a language without a
  // source.
  if (dic?.sourceType !== "tv-url") return { id, dic };
  const resolve = (extension: ".dic" | ".aff") =>
    spellLanguages.resolveTolvaneDicUrl(appEnvironment.getDictionaryHost(), lang, extension);
  // A "tv-url" source has empty paths in the record, so the request gets the computed ones. They
  // go into a copy, and the record itself stays as it was.
  return { id, dic: { ...dic, dicUrl: resolve(".dic"), affUrl: resolve(".aff") } };
}
