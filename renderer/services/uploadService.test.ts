/*
 * Checks which request is sent for each way of giving an image, and that the link from the answer
 * is returned. A fake transport holds the request until the test answers it.
 */
import { afterEach, expect, test, vi } from "vitest";
import { installFakeTransport, settle } from "./fakeTransport.ts";
import { uploadService } from "./uploadService.ts";

afterEach(() => vi.unstubAllGlobals());

const link = "data-resources/1";

test.each([
  [
    "a chosen file by its path",
    "/a.png",
    new File([], "a.png"),
    "request-image",
    '{"filePath":"/a.png"}',
  ],
  ["a file without a path by its data", undefined, new File(["x"], "a"), "upload-image", "data:a"],
  ["a file that the user has yet to choose", undefined, undefined, "request-image", "{}"],
])("stores %s", async (_name, path, file, command, body) => {
  // Takes effect because the service calls this method through its own exported object.
  vi.spyOn(uploadService, "readFileToBase64").mockResolvedValue("data:a");
  const transport = installFakeTransport();
  const stored = uploadService.requestFileUploadFromService(path, file);
  await settle();
  const request = transport.find(`/api/images/${command}`, "POST");
  // JSON leaves out an undefined filePath, hence "{}" in the third case.
  expect(request.body).toBe(body);
  await request.answer({ link });
  expect(await stored).toBe(link);
});
