/*
 * Runs the real archive builder on data URLs and reads the finished ZIP back, so fetching,
 * conversion and packing are exercised together. One test fixes the order and contents of the
 * entries, and a table fixes the messages of the rejections.
 */
import { BlobReader, TextWriter, ZipReader } from "@zip.js/zip.js";
import { afterEach, expect, test, vi } from "vitest";
import { CancellationToken } from "../model/environment/asyncUtils.ts";
import { createTikzArchive } from "./tikzArchive.ts";

afterEach(() => vi.restoreAllMocks());

const svg = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="4" height="3"/>',
)}`;
const pack = (...files: readonly (readonly [string, string | undefined])[]) =>
  createTikzArchive(
    "\\tikz",
    files.map(([filename, url]) => ({ filename, url })),
    "a/b",
    new CancellationToken(),
  );

test("a drawing is packed with its images, which LaTeX can read; each is fetched once", async () => {
  const fetched = vi.spyOn(window, "fetch");
  const zip = await pack(["images/1.png", svg], ["images/2.png", svg]);
  expect(fetched).toHaveBeenCalledOnce();
  const entries = await new ZipReader(new BlobReader(zip)).getEntries();
  const texts = new Map<string, string>();
  for (const entry of entries) {
    if (!entry.directory) texts.set(entry.filename, await entry.getData(new TextWriter()));
  }
  const names = ["a-b-standalone.tex", "images/1.png", "images/2.png", "README.txt"];
  expect([...texts.keys()]).toEqual(names);
  expect(texts.get("a-b-standalone.tex")).toBe("\\tikz");
  // A PNG begins with a byte that isn't valid text, followed by the letters PNG. Read as text,
  // that byte takes up position 0, so characters 1 to 3 show that the SVG was converted.
  expect(texts.get("images/2.png")?.slice(1, 4)).toBe("PNG");
});

// The SVG downloads well but lacks the PDF signature; the plain text downloads well too, and fails
// only at decoding.
test.each([
  ["a.pdf", svg, "Image is not a PDF file."],
  ["a.png", undefined, "An image has no source file."],
  ["a.png", "data:text/plain,x", "Image format could not be converted to PNG."],
])("%s from %s isn't packed", async (filename, url, message) => {
  await expect(pack([filename, url])).rejects.toThrow(message);
});
