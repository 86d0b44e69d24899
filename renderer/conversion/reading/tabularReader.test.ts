/*
 * Reads LaTeX tables into model blocks and checks cells, rules, widths and captions. Several tests
 * also write the blocks out again and read the result once more, so reader and writer have to
 * agree with each other. The helpers turn parsed lines into plain text and cells into short
 * tuples, which the comparisons then use. The symbol registry must be filled before the first
 * parse, because reading a table asks it for the table's definition.
 */
import { beforeAll, expect, test } from "vitest";
import { docCompositeDefinitions } from "../../doc-composites/docCompositeDefinitions.ts";
import {
  createLatexTable,
  type LatexTableBlock,
} from "../../doc-composites/latex-table/latexTableBlock.ts";
import { latexTableTemplates } from "../../doc-composites/latex-table/latexTableTemplates.ts";
import { mathCompositeDefinitions } from "../../math-composites/mathCompositeDefinitions.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, LineModel } from "../../model/records/types.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { fullLatexConverter } from "../writing/FullLatexConverter.ts";
import { LatexParser } from "./LatexParser.ts";

beforeAll(() => symbolRegistry.initAll([...mathCompositeDefinitions, ...docCompositeDefinitions]));

const parser = new LatexParser();
const read = (latex: string): readonly LineModel[] => parser.parse(latex, "Expression");
const textOf = (lines: readonly LineModel[] = []) =>
  lines.map(({ blocks }) => blocks.map(({ text }) => text).join("")).join("/");
/**
 * Finds the first table wherever it stands, and gives undefined despite the cast when there is
 * none.
 */
const tableIn = (lines: readonly LineModel[]) =>
  lines
    .flatMap(({ blocks }) => blocks)
    .find(({ text }) => text === "\\latex-table") as LatexTableBlock;
/**
 * A caption is among the elements too, so it yields a tuple of its own under the key "caption".
 */
const cellsOf = ({ elements }: LatexTableBlock) =>
  Object.entries(elements).map(([key, cell]) => {
    const { colSpan, hidden, lines, rowSpan, style } = cell ?? { lines: [] };
    return [key, textOf(lines), rowSpan, colSpan, hidden, style?.align];
  });

/**
 * Four columns need five vertical lines, and borders have one entry for each section. The second
 * horizontal line crosses the merged cells "1_0" and "1_3", so that only its columns 1 and 2 can
 * carry a rule, and column 2 does.
 */
const merged = createLatexTable(4, 4, {
  hLines: [
    { nOfLines: 3 },
    { nOfLines: 1 },
    { borders: [false, false, true] },
    { nOfLines: 2 },
    { nOfLines: 1 },
  ],
  vLines: [
    { nOfLines: 2 },
    { borders: [false, true, false, true] },
    { nOfLines: 3 },
    { nOfLines: 0 },
    { nOfLines: 1 },
  ],
  columnWidths: [3, undefined, undefined, undefined],
  cells: {
    "1_0": { rowSpan: 2 },
    "2_0": { hidden: true },
    "0_1": { colSpan: 2 },
    "0_2": { hidden: true },
    "1_3": { rowSpan: 2 },
    "2_3": { hidden: true },
  },
});

test.each([
  ...latexTableTemplates.map(({ create, name }) => [name, create()] as const),
  ["merged", merged],
] as const)("a table comes back from LaTeX as it left: %s", (_, created) => {
  // Visible cells get two lines, so that line breaks within cells are tried as well: "1_3" holds
  // "a" and "3". Hidden cells stay untouched.
  const cells = Object.entries(created.elements).map(([key, cell]) => [
    key,
    cell?.hidden
      ? cell
      : {
          ...cell,
          lines: ["a", key.slice(2)].map((text) => modelFactory.createPureTextLine(text)),
        },
  ]);
  const table = { ...created, elements: Object.fromEntries(cells) } as LatexTableBlock;
  const back = tableIn(
    read(fullLatexConverter.toLatex([modelFactory.createLineFromBlock(table)], {})),
  );
  expect(cellsOf(back)).toEqual(cellsOf(table));
  const { columnWidths, hLines, tableWidth, vLines } = table;
  expect(back).toMatchObject({ hLines, vLines });
  // Compared as plain values, a property that is absent counts the same as one that is undefined.
  expect([back.columnWidths, back.tableWidth]).toEqual([columnWidths, tableWidth]);
});

test("a table of another author", () => {
  const lines = read(String.raw`Before
\begin{table}[htbp]
  \centering
  \caption{The \textbf{masses} of $m$}
  \label{tab:a}
  \begin{tabular}{@{}l*{2}{>{\bfseries}r}p{25mm}@{}}
    \toprule
    Name & \multicolumn{2}{c}{Mass \& size} \\ \cmidrule(lr){2-3}
    a {b & c} & 1 \\[2pt]
    $\begin{matrix} 1 & 2 \\ 3 & 4 \end{matrix}$ & & & x & y \\
    \bottomrule
  \end{tabular}
\end{table}
behind`);
  const table = tableIn(lines);
  // The centring reaches only the line of the table, not the text around it.
  expect(lines.map((line) => [textOf([line]), line.style?.align])).toEqual([
    ["Before", undefined],
    ["\\latex-table", "center"],
    ["behind", undefined],
  ]);
  // The preamble gives four columns, since the star repeats its one twice. The last row has five
  // cells, and the fifth adds a column.
  expect([table.row, table.column, table.capPos]).toEqual([3, 5, "above"]);
  expect(textOf(table.elements.caption?.lines)).toBe("The masses of \\math-container");
  expect(textOf(table.elements["0_1"]?.lines)).toBe("Mass & size");
  expect(textOf(table.elements["1_0"]?.lines)).toBe("a b & c");
  expect(textOf(table.elements["2_0"]?.lines)).toBe("\\math-container");
  expect(textOf(table.elements["2_4"]?.lines)).toBe("y");
  expect(table.columnWidths?.[3]).toBe(2.5);
  // The partial rule over 2-3 covers the columns with index 1 and 2.
  expect(table.hLines?.[1]).toEqual({ borders: [false, true, true], booktabRule: true });
});

test("a long table without blanks has its first head once, and no colours in its cells", () => {
  const [line] = read(String.raw`\begin{longtable}{lS[table-format=3.2]}
\caption{Ages}\\\hline
Name&Age\\\hline\endfirsthead
Name&Age\\\endhead
\hline\multicolumn{2}{r}{Next page}\\\endfoot\hline\endlastfoot
\rowcolor{gray}Anna&\cellcolor{red!20}12\\
\makecell[r]{Bert}&9
\end{longtable}`);
  // Anything but exactly one line fails in the destructuring or in the comparisons below.
  const table = tableIn(line ? [line] : []);
  const cells = cellsOf(table).map(([key, text, , , , align]) => [key, text, align]);
  expect([table.row, table.column]).toEqual([3, 2]);
  expect(cells).toEqual([
    ["0_0", "Name", "left"],
    ["0_1", "Age", "right"],
    ["1_0", "Anna", "left"],
    ["1_1", "12", "right"],
    ["2_0", "Bert", "right"],
    ["2_1", "9", "right"],
    ["caption", "Ages", undefined],
  ]);
  // The rule behind the first head is counted once, between "Name" and "Anna". The last line comes
  // from the part before \endlastfoot, as the text has no rule of its own behind "Bert".
  expect(table.hLines).toEqual([1, 1, 0, 1].map((nOfLines) => ({ nOfLines })));
});

test("columns of formulas, and those that the text defines", () => {
  const lines = read(String.raw`\newcolumntype{L}[1]{>{\raggedleft$}p{#1}<{$}}
\begin{tabular}{*2{>{\begin{math}\displaystyle}c<{\end{math}}}L{2cm}>{$\bullet$ }l}
x^{12} & \frac{a}{b} & 10^{-19} & a \\
& \multicolumn{1}{c}{Mass} & \multicolumn{1}{>{\(}c}{m_1} & b
\end{tabular}`);
  const table = tableIn(lines);
  // The last column begins with a whole formula, a bullet between two dollar signs, so its cells
  // "a" and "b" remain words. An empty cell in a column of formulas stays empty.
  const formula = "\\math-container";
  expect(cellsOf(table).map(([, text]) => text)).toEqual([
    formula,
    formula,
    formula,
    "a",
    "",
    "Mass",
    formula,
    "b",
  ]);
  // The \raggedleft in the defined column decides, although its letter is p. Its argument of 2cm
  // replaces #1 and becomes the width.
  expect(table.elements["0_2"]?.style?.align).toBe("right");
  expect(table.columnWidths?.[2]).toBe(2);
  expect(fullLatexConverter.toLatex(lines, {})).toContain("$x^{12}$ & $\\frac{a}{b}$ & $10^{-19}$");
});

test("a fraction keeps off the rules of its table, and comes back alone", () => {
  const latex = String.raw`\begin{tabular}{|l|}\hline $\frac{a}{b}$\\\hline x\\\hline\end{tabular}`;
  const written = fullLatexConverter.toLatex(read(latex), {});
  // The writer puts an invisible rule behind the fraction for its height. Reading must drop it
  // again, or the cell would hold more than the formula.
  expect(written).toContain("$\\frac{a}{b}$\\rule[");
  expect(cellsOf(tableIn(read(written))).map(([, text]) => text)).toEqual([
    "\\math-container",
    "x",
  ]);
});

test("a rule under a part of a merged cell is the border of the cells below it", () => {
  // Columns given as shares of the line make a table for the page instead of a "\\latex-table", so
  // borders and grounds are in the styles of its cells.
  const half = String.raw`p{\dimexpr 0.50\linewidth-2\tabcolsep\relax}`;
  const latex = String.raw`\multicolumn{2}{l}{\cellcolor{red!20}all}\\\cline{2-2} \cellcolor{green}a & b`;
  const [line] = read(`\\begin{tabular}{${half}${half}}${latex}\\end{tabular}`);
  const table = line?.blocks[0] as CompositeBlock;
  const borders = ["0_0", "1_0", "1_1"].map((key) => table.elements[key]?.style?.border);
  expect(borders).toEqual([0, 0, 2]);
  const written = fullLatexConverter.toLatex(line ? [line] : [], {});
  expect(written).toContain("\\cellcolor[rgb]{1,0.8,0.8}all");
  const back = read(written)[0]?.blocks[0] as CompositeBlock;
  const grounds = Object.values(back.elements).map((cell) => cell?.style?.backgroundColor);
  // A fifth of red mixed with white is 1, 0.8, 0.8, or 255, 204, 204 in bytes. The second entry is
  // the cell hidden under the merged one.
  expect(grounds).toEqual([[255, 204, 204], undefined, [0, 255, 0], undefined]);
});

test("nothing of a caption without its table is lost", () => {
  // Only the order of the three letters counts here, not how they are spread over lines.
  expect(textOf(read("\\begin{table}a \\caption{b}\\end{table} c"))).toMatch(/a.*b.*c/);
  expect(textOf(read("a \\caption{b} c"))).toMatch(/a.*b.*c/);
});
