/*
 * Builds small tables from strings, takes them through `tabularLatexStructure` and then
 * `tabularLatexWriter`, and compares the LaTeX line by line with the expected text. `write` does
 * that whole trip, so a case can fail because of either module. The `converter` stands in for the
 * document's text writer and adds no markup of its own, which leaves the rules, column letters and
 * cell commands to be compared. The options are empty, so the writer's branch for "latex-latex",
 * with cell colours and paragraph alignment, isn't entered.
 */
import { expect, test } from "vitest";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { LatexWriter } from "../../symbols/types.ts";
import {
  type ColumnAlign,
  type TabularInput,
  type TabularInputCell,
  tabularLatexStructure,
} from "./tabularLatexStructure.ts";
import { tabularLatexWriter } from "./tabularLatexWriter.ts";

/** Writes the plain text of a cell. */
const converter: LatexWriter = {
  // A missing editor gives an empty string. The separator shows which path a cell took: only the
  // `\makecell` path asks for backslashes, so "d|e" becomes "d \\ e" there.
  toLatexFromEditor: (editor, options) =>
    (editor?.lines ?? [])
      .map(({ blocks }) => blocks.map(({ text }) => text).join(""))
      .join(options.newLineUsingBackSlash ? " \\\\ " : "\n\n"),
};

type Cell = string | (Partial<TabularInputCell> & { text?: string });
/**
 * Stands at each place that a merged cell covers. Rows must keep their full length, so a block of
 * 2 by 2 needs three of these around it.
 */
const hidden: Cell = { hidden: true };
const none = null;
/**
 * A rule along the whole table. A partial one has `borders` instead, with an entry for each column
 * or row that it passes: [false, true, true] between two rows becomes `\cline{2-3}`.
 */
const full = { nOfLines: 1 };

function write(rows: Cell[][], fields: Partial<TabularInput> = {}): string[] {
  const column = rows[0]?.length ?? 0;
  const cells = rows.map((row) =>
    row.map((cell): TabularInputCell => {
      // A cell without text still gets an editor, with one empty line. What remains in `given` is
      // spread last below and so wins over the defaults.
      const { text = "", ...given } = typeof cell === "string" ? { text: cell } : cell;
      const lines = text.split("|").map((part) => modelFactory.createPureTextLine(part));
      const data = modelFactory.createEditorWith(lines);
      return { rowSpan: 1, colSpan: 1, hidden: false, align: "center", data, ...given };
    }),
  );
  // Without `fields` the table has no rules at all. They are spread last, so a case replaces a
  // whole list and not single entries of it.
  const structure = tabularLatexStructure.toLatexStructure({
    row: rows.length,
    column,
    cells,
    hLines: rows.map(() => none),
    vLines: [],
    columnWidths: cells.map(() => "auto"),
    ...fields,
  });
  // With no column definitions the first line is empty, and with no rule at the bottom so is the
  // one before `\end`. Cases that slice the result leave out lines that others already check.
  return tabularLatexWriter.toLatex(structure, converter, {}).split("\n");
}

const aligned = (align: ColumnAlign, text: string): Cell => ({ align, text });
/**
 * Rules lie on both outer sides too, so three rows or columns need four.
 */
const allRules = (count: number) => Array.from({ length: count }, () => full);
const block: Cell = { text: "X", rowSpan: 2, colSpan: 2 };

// The calls of `write` run while this list is being built, before any test starts: an exception in
// one of them stops the whole file, not just its case.
test.each<[string, string[], string[]]>([
  [
    "rules everywhere",
    write(
      [
        ["a", "b"],
        ["c", "d"],
      ],
      { hLines: allRules(3), vLines: allRules(3) },
    ),
    [
      "",
      "\\begin{tabular}{|c|c|}",
      "\\hline ",
      " a & b \\\\",
      "\\hline ",
      " c & d \\\\",
      " \\hline",
      "\\end{tabular}",
    ],
  ],
  [
    "a merged block at the left",
    write(
      [
        [block, hidden, "b"],
        [hidden, hidden, "c"],
        ["d", "e", "f"],
      ],
      {
        hLines: allRules(4),
        vLines: allRules(4),
      },
    ),
    [
      "",
      "\\begin{tabular}{|c|c|c|}",
      "\\hline ",
      " \\multicolumn{2}{|c|}{\\multirow{2}{*}{X}} & b \\\\",
      "\\cline{3-3} ",
      " \\multicolumn{1}{|c}{} &   & c \\\\",
      "\\hline ",
      " d & e & f \\\\",
      " \\hline",
      "\\end{tabular}",
    ],
  ],
  [
    "a merged block at the right, below a double rule",
    write(
      [
        ["b", block, hidden],
        ["c", hidden, hidden],
      ],
      {
        hLines: [{ nOfLines: 2 }, { nOfLines: 2 }, none],
        vLines: allRules(4),
      },
    ).slice(2),
    [
      "\\hline\\hline ",
      " b & \\multicolumn{2}{c|}{\\multirow{2}{*}{X}} \\\\",
      "\\cline{1-1} ",
      " c & \\multicolumn{1}{c}{} &   \\\\",
      "",
      "\\end{tabular}",
    ],
  ],
  [
    "booktabs rules in full width",
    write(
      [
        [aligned("left", "H1"), aligned("right", "H2"), "H3"],
        [aligned("left", "x"), aligned("right", "y"), "z"],
      ],
      {
        tableWidth: "full-width",
        columnWidths: [2.5, "auto", "auto"],
        hLines: allRules(3).map((rule) => ({ ...rule, booktabRule: true })),
      },
    ),
    [
      "\\newcolumntype{T}{>{\\raggedleft\\arraybackslash}X}",
      "\\newcolumntype{K}{>{\\centering\\arraybackslash}X}",
      "\\begin{tabularx}{\\textwidth}{p{2.5cm}TK}",
      "\\toprule ",
      " H1 & H2 & H3 \\\\",
      "\\midrule ",
      " x & y & z \\\\",
      " \\bottomrule",
      "\\end{tabularx}",
    ],
  ],
  [
    "a rule between columns in one row only",
    write(
      [
        ["a", "b"],
        ["c", "d"],
      ],
      { vLines: [full, { borders: [true] }, full] },
    ),
    [
      "",
      "\\begin{tabular}{|cc|}",
      "\\multicolumn{1}{|c|}{a} & \\multicolumn{1}{c|}{b} \\\\",
      "c & d \\\\",
      "",
      "\\end{tabular}",
    ],
  ],
  [
    "partial rules between rows",
    write(
      [
        ["a", "b", "c"],
        ["d", "e", "f"],
      ],
      {
        hLines: [{ nOfLines: 2 }, { borders: [false, true, true] }, full],
        vLines: [{ nOfLines: 2 }, none, none, full],
      },
    ),
    [
      "",
      "\\begin{tabular}{||ccc|}",
      "\\hline\\hline ",
      " a & b & c \\\\",
      "\\cline{2-3} ",
      " d & e & f \\\\",
      " \\hline",
      "\\end{tabular}",
    ],
  ],
  [
    "a cell that is aligned unlike its column, and one of two lines",
    write([["a"], ["b"], [aligned("left", "c")], [aligned("left", "d|e")], ["f"]]),
    [
      "",
      "\\begin{tabular}{c}",
      "a \\\\",
      "b \\\\",
      "\\multicolumn{1}{l}{c} \\\\",
      "\\makecell[l]{d \\\\ e} \\\\",
      "f \\\\",
      "",
      "\\end{tabular}",
    ],
  ],
  [
    "rows that begin like an argument of what stands before them",
    write([["[1]"], ["*"], ["[2]"]]).slice(2),
    ["[1] \\\\", "{}* \\\\", "{}[2] \\\\", "", "\\end{tabular}"],
  ],
  [
    "a merged cell beside a partial rule",
    write(
      [
        [{ text: "M", rowSpan: 2 }, "b"],
        [hidden, "d"],
      ],
      {
        vLines: [none, { borders: [false, true] }, none],
      },
    ).slice(1, 4),
    [
      "\\begin{tabular}{cc}",
      "\\multicolumn{1}{c}{\\multirow{2}{*}{M}} & b \\\\",
      "\\multicolumn{1}{c|}{} & \\multicolumn{1}{c}{d} \\\\",
    ],
  ],
])("%s", (_name, written, expected) => {
  // Blanks count as well, such as the one behind "\\hline ".
  expect(written).toEqual(expected);
});
