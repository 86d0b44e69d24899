/*
 * Builds small blocks with the model factory, puts each into an editor of its own and compares the
 * bare text that comes out. The helpers at the top make the composites, formulas and citation
 * entries that the table of cases combines.
 */
import { expect, test } from "vitest";
import { modelFactory } from "./modelFactory.ts";
import { textOnlyConverter } from "./textOnlyConverter.ts";
import type { Block } from "./types.ts";

/**
 * The given fields are spread last, so they replace what the factory sets under the same keys.
 */
const composite = (text: string, fields: object): Block => ({
  ...modelFactory.createComposite(text),
  ...fields,
});
const content = (value: string | Block) => modelFactory.createEditorWith(value);

/**
 * Its two elements are joined by "|" in the order of their keys: "\frac{1|2}".
 */
const half = composite("\\frac", { elements: { value: content("1"), sub1: content("2") } });
const editorOf = (blocks: readonly Block[]) =>
  modelFactory.createEditorWith([modelFactory.createLineFromBlocks(blocks)]);
const power = (text: string) => composite("\\power", { elements: { powerValue: content(text) } });
const lowered = (text: string) => composite("\\index", { elements: { indexValue: content(text) } });
const raisedAndLowered = (power: string, index: string) =>
  composite("\\power-index", {
    elements: { powerValue: content(power), indexValue: content(index) },
  });
/**
 * All parts share one line of the formula, strings as text blocks, so a power stands right behind
 * the number it belongs to.
 */
const formula = (...parts: readonly (string | Block)[]) => {
  const blocks = parts.map((part) =>
    typeof part === "string" ? modelFactory.createTextBlock(part) : part,
  );
  return composite("\\inline-math", { elements: { mathValue: editorOf(blocks) } });
};
/**
 * Only the words of a linkable piece are expected in the text; its href is dropped.
 */
const entry = {
  node: {
    type: "html",
    children: [
      { type: "text", text: "Euler, " },
      { type: "linkable", nodes: ["see ", { text: "page 3", href: "https://example.org" }] },
    ],
  },
};

// In the shrunken table "0_2" lies beyond the two columns, so "d" is missing; "1_0" doesn't exist
// and leaves an empty cell before the tab; the two lines of "0_0" are joined by a blank. Among the
// formulas, 2.7×10 with the power -13 becomes "2.7e-13", while the fraction has no plain form and
// goes to the formula writer.
test.each<[string, Block, string]>([
  ["nested", composite("\\sqrt", { elements: { value: content(half) } }), "\\sqrt{\\frac{1|2}}"],
  [
    "a table that has shrunk",
    composite("\\table", {
      row: 2,
      column: 2,
      elements: {
        "0_0": modelFactory.createEditorWith([
          modelFactory.createPureTextLine("a"),
          modelFactory.createPureTextLine("b"),
        ]),
        "0_1": content("c"),
        "0_2": content("d"),
        "1_1": content("e"),
        caption: content("f"),
      },
    }),
    "a b\tc\n\te\nf",
  ],
  [
    "a table with formulas",
    composite("\\table", {
      row: 1,
      column: 10,
      elements: Object.fromEntries(
        [
          [formula("V"), modelFactory.createTextBlock(" (mag)")],
          [formula("−0.29")],
          [formula("2.7×10", power("-13"))],
          [formula("-10", power("5"))],
          [formula("W/m", power("2"))],
          [modelFactory.createTextBlock("in "), formula("10", power("6"))],
          [formula("V", lowered("max"))],
          [formula("V", lowered("max"), "t")],
          [formula("v", raisedAndLowered("2", "x"), "t")],
          [formula(half)],
        ].map((blocks, index) => [`0_${index}`, editorOf(blocks)]),
      ),
    }),
    "V (mag)\t-0.29\t2.7e-13\t-1e5\tW/m²\tin 10⁶\tV_max\tV_max t\tv_x²t\t$LaTeX$",
  ],
  ["a citation", composite("\\cite", { cslInfo: { nodes: [entry] } }), "Euler, see page 3"],
  [
    "a bibliography",
    composite("\\bibliography", { cslInfo: { nodes: [entry, entry] } }),
    "Euler, see page 3\nEuler, see page 3",
  ],
  ["a citation that was never rendered", composite("\\cite", {}), ""],
  ["a checkbox", composite("\\checkbox", {}), "☐ "],
  ["a ticked one", composite("\\checkbox", { checked: true }), "☑ "],
  ["a copied reference", composite("\\section-ref", { copiedText: "Section 1" }), "Section 1"],
  ["a delimiter", modelFactory.createSingleBlock("("), "("],
])("%s", (_name, block, expected) => {
  // The fixed answer shows which formulas were handed to the writer. It is used only inside
  // tables, so the lone delimiter stays "(" although a writer is given.
  expect(textOnlyConverter.toLatex(content(block).lines, () => "$LaTeX$")).toBe(expected);
});
