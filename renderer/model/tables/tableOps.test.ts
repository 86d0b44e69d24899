/*
 * Checks table edits on small grids in which a cell holds its own key as text unless a test says
 * otherwise, so that after an edit the text tells which cell came from where. A test builds a
 * normalized table, runs edits on it and compares a drawing of the grid, or fields such as widths,
 * rules and ids. The last suite chains random edits for three kinds of table and checks after each
 * one that the grid is still whole.
 */
import { describe, expect, test } from "vitest";
import { modelFactory } from "../records/modelFactory.ts";
import type {
  BlockStyle,
  CellStyle,
  EditorModel,
  TableRuleLine,
  TabularBlock,
} from "../records/types.ts";
import { cellNeighbours } from "./cellNeighbours.ts";
import { latexTableBehavior } from "./latexTableBehavior.ts";
import { tableCells } from "./tableCells.ts";
import { tableOps } from "./tableOps.ts";
import { tabularKeys } from "./tabularKeys.ts";

type CellFields = Partial<EditorModel>;

/** A table whose cells hold their own keys; `cells` adds to some of them. */
function createTable(
  row: number,
  column: number,
  cells: Record<string, CellFields> = {},
  fields: Partial<TabularBlock> = {},
): TabularBlock {
  const keys = tabularKeys.getKeysOfRange({
    minRow: 0,
    minCol: 0,
    maxRow: row - 1,
    maxCol: column - 1,
  });
  const elements = Object.fromEntries(
    keys.map((key) => [
      key,
      { ...modelFactory.createOneTextEditor(key, `id${key}`), ...cells[key] },
    ]),
  );
  const table = modelFactory.createComposite("\\table");
  // The fields come last, so they can replace the text "\table" and with it the kind of table.
  // Normalizing here sets up the cells that merged ones cover, so a test needs to give only the
  // span of the anchor.
  return tableOps.normalizeCells({ ...table, row, column, elements, ...fields });
}

const textOf = (cell: EditorModel | undefined) =>
  cell?.lines.map((line) => line.blocks.map((block) => block.text).join("")).join("|");

/** One text per row; a hidden cell is ".", a merged one shows its columns × rows. */
function draw(table: TabularBlock): string[] {
  return Array.from({ length: table.row }, (_, row) =>
    Array.from({ length: table.column }, (_, column) => {
      const { editor, hidden, colSpan, rowSpan } = tableCells.getCellInfo(table, row, column);
      if (hidden) return ".";
      return `${textOf(editor)}${colSpan * rowSpan > 1 ? `(${colSpan}x${rowSpan})` : ""}`;
    }).join(" "),
  );
}

const merged2x2 = { "0_0": { colSpan: 2, rowSpan: 2 } };

describe("rows and columns", () => {
  const wide = createTable(2, 3, { "0_0": { colSpan: 2 } });
  const tall = createTable(4, 2, { "0_0": { rowSpan: 3 } });
  // The edits run while the suite is being set up, and several start from the same `wide` or
  // `tall`, so an edit must leave its input unchanged. Removing 0_0 from `tall` takes rows 0 to 2,
  // its whole span; removing 1_1 takes row 1 alone, and the span shrinks from 3 to 2.
  const cases: [string, TabularBlock, string[]][] = [
    [
      "a column right of a merged cell goes behind its span",
      tableOps.insertColumnOnRight(wide, "0_0"),
      ["0_0(2x1) .  0_2", "1_0 1_1  1_2"],
    ],
    [
      "a column inside a merged cell widens it",
      tableOps.insertColumnOnLeft(wide, "1_1"),
      ["0_0(3x1) . . 0_2", "1_0  1_1 1_2"],
    ],
    [
      "a row below a merged cell goes below its span",
      tableOps.insertNewRowBelow(tall, "0_0"),
      ["0_0(1x3) 0_1", ". 1_1", ". 2_1", " ", "3_0 3_1"],
    ],
    [
      "the key of a merged cell removes all of its rows",
      tableOps.removeRows(tall, ["0_0"]),
      ["3_0 3_1"],
    ],
    [
      "a row that a merged cell crosses goes alone",
      tableOps.removeRows(tall, ["1_1"]),
      ["0_0(1x2) 0_1", ". 2_1", "3_0 3_1"],
    ],
    [
      "a merged cell whose first row goes continues in the next",
      tableOps.removeRows(createTable(3, 2, { "0_1": { rowSpan: 2 } }), ["0_0"]),
      ["1_0 0_1", "2_0 2_1"],
    ],
    [
      "columns are removed alike",
      tableOps.removeColumns(createTable(2, 3, { "0_1": { colSpan: 2 } }), ["1_1", "1_0"]),
      ["0_1", "1_2"],
    ],
  ];
  test.each(cases)("%s", (_name, table, expected) => {
    expect(draw(table)).toEqual(expected);
  });

  test("the cell that takes over a merged cell keeps its own id and shows", () => {
    // Row 0 goes, and with it the anchor 0_1, so the covered cell 1_1 moves up and takes over the
    // lines. It has no span, since 2 shrinks to 1.
    const table = createTable(3, 2, { "0_1": { rowSpan: 2 } });
    const { "0_1": cell } = tableOps.removeRows(table, ["0_0"]).elements;
    expect(cell).toEqual({ id: "id1_1", lines: table.elements["0_1"]?.lines });
    // `toEqual` treats a field that is undefined like one that is absent, so this asks for the
    // field itself to be gone.
    expect(cell).not.toHaveProperty("hidden");
  });

  test("new cells look like those of the row or column they were asked for", () => {
    const style: CellStyle = { align: "right" };
    const lines = [modelFactory.createPureTextLine("5", { align: "right", listType: "section" })];
    const table = createTable(1, 2, { "0_0": { style, lines } });
    const { "0_1": cell } = tableOps.insertColumnOnRight(table, "0_0").elements;
    expect(cell?.style).toBe(style);
    expect(cell?.lines).toMatchObject([{ blocks: [], style: { align: "right" } }]);
    expect(cell?.lines[0]?.style).not.toHaveProperty("listType");
    const { "0_0": emptied } = tableOps.clearCells(table, ["0_0"]).elements;
    expect(emptied?.lines).toMatchObject([{ blocks: [], style: { align: "right" } }]);
  });

  test("the caption survives every removal, behind the cells", () => {
    const caption = modelFactory.createOneTextEditor("Results");
    const table = createTable(3, 3);
    // Here the caption is the first key, and the loop expects 0_0 in that place afterwards, so an
    // edit must also write the cells ahead of it.
    const captioned = { ...table, elements: { caption, ...table.elements } };
    for (const next of [
      tableOps.removeRows(captioned, ["1_0"]),
      tableOps.removeColumns(captioned, ["0_0", "0_1"]),
      tableOps.insertNewRowAbove(captioned, "0_0"),
    ]) {
      expect(next.elements.caption).toBe(caption);
      expect(Object.keys(next.elements)[0]).toBe("0_0");
    }
  });

  test("widths and heights stay with their columns and rows", () => {
    const table = createTable(3, 3, {}, { columnWidths: [10, 20, 30], rowHeights: [1, 2, 3] });
    // All three widths are set, so the new column copies the 20 of its neighbour. With a null
    // among them, as in `partly`, it gets null. A new row gets null even where all heights are
    // set.
    expect(tableOps.insertColumnOnLeft(table, "0_1").columnWidths).toEqual([10, 20, 20, 30]);
    const partly = { ...table, columnWidths: [10, null, 30] };
    expect(tableOps.insertColumnOnRight(partly, "0_2").columnWidths).toEqual([10, null, 30, null]);
    expect(tableOps.removeColumns(table, ["0_0"]).columnWidths).toEqual([20, 30]);
    expect(tableOps.insertNewRowBelow(table, "1_0").rowHeights).toEqual([1, 2, null, 3]);
    expect(tableOps.removeRows(table, ["1_0"]).rowHeights).toEqual([1, 3]);
  });

  const { adjustModelByRowCollumn, insertColumnOnLeft, insertColumnOnRight } = tableOps;
  const remove = (grid: TabularBlock, ...keys: string[]) => tableOps.removeColumns(grid, keys);
  // Each case names the cells with a number, the edit, and the cells that have one afterwards. The
  // expected places are the second column of a pair or, where the last pair is incomplete, the
  // last column: with numbers at 0_1 and 0_3, a new first column makes five columns, and the
  // numbers end up at 0_3 and 0_4.
  test.each<[string, string[], (grid: TabularBlock) => TabularBlock, string[]]>([
    ["a column to its right", ["0_0"], (grid) => insertColumnOnRight(grid, "0_0"), ["0_1"]],
    ["a further pair", ["0_1"], (grid) => insertColumnOnRight(grid, "0_1"), ["0_1"]],
    ["a larger grid", ["0_2"], (grid) => adjustModelByRowCollumn(grid, 1, 4), ["0_3"]],
    ["a smaller grid", ["0_3"], (grid) => adjustModelByRowCollumn(grid, 1, 2), ["0_1"]],
    ["its column removed", ["0_1"], (grid) => remove(grid, "0_1"), ["0_0"]],
    ["all others removed", ["0_3"], (grid) => remove(grid, "0_1", "0_2", "0_3"), ["0_0"]],
    [
      "a column that came and went",
      ["0_1"],
      (grid) => remove(insertColumnOnRight(insertColumnOnLeft(grid, "0_0"), "0_2"), "0_3"),
      ["0_2"],
    ],
    ["two of them", ["0_1", "0_3"], (grid) => insertColumnOnLeft(grid, "0_0"), ["0_3", "0_4"]],
    ["one of two removed", ["0_1", "0_3"], (grid) => remove(grid, "0_2", "0_3"), ["0_1"]],
  ])("the number of an equation stays where numbers show: %s", (_name, keys, change, shown) => {
    const tagged = keys.map((key) => [key, { tagInfo: { type: "auto", tagId: key } }]);
    const column = Number(keys.at(-1)?.slice(2)) + 1;
    const grid = createTable(1, column, Object.fromEntries(tagged), { text: "\\align" });
    const { elements } = change(grid);
    expect(Object.keys(elements).filter((name) => elements[name]?.tagInfo)).toEqual(shown);
  });

  test("rules and alignments of an array stay with their columns", () => {
    const array = createTable(1, 3, {}, {
      text: "\\array",
      vLines: [0, 2, 3],
      aligns: { 0: "left", 2: "right" },
    } as Partial<TabularBlock>);
    // A number in `vLines` is the index of a rule. The new column stands at 1, so rule 0 stays, 2
    // and 3 move to 3 and 4, and the new column takes the "left" of column 0.
    expect(tableOps.insertColumnOnRight(array, "0_0")).toMatchObject({
      vLines: [0, 3, 4],
      aligns: { 0: "left", 1: "left", 3: "right" },
    });
    expect(tableOps.removeColumns(array, ["0_1"])).toMatchObject({
      vLines: [0, 1, 2],
      aligns: { 0: "left", 1: "right" },
    });
  });
});

describe("merging", () => {
  test("gathers the lines of all cells and can be undone", () => {
    // The empty 0_1 adds no line to the merged text. The covered cells give up their text but keep
    // their ids, and taking the merge apart leaves all the lines in 0_0.
    const table = createTable(2, 2, { "0_1": { lines: modelFactory.createEmptyEditor().lines } });
    const merged = tableOps.mergeCells(table, ["0_0", "1_1"]);
    expect(draw(merged)).toEqual(["0_0|1_0|1_1(2x2) .", ". ."]);
    expect(merged.elements["1_1"]?.id).toBe("id1_1");
    expect(draw(tableOps.unmergeCells(merged, "0_0"))).toEqual(["0_0|1_0|1_1 ", " "]);
  });

  test("takes whole rectangles only", () => {
    const table = createTable(3, 3, { "1_1": { colSpan: 2 } });
    expect(tableOps.isMergable(["0_0", "1_1"], table)).toBe(false);
    expect(tableOps.isMergable(["0_0", "1_2"], table)).toBe(true);
  });

  test("clears the width of a column that shows no cell any more", () => {
    const table = createTable(1, 3, {}, { columnWidths: [10, 20, 30] });
    expect(tableOps.mergeCells(table, ["0_0", "0_1"]).columnWidths).toEqual([10, null, 30]);
  });

  test("spans end at the grid's edge and at the next merged cell", () => {
    // The 4 columns of 0_0 are cut to 2, because 0_2 is a merged cell itself. The 9 × 9 span at
    // 2_1 is cut to the 3 × 1 that the grid has left, and 1_0, which is marked hidden but covered
    // by no cell, shows again.
    const table = createTable(3, 4, {
      "0_0": { colSpan: 4 },
      "0_2": { rowSpan: 2 },
      "2_1": { colSpan: 9, rowSpan: 9 },
      "1_0": { hidden: true },
    });
    expect(draw(table)).toEqual(["0_0(2x1) . 0_2(1x2) 0_3", "1_0 1_1 . 1_3", "2_0 2_1(3x1) . ."]);
    expect(tableOps.normalizeCells(table)).toBe(table);
  });
});

test("moves and neighbours take a merged cell as one", () => {
  const table = createTable(3, 3, merged2x2);
  expect(tableOps.getLeftAvailableCellKey("0_2", table)).toBe("0_0");
  expect(tableOps.getAboveAvailableCellKey("2_1", table)).toBe("0_0");
  expect(tableOps.getRightAvailableCellKey("0_0", table)).toBe("0_2");
  expect(tableOps.getBelowAvailableCellKey("2_0", table)).toBeNull();
  expect(cellNeighbours.getBelowAvailableCellKeys("0_0", table)).toEqual(["2_0", "2_1"]);
  expect(cellNeighbours.getLeftAvailableCellKeys("0_2", table)).toEqual(["0_0"]);
  const route = { lineIndex: 4, charIndex: 1 };
  // 1_1 is hidden, so the search goes back through 1_0, also hidden, to the end of row 0 and stops
  // at 0_2. It does not jump to the anchor 0_0, and the rest of the route is kept.
  expect(tableOps.findSafeCursorBackward(table, route, "1_1")).toEqual({
    ...route,
    key: "0_2",
    selected: { lineIndex: 0, charIndex: 0 },
  });
});

test("pasted cells grow the table and are never hidden below a merged cell", () => {
  const source = createTable(2, 2);
  // The source takes rows 1 and 2 and columns 1 and 2, so the table gets a third column. It lands
  // on a position that 0_0 covered, and the merge is given up: 0_1 and 1_0 show their own texts
  // again.
  expect(draw(tableOps.replaceAtKey(createTable(3, 2, merged2x2), "1_1", source))).toEqual([
    "0_0 0_1 ",
    "1_0 0_0 0_1",
    "2_0 1_0 1_1",
  ]);
});

test("cells of another program look like those that they replace, but for what they bring", () => {
  const right = [modelFactory.createPureTextLine("5", { align: "right" })];
  const center = [modelFactory.createPureTextLine("6", { align: "center" })];
  const old = { lines: right, style: { padding: 2, backgroundColor: "red" } };
  const source = createTable(2, 2, {
    "0_1": { lines: center, style: { backgroundColor: "blue" } },
  });
  const table = createTable(1, 2, { "0_0": old, "0_1": old });
  // 1_0 lies in the row that the paste adds, and in the foreign case it looks like the old cells
  // too. Alignment and fill that the source brings win: 0_1 is centred and blue. As one source
  // cell has a fill, the old red goes from the others, while the padding stays.
  const looks = (isForeign: boolean) => {
    const { elements } = tableOps.replaceAtKey(table, "0_0", source, isForeign);
    return ["0_0", "0_1", "1_0"].map((key) => [
      elements[key]?.lines[0]?.style?.align,
      elements[key]?.style,
    ]);
  };
  // Where some are coloured, the others are not.
  expect(looks(true)).toEqual([
    ["right", { padding: 2 }],
    ["center", { padding: 2, backgroundColor: "blue" }],
    ["right", { padding: 2 }],
  ]);
  expect(looks(false)).toEqual([
    [undefined, undefined],
    ["center", { backgroundColor: "blue" }],
    [undefined, undefined],
  ]);
});

test("values without any format from another program are written like the old ones, all others as they were", () => {
  const write = (text: string, style?: BlockStyle): CellFields => ({
    lines: [modelFactory.createLineFromBlock(modelFactory.createTextBlock(text, { style }))],
  });
  const table = createTable(1, 3, {
    "0_0": write("Min", { isBold: true, hyperLink: "a.org" }),
    "0_1": write("9", { isBold: true, color: "red" }),
    "0_2": write("8", { color: "red" }),
  });
  // Clearing leaves no text to take a format from, yet the loop expects the same results for
  // `emptied` as for `table`, so an emptied cell must still carry the format it was written in.
  const emptied = tableOps.clearCells(table, ["0_0", "0_1", "0_2"]);
  const plain = createTable(1, 3);
  const colored = createTable(1, 3, { "0_0": write("7", { color: "blue" }) });
  const paste = (to: TabularBlock, source: TabularBlock, isForeign: boolean) => {
    const { elements } = tableOps.replaceAtKey(to, "0_0", source, isForeign);
    return ["0_0", "0_1", "0_2"].map((key) => elements[key]?.lines[0]?.blocks[0]?.style ?? {});
  };
  const old = [{ isBold: true }, { isBold: true, color: "red" }, { color: "red" }];
  for (const to of [table, emptied]) {
    expect(paste(to, plain, true)).toEqual(old);
    expect(paste(to, plain, false)).toEqual([{}, {}, {}]);
    for (const isForeign of [true, false]) {
      // A single coloured text makes the whole source count as formatted, so the cells beside it
      // stay plain instead of taking the old format.
      expect(paste(to, colored, isForeign)).toEqual([{ color: "blue" }, {}, {}]);
    }
  }
});

// In 150 the two widths shrink to 69 each, which leaves 12 for the column without a width; 10 + 38
// in 60 leaves 12 as well. Widths that fit, as in 250, stay. None of these goes below 10, even
// where the total is 5.
test.each([
  [[100, 100, null], 150, [69, 69, null]],
  [[100, 100, null], 250, [100, 100, null]],
  [[20, 200, null], 60, [10, 38, null]],
  [[20, 20, null], 5, [10, 10, null]],
])("columns of widths %j in %i get %j", (columnWidths, total, expected) => {
  const table = createTable(1, 3, {}, { columnWidths });
  expect(tableOps.recalculateColumnWidth(table, total).columnWidths).toEqual(expected);
});

test("a grid that shrinks keeps the text outside for when it grows again", () => {
  // Only the empty cells of row 2 vanish when the grid shrinks to one row; 1_0 and 1_1 stay in
  // `elements` outside it. Growing to 2 × 3 brings them back, with a blank third column.
  const empty = modelFactory.createEmptyEditor();
  const table = createTable(3, 2, { "2_0": empty, "2_1": empty });
  expect(Object.keys(tableOps.adjustModelByRowCollumn(table, 1, 2).elements)).toEqual([
    "0_0",
    "0_1",
    "1_0",
    "1_1",
  ]);
  const grown = tableOps.adjustModelByRowCollumn(
    tableOps.adjustModelByRowCollumn(table, 1, 1),
    2,
    3,
  );
  expect(draw(grown)).toEqual(["0_0 0_1 ", "1_0 1_1 "]);
});

describe("rules of a LaTeX table", () => {
  const full: TableRuleLine = { nOfLines: 1 };
  const partial = (...borders: boolean[]): TableRuleLine => ({ borders });
  const create = (row: number, column: number, rules: Partial<TabularBlock>, cells = {}) =>
    createTable(row, column, cells, { text: "\\latex-table", ...rules });

  test("a new column continues the rules around it", () => {
    const table = create(1, 3, {
      vLines: [full, full, full, full],
      hLines: [partial(true, true), { ...full, booktabRule: true }],
    });
    // The first rule is drawn in columns 0 and 1 only. A column right of 0_0 takes its section
    // from column 0 and is drawn; one left of 0_2 takes that of column 2 and is not.
    const inside = tableOps.insertColumnOnRight(table, "0_0");
    expect(inside.hLines).toEqual([partial(true, true, true), { ...full, booktabRule: true }]);
    expect(tableOps.insertColumnOnLeft(table, "0_2").hLines?.[0]).toEqual(partial(true, true));
    expect(tableOps.insertColumnOnRight(table, "0_2").vLines).toEqual([
      full,
      full,
      full,
      full,
      full,
    ]);
    expect(tableOps.insertColumnOnLeft(table, "0_0").vLines).toEqual([
      null,
      full,
      full,
      full,
      full,
    ]);
  });

  test("a partial rule becomes a full one when nothing else is left", () => {
    const table = create(2, 1, { vLines: [partial(true), null], hLines: [full, full, full] });
    const next = tableOps.removeRows(table, ["1_0"]);
    expect(next).toMatchObject({ vLines: [full, null], hLines: [full, full] });
  });

  test("a row below one with a booktabs rule gets a plain rule", () => {
    const top = { nOfLines: 1, booktabRule: true };
    const table = create(1, 1, { hLines: [top, { nOfLines: 2 }] });
    expect(tableOps.insertNewRowBelow(table, "0_0").hLines).toEqual([top, full, { nOfLines: 2 }]);
  });

  test("a rule across a merged cell is single, the outer ones stay", () => {
    const double = { nOfLines: 2 };
    const hLines = [double, double, double, double];
    const table = create(3, 2, { hLines }, { "0_0": { rowSpan: 2 } });
    // Rule 1 runs between rows 0 and 1, through the cell at 0_0, and `createTable` has normalized
    // it already. It turns single over its whole length, though column 1 is not merged.
    expect(table.hLines).toEqual([double, full, double, double]);
  });

  test("copied cells take the rules around and inside them along", () => {
    const table = create(3, 3, {
      hLines: [null, full, partial(false, true, true), { nOfLines: 3 }],
      vLines: [null, null, full, { nOfLines: 2 }],
    });
    const range = { minRow: 1, maxRow: 2, minCol: 1, maxCol: 2 };
    // The method expects the counts of the rectangle together with the rules of the larger table.
    // Rules 1 to 3 of each direction bound rows and columns 1 and 2; the partial one is drawn in
    // both remaining columns, so it becomes full.
    expect(
      latexTableBehavior.handleExtractTabular({ ...table, row: 2, column: 2 }, range),
    ).toMatchObject({
      hLines: [full, full, { nOfLines: 3 }],
      vLines: [null, full, { nOfLines: 2 }],
    });
  });
});

describe.each(["\\table", "\\latex-table", "\\array"])("a long row of edits of a %s", (text) => {
  test("keeps the grid whole, its input unchanged and every id unique", () => {
    const random = createRandom(20270101);
    const pick = (count: number) => Math.floor(random() * count);
    const isArray = text === "\\array";
    let table = createTable(
      3,
      3,
      {},
      {
        text,
        ...(!isArray && { columnWidths: [50, null, 80], rowHeights: [null, 20, null] }),
        hLines: isArray ? [0, 1, 3] : [{ nOfLines: 2 }, null, { borders: [true] }, { nOfLines: 1 }],
        vLines: isArray ? [0, 3] : [{ nOfLines: 1 }, { borders: [false, true] }, null, null],
      },
    );
    const caption = modelFactory.createOneTextEditor("caption");
    table = { ...table, elements: { ...table.elements, caption } };

    for (let step = 0; step < 2000; step += 1) {
      const before = JSON.stringify(table);
      const position = tabularKeys.getKeyFromRowCol(pick(table.row), pick(table.column));
      // Edits start at a visible cell, so a covered position is swapped for its anchor. `other` is
      // used as it comes and may be hidden.
      const key = tableOps.checkAndFindValidKeyPosition(position, table);
      const other = tabularKeys.getKeyFromRowCol(pick(table.row), pick(table.column));
      const next = edit(table, key, other, pick(9), step);
      expect(JSON.stringify(table)).toBe(before);
      expect(next.elements.caption).toBe(caption);
      expect(findFaults(next), `step ${step}`).toEqual([]);
      table = next;
    }
  });
});

function edit(table: TabularBlock, key: string, other: string, kind: number, step: number) {
  const isLarge = table.row * table.column > 60;
  // Above 60 cells only the two removals are left, as 4 + kind % 2 is 4 or 5. Otherwise inserts
  // and pastes could let the grid grow throughout the 2000 steps.
  switch (isLarge ? 4 + (kind % 2) : kind) {
    case 0:
      return tableOps.insertColumnOnLeft(table, key);
    case 1:
      return tableOps.insertColumnOnRight(table, key);
    case 2:
      return tableOps.insertNewRowAbove(table, key);
    case 3:
      return tableOps.insertNewRowBelow(table, key);
    case 4:
      return keepIfGone(table, tableOps.removeRows(table, [key]));
    case 5:
      return keepIfGone(table, tableOps.removeColumns(table, [key]));
    case 6: {
      const keys = tableOps.getRangedKeys(key, other);
      const canMerge = table.text !== "\\array" && tableOps.isMergable(keys, table);
      return canMerge ? tableOps.mergeCells(table, keys) : table;
    }
    case 7:
      return tableOps.unmergeCells(table, key);
    default: {
      const source = createTable(2, 2, step % 3 === 0 && table.text !== "\\array" ? merged2x2 : {});
      // `createTable` gives the same ids each time, so the step is added to them. Without it a
      // second paste could bring ids that the table has already, and the check for unique ids
      // would fail.
      const cells = Object.entries(source.elements).map(([name, cell]) => [
        name,
        { ...cell, id: `${cell?.id} ${step}` },
      ]);
      return tableOps.replaceAtKey(table, key, { ...source, elements: Object.fromEntries(cells) });
    }
  }
}

/** The editor empties a last row or column in place of removing it. */
function keepIfGone(table: TabularBlock, next: TabularBlock): TabularBlock {
  return next.row === 0 || next.column === 0
    ? tableOps.clearCells(table, tabularKeys.getAllValidTabularKeys(table))
    : next;
}

/** Every position belongs to exactly one visible cell, and lists are no longer than the grid. */
function findFaults(table: TabularBlock): string[] {
  const faults: string[] = [];
  const size = table.row * table.column;
  const owners = new Map<string, string>();
  tableCells.cellLoop(table, ({ key, rIndex, cIndex, rowSpan, colSpan, editor, hidden }) => {
    if (!editor?.lines.length) faults.push(`${key} has no lines`);
    if (hidden) return;
    const covered = tabularKeys.getKeysOfRange({
      minRow: rIndex,
      minCol: cIndex,
      maxRow: rIndex + rowSpan - 1,
      maxCol: cIndex + colSpan - 1,
    });
    // Two visible cells on one position are reported here. The count of owners below finds the
    // rest: a position that is hidden but not covered lowers it, and a span that reaches past the
    // edge raises it.
    for (const position of covered) {
      if (owners.has(position)) faults.push(`${position} is in ${owners.get(position)} and ${key}`);
      owners.set(position, key);
    }
  });
  if (owners.size !== size) faults.push(`${owners.size} of ${size} positions show`);
  const ids = new Set(Object.values(table.elements).map((cell) => cell?.id));
  // The 1 is for the caption. Ids that occur twice make the set smaller, cells left outside the
  // grid make it larger.
  if (ids.size !== size + 1) faults.push("an id is there twice, or a cell too many");
  if ((table.columnWidths?.length ?? 0) > table.column) faults.push("too many widths");
  if ((table.rowHeights?.length ?? 0) > table.row) faults.push("too many heights");
  return faults;
}

/** A small generator with a seed, so that a failure comes again. */
function createRandom(seed: number): () => number {
  let state = seed;
  return () => {
    // `Math.imul` multiplies in 32 bits and `>>> 0` makes the sum an unsigned number below 2 **
    // 32, so the result is at least 0 and below 1, and `pick(9)` gives 0 to 8.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}
