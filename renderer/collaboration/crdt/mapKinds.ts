import type { MapKind } from "./types.ts";

// Fields that are no business of others, or are shared in another way: the style of a block with
// its characters, the grid of a table by rows and columns, a cell's extent by its last row.
const leftOut: Readonly<Record<MapKind, readonly string[]>> = {
  /** Plain records. */
  1: [],
  /** Composite blocks. */
  2: ["style"],
  /** What a table has beside its grid. */
  3: ["style", "column", "row", "columnWidths", "rowHeights", "elements"],
  /** Table cells. */
  4: ["colSpan", "hidden", "rowSpan"],
  /** The document. */
  5: [
    "theoremInfo",
    "pageSettings",
    "___version",
    "automaticNumbering",
    "av",
    "delayRenderCache",
    "prevVersion",
    "version",
  ],
  /** The elements of a composite. */
  6: [],
  /** Editors. */
  7: [],
  /** Lines. */
  8: [],
};

/** Run-time notes of views begin with "___". A key from outside must not change a prototype. */
export function isSharedField(kind: MapKind, key: string): boolean {
  return !key.startsWith("___") && key !== "__proto__" && !leftOut[kind]?.includes(key);
}
