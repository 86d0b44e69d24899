/*
 * Checks which matches documentFinder reports for texts and for formulas, and how its positions
 * are stepped through. Small builders make lines out of strings and composites, the finder runs
 * over them, and read turns the nested results into one short string that is compared with the
 * expected one. Positions count characters from 0 with both ends included, and a composite takes
 * up one position in its line. The last two tests leave the strings aside and compare totals, leaf
 * counts and positions with each other.
 */
import { describe, expect, test } from "vitest";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Block, LineModel } from "../../model/records/types.ts";
import type { FindEntry, FindPosition } from "../types.ts";
import { documentFinder, type FindResult } from "./documentFinder.ts";

/**
 * Strings passed side by side become separate text blocks, so "on", "e t", "wo" tests a match that
 * crosses block borders: "one two" is found at 0-6.
 */
const line = (...parts: readonly (string | Block)[]): LineModel =>
  modelFactory.createLineFromBlocks(
    parts.map((part) => (typeof part === "string" ? modelFactory.createTextBlock(part) : part)),
  );
/**
 * The given elements replace whatever the factory put in, so a composite has content only under
 * the keys named here.
 */
const composite = (command: string, elements: Readonly<Record<string, string | Block>>): Block => ({
  ...modelFactory.createComposite(command),
  elements: Object.fromEntries(
    Object.entries(elements).map(([key, content]) => [key, modelFactory.createEditorWith(content)]),
  ),
});
const frac = (value = "n") => composite("\\frac", { value, sub1: "m" });
const root = () => composite("\\sqrt", { value: "r" });
const power = () => composite("\\power", { powerValue: "2" });
/**
 * Without a power the key is left out altogether, as an undefined entry would otherwise be handed
 * to createEditorWith.
 */
const sub = (command: string, powerValue?: string) =>
  composite(command, { ...(powerValue && { powerValue }), indexValue: "1" });
const formula = (...parts: readonly (string | Block)[]) => {
  const area = modelFactory.createEditorWith([line(...parts)]);
  return { ...modelFactory.createComposite("\\inline-math"), elements: { mathValue: area } };
};
/**
 * Row and column have to cover the key "0_0". With row 0 the same content counts as lost, and the
 * search passes over it.
 */
const cell = (content: string | Block) => ({
  ...composite("\\table", { "0_0": content }),
  row: 1,
  column: 1,
});

/** A match as "from-to", one inside a composite as "element(from-to)"; a line begins with "n:". */
function describeEntry(entry: FindEntry): string {
  // Children are separated by a space, like top-level matches, so a space-separated part stands
  // for exactly one match, however deep it lies. The count of the total below relies on that.
  if ("children" in entry) return entry.children.map((child) => describeChild(child)).join(" ");
  const { from, to } = entry;
  return `${from.lineIndex > 0 ? `${from.lineIndex}:` : ""}${from.charIndex}-${to.charIndex}`;
}
/**
 * The key is that of the element inside the composite, and nesting repeats it: a match in a
 * formula in a table cell reads "0_0(mathValue(0-0))".
 */
const describeChild = (child: FindEntry) => `${child.key}(${describeEntry(child)})`;
const read = ({ results }: FindResult) => results.map(describeEntry).join(" ");

// In each row stand the end of the test's name, the lines, the search and the expected places,
// empty for no match. Places count whole characters of the original text, not code units: before
// "ab" in the emoji row lie a family, an accented letter and a flag, hence 3-4.
test.each<[string, LineModel[], string, string]>([
  ["each place, whatever the case", [line("xAb yab"), line("aB")], "ab", "1-2 5-6 1:0-1"],
  ["no place twice", [line("aaaa")], "aa", "0-1 2-3"],
  ["across a change of style", [line("on", "e t", "wo")], "one two", "0-6"],
  ["not across a line or a formula", [line("on"), line("e on", formula("x"), "e")], "one", ""],
  ["behind characters of several units", [line("👨‍👩‍👧é", "🇫🇷ab")], "ab", "3-4"],
  ["with the blanks and apostrophes of French", [line("l’œuvre\u00a0!")], "l'œuvre !", "0-8"],
  ["for a sign of the keyboard in all its forms", [line('„a“ "b" c‑d')], '"', "0-0 2-2 4-4 6-6"],
  ["for a printed sign as it is", [line('„a“ "b" „')], "„", "0-0 8-8"],
  ["with signs that mean something in patterns", [line("ab a.b [a]*")], "[a]*", "7-10"],
  ["with an accent of its own", [line("une e\u0301tude d’e")], "étude", "4-8"],
  ["whichever sign for micro and delta it has", [line("5 \u00b5m \u2206T")], "μm δ", "2-5"],
  ["not a part of a character", [line("e\u0301 e 👨‍👩‍👧 👩")], "e", "2-2"],
  ["nor one emoji in another", [line("👨‍👩‍👧 👩")], "👩", "2-2"],
  ["behind a letter that is longer in lower case", [line("İİ ab")], "ab", "3-4"],
  ["in a table before the text left of it", [line("q", cell("q"), "q")], "q", "0_0(0-0) 0-0 2-2"],
  ["not in mathematics", [line(formula("q"), cell(formula("q")))], "q", ""],
  ["not in cells that a table has lost", [line({ ...cell("q"), row: 0 } as Block)], "q", ""],
  ["in the caption and text labels of a diagram", [line(diagram())], "q", "caption(0-0) a(0-0)"],
])("a text is found %s", (_name, lines, search, expected) => {
  const result = documentFinder.findText(lines, search);
  expect(read(result)).toBe(expected);
  // An empty expectation needs its own branch, since splitting an empty string still gives one
  // part.
  expect(result.total).toBe(expected ? expected.split(" ").length : 0);
});

/**
 * Has to be a function declaration, because the table above calls it while the module is still
 * loading. Only label a is in text mode, so the q in b must stay unfound by a text search.
 */
function diagram(): Block {
  const block = composite("\\diagram", { caption: "q", a: "q", b: "q" });
  const elements = "elements" in block ? block.elements : {};
  return { ...block, elements: { ...elements, a: { ...elements.a, isTextMode: true } } } as Block;
}

describe("in mathematics", () => {
  const words = (text: string) => composite("\\text", { textValue: text });
  // The finder treats this name as words though it lies in a formula, so a search for x must not
  // hit the last letter of "prox".
  const name = (text: string) => composite("\\operatorname", { value: text });
  const x = modelFactory.createTextBlock("x");
  const arrow = modelFactory.createComposite("\\rightarrow");
  // Follows x in some patterns, so that two text blocks of a search are matched against a single
  // text such as "xy".
  const styled = modelFactory.createTextBlock("y");
  // The same letter as x in another alphabet: neither may be found in place of the other.
  const bold = modelFactory.createTextBlock("x", { style: { mathType: "\\mathbf" } });

  // Here the search is a typed string or a list of blocks. In "x", root, "yx", root, "yx", root
  // the pattern x, root, y matches at 0-2 and 3-5: the text "yx" ends one match and begins the
  // next.
  test.each<[string, LineModel[], string | Block[], string]>([
    ["a text, not in prose", [line("x", formula("ax"), cell("x"))], "x", "mathValue(1-1)"],
    [
      "nor in captions, exercises and marks",
      [
        line(composite("\\image-container", { caption: "x" })),
        line(composite("\\exercise", { question: "x" })),
        line(composite("\\super-script", { value: "x" }), formula("x")),
      ],
      "x",
      "mathValue(0-0)",
    ],
    [
      "no letter in another case or alphabet",
      [line(formula("X", bold, "x"))],
      "x",
      "mathValue(2-2)",
    ],
    [
      "a letter in its alphabet",
      [line(formula("x", bold, frac(), bold))],
      [bold],
      "mathValue(1-1) mathValue(3-3)",
    ],
    [
      "it before another block, too",
      [line(formula("x", frac(), bold, frac()))],
      [bold, frac()],
      "mathValue(2-3)",
    ],
    ["a text, in a cell's formula", [line(cell(formula("x")))], [x], "0_0(mathValue(0-0))"],
    [
      "among words only what is one itself",
      [
        line(
          formula(words("if x is max, i.i.d."), name("prox"), "x"),
          formula(words("x’s"), composite("\\raw-latex", { rawLatexValue: "\\x{x}" })),
        ),
      ],
      "x",
      "mathValue(textValue(3-3)) mathValue(2-2) mathValue(rawLatexValue(3-3))",
    ],
    ["a part of a word", [line(formula(words("if large")))], "larg", "mathValue(textValue(3-6))"],
    [
      "an arrow, typed as a character or as a command",
      [line(formula("x→y", "x", arrow, frac()))],
      [x, arrow],
      "mathValue(0-1) mathValue(3-4)",
    ],
    ["text and fraction", [line(formula("ax", frac(), "x"))], [x, frac()], "mathValue(1-2)"],
    ["not with other text before", [line(formula("ab", frac()))], [x, frac()], ""],
    ["nor another fraction", [line(formula("x", frac("N")))], [x, frac()], ""],
    ["fraction and text", [line(formula(frac(), "xy"))], [frac(), x], "mathValue(0-1)"],
    [
      "text that differs in style",
      [line(formula(frac(), "xy"))],
      [frac(), x, styled],
      "mathValue(0-2)",
    ],
    [
      "one within a start that failed",
      [line(formula(frac(), frac(), root()))],
      [frac(), root()],
      "mathValue(1-2)",
    ],
    [
      "one behind the other in the same text",
      [line(formula("x", root(), "yx", root(), "yx", root()))],
      [x, root(), styled],
      "mathValue(0-2) mathValue(3-5)",
    ],
    [
      "a subscript, whatever command it has and whether it has a power",
      [line(formula("x", sub("\\index"), "x", sub("\\power-index"), "x", sub("\\index", "2")))],
      [x, sub("\\index")],
      "mathValue(0-1) mathValue(2-3) mathValue(4-5)",
    ],
    [
      "no power without its subscript",
      [line(formula("x", sub("\\power-index", "2")))],
      [x, power()],
      "",
    ],
    [
      "no subscript that has a power further on",
      [line(formula("x", sub("\\index", "2"), "y"))],
      [x, sub("\\index"), styled],
      "",
    ],
    [
      "no text between others",
      [line(formula(frac(), "z", root(), "x", root()))],
      [frac(), x, root()],
      "",
    ],
    [
      "one behind the other",
      [line(formula(frac(), root(), frac(), root()))],
      [frac(), root()],
      "mathValue(0-1) mathValue(2-3)",
    ],
  ])("finds %s", (_name, lines, search, expected) => {
    // The outer lines count as prose by default, so a match can lie only inside an element, and
    // expected places start with its key.
    expect(read(documentFinder.findMath(lines, search))).toBe(expected);
  });
});

test("a search ends at its thousandth match in one area and keeps what it has", () => {
  const many = "q".repeat(1001);
  expect(documentFinder.findText([line(many)], "q")).toMatchObject({ total: 1000 });
  // The first line gives 1 match. In the second the cell is searched before the text to its left
  // and stops everything after 1000, so that text and the third line add nothing: 1 + 1000 = 1001.
  const inside = documentFinder.findText([line("q"), line("q", cell(many)), line("q")], "q");
  const leaves = inside.results.reduce((sum, entry) => sum + documentFinder.countMatches(entry), 0);
  expect([inside.total, leaves]).toEqual([1001, 1001]);
});

test("stepping visits each match in order, goes round, and agrees with the indexes", () => {
  // Five matches, in the order of the results: two in the first cell, the text before it, the text
  // behind it, then the cell of the second line.
  const result = documentFinder.findText([line("q", cell("q q"), "q"), line(cell("q"))], "q");
  const byIndex = Array.from({ length: result.total }, (_, index) =>
    documentFinder.getFindResultPositionFromIndex(result.results, index),
  ) as FindPosition[];
  expect(byIndex).toHaveLength(5);
  expect(documentFinder.getFindResultPositionFromIndex(result.results, 5)).toBeUndefined();
  for (const [index, position] of byIndex.entries()) {
    // The remainder leads from the last match, index 4, back to index 0, so both directions are
    // also checked across the ends.
    const next = byIndex[(index + 1) % 5] as FindPosition;
    expect(documentFinder.findNext(result, position)).toEqual(next);
    expect(documentFinder.findPrevious(result, next)).toEqual(position);
  }
});
