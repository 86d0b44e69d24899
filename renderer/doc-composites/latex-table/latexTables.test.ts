/*
 * Tests three sides of LaTeX tables: the LaTeX they are written as, the grid they are shown with,
 * and the edits of a single rule. Grids are turned into short strings first, so that an expected
 * table can be read row by row.
 */
import { expect, test } from "vitest";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditorModel, TableRuleLine } from "../../model/records/types.ts";
import { tabularLineToggles } from "../../model/tables/tabularLineToggles.ts";
import type { LatexWriter } from "../../symbols/types.ts";
import { LatexTableSc } from "./LatexTableSc.tsx";
import { createLatexTable, type LatexTableBlock } from "./latexTableBlock.ts";
import { type GridEntry, latexTableGrid } from "./latexTableGrid.ts";

const none = { nOfLines: 0 };
const one = { nOfLines: 1 };
const booktab = { nOfLines: 1, booktabRule: true };
const hidden = { hidden: true };

const definition = new LatexTableSc();
/**
 * Stands in for the real writer and returns the plain text of the blocks, which keeps the expected
 * LaTeX down to what the table itself adds.
 */
const writer: LatexWriter = {
  toLatexFromEditor: (editor) =>
    (editor?.lines ?? []).map(({ blocks }) => blocks.map(({ text }) => text).join("")).join("\\\\"),
};

test("a table is written with the rules and columns that it shows", () => {
  const cell = (text: string, fields: Partial<EditorModel> = {}) => ({
    ...modelFactory.createEditorWith(text),
    ...fields,
  });
  const table = createLatexTable(3, 3, {
    hLines: [booktab, { borders: [false, true, true], booktabRule: true }, one, booktab],
    vLines: [none, { nOfLines: 2 }, none, none],
    cells: {
      "0_0": cell("a", { rowSpan: 2 }),
      "0_1": cell("b", { colSpan: 2 }),
      "0_2": hidden,
      "1_0": hidden,
      "1_1": cell("c", { style: { align: "justify" } }),
      "1_2": cell("d"),
      "2_1": cell("e", { style: { align: "justify" } }),
    },
  });
  // The second column alone has a width, hence `p{2.5cm}` between two columns of type `c`.
  const text = definition.toLatex({ ...table, columnWidths: [undefined, 2.5] }, {}, writer);
  expect(text.replace(/ *\n */g, "\n").trim()).toBe(String.raw`\begin{tabular}{c||p{2.5cm}c}
\toprule
\multirow{2}{*}{a} & \multicolumn{2}{c}{b} \\
\cmidrule{2-3}
& c & d \\
\hline
& e &  \\
\bottomrule
\end{tabular}`);
});

/**
 * A dot is a side without a rule, and a blank one that something else draws or that lies in a
 * merged cell.
 */
const signs = {
  exist: "1",
  "semi-bold-exist": "2",
  "bold-exist": "3",
  transparent: "·",
  none: " ",
};

/** Of each entry its kind and its sides from the left on: "d1·  " is a cell with a rule to its left. */
function describeGrid(table: LatexTableBlock): string[] {
  // A side that isn't set adds no character, so the length varies: "d·3·" has left, top and right
  // but no bottom.
  const describeEntry = ({ borderInfo: border, hidden: isHidden, type }: GridEntry) =>
    isHidden
      ? "-"
      : type[0] +
        [border.left, border.top, border.right, border.bottom]
          .map((side) => (side ? signs[side] : ""))
          .join("");
  return latexTableGrid.process(table).map((entries) => entries.map(describeEntry).join("|"));
}

// In the first case 3 rules at the top give two extra rows plus the top of the cell, and the
// double rule at the right gives one extra column.
test.each<[what: string, table: LatexTableBlock, ...rows: string[]]>([
  [
    "several rules with rows and columns between them",
    createLatexTable(1, 1, { hLines: [{ nOfLines: 3 }, one], vLines: [one, { nOfLines: 2 }] }),
    "e1|e1",
    "e1|e1",
    "d1111|e111",
  ],
  [
    "a partial rule along a merged cell in a column of its own",
    createLatexTable(2, 2, {
      vLines: [none, { borders: [false, true] }, none],
      hLines: [none, one, none],
      cells: { "0_0": { rowSpan: 2 }, "1_0": hidden },
    }),
    "d···|l·|d ··",
    "-|l1|d 1··",
  ],
  [
    "booktabs rules by their place",
    createLatexTable(2, 1, { hLines: [booktab, booktab, booktab], vLines: [none, none] }),
    "d·3·",
    "d·2·3",
  ],
])("a table shows %s", (_, table, ...rows) => {
  expect(describeGrid(table)).toEqual(rows);
});

type Line = TableRuleLine | undefined;
/**
 * Binds the section and returns the edit, so that it fits the table of cases like `increaseLine`
 * does.
 */
const toggle = (index: number, isOuter?: boolean) => (line: Line) =>
  tabularLineToggles.toggleLineSection(line, { nOfSections: 3, toggleIndex: index }, isOuter);
const { increaseLine, reduceLine, toggleBooktab } = tabularLineToggles;

// The cases fix the normal forms: sections that are all drawn become a full rule, none drawn
// become a count of 0, and undrawn sections at the end are cut off. They also fix 10 as the
// highest count.
test.each<[line: Line, edit: (line: Line) => TableRuleLine | null | undefined, result: Line]>([
  [one, toggle(1), { borders: [true, false, true] }],
  [{ borders: [true, false, true] }, toggle(1), one],
  [{ borders: [false, true] }, toggle(1), none],
  [undefined, toggle(0), { borders: [true] }],
  [booktab, toggle(2, true), { borders: [true, true] }],
  [booktab, toggle(2), { borders: [true, true], booktabRule: true }],
  [{ borders: [true] }, increaseLine, one],
  [{ nOfLines: 10 }, increaseLine, { nOfLines: 10 }],
  [{ borders: [true] }, reduceLine, none],
  [none, reduceLine, none],
  [{ borders: [true] }, (line) => toggleBooktab(line, true), booktab],
  [
    { borders: [true] },
    (line) => toggleBooktab(line, false),
    { borders: [true], booktabRule: true },
  ],
])("the rule %j is edited %#", (line, edit, result) => {
  // `toEqual` ignores fields that are undefined, so an edit may leave such fields behind.
  expect(edit(line)).toEqual(result);
});
