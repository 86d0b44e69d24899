/*
 * Works out where the dividing lines of a matrix run, in two forms. For drawing, getCellSides
 * collects the sides of one cell that have a line, and getSeparationStyle turns these into
 * borders. For output that knows only rules through the whole grid, getSeparationRules asks the
 * same table of sides and gathers row and column positions.
 */
import type { CSSProperties } from "react";
import type { TabularBlock } from "../../model/records/types.ts";

export const separations = [
  "second-right",
  "ladder",
  "second-left",
  "vertical-middle",
  "horizontal-middle",
] as const;

export type Separation = (typeof separations)[number];

/** The lines that divide a matrix, as its block stores them. */
export type BorderSeparation = Readonly<Partial<Record<Separation, boolean>>>;

type Sides = Partial<Record<"borderTop" | "borderRight" | "borderBottom" | "borderLeft", boolean>>;
type Size = Pick<TabularBlock, "row" | "column">;

/** The sides of a cell that have a line. */
const sidesOf: Readonly<Record<Separation, (r: number, c: number, size: Size) => Sides>> = {
  "second-right": (_r, c, { column }) => ({ borderLeft: c === column - 1 }),
  // The cells on the diagonal get a line above and one on the right, which together form a
  // staircase going down to the right.
  ladder: (r, c) => ({ borderTop: r === c, borderRight: r === c }),
  "second-left": (_r, c) => ({ borderRight: c === 0 }),
  "vertical-middle": (_r, c, { column }) => {
    // Four columns give 2, with one line on its left, in the exact middle. Three give 1, with a
    // line on both sides of that column.
    const isMiddle = c === Math.floor(column / 2);
    return { borderLeft: isMiddle, borderRight: isMiddle && column % 2 === 1 };
  },
  "horizontal-middle": (r, _c, { row }) => {
    const isMiddle = r === Math.floor(row / 2);
    return { borderTop: isMiddle, borderBottom: isMiddle && row % 2 === 1 };
  },
};

export function getCellSides(
  separation: BorderSeparation | undefined,
  row: number,
  column: number,
  size: Size,
): Sides {
  const sides: Sides = {};
  // Separations add up: a side once switched on isn't cleared by a later one.
  for (const name of separations) {
    if (!separation?.[name]) continue;
    for (const [side, isOn] of Object.entries(sidesOf[name](row, column, size))) {
      if (isOn) sides[side as keyof Sides] = true;
    }
  }
  return sides;
}

/** Nothing for a cell without lines. */
export function getSeparationStyle(sides: Sides, fontSize: number): CSSProperties | undefined {
  // The width grows with the font but is at least one pixel: size 17 gives 1px, size 40 gives 2px.
  const line = `${Math.max(1, Math.round(fontSize / 17))}px solid`;
  const names = Object.keys(sides);
  return names.length > 0 ? Object.fromEntries(names.map((side) => [side, line])) : undefined;
}

/** The lines through the whole grid, by the row or column that they stand before. The ladder has
 * none. */
export function getSeparationRules(separation: BorderSeparation | undefined, size: Size) {
  // Sets, because two separations can name the same place. In two columns, "second-left" and
  // "second-right" both give 1.
  const vertical = new Set<number>();
  const horizontal = new Set<number>();
  const { ladder: _, ...through } = separation ?? {};
  for (let c = 0; c < size.column; c += 1) {
    // The row of -1 is a placeholder: the sides read here depend on the column alone. The loop
    // over the rows does the same with the column.
    const { borderLeft, borderRight } = getCellSides(through, -1, c, size);
    if (borderLeft) vertical.add(c);
    if (borderRight) vertical.add(c + 1);
  }
  for (let r = 0; r < size.row; r += 1) {
    const { borderBottom, borderTop } = getCellSides(through, r, -1, size);
    if (borderTop) horizontal.add(r);
    if (borderBottom) horizontal.add(r + 1);
  }
  return { vLines: [...vertical], hLines: [...horizontal] };
}
