/*
 * Runs the store against a local web server and a temporary folder, so downloads, redirects and
 * renames really happen. The server notes every path it is asked for in `asked`, which is emptied
 * before each test and shows what was fetched. `update` and `read` call the store with short
 * arguments. Both tests share one store and folder and stay apart by using different ids.
 */
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import http from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { HunspellDicStore } from "./hunspellDicStore.ts";

const userDataPath = mkdtempSync(join(tmpdir(), "dictionaries-"));
const chosenFile = join(userDataPath, "chosen.aff");
const store = new HunspellDicStore({ userDataPath, isChosenFile: (path) => path === chosenFile });

let asked: string[] = [];
/**
 * A path without a case of its own answers with a text that names it, so the content of a file
 * tells which address it came from.
 */
const server = http.createServer((request, response) => {
  const path = request.url ?? "";
  asked.push(path);
  if (path === "/moved.dic") response.writeHead(302, { location: "/new.dic" }).end();
  else if (path === "/circle") response.writeHead(302, { location: "/circle" }).end();
  else if (path === "/short") {
    // Announces 100 bytes, sends 4 and drops the connection: a download that breaks off midway.
    response.writeHead(200, { "content-length": "100" });
    response.write("half", () => response.destroy());
  } else if (path === "/gone") response.writeHead(404).end("no such page");
  else response.end(`content of ${path}`);
});
let host: string;

beforeAll(async () => {
  // With port 0 the system picks a free one, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  host = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => {
  server.close();
  rmSync(userDataPath, { recursive: true });
});
beforeEach(() => {
  asked = [];
});

function update(id: string, dicPath: string, affPath: string, sourceType = "url") {
  const dic = { sourceType, dicUrl: host + dicPath, affUrl: host + affPath };
  return store.handleUpdateDic({ id, dic });
}

async function read(dicId: string, resourceType: string) {
  return String(await store.handleGetHunspellDic(new URLSearchParams({ dicId, resourceType })));
}

test("only a changed address is fetched again, and a failure keeps what was there", async () => {
  await update("my-id", "/a.dic", "/a.aff");
  await update("my-id", "/a.dic", "/a.aff");
  // Two updates cause one request for each file, since the second finds both addresses unchanged.
  // Sorting is needed because the two downloads run side by side.
  expect(asked.sort()).toEqual(["/a.aff", "/a.dic"]);

  asked = [];
  await update("my-id", "/moved.dic", "/a.aff");
  // The unchanged `/a.aff` isn't asked for; the redirect accounts for the second request.
  expect(asked).toEqual(["/moved.dic", "/new.dic"]);

  // `/other.dic` can be fetched each time while its partner fails, so this shows that one good
  // file never replaces the old one alone.
  for (const path of ["/gone", "/short", "/circle"]) {
    await expect(update("my-id", "/other.dic", path)).rejects.toThrow();
    expect(await read("my-id", "dic")).toBe("content of /new.dic");
    expect(await read("my-id", "aff")).toBe("content of /a.aff");
  }
  const folder = join(userDataPath, "hunspell-dics", "my-id");
  // No temporary file may be left behind by the three failures.
  expect(readdirSync(folder).sort()).toEqual(["data.aff", "data.dic", "data.json"]);
  // The record holds the address as it was sent, not the one it led to; otherwise the next update
  // would fetch again.
  expect(readFileSync(join(folder, "data.json"), "utf8")).toContain("/moved.dic");
});

test("neither ids nor file addresses lead anywhere else", async () => {
  for (const id of ["..", ".", "", "a/b", "..\\x"]) {
    await expect(update(id, "/a.dic", "/a.aff")).rejects.toThrow("id is not valid");
    await expect(read(id, "dic")).rejects.toThrow("id is not valid");
  }
  writeFileSync(chosenFile, "SET UTF-8");
  // Refused for not being chosen before anything is read, so it doesn't matter whether this file
  // exists.
  const files = { sourceType: "fs", dicUrl: "/etc/passwd", affUrl: chosenFile };
  await expect(store.handleUpdateDic({ id: "fs", dic: files })).rejects.toThrow("chosen");
  await store.handleUpdateDic({ id: "fs", dic: { ...files, dicUrl: chosenFile } });
  expect(await read("fs", "aff")).toBe("SET UTF-8");
  await expect(read("unknown", "aff")).rejects.toThrow("aff is not existed");
  expect(existsSync(join(userDataPath, "hunspell-dics", "unknown"))).toBe(false);
});
