/*
 * Checks what grids, binomials and multi-line equations become in LaTeX and MathML, each reached
 * through the symbol registry by its command. A short text such as "a b|c d" is turned into LaTeX
 * rows, toModel makes a block of them, and toLatex or toMathml writes that block out again. The
 * writer and generator passed in are small stubs that give back the plain text of a cell, so the
 * expected strings show the work of the grid alone. The registry has to be filled before a
 * definition is looked up.
 */
import { beforeAll, expect, test } from "vitest";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, EditorModel, TabularBlock } from "../../model/records/types.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type {
  ConvertOptions,
  LatexRow,
  LatexWriter,
  MathmlGenerator,
} from "../../symbols/types.ts";
import { mathCompositeDefinitions } from "../mathCompositeDefinitions.ts";

// The lookups below use optional chaining, so with an empty registry they would give undefined
// instead of throwing.
beforeAll(() => symbolRegistry.initAll(mathCompositeDefinitions));

/**
 * Lines are joined by two backslashes, and a cell without an editor gives an empty text.
 */
const textOf = (editor: EditorModel | undefined) =>
  (editor?.lines ?? []).map(({ blocks }) => blocks.map(({ text }) => text).join("")).join("\\\\");
const writer: LatexWriter = { toLatexFromEditor: textOf };

/** "a b|c d" is two rows of two cells; "-" at an end of a row is a rule. */
function rowsOf(text: string): LatexRow[] {
  // The rules are read from the untouched row, the cells from the row without its "-". So "a|"
  // ends in a row with one empty cell, and "-a b" has the cells "a" and "b" with firstHLine set.
  return text.split("|").map((row) => ({
    cells: row
      .replace(/^-|-$/g, "")
      .split(" ")
      .map((cell) => [modelFactory.createPureTextLine(cell)]),
    firstHLine: row.startsWith("-"),
    lastHLine: row.endsWith("-"),
  }));
}

/**
 * The option is handed on as toModel's third argument: column letters for an array, true for the
 * aligned case below.
 */
function read(command: string, rows: string, option?: string | boolean): CompositeBlock {
  const definition = symbolRegistry.getCustomSymbolComponent(command);
  return definition?.toModel?.(command, rowsOf(rows), option) as CompositeBlock;
}

const write = (block: CompositeBlock, options: ConvertOptions = {}) =>
  symbolRegistry
    .getCustomSymbolComponent(block.text)
    ?.toLatex?.(block, options, writer, { latexArray: [], blockIndex: 0, wrapBlocks: [] });

/**
 * The name brings its own closing brace so that arguments can follow it: "array}{l l}" opens with
 * \begin{array}{l l}, and the part before the first "}" closes with \end{array}.
 */
const environment = (name: string, ...rows: string[]) =>
  `\\begin{${name}\n${rows.join(" \\\\\n")}\n\\end{${name.split("}")[0]}}`;

// The option of an array settles its columns: "||c" leaves one of three cells and a single rule.
// With true, \aligned takes three cells for each equation, so "x = 1 y = 2" becomes the four
// columns x, =1, y, =2. A second column turns \gathered into aligned and \gather into align*, with
// an empty column between the equations.
test.each<[command: string, rows: string, latex: string, option?: string | boolean]>([
  ["\\matrix", "a b|c d", environment("matrix}", "a & b", "c & d")],
  ["\\Vmatrix", "a|[b]", environment("Vmatrix}", "a", "{}[b]")],
  ["\\pmatrix", "a|", environment("pmatrix}", "a", "{}")],
  ["\\pmatrix", "a b|c", environment("pmatrix}", "a & b", "c & ")],
  ["\\smallmatrix", "a b", environment("smallmatrix}", "a & b")],
  ["\\cases", "a b", environment("cases}", "a & b")],
  ["\\sqcases", "a b c", `\\left[ ${environment("array}{l l}", "a & b & c")} \\right.`],
  ["\\drcases", "a b", environment("drcases}", "a & b")],
  [
    "\\array",
    "-a b|c d-",
    environment("array}{|l r|}", "\\hline\na & b", "c & d", "\\hline"),
    "|lr|",
  ],
  ["\\array", "a b c", environment("array}{|c }", "a"), "||c"],
  ["\\aligned", "x = 1 y = 2", environment("aligned}", "x & =1 & y & =2"), true],
  ["\\gathered", "a|b", environment("gathered}", "a", "b")],
  ["\\gathered", "a b", ` ${environment("aligned}", "a & & b")}`],
  ["\\align", "a =b", environment("align*}", "a & =b")],
  ["\\gather", "a|b", environment("gather*}", "a", "b")],
  ["\\gather", "a b", environment("align*}", "a & & b")],
])("%s reads %s and writes it", (command, rows, latex, option) => {
  // The comparison is exact, down to the blank after "c & " and the one in front of the aligned
  // environment.
  expect(write(read(command, rows, option))).toBe(latex);
});

test("displayed equations stay in their cell of a table", () => {
  const cell = { inTable: true };
  expect(write(read("\\gather", "a"), cell)).toBe(`{${environment("gather*}", "a")}}`);
  // A line broken by backslashes gets inline math, where gather* and align* cannot stand, so their
  // inner forms gathered and aligned are expected.
  const line = { inTable: true, newLineUsingBackSlash: true };
  expect(write(read("\\gather", "a"), line)).toBe(`$${environment("gathered}", "a")}$`);
  expect(write(read("\\align", "a b"), line)).toBe(`$${environment("aligned}", "a & b")}$`);
});

test("a matrix with separation lines is an array between its brackets", () => {
  // "second-right" puts the bar behind the second of three columns, "horizontal-middle" the \hline
  // above the second of two rows.
  const matrix = {
    ...read("\\bmatrix", "a b c|d e f"),
    borderSeparation: { "second-right": true, "horizontal-middle": true },
  };
  expect(write(matrix)).toBe(
    `\\left[ ${environment("array}{ c c|c }", "a & b & c", "\\hline\nd & e & f")} \\right]`,
  );
});

test("a grid without rows is a new one, and a binomial takes its two parts", () => {
  const definition = symbolRegistry.getCustomSymbolComponent("\\pmatrix");
  expect(definition?.toModel?.("\\pmatrix")).toMatchObject({ row: 2, column: 2, bracket: "(" });
  const [top, bottom] = ["n", "k"].map((text) => [modelFactory.createPureTextLine(text)]);
  const binom = symbolRegistry.getCustomSymbolComponent("\\binom");
  // The place of the rows is null here; the two parts follow it, each a list of lines like a cell.
  const block = binom?.toModel?.("\\binom", null, top, bottom) as CompositeBlock;
  expect(write(block)).toBe("\\binom{n}{k}");
});

test("a multi-line equation leaves no empty line in LaTeX and aligns its lines in MathML", () => {
  const definition = symbolRegistry.getCustomSymbolComponent("\\multiline");
  const lines = ["a", "b", "c"].map((text) => modelFactory.createPureTextLine(text));
  const block = definition?.toModel?.("\\multiline", lines) as CompositeBlock;
  expect(write(block)).toBe("\\begin{multline*}\na\\\\b\\\\c\n\\end{multline*}");
  // Without lines nothing may stand between begin and end, since LaTeX does not accept an empty
  // line inside displayed math.
  const empty = definition?.toModel?.("\\multiline") as CompositeBlock;
  expect(write(empty)).toBe("\\begin{multline*}\n\\end{multline*}");

  // The three rows are one and the same object. A conversion that wrote the alignment into it
  // would leave "right" in all three.
  const row = { cells: [{ element: { type: "none" as const } }] };
  const lineGenerator: MathmlGenerator = {
    ...generator,
    generateEditor: () => ({ type: "mtable", mcEditorGroup: true, rows: [row, row, row] }),
  };
  const math = definition?.toMathml?.(block, lineGenerator) as unknown as {
    elements: [{ rows: { cells: [{ columnalign: string }] }[] }];
  };
  const aligns = math.elements[0].rows.map(({ cells }) => cells[0].columnalign);
  expect(aligns).toEqual(["left", "center", "right"]);
});

/**
 * Returning itself keeps the stub in use when the conversion asks for another mathvariant.
 */
const generator: MathmlGenerator = {
  generateEditor: (editor) => ({ type: "mi", value: textOf(editor) }),
  withContextMathvariant: () => generator,
};
const toMathml = (block: CompositeBlock) =>
  symbolRegistry.getCustomSymbolComponent(block.text)?.toMathml?.(block, generator);

// Rules are counted by the edges between cells: in two columns, 0 is the left border and 2 the
// right one, in whichever order they come. In three rows, 2 lies under the second, hence "none
// solid".
test.each<[what: string, rules: Partial<TabularBlock>, expected: object]>([
  ["outer rules", { vLines: [2, 0] }, { type: "menclose", notation: "left right" }],
  ["an inner rule", { hLines: [2] }, { type: "mtable", rowlines: "none solid" }],
  // A MathML list goes on with its last entry.
  ["an early rule", { hLines: [1] }, { type: "mtable", rowlines: "solid none" }],
])("MathML draws %s of an array", (_what, rules, expected) => {
  expect(
    toMathml({ ...read("\\array", "a b|c d|e f", "cc"), ...rules } as CompositeBlock),
  ).toMatchObject(expected);
});

// Four cells make two pairs: columns 0 and 2 are right-aligned with no space behind them, 1 and 3
// left-aligned with 2em. A single column is centred instead.
test("MathML pairs the columns of aligned equations", () => {
  expect(toMathml(read("\\aligned", "a =b c =d"))).toMatchObject({
    columnalign: "right left right left",
    columnspacing: "0em 2em 0em 2em",
  });
  expect(toMathml(read("\\align", "a"))).toMatchObject({
    display: "block",
    elements: [{ columnalign: "center" }],
  });
});
