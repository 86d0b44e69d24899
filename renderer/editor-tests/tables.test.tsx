/*
 * Puts tables into a mounted editor in a browser page and checks, in measured pixels and in the
 * model, how they answer to dragging, pressing, typing and their menus. A test builds the block
 * with createTable, mounts it, measures, moves an edge with drag or sends keys and clicks, and
 * measures again. The measuring helpers search the whole document anew at each call, so the editor
 * of one test has to be unmounted before the next. Sizes and model are read after the editor's
 * updater has been awaited, since changes reach the page in batches.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { EditorModel, LineStyle, TabularBlock } from "../model/records/types.ts";
import type { TableCellStyle } from "../model/tables/tableBlock.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { dragForTest } from "../ui/dom/dragForTest.ts";
import { getElementRect } from "../ui/dom/elementGeometry.ts";
import "../ui/theme.css";
import { composite, line, mountLines, unmountEditor } from "./mountedEditor.tsx";

beforeEach(() => page.viewport(1400, 800));
afterEach(unmountEditor);

type CellFields = Readonly<Record<string, Partial<EditorModel>>>;

/** Cells named after their keys. */
function createTable(row: number, column: number, fields: CellFields = {}): TabularBlock {
  const table = composite("\\table", {}, { row, column }) as TabularBlock;
  // The given fields are spread last, so a cell with its own lines loses its key as text, while
  // one that gets just a style or a span keeps it.
  const cells = Object.entries(table.elements).map(([key, cell]) => [
    key,
    { ...cell, lines: [line(key)], ...fields[key] },
  ]);
  return { ...table, elements: Object.fromEntries(cells) };
}

const mount = (table: TabularBlock, docZoomPercentage = 100, style: LineStyle = {}) =>
  mountLines([line("before"), { ...line(table), style }, line("behind")], {
    style: { width: 640, margin: 40 },
    docZoomPercentage,
    selected: { lineIndex: 1, charIndex: 0, ...enterCell("0_0") },
  });
const enterCell = (key: string) => ({ key, selected: { lineIndex: 0, charIndex: 0 } });
const tableOf = (editor: MathEditor) => editor.getModel().lines[1]?.blocks[0] as TabularBlock;
const find = (selector: string, index = 0) =>
  document.querySelectorAll<HTMLElement>(selector)[index] as HTMLElement;
const rowHeights = () =>
  [...document.querySelectorAll("tr")].map((row) => getElementRect(row).height);
/**
 * The first row stands for all columns. A cell merged across columns there would leave fewer edges
 * than columns.
 */
const columnEdges = () =>
  [...document.querySelectorAll("tr:first-child > td")].map((cell) => getElementRect(cell).right);
/** Borders lie between pixels. */
const near = (...sizes: readonly number[]) => sizes.map((size) => expect.closeTo(size, -0.4));

/**
 * Handles count from the outer edge: index 0 lies before the first column or row, index n behind
 * the nth. The handle is looked up after the pointer has entered a cell, and the updater is
 * awaited so that the next measurement sees the finished drag.
 */
async function drag(editor: MathEditor, handle: string, index: number, by: [number, number]) {
  await userEvent.hover(find("td"));
  await dragForTest(find(handle, index), [by]);
  await editor.rootBatchUpdater.waitFree();
}

// Distances are in screen pixels, so the same drag must move an edge equally far at both zoom
// levels.
test.each([100, 200])(
  "at %d percent a dragged edge comes to lie where it is left",
  async (zoom) => {
    const editor = await mount(createTable(3, 3), zoom);
    const [first = 0, second = 0, last = 0] = columnEdges();
    // Edge 1 lies between the first two columns. What the first loses the second gains, so the
    // later edges stay.
    await drag(editor, ".resize-column", 1, [-40, 0]);
    // The precision of -0.4 in near allows a difference below 10^0.4 / 2, about 1.26 pixels.
    expect(columnEdges()).toEqual(near(first - 40, second, last));

    const [top = 0, middle = 0, bottom = 0] = rowHeights();
    // Edge 2 is the lower one of the middle row. Unlike columns, rows don't trade height: the last
    // row keeps its own and the table grows.
    await drag(editor, ".resize-row", 2, [0, 30]);
    expect(rowHeights()).toEqual(near(top, middle + 30, bottom));
    // A row is never lower than its text.
    await drag(editor, ".resize-row", 2, [0, -60]);
    // The row was 30 higher than at first and is dragged up by 60, so it stops at its first height
    // instead of 30 below it.
    expect(rowHeights()).toEqual(near(top, middle, bottom));

    await drag(editor, ".resize-column", 3, [-100, 0]);
    expect(columnEdges()).toEqual(near(first - 40, second, last - 100));
    const left = getElementRect(find("td")).left;
    // Dragging the outer left edge moves the table's start and leaves its right end in place.
    await drag(editor, ".resize-column", 0, [50, 0]);
    expect(getElementRect(find("td")).left).toBeCloseTo(left + 50, -0.4);
    expect(columnEdges().at(-1)).toBeCloseTo(last - 100, -0.4);
    // One undo takes back the whole last drag and leaves the three column and row changes before
    // it alone.
    await userEvent.keyboard("{Control>}z{/Control}");
    expect(columnEdges()).toEqual(near(first - 40, second, last - 100));
  },
);

test("in a narrower line columns shrink alike, and narrow ones once the others are half as wide", async () => {
  // Columns with null share what the others leave: (640 - 40 - 216) / 3 = 128.
  const table = { ...createTable(1, 5), columnWidths: [40, 216, null, null, null] };
  await mount(table);
  const widths = (width: number) => {
    // Nothing is awaited between setting the width and measuring, so the columns have to follow by
    // layout alone.
    find("math-type").style.width = `${width}px`;
    return [...document.querySelectorAll("td")].map((cell) => getElementRect(cell).width);
  };
  expect(widths(640)).toEqual(near(40, 216, 128, 128, 128));
  // The narrow column keeps its 40, and the other 600 shrink to 460: 216 * 460 / 600 is about 165,
  // 128 * 460 / 600 about 98.
  expect(widths(500)).toEqual(near(40, 165, 98, 98, 98));
  // The others reach half their width at 40 + 300 = 340. Below that the narrow column shrinks too,
  // at twice their factor f: 80f + 600f = 180 gives f = 0.265, hence about 21, 57 and 34.
  expect(widths(180)).toEqual(near(21, 57, 34, 34, 34));
});

test("a narrow table stands where its line is aligned, its edges and caption with it", async () => {
  const table = createTable(2, 2);
  const caption = { ...table.elements["0_0"], lines: [line("Masses")] } as EditorModel;
  const captioned = { ...table, elements: { ...table.elements, caption } };
  const editor = await mount(captioned, 200, { align: "center" });
  // Centres of the surrounding matrix, the table and the caption's text, which have to coincide
  // before and after the drags.
  const middles = () =>
    ["matrix", "table", ".role-caption-container > span"].map((part) => {
      const { left, right } = getElementRect(find(part));
      return (left + right) / 2;
    });
  const [middle = 0] = middles();
  const whole = getElementRect(find("table"));
  await drag(editor, ".resize-column", 2, [-300, 0]);
  await drag(editor, ".resize-column", 0, [100, 0]);
  expect(middles()).toEqual(near(middle, middle, middle));
  const { left, right } = getElementRect(find("table"));
  // A centred table shrinks on both sides when one edge is dragged, so that the edge stays under
  // the pointer. 300 from the right and 100 from the left make 400 on either side.
  expect([left, right]).toEqual(near(whole.left + 400, whole.right - 400));
  // The handles 0 and 2 are the outer edges of two columns, and their middles have to lie on the
  // narrowed table's sides.
  const edges = [0, 2].map((index) => getElementRect(find(".resize-column", index)));
  expect(edges.map((edge) => (edge.left + edge.right) / 2)).toEqual(near(left, right));
});

test("a table on the right grows to the left", async () => {
  const editor = await mount(createTable(2, 2), 100, { align: "right" });
  const { left, right } = getElementRect(find("table"));
  await drag(editor, ".resize-column", 0, [200, 0]);
  await drag(editor, ".resize-column", 2, [-50, 0]);
  // The table keeps to the right, so the drags of the left edge add up to 200 - 80 = 120, and
  // pulling the right edge inwards in between leaves no trace in the result.
  await drag(editor, ".resize-column", 0, [-80, 0]);
  const dragged = getElementRect(find("table"));
  expect([dragged.left, dragged.right]).toEqual(near(left + 120, right));
});

test("a press on an edge that moves nothing is one into the cell below", async () => {
  const editor = await mount(createTable(2, 2));
  await userEvent.hover(find("td"));
  const edge = find(".resize-row", 1);
  // The lowest pixel row of the handle between the two rows is pressed, and the caret has to land
  // in the lower cell, 1_0.
  await userEvent.click(edge, { position: { x: 20, y: edge.offsetHeight - 1 } });
  expect(editor.getSafeSelected()).toMatchObject({ lineIndex: 1, key: "1_0" });
});

test("rows that merged cells share keep their heights when one of them is dragged", async () => {
  // The cell 1_0 covers the second and third row with five lines of text; 2_0 lies beneath it and
  // is hidden.
  const tall = { rowSpan: 2, lines: Array.from({ length: 5 }, () => line("x")) };
  const table = createTable(4, 3, { "1_0": tall, "2_0": { hidden: true } });
  const sizes = { rowHeights: [50, 60, 70, 50], columnWidths: [100, 300] };
  const editor = await mount({ ...table, ...sizes });
  // The merged cell needs what its last row has, and would take it from the first.
  await drag(editor, ".resize-row", 3, [0, -20]);
  // The five lines need about 129 pixels. With 60 in the second row the third can give up just one
  // of its 70, whatever the drag asks for.
  expect(rowHeights()).toEqual(near(50, 60, 69, 50));
  await drag(editor, ".resize-row", 2, [0, 30]);
  // More height for the second row would let the third be lower, yet it has to stay at 69.
  expect(rowHeights()).toEqual(near(50, 90, 69, 50));
});

test("rows that are merged over all columns have no edge between them and grow as one", async () => {
  const hidden = { hidden: true };
  // Together with 1_0 these five cells make up the two merged rows of three columns.
  const covered = ["1_1", "1_2", "2_0", "2_1", "2_2"].map((key) => [key, hidden]);
  const merged = { "1_0": { rowSpan: 2, colSpan: 3 }, ...Object.fromEntries(covered) };
  const editor = await mount(createTable(4, 3, merged));
  const { height } = getElementRect(find("table"));
  for (const step of [1, 2]) {
    // Without an edge inside the merged rows, index 2 is the one below them. Dragging twice shows
    // that the second drag starts from the height the first one left: 30, then 60.
    await drag(editor, ".resize-row", 2, [0, 30]);
    expect(getElementRect(find("table")).height).toBeCloseTo(height + step * 30, -0.4);
  }
  // Four rows would have five edges, counting the top one; the edge between the merged rows is
  // left out.
  expect(document.querySelectorAll(".resize-row")).toHaveLength(4);
});

test("settings of several cells change only what was set, and the other side of their edges", async () => {
  const red = { borderColor: "#D0021B", borderType: "solid", thickness: 1 };
  const table = createTable(2, 3, {
    "0_0": { style: { padding: 1, borders: { left: red } } },
    "0_1": { style: { padding: 0.5, backgroundColor: "#FFFFFF" } },
  });
  const editor = await mount(table);
  const select = { lineIndex: 1, charIndex: 0 };
  // The selection spans two cells of the first row, so the settings apply to both and to no cell
  // of the third column.
  batchedUpdates.in(() =>
    editor.setSelection({ ...select, ...enterCell("0_0") }, { ...select, ...enterCell("0_1") }),
  );
  await editor.rootBatchUpdater.waitFree();

  await userEvent.click(find("matrix.table > bulb"));
  expect(find(".cell-count").textContent).toBe("2 Cells Selected");
  await userEvent.click(page.getByRole("menuitem", { name: "Cell(s) Settings" }));
  const padding = page.getByRole("spinbutton", { name: "Padding" });
  // The cells have paddings of 1 and 0.5, so the field stays empty, and an untouched field must
  // not overwrite either of them.
  expect(padding.element()).toHaveProperty("value", "");
  await userEvent.click(page.getByRole("combobox", { name: "Line type: Bottom" }));
  await userEvent.click(page.getByRole("option", { name: "Dashed" }));
  await userEvent.click(page.getByRole("button", { name: "OK" }));
  await editor.rootBatchUpdater.waitFree();

  const styles = (key: string) => tableOf(editor).elements[key]?.style as TableCellStyle;
  const dashed = { borderType: "dashed", thickness: 1 };
  // The new bottom line joins the red left one instead of replacing the borders as a whole.
  expect(styles("0_0")).toMatchObject({ padding: 1, borders: { left: red, bottom: dashed } });
  expect(styles("0_0").backgroundColor).toBeUndefined();
  expect(styles("0_1")).toMatchObject({ padding: 0.5, backgroundColor: "#FFFFFF" });
  expect(styles("0_1").borders?.left?.borderColor).toBeUndefined();
  // The lower edge of 0_1 is the upper edge of 1_1, so the cell below gets the line as well. Below
  // the unselected third column nothing is written.
  expect(styles("1_1")).toEqual({ borders: { top: dashed } });
  expect(styles("1_2")).toBeUndefined();
});

/**
 * Both contents are far wider than a cell, which has about 640 / 3 = 213 pixels: sixty letters,
 * and a rectangle from 20 to 580.
 */
const formula = composite("\\inline-math", { mathValue: "x".repeat(60) });
const box = { p1: { x: 20, y: 10 }, p2: { x: 580, y: 90 } };
const shapes = [{ id: "dp1", type: "rectangle", data: box }];
const drawing = { ...composite("\\diagram", {}), shapes };

test.each([
  ["a formula", 100, formula, ".math-container-symbol"],
  ["a formula", 200, formula, ".math-container-symbol"],
  ["a drawing", 100, drawing, ".shapes-region > g"],
  ["a drawing", 200, drawing, ".shapes-region > g"],
])("%s at %d percent fits its cell, but for who works in it", async (_, zoom, block, shown) => {
  const editor = await mount(createTable(1, 3, { "0_1": { lines: [line(block)] } }), zoom);
  // Negative while the content ends inside the middle cell, positive by as much as it sticks out
  // to the right.
  const overhang = () => getElementRect(find(shown)).right - getElementRect(find("td", 1)).right;
  expect(overhang()).toBeLessThan(0);
  // The cell gets 40 narrower, so the content has to be fitted again and not just once at the
  // start.
  await drag(editor, ".resize-column", 2, [-40, 0]);
  expect(overhang()).toBeLessThan(0);
  // Clicking into the content starts work in it, and it is then shown unfitted, more than 50
  // pixels over the edge. The force option skips the checks that would wait for the element to be
  // clickable.
  await userEvent.click(find(shown), { force: true });
  await editor.rootBatchUpdater.waitFree();
  expect(overhang()).toBeGreaterThan(50);
});

test("a caption is added from the menu, typed into, moved and deleted", async () => {
  const editor = await mount(createTable(1, 2));
  await userEvent.click(find("matrix.table > bulb"));
  await userEvent.click(page.getByRole("menuitem", { name: "Add Caption" }));
  // Nothing is clicked between the menu and the typing, so adding the caption has to put the caret
  // into it.
  await userEvent.keyboard("Masses");
  expect(find(".table-caption").textContent).toBe("Masses");
  await userEvent.keyboard("{Enter}below");
  // Enter leaves the caption for a new line behind the table. Had the caret gone into the existing
  // line, the text would be joined with "behind".
  expect(editor.getModel().lines[2]?.blocks[0]?.text).toBe("below");
  await userEvent.click(find(".table-caption line"));
  await userEvent.click(page.getByTitle("Move caption above"));
  expect(find("matrix.table").firstElementChild?.className).toContain("role-table-caption");
  await userEvent.click(page.getByTitle("Delete caption"));
  // Deleting removes the caption's entry from the elements, and the caret, which was in it, goes
  // to the first cell.
  expect(Object.keys(tableOf(editor).elements)).toEqual(["0_0", "0_1"]);
  expect(editor.getEditState().mainSelected?.key).toBe("0_0");
});

test.each([
  ["\\image-container", "caption"],
  ["\\boxed-container", "value"],
])("Tab leads from the text of a block in a cell to the cells beside: %s", async (command, key) => {
  const cell = { lines: [line(composite(command, { [key]: "a" }))] };
  const editor = await mount(createTable(1, 3, { "0_1": cell }));
  const cellAfter = async (keys: string) => {
    // The route goes three levels deep: the table's cell, the block in it, and the end of that
    // block's one letter. It is set anew for each key, so both directions start from the middle
    // cell.
    const inner = { lineIndex: 0, charIndex: 0, key, selected: { lineIndex: 0, charIndex: 1 } };
    const route = { lineIndex: 1, charIndex: 0, key: "0_1", selected: inner };
    batchedUpdates.in(() => editor.setSelection(route, route));
    await editor.rootBatchUpdater.waitFree();
    await userEvent.keyboard(keys);
    return editor.getEditState().mainSelected;
  };
  expect(await cellAfter("{Tab}")).toMatchObject({ key: "0_2" });
  expect(await cellAfter("{Shift>}{Tab}{/Shift}")).toMatchObject({ key: "0_0" });
});

test("a press above or below a table goes before or behind it, wherever it is", async () => {
  const editor = await mount(createTable(2, 2));
  const press = async (x: number, y: number) => {
    const target = document.elementFromPoint(x, y) as HTMLElement;
    const event = new MouseEvent("mousedown", { clientX: x, clientY: y });
    // The handler is called directly with the element at the point, as a mouse press there would
    // give it.
    batchedUpdates.in(() => editor.handleSelectFromPosition(target, event, false));
    await editor.rootBatchUpdater.waitFree();
    return editor.getSafeSelected();
  };
  const { bottom, left, right, top } = getElementRect(find("table"));
  for (const x of [left + 20, right - 20]) {
    // The table is one position in its line: index 0 is before it and 1 behind it, near its left
    // side as well as its right.
    expect(await press(x, top - 4)).toMatchObject({ lineIndex: 1, charIndex: 0 });
    expect(await press(x, bottom + 4)).toMatchObject({ lineIndex: 1, charIndex: 1 });
  }
});

// The text colour follows the ground as it appears: black on light green, light grey on dark
// green. White at a fifth of its strength still lets the dark page through, so it counts as dark.
test.each([
  ["light", "#B8E986", "rgb(0, 0, 0)"],
  ["dark", "#417505", "rgb(224, 224, 224)"],
  ["hardly coloured", "rgba(255, 255, 255, 0.2)", "rgb(224, 224, 224)"],
])("in a dark document text on %s ground can be read", async (_name, ground, color) => {
  const style = { backgroundColor: ground };
  const marked = { id: "t", text: "b", style: { bgColor: ground } };
  await mountLines([line(createTable(1, 1, { "0_0": { style } })), line(marked)], {
    darkMode: true,
  });
  // An element that isn't found gives undefined, which fails the comparison instead of throwing.
  const colorOf = (element: Element | undefined) => element && getComputedStyle(element).color;
  expect(colorOf(find("td line"))).toBe(color);
  const blocks = [...document.querySelectorAll("line.root block")];
  expect(colorOf(blocks.find(({ textContent }) => textContent === "b"))).toBe(color);
});
