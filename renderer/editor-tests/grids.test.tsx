/*
 * Runs grid composites such as matrices, arrays and aligned equations in an editor mounted in a
 * real browser. A test usually mounts through mountGrid with the caret already in a cell, acts
 * through the keyboard, the mouse or the grid's own view, and then compares the model's text, the
 * caret's cell or measured positions. Updates are batched, so whatever changes the model has to be
 * followed by a wait for rootBatchUpdater before results are read. The mounted editor is shared
 * state of the page, which is why it is unmounted after each test.
 */
import { afterEach, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { ViewElement } from "../editor-view/types.ts";
import type { TabularComposite } from "../math-composites/grids/TabularComposite.ts";
import type { CompositeBlock, CursorRoute } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { composite, enter, line, mountLines, readText, unmountEditor } from "./mountedEditor.tsx";

afterEach(unmountEditor);

/**
 * Keys are row_column, counted from zero, and the text of a grid lists its cells row by row, so
 * these four read {a}{b}{c}{d} in a grid of two columns.
 */
const letters = { "0_0": "a", "0_1": "b", "1_0": "c", "1_1": "d" };
/**
 * The route passes through mathValue, so it only suits grids inside a math container. A grid that
 * is displayed by itself is entered by its cell key directly, as in enter(["0_0"]).
 */
const inCell = (key: string, charIndex = 0) => enter(["mathValue", key], charIndex);

/** Alone in mathematics, or in its line of text when it is displayed by itself. */
async function mountGrid(grid: CompositeBlock, selected: CursorRoute): Promise<MathEditor> {
  // The container adds a level to each route: a wrapped grid has its cells below mathValue, a
  // displayed one directly below its block. The selected route has to match the form chosen here.
  const isDisplayed = ["\\align", "\\gather"].includes(grid.text);
  const block = isDisplayed ? grid : composite("\\math-container", { mathValue: grid });
  return mountLines([line(block)], { style: { width: 500 }, selected });
}

/**
 * Waiting for the batch updater matters because a key may only have queued its change when the
 * keyboard call returns.
 */
async function press(editor: MathEditor, keys: string): Promise<void> {
  await userEvent.keyboard(keys);
  await editor.rootBatchUpdater.waitFree();
}

/**
 * Strips the container around a wrapped grid, so \math-container{\matrix{1}{2}{3}{4}5} becomes
 * \matrix{1}{2}{3}{4}5. The pattern is anchored at both ends, so anything that lands outside the
 * formula keeps the wrapper in the result and fails the comparison.
 */
const contentOf = (editor: MathEditor) =>
  readText(editor.getModel()).replace(/^\\math-container\{(.*)\}$/, "$1");
/**
 * Reads the key one level down, because the outer key of a wrapped grid is mathValue. For a
 * displayed grid the cell is the outer key, so this doesn't fit there.
 */
const cellOf = (editor: MathEditor) => editor.getEditState().mainSelected?.selected?.key;
/**
 * The cast hides a null when nothing matches; the test of array rules relies on that null to see
 * that the design panel is gone.
 */
const find = <View,>(selector: string) => document.querySelector(selector) as ViewElement<View>;
const rects = (selector: string) =>
  [...document.querySelectorAll(selector)].map((element) => element.getBoundingClientRect());

// The fourth Tab finds no further cell and puts the caret behind the matrix but still inside the
// formula, so 5 follows the last brace.
test("a matrix is filled with Tab, which leaves it behind the last cell", async () => {
  const editor = await mountGrid(composite("\\matrix"), inCell("0_0"));
  await press(editor, "1{Tab}2{Tab}3{Tab}4{Tab}5");
  expect(contentOf(editor)).toBe("\\matrix{1}{2}{3}{4}5");
});

// The first Enter opens the offer and the second accepts what is preselected, a row below. With
// ArrowLeft in between, a column on the left is chosen instead: the row {x}{} becomes {y}{x}{},
// with the caret in its new first cell. Typing works both after Escape and straight after the
// choice.
test("Enter offers a new row or column beside the cell", async () => {
  const editor = await mountGrid(composite("\\matrix", letters), inCell("0_0"));
  await press(editor, "{Enter}{Enter}{Escape}x");
  expect(contentOf(editor)).toBe("\\matrix{a}{b}{x}{}{c}{d}");
  await press(editor, "{Enter}{ArrowLeft}{Enter}y");
  expect(contentOf(editor)).toBe("\\matrix{}{a}{b}{y}{x}{}{}{c}{d}");
});

// A matrix goes into an empty formula, while \align is inserted behind the "a" of a text line. It
// then takes a line of its own with an empty one after it, and its second cell already holds the
// equals sign.
test.each([
  ["\\matrix", "\\math-container{\\matrix{x}{}{}{}}"],
  ["\\align", "a\n\\align{x}{=}\n"],
])("%s is inserted with the caret in its first cell", async (command, expected) => {
  const isText = command === "\\align";
  const editor = await mountLines([line(isText ? "a" : composite("\\math-container"))], {
    selected: isText ? enter([], 1) : enter(["mathValue"]),
  });
  const info = symbolRegistry.getByName(command) as SymbolInfo;
  batchedUpdates.in(() => editor.insertBySymbolInfo(info));
  await press(editor, "x");
  expect(readText(editor.getModel())).toBe(expected);
});

test.each(["\\matrix", "\\cases", "\\array", "\\aligned"])(
  "arrow keys go from cell to cell of %s",
  async (command) => {
    // The size is given explicitly so that the four commands share one 2 by 2 grid, whatever size
    // they would start with.
    const editor = await mountGrid(
      { ...composite(command, letters), row: 2, column: 2 } as CompositeBlock,
      inCell("0_0", 1),
    );
    // The caret starts behind "a", so a single Right already leaves the cell. The repeated 1_0 is
    // intended: the first Left arrives behind "c", the second only passes over that letter, and Up
    // then leads to 0_0.
    const cells: unknown[] = [];
    for (const key of ["Right", "Down", "Left", "Left", "Up"]) {
      await press(editor, `{Arrow${key}}`);
      cells.push(cellOf(editor));
    }
    expect(cells).toEqual(["0_1", "1_1", "1_0", "1_0", "0_0"]);
  },
);

// The caret stands before or behind the whole matrix, level with the gap between its two rows, and
// the upper row is preferred. Right arrives before "a", Left arrives behind "b".
test.each([
  ["Right", 0, "\\matrix{xa}{b}{c}{d}"],
  ["Left", 1, "\\matrix{a}{bx}{c}{d}"],
])("%s enters the upper one of two rows", async (key, charIndex, expected) => {
  const editor = await mountGrid(composite("\\matrix", letters), enter(["mathValue"], charIndex));
  await press(editor, `{Arrow${key}}x`);
  expect(contentOf(editor)).toBe(expected);
});

// Two steps with Shift carry the selection from before "a" into 0_1, so both upper cells are
// selected. A bracket or an index is applied to each cell separately, whereas a letter empties
// them and is written once, in the first.
test.each([
  ["(", "\\matrix{(a)}{(b)}{c}{d}"],
  ["_", "\\matrix{\\index{a}}{\\index{b}}{c}{d}"],
  ["x", "\\matrix{x}{}{c}{d}"],
])("what %s makes of selected cells", async (key, expected) => {
  const editor = await mountGrid(composite("\\matrix", letters), inCell("0_0"));
  await press(editor, `{Shift>}{ArrowRight}{ArrowRight}{/Shift}${key}`);
  expect(contentOf(editor)).toBe(expected);
});

type Command = (view: TabularComposite) => unknown;

// Each case gives the caret's cell, the command, the cells afterwards in row order and the caret's
// new cell. An inserted row or column takes over the index of the one it pushes away, so a row
// above 1_1 leaves the caret at 1_1, now in the empty row. With two rows or columns selected, two
// are inserted. Removal keeps the caret's key if that cell still exists, otherwise it steps back,
// as from 1_1 to 1_0. Removing all rows at once changes nothing.
test.each<[name: string, cell: string, command: Command, content: string, caret: string]>([
  ["row above", "1_1", (view) => view.insertRowAbove(), "{a}{b}{}{}{c}{d}", "1_1"],
  ["row below", "0_0", (view) => view.insertRowBelow(true), "{a}{b}{}{}{c}{d}", "1_0"],
  ["row below, caret kept", "0_0", (view) => view.insertRowBelow(), "{a}{b}{}{}{c}{d}", "0_0"],
  [
    "rows below selected ones",
    "0_0",
    (view) => view.insertRowBelow(true, undefined, ["0_0", "1_0"]),
    "{a}{b}{c}{d}{}{}{}{}",
    "2_0",
  ],
  [
    "columns left of selected ones",
    "1_1",
    (view) => view.insertColumnOnLeft(undefined, ["1_0", "1_1"]),
    "{}{}{a}{b}{}{}{c}{d}",
    "1_0",
  ],
  ["column on the left", "0_1", (view) => view.insertColumnOnLeft(), "{a}{}{b}{c}{}{d}", "0_1"],
  ["column right", "0_1", (view) => view.insertColumnOnRight(true), "{a}{b}{}{c}{d}{}", "0_2"],
  ["no first row", "0_1", (view) => view.removeCurrentRow(), "{c}{d}", "0_1"],
  ["no last column", "1_1", (view) => view.removeCurrentColumn(), "{a}{c}", "1_0"],
  ["nothing left", "0_0", (view) => view.removeCurrentRow(["0_0", "1_0"]), "{a}{b}{c}{d}", "0_0"],
])("%s", async (_name, cell, command, content, caret) => {
  const editor = await mountGrid(composite("\\matrix", letters), inCell(cell));
  // Taken before the command runs. No case removes the row of "c" and "d", so its element can be
  // checked after each of them.
  const lastRow = find("tr:last-child");
  command(find<TabularComposite>(".role-tabular").componentInstance as TabularComposite);
  await editor.rootBatchUpdater.waitFree();
  expect(contentOf(editor)).toBe(`\\matrix${content}`);
  expect(cellOf(editor)).toBe(caret);
  // Rows that stay keep what is drawn of them.
  expect(lastRow.isConnected).toBe(true);
});

// The pointer ends 40 pixels to the right of the cell, yet the caret must stay in 0_1 at index 3,
// behind "bcd", and not jump to another place in the document.
test("a drag past the end of a row stays in its cell, and leaves the grid below it", async () => {
  const grid = composite("\\align", { "0_0": "a", "0_1": "bcd" }, { row: 1, column: 2 });
  const editor = await mountGrid(grid, enter(["0_0"]));
  const cell = [...document.querySelectorAll(".role-tabular :is(editarea, editarea-line)")].find(
    ({ textContent }) => textContent?.startsWith("bcd"),
  );
  const { bottom, left, right, top } = (cell as Element).getBoundingClientRect();
  // Events go to whatever element lies under the point, as with a real pointer, so the move
  // reaches what is beside the cell and not the cell itself. The value 1 for buttons marks the
  // primary button as held, which makes the move a drag.
  const send = (type: string, clientX: number, clientY: number) =>
    document
      .elementFromPoint(clientX, clientY)
      ?.dispatchEvent(
        new MouseEvent(type, { clientX, clientY, buttons: 1, bubbles: true, cancelable: true }),
      );
  const middle = (top + bottom) / 2;
  send("mousedown", left + 1, middle);
  send("mousemove", right + 40, middle);
  await editor.rootBatchUpdater.waitFree();
  expect(editor.getSafeSelected()).toMatchObject({ key: "0_1", selected: { charIndex: 3 } });
  send("mouseup", right + 40, middle);
});

// Two cells of one row are pasted at 1_1, where only one column is left. The grid gains a third
// column, the first row is padded with an empty cell, and "d" is overwritten.
test("cells are copied into another grid, which grows for them", async () => {
  const editor = await mountGrid(composite("\\matrix", letters), inCell("0_0"));
  batchedUpdates.in(() => editor.setSelection(inCell("0_0"), inCell("0_1", 1)));
  await press(editor, "{Control>}c{/Control}");
  batchedUpdates.in(() => editor.setSelection(undefined, inCell("1_1")));
  await press(editor, "{Control>}v{/Control}");
  expect(contentOf(editor)).toBe("\\matrix{a}{b}{}{c}{a}{b}");
});

// A \pmatrix reads as \matrix in the text because its bracket is a property of the block, so the
// bracket has to be looked up in the model.
test("the settings change size and brackets; the caret leaves a row that goes", async () => {
  const editor = await mountGrid(composite("\\pmatrix", letters), inCell("1_1"));
  await userEvent.click(find("bulb"));
  const [rows] = document.querySelectorAll<HTMLInputElement>(".grid-settings label input");
  await userEvent.fill(rows as HTMLInputElement, "1");
  expect(cellOf(editor)).toBe("0_1");
  expect(document.querySelectorAll(".matrix tr")).toHaveLength(1);
  // The field is emptied on the way from 1 to 3, as it is when someone retypes a number. That "c"
  // and "d" come back shows that shrinking the grid hides their row without discarding what it
  // held.
  await userEvent.fill(rows as HTMLInputElement, "");
  await userEvent.fill(rows as HTMLInputElement, "3");
  expect(contentOf(editor)).toBe("\\matrix{a}{b}{c}{d}{}{}");

  await userEvent.click(page.getByRole("button", { name: "[]", exact: true }));
  const container = editor.getModel().lines[0]?.blocks[0] as CompositeBlock;
  expect(container.elements.mathValue?.lines[0]?.blocks[0]).toMatchObject({ bracket: "[" });

  // Escape in the settings has to hand the focus back to the editor: x then lands before "b" in
  // 0_1, where the caret went when its row disappeared.
  (rows as HTMLInputElement).focus();
  await press(editor, "{Escape}x");
  expect(contentOf(editor)).toBe("\\matrix{a}{xb}{c}{d}{}{}");
});

test("rules of an array are switched on the grid", async () => {
  const editor = await mountGrid(composite("\\array", letters), inCell("0_0"));
  await userEvent.click(find("bulb"));
  await userEvent.click(find("main-setting > button"));
  // Picks the second of the vertical lines that directly follow a horizontal one, so the selector
  // depends on the order in which the design panel draws its lines. The chosen rule is drawn by
  // one cell in each row, hence two marked cells.
  await userEvent.click(find("border-line.horizontal-line + .vertical-line + .vertical-line"));
  await userEvent.keyboard("{Escape}");
  await editor.rootBatchUpdater.waitFree();
  expect(find("border-design")).toBeNull();
  expect(document.querySelectorAll("td.vline")).toHaveLength(2);
});

// The right cell starts with an equals sign. Typing one at the start of that cell, or behind "a"
// in the left one, moves on to the given sign without adding another. A sign typed after "b" is
// content and stays, so "a = b=" ends as {a}{=b=}.
test.each([
  ["a{Tab}=b", "a", "=b"],
  ["a{Tab}b=", "a", "=b="],
  ["=", "", "="],
  ["a=b", "a", "=b"],
  ["a = b=", "a", "=b="],
])("%s in aligned equations keeps one given sign", async (keys, left, right) => {
  const editor = await mountGrid(
    { ...composite("\\aligned", { "0_0": "", "0_1": "=" }), row: 1, column: 2 } as CompositeBlock,
    inCell("0_0"),
  );
  await press(editor, keys);
  expect(contentOf(editor)).toBe(`\\aligned{${left}}{${right}}`);
});

// The left sides differ in width, "a+b+c" against "e", so the signs share a left edge only if the
// columns are really aligned. The comparison tolerates less than half a pixel.
test.each(["\\aligned", "\\align"])("%s lines up the relation signs", async (command) => {
  const cells = { "0_0": "a+b+c", "0_1": "=d", "1_0": "e", "1_1": "=f+g" };
  await mountGrid({ ...composite(command, cells), row: 2, column: 2 } as CompositeBlock, enter([]));
  const [first, second] = rects("block.Relation");
  expect(first?.left).toBeCloseTo(second?.left ?? 0, 0);
});

// Two conditions are needed: the bracket has to grow by more than 10 pixels with the new row, and
// it has to match the table within 1 pixel. Missing elements count as height 0 and fail the first.
test("brackets are as high as their matrix, also when it grows", async () => {
  const editor = await mountGrid(composite("\\pmatrix", letters), inCell("0_0"));
  const heights = () => [
    rects("matrix > svg")[0]?.height ?? 0,
    rects("matrix > table")[0]?.height ?? 0,
  ];
  const [before = 0] = heights();
  (find<TabularComposite>(".role-tabular").componentInstance as TabularComposite).insertRowBelow();
  await editor.rootBatchUpdater.waitFree();
  const [bracket = 0, table = 0] = heights();
  expect(bracket).toBeGreaterThan(before + 10);
  expect(Math.abs(bracket - table)).toBeLessThan(1);
});
