import { immutableUpdate } from "../records/immutableUpdate.ts";
import type { TableRuleLine, TabularBlock } from "../records/types.ts";
import { cellSpanNormalizer } from "./cellSpanNormalizer.ts";
import { insertWithSize, mergeableTableBehavior } from "./mergeableTableBehavior.ts";
import { mergedCellLineInfo } from "./mergedCellLineInfo.ts";
import type { TableBehavior } from "./tableBehaviors.ts";
import { crossAxes, type TableAxis } from "./tableCells.ts";
import { tabularLineToggles } from "./tabularLineToggles.ts";

type RuleLines = readonly (TableRuleLine | null | undefined)[];

/** The rules that run between rows, and those between columns. */
const ruleFields = { row: "hLines", column: "vLines" } as const;

/** Keeps the rules of a `\latex-table` in step with its rows and columns. */
export const latexTableBehavior: TableBehavior = {
  handleInsert(table, axis, index) {
    // Its columns don't shrink for each other.
    const grown = insertWithSize(table, axis, index, null);
    const withRule = changeRules(grown, axis, (lines) =>
      immutableUpdate.insert(lines, index, copyRule(lines[index - 1])),
    );
    return changeSections(withRule, axis, (sections) => {
      // A partial rule that runs on both sides continues across the new row or column.
      const isInside = sections[index - 1] === true && sections[index] === true;
      return immutableUpdate.insert(sections, index, isInside);
    });
  },

  handleRemove(table, axis, index) {
    const shrunk = mergeableTableBehavior.handleRemove(table, axis, index);
    const withoutRule = changeRules(shrunk, axis, (lines) => immutableUpdate.remove(lines, index));
    return changeSections(withoutRule, axis, (sections) => immutableUpdate.remove(sections, index));
  },

  handleExtractTabular(table, range) {
    const { minRow, maxRow, minCol, maxCol } = range;
    let extracted = mergeableTableBehavior.handleExtractTabular(table, range);
    extracted = changeRules(extracted, "row", (lines) => lines.slice(minRow, maxRow + 2));
    extracted = changeRules(extracted, "column", (lines) => lines.slice(minCol, maxCol + 2));
    extracted = changeSections(extracted, "row", (flags) => flags.slice(minRow, maxRow + 1));
    return changeSections(extracted, "column", (flags) => flags.slice(minCol, maxCol + 1));
  },

  normalizeTabular(table) {
    const normalized = cellSpanNormalizer.normalizeCells(table);
    if (!normalized.hLines?.some(isMultiple)) return normalized;
    const { hLineHiddenPositions } = mergedCellLineInfo.extractInformation(normalized);
    const crossed = new Set(hLineHiddenPositions.map(({ lineIndex }) => lineIndex));
    // A rule that a merged cell interrupts is drawn in pieces, which can't be doubled.
    return changeRules(normalized, "row", (lines) =>
      lines.some((line, index) => crossed.has(index) && isMultiple(line))
        ? lines.map((line, index) =>
            crossed.has(index) && isMultiple(line) ? { ...line, nOfLines: 1 } : line,
          )
        : lines,
    );
  },
};

function isMultiple(line: RuleLines[number] | number): boolean {
  return typeof line === "object" && (line?.nOfLines ?? 0) > 1;
}

/** The rule before a new row or column, modelled on the rule before its neighbour. */
function copyRule(line: RuleLines[number]): TableRuleLine | null {
  if ((line?.nOfLines ?? 0) > 0) return { nOfLines: 1 };
  return line?.borders ? line : null;
}

function changeRules(
  table: TabularBlock,
  axis: TableAxis,
  change: (lines: RuleLines) => RuleLines,
): TabularBlock {
  const lines = table[ruleFields[axis]] as RuleLines | undefined;
  const next = lines && change(lines);
  return next === lines ? table : { ...table, [ruleFields[axis]]: next };
}

/** Changes the sections of the partial rules that run across the rows (or columns). */
function changeSections(
  table: TabularBlock,
  axis: TableAxis,
  change: (sections: readonly boolean[]) => readonly boolean[],
): TabularBlock {
  const crossAxis = crossAxes[axis];
  return changeRules(table, crossAxis, (lines) =>
    immutableUpdate.replaceArrayItemBy(lines, (line) => {
      if (!line?.borders) return line;
      const index = lines.indexOf(line);
      const isOuter = crossAxis === "row" && (index === 0 || index >= table.row);
      const sections = change(line.borders);
      return tabularLineToggles.normalizeLineInfo(sections, line, table[axis], isOuter);
    }),
  );
}
