/*
 * Checks which characters of a line are marked as misspelt, mostly with a real English dictionary
 * that is loaded once before the tests. Lines are built from blocks, go through a new
 * SpellChecker, and the result is shortened to a string of ranges for comparison. Where the
 * question is what the engine gets asked, or how its answer is used, a small stub takes its place.
 * The last two tests ask the engine directly, about dictionaries of other kinds.
 */
import { readFileSync } from "node:fs";
import { beforeAll, expect, test, vi } from "vitest";
import { modelFactory } from "../../renderer/model/records/modelFactory.ts";
import type { Block, CompositeBlock } from "../../renderer/model/records/types.ts";
import type { SpellCheckLineResult } from "../../renderer/spellcheck/types.ts";
import { SpellChecker, type SpellEngine } from "./SpellChecker.ts";
import { createHunspell } from "./spellEngine.ts";

let english: SpellEngine;
beforeAll(async () => {
  // The path is relative, so the tests have to run from the folder that holds node_modules.
  const read = (file: string) => readFileSync(`node_modules/dictionary-en/index.${file}`);
  english = await createHunspell({ aff: read("aff"), dic: read("dic") });
});

const { createEditorWith, createLineFromBlocks, createTextBlock } = modelFactory;
/**
 * Each part becomes a block of its own, as where the style changes within a line.
 */
const text = (...parts: string[]) => parts.map((part) => createTextBlock(part));
const composite = (command: string, elements: Record<string, string>): CompositeBlock => ({
  type: "composite",
  id: "c",
  text: command,
  elements: Object.fromEntries(
    Object.entries(elements).map(([key, value]) => [key, createEditorWith(value)]),
  ),
});

// The first "usw" is wrong alone but right with the dot behind it. The second, at 5 to 7, has no
// dot and is marked.
test("an abbreviation is right with its dot", () => {
  const engine = {
    testSpelling: (word: string) => word === "usw.",
    getSpellingSuggestions: () => [],
  };
  const line = modelFactory.createPureTextLine("usw. usw");
  const request = { lines: [{ line, index: 0 }] };
  const answer = new SpellChecker(engine, "de").answer({
    action: "check-multiple-lines",
    request,
    ignoreWords: [],
  });
  expect(answer).toMatchObject({ lines: [{ charRanges: [{ from: 5, to: 7 }] }] });
});

/**
 * The line in question goes second, behind one without mistakes, and has an index that isn't its
 * place in the list. So a result shows both that faultless lines are left out and that the index
 * of the request is kept.
 */
function check(blocks: readonly Block[], ignoreWords: readonly string[] = []) {
  const line = createLineFromBlocks([...blocks]);
  const answer = new SpellChecker(english, "en-us").answer({
    action: "check-multiple-lines",
    request: {
      lines: [
        { line: createLineFromBlocks(text("Right")), index: 3 },
        { line, index: 7 },
      ],
    },
    ignoreWords,
  });
  return answer.type === "lines-result" ? answer.lines : undefined;
}

/** In short: "4-7", and "9{0_1:0-3}" for a composite. */
const show = ({ charRanges, compositeBlocks }: SpellCheckLineResult): string =>
  [
    ...charRanges.map(({ from, to }) => `${from}-${to}`),
    ...compositeBlocks.map(
      ({ charIndex, editors }) =>
        `${charIndex}{${editors.map(({ key, lines }) => `${key}:${lines.map(show)}`)}}`,
    ),
  ].join(" ");

// Ranges count UTF-16 units and include their last character; a composite takes one position. The
// emoji fills 0 and 1 and the space 2, so "wrng" is 3-6. In the row on endings the first text has
// 26 characters and the formula stands at 26; "-th and " fills 27 to 34, the next formula 35, and
// "th wrng" begins at 36, which puts its mistake at 39-42.
test.each<[string, readonly Block[], string | undefined]>([
  ["right words", text("The theorem’s proof isn't hard."), undefined],
  ["a wrong word", text("The prooof"), "4-9"],
  ["words with accents", text("Schrödinger and Poincaré, naïvely: a résumé, prooöf"), "45-50"],
  ["one word in two styles", text("The pro", "of holds"), undefined],
  ["after an emoji", text("😀 wrng"), "3-6"],
  ["a composite splits a word", [...text("pro"), composite("\\frac", {}), ...text("offx")], "4-7"],
  ["mathematics", [composite("\\inline-math", { mathValue: "wrng" })], undefined],
  ["a cell", [...text("In "), composite("\\table", { "0_1": "a wrng" })], "3{0_1:2-5}"],
  [
    "the endings of letters and formulas",
    [
      ...text("The k-th p-adic 5-th wrng "),
      composite("\\inline-math", { mathValue: "n" }),
      ...text("-th and "),
      composite("\\inline-math", { mathValue: "n" }),
      ...text("th wrng"),
    ],
    "21-24 39-42",
  ],
  [
    "a drawing has a caption",
    [composite("\\diagram", { a: "wrng", caption: "wrng" })],
    "0{caption:0-3}",
  ],
  [
    "what is no word",
    text("x2 n \\frac at https://exmpl.org/wrng or me@exmpl.org, Σχήμα"),
    undefined,
  ],
])("finds %s", (_what, blocks, expected) => {
  const lines = check(blocks);
  // A line without mistakes gives no result at all, so the list is empty rather than holding an
  // empty string.
  expect(lines?.map(show)).toEqual(expected === undefined ? [] : [expected]);
  if (expected !== undefined) expect(lines?.[0]?.lineIndex).toBe(7);
});

// Case counts: "Wrng" at 5 to 8 stays marked though "wrng" is ignored. The curly apostrophe
// matches too, although the engine would be asked for the word with a straight one.
test("an ignored word is ignored as it is written", () => {
  expect(check(text("wrng Wrng dosn’t"), ["wrng", "dosn’t"])?.map(show)).toEqual(["5-8"]);
});

// Of 3000 mistakes in the first line, 2401 are marked: the search stops at the first one above its
// maximum of 2400. The second line shares that count, gets no marks and is therefore missing from
// the result.
test("a text in another language doesn't fill the page with marks", () => {
  // Reaching the maximum writes a warning, which is kept out of the test output.
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const model = createEditorWith([
    createLineFromBlocks(text("wrng ".repeat(3000))),
    createLineFromBlocks(text("wrng")),
  ]);
  const answer = new SpellChecker(english, "en-us").answer({
    action: "check",
    model,
    ignoreWords: [],
  });
  const lines = answer.type === "all-result" ? answer.editor.lines : [];
  expect(lines.map(({ charRanges }) => charRanges.length)).toEqual([2401]);
});

test("a language of the user's own has the characters they name", () => {
  const language = {
    id: "lang-1",
    type: "defined-lang",
    lang: "xx",
    unicodeRangesType: "custom",
    unicodeRanges: [
      { from: 0x61, to: 0x7a },
      { from: 0x1f600, to: 0x1f64f },
    ],
  } as const;
  const asked: string[] = [];
  const engine = {
    // push returns the new length, so each word is noted and counts as right.
    testSpelling: (word: string) => asked.push(word) > 0,
    getSpellingSuggestions: () => [],
  };
  const model = createEditorWith("ab1É😀C d");
  new SpellChecker(engine, language).answer({ action: "check", model, ignoreWords: [] });
  // The digit and "É" are outside both ranges and end a word. "C" belongs to one because the
  // pattern ignores case, and "d" is asked for although it is a single letter, which the general
  // pattern would pass over.
  expect(asked).toEqual(["ab", "😀C", "d"]);
});

test("Swiss German has no ß", async () => {
  const read = (file: string) => readFileSync(`dynamic-resources/de-ch/index.${file}`);
  const engine = await createHunspell({ aff: read("aff"), dic: read("dic") });
  const words = "schliesslich schließlich Massstab Strassen Straße grösste Füsse Masse".split(" ");
  expect(words.filter((word) => !engine.testSpelling(word))).toEqual(["schließlich", "Straße"]);
});

test("a dictionary in an old encoding knows its accented words and flags", async () => {
  // In latin1 "é" is a single byte, both in the words and as the name of the suffix flag.
  const encode = (value: string) => Buffer.from(value, "latin1");
  const engine = await createHunspell({
    aff: encode("SET ISO8859-1\nSFX é Y 1\nSFX é 0 s .\n"),
    dic: encode("2\nthé/é\nété\n"),
  });
  const words = ["thé", "thés", "été", "étés"];
  // Only "thé" carries the flag that allows an "s", so "étés" has to be wrong.
  expect(words.filter((word) => engine.testSpelling(word))).toEqual(["thé", "thés", "été"]);
});
