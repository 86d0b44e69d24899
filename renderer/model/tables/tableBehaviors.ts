import type { TabularBlock } from "../records/types.ts";
import { arrayTableBehavior } from "./arrayTableBehavior.ts";
import { latexTableBehavior } from "./latexTableBehavior.ts";
import { mergeableTableBehavior } from "./mergeableTableBehavior.ts";
import type { TableAxis } from "./tableCells.ts";
import type { CellKeyRange } from "./tabularKeys.ts";

/**
 * What must follow when the cells of a table have moved: spans, widths, rules. The table that comes
 * in has its cells and its counts already as they shall be.
 */
export interface TableBehavior {
  /** A row or column was inserted at this index, beside the one that had the index of the neighbour. */
  handleInsert(
    table: TabularBlock,
    axis: TableAxis,
    index: number,
    neighbour: number,
  ): TabularBlock;
  /** The row or column that had this index was removed. */
  handleRemove(table: TabularBlock, axis: TableAxis, index: number): TabularBlock;
  /** The cells are those of a rectangle of a larger table. */
  handleExtractTabular(table: TabularBlock, range: CellKeyRange): TabularBlock;
  /** Expects a cell at every grid position. */
  normalizeTabular(table: TabularBlock): TabularBlock;
}

/** Hands each call to the behaviour of the table's kind. */
export const tableBehaviors: TableBehavior = {
  handleInsert: (table, ...place) => behaviorOf(table).handleInsert(table, ...place),
  handleRemove: (table, axis, index) => behaviorOf(table).handleRemove(table, axis, index),
  handleExtractTabular: (table, range) => behaviorOf(table).handleExtractTabular(table, range),
  normalizeTabular: (table) => behaviorOf(table).normalizeTabular(table),
};

function behaviorOf(table: TabularBlock): TableBehavior {
  if (table.text === "\\latex-table") return latexTableBehavior;
  return table.text === "\\array" ? arrayTableBehavior : mergeableTableBehavior;
}
