/*
 * Runs the traversal over one document that holds images at several depths, and compares the
 * collected addresses with the expected list, order included.
 */
import { expect, it } from "vitest";
import { resourceTraverser } from "./resourceTraverser.ts";
import type { Block, EditorModel } from "./types.ts";

/**
 * Takes loose objects and casts them, so that a fixture needs only the fields its case is about.
 */
const editor = (...blocks: object[]): EditorModel => ({
  id: "e",
  lines: [{ id: "l", blocks: blocks as Block[] }],
});
const composite = (text: string, fields: object) => ({
  type: "composite",
  id: "c",
  text,
  ...fields,
});
const image = (url: string) => composite("\\inline-image", { elements: {}, url });

it("finds images in cells, folded content, footnotes, headers and groups of diagrams", () => {
  const shape = { id: "dp1", type: "image", data: { url: "grouped" } };
  // Two entries must yield nothing: the first block has an image's command as its text but no
  // composite type, and the plot has an address but isn't an image.
  const content = editor(
    { id: "t", text: "\\inline-image" },
    composite("\\theorem", {
      elements: {
        value: editor(composite("\\table", { elements: { "0_0": editor(image("cell")) } })),
      },
    }),
    composite("\\text-mode-group", {
      elements: { off: undefined },
      hiddenData: editor(image("folded")),
    }),
    composite("\\footnote", { elements: {}, fnLines: editor(image("note")).lines }),
    composite("\\diagram", {
      shapes: [
        { id: "dg1", entities: [{ id: "dg2", entities: [shape, { id: "dl1" }] }] },
        { id: "dp2", type: "plot", data: { url: "no image" } },
      ],
    }),
  );
  const header = [{ id: "h", blocks: [image("header") as unknown as Block] }];
  const model = {
    ...content,
    pageSettings: { printedPageSize: { headerFooterModel: { header, footer: [] } } },
  };
  const urls: unknown[] = [];
  // For a shape the visitor gets its data rather than the shape, so the address is read alike in
  // both cases.
  resourceTraverser.traverseResources(model, ({ block }) => urls.push(block.url));
  expect(urls).toEqual(["cell", "folded", "note", "grouped", "header"]);
});
