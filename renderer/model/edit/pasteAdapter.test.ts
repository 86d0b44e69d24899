/*
 * Checks how pasted lines are fitted to text, formulas, code, captions and restricted editors. The
 * table of cases calls processLinesTo directly with flags and a target, so no editing context is
 * needed, and compares a string made by show. The tests below it look at displayMode and style,
 * which those strings leave out.
 */
import { expect, test } from "vitest";
import type { LineModel } from "../records/types.ts";
import { composite, editorOf, lineOf, show, text } from "./editorFixture.ts";
import { type PasteSource, type PasteTarget, pasteAdapter } from "./pasteAdapter.ts";

/**
 * The base of the other targets, which override single fields. It sets neither isInWords nor
 * rootSymbolSupports, so words around the caret and restrictions come in only where a case adds
 * them.
 */
const inText: PasteTarget = { kind: "text", isTheorem: false, isTable: false };
const inMath: PasteTarget = { ...inText, kind: "math" };
/**
 * Two lines, so that cases show whether a formula's lines are kept apart when its container goes.
 */
const display = composite(
  "\\math-container",
  { mathValue: editorOf("x", "y") },
  { displayMode: true },
);
const formula = composite("\\inline-math", { mathValue: "z" });
const theorem = composite("\\theorem", { theorem: editorOf("t", "u") });
/**
 * Two cells in one row: they become a \matrix in a formula, and the words "c d" where no table can
 * stand.
 */
const table = composite("\\table", { "0_0": "c", "0_1": "d" }, { row: 1, column: 2 });
const drawing = composite("\\diagram", { de1: "label" });
const align = composite("\\align", { "0_0": "a" }, { style: { color: "red" } });

type Case = readonly [
  name: string,
  lines: readonly LineModel[],
  source: Partial<PasteSource>,
  target: PasteTarget,
  result: string,
  status: "ok" | "info",
];

// In the results "⏎" parts lines, "·" parts blocks, and brackets hold a composite with its
// elements. In "azx⏎y", the inline z and the first displayed line x have joined the text "a",
// while y has a line of its own.
test.each<Case>([
  [
    "math into text is wrapped",
    [lineOf("x"), lineOf("y")],
    {},
    inText,
    "[\\math-container mathValue:x⏎y]",
    "ok",
  ],
  ["an alignment stands in text as it is", [lineOf(align)], {}, inText, "[\\align 0_0:a]", "ok"],
  ["and becomes part of a formula", [lineOf(align)], {}, inMath, "[\\aligned 0_0:a]", "ok"],
  [
    "text into math keeps what math can hold",
    [lineOf("a", formula, display), lineOf(table)],
    { isTextMode: true },
    inMath,
    "azx⏎y⏎[\\matrix 0_0:c 0_1:d]",
    "ok",
  ],
  [
    "a formula takes footnotes, as it offers them",
    [lineOf("a", composite("\\footnote"))],
    { isTextMode: true },
    inMath,
    "a·[\\footnote]",
    "ok",
  ],
  [
    "signs become blocks",
    [lineOf("a→b")],
    { isTextMode: true },
    inMath,
    "a·[\\rightarrow]·b",
    "ok",
  ],
  [
    "a theorem in a theorem gives all its text",
    [lineOf(theorem), lineOf(table)],
    { isTextMode: true },
    { ...inText, isTheorem: true },
    "t⏎u⏎[\\table 0_0:c 0_1:d]",
    "info",
  ],
  [
    "code gets the source of what isn't text",
    [lineOf("a", formula, "b"), lineOf(table)],
    { isTextMode: true },
    { ...inText, kind: "plain" },
    "a\\inline-math{z}b⏎c d",
    "info",
  ],
  [
    "also of a copied formula",
    [lineOf("x", composite("\\sqrt", { value: "2" }))],
    {},
    { ...inText, kind: "plain" },
    "x\\sqrt{2}",
    "info",
  ],
  [
    "a caption keeps formulas and references, and the words of blocks that fill a line",
    [lineOf("a", display, composite("\\cite")), lineOf(table, align), lineOf(drawing)],
    { isTextMode: true },
    { ...inText, kind: "inline-only" },
    "a·[\\math-container mathValue:x⏎y]·[\\cite]⏎c d·[\\inline-math mathValue:[\\aligned 0_0:a]]⏎",
    "info",
  ],
  [
    "a restricted editor takes what it shows",
    [lineOf("a", formula, table)],
    { isTextMode: true },
    { ...inText, rootSymbolSupports: ["\\inline-math"] },
    "a·[\\inline-math mathValue:z]·c d",
    "info",
  ],
  [
    "text in math has no blanks beside signs with room of their own",
    [lineOf("tan h = ( a, b ) * 2 / 3,  c")],
    { isTextMode: true },
    inMath,
    "tan h=·(·a,b·)·*2 / 3,  c",
    "ok",
  ],
  ["plain text is left alone", [lineOf("a→b")], { isPureText: true }, inMath, "a→b", "ok"],
])("%s", (_name, lines, source, target, result, status) => {
  // With all flags false the lines count as the content of a displayed formula. A case names just
  // the flags that differ, and `lines` comes last as the case gives it apart from them.
  const adapted = pasteAdapter.processLinesTo(
    {
      isTextMode: false,
      isPureText: false,
      isInsideInlineMath: false,
      inlineMathDisplayStyle: false,
      ...source,
      lines,
    },
    target,
  );
  expect(show({ id: "", lines: adapted.lines })).toBe(result);
  expect(adapted.status).toBe(status);
  // A message has to come with "info" and must be missing with "ok", so a silent change fails as
  // well as a needless notice.
  expect(!!adapted.message).toBe(status === "info");
});

// Two lines are displayed even among words, because a formula within words has room for one line.
test.each([
  ["a line among words", ["x"], true, undefined],
  ["a line of its own", ["x"], false, true],
  ["several lines", ["x", "y"], true, true],
])("of a displayed formula %s", (_name, texts, isInWords, displayMode) => {
  const source = { isTextMode: false, isPureText: false, isInsideInlineMath: false };
  const lines = texts.map((value) => lineOf(value));
  const { lines: pasted } = pasteAdapter.processLinesTo(
    { ...source, inlineMathDisplayStyle: false, lines },
    { ...inText, isInWords },
  );
  // For a line among words the container still has the key, with the value undefined, and that is
  // what this compares.
  expect(pasted[0]?.blocks[0]).toHaveProperty("displayMode", displayMode);
});

test("math that was inline stays inline and keeps its display style; text loses its style", () => {
  // Both halves use this source. The second one overrides isTextMode, which turns the same red x
  // from formula content into text.
  const source = { isTextMode: false, isPureText: false, isInsideInlineMath: true };
  const lines = [lineOf(text("x", { color: "red" }))];
  const wrapped = pasteAdapter.processLinesTo(
    { ...source, inlineMathDisplayStyle: true, lines },
    inText,
  );
  const [container] = wrapped.lines[0]?.blocks ?? [];
  expect(container).toMatchObject({ style: { mathModeType: "\\displaystyle" } });
  // inText doesn't say that words stand around the caret, which alone would make a displayed
  // formula. Coming from an inline one outweighs that.
  expect(container).not.toHaveProperty("displayMode", true);

  const stripped = pasteAdapter.processLinesTo(
    { ...source, isTextMode: true, inlineMathDisplayStyle: false, lines },
    inMath,
  );
  // Text that goes into a formula loses its colour, so the block has no style left.
  expect(stripped.lines[0]?.blocks[0]?.style).toBeUndefined();
});
