import { expect, test } from "vitest";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditorModel } from "../../model/records/types.ts";
import type { LatexWriter, MathmlGenerator } from "../../symbols/types.ts";
import { longDivisionToLatex } from "./longDivisionLatex.ts";
import { longDivisionToMathml } from "./longDivisionMathml.ts";
import type { LongDivisionBlock } from "./longDivisionNames.ts";

const readText = (editor?: EditorModel) => editor?.lines[0]?.blocks[0]?.text ?? "";
const writer: LatexWriter = { toLatexFromEditor: readText };
const generator: MathmlGenerator = {
  withContextMathvariant: () => generator,
  generateEditor: (editor) => ({ type: "mn", value: readText(editor) }),
};

function division(lines: readonly string[], layout?: string): LongDivisionBlock {
  const numbers = { quotient: "13", divisor: "12", divident: "156" };
  const elements = [
    ...Object.entries(numbers),
    ...lines.map((text, index) => [`r_${index}`, text]),
  ];
  return {
    ...modelFactory.createComposite("\\longdivision"),
    layout,
    elements: Object.fromEntries(
      elements.map(([key, text]) => [key, modelFactory.createEditorWith(text)]),
    ),
  };
}

const lines = ["12", " 36", " 36", "  0"];
const written = String.raw`\underline{12}\\
\kern+0.26em 36\\
\kern+0.26em\underline{36}\\
\kern+0.53em 0`;

test.each([
  [
    "the first layout, for an unknown one too",
    division(lines, "upside-down"),
    `\\begin{array}{ll}
&13\\\\
\\cline{2-2}
12 )\\kern-0.7em&156\\\\
&\\kern-0.4em\\begin{array}[t]{l}
${written}
\\end{array}
\\end{array}`,
  ],
  [
    "a first working line apart from the others, without any",
    division([], "short-stacked-right-right"),
    String.raw`\begin{array}{l|l}
156&12\\
\cline{2-2}
\multicolumn{1}{l}{\underline{}}&13\\
\multicolumn{2}{l}{\kern-0.4em\begin{array}[t]{l}

\end{array}}
\end{array}`,
  ],
  [
    "blanks under the rule where the number above begins further left",
    division(["   1", " 2", "   3"], "right-right"),
    String.raw`\begin{array}{ll}
156 : 12 = 13\\
\kern-0.4em \begin{array}[t]{l}
\underline{\kern+0.79em 1}\\
\kern+0.26em 2\\
\kern+0.26em\underline{\kern+0.53em 3}
\end{array}
\end{array}`,
  ],
])("writes %s", (_name, block, latex) => {
  expect(longDivisionToLatex(block, {}, writer)).toBe(latex);
});

test("MathML has the same lines, with room in place of blanks", () => {
  const table = longDivisionToMathml(division(lines), generator);
  const column = table.type === "mtable" && table.rows[2]?.cells[1]?.element;
  const number = (value: string) => ({ type: "mn", value });
  const space = (width: string) => ({ type: "mspace", width });
  expect(column).toMatchObject({
    rows: [
      { type: "munder", base: number("12") },
      { elements: [space("0.26em"), number("36")] },
      { elements: [space("0.26em"), { type: "munder", base: number("36") }] },
      { elements: [space("0.53em"), number("0")] },
    ].map((element) => ({ cells: [{ element }] })),
  });
});
