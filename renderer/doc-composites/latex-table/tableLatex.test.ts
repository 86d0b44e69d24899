/*
 * Tests the LaTeX written for ordinary tables, as opposed to `\latex-table`: column rules, merged
 * cells, widths and captions of nested tables. The definition and the writer call each other,
 * which lets a table inside a cell be written by the same code as the outer one.
 */
import { expect, test } from "vitest";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditorModel } from "../../model/records/types.ts";
import type { TableBlock } from "../../model/tables/tableBlock.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import type { LatexWriter } from "../../symbols/types.ts";
import { TableSc } from "../tables/TableSc.tsx";

const definition = new TableSc();
/**
 * Passes the options on to inner tables unchanged; any other block is written as its bare text.
 */
const writer: LatexWriter = {
  toLatexFromEditor: (editor, options) =>
    (editor?.lines ?? [])
      .flatMap(({ blocks }) => blocks)
      .map((block) =>
        block.text === "\\table"
          ? definition.toLatex(block as TableBlock, options, writer)
          : block.text,
      )
      .join(""),
};

/** Cells "a", "b" … with the fields given for some. */
function createTable(
  row: number,
  column: number,
  fields: Readonly<Record<string, Partial<EditorModel>>> = {},
): TableBlock {
  const keys = tabularKeys.getKeysOfRange({
    minRow: 0,
    minCol: 0,
    maxRow: row - 1,
    maxCol: column - 1,
  });
  // Letters follow the order of the keys, so a table of 2 by 2 reads a, b, c, d. From the tenth
  // cell on the text is empty.
  const cells = keys.map((key, index) => [
    key,
    { ...modelFactory.createEditorWith("abcdefghi"[index] ?? ""), ...fields[key] },
  ]);
  return {
    ...definition.getModel({ names: [], row, column }),
    elements: Object.fromEntries(cells),
  };
}

const border = (sides: number) => ({ style: { border: sides } });

// In the last case 100 of 400 gives 0.25, and the remaining 300 are shared by two columns, 150 or
// 0.375 each.
test.each<[what: string, table: TableBlock, ...lines: string[]]>([
  ["a line around every cell", createTable(2, 2), "{|p{0.5000}|p{0.5000}|}", "a & b", "c & d"],
  [
    "no line where neither cell draws it",
    createTable(1, 2, { "0_0": border(0), "0_1": border(4) }),
    "{p{0.5000}p{0.5000}|}",
  ],
  [
    "a whole line between columns that only a merged cell crosses",
    createTable(2, 2, { "0_0": { colSpan: 2 }, "0_1": { hidden: true } }),
    "{|p{0.5000}|p{0.5000}|}",
    "\\multicolumn{2}{|p{1.0000}|}{a}",
    "c & d",
  ],
  [
    "set widths, with the rest for the other columns",
    { ...createTable(1, 3), columnWidths: [100, null, null], style: { width: 400 } },
    "{|p{0.2500}|p{0.3750}|p{0.3750}|}",
  ],
])("a table that isn't drawn is written with %s", (_, table, ...lines) => {
  // Strips the alignment prefix and reduces each width expression to its factor, so the expected
  // lines stay short.
  const latex = definition
    .toLatex(table, {}, writer)
    .replaceAll(">{\\raggedright\\arraybackslash}", "")
    .replace(/\\dimexpr (\S+)\\linewidth-2\\tabcolsep\\relax/g, "$1");
  // The `s` flag lets the dot match line breaks, as the table's body spans several lines.
  expect(latex).toMatch(/^\n\\begin\{table\}\[H\]\n\\centering\n.*\n\\end\{table\}\n$/s);
  for (const text of lines) expect(latex).toContain(text);
});

test("a caption stands in the outer table only, above where the document has it there", () => {
  const caption = modelFactory.createEditorWith("Masses");
  // The same editor serves as cell text and as caption, so "Masses" may appear as text, and the
  // count below looks for the `\caption` command.
  const inner = { ...createTable(1, 1), elements: { "0_0": caption, caption } };
  const outer = createTable(1, 1, { "0_0": modelFactory.createEditorWith(inner) });
  const latex = definition.toLatex(
    { ...outer, capPos: "above", elements: { ...outer.elements, caption } } as typeof outer,
    {},
    writer,
  );
  // Two `tabular` but one `table` show that the inner table is written without a float and a
  // caption of its own.
  expect(latex.match(/\\begin\{table\}/g)).toHaveLength(1);
  expect(latex.match(/\\caption\{Masses\}/g)).toHaveLength(1);
  expect(latex).toMatch(/caption.*tabular/s);
  expect(latex.match(/\\begin\{tabular\}/g)).toHaveLength(2);
});
