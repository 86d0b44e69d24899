/*
 * Checks the reader by a round trip: LaTeX goes through the whole parser, and the source kept in
 * the resulting shape is compared with what is expected. The program's own notation has to come
 * back unchanged, other spellings in that same notation, and what can't be expressed has to yield
 * no diagram at all.
 */
import { beforeAll, describe, expect, test } from "vitest";
import { LatexParser } from "../../conversion/reading/LatexParser.ts";
import type { DiagramBlock } from "../../diagram/types.ts";
import { docCompositeDefinitions } from "../../doc-composites/docCompositeDefinitions.ts";
import { mathCompositeDefinitions } from "../../math-composites/mathCompositeDefinitions.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { getOwnedEditorIds } from "./ownedEditors.ts";
import type { XyMatrixShape } from "./types.ts";
import { readXyMatrix } from "./xyMatrixReader.ts";
import { xyMatrixService } from "./xyMatrixService.ts";

// The parser finds its commands in this registry, so it must be filled before the first text is
// read. The last entry ties `\diagram` to the reader under test.
beforeAll(() =>
  symbolRegistry.initAll([
    ...mathCompositeDefinitions,
    ...docCompositeDefinitions,
    { getSymbolInfo: () => ({ names: ["\\diagram"] }), readLatex: readXyMatrix },
  ]),
);

const parse = (text: string) => new LatexParser().parse(text);

/** The diagram in the text, as `\xymatrix` again. */
function read(text: string): string | undefined {
  const blocks = parse(text).flatMap((line) => line.blocks);
  // Without such a block the result is undefined, which is what the cases that can't be read
  // expect.
  const diagram = blocks.find((block) => block.text === "\\diagram") as DiagramBlock | undefined;
  const shape = diagram && (xyMatrixService.getShapes(diagram)[0] as XyMatrixShape);
  // An editor that belongs to no cell or label, such as one left behind by the mark of a corner,
  // makes the counts differ.
  if (shape) expect(Object.keys(diagram.elements)).toHaveLength(getOwnedEditorIds(shape).length);
  return shape?.data.source;
}

// The samples include a loop at a cell, a matrix with its own `&` inside braces, and an empty
// cell, which is written as `{}`.
test.each([
  "\\xymatrix{\nP\\ar^{p}[r]\\ar_{q}[d]\\ar|<<{\\lrcorner}@{}[dr] & X\\ar^{f}[d] \\\\\nY\\ar|{g}@{^{(}->}@<3pt>[r] & Z}",
  "\\xymatrix@R=3pc@C=1.5pc{\n*+[F]{A}\\ar@(ul,ur)[] & *+[Fe]{B}\\ar@{=}@/_2pc/[l] \\\\\n{} & *+[F=]{C}\\ar@{->>}[ul]}",
  "\\xymatrix{\n{\\begin{pmatrix}\na & b\n\\end{pmatrix}} & \\alpha}",
])("comes back as it left: %s", (source) => {
  expect(read(`$${source}$`)).toBe(source);
});

// An arrow that leads out of the grid, like `[rrr]` in two columns, disappears, and short rows are
// filled up.
describe("what others write", () => {
  test.each([
    ["0 \\ar[r] & A \\ar@{->}[r]^-f_{g} & B \\\\", "0\\ar[r] & A\\ar^{f}_{g}[r] & B"],
    ["A & \\ar[l]^(.6)\\pi B", "A & B\\ar^{\\pi}[l]"],
    // An arrow with its head at this end starts at the other one.
    ["A \\ar@{<-}[r]^f \\ar@{<.}@/^/[r] & B", "A & B\\ar_{f}[l]\\ar@{.>}@/_/[l]"],
    ["A \\ar[rrr] \\ar@2{->}[r] & B", "A\\ar@{=>}[r] & B"],
    ["A \\\\ B & C", "A & {} \\\\\nB & C"],
  ])("%s", (body, written) => {
    // `@!C` names no size, so it leaves the spacing alone and isn't written back.
    expect(read(`\\[ \\xymatrix@!C{ ${body} } \\]`)).toBe(`\\xymatrix{\n${written}}`);
  });

  // In these bodies `from=1-1` counts rows and columns from one, whereas the keys of cells start
  // at zero.
  test.each([
    [
      `[column sep=large] A \\arrow[r, "f"] \\ar[d, "g"', hook] & B \\arrow[ld, dashed, "h"{description}] \\\\ C`,
      "A\\ar^{f}[r]\\ar_{g}@{^{(}->}[d] & B\\ar|{h}@{-->}[dl] \\\\\nC & {}",
    ],
    [
      `A & B \\arrow["{f,g}", shift left=2, from=1-1, to=1-2] \\arrow["k", from=1-2, to=1-1]`,
      "A\\ar^{f,g}@<3pt>[r] & B\\ar^{k}[l]",
    ],
    [
      `A \\arrow[r, phantom, "\\simeq"] \\arrow[d, swap, "f"] & B \\arrow[d, "g"' near end, swap] \\\\ C \\rar["h"{very near start, swap}] \\urar & D`,
      "A\\ar|{\\simeq}@{}[r]\\ar_{f}[d] & B\\ar^{g}[d] \\\\\nC\\ar_{h}[r]\\ar[ur] & D",
    ],
    // The marks of a pullback and of a pushout
    [
      `A \\arrow[dr, phantom, "\\lrcorner", very near start] \\arrow[dr, phantom, "\\ulcorner" very near end] & B \\\\ C & D`,
      "A\\ar|<<{\\lrcorner}@{}[dr] & B \\\\\nC & D\\ar|<<{\\ulcorner}@{}[ul]",
    ],
    // What it can't say stays as it is
    ["A \\arrow[r, very thick] & B", undefined],
    [`A \\arrow[r, "f" near start, "g" near end] & B`, undefined],
    ["A \\rar{f} & B", undefined],
    ["A & B", undefined],
  ])("in the environment: %s", (body, written) => {
    const source = `\\begin{tikzcd}${body}\\end{tikzcd}`;
    const expected = written && `\\xymatrix{\n${written}}`;
    // The environment is tried inside a formula and on its own, with the same result.
    expect(read(`\\[ ${source} \\]`)).toBe(expected);
    expect(read(source)).toBe(expected);
  });

  test("without signs of a formula, and with too many cells", () => {
    expect(read("\\begin{center}\\xymatrix{A}\\end{center}")).toBe("\\xymatrix{\nA}");
    // 2000 separators make 2001 cells, more than the reader accepts, so the text is kept as raw
    // LaTeX.
    const [line] = parse(`$\\xymatrix{${"&".repeat(2000)}}$`);
    expect(line?.blocks[0]?.text).toBe("\\raw-latex");
  });
});
