import type { TableBlock } from "../../model/tables/tableBlock.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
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
    const dragged = findDraggedRows(table, end);
    const resized = withRowHeights(table, [[dragged.row, dragged.height - dragged.rest]]);
    const corrected = recalculateRowResize(resized, dragged, before, measureRows(resized));
    if (corrected === resized) return resized;
    const after = measureRows(corrected);
    return withRowHeights(
      corrected,
      findChangedRows(before, after)
        .filter((index) => index < dragged.row - 1)
        .map((index) => [index, heightOf(before[index])]),
    );
  },

  /**
   * @param areaWidth of the line that the table stands in
   * @param align 0 where it stands left, 0.5 in the middle, 1 on the right
   */
  handleColumnResize(
    table: TableBlock,
    end: ResizeEnd,
    areaWidth: number,
    align: number,
  ): TableBlock {
    const { lineIndex, lines } = end;
    const position = Math.max(0, Math.min(end.position, areaWidth));
    const left = lines[0]?.position ?? 0;
    const right = lines.at(-1)?.position ?? 0;
    const narrowest = minimumSize * table.column;
    if (lineIndex === 0 && align === 0) {
      const start = Math.min(position, right - narrowest);
      return withWidth(table, { left: start, width: right - start });
    }
    if (lineIndex === 0 || lineIndex === table.column) {
      // An aligned table grows to both sides, or only to the left.
      const still = left + align * (right - left);
      const [distance, share] =
        lineIndex === 0 ? [still - position, align] : [position - still, 1 - align];
      return share ? withWidth(table, { width: Math.max(narrowest, distance / share) }) : table;
    }

    const previous = findAvailableLine(lines, lineIndex, -1);
    const next = findAvailableLine(lines, lineIndex, 1);
    const [from, to] = [lines[previous]?.position ?? 0, lines[next]?.position ?? 0];
    const place = Math.max(from + minimumSize, Math.min(position, to - minimumSize));
    // In a narrow line columns are drawn narrower than they were stored.
    const getDrawn = (index: number) => {
      const [start, end] = [lines[index], lines[index + 1]];
      return start?.segments.length && end?.segments.length && end.position - start.position;
    };
    const columnWidths = Array.from({ length: table.column }, (_, index) => {
      const stored = table.columnWidths?.[index] ?? null;
      return stored && (getDrawn(index) || stored);
    });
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

interface DraggedRows {
  /** The one that gets the new height, and the last of those that merged cells join with it. */
  readonly row: number;
  readonly last: number;
  /** Of them all. */
  readonly height: number;
  /** What the joined ones keep of it. */
  readonly rest: number;
}

/** The top edge changes the first row, every other line the row above it. */
function findDraggedRows(
  table: TableBlock,
  { lineIndex, lines, position }: ResizeEnd,
): DraggedRows {
  const isTop = lineIndex === 0;
  const other = findAvailableLine(lines, lineIndex, isTop ? 1 : -1);
  const distance = position - (lines[other]?.position ?? 0);
  const row = isTop ? 0 : other;
  const last = (isTop ? other : lineIndex) - 1;
  const joined = table.rowHeights?.slice(row + 1, last + 1) ?? [];
  const rest = joined.reduce<number>((sum, height) => sum + (height ?? 0), 0);
  return { row, last, rest, height: Math.max(minimumSize + rest, isTop ? -distance : distance) };
}

function recalculateRowResize(
  table: TableBlock,
  { height, last, rest, row }: DraggedRows,
  before: readonly RowPlace[],
  after: readonly RowPlace[],
): TableBlock {
  const others = findChangedRows(before, after).filter((index) => index < row || index > last);
  const top = before[row]?.top ?? 0;
  const heightBefore = (before[last]?.bottom ?? 0) - top;
  const isLower = height < heightBefore;
  const isAutomatic = (index: number) => !table.rowHeights?.[index];
  if (others.length === 0 || (isLower && others.every(isAutomatic))) return table;

  const heights = new Map(others.map((index) => [index, heightOf(before[index])]));
  if (isLower) {
    let drawn = height;
    if (tableHelpers.isLastRowInMergedRow(table, last)) {
      drawn = (after[last]?.bottom ?? 0) - top;
      heights.set(row, drawn - rest);
    }
    const next = heights.get(last + 1);
    if (next !== undefined) heights.set(last + 1, next + heightBefore - drawn);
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
