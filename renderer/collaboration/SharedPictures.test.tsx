import { afterEach, expect, test, vi } from "vitest";
import { composite, editorOf, lineOf } from "../model/edit/editorFixture.ts";
import type { EditorModel } from "../model/records/types.ts";
import type { RootOperations } from "./crdt/types.ts";
import { SharedPictures } from "./SharedPictures.ts";

afterEach(() => vi.restoreAllMocks());

test("a picture that one's own store holds is put into the document, smaller if it is large", async () => {
  const canvas = new OffscreenCanvas(900, 600);
  const context = canvas.getContext("2d") as OffscreenCanvasRenderingContext2D;
  const pixels = context.createImageData(900, 600);
  // Noise, which no compression makes small.
  for (let index = 0; index < pixels.data.length; index++) pixels.data[index] = Math.random() * 256;
  context.putImageData(pixels, 0, 0);
  const large = await canvas.convertToBlob({ type: "image/png" });
  vi.spyOn(globalThis, "fetch").mockImplementation(async (url) =>
    String(url).endsWith("gone") ? new Response(null, { status: 404 }) : new Response(large),
  );

  const image = (url: string) => composite("\\image-container", {}, { url } as object);
  const text = lineOf("text");
  const document = editorOf(text, image("data-resources/1"), image("data-resources/gone"));
  const pictures = new SharedPictures();
  pictures.notice(document);
  expect(pictures.embed(document)).toBe(document);
  const embedded = await vi.waitUntil(() => {
    const next = pictures.embed(document);
    return next !== document && next;
  });
  const addressOf = ({ lines }: EditorModel, line: number) =>
    (lines[line]?.blocks[0] as unknown as { url: string } | undefined)?.url ?? "";
  const picture = await (await fetchAgain(addressOf(embedded, 1))).blob();
  expect(picture.type).toBe("image/png");
  expect([large.size > 1e6, picture.size < 3e5]).toEqual([true, true]);
  expect(addressOf(embedded, 2)).toBe("data-resources/gone");
  expect(embedded.lines[0]).toBe(text);
  // An undo may bring the address back.
  pictures.notice({ editor: document } as unknown as RootOperations);
  expect(addressOf(pictures.embed(document), 1)).toBe(addressOf(embedded, 1));
});

async function fetchAgain(address: string): Promise<Response> {
  vi.restoreAllMocks();
  return fetch(address);
}
