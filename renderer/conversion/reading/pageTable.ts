// A `\table` leaves as a grid whose columns are shares of the line. One with such columns comes back
// as what it was: as wide as the page, with borders that belong to its cells.
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { ColorValue, TableRuleLine, TabularBlock } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { tableCells } from "../../model/tables/tableCells.ts";
import type { CellIndex } from "../../model/tables/tabularKeys.ts";

/** Of a column that takes a share of the line, as `tableLatexWriter` writes it. */
const share = /^\s*\\dimexpr\s*(0?\.\d+|1\.0+)\\linewidth-2\\tabcolsep\\relax\s*$/;

export function readShare(size: string): number | undefined {
  const [, value] = share.exec(size) ?? [];
  return value === undefined ? undefined : Number(value);
}

/** In pixels. Columns get wider with their table, but no table narrower than its columns. */
const narrowestPage = 400;
const leastDifference = 0.015;
/** What the border of a cell says when it has none of its own. */
const allSides = 15;

/**
 * @param grid as it was read, with its rules
 * @param getGround the colour of a cell
 */
export function createPageTable(
  grid: TabularBlock,
  shares: readonly number[],
  getGround: (index: CellIndex) => ColorValue | undefined,
): TabularBlock {
  const { column, hLines, row, vLines } = grid;
  const isEven = shares.every((value) => Math.abs(value - 1 / column) < leastDifference);
  const columnWidths = shares.map((value) => Math.round(value * narrowestPage));
  const { elements } = tableCells.mapCells(grid, (cell, index) => {
    const { column: left, row: top } = index;
    const right = left + tableCells.getColSpan(cell);
    const bottom = top + tableCells.getRowSpan(cell);
    const border =
      (isDrawn(vLines?.[left], top, bottom) ? 1 : 0) +
      (isDrawn(hLines?.[top], left, right) ? 2 : 0) +
      (isDrawn(vLines?.[right], top, bottom) ? 4 : 0) +
      (isDrawn(hLines?.[bottom], left, right) ? 8 : 0);
    const hasOwn = !cell.hidden && border !== allSides;
    const style = { border: hasOwn ? border : undefined, backgroundColor: getGround(index) };
    return tableCells.changeCell(cell, { style: blockStyles.normalizeStyle(style) });
  });
  const table = { ...modelFactory.createComposite("\\table"), elements, row, column };
  return isEven ? table : { ...table, columnWidths };
}

type Rule = TableRuleLine | number | null | undefined;

/** One side of a cell has a line or none, so one along a part of it is left out. */
function isDrawn(rule: Rule, start: number, end: number): boolean {
  if (typeof rule !== "object" || !rule) return false;
  const { borders, nOfLines } = rule;
  return borders
    ? borders.slice(start, end).filter(Boolean).length === end - start
    : Boolean(nOfLines);
}
