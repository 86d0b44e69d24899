import { tableOps } from "../model/tableOps.ts";
import type { TableBlock } from "./tableBlock.ts";
import { type ResizeLine, tableHelpers } from "./tableHelpers.ts";

/** A line was dragged to a place, in document pixels from the table's `matrix` element. */
export interface ResizeEnd {
  readonly axis: "row" | "column";
  readonly lineIndex: number;
  readonly position: number;
  /** The lines of the axis as they were before. */
  readonly lines: readonly ResizeLine[];
}

/** How a row is drawn. */
interface RowPlace {
  readonly top: number;
  readonly bottom: number;
}

type MeasureRows = (table: TableBlock) => readonly RowPlace[];

/** The least that a drag leaves of a row or column. */
const minimumSize = 10;

/** What a finished drag makes of the table's sizes. */
export const tableResizer = {
  /**
   * A row is never lower than its content, and what a merged cell needs the browser shares out
   * among its rows. So the new height is tried first, and rows that it moved besides get theirs
   * back.
   * @param measureRows draws the rows with the heights of a table
   */
  handleRowResize(table: TableBlock, end: ResizeEnd, measureRows: MeasureRows): TableBlock {
    const before = measureRows(table);
    const { row, height } = findRowHeight(table, end);
    const resized = withRowHeights(table, [[row, height]]);
    const corrected = recalculateRowResize(resized, row, before, measureRows(resized));
    if (corrected === resized) return resized;
    const after = measureRows(corrected);
    return withRowHeights(
      corrected,
      findChangedRows(before, after)
        .filter((index) => index < row - 1)
        .map((index) => [index, heightOf(before[index])]),
    );
  },

  /** @param areaWidth of the line that the table stands in */
  handleColumnResize(table: TableBlock, end: ResizeEnd, areaWidth: number): TableBlock {
    const { lineIndex, lines, position } = end;
    const left = lines[0]?.position ?? 0;
    const right = lines.at(-1)?.position ?? 0;
    const narrowest = minimumSize * table.column;
    if (lineIndex === 0) {
      const start = Math.max(0, Math.min(position, right - narrowest));
      return withWidth(table, { left: start, width: right - start });
    }
    if (lineIndex === table.column) {
      const stop = Math.max(left + narrowest, Math.min(position, areaWidth));
      return withWidth(table, { width: stop - left });
    }

    const previous = findAvailableLine(lines, lineIndex, -1);
    const next = findAvailableLine(lines, lineIndex, 1);
    const [from, to] = [lines[previous]?.position ?? 0, lines[next]?.position ?? 0];
    const place = Math.max(from + minimumSize, Math.min(position, to - minimumSize));
    const columnWidths = Array.from(
      { length: table.column },
      (_, index) => table.columnWidths?.[index] ?? null,
    );
    columnWidths[previous] = Math.max(minimumSize, place - from);
    columnWidths[lineIndex] = Math.max(minimumSize, to - place);
    return { ...table, columnWidths };
  },
};

/** The nearest line, before or behind, that doesn't lie inside merged cells. */
function findAvailableLine(lines: readonly ResizeLine[], index: number, step: 1 | -1): number {
  let found = index + step;
  while (lines[found]?.segments.length === 0) found += step;
  return found;
}

/** The top edge changes the first row, every other line the row above it. */
function findRowHeight(table: TableBlock, { lineIndex, lines, position }: ResizeEnd) {
  const isTop = lineIndex === 0;
  const other = findAvailableLine(lines, lineIndex, isTop ? 1 : -1);
  const distance = position - (lines[other]?.position ?? 0);
  const row = isTop ? 0 : other;
  // Rows that merged cells join with this one as a whole keep the heights they had.
  const joined = table.rowHeights?.slice(row + 1, isTop ? other : lineIndex) ?? [];
  const rest = joined.reduce<number>((sum, height) => sum + (height ?? 0), 0);
  return { row, height: Math.max(minimumSize, (isTop ? -distance : distance) - rest) };
}

function recalculateRowResize(
  table: TableBlock,
  row: number,
  before: readonly RowPlace[],
  after: readonly RowPlace[],
): TableBlock {
  const others = findChangedRows(before, after).filter((index) => index !== row);
  let height = table.rowHeights?.[row] ?? 0;
  const isLower = height < heightOf(before[row]);
  const isAutomatic = (index: number) => !table.rowHeights?.[index];
  if (others.length === 0 || (isLower && others.every(isAutomatic))) return table;

  const heights = new Map(others.map((index) => [index, heightOf(before[index])]));
  if (isLower) {
    if (tableHelpers.isLastRowInMergedRow(table, row)) {
      height = (after[row]?.bottom ?? 0) - (before[row]?.top ?? 0);
      heights.set(row, height);
    }
    const next = heights.get(row + 1);
    if (next !== undefined) heights.set(row + 1, next + heightOf(before[row]) - height);
  }
  return withRowHeights(table, [...heights]);
}

function findChangedRows(before: readonly RowPlace[], after: readonly RowPlace[]): number[] {
  // Zoomed rectangles are never quite equal.
  return [...before.keys()].filter(
    (index) => Math.abs(heightOf(before[index]) - heightOf(after[index])) > 0.5,
  );
}

function heightOf(place: RowPlace | undefined): number {
  return place ? place.bottom - place.top : 0;
}

function withRowHeights(
  table: TableBlock,
  changed: readonly (readonly [row: number, height: number])[],
): TableBlock {
  if (changed.length === 0) return table;
  const rowHeights = Array.from(
    { length: table.row },
    (_, index) => table.rowHeights?.[index] ?? null,
  );
  for (const [row, height] of changed) rowHeights[row] = Math.max(minimumSize, height);
  return { ...table, rowHeights };
}

function withWidth(table: TableBlock, place: { left?: number; width: number }): TableBlock {
  const resized = { ...table, style: { ...table.style, ...place } };
  return tableOps.recalculateColumnWidth(resized, place.width) as TableBlock;
}
