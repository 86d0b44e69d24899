/*
 * Checks `fetchRecognitionFile` against a local server that answers every request with status 200
 * and a text naming the path. Only the content type varies, by the ending of the path.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { text } from "node:stream/consumers";
import { afterAll, beforeAll, expect, test } from "vitest";
import { fetchRecognitionFile } from "./recognitionFiles.ts";

const server = createServer((request, response) => {
  response.setHeader(
    "content-type",
    request.url?.endsWith(".js") ? "text/javascript" : "text/html",
  );
  response.end(`file ${request.url}`);
});
let folder: string;

beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  folder = `http://127.0.0.1:${(server.address() as AddressInfo).port}/recognition`;
});
afterAll(() => void server.close());

test("the page gets files of the folder that is set, and no others", async () => {
  // The echoed path shows that the name was resolved below `/recognition`.
  const { data, headers } = await fetchRecognitionFile(folder, "a/b.js");
  expect(await text(data as NodeJS.ReadableStream)).toBe("file /recognition/a/b.js");
  // The page's policy would run it as a script of its own.
  expect(headers?.["content-type"]).toBe("application/octet-stream");
  // The server does answer this one, but as HTML, and that has to count as a file that isn't
  // there.
  await expect(fetchRecognitionFile(folder, "missing")).rejects.toThrow("no such recognition file");
  // Each of these would resolve to a place outside the folder: a step up, the root of the host,
  // and another host with and without a protocol.
  for (const path of [
    "../secret",
    "/secret",
    "//elsewhere.example/",
    "http://elsewhere.example/",
  ]) {
    await expect(fetchRecognitionFile(folder, path)).rejects.toThrow("no recognition file");
  }
  await expect(fetchRecognitionFile(undefined, "a.bin")).rejects.toThrow("No address is set");
});
