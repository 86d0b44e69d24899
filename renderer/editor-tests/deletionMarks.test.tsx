/*
 * Checks in a real browser page how Backspace, Delete and Enter behave at the edges of tables,
 * theorems and formulas. A test mounts an editor with the caret put in a given place, sends
 * keystrokes, and then reads two things back: the model as plain text, and the marks that are
 * drawn over the page. Removal takes two steps, since one stroke marks a row, column or block and
 * a further, separate stroke takes it away. Enter in a matrix likewise offers a side first and
 * inserts afterwards. The mounted editor is taken down after every case, so no caret or mark
 * carries over.
 */
import { afterEach, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { LineStyle } from "../model/records/types.ts";
import {
  composite,
  enter,
  line,
  mountLines,
  pressKey,
  readText,
  unmountEditor,
} from "./mountedEditor.tsx";

afterEach(() => unmountEditor());

/** The caret stands before "d". */
function mountTable(command = "\\matrix"): Promise<MathEditor> {
  // Keys are row and column counted from zero, so "1_1" is the last cell of the two by two table,
  // and the text form lists the cells row by row as {a}{b}{c}{d}.
  const cells = { "0_0": "a", "0_1": "b", "1_0": "c", "1_1": "d" };
  const table = composite(command, cells, { row: 2, column: 2 });
  const formula = composite("\\inline-math", { mathValue: table });
  const selected = { lineIndex: 1, charIndex: 0, key: "mathValue", selected: enter(["1_1"]) };
  return mountLines([line("x"), line(formula)], { selected, style: { width: 300, padding: 50 } });
}
/**
 * Strips the first line, the formula and the table's command, leaving just the cells:
 * "x\n\inline-math{\matrix{a}{b}{c}{d}}" becomes "{a}{b}{c}{d}". Text of another form comes back
 * unchanged, so a failed comparison then shows the whole document.
 */
const readCells = (editor: MathEditor) =>
  readText(editor.getModel()).replace(/^x\n\\inline-math\{\\[a-z-]+(.*)\}$/, "$1");

/** The letters under the marks of what the next key removes. */
const readMarks = () =>
  Array.from(document.querySelectorAll("confirm.primary"), (mark) => {
    // The mark holds no letters of its own to read, so the element at its centre is looked up
    // instead. This works for marks inside the viewport; elsewhere the lookup yields null, which
    // join turns into an empty string, the same result as having no mark.
    const { bottom, left, right, top } = mark.getBoundingClientRect();
    return document.elementFromPoint((left + right) / 2, (top + bottom) / 2)?.textContent;
  }).join("");
const findSwitchKey = () => document.querySelector(".row-column-key");

test("Backspace marks the row of a cell, Tab its column, and the next key removes it", async () => {
  const editor = await mountTable();
  await userEvent.keyboard("{Backspace}");
  expect([readMarks(), findSwitchKey()?.textContent]).toEqual(["cd", "Tab"]);
  await userEvent.keyboard("{Tab}");
  expect([readMarks(), findSwitchKey()?.textContent]).toEqual(["bd", "Tab"]);
  // Counts confirm elements with or without the primary class, whereas readMarks looks at the
  // primary ones.
  expect(document.querySelectorAll("confirm")).toHaveLength(3);
  // Delete finishes what Backspace began: either key carries out the standing mark. The caret was
  // in the second column, so "b" and "d" go and "a" and "c" stay.
  await userEvent.keyboard("{Delete}");
  expect(readCells(editor)).toBe("{a}{c}");
  expect(document.querySelector("confirm")).toBeNull();
});

// The caret stands between "a" and "b". The first stroke erases one letter, the repeats of the
// held key get as far as marking the theorem, and it takes a fresh press without the repeat flag
// to remove it.
test.each(["Backspace", "Delete"])("a held %s removes nothing that it has marked", async (key) => {
  const text = composite("\\theorem", { theorem: "ab" });
  const selected = enter(["theorem"], 1);
  const editor = await mountLines([line(text), line("x")], { selected });
  const keyCode = key === "Delete" ? 46 : 8;
  await pressKey(editor, keyCode, { key });
  for (let stroke = 0; stroke < 3; stroke++) await pressKey(editor, keyCode, { key, repeat: true });
  // Delete takes the letter behind the caret and leaves "a"; Backspace takes the one before it and
  // leaves "b".
  const rest = key === "Delete" ? "a" : "b";
  expect(readText(editor.getModel())).toBe(`\\theorem{${rest}}\nx`);
  await pressKey(editor, keyCode, { key });
  expect(readText(editor.getModel())).not.toContain("theorem");
});

test("a held Backspace that comes from the words below a theorem only marks it", async () => {
  const text = composite("\\theorem", { theorem: "ab" });
  const editor = await mountLines([line(text), line("x")], {
    selected: { lineIndex: 1, charIndex: 1 },
  });
  await pressKey(editor, 8);
  for (let stroke = 0; stroke < 4; stroke++) await pressKey(editor, 8, { repeat: true });
  // The first press erases "x" and the repeats also take away the emptied line, which is why the
  // expected text has no second line. The repeats that are left over must stop at the mark.
  expect([readText(editor.getModel()), readMarks()]).toEqual(["\\theorem{ab}", "ab"]);
});

// The count is the number of strokes until the mark shows. From the empty line below, one stroke
// is spent on getting to the table, so it takes two; directly beside the table one is enough. A
// composite block counts as one character, hence charIndex 1 for the place behind it.
test.each([
  ["Backspace", "below it", { lineIndex: 1, charIndex: 0 }, 2],
  ["Backspace", "behind it", { lineIndex: 0, charIndex: 1 }, 1],
  ["Delete", "before it", { lineIndex: 0, charIndex: 0 }, 1],
])("%s %s marks a table with words before it goes", async (key, _place, selected, count) => {
  const table = composite("\\table", { "0_0": "ab" }, { row: 1, column: 1 });
  const editor = await mountLines([line(table), line()], { selected });
  for (let stroke = 0; stroke < count; stroke++) await userEvent.keyboard(`{${key}}`);
  // Trimmed because the empty second line may still be there, depending on the side the caret came
  // from.
  expect([readText(editor.getModel()).trim(), readMarks()]).toEqual(["\\table{ab}", "ab"]);
  await userEvent.keyboard(`{${key}}`);
  expect(readText(editor.getModel())).not.toContain("ab");
});

// The count is how many separate presses it takes until the document is empty; the table-like
// \align needs four, the other two need two.
test.each([
  ["\\code-section", "rawCode", 2],
  ["\\theorem", "theorem", 2],
  ["\\align", "0_0", 4],
])("Backspace leads out of an empty %s", async (command, key, count) => {
  const editor = await mountLines([line(composite(command))], { selected: enter([key]) });
  for (let stroke = 0; stroke < count; stroke++) await pressKey(editor, 8);
  expect(readText(editor.getModel())).toBe("");
});

test.each<LineStyle>([{ listType: "section" }, { listType: "order", listItemResetIndex: 3 }])(
  "Backspace takes back an Enter at the start of a line with %o",
  async (style) => {
    const editor = await mountLines([{ ...line("ab"), style }]);
    await pressKey(editor, 13);
    await pressKey(editor, 8);
    // toMatchObject also compares the length of an array, so a second line left over from the
    // Enter would fail here, as would a lost list type or reset index.
    expect(editor.getModel().lines).toMatchObject([{ blocks: [{ text: "ab" }], style }]);
  },
);

// Charindex 4 is the formula itself, behind the four characters of "one ". The caret is inside it
// at 0 or 2, the two ends of "xy", and the strokes must reach past the edge without touching the
// formula: two plain ones take two characters, while with Control whole words go.
test.each([
  ["before", 0, "{Backspace}{Backspace}", "on\\inline-math{xy} so"],
  ["before", 0, "{Control>}{Backspace}{Backspace}{/Control}", "\\inline-math{xy} so"],
  ["behind", 2, "{Delete}{Delete}", "one \\inline-math{xy}o"],
  ["behind", 2, "{Control>}{Delete}{Delete}{/Control}", "one \\inline-math{xy}"],
])("at a formula's edge the words %s it are erased", async (_side, charIndex, keys, expected) => {
  const formula = composite("\\inline-math", { mathValue: "xy" });
  const selected = { lineIndex: 0, charIndex: 4, key: "mathValue", selected: enter([], charIndex) };
  const editor = await mountLines([line("one ", formula, " so")], { selected });
  await userEvent.keyboard(keys);
  await expect.poll(() => readText(editor.getModel())).toBe(expected);
});

test("only rows are offered where the columns have to stay", async () => {
  await mountTable("\\plot-cases");
  await userEvent.keyboard("{Backspace}{Tab}");
  // Tab has nothing to switch to here, so the row stays marked and the key hint is absent.
  expect([readMarks(), findSwitchKey()]).toEqual(["cd", null]);
  await userEvent.keyboard("{Escape}{Enter}{ArrowLeft}");
  const sides = document.querySelectorAll("row-column-indicator > span");
  expect(Array.from(sides, ({ textContent }) => textContent)).toEqual(["Row Above", "Row Below"]);
  // ArrowLeft would pick a column in a matrix; here it leaves "Row Below" chosen.
  expect(sides[1]?.className).toBe("chosen");
});

test.each<[string, (editor: MathEditor) => unknown, string]>([
  ["another key", () => userEvent.keyboard("{ArrowRight}{ArrowLeft}"), "{a}{b}{c}{d}"],
  ["typing", () => userEvent.keyboard("y"), "{a}{b}{c}{yd}"],
  [
    "a click",
    () =>
      userEvent.click(document.querySelector("block") as HTMLElement, { position: { x: 1, y: 5 } }),
    "{a}{b}{c}{d}",
  ],
  [
    "somebody else's edit",
    (editor) => editor.colIncrementUpdate({ model: { ...editor.getModel() } }),
    "{a}{b}{c}{d}",
  ],
])("%s takes the mark away", async (_name, act, expected) => {
  const editor = await mountTable();
  await userEvent.keyboard("{Backspace}");
  expect(readMarks()).toBe("cd");
  await act(editor);
  await expect.poll(readMarks).toBe("");
  expect(readCells(editor)).toBe(expected);
  // The mark must be gone from the edit state too, not just from the page, or the next Backspace
  // could still remove the row.
  expect(editor.getEditState().confirmDeleted).toBeFalsy();
});

// The first Enter opens the choice with the row below preselected, an arrow changes the side, and
// the second Enter inserts. The caret keeps its column in a new row and its row in a new column:
// ArrowLeft gives a, empty, b over c, y, d.
test.each([
  ["", "{a}{b}{c}{d}{}{y}"],
  ["{ArrowUp}", "{a}{b}{}{y}{c}{d}"],
  ["{ArrowLeft}", "{a}{}{b}{c}{y}{d}"],
  ["{ArrowRight}", "{a}{b}{}{c}{d}{y}"],
])("Enter in a matrix, then %s and Enter insert there", async (side, expected) => {
  const editor = await mountTable();
  await userEvent.keyboard(`{Enter}${side}{Enter}{Escape}y`);
  expect(readCells(editor)).toBe(expected);
});

// After the first Enter the row is offered but not yet inserted. A typed sign inserts it and lands
// in its first cell, and Tab inserts it and goes on to the second. Undo and a selection end
// without a new row: the "y" goes before "d" in one case and replaces the selected "d" in the
// other.
test.each([
  ["a sign", "{Shift>}Y{/Shift}z", "{a}{b}{c}{d}{Yz}{}"],
  ["nothing yet", "{Shift>}{/Shift}{Enter}{Escape}y", "{a}{b}{c}{d}{}{y}"],
  ["a sign in the row that a second Enter has inserted", "{Enter}yz", "{a}{b}{c}{d}{yz}{}"],
  ["the next cell", "{Tab}y", "{a}{b}{c}{d}{}{y}"],
  ["undo", "{Enter}{Control>}z{/Control}y", "{a}{b}{c}{yd}"],
  ["a selection", "{Shift>}{ArrowRight}{/Shift}y", "{a}{b}{c}{y}"],
])(
  "Enter in a matrix waits for what Shift and Control bring: %s",
  async (_name, keys, expected) => {
    const editor = await mountTable();
    await userEvent.keyboard(`{Enter}${keys}`);
    await expect.poll(() => readCells(editor)).toBe(expected);
  },
);

test("Escape gives the next key to the text, however soon it comes", async () => {
  await mountTable();
  await userEvent.keyboard("{Enter}");
  // dispatchEvent runs the listeners before it returns, so the focus has to be back in the
  // textarea within the handler itself. A move put off to a later task would fail here.
  const press = new KeyboardEvent("keydown", { key: "Escape", bubbles: true });
  document.activeElement?.dispatchEvent(press);
  expect(document.activeElement?.localName).toBe("textarea");
});

test("the choice of a side stays open for more, until the user goes elsewhere", async () => {
  const editor = await mountTable();
  await userEvent.keyboard("{Enter}{ArrowRight}{Enter}{Enter}");
  // Two Enters after ArrowRight insert two columns, and the choice is still open with the same
  // side chosen.
  expect(readCells(editor)).toBe("{a}{b}{}{}{c}{d}{}{}");
  expect(document.querySelector(".chosen")?.textContent).toBe("Right Column");
  await userEvent.click(document.querySelector("block") as HTMLElement);
  await expect.poll(() => document.querySelector("row-column-indicator")).toBeNull();
  await userEvent.keyboard("y");
  expect(readText(editor.getModel())).toContain("y");
});
