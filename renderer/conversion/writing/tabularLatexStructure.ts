/*
 * Works out from a grid of cells and rules what a `tabular` needs: column preamble, cell entries
 * and the rules between rows. Full vertical rules go into the preamble, while partial ones are
 * left to the cells beside them. Each cell first gets an entry from its own spans and rules; three
 * passes and a final alignment pass then change the entries in place, in a fixed order, because
 * neighbours and merged cells affect each other. Rules between rows are worked out from the input
 * alone, and left out where a merged cell runs across them.
 */
import type { EditorModel, TableRuleLine } from "../../model/records/types.ts";

export type ColumnAlign = "left" | "center" | "right";
/**
 * A full rule has a number of lines, a partial one a flag for each section in `borders`; null or
 * undefined draws nothing.
 */
type Rule = TableRuleLine | null | undefined;

export interface TabularInputCell {
  /** 1 for a cell that is not merged. */
  readonly rowSpan: number;
  readonly colSpan: number;
  /**
   * Covered by a merged cell. It still takes up its place, so that the index in a row stays the
   * column.
   */
  readonly hidden: boolean;
  readonly data: EditorModel;
  readonly align: ColumnAlign;
}

/** A table as its composite hands it over. */
export interface TabularInput {
  readonly row: number;
  readonly column: number;
  readonly cells: readonly (readonly TabularInputCell[])[];
  /** One more than there are rows, and columns. */
  readonly hLines: readonly Rule[];
  readonly vLines: readonly Rule[];
  /** In centimetres. */
  readonly columnWidths: readonly (number | "auto")[];
  /**
   * Only "full-width" changes the layout, to `tabularx` with growing columns.
   */
  readonly tableWidth?: string | undefined;
}

interface LineOption {
  readonly type: "line";
  readonly numberOfLines: number;
}

interface AlignOption {
  readonly type: "align";
  readonly align: ColumnAlign;
  readonly cIndex: number;
}

/**
 * Takes the place of an `AlignOption` once the table's writer has set the widths.
 */
interface ParagraphOption {
  readonly type: "paragraph";
  readonly width: string;
  readonly cIndex: number;
}

/**
 * Rules and columns stand in one list in preamble order, so a position in it is not a column
 * number; `cIndex` is.
 */
export type ColumnOption =
  | LineOption
  | AlignOption
  | ParagraphOption
  | {
      readonly type: "fixed";
      readonly align: ColumnAlign;
      readonly cIndex: number;
      readonly width: string;
    }
  | { readonly type: "grow"; readonly align: ColumnAlign; readonly cIndex: number };

/**
 * A `\multicolumn` replaces the preamble for its cell, so the rules that should remain have to be
 * repeated here.
 */
export interface CellColumnOptions {
  readonly left?: LineOption | undefined;
  readonly align: AlignOption | ParagraphOption;
  readonly right?: LineOption | undefined;
}

export type RuleEntry =
  | { readonly type: "full-line"; readonly numberOfLines: number }
  | {
      readonly type: "booktab-full-line";
      readonly numberOfLines: number;
      readonly ruleType: "top" | "middle" | "bottom";
    }
  | {
      readonly type: "column-line" | "booktab-column-line";
      /**
       * Both ends count from 0 and are included.
       */
      readonly from: number;
      readonly to: number;
    };

export type CellData =
  | { readonly type: "model"; readonly model: EditorModel }
  /** For content of several lines. */
  | { readonly type: "makecell"; readonly model: EditorModel; readonly align: ColumnAlign };

export interface MultiRowEntry {
  readonly type: "multirow";
  readonly rowSpan: number;
  readonly data: CellData;
  /** Its text wraps at the width of its column. */
  readonly isAsWide?: boolean;
}

export type CellEntry =
  | { readonly type: "normal"; readonly data: CellData }
  /** Below the first row of a merged cell; still a cell of its own for LaTeX. */
  | { readonly type: "empty" }
  /** Covered by a `\multicolumn` to its left, and not written. */
  | { readonly type: "hidden" }
  | MultiRowEntry
  | {
      readonly type: "multicolumn";
      readonly colSpan: number;
      readonly columnsOptions: CellColumnOptions;
      /**
       * Left out below a merged cell, where the entry is there just for its rules.
       */
      readonly data?: CellData | undefined;
    }
  | {
      readonly type: "multicolumnrow";
      readonly colSpan: number;
      readonly columnsOptions: CellColumnOptions;
      readonly cell: MultiRowEntry;
    };

export interface ColumnDefinition {
  readonly type: "fixed-column-definition" | "grow-column-definition";
  readonly align: "center" | "right";
}

export interface TabularLatexStructure {
  readonly columnsOptions: readonly ColumnOption[];
  readonly rows: readonly {
    readonly cells: readonly CellEntry[];
    readonly leadings: readonly RuleEntry[];
    /**
     * The rule under the table, on the last row; other rows have none, since a rule between two
     * rows leads the lower one.
     */
    readonly trailings: readonly RuleEntry[];
  }[];
  readonly definitions: readonly ColumnDefinition[];
  readonly environmentName: "tabular" | "tabularx";
}

type Grid = CellEntry[][];

/**
 * Decides how a table is laid out in LaTeX, where the column preamble draws the rules between
 * columns and a cell that differs from it needs a `\multicolumn` of its own.
 */
export const tabularLatexStructure = {
  toLatexStructure(input: TabularInput): TabularLatexStructure {
    const { columnsOptions, definitions } = constructColumnsOptions(input);
    const cells: Grid = input.cells.map((row, r) =>
      row.map((cell, c) => constructCellInfo(input, cell, r, c)),
    );
    // Each pass reads what the ones before it have made of the cells.
    makeHiddenForColumnSpans(cells);
    // Has to come before the next pass, which looks for `multicolumnrow` and would pass over a
    // plain `multirow`.
    adjustMergedRowsWithPartialVLines(input, cells);
    adjustVLinesMergedRowsBelow(input, cells);
    // Entries that already have column options carry their alignment there, so this pass leaves
    // them as they are.
    adjustCellAlign(input, cells);
    return {
      columnsOptions,
      definitions,
      environmentName: input.tableWidth === "full-width" ? "tabularx" : "tabular",
      rows: cells.map((row, r) => ({
        cells: row,
        leadings: constructHLines(input, r),
        trailings: r === input.row - 1 ? constructHLines(input, input.row) : [],
      })),
    };
  },
};

// Columns

function constructColumnsOptions(input: TabularInput) {
  const columnsOptions: ColumnOption[] = [];
  const definitions: ColumnDefinition[] = [];
  // Runs once more than there are columns, for the rule at the right edge. A partial rule counts
  // as 0 lines and stays out of the preamble.
  for (let cIndex = 0; cIndex <= input.column; cIndex += 1) {
    const numberOfLines = getNumberOfFullLine(input.vLines[cIndex]);
    if (numberOfLines > 0) columnsOptions.push({ type: "line", numberOfLines });
    if (cIndex === input.column) break;

    const align = getMostAlignment(input, cIndex);
    const width = input.columnWidths[cIndex];
    const isGrowing = input.tableWidth === "full-width";
    // A width in numbers wins, even in a table that fills the line.
    if (typeof width === "number") {
      columnsOptions.push({ type: "fixed", align, cIndex, width: `${width}cm` });
      addDefinition(definitions, "fixed-column-definition", align);
    } else if (isGrowing) {
      columnsOptions.push({ type: "grow", align, cIndex });
      addDefinition(definitions, "grow-column-definition", align);
    } else {
      columnsOptions.push({ type: "align", align, cIndex });
    }
  }
  return { columnsOptions, definitions };
}

/** LaTeX has left-aligned columns of set width, but no others. */
function addDefinition(
  definitions: ColumnDefinition[],
  type: ColumnDefinition["type"],
  align: ColumnAlign,
): void {
  if (align === "left") return;
  if (!definitions.some((known) => known.type === type && known.align === align)) {
    definitions.push({ type, align });
  }
}

/**
 * The preamble takes the commonest alignment, so that few cells need their own. On a tie, left
 * beats right, but center beats left and right beats center: 2 left, 2 center and 0 right give
 * center.
 */
function getMostAlignment({ cells }: TabularInput, column: number): ColumnAlign {
  const count = (align: ColumnAlign) => cells.filter((row) => row[column]?.align === align).length;
  const [left, center, right] = [count("left"), count("center"), count("right")];
  if (left >= right && left > center) return "left";
  return right >= center ? "right" : "center";
}

// Cells

function constructCellInfo(
  input: TabularInput,
  cell: TabularInputCell,
  row: number,
  column: number,
): CellEntry {
  // Provisional: the entries to the right of a merged cell in its first row become `hidden` later,
  // and those in the rows below stay cells.
  if (cell.hidden) return { type: "empty" };
  const { rowSpan, colSpan } = cell;
  const data = constructCellData(cell);
  const columnsOptions = getThreeValuesColumnOptions(input, row, column, colSpan);
  if (rowSpan > 1) {
    const multiRow: MultiRowEntry = { type: "multirow", rowSpan, data };
    return colSpan > 1
      ? { type: "multicolumnrow", colSpan, columnsOptions, cell: multiRow }
      : multiRow;
  }
  // The preamble has no partial rules, so a cell next to a drawn section of one needs a
  // `\multicolumn`, even for a single column.
  const hasOwnRule =
    isPartialSectionEnabled(input.vLines[column], row) ||
    isPartialSectionEnabled(input.vLines[column + 1], row);
  return colSpan > 1 || hasOwnRule
    ? { type: "multicolumn", colSpan, columnsOptions, data }
    : { type: "normal", data };
}

function constructCellData({ data, align }: TabularInputCell): CellData {
  return data.lines.length > 1
    ? { type: "makecell", model: data, align }
    : { type: "model", model: data };
}

/** A rule between two columns belongs to the left one, so only the first column has a left rule. */
function getThreeValuesColumnOptions(
  input: TabularInput,
  row: number,
  column: number,
  colSpan: number,
): CellColumnOptions {
  return {
    left: column === 0 ? lineAt(input.vLines[0], row) : undefined,
    align: alignOf(input, row, column),
    right: lineAt(input.vLines[column + colSpan], row),
  };
}

function alignOf(input: TabularInput, row: number, column: number): AlignOption {
  // `cIndex` stays 0 here, as these options belong to one cell and not to the list of columns.
  return { type: "align", align: input.cells[row]?.[column]?.align ?? "left", cIndex: 0 };
}

function lineAt(rule: Rule, section: number): LineOption | undefined {
  // A drawn section of a partial rule has no number of lines, so 0 is raised to 1; a double full
  // rule keeps its 2.
  return isLineSectionExist(rule, section)
    ? { type: "line", numberOfLines: Math.max(1, getNumberOfFullLine(rule)) }
    : undefined;
}

function makeHiddenForColumnSpans(cells: Grid): void {
  for (const row of cells) {
    for (const [column, cell] of row.entries()) {
      if (cell.type !== "multicolumn" && cell.type !== "multicolumnrow") continue;
      // The end is excluded: `colSpan` 3 at column 1 hides columns 2 and 3, and `colSpan` 1 hides
      // nothing. Rows below are left alone, as they need cells of their own.
      row.fill({ type: "hidden" }, column + 1, column + cell.colSpan);
    }
  }
}

/**
 * A bare `\multirow` stands in the preamble's column, which lacks partial rules. Wrapped in a
 * `\multicolumn` of one column, it can state its rules itself.
 */
function adjustMergedRowsWithPartialVLines(input: TabularInput, cells: Grid): void {
  replaceCells(cells, (cell, row, column) => {
    const isBesidePartial =
      input.vLines[column + 1]?.borders || (column === 0 && input.vLines[0]?.borders);
    return cell.type === "multirow" && isBesidePartial
      ? withOwnColumn(input, cell, row, column)
      : cell;
  });
}

function withOwnColumn(
  input: TabularInput,
  cell: MultiRowEntry,
  row: number,
  column: number,
): CellEntry {
  const columnsOptions = getThreeValuesColumnOptions(input, row, column, 1);
  return { type: "multicolumnrow", colSpan: 1, columnsOptions, cell };
}

/** Below its first row a merged cell is written as single cells, which must not draw rules in it. */
function adjustVLinesMergedRowsBelow(input: TabularInput, cells: Grid): void {
  for (const [row, entries] of cells.entries()) {
    for (const [column, cell] of entries.entries()) {
      if (cell.type !== "multicolumnrow") continue;
      const align = alignOf(input, row, column);
      // The first row has its rules already: `rowSpan` 3 at row 1 leaves rows 2 and 3 to do.
      for (let below = row + 1; below < row + cell.cell.rowSpan; below += 1) {
        setCellRightFromTo(input, cells[below], below, column, column + cell.colSpan - 1, align);
      }
    }
  }
}

/**
 * Columns before the last become blank cells without a right rule, which keeps the preamble's
 * rules out of the merged area. The last column borders on the next cell and is replaced only if
 * the preamble gets its outer rule wrong. For a merged cell of 2 by 2 at column 0 with single full
 * rules, the second row changes in column 0 alone.
 */
function setCellRightFromTo(
  input: TabularInput,
  entries: CellEntry[] | undefined,
  row: number,
  from: number,
  to: number,
  align: AlignOption,
): void {
  for (let column = from; entries && column <= to; column += 1) {
    const isLast = column === to;
    const [leftRule, rightRule] = [input.vLines[column], input.vLines[column + 1]];
    const needsOwnRule =
      shouldConvertToMultiColumn(rightRule, row) ||
      (column === 0 && shouldConvertToMultiColumn(leftRule, row));
    if (isLast && !needsOwnRule) continue;
    entries[column] = {
      type: "multicolumn",
      colSpan: 1,
      columnsOptions: {
        left: column === 0 ? lineAt(leftRule, row) : undefined,
        align,
        right: isLast ? lineAt(rightRule, row) : undefined,
      },
    };
  }
}

/** The column preamble draws single full rules; at this row the rule is something else. */
function shouldConvertToMultiColumn(rule: Rule, row: number): boolean {
  // A single full rule gives true against true, and no rule false against false, so both stay. A
  // drawn partial section or a double rule gives true against false, and the cell is converted.
  return isLineSectionExist(rule, row) !== (getNumberOfFullLine(rule) === 1);
}

function adjustCellAlign(input: TabularInput, cells: Grid): void {
  const columnAligns = Array.from({ length: input.column }, (_, c) => getMostAlignment(input, c));
  replaceCells(cells, (cell, row, column) => {
    // Compares the input's alignment, since an entry may no longer hold one.
    if (input.cells[row]?.[column]?.align === columnAligns[column]) return cell;
    if (cell.type === "multirow") return withOwnColumn(input, cell, row, column);
    // `\makecell` has an alignment of its own.
    if (cell.type !== "normal" || cell.data.type !== "model") return cell;
    // The new `\multicolumn` would lose the column's rules if they were not looked up again.
    const columnsOptions = getThreeValuesColumnOptions(input, row, column, 1);
    return { type: "multicolumn", colSpan: 1, columnsOptions, data: cell.data };
  });
}

function replaceCells(
  cells: Grid,
  replace: (cell: CellEntry, row: number, column: number) => CellEntry,
): void {
  for (const [row, entries] of cells.entries()) {
    for (const [column, cell] of entries.entries()) entries[column] = replace(cell, row, column);
  }
}

// Rules between rows

function constructHLines(input: TabularInput, index: number): readonly RuleEntry[] {
  const rule = input.hLines[index];
  if (!rule) return [];
  const hidden = findSectionsInsideCells(input, index);
  const numberOfLines = getNumberOfFullLine(rule);
  // A full rule that a merged cell crosses can't be one line, so it falls through to the runs
  // below.
  if (numberOfLines > 0 && hidden.size === 0) {
    if (!rule.booktabRule) return [{ type: "full-line", numberOfLines }];
    const below = index === input.row ? "bottom" : "middle";
    const ruleType = index === 0 ? "top" : below;
    return [{ type: "booktab-full-line", numberOfLines, ruleType }];
  }

  const type = rule.booktabRule ? "booktab-column-line" : "column-line";
  // Joins neighbouring columns into stretches: with 4 columns, a full rule and a merged cell
  // across column 1, the runs are 0 to 0 and 2 to 3.
  const runs: { type: typeof type; from: number; to: number }[] = [];
  for (let column = 0; column < input.column; column += 1) {
    if (!isLineSectionExist(rule, column) || hidden.has(column)) continue;
    const last = runs.at(-1);
    if (last?.to === column - 1) last.to = column;
    else runs.push({ type, from: column, to: column });
  }
  return runs;
}

/** The columns in which a merged cell runs across the rule above a row. */
function findSectionsInsideCells({ cells }: TabularInput, lineIndex: number): ReadonlySet<number> {
  const sections = new Set<number>();
  for (const [row, entries] of cells.slice(0, lineIndex).entries()) {
    for (const [column, { hidden, rowSpan, colSpan }] of entries.entries()) {
      if (hidden || row + rowSpan <= lineIndex) continue;
      for (let covered = column; covered < column + colSpan; covered += 1) sections.add(covered);
    }
  }
  return sections;
}

function getNumberOfFullLine(rule: Rule): number {
  return rule?.nOfLines ?? 0;
}

function isLineSectionExist(rule: Rule, section: number): boolean {
  return getNumberOfFullLine(rule) > 0 || isPartialSectionEnabled(rule, section);
}

function isPartialSectionEnabled(rule: Rule, section: number): boolean {
  // A section outside the list is undefined, and so counts as not drawn.
  return rule?.borders?.[section] === true;
}
