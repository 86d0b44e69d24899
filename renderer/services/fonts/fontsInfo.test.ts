/*
 * Checks how the catalogue reads a font name by its form, and which families the analyzer collects
 * from a document. The first part compares just the fields that matter for a name. The second
 * builds a small document with text nested in several kinds of blocks and expects the families in
 * the order of the visit.
 */
import { expect, it } from "vitest";
import type { Block, EditorModel } from "../../model/records/types.ts";
import { fontsAnalyzer } from "./fontsAnalyzer.ts";
import { fontsInfo } from "./fontsInfo.ts";

it.each([
  [
    "Computer Modern Sans-Bold-Italic",
    { fontMode: "text-mode", baseFontFamily: "Computer Modern Sans", bold: true, italic: true },
  ],
  ["Sans-Mathbf", { fontMode: "math-mode", baseFontFamily: "Sans", postfix: "Mathbf" }],
  ["Sans-Math", { fontMode: "math-mode", postfix: "Math" }],
  ["StixTwo", { fontMode: "math-mode", baseFontFamily: "StixTwo" }],
  ["helvet", { fontMode: "system-text-mode" }],
  ["arial", { fontMode: "text-mode", baseFontFamily: "Arial", bold: false, italic: false }],
  ["Arial Narrow", { fontMode: "not-found" }],
  ["", { fontMode: "not-found" }],
])("reads the name %j", (name, expected) => {
  // "Arial Narrow" is unknown because a face must equal its family's name or go on with a hyphen,
  // while "arial" matches since text families are compared in lower case.
  expect(fontsInfo.parseFontInfo(name)).toMatchObject(expected);
});

const text = (fontName?: string): Block => ({
  id: "t",
  text: "x",
  ...(fontName && { style: { fontName } }),
});
const editor = (...blocks: Block[]): EditorModel =>
  ({ id: "e", lines: [{ id: "l", blocks }] }) as unknown as EditorModel;

// "note", "label" and "entry" are no real fonts: each marks one nested place, so a missing name
// tells which place wasn't visited.
it("finds the fonts of text wherever a document keeps it", () => {
  const composite = (command: string, fields: object) =>
    ({ id: "c", type: "composite", text: command, elements: {}, ...fields }) as unknown as Block;
  const shape = {
    id: "dp1",
    type: "scientific-figure",
    data: { labelModels: { a: editor(text("label")) } },
  };
  const document = editor(
    text("cmun-serif"),
    composite("\\footnote", { fnLines: editor(text("note")).lines }),
    composite("\\diagram", { shapes: [{ id: "dg1", entities: [shape] }] }),
    composite("\\table-of-content", { tableOfContent: editor(text("entry")) }),
    composite("\\code-section", {}),
  );
  expect([...fontsAnalyzer.analyze(document, undefined).foundFontFamilies]).toEqual([
    "helvet",
    "Asana",
    "Computer Modern Serif",
    "note",
    "label",
    "entry",
    "Cousine",
  ]);
  // "helvet" is known as a system font and "Asana" as a math family, which leaves the made-up
  // name.
  expect(fontsAnalyzer.findUnknownFontFamilies(["helvet", "Asana", "note"])).toEqual(["note"]);
});
