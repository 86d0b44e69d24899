/*
 * Turns the body of a LaTeX table into a table block of the model. One reader is made for each
 * table and takes rules and rows from the source by turns, so that the rule at an index lies above
 * the row at the same index and one more lies below the last row. Only when the end is in sight is
 * the block built from the gathered cells: first contents and spans, then the rules, which need to
 * know where merged cells lie. Where all columns are shares of the line, the result becomes a
 * table for the page.
 */
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { PlaceKind } from "../../model/records/placeRules.ts";
import type {
  ColorValue,
  CompositeBlock,
  LineModel,
  TableRuleLine,
  TabularBlock,
} from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { latexTableBehavior } from "../../model/tables/latexTableBehavior.ts";
import { mergedCellLineInfo } from "../../model/tables/mergedCellLineInfo.ts";
import { tableCells } from "../../model/tables/tableCells.ts";
import type { CellIndex } from "../../model/tables/tabularKeys.ts";
import { tabularLineToggles } from "../../model/tables/tabularLineToggles.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type { LatexSource } from "./LatexSource.ts";
import { createPageTable } from "./pageTable.ts";
import {
  type Align,
  type Column,
  columnAligns,
  type Preamble,
  parsePreamble,
} from "./tabularPreamble.ts";

type Lines = readonly LineModel[];
/**
 * Text is read up to the pattern but not through it, so callers take the closing sign themselves.
 */
type ReadLines = (end: RegExp, place: PlaceKind, isFormula: boolean) => Lines;

/**
 * A cell as it was read. Columns covered by a span have no entry in their row, so a cell is found
 * by its column and never by its position in the row.
 */
interface Cell {
  readonly lines: Lines;
  readonly column: number;
  readonly colSpan: number;
  readonly rowSpan: number;
  /** Its own, of a cell that isn't set like its column. */
  readonly preamble?: Preamble | undefined;
  /** Of its lines alone. */
  readonly align?: Align | undefined;
  readonly ground?: ColorValue | undefined;
}

/**
 * What lies between two rows, or at an edge of the table. Full rules are counted, while partial
 * ones are only known by the columns they cover, starting at 0.
 */
interface RowRule {
  readonly count: number;
  readonly booktabRule: boolean;
  /** Columns under a partial rule. */
  readonly sections: ReadonlySet<number>;
}

export const tabularEnvironments = new Set(["tabular", "tabularx", "tabulary", "longtable"]);

/**
 * All these patterns are sticky and match only at the place where they are tried. An option ends
 * at its first closing bracket.
 */
const option = /\s*\[[^\]]{0,500}\]/y;
const groupEnd = /\s*\}/y;
/**
 * Only the booktabs names fill the group, which is how readRules tells them from \hline.
 */
const fullRule = /\s*\\(?:hline|(toprule|midrule|bottomrule)(?:\s*\[[^\]]{0,500}\])?)(?![a-zA-Z])/y;
const partRule =
  /\s*\\(?:cline|(cmidrule)(?:\s*\[[^\]]{0,500}\])?(?:\s*\([^)]*\))?)\s*\{\s*(\d+)\s*-\s*(\d+)\s*\}/y;
/**
 * Spacing and row colours are passed over and leave nothing in the table.
 */
const ignored =
  /\s*\\(?:noalign\s*\{[^{}]*\}|addlinespace(?:\s*\[[^\]]{0,500}\])?(?![a-zA-Z])|rowcolor\s*(?:\[[^\]]{0,500}\]\s*)?\{[^{}]*\}(?:\s*\[[^\]]{0,500}\]){0,2})/y;
const cellColor = /\s*\\cellcolor(?![a-zA-Z])/y;
/** How far it reaches beyond the cell, and what keeps words from being that. */
const colorEnd = /(?:\s*\[[^\]]{0,500}\]){0,2}(?:\s*\{\})?/y;
/** What stands before is set again at the edges of each further page. */
const pageEdge = /\s*\\end(firsthead|head|foot|lastfoot)(?![a-zA-Z])/y;
/**
 * Ends behind the opening brace, so whoever takes it must also expect the closing one. The
 * patterns for \multirow and \makecell do the same.
 */
const captionStart = /\s*\\caption\*?\s*(?:\[[^\]]{0,500}\]\s*)?\{/y;
const rowEnd = /\s*(?:\\\\\*?(?:\s*\[[^\]]{0,500}\])?|\\(?:tabularnewline|cr)(?![a-z]))/y;
/**
 * The lookahead keeps \endhead and its kin from ending the table.
 */
const environmentEnd = /\s*\\end(?![a-zA-Z])/y;
/** Blanks at the edges of a cell don't count. */
const cellEnd = /\s*(?:&|\\\\|\\(?:tabularnewline|cr|end|hline)(?![a-z]))/y;
/**
 * Stops before the second argument, which is a preamble and is read as such.
 */
const multiColumn = /\s*\\multicolumn\s*\{\s*(\d+)\s*\}/y;
const multiRow =
  /\s*\\multirow\s*(?:\[[^\]]{0,500}\]\s*)?\{\s*(\d+)\s*\}\s*(?:\[[^\]]{0,500}\]\s*)?(?:\{[^{}]*\}|\*)\s*(?:\[[^\]]{0,500}\]\s*)?\{/y;
const makeCell = /\s*\\makecell\s*(?:\[([^\]]{0,500})\]\s*)?\{/y;

/** A small text could ask for any number of cells. */
const mostCells = 10_000;

/**
 * Reads a table of text behind "\begin" and its name.
 *
 * @param readLines reads text, or a formula without its signs, up to the pattern
 */
export function readTabular(
  source: LatexSource,
  name: string,
  isStarred: boolean,
  readLines: ReadLines,
): TabularBlock {
  const reader = new TabularReader(source, readLines);
  // These forms have a width before their columns, which has to be taken first or it would be read
  // as the preamble.
  const hasWidth = isStarred || name === "tabularx" || name === "tabulary";
  return reader.read(hasWidth);
}

/**
 * Holds the state of a single table. The preamble, rows and rules are replaced or extended while
 * reading, so an instance can't be used for a second table.
 */
class TabularReader {
  private readonly source: LatexSource;
  private readonly readCellLines: ReadLines;
  private preamble: Preamble = { columns: [], rules: [] };
  private rows: (readonly Cell[])[] = [];
  private rowRules: RowRule[] = [];
  private caption: { readonly lines: Lines; readonly isAbove: boolean } | undefined;
  /** The rows that are set once, and the rule behind them. */
  private setOnce: { readonly rows: number; readonly rule: RowRule } | undefined;
  /** The rule below each page, which also ends the table. */
  private readonly feet: { foot?: RowRule; lastfoot?: RowRule } = {};

  constructor(source: LatexSource, readLines: ReadLines) {
    this.source = source;
    this.readCellLines = readLines;
  }

  read(hasWidth: boolean): TabularBlock {
    const { source } = this;
    const width = hasWidth ? source.takeArgument() : "";
    source.take(option);
    this.preamble = this.readPreamble();
    for (;;) {
      // Rules come before the check for the end, so "a \\ \hline \end" gives one row and two
      // entries of rules, and the last \\ doesn't open an empty row.
      const rule = this.readRules();
      this.rowRules.push(rule);
      if (source.isAtEnd()) source.fail();
      if (source.sees(environmentEnd)) break;
      this.rows.push(this.readRow());
      // With four columns, 2500 rows still pass and the next one fails.
      if (this.rows.length * this.preamble.columns.length > mostCells) source.fail();
      if (!source.take(rowEnd) && !source.sees(environmentEnd)) source.fail();
    }
    // Must come before the table is built, which reads the last rule.
    this.addFoot();
    source.take(/\s+/y);
    // Only a width that names the line or the text is kept. One such as 10cm is taken from the
    // source and has no effect.
    const isFullWidth = /\\(?:text|line|column)width|\\hsize/.test(width);
    const table = {
      ...this.buildTable(),
      ...(isFullWidth && { tableWidth: "full-width" as const }),
    };
    const { caption } = this;
    return caption ? addCaption(table, caption.lines, caption.isAbove) : table;
  }

  private readPreamble(): Preamble {
    return parsePreamble(this.source.takeArgument(), this.source.columnTypes);
  }

  /** Only a table as wide as the page takes more than words in its cells. */
  private readLines(end: RegExp, isFormula = false): Lines {
    const isForPage = getShares(this.preamble) !== undefined;
    return this.readCellLines(end, isForPage ? "text" : "inline-only", isFormula);
  }

  // Rows

  private readRules(): RowRule {
    // Rules, captions, page edges and spacing may follow each other in any order. Each round takes
    // one of them, and the first thing that is none of them ends the loop.
    let rule: RowRule = { count: 0, booktabRule: false, sections: new Set() };
    for (;;) {
      const full = this.source.take(fullRule);
      const part = full ? null : this.source.take(partRule);
      if (full) rule = { ...rule, count: rule.count + 1 };
      else if (part) rule = { ...rule, sections: this.addSections(rule, part) };
      else if (this.source.take(captionStart)) this.readCaption();
      else {
        const edge = this.source.take(pageEdge)?.[1];
        if (edge) rule = this.dropRepeated(rule, edge);
        else if (!this.source.take(ignored)) return rule;
      }
      // One booktabs rule is enough to mark the whole line, even beside an \hline.
      if (full?.[1] || part?.[1]) rule = { ...rule, booktabRule: true };
    }
  }

  /**
   * LaTeX counts columns from 1 and includes both ends: 2-3 gives first 1 and count 2, so the
   * indexes 1 and 2. Columns beyond the last are cut off, and a range that runs backwards adds
   * none.
   */
  private addSections({ sections }: RowRule, [, , from, to]: RegExpExecArray): Set<number> {
    const first = Number(from) - 1;
    const count = Math.min(Number(to), this.preamble.columns.length) - first;
    return new Set([
      ...sections,
      ...Array.from({ length: Math.max(0, count) }, (_, i) => first + i),
    ]);
  }

  private readCaption(): void {
    // A caption read before the first row stands above the table, any later one below it.
    this.caption = { lines: this.readLines(groupEnd), isAbove: this.rows.length === 0 };
    this.source.expect(groupEnd);
    // It names the table, and gives no text
    this.readLines(/(?!\s*\\label(?![a-zA-Z]))/y);
    // The row end behind a caption belongs to it, and would otherwise open an empty row.
    this.source.take(rowEnd);
  }

  /** Only the first head counts. */
  private dropRepeated(rule: RowRule, edge: string): RowRule {
    // Whichever head ends first is remembered with the rule behind it, and a later one changes
    // nothing.
    if (!this.setOnce && !edge.endsWith("foot")) this.setOnce = { rows: this.rows.length, rule };
    // Without any head, no rows are kept and the full rules start again from zero.
    const kept = this.setOnce ?? { rows: 0, rule: { ...rule, count: 0 } };
    if (edge === "foot" || edge === "lastfoot") {
      // Reading went on from the kept rule, so its count is within that of the foot and is taken
      // off: 2 rules above the foot less 1 behind the head leave 1. A foot without rows has no
      // entry yet, and its rules are still in the current one.
      const foot = this.rowRules[kept.rows] ?? rule;
      this.feet[edge] = { ...foot, count: foot.count - kept.rule.count };
    }
    // Drops the rows of the repeated part together with their rules, so that both lists keep
    // matching indexes.
    this.rows = this.rows.slice(0, kept.rows);
    this.rowRules = this.rowRules.slice(0, kept.rows);
    return kept.rule;
  }

  private addFoot(): void {
    // The foot of the last page goes before that of the others. It is used only if the text sets
    // no full rule at its end.
    const foot = this.feet.lastfoot ?? this.feet.foot;
    if (foot && this.rowRules.at(-1)?.count === 0) this.rowRules.splice(-1, 1, foot);
  }

  /**
   * Reads at least one cell, which may be empty. The column moves on by the span: behind a cell
   * over two columns at 1 comes column 3.
   */
  private readRow(): Cell[] {
    const cells: Cell[] = [];
    let column = 0;
    do {
      // More cells than columns are a mistake that loses nothing.
      while (column >= this.preamble.columns.length) this.addColumn();
      const cell = this.readCell(column);
      cells.push(cell);
      column += cell.colSpan;
    } while (this.source.take(/\s*&/y));
    return cells;
  }

  private addColumn(): void {
    const { columns, rules } = this.preamble;
    if (columns.length === mostCells) this.source.fail();
    // The rules must stay one longer than the columns, as they include the right edge.
    this.preamble = { columns: [...columns, { align: "center" }], rules: [...rules, 0] };
  }

  private readCell(column: number): Cell {
    const { source } = this;
    const span = source.take(multiColumn);
    if (!span) {
      const content = this.readContent(cellEnd, this.preamble.columns[column]);
      return { column, colSpan: 1, ...content };
    }
    // A span is cut to the columns that are left: 5 from column 2 of 4 becomes 2. A span of 0
    // counts as 1.
    const room = this.preamble.columns.length - column;
    const preamble = this.readPreamble();
    source.expect(/\s*\{/y);
    const content = this.readContent(groupEnd, preamble.columns[0]);
    source.expect(groupEnd);
    const colSpan = Math.max(1, Math.min(Number(span[1]), room));
    return { column, colSpan, preamble, ...content };
  }

  private readContent(
    end: RegExp,
    kind?: Column,
  ): Pick<Cell, "align" | "ground" | "lines" | "rowSpan"> {
    // The colour may stand before \multirow or inside its braces, where the inner one wins.
    const outer = this.readGround();
    const span = this.source.take(multiRow);
    const ground = this.readGround() ?? outer;
    // Words in a \multirow are read as text even in a column of formulas.
    const content = this.readCellContent(span ? groupEnd : end, !span && kind?.isFormula);
    if (span) this.source.expect(groupEnd);
    return { ...content, ground, rowSpan: Math.max(1, Number(span?.[1] ?? 1)) };
  }

  private readGround(): ColorValue | undefined {
    const { source } = this;
    let ground: ColorValue | undefined;
    for (;;) {
      // Of several colours the last one counts.
      if (source.take(cellColor)) {
        ground = source.readColor().color;
        source.take(colorEnd);
      } else if (!source.take(ignored)) return ground;
    }
  }

  private readCellContent(end: RegExp, isFormula?: boolean): Pick<Cell, "align" | "lines"> {
    this.source.take(/\s+/y);
    const box = this.source.take(makeCell);
    if (!box) return { lines: this.readLines(end, isFormula) };
    const lines = this.readLines(groupEnd);
    this.source.expect(groupEnd);
    // The option may hold a vertical position as well: "tr" gives r, while "t" alone gives no
    // letter and leaves the alignment to the column.
    const letter = /[lcr]/.exec(box[1] ?? "")?.[0] ?? "";
    return { align: columnAligns[letter] ?? (letter ? "left" : undefined), lines };
  }

  // The table

  private buildTable(): TabularBlock {
    const { columns } = this.preamble;
    // Fills each row up to all columns. Places under a span and those missing at the end of a
    // short row get no lines.
    const rows = this.rows.map((cells) => ({
      cells: columns.map((_, column) => cells.find((cell) => cell.column === column)?.lines ?? []),
    }));
    const definition = symbolRegistry.getCustomSymbolComponent("\\latex-table");
    const empty = definition?.toModel?.("\\latex-table", rows) as TabularBlock | undefined;
    if (!empty) return this.source.fail();
    const spanned = tableCells.mapCells(empty, (editor, { column, row }) => {
      const cell = this.rows[row]?.find((known) => known.column === column);
      // The alignment comes from \makecell, then from the preamble of a \multicolumn, then from
      // the column. Centred cells get no style.
      const { align = "center" } = cell?.align
        ? cell
        : (cell?.preamble?.columns[0] ?? columns[column] ?? {});
      // A cell can't reach below the table: 3 rows from row 2 of 4 become 2.
      return tableCells.changeCell(editor, {
        rowSpan: Math.min(cell?.rowSpan ?? 1, empty.row - row),
        colSpan: cell?.colSpan,
        style: align === "center" ? undefined : { align },
      });
    });
    // The rules below are built from this result, not from the table before it, since they ask it
    // which sections lie inside merged cells.
    const table = latexTableBehavior.normalizeTabular(spanned);
    const widths = columns.map(({ width }) => width);
    const ruled = {
      ...table,
      hLines: this.buildHorizontalRules(table),
      vLines: this.buildVerticalRules(table),
      ...(widths.some(Boolean) && { columnWidths: widths }),
    };
    const shares = getShares(this.preamble);
    const getGround = ({ column, row }: CellIndex) =>
      this.rows[row]?.find((cell) => cell.column === column)?.ground;
    return shares ? createPageTable(ruled, shares, getGround) : ruled;
  }

  private buildHorizontalRules(table: TabularBlock): TableRuleLine[] {
    const { hLineHiddenPositions } = mergedCellLineInfo.extractInformation(table);
    return Array.from({ length: table.row + 1 }, (_, line) => {
      const { booktabRule = false, count = 0, sections } = this.rowRules[line] ?? {};
      const inside = getSections(hLineHiddenPositions, line);
      // A full rule outweighs a partial one in the same place. Undefined marks a section within a
      // merged cell, which is different from 0, a place left without a rule.
      const drawn = this.preamble.columns.map((_column, column) =>
        inside.has(column) ? undefined : count || (sections?.has(column) ? 1 : 0),
      );
      const rule = toRule(drawn, line === 0 || line === table.row);
      // The mark is left out at the top edge when the rule there covers only some columns.
      return booktabRule && !(rule.borders && line === 0) ? { ...rule, booktabRule } : rule;
    });
  }

  /** A cell of its own kind ends with its own rules, and may begin with some. */
  private buildVerticalRules(table: TabularBlock): TableRuleLine[] {
    const { vLineHiddenPositions } = mergedCellLineInfo.extractInformation(table);
    return this.preamble.rules.map((count, line) => {
      const inside = getSections(vLineHiddenPositions, line);
      const drawn = this.rows.map((cells, row) => {
        if (inside.has(row)) return undefined;
        // The cell that ends at this line, which with a span isn't the one in the column before.
        const before = cells.find(({ colSpan, column }) => column + colSpan === line);
        const behind = cells.find(({ column }) => column === line)?.preamble?.rules[0] ?? 0;
        const own = before?.preamble?.rules.at(-1);
        // The last rules of a \multicolumn replace those of the table, so {c} removes a rule and
        // {c|} sets one. Rules that open the next cell are added.
        if (own !== undefined) return own + behind;
        // At the left edge no cell ends, so a \multicolumn that stands first decides alone.
        // Elsewhere the larger count is taken, not the sum.
        return line === 0 && cells[0]?.preamble ? behind : Math.max(count, behind);
      });
      return toRule(drawn, false);
    });
  }
}

/** @param isAbove it stands before the table */
export function addCaption<T extends CompositeBlock>(table: T, lines: Lines, isAbove: boolean): T {
  const centered = lines.map((line) => blockStyles.setLineStyle(line, "align", "center"));
  const elements = { ...table.elements, caption: modelFactory.createEditorWith(centered) };
  // The position is set only for a caption above, and one below leaves the block's own value.
  return { ...table, elements, ...(isAbove && { capPos: "above" }) };
}

function getSections(
  positions: readonly { readonly lineIndex: number; readonly sectionIndex: number }[],
  line: number,
): ReadonlySet<number> {
  return new Set(
    positions.flatMap(({ lineIndex, sectionIndex }) => (lineIndex === line ? sectionIndex : [])),
  );
}

/** @param drawn how many rules each section has; nothing inside a merged cell */
function toRule(drawn: readonly (number | undefined)[], isOuter: boolean): TableRuleLine {
  // Merged sections don't vote: undefined, 3, 3, 3 is a line of 3 rules throughout. With no
  // sections it is 0.
  const counts = new Set(drawn.filter((count) => count !== undefined));
  if (counts.size <= 1) return { nOfLines: [...counts][0] ?? 0 };
  // Differing counts can't be kept, only whether there is a rule: 0, 2, 1 becomes false, true,
  // true.
  const sections = drawn.map((count) => count !== undefined && count > 0);
  // If every open section has a rule, merged ones are marked too, so that the line counts as
  // unbroken.
  const isEverywhere = drawn.every((count) => count !== 0);
  return tabularLineToggles.normalizeLineInfo(
    isEverywhere ? drawn.map(() => true) : sections,
    undefined,
    drawn.length,
    isOuter,
  );
}

/** When all columns are shares of the line. */
function getShares({ columns }: Preamble): readonly number[] | undefined {
  // One column without a share is enough to make it an ordinary table.
  const shares = columns.flatMap(({ share }) => share ?? []);
  return shares.length > 0 && shares.length === columns.length ? shares : undefined;
}
