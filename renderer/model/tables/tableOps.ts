import { blockKinds } from "../records/blockKinds.ts";
import { blockUtils } from "../records/blockUtils.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelQueries } from "../records/modelQueries.ts";
import { tagInfoVisibility } from "../records/tagInfoVisibility.ts";
import type {
  CompositeBlock,
  CursorRoute,
  EditingContext,
  EditorModel,
  TabularBlock,
} from "../records/types.ts";
import { emptyLineFormat } from "../styles/emptyLineFormat.ts";
import { hiddenColumnWidths } from "./hiddenColumnWidths.ts";
import { tableBehaviors } from "./tableBehaviors.ts";
import { crossAxes, spanFields, type TableAxis, tableCells } from "./tableCells.ts";
import { tableNavigation } from "./tableNavigation.ts";
import { tabularKeys } from "./tabularKeys.ts";

type Cells = Record<string, EditorModel | undefined>;

/** The narrowest column that a table keeps when others need room. */
const minimumWidth = 10;

/** The structural edits of tables, with the look-ups that their callers need beside them. */
export const tableOps = {
  ...tableNavigation,
  makeSureNoWidthForHiddenColumn: hiddenColumnWidths.makeSureNoWidthForHiddenColumn,
  normalizeCells,

  insertNewRowAbove: (table: TabularBlock, key: string) => insertBefore(table, key, "row"),
  insertNewRowBelow: (table: TabularBlock, key: string) => insertAfter(table, key, "row"),
  insertColumnOnLeft: (table: TabularBlock, key: string) => insertBefore(table, key, "column"),
  insertColumnOnRight: (table: TabularBlock, key: string) => insertAfter(table, key, "column"),

  /** Removes every row that the cells occupy; `row` is 0 when none is left. */
  removeRows: (table: TabularBlock, keys: readonly string[]) => removeAll(table, keys, "row"),
  removeColumns: (table: TabularBlock, keys: readonly string[]) => removeAll(table, keys, "column"),

  isMergable,
  mergeCells,
  unmergeCells,

  modifyEditors(
    table: TabularBlock,
    keys: readonly string[],
    change: (cell: EditorModel, key: string) => EditorModel,
  ): TabularBlock {
    const named = new Set(keys);
    return tableCells.mapCells(table, (cell, _index, key) =>
      named.has(key) ? change(cell, key) : cell,
    );
  },

  /** Empties cells; they keep their place, spans and format, also for what is written there next. */
  clearCells: (table: TabularBlock, keys: readonly string[]): TabularBlock =>
    tableOps.modifyEditors(table, keys, (cell) =>
      modelQueries.isEditorEmpty(cell) && !cell.lines[0]?.style?.listType
        ? cell
        : { ...cell, lines: writeInstead(table, cell, modelFactory.createEmptyEditor()).lines },
    ),

  recalculateColumnWidth,
  replaceAtKey,
  adjustModelByRowCollumn,
  getTabularKeysSelected,
};

/** Fills missing cells, then restores the invariants of the table's kind. */
function normalizeCells(table: TabularBlock): TabularBlock {
  return keepNumbers(tableBehaviors.normalizeTabular(fillMissingCells(table)));
}

/**
 * The numbers of aligned equations stand in certain columns (`isTaggedColumn`). One that doesn't, or whose
 * column is about to go, takes the next free place in its row, or else the last. Cells beyond the edge keep
 * those that find none.
 */
function keepNumbers(table: TabularBlock, leaving?: number): TabularBlock {
  if (!blockKinds.isAlign(table)) return table;
  const { isTaggedColumn, setTagInfo, shouldShowTagInfo } = tagInfoVisibility;
  const columns = [...Array(table.column).keys()].filter((column) => column !== leaving);
  const rest = { ...table, column: columns.length };
  const places = columns.filter((_column, index) => isTaggedColumn(rest, index));
  const elements: Cells = { ...table.elements };
  let isChanged = false;
  for (const [key, cell] of Object.entries(table.elements)) {
    if (!cell?.tagInfo || !tabularKeys.isKeyInTabularFormat(key)) continue;
    const { column, row } = tabularKeys.getTabularCellIndexFromKey(key);
    if (places.includes(column)) continue;
    const free = places.filter((place) => {
      const other = elements[tabularKeys.getKeyFromRowCol(row, place)];
      return other && !shouldShowTagInfo(other);
    });
    const place = free.find((next) => next > column) ?? free.at(-1);
    if (place === undefined && !columns.includes(column)) continue;
    isChanged = true;
    elements[key] = setTagInfo(cell, undefined);
    if (place === undefined) continue;
    const target = tabularKeys.getKeyFromRowCol(row, place);
    elements[target] = setTagInfo(elements[target] as EditorModel, cell.tagInfo);
  }
  return isChanged ? { ...table, elements } : table;
}

function fillMissingCells(table: TabularBlock): TabularBlock {
  const missing: Cells = {};
  tableCells.cellLoop(table, ({ key, editor }) => {
    if (!editor) missing[key] = modelFactory.createEmptyEditor();
  });
  return Object.keys(missing).length > 0
    ? { ...table, elements: arrangeElements({ ...table.elements, ...missing }) }
    : table;
}

/** Cells first, row by row: a table is recognised by its first element. */
function arrangeElements(elements: Readonly<Cells>): Readonly<Cells> {
  const cells = tabularKeys
    .getAllValidTabularKeys({ elements })
    .map((key) => ({ key, ...tabularKeys.getTabularCellIndexFromKey(key) }))
    .sort((a, b) => a.row - b.row || a.column - b.column);
  return { ...Object.fromEntries(cells.map(({ key }) => [key, elements[key]])), ...elements };
}

function insertBefore(table: TabularBlock, key: string, axis: TableAxis): TabularBlock {
  const index = tabularKeys.getTabularCellIndexFromKey(key)[axis];
  return insertAt(table, axis, index, index);
}

function insertAfter(table: TabularBlock, key: string, axis: TableAxis): TabularBlock {
  const index = tabularKeys.getTabularCellIndexFromKey(key)[axis];
  return insertAt(table, axis, index + (table.elements[key]?.[spanFields[axis]] ?? 1), index);
}

/** The cell with the style and the alignment of another one, where it has none of its own. */
function formatLike(other: EditorModel | undefined, cell: EditorModel): EditorModel {
  const align = other?.lines[0]?.style?.align;
  const lines = align
    ? cell.lines.map((line) => ({ ...line, style: { align, ...line.style } }))
    : cell.lines;
  return tableCells.changeCell(cell, {
    lines,
    style: cell.style ? { ...other?.style, ...cell.style } : other?.style,
  });
}

/** The same for what comes in place of the other one, whose first sign gives the text its format, too. */
function writeInstead(
  table: TabularBlock,
  replaced: EditorModel | undefined,
  cell: EditorModel,
): EditorModel {
  const like = formatLike(replaced, cell);
  const first = emptyLineFormat.findFirst(replaced?.lines ?? []);
  if (!first || !blockKinds.isPartOfText(first)) return like;
  const { style } = blockUtils.formatAtEdge(first, undefined);
  const model = modelFactory.createTextBlock("", { style });
  const isTextMode = blockKinds.holdsWords(table);
  const lines = like.lines.map((line) =>
    emptyLineFormat.restyle(line, (block) => blockUtils.copyFormatByMode(block, model, isTextMode)),
  );
  return { ...like, lines };
}

/** Inserts an empty row or column whose cells take the styles of another one. */
function insertAt(table: TabularBlock, axis: TableAxis, at: number, neighbour: number) {
  const elements = moveCells(table, axis, (index) => (index < at ? index : index + 1));
  for (let cross = 0; cross < table[crossAxes[axis]]; cross += 1) {
    const source = table.elements[keyOn(axis, neighbour, cross)];
    elements[keyOn(axis, at, cross)] = formatLike(source, modelFactory.createEmptyEditor());
  }
  const grown = { ...table, [axis]: table[axis] + 1, elements: arrangeElements(elements) };
  return normalizeCells(tableBehaviors.handleInsert(grown, axis, at, neighbour));
}

function removeAll(table: TabularBlock, keys: readonly string[], axis: TableAxis): TabularBlock {
  const removed = new Set<number>();
  for (const key of keys) {
    const first = tabularKeys.getTabularCellIndexFromKey(key)[axis];
    const span = table.elements[key]?.[spanFields[axis]] ?? 1;
    for (let index = first; index < first + span; index += 1) removed.add(index);
  }
  return [...removed].sort((a, b) => b - a).reduce((rest, at) => removeAt(rest, axis, at), table);
}

function removeAt(table: TabularBlock, axis: TableAxis, at: number): TabularBlock {
  const whole = fillMissingCells(table);
  const filled = axis === "column" ? keepNumbers(whole, at) : whole;
  const elements = moveCells(filled, axis, (index) => {
    if (index === at) return undefined;
    return index < at ? index : index - 1;
  });
  // A merged cell that begins here and reaches further goes on in the cell behind.
  tableCells.cellLoop(filled, ({ rIndex, cIndex, editor }) => {
    const [index, cross] = axis === "row" ? [rIndex, cIndex] : [cIndex, rIndex];
    const span = editor?.[spanFields[axis]] ?? 1;
    if (index !== at || span <= 1 || !editor || editor.hidden) return;
    const { lines, style, rowSpan, colSpan } = editor;
    const fields = { lines, style, rowSpan, colSpan, hidden: false, [spanFields[axis]]: span - 1 };
    const key = keyOn(axis, at, cross);
    elements[key] = tableCells.changeCell(elements[key] ?? editor, fields);
  });
  const shrunk = { ...filled, [axis]: table[axis] - 1, elements: arrangeElements(elements) };
  return normalizeCells(tableBehaviors.handleRemove(shrunk, axis, at));
}

/** The elements with each cell at its new row or column; other elements, such as a caption, stay. */
function moveCells(
  table: TabularBlock,
  axis: TableAxis,
  move: (index: number) => number | undefined,
): Cells {
  const moved = Object.entries(table.elements).flatMap(([key, cell]) => {
    if (!tabularKeys.isKeyInTabularFormat(key)) return [[key, cell] as const];
    const position = tabularKeys.getTabularCellIndexFromKey(key);
    const index = move(position[axis]);
    return index === undefined
      ? []
      : [[keyOn(axis, index, position[crossAxes[axis]]), cell] as const];
  });
  return Object.fromEntries(moved);
}

function keyOn(axis: TableAxis, index: number, cross: number): string {
  return axis === "row"
    ? tabularKeys.getKeyFromRowCol(index, cross)
    : tabularKeys.getKeyFromRowCol(cross, index);
}

/** True when the cells, each merged one taken whole, form a rectangle without holes. */
function isMergable(keys: readonly string[], table: TabularBlock): boolean {
  const taken = new Set<string>();
  for (const key of rectangleOf(keys)) {
    const { row, column } = tabularKeys.getTabularCellIndexFromKey(key);
    const { hidden, rowSpan, colSpan } = tableCells.getCellInfo(table, row, column);
    if (hidden) continue;
    const covered = tabularKeys.getKeysOfRange({
      minRow: row,
      minCol: column,
      maxRow: row + rowSpan - 1,
      maxCol: column + colSpan - 1,
    });
    for (const position of covered) taken.add(position);
  }
  return rectangleOf([...keys, ...taken]).every((key) => taken.has(key));
}

function rectangleOf(keys: readonly string[]): readonly string[] {
  return tabularKeys.getKeysOfRange(tabularKeys.getMinMaxTabularKeyIndex(keys));
}

/** Merges the rectangle of the cells into its first one, which gathers all their lines. */
function mergeCells(table: TabularBlock, keys: readonly string[]): TabularBlock {
  const range = tabularKeys.getMinMaxTabularKeyIndex(keys);
  let { maxRow, maxCol } = range;
  const [anchorKey, ...others] = tabularKeys.getKeysOfRange(range);
  const anchor = anchorKey && table.elements[anchorKey];
  if (!anchor) return table;

  const elements: Cells = { ...table.elements };
  const lines = [...anchor.lines];
  for (const key of others) {
    const cell = table.elements[key];
    if (!cell) continue;
    if (!modelQueries.isEditorEmpty(cell)) lines.push(...cell.lines);
    const { row, column } = tabularKeys.getTabularCellIndexFromKey(key);
    maxRow = Math.max(maxRow, row + tableCells.getRowSpan(cell) - 1);
    maxCol = Math.max(maxCol, column + tableCells.getColSpan(cell) - 1);
    elements[key] = { ...modelFactory.createEmptyEditor(cell.id), hidden: true };
  }
  const { minRow, minCol } = range;
  elements[anchorKey] = tableCells.changeCell(anchor, {
    lines,
    rowSpan: maxRow > minRow ? maxRow - minRow + 1 : anchor.rowSpan,
    colSpan: maxCol > minCol ? maxCol - minCol + 1 : anchor.colSpan,
  });
  return normalizeCells({ ...table, elements });
}

function unmergeCells(table: TabularBlock, key: string): TabularBlock {
  const cell = table.elements[key];
  if (!cell?.rowSpan && !cell?.colSpan) return table;
  return normalizeCells({
    ...table,
    elements: {
      ...table.elements,
      [key]: tableCells.changeCell(cell, { rowSpan: undefined, colSpan: undefined }),
    },
  });
}

/**
 * Narrows the columns of set width until every automatic one has room. No column becomes narrower
 * than `minimumWidth` by this; the wider ones then give more.
 */
function recalculateColumnWidth(table: TabularBlock, totalWidth: number): TabularBlock {
  const shown = hiddenColumnWidths.makeSureNoWidthForHiddenColumn(table);
  if (!shown.columnWidths) return table;
  const widths = shown.columnWidths.slice(0, table.column);
  const set = widths.filter((width) => width);
  // Each column of set width has one unit of border.
  const used = set.reduce<number>((sum, width) => sum + (width ?? 0) + 1, 0);
  let deficit = minimumWidth * (table.column - set.length) - (totalWidth - used);
  if (deficit <= 0) return shown;

  while (deficit > 0) {
    const wide = [...widths.keys()].filter((index) => (widths[index] ?? 0) > minimumWidth);
    if (wide.length === 0) break;
    const step = Math.ceil(deficit / wide.length);
    for (const index of wide) {
      const width = widths[index] as number;
      const cut = Math.min(step, deficit, width - minimumWidth);
      widths[index] = width - cut;
      deficit -= cut;
    }
  }
  return { ...shown, columnWidths: widths };
}

/**
 * Puts the cells of another table over those from the key on; the table grows as needed. They bring their
 * format, also a plain one.
 * @param isForeign from another program. Where none of them has a format, they look like those that they
 *   replace, or beyond the edge like the nearest. Borders and sides stay in any case.
 * @param ownIds of the numbers that come along; any other is a copy, and a written row keeps its own
 */
function replaceAtKey(
  table: TabularBlock,
  key: string,
  source: TabularBlock,
  isForeign = false,
  ownIds: ReadonlySet<unknown> = new Set(),
): TabularBlock {
  const start = tabularKeys.getTabularCellIndexFromKey(key);
  const isPlain = isForeign && !hasFormat(source);
  const replaced: Cells = {};
  tableCells.cellLoop(source, ({ rIndex, cIndex, editor }) => {
    const [row, column] = [start.row + rIndex, start.column + cIndex];
    const nearest = tabularKeys.getKeyFromRowCol(
      Math.min(row, table.row - 1),
      Math.min(column, table.column - 1),
    );
    const target = tabularKeys.getKeyFromRowCol(row, column);
    const given = editor ?? modelFactory.createEmptyEditor();
    // References know an equation by its number.
    const { tagInfo } = table.elements[target] ?? {};
    const isNumbered =
      given.tagInfo && (tableCells.isEmptyRow(table, row) || ownIds.has(given.tagInfo.tagId));
    const cell = tagInfo && !isNumbered ? { ...given, tagInfo } : given;
    const place = table.elements[nearest];
    if (isPlain) replaced[target] = writeInstead(table, place, cell);
    else if (isForeign) {
      const style = { backgroundColor: undefined, ...cell.style };
      replaced[target] = formatLike(place, { ...cell, style });
    } else replaced[target] = cell;
  });
  // A merged cell that reaches into the new cells from outside would hide their content.
  const covering = tableCells.findCoveringAnchors(table);
  const crossing = new Set(Object.keys(replaced).map((position) => covering.get(position)));
  const split = tableCells.mapCells(table, (cell, _index, position) =>
    crossing.has(position)
      ? tableCells.changeCell(cell, { rowSpan: undefined, colSpan: undefined })
      : cell,
  );
  return normalizeCells({
    ...split,
    row: Math.max(table.row, start.row + source.row),
    column: Math.max(table.column, start.column + source.column),
    elements: arrangeElements({ ...split.elements, ...replaced }),
  });
}

/** Whether one of its cells is coloured, or a part of its text looks otherwise than usual. */
const hasFormat = ({ elements }: TabularBlock): boolean =>
  Object.values(elements).some(
    (cell) => cell?.style || cell?.lines.some(({ blocks }) => blocks.some(({ style }) => style)),
  );

/** Sizes a grid. Content outside stays in the record and shows again when the grid grows. */
function adjustModelByRowCollumn(block: CompositeBlock, row: number, column: number): TabularBlock {
  const sized = keepNumbers(fillMissingCells({ ...block, row, column }));
  const withoutRows = dropEmptyOutside(sized.elements, "row", row);
  const elements = dropEmptyOutside(withoutRows, "column", column);
  return elements === sized.elements ? sized : { ...sized, elements };
}

function dropEmptyOutside(elements: Readonly<Cells>, axis: TableAxis, count: number) {
  const outside = Object.entries(elements).flatMap(([key, cell]) => {
    if (!tabularKeys.isKeyInTabularFormat(key)) return [];
    const index = tabularKeys.getTabularCellIndexFromKey(key)[axis];
    return index < count ? [] : [{ key, index, cell }];
  });
  if (outside.length === 0) return elements;
  const filled = new Set(
    outside
      .filter(({ cell }) => cell && !modelQueries.isEditorEmptyCheckTag(cell))
      .map(({ index }) => index),
  );
  const kept = { ...elements };
  for (const { key, index } of outside) if (!filled.has(index)) delete kept[key];
  return kept;
}

/** The cells that a command on the current selection concerns. */
function getTabularKeysSelected(container: EditingContext): readonly string[] {
  if (container.isTabularCellsSelected()) return container.getTabularCellKeysSelected();
  let cellKey: string | undefined;
  let level: CursorRoute | undefined = container.getJointSelected();
  for (; level; level = level.selected) {
    if (level.key && tabularKeys.isKeyInTabularFormat(level.key)) cellKey = level.key;
  }
  return cellKey ? [cellKey] : [];
}
