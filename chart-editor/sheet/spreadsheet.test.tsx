/*
 * Drives the spreadsheet grid in a real page with clicks, keys and clipboard events, and compares
 * the data it gives back with the rows expected. A new grid is rendered before each test and
 * reached through the shared variable, so tests begin by filling it and then select a cell to type
 * in. What the grid does after an event may come later, and is waited for. The last tables of
 * cases call the clipboard reader and the number reader directly and have no use for the grid.
 */
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { SpreadsheetSource } from "../../renderer/plot/charts/types.ts";
import { batchedUpdates } from "../../renderer/ui/dom/batchedUpdates.ts";
import "../../renderer/ui/theme.css";
import { createSampleChart } from "../../renderer/plot/charts/sampleCharts.ts";
import { clipboardTable } from "./clipboardTable.ts";
import { decimalCommas } from "./decimalCommas.ts";
import { SpreadsheetGrid } from "./SpreadsheetGrid.tsx";

let root: Root;
let grid: SpreadsheetGrid;
const onDataChange = vi.fn();

beforeEach(async () => {
  await page.viewport(900, 500);
  onDataChange.mockClear();
  const host = document.body.appendChild(document.createElement("div"));
  // The height matters to the test that drags a formula: it moves the pointer to 450, which has to
  // lie below the host and still inside the viewport.
  host.style.cssText = "display: grid; width: 800px; height: 300px";
  root = createRoot(host);
  // The tests call the grid without waiting for a render, so its ref has to be set by the time
  // this hook ends.
  batchedUpdates.in(() =>
    root.render(
      <SpreadsheetGrid
        ref={(instance) => {
          // React passes null on unmounting; the last instance is kept then, so the variable needs
          // no type for nothing.
          grid = instance ?? grid;
        }}
        onDataChange={onDataChange}
      />,
    ),
  );
});
afterEach(() => {
  root.unmount();
  document.body.replaceChildren();
});

/**
 * Each argument is one row, and none at all gives an empty sheet.
 */
const fill = (...data: SpreadsheetSource["data"]) => grid.setData({ data, columns: [] });

/** The cell as it stands on the page. */
function find(name: string): HTMLElement {
  // "C4" gives the third cell of the fourth row element; 65 is the code of "A". Rows are counted
  // among those on the page, so the name fits only while the first of them is row 1, and columns
  // after Z can't be named.
  const [, column = "", row = ""] = name.match(/([A-Z])(\d+)/) ?? [];
  const rows = document.querySelectorAll(".sheet-row");
  const cells = rows[Number(row) - 1]?.querySelectorAll(".sheet-cell");
  return cells?.[column.charCodeAt(0) - 65] as HTMLElement;
}
/**
 * Forced, because the click is meant for the place of the cell, even if something else lies over
 * it there.
 */
const select = (name: string) => userEvent.click(find(name), { force: true });
/**
 * Opens the menu on the selection, so a cell must have been selected before.
 */
const choose = async (command: string) => {
  await userEvent.click(document.querySelector(".sheet-selection") as Element, {
    button: "right",
    force: true,
  });
  await userEvent.click(page.getByRole("menuitem", { name: command }));
};

test("what is typed and computed is the chart's data", async () => {
  await fill();
  expect(grid.getData()).toEqual({ data: [], columns: [] });
  await select("C2");
  // "5,0" is stored as "5.0". The formulas then give 5*2-10 = 0 and 5/4 = 1.25, so a result of
  // zero has to show as "0" and not as an empty cell.
  await userEvent.keyboard("5,0{Enter}=C2*2-10{Enter}=C2/4{Enter}");
  expect(grid.getData().data).toEqual([
    ["", "", ""],
    ["", "", "5.0"],
    ["", "", "=C2*2-10"],
    ["", "", "=C2/4"],
  ]);
  expect([3, 4].map((row) => find(`C${row}`).textContent)).toEqual(["0", "1.25"]);
  expect(grid.getProcessedValue({ row: 3, column: 2 })).toBe(1.25);
  await vi.waitFor(() => expect(onDataChange).toHaveBeenLastCalledWith(grid.getData(), grid));

  // A press names a cell while a formula waits for one.
  await select("A1");
  // The formula ends with an operator, so the click on C2 writes that name into it instead of
  // moving the selection there.
  await userEvent.keyboard("=1+");
  await select("C2");
  await userEvent.keyboard("{Enter}");
  expect(grid.getData().data[0]).toEqual(["=1+C2", "", ""]);
});

test("a table is typed row by row with Tab and Enter", async () => {
  await fill();
  await select("B1");
  // Tab goes right and Enter goes back to the column where the row was begun: 1, 2 and 3 fill B1
  // to D1, then 4 lands in B2, not in D2.
  await userEvent.keyboard("1{Tab}2{Tab}3{Enter}4{Tab}5{Enter}6{Enter}7");
  expect(grid.getData().data).toEqual([
    ["", "1", "2", "3"],
    ["", "4", "5", ""],
    ["", "6", "", ""],
    ["", "7", "", ""],
  ]);
  // Another cell begins another table.
  await userEvent.keyboard("{Tab}");
  // 9 has to land in D4, below the 8; if the column of the first table were still remembered, it
  // would go to column B.
  await select("D3");
  await userEvent.keyboard("8{Enter}9");
  expect(grid.getData().data[3]).toEqual(["", "7", "", "9"]);
});

test("long data can be gone on with below their last row", async () => {
  // More rows than a sheet has at least, so the last text stands in the last filled row and the
  // next one needs a row added below it.
  await fill(...Array.from({ length: 300 }, (_, row) => [`${row}`]));
  await select("A1");
  await userEvent.keyboard("{Control>}{ArrowDown}{/Control}{Enter}new{Enter}next{ArrowDown}last");
  expect(grid.getData().data.slice(299)).toEqual([["299"], ["new"], ["next"], ["last"]]);
});

test("formulas follow their cells, and undo brings all back", async () => {
  const data = [
    ["1", "=A1+1"],
    ["2", "=SUM(A1:A2)"],
  ];
  // The inserted row pushes A2 down to A3, so the end of the range follows while A1 stays. The
  // inserted column then moves both ends from A to B.
  await fill(...data);
  await select("A2");
  await choose("Insert Rows Above");
  expect(grid.getData().data).toEqual([
    ["1", "=A1+1"],
    ["", ""],
    ["2", "=SUM(A1:A3)"],
  ]);
  await choose("Insert Columns Left");
  expect(grid.getData().data[2]).toEqual(["", "2", "=SUM(B1:B3)"]);
  await userEvent.keyboard("{Control>}zz{/Control}");
  expect(grid.getData().data).toEqual(data);
  // Two undos took back both insertions and one redo brings back the first, so the row is empty
  // but has two columns, not three.
  await userEvent.keyboard("{Control>}y{/Control}{Delete}");
  expect(grid.getData().data[1]).toEqual(["", ""]);
});

test("a formula is dragged down into rows that aren't in sight yet", async () => {
  await fill(...Array.from({ length: 300 }, (_, row) => [`${row}`]));
  await select("B1");
  await userEvent.keyboard("=A1*2{Enter}");
  await select("B1");
  // A dispatched event belongs to no active pointer, and the browser's own method would throw for
  // it.
  vi.spyOn(Element.prototype, "setPointerCapture").mockReturnValue();
  const handle = document.querySelector("[data-fill]") as HTMLElement;
  const { x, y } = handle.getBoundingClientRect();
  const send = (type: string, clientY: number) =>
    handle.dispatchEvent(new PointerEvent(type, { bubbles: true, clientX: x, clientY }));
  // Repeated moves below the sheet's lower edge have to scroll it on to the last of the 300 rows.
  // The pointer is let go only once the filling shows, or there would be nothing to fill in yet.
  send("pointerdown", y);
  // The sheet ends after 300 pixels.
  for (let move = 0; move < 60; move++) send("pointermove", 450);
  await vi.waitFor(() => expect(document.querySelector(".sheet-filling")).toBeTruthy());
  send("lostpointercapture", 450);
  await vi.waitFor(() => expect(grid.getData().data.at(-1)).toEqual(["299", "=A300*2"]));
  // The replaced method sits on the prototype of all elements and would stay so for the tests
  // after this one.
  vi.restoreAllMocks();
});

test("copies of formulas name the cells beside them; other programs get values", async () => {
  await fill(["1", "=A1*10"], ["2"], ["3"]);
  await select("B1");
  await userEvent.copy();
  await select("B2");
  await userEvent.paste();
  // One row further down, A1 becomes A2, and 2*10 shows as 20.
  expect(grid.getData().data[1]).toEqual(["2", "=A2*10"]);
  expect(find("B2").textContent).toBe("20");
  await userEvent.keyboard("{Escape}");

  const transfer = new DataTransfer();
  // Pasted at B2, this covers B2 to C3. The break at its end adds no row, and "8,5" arrives as
  // 8.5.
  transfer.setData("text/plain", "x\t7\r\ny\t8,5\r\n");
  const event = new ClipboardEvent("paste", { clipboardData: transfer, bubbles: true });
  document.activeElement?.dispatchEvent(event);
  await vi.waitFor(() => expect(grid.getData().data[2]).toEqual(["3", "y", "8.5"]));
});

test("data of one's own take the place of the whole sample, but not of others that were typed", async () => {
  const sample = createSampleChart("scatter").jexcelSource;
  const paste = async () => {
    await select("A1");
    const transfer = new DataTransfer();
    transfer.setData("text/plain", "day\t5\nnight\t6");
    const event = new ClipboardEvent("paste", { clipboardData: transfer, bubbles: true });
    document.activeElement?.dispatchEvent(event);
    await vi.waitFor(() => expect(grid.getData().data[0]?.[0]).toBe("day"));
  };
  await fill(...sample.data.map((row) => row.map(String)));
  // One value typed into the sample, inside it or beside it, still leaves it a sample that the
  // paste replaces as a whole.
  for (const stray of ["", "A1", "B7", "E1"]) {
    if (stray) {
      await select(stray);
      await userEvent.keyboard("0{Enter}");
    }
    await paste();
    expect(grid.getData().data).toEqual([
      ["day", "5"],
      ["night", "6"],
    ]);
    // One undo takes back the paste, and a second one the stray value where there was one.
    await userEvent.keyboard(`{Control>}z${stray && "z"}{/Control}`);
    expect(grid.getData().data).toEqual(sample.data);
  }
  await select("B8");
  // Two typed cells make the data the user's own: the paste then writes over its own block alone,
  // and row 8 stays.
  await userEvent.keyboard("9{Tab}7{Enter}");
  await paste();
  expect(grid.getData().data.at(-1)).toEqual(["8", "9", "7"]);
  await fill(...sample.data.map((row) => row.map(String)));
  await select("F1");
  // A single formula is enough for that.
  await userEvent.keyboard("=SUM(B1:B4){Enter}");
  await paste();
  expect(grid.getData().data[0]).toContain("=SUM(B1:B4)");
});

test.each([
  ["comes with its cells", "<tr><td>L</td><td>5</td></tr>", "L 5"],
  [
    "has texts for headings",
    "<tr><td><b>L</b></td><td style='background-color:red'>5</td></tr><tr><td>a</td><td>6</td></tr>",
    "L '5/a 6",
  ],
  ["may be bold", "<tr><th>L</th><th>5</th></tr><tr><th>a</th><th>6</th></tr>", "L 5/a 6"],
])("a table that was copied from a document %s", async (_what, rows, read) => {
  await fill([""]);
  await select("A1");
  const transfer = new DataTransfer();
  // The plain text differs from the cells in the HTML, so the result tells which of them was read.
  // "'5" is a number kept as text because its row is a heading; where all rows are bold, none is,
  // and 5 stays a number.
  transfer.setData("text/plain", "\\table{L|5}");
  transfer.setData("text/html", `<div><table>${rows}</table></div>`);
  const event = new ClipboardEvent("paste", { clipboardData: transfer, bubbles: true });
  document.activeElement?.dispatchEvent(event);
  const getText = () => grid.getData().data.map((row) => row.join(" "));
  await vi.waitFor(() => expect(getText().join("/")).toBe(read));
});

test.each([
  [
    "1\t2\n3\t4",
    [
      ["1", "2"],
      ["3", "4"],
    ],
  ],
  ["a\t\r\n", [["a", ""]]],
  ['"two\nlines"\t"say ""hi"""\t5" pipe', [["two\nlines", 'say "hi"', '5" pipe']]],
])("a table of the clipboard %j", (text, table) => {
  // An empty last cell is kept though the line break behind it begins no row. A quotation mark
  // inside a text, as in 5" pipe, opens nothing. Writing and reading again has to give the same
  // table.
  expect(clipboardTable.read(text)).toEqual(table);
  expect(clipboardTable.read(clipboardTable.write(table))).toEqual(table);
});

test.each([
  ["60310.1  12.31   0.02\n 60311.1 12.4 0.02\n\n", "60310.1|12.31|0.02/60311.1|12.4|0.02"],
  ["Date V\r\n2027-01-02 12.3\r\n", "Date|V/2027-01-02|12.3"],
  ["60310,1;12,31;\n60311,1;12,4;V", "60310,1|12,31|/60311,1|12,4|V"],
  ['Town, People\n"Rome, Lazio", 12\n"Bonn", 3', "Town|People/Rome, Lazio|12/Bonn|3"],
  ["60310.1,12.31", "60310.1|12.31"],
  ["x,y\n1,2\n2,4", "x|y/1|2/2|4"],
  // One column
  ["1,5 kg\n2,5 kg", "1,5 kg/2,5 kg"],
  ["Length, cm\n1,5\n2,7", "Length, cm/1,5/2,7"],
  ["Room 5\nRoom 7", "Room 5/Room 7"],
  ["Berlin, 2027", "Berlin, 2027"],
  ["12 500\n1 200 000", "12 500/1 200 000"],
  ["=IF(A1,1,2)\n=IF(A2,1,2)", "=IF(A1,1,2)/=IF(A2,1,2)"],
  ["Jan 5, 2027\nMay 6, 2027", "Jan 5, 2027/May 6, 2027"],
  ["1,234.5\n\n12,345.6", "1,234.5//12,345.6"],
])("the columns of a text file: %j", (text, table) => {
  // In the expected texts "/" parts rows and "|" parts cells, so no case can have these signs in a
  // cell. "//" is an empty row that stays when the text is one column.
  expect(clipboardTable.read(text)).toEqual(table.split("/").map((row) => row.split("|")));
});

test.each([
  // A comma before three digits is read as the other cells have it, or as the user's language.
  ["Time|1,234|1.234,5|0,5|-1,5E-3|12,5%", "Time|1.234|1234.5|0.5|-1.5E-3|12.5%", false],
  ["(£310,500)|(402)|(a)", "-310,500|-402|(a)", false],
  ["12,50 €|-€ 3|$1.5|−2,5e−3|in €|=$A$1−1", "12.50|-3|1.5|-2.5e-3|in €|=$A$1−1", false],
  [
    "12 500|-1\u202f200\u202f000|12’500.5|12 500 €|05 123",
    "12500|-1200000|12500.5|12500|05 123",
    false,
  ],
  ["Time|11,29±0,02|−1.234,5 ± 1|a±b", "Time|11.29±0.02|-1234.5 ± 1|a±b", false],
  ["1,234|12,345", "1,234|12,345", false],
  ["Year|1|24.000 €|6.250 €|0 €", "Year|1|24000|6250|0", true],
  ["1.234 €|12,50 €", "1234|12.50", false],
  ["1.499 €|1.525 €", "1.499|1.525", false],
  ["1.500 €|2.75|10,000", "1.500|2.75|10,000", true],
  ["1.234.567|-1.234|0.5", "1234567|-1234|0.5", false],
  ["12.345|1.235|€ 1.235|1.234.5", "12.345|1.235|1.235|1.234.5", true],
  ["1,234|12,345", "1.234|12.345", true],
  ["1,234,567|1,234|0.5", "1,234,567|1,234|0.5", true],
  ["1,234.5|1.5|a, b|1,2,3", "1,234.5|1.5|a, b|1,2,3", true],
  ['=(0,5+MAX(1,5))*A1|=0,5&"1,5"', '=(0.5+MAX(1,5))*A1|=0.5&"1,5"', false],
])("numbers with a comma: %s", (written, read, hasLocalComma) => {
  const cells = [written.split("|")];
  // The language is passed in, so the result doesn't hang on the browser that runs the test.
  // "1,234" becomes 1.234 beside "0,5", which can only have a decimal comma, but alone it is left
  // to the language.
  const points = decimalCommas.toPoints(cells, hasLocalComma);
  expect(points).toEqual([read.split("|")]);
  // True for the cases where a bare number lost its comma. "12,50 €" doesn't count, as its
  // currency sign keeps it from matching as a number.
  expect(decimalCommas.areIn(cells, points)).toBe(/^Time|1\.234\|/.test(read));
});
