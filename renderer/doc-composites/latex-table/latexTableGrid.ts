// LaTeX draws double rules and rules of half a table, HTML doesn't. So the grid that is shown has
// rows and columns of its own between those of the table, which hold nothing but such rules.

import type { TableRuleLine } from "../../model/records/types.ts";
import {
  type MergedCellLineInfo,
  mergedCellLineInfo,
} from "../../model/tables/mergedCellLineInfo.ts";
import { tableCells } from "../../model/tables/tableCells.ts";
import { getSafeLineInfo, type LatexTableBlock } from "./latexTableBlock.ts";

/**
 * For a cell's side, "transparent" means that no rule is set there, and "none" that the side lies
 * inside a merged cell or that a row or column of its own draws the rule. The two bold kinds
 * replace "exist" under booktabs.
 */
export type BorderSide = "exist" | "semi-bold-exist" | "bold-exist" | "transparent" | "none";
export type BorderInfo = { [side in "top" | "right" | "bottom" | "left"]?: BorderSide };

/**
 * Not readonly, because covering and booktabs styling change entries after the grid is laid out. A
 * side missing from `borderInfo` is left to a neighbouring entry.
 */
interface EntryBase {
  borderInfo: BorderInfo;
  /** Another entry lies over it. */
  hidden?: boolean;
}

/**
 * The two pairs of spans differ once rules are put in: a cell over 2 rows with a triple rule at
 * the line between them has an `originalRowSpan` of 2 and a `rowSpan` of 4.
 */
export interface DataEntry extends EntryBase {
  readonly type: "data";
  /** The cell of the table, and how many rows and columns of the table it covers. */
  readonly originRow: number;
  readonly originColumn: number;
  readonly originalRowSpan: number;
  readonly originalColSpan: number;
  /** With the rows and columns that were put in. */
  readonly rowSpan: number;
  readonly colSpan: number;
  extraPaddingTop?: boolean;
  extraPaddingBottom?: boolean;
}

/**
 * One step of a partial rule that runs beside a merged cell and therefore has a row or column of
 * its own.
 */
interface RuleEntry extends EntryBase {
  readonly type: "line";
  readonly direction: "row" | "column";
}

/**
 * Carries the second and further rules of a multiple rule; the first is drawn by the cells
 * themselves.
 */
interface ExtraRuleEntry extends EntryBase {
  readonly type: "extra-line";
  /** It goes on with the rule beside it. */
  readonly joinSection?: boolean;
}

interface NothingEntry extends EntryBase {
  readonly type: "nothing";
}

export type GridEntry = DataEntry | RuleEntry | ExtraRuleEntry | NothingEntry;

export const latexTableGrid = {
  process: (table: LatexTableBlock): GridEntry[][] => new GridBuilder(table).build(),
};

/**
 * Builds the grid for one table. Rows are made first, with rule rows between the data rows, and
 * then each row gets its rule columns. Both steps and the spans of the cells rely on
 * `countExtraLines`, so a change to how many rows or columns a line gets must go through it, or
 * spans no longer match the grid.
 */
class GridBuilder {
  private readonly table: LatexTableBlock;
  private readonly merged: MergedCellLineInfo;
  private readonly hLines: readonly TableRuleLine[];
  private readonly vLines: readonly TableRuleLine[];
  /** Sections of rules that lie inside merged cells. */
  private readonly hiddenSections: {
    readonly h: ReadonlySet<string>;
    readonly v: ReadonlySet<string>;
  };

  constructor(table: LatexTableBlock) {
    this.table = table;
    this.merged = mergedCellLineInfo.extractInformation(table);
    this.hiddenSections = {
      h: new Set(this.merged.hLineHiddenPositions.map(getSectionKey)),
      v: new Set(this.merged.vLineHiddenPositions.map(getSectionKey)),
    };
    // Normalized to one entry for every line, edges included, so that later lookups needn't deal
    // with null or with a rule that has both a count and sections.
    this.hLines = getAllLines(table.hLines, table.row);
    this.vLines = getAllLines(table.vLines, table.column);
  }

  /**
   * Line `index` lies above row `index`, and the last one below the last row, hence one more round
   * than there are rows. Covering has to wait for the columns because spans count them, and
   * booktabs styling comes last so that it reaches the inserted entries too.
   */
  build(): GridEntry[][] {
    const { row } = this.table;
    const rows: GridEntry[][] = [];
    for (let index = 0; index <= row; index += 1) {
      rows.push(...this.buildRuleRows(index));
      if (index < row) rows.push(this.buildDataRow(index));
    }
    const grid = rows.map((entries) => this.addRuleColumns(entries));
    hideCovered(grid);
    this.modifyForBooktabRules(grid);
    return grid;
  }

  // Rows

  private buildDataRow(row: number): GridEntry[] {
    return Array.from({ length: this.table.column }, (_, column): DataEntry => {
      const { colSpan, hidden, rowSpan } = tableCells.getCellInfo(this.table, row, column);
      // A covered cell counts as a single one without borders, so it claims no space and draws
      // nothing; a span of 0 or none becomes 1.
      const spans = hidden ? { row: 1, column: 1 } : { row: rowSpan || 1, column: colSpan || 1 };
      return {
        type: "data",
        originRow: row,
        originColumn: column,
        originalRowSpan: spans.row,
        originalColSpan: spans.column,
        rowSpan: spans.row + this.countExtras("h", row, spans.row),
        colSpan: spans.column + this.countExtras("v", column, spans.column),
        borderInfo: hidden ? {} : this.constructBorderForCell(row, column, spans),
        ...(hidden && { hidden }),
      };
    });
  }

  private buildRuleRows(index: number): GridEntry[][] {
    const { column, row } = this.table;
    const side = index === row ? "bottom" : "top";
    const createRow = (createEntry: (section: number) => GridEntry) =>
      Array.from({ length: column }, (_, section) => createEntry(section));
    // A partial rule beside a merged cell gets exactly one row, which draws on the side facing the
    // cells.
    if (this.merged.hLineIndexesPartialInMergedColumns.includes(index)) {
      const isDrawn = (section: number) =>
        this.hLines[index]?.borders?.[section] && !this.isInsideMerged("h", index, section);
      return [
        createRow((section) => ({
          type: "line",
          direction: "row",
          borderInfo: { [opposite[side]]: isDrawn(section) ? "exist" : "transparent" },
        })),
      ];
    }
    return Array.from({ length: this.countExtraLines("h", index) }, () =>
      createRow(() => ({ type: "extra-line", borderInfo: { [side]: "exist" } })),
    );
  }

  // Columns

  private addRuleColumns(entries: readonly GridEntry[]): GridEntry[] {
    // Taken for the right edge, which has no entry after it. The cast relies on the row having at
    // least one column.
    const last = entries.at(-1) as GridEntry;
    return [
      ...entries.flatMap((entry, index) => [
        ...this.buildRuleColumns(index, entry, entries[index - 1] ?? entry),
        entry,
      ]),
      ...this.buildRuleColumns(this.table.column, last, last),
    ];
  }

  /** @param entry beside which a partial rule stands; further full rules copy the `source` */
  private buildRuleColumns(index: number, entry: GridEntry, source: GridEntry): GridEntry[] {
    // As with rows, columns at the outer edge follow the last entry and draw their right side,
    // while the others stand before the entry and draw the left.
    const side = index === this.table.column ? "right" : "left";
    if (this.merged.vLineIndexesPartialInMergedRows.includes(index)) {
      // Where the column crosses a rule row there is no table row whose section could be looked
      // up, so the crossing stays empty.
      if (entry.type !== "data") return [{ type: "nothing", borderInfo: {} }];
      const isDrawn = this.vLines[index]?.borders?.[entry.originRow];
      const borderInfo = { [opposite[side]]: isDrawn ? "exist" : "transparent" } as const;
      return [{ type: "line", direction: "column", borderInfo }];
    }
    return Array.from({ length: this.countExtraLines("v", index) }, () =>
      this.buildExtraColumnEntry(side, source),
    );
  }

  private buildExtraColumnEntry(side: "left" | "right", source: GridEntry): GridEntry {
    if (source.type === "nothing") return { type: "nothing", borderInfo: {} };
    // In a rule row the horizontal rule is carried on across the gap. The border is copied, so
    // that later styling changes each entry by itself.
    if (source.type !== "data") {
      return { type: "extra-line", borderInfo: { ...source.borderInfo }, joinSection: true };
    }
    // Beside a cell, the gap takes over the cell's top, and its bottom in the last row, so
    // horizontal rules don't break off between vertical ones.
    const { originColumn, originRow } = source;
    const { bottom, top } = this.constructBorderForCell(originRow, originColumn);
    const isInside = this.isInsideMerged("h", originRow, originColumn);
    return {
      type: "extra-line",
      borderInfo: { [side]: "exist", top: isInside ? "transparent" : top, bottom },
    };
  }

  // Rules

  private countExtraLines(direction: "h" | "v", index: number): number {
    // Cells draw one rule of a full line, so 2 rules need one extra row or column and 3 need two.
    // A partial rule beside a merged cell needs one, as the cells leave it out.
    const { nOfLines = 0 } = this.getLine(direction, index);
    if (nOfLines > 1) return nOfLines - 1;
    return this.isPartialBesideMerged(direction, index) ? 1 : 0;
  }

  /** Of the lines strictly inside the span. */
  private countExtras(direction: "h" | "v", start: number, span: number): number {
    let count = 0;
    for (let index = start + 1; index < start + span; index += 1) {
      count += this.countExtraLines(direction, index);
    }
    return count;
  }

  private getLine(direction: "h" | "v", index: number): TableRuleLine {
    return (direction === "h" ? this.hLines : this.vLines)[index] ?? {};
  }

  private isPartialBesideMerged(direction: "h" | "v", index: number): boolean {
    const { hLineIndexesPartialInMergedColumns, vLineIndexesPartialInMergedRows } = this.merged;
    const indexes =
      direction === "h" ? hLineIndexesPartialInMergedColumns : vLineIndexesPartialInMergedRows;
    return indexes.includes(index);
  }

  private isInsideMerged(direction: "h" | "v", lineIndex: number, sectionIndex: number): boolean {
    return this.hiddenSections[direction].has(getSectionKey({ lineIndex, sectionIndex }));
  }

  private calculateBorderStyle(direction: "h" | "v", index: number, section: number): BorderSide {
    const { borders, nOfLines = 0 } = this.getLine(direction, index);
    // Has to come before the count is looked at, or a full rule would cut through the merged cell.
    if (this.isInsideMerged(direction, index, section)) return "none";
    if (nOfLines > 0) return "exist";
    // A row or column of its own draws it.
    if (this.isPartialBesideMerged(direction, index)) return "none";
    return borders?.[section] ? "exist" : "transparent";
  }

  /** Neighbours share a side, so a cell draws its right and bottom one only at the table's edge. */
  private constructBorderForCell(
    row: number,
    column: number,
    spans = { row: 1, column: 1 },
  ): BorderInfo {
    const { table } = this;
    const border: BorderInfo = {
      left: this.calculateBorderStyle("v", column, row),
      top: this.calculateBorderStyle("h", row, column),
    };
    // The span decides whether the edge is reached: in a table of 2 columns, a cell at column 0
    // with a span of 2 draws the right side too.
    if (column + spans.column >= table.column) {
      border.right = this.calculateBorderStyle("v", table.column, row);
    }
    if (row + spans.row >= table.row) {
      border.bottom = this.calculateBorderStyle("h", table.row, column);
    }
    return border;
  }

  // Booktabs

  /** Its rules are thicker at the table's top and bottom, and keep some distance to the text. */
  private modifyForBooktabRules(grid: readonly (readonly GridEntry[])[]): void {
    if (!this.hLines.some(({ booktabRule }) => booktabRule)) return;
    // The line above the next data row. Rule rows belong to it with both sides, whereas in a data
    // row the bottom side belongs to the line after the span.
    let line = 0;
    for (const entries of grid) {
      const firstData = entries.find((entry) => entry.type === "data");
      for (const entry of entries) {
        const span = entry.type === "data" ? entry.originalRowSpan : 1;
        this.emphasize(entry.borderInfo, "top", line);
        this.emphasize(entry.borderInfo, "bottom", firstData ? line + span : line);
        if (entry.type !== "data") continue;
        if (this.isBooktabDrawn(entry.originRow)) entry.extraPaddingTop = true;
        if (this.isBooktabDrawn(entry.originRow + span)) entry.extraPaddingBottom = true;
      }
      // Covered cells keep their `originRow`, so the first data entry will do even if it is
      // hidden.
      if (firstData) line = firstData.originRow + 1;
    }
  }

  private emphasize(border: BorderInfo, side: "top" | "bottom", line: number): void {
    if (border[side] !== "exist" || !this.hLines[line]?.booktabRule) return;
    border[side] = line === 0 || line >= this.table.row ? "bold-exist" : "semi-bold-exist";
  }

  private isBooktabDrawn(index: number): boolean {
    const { booktabRule, borders, nOfLines = 0 } = this.getLine("h", index);
    return Boolean(booktabRule) && (nOfLines > 0 || Boolean(borders?.some(Boolean)));
  }
}

/**
 * A partial rule's own row or column lies outside the cell, so its side facing the cell is the
 * opposite one.
 */
const opposite = { top: "bottom", bottom: "top", left: "right", right: "left" } as const;

function getSectionKey(section: { lineIndex: number; sectionIndex: number }): string {
  return `${section.lineIndex}_${section.sectionIndex}`;
}

function getAllLines(lines: LatexTableBlock["hLines"], count: number): TableRuleLine[] {
  return Array.from({ length: count + 1 }, (_, index) => getSafeLineInfo(lines, index));
}

/**
 * Needs the final grid, as the spans count inserted rows and columns. A cell over 2 columns with a
 * partial rule's column between them has a `colSpan` of 3 and hides both the rule's entry and the
 * second cell.
 */
function hideCovered(grid: readonly (readonly GridEntry[])[]): void {
  for (const [row, entries] of grid.entries()) {
    for (const [column, entry] of entries.entries()) {
      if (entry.type !== "data" || entry.hidden) continue;
      for (const covered of grid.slice(row, row + entry.rowSpan)) {
        for (const other of covered.slice(column, column + entry.colSpan)) {
          if (other !== entry) other.hidden = true;
        }
      }
    }
  }
}
