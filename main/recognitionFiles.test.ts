import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { text } from "node:stream/consumers";
import { afterAll, beforeAll, expect, test } from "vitest";
import { fetchRecognitionFile } from "./recognitionFiles.ts";

const server = createServer((request, response) => response.end(`file ${request.url}`));
let folder: string;

beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  folder = `http://127.0.0.1:${(server.address() as AddressInfo).port}/recognition`;
});
afterAll(() => void server.close());

test("the page gets files of the folder that is set, and no others", async () => {
  const { data, statusCode } = await fetchRecognitionFile(folder, "models/a.bin");
  expect(statusCode).toBe(200);
  expect(await text(data as NodeJS.ReadableStream)).toBe("file /recognition/models/a.bin");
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
