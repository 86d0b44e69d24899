/*
 * Runs short editing scenarios beside blocks that fill a line, with documents written in a small
 * notation before and after. `readLine` turns a written line into a model and `writeLines` turns
 * the model back, so both must agree on the marks and signs. A scenario is a list of acts,
 * functions that take the editor, and they are run one after another with a wait for drawing in
 * between. The same table of scenarios also tests undo: after the result is checked, the acts are
 * taken back and the lines must read as they did at the start.
 */
import { afterEach, expect, test } from "vitest";
import { getController } from "../editor-input/editorContainerController.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { LineModel, LineStyle } from "../model/records/types.ts";
import { createLatexEntry } from "../symbol-input/latexEntries.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import {
  composite,
  line,
  mountLines,
  pressKey,
  readText,
  unmountEditor,
  whenDrawn,
} from "./mountedEditor.tsx";

// A block that fills its line, and what people do beside it. A line reads "1. words", "1- words" when
// it belongs to the item above, "# words" for a heading; "=" is a formula, "T" a theorem, "L" a LaTeX
// table.

afterEach(unmountEditor);

/**
 * The blank belongs to the mark, so "1. " alone is an empty item and not the text "1.".
 */
const marks: readonly (readonly [mark: string, style: LineStyle])[] = [
  ["1. ", { listType: "order" }],
  ["1- ", { listType: "order", listTypeSkip: true }],
  ["# ", { listType: "section" }],
];

/**
 * "1- =" becomes a line with `listTypeSkip` that holds a formula. Content that is no sign stays
 * text, and empty content gives a line without blocks.
 */
function readLine(written: string): LineModel {
  const [mark, style] = marks.find(([start]) => written.startsWith(start)) ?? ["", undefined];
  const content = written.slice(mark.length);
  const block = {
    "=": composite("\\math-container", { mathValue: "x" }),
    T: composite("\\theorem", { theorem: "x" }),
    L: composite("\\latex-table", { "0_0": "x" }, { row: 1, column: 1 }),
  }[content];
  return { ...line(...(content ? [block ?? content] : [])), ...(style && { style }) };
}

const writeLines = (editor: MathEditor) =>
  editor.getModel().lines.map((given) => {
    const { listType, listTypeSkip } = given.style ?? {};
    const mark = listType === "section" ? "# " : listType ? (listTypeSkip ? "1- " : "1. ") : "";
    const text = readText({ lines: [given] });
    const signs = { "math-container": "=", theorem: "T", "latex-table": "L" };
    // The content is optional because a formula that an act has just inserted is empty, while one
    // from `readLine` holds "x". Both read as "=".
    const command = /^\\([a-z-]+)\{x?\}$/.exec(text)?.[1];
    return mark + (signs[command as keyof typeof signs] ?? text);
  });

type Act = (editor: MathEditor) => unknown;
const key =
  (keyCode: number, modifiers?: KeyboardEventInit): Act =>
  (editor) =>
    pressKey(editor, keyCode, modifiers);
/**
 * Key codes of Backspace, Delete and Enter.
 */
const [backspace, remove, enter] = [key(8), key(46), key(13)];
const [selectUp, selectDown] = [38, 40].map((code) => key(code, { shiftKey: true })) as [Act, Act];
/**
 * Control+Alt+1 for a heading and, below, Control+Shift+7 for an ordered list.
 */
const heading = key(49, { ctrlKey: true, altKey: true });
const list = key(55, { ctrlKey: true, shiftKey: true });
const type: Act = (editor) => editor.insertText("a");
const typeBlank: Act = (editor) => editor.insertText(" ");
const formula: Act = (editor) =>
  editor.insertBySymbolInfo(symbolRegistry.getByName("\\math-container") as SymbolInfo);
const typed =
  (latex: string): Act =>
  (editor) =>
    editor.insertBySymbolInfo(createLatexEntry(latex, "text") as SymbolInfo);
/**
 * Skips the clipboard: the lines go straight to the controller's `insertLines`, and the editor
 * applies the result as its own edit.
 */
const paste =
  (...lines: readonly string[]): Act =>
  (editor) => {
    const cm = editor.getContainerModel();
    editor.handleResult(getController(editor).insertLines(lines.map(readLine), cm));
  };

// A row holds the name, the lines, the caret as "line/character", the acts and the lines expected.
// A block counts as one character, so "0/1" beside "T" is behind the theorem and "0/0" is before
// it. In "a formula within an item" the caret at "0/1" cuts "1. ab" into "1. a" and "1- b" with
// "1- =" between them, and the next item keeps its own number.
test.each<[string, readonly string[], caret: string, readonly Act[], readonly string[]]>([
  ["words below it", ["T"], "0/1", [type], ["T", "a"]],
  ["not their blank", ["T"], "0/1", [typeBlank, type], ["T", "a"]],
  ["words in the empty line below", ["T", ""], "0/1", [type], ["T", "a"]],
  ["Enter leads there", ["T", "", "b"], "0/1", [enter, type], ["T", "a", "b"]],
  ["a pasted block leaves it there", ["T", ""], "0/1", [paste("=")], ["T", "=", ""]],
  ["a heading takes it", ["T", ""], "0/1", [heading, type], ["T", "# a"]],
  ["nobody needs one over words", ["ab", "c"], "0/2", [formula], ["ab", "=", "c"]],
  ["an item goes on", ["1. ab", "1- =", "1. "], "1/1", [type], ["1. ab", "1- =", "1- a"]],
  ["or the next begins", ["1. ab", "1- =", "1. "], "1/1", [enter, type], ["1. ab", "1- =", "1. a"]],
  ["words above it", ["T"], "0/0", [type], ["a", "T"]],
  ["a heading below it", ["T"], "0/1", [heading, type], ["T", "# a"]],
  ["a heading in its list", ["1. ab", "1- ="], "1/1", [heading, type], ["1. ab", "1- =", "# a"]],
  ["a pasted heading", ["T"], "0/1", [paste("# b")], ["T", "# b"]],
  [
    "a formula within an item",
    ["1. ab", "1. c"],
    "0/1",
    [formula],
    ["1. a", "1- =", "1- b", "1. c"],
  ],
  ["behind an item", ["1. ab", "1. c"], "0/2", [formula], ["1. ab", "1- =", "1. c"]],
  ["behind the last one", ["1. ab"], "0/2", [formula], ["1. ab", "1- =", "1. "]],
  ["in an empty one", ["1. ab", "1. "], "1/0", [formula], ["1. ab", "1. =", "1. "]],
  ["in an empty line", ["ab", "", "c"], "1/0", [formula], ["ab", "=", "c"]],
  ["pasted behind an item", ["1. ab", "1. c"], "0/2", [paste("=")], ["1. ab", "1- =", "1. c"]],
  ["the list goes on below it", ["1. ab", "=", "c"], "2/0", [list], ["1. ab", "1- =", "1. c"]],
  ["and beside it", ["1. ab", "="], "1/1", [list, type], ["1. ab", "1- =", "1. a"]],
  [
    "a typed list of all selected lines",
    ["a", "=", "b", "c"],
    "0/0",
    [selectDown, selectDown, selectDown, typed("enumerate")],
    ["1. a", "1- =", "1. b", "c"],
  ],
  [
    "headings, too",
    ["a", "b", "c"],
    "0/0",
    [selectDown, selectDown, typed("section")],
    ["# a", "# b", "c"],
  ],
  [
    "and of a list, whose blocks leave it",
    ["1. a", "1- T", "1. b"],
    "0/0",
    [selectDown, selectDown, heading],
    ["# a", "T", "1. b"],
  ],
  [
    "a table has no number in a list",
    ["a", "L", "b", "c"],
    "0/0",
    [selectDown, selectDown, selectDown, list],
    ["1. a", "1- L", "1. b", "c"],
  ],
  ["Backspace asks first", ["ab", "=", "c"], "2/0", [backspace], ["ab", "=", "c"]],
  ["and then takes its line", ["ab", "=", "c"], "2/0", [backspace, backspace, type], ["ab", "ac"]],
  ["Delete, too", ["ab", "=", "c"], "0/2", [remove, remove, type], ["aba", "c"]],
  ["a selection of lines stops at it", ["ab", "=", "c"], "0/0", [selectDown, remove], ["=", "c"]],
  ["from below, too", ["ab", "=", "cd"], "2/1", [selectUp, remove], ["ab", "=", "d"]],
  ["from its own line it leads away", ["ab", "="], "1/0", [backspace, type], ["aba", "="]],
])("%s", async (_name, lines, caret, acts, expected) => {
  const editor = await mountLines(lines.map(readLine));
  const [lineIndex = 0, charIndex = 0] = caret.split("/").map(Number);
  // No start is passed, so this sets a bare caret and not a range.
  batchedUpdates.in(() => editor.setSelection(undefined, { lineIndex, charIndex }));
  for (const act of acts) {
    await act(editor);
    // The next act must meet the editor as the last one left it, drawn and with its caret in
    // place.
    await whenDrawn();
  }
  expect(writeLines(editor)).toEqual(expected);
  // One undo for each act. Some acts only move the caret or select, so there can be more undos
  // than edits, and the surplus must do no harm.
  for (const _act of acts) await pressKey(editor, 90, { ctrlKey: true });
  expect(writeLines(editor)).toEqual(lines);
});

test("all lines become one list with its formulas", async () => {
  const editor = await mountLines(["a", "=", "b", "="].map(readLine));
  const [start, end] = [0, 3].map((lineIndex) => ({ lineIndex, charIndex: lineIndex && 1 }));
  batchedUpdates.in(() => editor.setSelection(start, end as NonNullable<typeof end>));
  await list(editor);
  // The formulas join the list without a number, so "b" is item 2 and not 3.
  expect(writeLines(editor)).toEqual(["1. a", "1- =", "1. b", "1- ="]);
});
