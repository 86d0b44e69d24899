/*
 * Reads a LaTeX table from the current position of a source and turns it into a block of the
 * editor. `TabularReader` first parses the column preamble, then takes turns reading the rules
 * above a row and the row itself until it sees "\end". Cells and rules are only collected on the
 * way, since a long row can still add columns. The block is built afterwards: contents first, then
 * spans and alignment, and the rules last, because they depend on which lines the merged cells
 * hide.
 */
import { latexTableBehavior } from "../model/latexTableBehavior.ts";
import { mergedCellLineInfo } from "../model/mergedCellLineInfo.ts";
import { tableCells } from "../model/tableCells.ts";
import { tabularLineToggles } from "../model/tabularLineToggles.ts";
import type { LineModel, TableRuleLine, TabularBlock } from "../model/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { LatexSource } from "./LatexSource.ts";

type Lines = readonly LineModel[];
type Align = "left" | "center" | "right";

interface Column {
  readonly align: Align;
  /** In centimetres. */
  readonly width?: number | undefined;
}

/** What stands between the braces behind "tabular". */
interface Preamble {
  /**
   * `rules` has one entry more than `columns`; parsing and `addColumn` both keep it so.
   */
  readonly columns: readonly Column[];
  /** How many rules stand before each column, and behind the last one. */
  readonly rules: readonly number[];
}

interface Cell {
  readonly lines: Lines;
  /**
   * Counted from 0. Columns that a wide cell covers have no cell of their own in the row, so cells
   * are looked up by this number and not by their index.
   */
  readonly column: number;
  readonly colSpan: number;
  /**
   * As the text asks for it; `buildTable` cuts it to the rows that are left.
   */
  readonly rowSpan: number;
  /** Its own, of a cell that isn't set like its column. */
  readonly preamble?: Preamble | undefined;
}

/**
 * Stands for one horizontal line of the grid, with all rules written there added up. Sections are
 * columns counted from 0.
 */
interface RowRule {
  count: number;
  booktabRule: boolean;
  /** Columns under a partial rule. */
  readonly sections: Set<number>;
}

export const tabularEnvironments = new Set(["tabular", "tabularx", "tabulary", "longtable"]);

/**
 * These patterns are sticky: they match just where reading stands and never search ahead, so each
 * has to allow for the blanks before it.
 */
const option = /\s*\[[^\]]*\]/y;
/**
 * Allows two more levels of braces inside the outer pair, as in "{>{\color{red}}c}".
 */
const group = /\s*\{((?:[^{}]|\{(?:[^{}]|\{[^{}]*\})*\})*)\}/y;
const groupEnd = /\s*\}/y;
/**
 * Group 1 is set for the booktabs commands alone, which is how `readRules` knows them from
 * "\hline".
 */
const fullRule = /\s*\\(?:hline|(toprule|midrule|bottomrule)(?:\s*\[[^\]]*\])?)(?![a-z])/iy;
const partRule =
  /\s*\\(?:cline|(cmidrule)(?:\s*\[[^\]]*\])?(?:\s*\([^)]*\))?)\s*\{\s*(\d+)\s*-\s*(\d+)\s*\}/y;
const ignored =
  /\s*\\(?:endhead|endfirsthead|endfoot|endlastfoot|addlinespace(?:\s*\[[^\]]*\])?)(?![a-z])/y;
const rowEnd = /\s*(?:\\\\\*?(?:\s*\[[^\]]*\])?|\\(?:tabularnewline|cr)(?![a-z]))/y;
const environmentEnd = /\s*\\end(?![a-z])/y;
/** Blanks at the edges of a cell don't count. */
const cellEnd = /\s*(?:&|\\\\|\\(?:tabularnewline|cr|end|hline)(?![a-z]))/y;
const multiColumn = /\s*\\multicolumn\s*\{\s*(\d+)\s*\}/y;
/**
 * Ends behind the opening brace of the content, as `makeCell` does, so the content can be read as
 * lines and the closing brace must be taken afterwards.
 */
const multiRow =
  /\s*\\multirow\s*(?:\[[^\]]*\]\s*)?\{\s*(\d+)\s*\}\s*(?:\[[^\]]*\]\s*)?\{[^{}]*\}\s*(?:\[[^\]]*\]\s*)?\{/y;
const makeCell = /\s*\\makecell\s*(?:\[[^\]]*\]\s*)?\{/y;

/** A small text could ask for any number of cells. */
const mostCells = 10_000;

/**
 * Reads a table of text behind "\begin" and its name.
 *
 * @param readLines reads text up to the pattern
 */
export function readTabular(
  source: LatexSource,
  name: string,
  isStarred: boolean,
  readLines: (end: RegExp) => Lines,
): TabularBlock {
  const reader = new TabularReader(source, readLines);
  // These forms have a width in braces before the columns. Without this distinction the width
  // would be parsed as the preamble.
  const hasWidth = isStarred || name === "tabularx" || name === "tabulary";
  return reader.read(hasWidth);
}

class TabularReader {
  private readonly source: LatexSource;
  private readonly readLines: (end: RegExp) => Lines;
  private preamble: Preamble = { columns: [], rules: [] };
  private readonly rows: (readonly Cell[])[] = [];
  /**
   * Entry n belongs above row n, and one more entry stands below the last row.
   */
  private readonly rowRules: RowRule[] = [];

  constructor(source: LatexSource, readLines: (end: RegExp) => Lines) {
    this.source = source;
    this.readLines = readLines;
  }

  read(hasWidth: boolean): TabularBlock {
    const { source } = this;
    const width = hasWidth ? source.expect(group)[1] : "";
    source.take(option);
    this.preamble = parsePreamble(source.expect(group)[1] as string);
    for (;;) {
      // Rules are read before the test for the end, so a closing "\\ \hline" gives the bottom line
      // and no empty row.
      this.rowRules.push(this.readRules());
      if (source.isAtEnd()) source.fail();
      if (source.sees(environmentEnd)) break;
      this.rows.push(this.readRow());
      // Checked after each row, as both the rows and the columns can still grow.
      if (this.rows.length * this.preamble.columns.length > mostCells) source.fail();
      // The last row may go without "\\".
      if (!source.take(rowEnd) && !source.sees(environmentEnd)) source.fail();
    }
    // Only the blanks are taken; "\end" itself is left in the source.
    source.take(/\s+/y);
    const isFullWidth = /\\(?:text|line|column)width|\\hsize/.test(width ?? "");
    return { ...this.buildTable(), ...(isFullWidth && { tableWidth: "full-width" }) };
  }

  // Rows

  private readRules(): RowRule {
    const rule: RowRule = { count: 0, booktabRule: false, sections: new Set() };
    for (;;) {
      const full = this.source.take(fullRule);
      const part = full ? null : this.source.take(partRule);
      if (full) rule.count += 1;
      else if (part) {
        // The cut to the known columns also keeps a huge number from running the loop for long.
        // "\cline{2-3}" adds the sections 1 and 2.
        const last = Math.min(Number(part[3]), this.preamble.columns.length);
        for (let column = Number(part[2]); column <= last; column += 1) {
          rule.sections.add(column - 1);
        }
      } else if (!this.source.take(ignored)) return rule;
      if (full?.[1] || part?.[1]) rule.booktabRule = true;
    }
  }

  private readRow(): Cell[] {
    const cells: Cell[] = [];
    let column = 0;
    // This runs at least once, so a row without text still has one empty cell.
    do {
      // More cells than columns are a mistake that loses nothing.
      while (column >= this.preamble.columns.length) this.addColumn();
      const cell = this.readCell(column);
      cells.push(cell);
      // A cell that spans two columns at 0 puts the next one at 2.
      column += cell.colSpan;
    } while (this.source.take(/\s*&/y));
    return cells;
  }

  /**
   * Rows read earlier get an empty cell there when the table is built. The preamble is replaced,
   * not changed in place.
   */
  private addColumn(): void {
    const { columns, rules } = this.preamble;
    this.preamble = { columns: [...columns, { align: "center" }], rules: [...rules, 0] };
  }

  private readCell(column: number): Cell {
    const { source } = this;
    const span = source.take(multiColumn);
    if (!span) return { column, colSpan: 1, ...this.readContent(cellEnd) };
    // At least 1, because `readRow` has already added the column.
    const room = this.preamble.columns.length - column;
    const preamble = parsePreamble(source.expect(group)[1] as string);
    source.expect(/\s*\{/y);
    const content = this.readContent(groupEnd);
    source.expect(groupEnd);
    // In a table of four columns, a span of 9 at column 2 becomes 2, and a span of 0 becomes 1.
    const colSpan = Math.max(1, Math.min(Number(span[1]), room));
    return { column, colSpan, preamble, ...content };
  }

  private readContent(end: RegExp): Pick<Cell, "lines" | "rowSpan"> {
    const span = this.source.take(multiRow);
    // Inside "\multirow" the content ends at its brace and not at the end of the cell. That brace
    // is taken here, and one of an enclosing "\multicolumn" by `readCell`.
    const lines = this.readCellLines(span ? groupEnd : end);
    if (span) this.source.expect(groupEnd);
    return { lines, rowSpan: Math.max(1, Number(span?.[1] ?? 1)) };
  }

  private readCellLines(end: RegExp): Lines {
    // The blanks have to go first, as they don't belong to the content. Reading "\makecell" up to
    // its brace lets a "\\" inside break the line without ending the cell.
    this.source.take(/\s+/y);
    if (!this.source.take(makeCell)) return this.readLines(end);
    const lines = this.readLines(groupEnd);
    this.source.expect(groupEnd);
    return lines;
  }

  // The table

  private buildTable(): TabularBlock {
    const { columns } = this.preamble;
    // Each row is filled up to the final number of columns; short rows and covered columns get no
    // lines.
    const rows = this.rows.map((cells) => ({
      cells: columns.map((_, column) => cells.find((cell) => cell.column === column)?.lines ?? []),
    }));
    const definition = symbolRegistry.getCustomSymbolComponent("\\latex-table");
    const empty = definition?.toModel?.("\\latex-table", rows) as TabularBlock | undefined;
    if (!empty) return this.source.fail();
    const spanned = tableCells.mapCells(empty, (editor, { column, row }) => {
      const cell = this.rows[row]?.find((known) => known.column === column);
      // The cell's own preamble goes before that of its column. Center is stored as no style at
      // all.
      const align = (cell?.preamble?.columns[0] ?? columns[column])?.align ?? "center";
      return tableCells.changeCell(editor, {
        rowSpan: Math.min(cell?.rowSpan ?? 1, empty.row - row),
        colSpan: cell?.colSpan,
        style: align === "center" ? undefined : { align },
      });
    });
    // Both rule builders need the merged cells settled, since they ask this table which lines are
    // hidden.
    const table = latexTableBehavior.normalizeTabular(spanned);
    const widths = columns.map(({ width }) => width);
    return {
      ...table,
      hLines: this.buildHorizontalRules(table),
      vLines: this.buildVerticalRules(table),
      ...(widths.some(Boolean) && { columnWidths: widths }),
    };
  }

  private buildHorizontalRules(table: TabularBlock): TableRuleLine[] {
    const { hLineHiddenPositions } = mergedCellLineInfo.extractInformation(table);
    return Array.from({ length: table.row + 1 }, (_, line) => {
      const { booktabRule = false, count = 0, sections } = this.rowRules[line] ?? {};
      const inside = getSections(hLineHiddenPositions, line);
      // A full rule outranks a partial one, and a section inside a merged cell stays undefined,
      // which is not the same as 0.
      const drawn = this.preamble.columns.map((_column, column) =>
        inside.has(column) ? undefined : count || (sections?.has(column) ? 1 : 0),
      );
      const rule = toRule(drawn, line === 0 || line === table.row);
      // A top line that has borders of its own doesn't get the booktabs mark.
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
        // This is the cell that ends at the line. If it has its own preamble, its last rules
        // replace those of the column: in "|c|c|" a "\multicolumn{2}{c}" leaves the right edge
        // open.
        const before = cells.find(({ colSpan, column }) => column + colSpan === line);
        const behind = cells.find(({ column }) => column === line)?.preamble?.rules[0] ?? 0;
        const own = before?.preamble?.rules.at(-1);
        if (own !== undefined) return own + behind;
        // At the left edge a first cell with its own preamble decides alone. Elsewhere the larger
        // count holds, so a rule given by both the column and the next cell isn't doubled.
        return line === 0 && cells[0]?.preamble ? behind : Math.max(count, behind);
      });
      return toRule(drawn, false);
    });
  }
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
  // Hidden sections don't vote: 1, undefined, 1 is still one plain rule. When all are hidden, the
  // count is 0.
  const counts = new Set(drawn.filter((count) => count !== undefined));
  if (counts.size <= 1) return { nOfLines: [...counts][0] ?? 0 };
  const sections = drawn.map((count) => count !== undefined && count > 0);
  // Mixed counts keep only whether a section has a rule. With 2 and 1 each section is drawn,
  // hidden ones included; with 1, 0 and undefined only the first is.
  const isEverywhere = drawn.every((count) => count !== 0);
  return tabularLineToggles.normalizeLineInfo(
    isEverywhere ? drawn.map(() => true) : sections,
    undefined,
    drawn.length,
    isOuter,
  );
}

const columnAligns: Readonly<Record<string, Align>> = {
  c: "center",
  C: "center",
  K: "center",
  r: "right",
  R: "right",
  T: "right",
};
const centimetres: Readonly<Record<string, number>> = {
  cm: 1,
  mm: 0.1,
  in: 2.54,
  pt: 2.54 / 72.27,
};

function parsePreamble(text: string): Preamble {
  // Inserts such as "@{...}" and ">{...}" go first, or their letters would be counted as columns.
  // Then "*{3}{c|}" is written out as "c|c|c|".
  const plain = text
    .replace(/[>@!<]\s*\{(?:[^{}]|\{[^{}]*\})*\}/g, "")
    .replace(/\*\s*\{\s*(\d{1,2})\s*\}\s*\{((?:[^{}]|\{[^{}]*\})*)\}/g, (_, count, columns) =>
      columns.repeat(Number(count)),
    );
  const columns: Column[] = [];
  const rules = [0];
  for (const [part, letter = "", size = ""] of plain.matchAll(/\||([a-z])\s*(?:\{([^{}]*)\})?/gi)) {
    if (part === "|") {
      // Bars count for the line behind the columns read so far: "||c|" gives the rules 2 and 1.
      rules[columns.length] = (rules[columns.length] ?? 0) + 1;
      continue;
    }
    // "p{25mm}" gives 2.5. A size in other terms, such as "0.3\textwidth", doesn't match, and the
    // column then has no width.
    const [, value, unit = ""] = /^\s*([\d.]+)\s*(cm|mm|in|pt)\s*$/.exec(size) ?? [];
    const width = Number(value) * (centimetres[unit] ?? 0);
    columns.push({
      align: columnAligns[letter] ?? "left",
      width: width > 0 ? Math.round(width * 100) / 100 : undefined,
    });
    rules.push(0);
  }
  return { columns, rules };
}
