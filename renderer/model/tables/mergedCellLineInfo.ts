/*
 * Collects where rules run through the merged cells of a table and which partial rules lie on
 * their outer edges. One pass over the visible cells fills both: rule sections inside a span go to
 * the hidden positions, and the indexes of partial rules beside it go to sets, so an edge that two
 * merged cells share is listed once.
 */
import type { TableRuleLine, TabularBlock } from "../records/types.ts";
import { tableCells } from "./tableCells.ts";

/** One section of a rule: of a horizontal rule the column, of a vertical one the row. */
interface RuleSection {
  readonly lineIndex: number;
  readonly sectionIndex: number;
}

export interface MergedCellLineInfo {
  readonly vLineIndexesPartialInMergedRows: readonly number[];
  readonly hLineIndexesPartialInMergedColumns: readonly number[];
  readonly hLineHiddenPositions: readonly RuleSection[];
  readonly vLineHiddenPositions: readonly RuleSection[];
}

type RuleLines = TabularBlock["hLines"];

/** What merged cells do to the rules of a table. */
export const mergedCellLineInfo = {
  /** Finds the sections inside merged cells and the partial rules along their edges. */
  extractInformation(table: TabularBlock): MergedCellLineInfo {
    const partialBesideRows = new Set<number>();
    const partialBesideColumns = new Set<number>();
    const hLineHiddenPositions: RuleSection[] = [];
    const vLineHiddenPositions: RuleSection[] = [];
    tableCells.cellLoop(table, ({ rIndex, cIndex, rowSpan, colSpan, hidden }) => {
      if (hidden) return;
      if (rowSpan > 1) addPartialRules(partialBesideRows, table.vLines, cIndex, cIndex + colSpan);
      if (colSpan > 1) {
        addPartialRules(partialBesideColumns, table.hLines, rIndex, rIndex + rowSpan);
      }
      if (rowSpan <= 1 && colSpan <= 1) return;
      for (let row = rIndex; row < rIndex + rowSpan; row += 1) {
        for (let column = cIndex; column < cIndex + colSpan; column += 1) {
          // Rule n lies before row or column n, so the first one of the span is left out: its rule
          // is the outer edge. A 2 × 2 cell at 0_0 hides vertical rule 1 in rows 0 and 1, and
          // horizontal rule 1 in columns 0 and 1.
          if (column > cIndex) vLineHiddenPositions.push({ lineIndex: column, sectionIndex: row });
          if (row > rIndex) hLineHiddenPositions.push({ lineIndex: row, sectionIndex: column });
        }
      }
    });
    return {
      vLineIndexesPartialInMergedRows: [...partialBesideRows],
      hLineIndexesPartialInMergedColumns: [...partialBesideColumns],
      hLineHiddenPositions,
      vLineHiddenPositions,
    };
  },
};

function addPartialRules(found: Set<number>, lines: RuleLines, ...indexes: number[]): void {
  for (const index of indexes) {
    // A rule that is missing, null or without `borders` is passed over.
    if ((lines?.[index] as TableRuleLine | undefined)?.borders) found.add(index);
  }
}
