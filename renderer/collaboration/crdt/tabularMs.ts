import { cellSpanNormalizer } from "../../model/cellSpanNormalizer.ts";
import { tabularKeys } from "../../model/tabularKeys.ts";
import type { EditorModel, ElementMap, TabularBlock } from "../../model/types.ts";
import {
  compareSiteOperation,
  identifiersComparator,
  maxSiteOperation,
  positionComparator,
  siteOperationOfItem,
} from "./crdtIdentifiers.ts";
import { mergePart } from "./operationParts.ts";
import { findIndexBy, findPlace } from "./positionSearch.ts";
import { type MsContext, structureMs } from "./StructureMs.ts";
import {
  type AxisName,
  axes,
  initialTable,
  otherTableFields,
  TabKinds,
  withoutCells,
} from "./tabularContent.ts";
import { tabularOperations } from "./tabularOperations.ts";
import type {
  AxisOperation,
  CellEntry,
  CellPut,
  CellsOperation,
  CellUpdate,
  ItemDeletion,
  ItemPosition,
  MapNode,
  SiteOperation,
  SizePut,
  TabularContent,
} from "./types.ts";

/** Merges changes of a table. Rows, columns, cells and sizes are each found by their positions. */
export const tabularMs = structureMs<"tab", TabularBlock>(
  "tab",
  tabularOperations,
  ({ data, content, parent, op }, context) => {
    const before = content ?? initialTable(data, parent, op.tk);
    const cells = op.cEl && mergeGrid(data, before.cEl, op.cEl, op.tk, context);
    const others = mergePart(otherTableFields(data), before.oth, parent, op.oth, context);
    const beside = mergePart(withoutCells(data.elements), before.nEl, parent, op.nEl, context);
    const table = cells?.table ?? data;
    // A table is recognised by its first element, so the cells come first.
    const elements = op.nEl
      ? { ...cellsOf(table), ...(beside.data as ElementMap) }
      : table.elements;
    return {
      data: { ...table, ...(others.data as object), elements },
      content: { cEl: cells?.content ?? before.cEl, oth: others.crdt, nEl: beside.crdt },
      buffer: { type: "tabu", cEl: cells?.waiting },
    };
  },
);

type Grid = TabularContent["cEl"];

function mergeGrid(
  data: TabularBlock,
  before: Grid,
  op: CellsOperation,
  kind: Parameters<typeof TabKinds.support>[0],
  context: MsContext,
): { table: TabularBlock; content: Grid; waiting: CellsOperation } {
  const rows = mergeAxis(before.rows, op.rows);
  const cols = mergeAxis(before.cols, op.cols);
  const cells = mergeCells(data, before.cells, op.cells ?? [], rows, cols, context);
  const table = {
    ...data,
    row: rows.positions.length,
    column: cols.positions.length,
    elements: { ...cells.elements, ...withoutCells(data.elements) },
  };
  const grid = { cells: cells.entries, rows: rows.positions, cols: cols.positions };
  const waiting = { rows: rows.waiting, cols: cols.waiting, cells: cells.waiting };
  const spanned = TabKinds.support(kind, "cmerge") ? adjustSpans(table, grid) : table;
  if (!TabKinds.support(kind, "csize")) return { table: spanned, content: grid, waiting };
  const heights = mergeSizes("row", data, before.rHs, rows, op.rHs ?? []);
  const widths = mergeSizes("column", data, before.cWs, cols, op.cWs ?? []);
  return {
    table: { ...spanned, ...heights.sizes, ...widths.sizes },
    content: { ...grid, rHs: heights.versions, cWs: widths.versions },
    waiting: { ...waiting, rHs: heights.waiting, cWs: widths.waiting },
  };
}

interface MergedAxis {
  readonly positions: readonly ItemPosition[];
  /** The old index of each row or column, or -1. */
  readonly matches: readonly number[];
  readonly waiting: readonly ItemDeletion[];
}

const self = (position: ItemPosition): ItemPosition => position;

function mergeAxis(
  before: readonly ItemPosition[],
  ops: readonly AxisOperation[] = [],
): MergedAxis {
  const inserted = ops.flatMap(({ type, pos }) =>
    type === "iti" && findIndexBy(before, pos, self) < 0 ? [pos] : [],
  );
  const all = [...before, ...inserted].sort(positionComparator);
  const deleted = new Set<number>();
  const waiting: ItemDeletion[] = [];
  for (const operation of ops) {
    if (operation.type === "iti") continue;
    const index = findIndexBy(all, operation.pos, self);
    if (index < 0) waiting.push(operation);
    else deleted.add(index);
  }
  const positions = all.filter((position, index) => {
    const following = all[index + 1];
    const isReplaced = following && identifiersComparator(position[1], following[1]) === 0;
    return !isReplaced && !deleted.has(index);
  });
  const matches = positions.map((position) => findIndexBy(before, position, self));
  return { positions, matches, waiting };
}

function mergeSizes(
  axis: AxisName,
  data: TabularBlock,
  before: readonly SiteOperation[] | null | undefined,
  { positions, matches }: MergedAxis,
  puts: readonly SizePut[],
): { sizes: Partial<TabularBlock>; versions: SiteOperation[]; waiting: SizePut[] } {
  const field = axes[axis].sizes;
  const old = data[field];
  const sizes = matches.map((match) => old?.[match]);
  const versions = positions.map(
    (position, index) => before?.[matches[index] as number] ?? siteOperationOfItem(position),
  );
  const waiting = puts.filter(({ pos, vl, ca }) => {
    const index = findIndexBy(positions, pos, self);
    if (index < 0) return true;
    if (compareSiteOperation(versions[index] as SiteOperation, ca) <= 0) {
      versions[index] = ca;
      sizes[index] = vl ?? undefined;
    }
    return false;
  });
  const isAnySet = sizes.some((size) => typeof size === "number");
  return { sizes: { [field]: isAnySet ? sizes : undefined }, versions, waiting };
}

function mergeCells(
  data: TabularBlock,
  before: Grid["cells"],
  ops: readonly (CellPut | CellUpdate)[],
  rows: MergedAxis,
  cols: MergedAxis,
  context: MsContext,
): { entries: CellEntry[][]; elements: ElementMap; waiting: (CellPut | CellUpdate)[] } {
  const grid = rows.matches.map((row) =>
    cols.matches.map(
      (column): Partial<Cell> => ({
        entry: before[row]?.[column],
        editor: data.elements[tabularKeys.getKeyFromRowCol(row, column)],
      }),
    ),
  );
  const waiting: (CellPut | CellUpdate)[] = [];
  const apply = <O extends CellPut | CellUpdate>(
    operations: readonly O[],
    change: (cell: Partial<Cell>, operation: O) => Partial<Cell> | "wait",
  ) => {
    for (const operation of operations) {
      const row = grid[findIndexBy(rows.positions, operation.row, self)];
      const column = findIndexBy(cols.positions, operation.col, self);
      const cell = row?.[column];
      const changed = cell ? change(cell, operation) : "wait";
      if (changed === "wait") waiting.push(operation);
      else if (row) row[column] = changed;
    }
  };
  apply(
    ops.filter((each) => each.type === "cep"),
    putCell,
  );
  // Where somebody's new row meets somebody else's new column, nobody has put a cell. Everyone
  // makes the same one.
  grid.forEach((row, rowIndex) => {
    row.forEach(({ entry, editor }, column) => {
      const [rowPosition, columnPosition] = [rows.positions[rowIndex], cols.positions[column]];
      const empty = emptyCell(rowPosition as ItemPosition, columnPosition as ItemPosition);
      row[column] = { entry: entry ?? empty.entry, editor: editor ?? empty.editor };
    });
  });
  apply(
    ops.filter((each) => each.type === "ceu"),
    (cell, operation) => updateCell(cell as Cell, operation, context),
  );
  const elements: { [key: string]: EditorModel | undefined } = {};
  grid.forEach((row, rowIndex) => {
    row.forEach(({ editor }, column) => {
      elements[tabularKeys.getKeyFromRowCol(rowIndex, column)] = editor;
    });
  });
  return {
    entries: grid.map((row) => row.map(({ entry }) => entry as CellEntry)),
    elements,
    waiting,
  };
}

interface Cell {
  readonly entry: CellEntry;
  readonly editor: EditorModel;
}

function putCell(cell: Partial<Cell>, { ca, vl, span }: CellPut): Partial<Cell> {
  const age = cell.entry ? compareSiteOperation(cell.entry.si, ca) : -1;
  // The same put again would undo what was written since.
  if (age > 0 || (age === 0 && cell.editor?.id === vl.id)) return cell;
  return { entry: span ? { si: ca, span } : { si: ca }, editor: vl };
}

function updateCell(
  cell: Cell,
  { si, ca, vl: op, span }: CellUpdate,
  context: MsContext,
): Cell | "wait" {
  const { entry, editor } = cell;
  const age = compareSiteOperation(entry.si, si);
  if (age !== 0) return age > 0 ? cell : "wait";
  const merged = mergePart<MapNode>(editor, entry.vl, entry.si, op, context);
  const isSpanLater = span && (!entry.span || compareSiteOperation(entry.span.ca, ca) < 0);
  return {
    entry: { ...entry, vl: merged.crdt, span: isSpanLater ? span : entry.span },
    editor: merged.data as EditorModel,
  };
}

function emptyCell(row: ItemPosition, column: ItemPosition): Cell {
  const id = `n${nameOf(row)}__${nameOf(column)}`;
  return {
    entry: { si: maxSiteOperation(siteOperationOfItem(row), siteOperationOfItem(column)) },
    editor: { id, lines: [{ id: `${id}__0`, blocks: [] }] },
  };
}

const nameOf = ([lamport, identifiers]: ItemPosition): string =>
  [lamport, ...identifiers].join("_");

/** A merged cell reaches to the row and column that it reached to before, wherever they are now. */
function adjustSpans(table: TabularBlock, { cells, rows, cols }: Grid): TabularBlock {
  const elements = { ...table.elements };
  cells.forEach((entries, row) => {
    entries.forEach(({ span }, column) => {
      const key = tabularKeys.getKeyFromRowCol(row, column);
      const editor = elements[key];
      if (!span || !editor) return;
      const rowSpan = countCovered(rows, span.rSpan, row);
      const colSpan = countCovered(cols, span.cSpan, column);
      if (editor.rowSpan === rowSpan && editor.colSpan === colSpan) return;
      const { rowSpan: _rows, colSpan: _columns, ...cell } = editor;
      elements[key] = { ...cell, ...(rowSpan && { rowSpan }), ...(colSpan && { colSpan }) };
    });
  });
  return cellSpanNormalizer.normalizeCells({ ...table, elements });
}

/** Nothing for a cell that covers only its own row or column. */
function countCovered(
  positions: readonly ItemPosition[],
  last: ItemPosition | undefined,
  index: number,
): number | undefined {
  if (!last) return undefined;
  const place = findPlace(positions, last, self);
  const isThere = findIndexBy(positions, last, self) >= 0;
  const count = (isThere ? place : place - 1) - index + 1;
  return count > 1 ? count : undefined;
}

function cellsOf({ elements }: TabularBlock): ElementMap {
  const cells = Object.entries(elements).filter(([key]) => tabularKeys.isKeyInTabularFormat(key));
  return Object.fromEntries(cells);
}
