/*
 * Keeps dictionaries on disk, one folder for each id, with `data.dic`, `data.aff` and the record
 * `data.json`. An update compares the addresses it is sent with those in the record, fetches what
 * differs under temporary names, renames it into place and writes the record last. The record thus
 * vouches for the two files beside it. Web downloads follow redirects by hand and are limited in
 * time, size and number of hops. Reading a file needs only id and type and doesn't consult the
 * record.
 */
import { randomUUID } from "node:crypto";
import { constants, createWriteStream, existsSync } from "node:fs";
import { copyFile, mkdir, readFile, rename, rm } from "node:fs/promises";
import { join } from "node:path";
import { Readable } from "node:stream";
import { pipeline } from "node:stream/promises";
import { writeFileSafely } from "./fileWriting.ts";
import { log } from "./log.ts";

/**
 * In bytes, for each file, counted as they arrive.
 */
const largestDownload = 200_000_000;
/**
 * In milliseconds: ten minutes for one file, with all its redirects and the transfer itself.
 */
const longestDownload = 10 * 60_000;
/**
 * Five redirects allow six requests, as the loop in `download` runs from 0 to 5.
 */
const mostRedirects = 5;

/** As the page sends it; `data.json` keeps it with whatever else it holds. */
interface DictionaryRequest {
  readonly id: string;
  readonly dic: {
    /**
     * Only `fs` is treated differently: its addresses are local paths. The other two both mean web
     * addresses.
     */
    readonly sourceType: "tv-url" | "url" | "fs";
    readonly dicUrl: string;
    readonly affUrl: string;
  };
}

interface HunspellDicStoreOptions {
  readonly userDataPath: string;
  /** Whether the user chose this file in a dialog: the page may name no other. */
  isChosenFile(path: string): boolean;
}

/**
 * The dictionaries that the user added, each copied once into a folder of its own, from where the
 * spell checker reads it without a network.
 */
export class HunspellDicStore {
  private readonly options: HunspellDicStoreOptions;

  constructor(options: HunspellDicStoreOptions) {
    this.options = options;
  }

  async handleGetHunspellDic(query: URLSearchParams): Promise<Buffer> {
    const resourceType = query.get("resourceType");
    if (resourceType !== "dic" && resourceType !== "aff") {
      throw new Error("The resource type must be dic or aff.");
    }
    try {
      return await readFile(this.resolvePath(query.get("dicId") ?? "", resourceType));
    } catch (error) {
      // Only a missing file gets the text below; an id that isn't valid or a failed read passes
      // through unchanged.
      if ((error as NodeJS.ErrnoException).code !== "ENOENT") throw error;
      throw new Error(`${resourceType} is not existed`);
    }
  }

  /**
   * Both files are fetched beside the old ones and change places with them only when they are
   * whole. `data.json` is away in between: should the host end there, the next update finds it
   * missing and fetches everything.
   */
  async handleUpdateDic(body: unknown) {
    const request = readRequest(body);
    const recordPath = this.resolvePath(request.id, "json");
    await mkdir(this.resolvePath(request.id, "folder"), { recursive: true });
    const stored = await this.readStored(request.id);
    // Without a complete earlier copy both stored addresses are undefined, which equals no text,
    // so both files are fetched.
    const files = [
      { kind: "dic", address: request.dic.dicUrl, storedAddress: stored?.dic.dicUrl },
      { kind: "aff", address: request.dic.affUrl, storedAddress: stored?.dic.affUrl },
    ] as const;
    const fetched = files
      .filter(({ address, storedAddress }) => address !== storedAddress)
      .map(({ kind, address }) => {
        const path = this.resolvePath(request.id, kind);
        // The random ending keeps two updates of one id from writing to the same file. Staying in
        // the same folder makes the later step a plain rename.
        return { address, path, temporary: `${path}.${randomUUID()}` };
      });
    try {
      // Waits for both downloads even when one fails. With `Promise.all` the clean-up below could
      // run while the other was still writing, and its file would stay.
      const results = await Promise.allSettled(
        fetched.map(({ address, temporary }) => this.downloadToFile(request, address, temporary)),
      );
      const failure = results.find((result) => result.status === "rejected");
      if (failure) throw failure.reason;
      if (fetched.length > 0) await rm(recordPath, { force: true });
      for (const { temporary, path } of fetched) await rename(temporary, path);
    } finally {
      // Files that were renamed are no longer there under these names; `force` keeps that from
      // being an error.
      await Promise.all(fetched.map(({ temporary }) => rm(temporary, { force: true })));
    }
    // Reached only when both files are in place. It runs even if nothing was fetched, so other
    // fields of the body are brought up to date.
    writeFileSafely(recordPath, JSON.stringify(body));
  }

  /** Documents may still name the dictionary, so its files stay. */
  async handleDeleteDic() {}

  private async downloadToFile(request: DictionaryRequest, address: string, target: string) {
    if (request.dic.sourceType === "fs") {
      if (!this.options.isChosenFile(address)) {
        throw new Error("Dictionary files have to be chosen in the file dialog.");
      }
      // A copy is kept, so the user's own file may move or vanish later. The flag makes the copy
      // fail if the target is already there.
      await copyFile(address, target, constants.COPYFILE_EXCL);
      return;
    }
    await download(address, target);
    log.info("The file is finished downloading.");
  }

  /**
   * Paths inside the store are all built here, so the id is checked on every use. Letters, digits,
   * `_` and `-` may stand anywhere and dots only after the first character: `my-id.2` passes, `..`
   * and `a/b` don't.
   */
  private resolvePath(id: string, kind: "folder" | "dic" | "aff" | "json"): string {
    // The id becomes the name of a folder.
    if (!/^[\w-][\w.-]*$/.test(id)) throw new Error("The dictionary's id is not valid.");
    const folder = join(this.options.userDataPath, "hunspell-dics", id);
    return kind === "folder" ? folder : join(folder, `data.${kind}`);
  }

  private async readStored(id: string): Promise<DictionaryRequest | undefined> {
    const kinds = ["json", "dic", "aff"] as const;
    // A record that lacks one of its files counts as nothing stored, which makes the update fetch
    // both.
    if (!kinds.every((kind) => existsSync(this.resolvePath(id, kind)))) return undefined;
    return readRequest(JSON.parse(await readFile(this.resolvePath(id, "json"), "utf8")));
  }
}

/**
 * Checks the fields that are used here and returns the same object, with whatever else it holds.
 * The form of the id is left to `resolvePath`.
 */
function readRequest(body: unknown): DictionaryRequest {
  const request = body as DictionaryRequest | null;
  const dic = request?.dic;
  const isValid =
    typeof request?.id === "string" &&
    typeof dic?.dicUrl === "string" &&
    typeof dic.affUrl === "string" &&
    ["tv-url", "url", "fs"].includes(dic.sourceType);
  if (!isValid) throw new Error("The dictionary request is not valid.");
  return request;
}

async function download(address: string, target: string) {
  const signal = AbortSignal.timeout(longestDownload);
  let url = new URL(address);
  for (let redirects = 0; redirects <= mostRedirects; redirects++) {
    // Tested in every round, so a redirect can't lead to another protocol either.
    if (url.protocol !== "http:" && url.protocol !== "https:") {
      throw new Error(`${url} is no web address.`);
    }
    // With `manual` each redirect comes back to this loop, where it is counted and its address
    // checked.
    const response = await fetch(url, { redirect: "manual", signal });
    const next = response.headers.get("location");
    if (response.status >= 300 && response.status < 400 && next) {
      // Nobody reads the body of a redirect; cancelling it frees the connection.
      await response.body?.cancel();
      url = new URL(next, url);
      continue;
    }
    if (!response.ok || !response.body) throw new Error(`${url} answered ${response.status}.`);
    // An error in one stage ends the others and rejects; the part already written is removed by
    // `handleUpdateDic`. `wx` refuses a target that exists.
    await pipeline(
      Readable.fromWeb(response.body as import("node:stream/web").ReadableStream),
      limitSize,
      createWriteStream(target, { flags: "wx" }),
    );
    return;
  }
  throw new Error(`${address} leads on too often.`);
}

/**
 * Counts what really arrives, so it doesn't depend on a length that the server announces. The
 * total is tested before a chunk is passed on, so no more than the limit reaches the disk.
 */
async function* limitSize(chunks: AsyncIterable<Uint8Array>) {
  let size = 0;
  for await (const chunk of chunks) {
    size += chunk.length;
    if (size > largestDownload) throw new Error("The dictionary is too large.");
    yield chunk;
  }
}
