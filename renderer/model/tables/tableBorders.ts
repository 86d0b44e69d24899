import type { TabularBlock } from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";
import { cellNeighbours } from "./cellNeighbours.ts";
import { tableOps } from "./tableOps.ts";

export type BorderPreset =
  | "full"
  | "inside"
  | "outside"
  | "top"
  | "middle"
  | "bottom"
  | "left"
  | "center"
  | "right"
  | "none";

type SideName = "left" | "top" | "right" | "bottom";

/** The bit of each side in a cell's `border`, and the cells that share the edge with it. */
const sides = [
  { name: "left", bit: 1, facing: 4, getNeighbours: cellNeighbours.getLeftAvailableCellKeys },
  { name: "top", bit: 2, facing: 8, getNeighbours: cellNeighbours.getAboveAvailableCellKeys },
  { name: "right", bit: 4, facing: 1, getNeighbours: cellNeighbours.getRightAvailableCellKeys },
  { name: "bottom", bit: 8, facing: 2, getNeighbours: cellNeighbours.getBelowAvailableCellKeys },
] as const;

/** The edges that a preset draws, among those between selected cells and those around them. */
const presets: Readonly<
  Record<Exclude<BorderPreset, "none">, (side: SideName, isInside: boolean) => boolean>
> = {
  full: () => true,
  inside: (_side, isInside) => isInside,
  outside: (_side, isInside) => !isInside,
  top: (side, isInside) => side === "top" && !isInside,
  middle: (side, isInside) => (side === "top" || side === "bottom") && isInside,
  bottom: (side, isInside) => side === "bottom" && !isInside,
  left: (side, isInside) => side === "left" && !isInside,
  center: (side, isInside) => (side === "left" || side === "right") && isInside,
  right: (side, isInside) => side === "right" && !isInside,
};

/** A cell without the setting has all four. */
const allSides = 15;

/** Adds the borders that a preset names to the selected cells; "none" takes all of theirs away. */
export function setBorderStyleForTabular(
  table: TabularBlock,
  keys: readonly string[],
  preset: BorderPreset,
): TabularBlock {
  const selected = new Set(keys);
  const borders = new Map<string, number>();
  const getBorder = (key: string) =>
    borders.get(key) ?? ((table.elements[key]?.style?.border ?? allSides) as number);
  for (const key of selected) {
    for (const { name, bit, facing, getNeighbours } of sides) {
      const neighbours = getNeighbours(key, table);
      if (preset === "none") {
        borders.set(key, getBorder(key) & ~bit);
        // An edge shows as long as one of its cells draws it.
        for (const neighbour of neighbours) {
          borders.set(neighbour, getBorder(neighbour) & ~facing);
        }
      } else if (
        presets[preset](
          name,
          neighbours.some((neighbour) => selected.has(neighbour)),
        )
      ) {
        borders.set(key, getBorder(key) | bit);
      }
    }
  }
  return tableOps.modifyEditors(table, [...borders.keys()], (cell, key) =>
    blockStyles.addStyle(cell, "border", borders.get(key)),
  );
}
