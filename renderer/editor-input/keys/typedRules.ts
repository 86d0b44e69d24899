import { blockKinds } from "../../model/records/blockKinds.ts";
import type { Block, TableRuleLine, TabularBlock } from "../../model/records/types.ts";
import { tabularLineToggles } from "../../model/tables/tabularLineToggles.ts";

/** The rules between rows, as "\hline" draws them: each stands above the row with its index. A table has
 * a record for it, an array the index. */
export const typedRules = {
  areIn: (block: Block | undefined): block is TabularBlock =>
    blockKinds.isLatexTable(block) || isArray(block),

  add(grid: TabularBlock, row: number, isBooktab: boolean): TabularBlock {
    const rule = tabularLineToggles.increaseLine(find(grid, row));
    return set(grid, row, isBooktab ? { ...rule, booktabRule: true } : rule);
  },

  /** A new row takes over a rule, but between rows that are typed only those stand that are typed. */
  keepFree: (grown: TabularBlock, row: number, before: TabularBlock): TabularBlock =>
    typedRules.areIn(grown) && !find(before, row) ? set(grown, row, undefined) : grown,

  /** Above an empty last row, which is gone, the table ends. */
  keepLast(rest: TabularBlock, before: TabularBlock): TabularBlock {
    const rule = typedRules.areIn(rest) ? find(before, rest.row) : undefined;
    return rule ? set(rest, rest.row, rule) : rest;
  },
};

const isArray = (block: Block | undefined): boolean =>
  block?.type === "composite" && block.text === "\\array";

/** Nothing for one that isn't drawn. */
function find({ hLines = [], ...grid }: TabularBlock, row: number): TableRuleLine | undefined {
  if (isArray(grid)) return hLines.includes(row) ? { nOfLines: 1 } : undefined;
  const rule = hLines[row] as TableRuleLine | null | undefined;
  return rule?.nOfLines || rule?.borders ? rule : undefined;
}

function set(grid: TabularBlock, row: number, rule: TableRuleLine | undefined): TabularBlock {
  const { hLines = [] } = grid;
  const others = hLines.filter((index) => index !== row);
  return {
    ...grid,
    hLines: isArray(grid)
      ? [...others, ...(rule ? [row] : [])]
      : Array.from(
          { length: grid.row + 1 },
          (_, index) => (index === row ? rule : hLines[index]) ?? null,
        ),
  };
}
