import type { TabularBlock } from "../records/types.ts";
import { mergeableTableBehavior } from "./mergeableTableBehavior.ts";
import type { TableBehavior } from "./tableBehaviors.ts";
import type { TableAxis } from "./tableCells.ts";

/** The alignment of each column under its index; a column without entry is centred. */
interface ArrayBlock extends TabularBlock {
  readonly aligns?: Readonly<Record<string, unknown>> | undefined;
}

const ruleFields = { row: "hLines", column: "vLines" } as const;

/** An `\array` lists the indexes of its rules; they and the alignments move with the cells. */
export const arrayTableBehavior: TableBehavior = {
  ...mergeableTableBehavior,

  handleInsert(table, axis, index) {
    // The rule at the outer edge stays there when something is inserted before it.
    const next = moveRules(table, axis, (rule) => (rule > 0 && rule >= index ? rule + 1 : rule));
    return axis === "row"
      ? next
      : chooseAligns(next, (column) => (column < Math.max(index, 1) ? column : column - 1));
  },

  handleRemove(table, axis, index) {
    const dropped = Math.max(index, 1);
    const next = moveRules(table, axis, (rule) => {
      if (rule === dropped) return undefined;
      return rule > dropped ? rule - 1 : rule;
    });
    return axis === "row"
      ? next
      : chooseAligns(next, (column) => (column < index ? column : column + 1));
  },

  handleExtractTabular(table, { minRow, maxRow, minCol, maxCol }) {
    const cut = (min: number, max: number) => (rule: number) =>
      rule >= min && rule <= max + 1 ? rule - min : undefined;
    const withRows = moveRules(table, "row", cut(minRow, maxRow));
    const withColumns = moveRules(withRows, "column", cut(minCol, maxCol));
    return chooseAligns(withColumns, (column) => column + minCol);
  },
};

function moveRules(
  table: TabularBlock,
  axis: TableAxis,
  move: (rule: number) => number | undefined,
): TabularBlock {
  const rules = table[ruleFields[axis]] as readonly number[] | undefined;
  if (!rules) return table;
  const moved = rules.map(move).filter((rule) => rule !== undefined);
  return { ...table, [ruleFields[axis]]: moved };
}

/** Gives every column the alignment that another index had before. */
function chooseAligns(table: ArrayBlock, source: (column: number) => number): TabularBlock {
  const { aligns } = table;
  if (!aligns) return table;
  const next: Record<string, unknown> = {};
  for (let column = 0; column < table.column; column += 1) {
    const align = aligns[source(column)];
    if (align !== undefined) next[column] = align;
  }
  return { ...table, aligns: next } as ArrayBlock;
}
