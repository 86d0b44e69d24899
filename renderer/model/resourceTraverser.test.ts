/*
 * Checks that the walk over a document reaches images at every depth and reports them in document
 * order. The helpers build bare models, and the visitor gathers each address it is handed, so one
 * comparison covers both what is found and its order.
 */
import { expect, it } from "vitest";
import { resourceTraverser } from "./resourceTraverser.ts";
import type { Block, EditorModel } from "./types.ts";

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

it("finds images in cells, folded content and nested groups of diagrams", () => {
  const shape = { id: "dp1", type: "image", data: { url: "grouped" } };
  // Three decoys must stay out: a block with an image's text but no composite type, an undefined
  // element, and a plot whose data has an address.
  const model = editor(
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
    composite("\\diagram", {
      shapes: [
        { id: "dg1", entities: [{ id: "dg2", entities: [shape, { id: "dl1" }] }] },
        { id: "dp2", type: "plot", data: { url: "no image" } },
      ],
    }),
  );
  const urls: unknown[] = [];
  resourceTraverser.traverseResources(model, ({ block }) => urls.push(block.url));
  expect(urls).toEqual(["cell", "folded", "grouped"]);
});
