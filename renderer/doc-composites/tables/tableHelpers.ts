/*
 * Works out where the lines between a drawn table's rows and columns lie, and which stretches of
 * them are free of merged cells. `measureEdges` reads the places from the page, `findCrossings`
 * reads the merged cells from the model, and `buildLines` joins the two by index, so the element
 * has to show the same table as the model. The other helpers add an empty caption to a block and
 * tell whether a merged cell ends at a row.
 */
import type { DocZoomContainer } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, TabularBlock } from "../../model/records/types.ts";
import { type TableAxis, tableCells } from "../../model/tables/tableCells.ts";

/**
 * An edge between two rows or columns, or an outer one. Where merged cells run across it, it can't
 * be taken hold of; without any segment it lies inside them as a whole. All places are in document
 * pixels from the table's `matrix` element.
 */
export interface ResizeLine {
  readonly position: number;
  readonly segments: readonly { readonly from: number; readonly to: number }[];
}

export interface ResizeLines {
  /** One more than there are rows, and columns. */
  readonly row: readonly ResizeLine[];
  readonly column: readonly ResizeLine[];
}

export const tableHelpers = {
  // Returns a copy. The other elements stay, and a caption that the block already has gives way to
  // the empty one.
  addCaption<T extends CompositeBlock>(block: T): T {
    const caption = modelFactory.createEmptyEditor();
    const lines = caption.lines.map((line) => ({ ...line, style: { align: "center" as const } }));
    return { ...block, elements: { ...block.elements, caption: { ...caption, lines } } };
  },

  buildResizeLines(
    table: TabularBlock,
    element: HTMLTableElement,
    zoom: DocZoomContainer,
  ): ResizeLines {
    const edges = measureEdges(element, zoom);
    return {
      row: buildLines(edges.row, edges.column, findCrossings(table, "row")),
      column: buildLines(edges.column, edges.row, findCrossings(table, "column")),
    };
  },

  isLastRowInMergedRow(table: TabularBlock, row: number): boolean {
    let isLast = false;
    tableCells.cellLoop(table, ({ hidden, rIndex, rowSpan }, control) => {
      // Each cell overwrites `isLast`, so the loop has to end at the first match. A cell at row 1
      // with a `rowSpan` of 3 matches row 3.
      isLast = control.break = !hidden && rowSpan > 1 && rIndex + rowSpan - 1 === row;
    });
    return isLast;
  },
};

function measureEdges(element: HTMLTableElement, zoom: DocZoomContainer) {
  const origin = element.parentElement as HTMLElement;
  const measure = (part: Element) => zoomRectGeometry.getBCRectToElement(part, origin, zoom);
  const outer = measure(element);
  const rows = [...(element.tBodies[0]?.rows ?? [])];
  const column: number[] = [];
  for (const cell of rows.flatMap(({ cells }) => [...cells])) {
    const index = Number(cell.dataset.cindex);
    const { left, right } = measure(cell);
    // A cell at column 1 with a `colSpan` of 2 sets edges 1 and 3. Edge 2 stays a hole unless a
    // cell of another row begins or ends there.
    column[index] = left;
    column[index + cell.colSpan] = right;
  }
  // The table's own box gives the outer edges. This comes after the loop, since the last index is
  // known only then.
  column[0] = outer.left;
  column[column.length - 1] = outer.right;
  const row = [outer.top, ...rows.slice(1).map((part) => measure(part).top), outer.bottom];
  return { row, column };
}

/** For each line the rows or columns in which a merged cell runs across it. */
function findCrossings(table: TabularBlock, axis: TableAxis): readonly (readonly boolean[])[] {
  const [count, crossCount] =
    axis === "row" ? [table.row, table.column] : [table.column, table.row];
  const crossings = Array.from({ length: count + 1 }, () =>
    new Array<boolean>(crossCount).fill(false),
  );
  tableCells.cellLoop(table, ({ cIndex, colSpan, hidden, rIndex, rowSpan }) => {
    if (hidden) return;
    const [start, span, cross, crossSpan] =
      axis === "row" ? [rIndex, rowSpan, cIndex, colSpan] : [cIndex, colSpan, rIndex, rowSpan];
    for (let line = start + 1; line < start + span; line += 1) {
      crossings[line]?.fill(true, cross, cross + crossSpan);
    }
  });
  return crossings;
}

function buildLines(
  positions: readonly number[],
  crossPositions: readonly number[],
  crossings: readonly (readonly boolean[])[],
): ResizeLine[] {
  return crossings.map((crossed, index) => {
    const segments: { from: number; to: number }[] = [];
    for (const [section, isCrossed] of crossed.entries()) {
      if (isCrossed) continue;
      const to = crossPositions[section + 1] ?? 0;
      const last = segments.at(-1);
      // Free neighbours grow into one segment. With places 0, 50, 100, 150 and only the middle
      // section crossed, two remain: 0 to 50 and 100 to 150.
      if (last && crossed[section - 1] === false) last.to = to;
      else segments.push({ from: crossPositions[section] ?? 0, to });
    }
    return { position: positions[index] ?? 0, segments };
  });
}
