/*
 * Checks the words that sayChange returns for a pair of editor states, the former one and the one
 * that follows it. The first table moves only the caret or the selection within one model of six
 * lines. The second compares versions of that model whose first line differs, so that the edit
 * itself has to be found and worded.
 */
import { expect, test } from "vitest";
import type { HistoryEntry } from "../../editor-view/editor/handlers.ts";
import { composite, editorOf, lineOf, stateOf } from "../../model/edit/editorFixture.ts";
import type { Block, EditorModel, LineModel } from "../../model/records/types.ts";
import { sayChange } from "./caretSpeech.ts";

/**
 * The empty denominator is there for the case that says "empty"; the filled numerator is read out
 * as its letter.
 */
const fraction = composite("\\frac", { value: "a", sub1: "" });
const formula = composite("\\inline-math", { mathValue: editorOf(lineOf("x-", fraction)) });
/**
 * Keys count row and column from 0, speech counts from 1: "0_1" is heard as "row 1, column 2".
 */
const table = composite("\\table", { "0_0": "Age", "0_1": "" }, { row: 1, column: 2 });
const heading: LineModel = { ...lineOf("Limits"), style: { listType: "section", indentIndex: 1 } };
const item: LineModel = { ...lineOf("first"), style: { listType: "order" } };
const model = editorOf(
  "All (ill) men",
  heading,
  item,
  lineOf("So ", formula, "!"),
  lineOf(table),
  "",
);

const at = (place: string, other?: string, now = model): HistoryEntry => {
  const { cursorSelected, extendedCursorSelected } = stateOf(now, place, other);
  return {
    mainModel: now,
    mainSelected: cursorSelected,
    extendedMainSelected: extendedCursorSelected,
  };
};

// Both states hold the same model, so no edit is found and the words come from the places alone.
test.each([
  ["a character", at("0/0"), at("0/1"), "l"],
  ["a capital one, which mathematics tells apart", at("0/1"), at("0/0"), "capital A"],
  ["a sign that readers pass over", at("0/3"), at("0/4"), "left parenthesis"],
  ["the end of the line", at("0/2"), at("0/13"), "end of line"],
  ["a word", at("0/3"), at("0/10"), "men"],
  ["a heading", at("0/3"), at("1/3"), "heading level 2, Limits"],
  ["an item of a list", at("1/3"), at("2/0"), "list item, first"],
  ["an empty line", at("2/3"), at("5/0"), "empty"],
  ["the selection", at("0/0"), at("0/3", "0/0"), "All selected"],
  ["a selected space", at("0/3"), at("0/4", "0/3"), "space selected"],
  ["into a formula", at("3/3"), at("3/3/mathValue/0/0"), "formula, x-\\frac{a|}"],
  ["into a fraction", at("3/3/mathValue/0/2"), at("3/3/mathValue/0/2/value/0/0"), "numerator, a"],
  [
    "further",
    at("3/3/mathValue/0/2/value/0/1"),
    at("3/3/mathValue/0/2/sub1/0/0"),
    "denominator, empty",
  ],
  ["out of it", at("3/3/mathValue/0/2/sub1/0/0"), at("3/3/mathValue/0/3"), "formula, end of line"],
  ["a sign of a formula", at("3/3/mathValue/0/0"), at("3/3/mathValue/0/1"), "minus"],
  ["a cell", at("4/0/0_0/0/0"), at("4/0/0_1/0/0"), "row 1, column 2, empty"],
  ["a table and its cell", at("3/3"), at("4/0/0_0/0/0"), "table, row 1, column 1, Age"],
  [
    "a line and the part of its formula",
    at("2/0"),
    at("3/3/mathValue/0/2/value/0/1"),
    "So x-\\frac{a|}!, formula, numerator",
  ],
  ["a line above a formula", at("3/3/mathValue/0/0"), at("2/0"), "list item, first"],
  ["nothing new", at("0/1"), at("0/1"), ""],
])("a screen reader says %s", (_, former, now, words) => {
  expect(sayChange(former, now, false)).toBe(words);
});

/**
 * Spreading the first line keeps its id, so the caret counts as staying in its line and the line
 * isn't read anew.
 */
const begin = (...content: readonly (string | Block)[]): EditorModel => {
  const [first, ...others] = model.lines as [LineModel, ...LineModel[]];
  return { ...model, lines: [{ ...first, blocks: lineOf(...content).blocks }, ...others] };
};
const shorter = begin("All men");
const noted = begin("All ", composite("\\footnote"), "men");

// The first and last rows are the same edit; only the restored flag turns silence into "(ill)
// inserted".
test.each([
  ["typed", at("0/4", undefined, shorter), at("0/10"), false, ""],
  ["deleted", at("0/10"), at("0/4", undefined, shorter), false, "(ill) deleted"],
  ["inserted", at("0/4", undefined, shorter), at("0/5", undefined, noted), false, "footnote"],
  ["undone", at("0/4", undefined, shorter), at("0/10"), true, "(ill) inserted"],
])("what was %s", (_, former, now, isRestored, words) => {
  expect(sayChange(former, now, isRestored)).toBe(words);
});
