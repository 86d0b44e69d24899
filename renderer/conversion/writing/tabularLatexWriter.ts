/*
 * Turns the finished structure of a table into LaTeX text. `toLatex` writes the column
 * definitions, the opening with its column letters, the rows and the end; each row passes its
 * cells through `fromCell` and its rules through `fromRule`. Text inside cells comes from the
 * given converter, reached through the `fromData` closure, which carries the options along. Which
 * cells merge and where rules run is already settled in the structure, so the functions here only
 * translate entries and keep no state between calls.
 */
import { debugHook } from "../../model/environment/debugHook.ts";
import type { EditorModel } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import type { TableCellStyle } from "../../model/tables/tableBlock.ts";
import type { ConvertOptions, LatexWriter } from "../../symbols/types.ts";
import type {
  CellColumnOptions,
  CellData,
  CellEntry,
  ColumnAlign,
  ColumnDefinition,
  ColumnOption,
  MultiRowEntry,
  RuleEntry,
  TabularLatexStructure,
} from "./tabularLatexStructure.ts";

type ByAlign = Readonly<Record<ColumnAlign, string>>;

const alignLetters: ByAlign = { left: "l", center: "c", right: "r" };
// The letters that `definitions` below declare for the alignments that LaTeX lacks
const fixedLetters: ByAlign = { left: "p", center: "C", right: "R" };
const growLetters: ByAlign = { left: "X", center: "K", right: "T" };

/**
 * The fixed types take their width as an argument, so a column is written as `C{2.5cm}`, while the
 * growing ones stand alone, as `K`. These letters must stay the same as in `fixedLetters` and
 * `growLetters`. Left has no entry, since `p` and `X` exist already.
 */
const definitions = {
  "fixed-column-definition": {
    center: "\\newcolumntype{C}[1]{>{\\centering\\arraybackslash}p{#1}}",
    right: "\\newcolumntype{R}[1]{>{\\raggedleft\\arraybackslash}p{#1}}",
  },
  "grow-column-definition": {
    center: "\\newcolumntype{K}{>{\\centering\\arraybackslash}X}",
    right: "\\newcolumntype{T}{>{\\raggedleft\\arraybackslash}X}",
  },
} satisfies Record<ColumnDefinition["type"], Record<ColumnDefinition["align"], string>>;

const booktabRules = { top: "\\toprule", middle: "\\midrule", bottom: "\\bottomrule" } as const;

// Rows are as high as letters in LaTeX, and the rules between them would touch a fraction.
const tallFormula = /\\(frac|binom)(?![a-zA-Z])/;
/**
 * Has no width and so can't be seen. It reaches from 0.7em below the baseline to 1.1em above it,
 * which forces the row to that height.
 */
const strut = "\\rule[-0.7em]{0pt}{1.8em}";

/** Writes a table's structure as a `tabular` environment. */
export const tabularLatexWriter = {
  toLatex(
    structure: TabularLatexStructure,
    converter: LatexWriter,
    options: ConvertOptions,
  ): string {
    const { environmentName, columnsOptions, rows } = structure;
    const columnTypes = structure.definitions.map(({ type, align }) => definitions[type][align]);
    const width = environmentName === "tabularx" ? "{\\textwidth}" : "";
    const columns = columnsOptions.map(fromColumnOption).join("");
    // One rule anywhere is enough for tall formulas in all rows to get the strut.
    const isRuled = rows.some(({ leadings, trailings }) => leadings.length + trailings.length > 0);
    const fromData = (data: CellData) => {
      const text = handleCellData(data, converter, options);
      return isRuled && tallFormula.test(text) ? text + strut : text;
    };
    const body = rows.map(({ cells, leadings, trailings }, index) => {
      // Hidden cells must go before the join, as each "&" moves on by a column and the
      // `\multicolumn` before them has already passed theirs. Empty cells stay and keep their "&".
      const written = cells
        .filter(({ type }) => type !== "hidden")
        .map((cell) => fromCell(cell, fromData));
      const before = leadings.map(fromRule).join(" ");
      const after = trailings.map(fromRule).join(" ");
      // The first row without a rule follows the column argument of `\begin`, where nothing more
      // is looked for, so its "[1]" can stay bare. In a later row "[2]" becomes "{}[2]".
      const text = protectRowStart(written.join(" & "), index > 0 || before !== "");
      // Each row brings its own line break, which is why the rows are joined with nothing between
      // them below.
      return `${before && `${before} \n `}${text} \\\\\n${after && ` ${after}`}`;
    });
    return [
      columnTypes.join("\n"),
      `\\begin{${environmentName}}${width}{${columns}}`,
      body.join(""),
      `\\end{${environmentName}}`,
    ].join("\n");
  },
};

/** After a row's end, a booktabs rule or a colour LaTeX would read "[" and "*" as an argument of it. */
function protectRowStart(text: string, isBehindCommand: boolean): string {
  // The empty group prints nothing but ends the search for an argument. Leading blanks are allowed
  // for because TeX skips them in that search.
  return isBehindCommand && /^\s*[[*]/.test(text) ? `{}${text}` : text;
}

function fromColumnOption(option: ColumnOption): string {
  switch (option.type) {
    case "line":
      return "|".repeat(option.numberOfLines);
    case "align":
      return alignLetters[option.align];
    case "fixed":
      return `${fixedLetters[option.align]}{${option.width}}`;
    case "grow":
      return growLetters[option.align];
    case "paragraph":
      // `\raggedright` gives `\\` another meaning, and `\arraybackslash` restores it, so that it
      // still ends the row.
      return `>{\\raggedright\\arraybackslash}p{${option.width}}`;
    default:
      debugHook(option);
      return "";
  }
}

function fromRule(rule: RuleEntry): string {
  switch (rule.type) {
    case "full-line":
      return "\\hline".repeat(rule.numberOfLines);
    case "column-line":
      // Columns count from 0 in the structure and from 1 in LaTeX, both ends included: from 1 to 2
      // becomes `\cline{2-3}`.
      return `\\cline{${rule.from + 1}-${rule.to + 1}}`;
    case "booktab-full-line":
      return booktabRules[rule.ruleType].repeat(rule.numberOfLines);
    case "booktab-column-line":
      return `\\cmidrule{${rule.from + 1}-${rule.to + 1}}`;
    default:
      debugHook(rule);
      return "";
  }
}

function fromCell(cell: CellEntry, fromData: (data: CellData) => string): string {
  const fromMultiRow = ({ data, isAsWide, rowSpan }: MultiRowEntry) =>
    `\\multirow{${rowSpan}}{${isAsWide ? "=" : "*"}}{${fromData(data)}}`;
  switch (cell.type) {
    case "normal":
      return fromData(cell.data);
    case "empty":
      return " ";
    case "hidden":
      return "";
    case "multirow":
      return fromMultiRow(cell);
    case "multicolumn":
      return fromMultiColumn(cell, cell.data ? fromData(cell.data) : "");
    case "multicolumnrow":
      // The `\multirow` has to be the inner one, as `\multicolumn` must come first in its cell. A
      // block of 2 by 2 gives `\multicolumn{2}{|c|}{\multirow{2}{*}{X}}`.
      return fromMultiColumn(cell, fromMultiRow(cell.cell));
    default:
      debugHook(cell);
      return "";
  }
}

/**
 * Also serves single cells, with a `colSpan` of 1, to give them another alignment or other side
 * rules than their column has.
 */
function fromMultiColumn(
  cell: { readonly colSpan: number; readonly columnsOptions: CellColumnOptions },
  content: string,
): string {
  const { left, align, right } = cell.columnsOptions;
  const columns = [left, align, right].map((option) => (option ? fromColumnOption(option) : ""));
  return `\\multicolumn{${cell.colSpan}}{${columns.join("")}}{${content}}`;
}

function handleCellData(data: CellData, converter: LatexWriter, options: ConvertOptions): string {
  if (data.type === "model") return writeParagraphs(data.model, converter, options);
  // The flag comes after the spread so that it wins over the caller's. Inside `\makecell` lines
  // are parted by `\\`.
  const lines = converter.toLatexFromEditor(data.model, {
    ...options,
    newLineUsingBackSlash: true,
  });
  return `\\makecell[${alignLetters[data.align]}]{${lines}}`;
}

const sides = { center: "\\centering", right: "\\raggedleft" } as const;

/** The environments of aligned lines would have room above and below them. */
function writeParagraphs(
  model: EditorModel,
  converter: LatexWriter,
  options: ConvertOptions,
): string {
  const aligns = new Set(model.lines.map((line) => blockStyles.getLineStyle(line, "align")));
  const [align] = aligns;
  // Lines that differ in alignment keep their own styles, and left needs no command.
  const isAligned = aligns.size === 1 && (align === "center" || align === "right");
  if (options.textType !== "latex-latex") return converter.toLatexFromEditor(model, options);
  const ground = writeGround(model);
  const lines = isAligned
    ? model.lines.map((line) => blockStyles.setLineStyle(line, "align", undefined))
    : model.lines;
  const text = converter.toLatexFromEditor({ ...model, lines }, options);
  // An empty cell gets no command for its side.
  const side = isAligned && text ? `${sides[align]}\\arraybackslash ` : "";
  // The check in `toLatex` sees only the colour command at the start of such a cell, so text
  // behind it has to be protected here.
  return ground + protectRowStart(side + text, ground !== "");
}

/** As it looks on white paper. */
function writeGround({ style }: EditorModel): string {
  const { backgroundColor } = (style ?? {}) as TableCellStyle;
  if (!backgroundColor) return "";
  const { colorToArr, whiteArr } = colorUtils;
  const [red, green, blue, alpha = 1] = colorToArr(backgroundColor, whiteArr);
  // Blends the colour with white by its alpha: a channel of 55 at 0.5 gives 255 - 0.5 * 200 = 155.
  // At 1 the channel stays, at 0 it becomes 255.
  const color = [red, green, blue].map((channel) => 255 - alpha * (255 - channel));
  return blockStyles.styleToLatex("color", color).replace("\\textcolor", "\\cellcolor");
}
