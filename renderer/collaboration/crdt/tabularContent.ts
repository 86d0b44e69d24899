/*
 * Turns a plain table into its first shared content and separates the parts of a table that are
 * shared in different ways. Positions are made from the index and the parent, and cells and sizes
 * take the parent as their version, so the same table and parent give matching content. Spans are
 * translated from counts into the positions they reach to, which stay valid when rows or columns
 * come and go. Cells, elements beside them and the remaining fields are picked out for separate
 * handling.
 */
import type { EditorModel, ElementMap, TabularBlock } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { isSamePosition, itemPositionFromIndex } from "./crdtIdentifiers.ts";
import type {
  CellEntry,
  CellSpan,
  ItemPosition,
  Maybe,
  SiteOperation,
  TabKind,
  TabularContent,
} from "./types.ts";

type Feature = "cmerge" | "csize";

/** Tables can merge cells and have sizes; matrices and the like only have cells. */
const features: Readonly<Record<TabKind, readonly Feature[]>> = {
  1: [],
  2: ["cmerge", "csize"],
  3: ["cmerge"],
  4: ["csize"],
};

export const TabKinds = {
  // Without a kind no feature is supported, so spans and sizes are then left out of the shared
  // content.
  support: (kind: TabKind | undefined, feature: Feature): boolean =>
    !!kind && !!features[kind]?.includes(feature),
};

export type AxisName = "row" | "column";

/** Rows and columns are shared in the same way; these are the names of what belongs to each. */
export const axes = {
  row: { positions: "rows", sizes: "rowHeights" },
  column: { positions: "cols", sizes: "columnWidths" },
} as const;

export function initialTable(
  table: TabularBlock,
  parent: SiteOperation,
  kind: TabKind | undefined,
): TabularContent {
  const rows = countFrom(table.row, (index) => itemPositionFromIndex(index, parent));
  const cols = countFrom(table.column, (index) => itemPositionFromIndex(index, parent));
  const cells = rows.map((_, row) =>
    cols.map((_, column): CellEntry => {
      const editor = table.elements[tabularKeys.getKeyFromRowCol(row, column)];
      // Span counts in the data are ignored for kinds that cannot merge cells.
      const span = TabKinds.support(kind, "cmerge")
        ? spanOf(editor, row, column, rows, cols)
        : undefined;
      return span ? { si: parent, span: { ca: parent, ...span } } : { si: parent };
    }),
  );
  // For other kinds this is false, which adds nothing when it is spread below.
  const sizes = TabKinds.support(kind, "csize") && {
    rHs: rows.map(() => parent),
    cWs: cols.map(() => parent),
  };
  return { cEl: { cells, rows, cols, ...sizes } };
}

type Extent = Omit<CellSpan, "ca">;

/** How far a merged cell reaches; nothing for one that covers only its own place. */
export function spanOf(
  editor: EditorModel | undefined,
  row: number,
  column: number,
  rows: readonly ItemPosition[],
  cols: readonly ItemPosition[],
): Extent | undefined {
  // A cell in row 1 with a rowSpan of 3 covers rows 1 to 3, so rSpan is the position at index 1 +
  // 3 - 1 = 3.
  const { rowSpan = 1, colSpan = 1 } = editor ?? {};
  const extent = {
    ...(rowSpan > 1 && { rSpan: rows[row + rowSpan - 1] }),
    ...(colSpan > 1 && { cSpan: cols[column + colSpan - 1] }),
  };
  // A count that runs past the last row or column finds no position there and is treated like no
  // span in that direction.
  return extent.rSpan || extent.cSpan ? extent : undefined;
}

/**
 * The version ca plays no part, so the same reach set at two different times is no change.
 */
export const isSameExtent = (a: Maybe<Extent>, b: Maybe<Extent>): boolean =>
  isSamePosition(a?.rSpan, b?.rSpan) && isSamePosition(a?.cSpan, b?.cSpan);

/** A caption and the like, which stand beside the cells. */
export const withoutCells = (elements: ElementMap): ElementMap => pickElements(elements, false);
export const onlyCells = (elements: ElementMap): ElementMap => pickElements(elements, true);

function pickElements(elements: ElementMap, areCells: boolean): ElementMap {
  // Each key goes to exactly one of the two sides, so cells and the elements beside them together
  // make up the whole map.
  const picked = Object.entries(elements).filter(
    ([key]) => tabularKeys.isKeyInTabularFormat(key) === areCells,
  );
  return Object.fromEntries(picked);
}

/**
 * What is named here is handled by the grid or by the elements. Any other field of a table ends up
 * in the rest and is shared as part of a plain map.
 */
export function otherTableFields({
  row: _row,
  column: _column,
  elements: _elements,
  columnWidths: _widths,
  rowHeights: _heights,
  ...others
}: TabularBlock): object {
  return others;
}

function countFrom<T>(count: number, make: (index: number) => T): T[] {
  return Array.from({ length: count }, (_, index) => make(index));
}
