import { beforeAll, expect, test } from "vitest";
import { docCompositeDefinitions } from "../doc-composites/docCompositeDefinitions.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  LineModel,
  SingleBlock,
} from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { ConvertOptions, LatexWriter, MathmlGenerator } from "../symbols/types.ts";
import type { BraceSc } from "./accents/BraceSc.tsx";
import type { BigDelimiterSc } from "./BigDelimiterSc.ts";
import { mathCompositeDefinitions } from "./mathCompositeDefinitions.ts";
import type { IntegralLikeSc } from "./operators/IntegralLikeSc.tsx";
import { scriptsFromLatex } from "./scripts/scriptLatex.ts";

// Runs after the tables of test.each are built, since those are evaluated while tests are
// collected. The tables therefore only create blocks, and every lookup in the registry happens
// inside a test.
beforeAll(() => symbolRegistry.initAll([...mathCompositeDefinitions, ...docCompositeDefinitions]));

type Part = string | CompositeBlock;

function editorOf(parts: readonly Part[]): EditorModel {
  return modelFactory.createEditorWithSingleLineBlocks(
    parts.map((part) => (typeof part === "string" ? modelFactory.createTextBlock(part) : part)),
  );
}

/**
 * Content may be one string or a list of parts, and flat() makes a list of both. Empty strings are
 * dropped, so "" gives an editor built from no parts, while a key that is not listed gives no
 * editor at all: the given elements replace those of the factory. The fields are spread last and
 * can set or override anything, such as isLimitKind.
 */
function composite(text: string, elements: Record<string, string | Part[]>, fields: object = {}) {
  const editors = Object.entries(elements).map(([key, content]) => [
    key,
    editorOf([content].flat().filter((part) => part !== "")),
  ]);
  const block = modelFactory.createComposite(text);
  return { ...block, elements: Object.fromEntries(editors), ...fields } as CompositeBlock;
}

/** Writes lines as the document's converter does, as far as blocks can tell. */
const writer: LatexWriter = {
  // A missing editor is written as an empty string, which is how \fracslashed without sub1 can end
  // in {}.
  toLatexFromEditor: (editor, options) =>
    (editor?.lines ?? []).map((line) => writeLine(line.blocks, options)).join("\\\\"),
};

/**
 * Goes through the blocks in order, and collects the output in a list that the definitions can
 * see. Text is written as it stands.
 */
function writeLine(blocks: readonly Block[], options: ConvertOptions): string {
  let latexArray: readonly string[] = [];
  // No block has styles in these tests, so each gets empty ones and no braces to close.
  const wrapBlocks = blocks.map((block) => ({
    block,
    styles: [],
    closeStyles: [],
    closeBraceTotal: 0,
  }));
  for (const [blockIndex, block] of blocks.entries()) {
    // Made anew for each block, because latexArray is replaced and not changed in place. A
    // definition thus gets the output up to its own block.
    const position = { latexArray, blockIndex, wrapBlocks };
    const output =
      block.type === "composite"
        ? symbolRegistry
            .getCustomSymbolComponent(block.text)
            ?.toLatex?.(block, options, writer, position)
        : block.text;
    // A string is added to the list, whereas arrStr takes the place of the whole list. The second
    // way is needed for primes: "f'" is already written when its script arrives, and has to become
    // f^{\prime 2}_{i}. A definition that returns nothing leaves the list as it was.
    if (typeof output === "string") latexArray = [...latexArray, output];
    else if (output?.arrStr) latexArray = output.arrStr;
  }
  return latexArray.join("");
}

/**
 * editorOf puts all parts in one line, so writing the first line is enough.
 */
const write = (parts: Part[], options: ConvertOptions = {}) =>
  writeLine(editorOf(parts).lines[0]?.blocks ?? [], options);

const power = (content: string) => composite("\\power", { powerValue: content });
const index = (content: string) => composite("\\index", { indexValue: content });
/**
 * The upper script comes first here but last in the output: both("2", "i") after x gives
 * x_{i}^{2}.
 */
const both = (upper: string, lower: string) =>
  composite("\\power-index", { powerValue: upper, indexValue: lower });

// Expected LaTeX stands on the left, the blocks on the right. Several rows guard against two
// scripts of one kind on the same base, which LaTeX rejects: a second index gets {} as a new base,
// as in x_{i}{}_{j}, and a power after a pair puts that pair in braces. Others show one block with
// different output by content, such as \vec for one letter and \overrightarrow for two, or
// \rightarrow without labels and \xrightarrow with one.
test.each<[latex: string, parts: Part[]]>([
  ["\\tfrac{1}{2}", [composite("\\tfrac", { value: "1", sub1: "2" })]],
  ["\\frac{a}{}", [composite("\\fracslashed", { value: "a" })]],
  ["x_{i}^{2}", ["x", both("2", "i")]],
  ["f^{\\prime 2}_{i}", ["f'", both("2", "i")]],
  ["f'^{\\prime 2}", ["f''", power("2")]],
  ["x{_{i}^{p}}^{q}", ["x", both("p", "i"), power("q")]],
  ["x_{i}{}_{j}", ["x", index("i"), index("j")]],
  ["x{}_{j}", ["x", power(""), index("j")]],
  ["\\prescript{14}{6}{}C", [composite("\\prescript", { powerValue: "14", indexValue: "6" }), "C"]],
  ["\\sqrt[3]{x}", [composite("\\sqrt", { sub1: "3", value: "x" })]],
  ["\\sqrt{x}", [composite("\\sqrt", { sub1: "", value: "x" })]],
  ["\\stackrel{def}{=}", [composite("\\stackrel", { value: "=", sub1: "def" })]],
  [
    "\\underset{c}{\\overset{a}{b}}",
    [composite("\\overunderset", { value: "b", sub1: "a", sub2: "c" })],
  ],
  ["\\int x", [composite("\\int", { from: "", to: "" }), "x"]],
  ["\\int ^{b}", [composite("\\int", { from: "b", to: "" })]],
  [
    "\\sum\\limits _{i=1}^{n}",
    [composite("\\sum", { from: "n", to: "i=1" }, { isLimitKind: true })],
  ],
  ["\\sum _{i}^{n}{}^{2}", [composite("\\sum", { from: "n", to: "i" }), power("2")]],
  [
    "{a}\\mathrel{R}b",
    [composite("\\group", { value: "a" }), composite("\\mathrel", { value: "R" }), "b"],
  ],
  ["\\sin x", [composite("\\sin", {}), " x"]],
  ["\\lim _{n}", [composite("\\lim", { to: "n" })]],
  ["\\bcancel{x}", [composite("\\bcancel", { value: "x" })]],
  ["\\vec{x}", [composite("\\overrightarrow", { value: "x" })]],
  ["\\overrightarrow{AB}", [composite("\\overrightarrow", { value: "AB" })]],
  ["\\hat{}", [composite("\\widehat", { value: "" })]],
  ["\\widetilde{ab}", [composite("\\tilde", { value: "ab" })]],
  ["\\hat{ab}", [composite("\\small-hat", { value: "ab" })]],
  ["\\stackrel {\\leftrightarrow}{x}", [composite("\\over-left-right-arrow", { value: "x" })]],
  ["\\underline{\\underline{x}}", [composite("\\underline-double", { value: "x" })]],
  ["\\underbrace{x}_{}", [composite("\\underbrace", { value: "x", sub1: "" })]],
  ["\\overbrace{x}^{n}", [composite("\\overbrace", { value: "x", sub1: "n" })]],
  ["\\rightarrow ", [composite("\\rightarrow", { top: "", bottom: "" })]],
  ["\\xrightarrow[n]{}", [composite("\\rightarrow", { top: "", bottom: "n" })]],
  ["\\xlongequal{t}", [composite("\\xlongequal", { top: "t" })]],
  [" = ", [composite("\\xlongequal", {})]],
  ["\\tallymark{1}", [composite("\\tallymarks", {})]],
  [
    "\\Biggr\\backslash",
    [composite("\\bigr", {}, { size: "Bigg", bracketName: "slash", isClose: true })],
  ],
  ["\\Bigl<", [composite("\\bigl", {}, { size: "Big", bracketName: "langle" })]],
  ["\\textcircled{A} ", [composite("\\textcircled", { value: "A" })]],
  [
    "\\tikz[baseline=(char.base)]{\\node[ellipse,draw] (char) {AB};}\n",
    [composite("\\textcircled", { value: "AB" })],
  ],
  ["\\middle| ", [composite("\\middle|", {})]],
  ["\\begin{x}y", [composite("\\raw-latex", { textValue: "\\begin{x}y" })]],
  [
    "\\begin{x}$y$",
    [
      composite("\\raw-latex", {
        rawLatexValue: ["\\begin{x}", composite("\\inline-math", { mathValue: "y" })],
      }),
    ],
  ],
  [
    "\\mel**{a}{H}{b}",
    [composite("\\dirac-bracket", { value: "a", sub1: "H", sub2: "b" }, { dtype: "expval" })],
  ],
])("writes %s", (latex, parts) => {
  expect(write(parts)).toBe(latex);
});

// All three areas hold the same fraction, so the results differ only by the kind of area, its
// style and the options.
test("math in text is written between the signs that the user chose", () => {
  const math = { mathValue: [composite("\\frac", { value: "a", sub1: "b" })] };
  const displayStyle = { style: { mathModeType: "\\displaystyle" } };
  const areas = [
    composite("\\inline-math", math),
    composite("\\inline-math", math, displayStyle),
    composite("\\math-container", math, { displayMode: true }),
  ];
  expect(areas.map((area) => write([area]))).toEqual([
    "$\\frac{a}{b}$",
    "$\\displaystyle \\frac{a}{b}$",
    "$$\\frac{a}{b}$$",
  ]);
  // The option changes just the outer signs: $ becomes \( and \), $$ becomes \[ and \], and
  // \displaystyle stays inside.
  const options = { usingStandardMathWrapper: true };
  expect(areas.map((area) => write([area], options))).toEqual([
    "\\(\\frac{a}{b}\\)",
    "\\(\\displaystyle \\frac{a}{b}\\)",
    "\\[\\frac{a}{b}\\]",
  ]);
});

/**
 * Arguments reach toModel as lines of an editor, not as text.
 */
const linesOf = (text: string): readonly LineModel[] => editorOf([text]).lines;

// The command that is read need not be the one that is written: \bar comes back as \overline, and
// \expval with H and a as \mel**{a}{H}{a}, with a on both sides. The arguments of \overunderset
// are over, under and base, in that order. A \group around a single letter loses its braces.
test.each<[latex: string, command: string, args: string[], option?: string]>([
  ["\\dfrac{a}{b}", "\\dfrac", ["a", "b"]],
  ["\\underset{x}{y}", "\\underset", ["x", "y"]],
  ["\\underset{u}{\\overset{o}{b}}", "\\overunderset", ["o", "u", "b"]],
  ["\\sqrt[3]{x}", "\\sqrt", ["x"], "3"],
  ["\\prescript{a}{b}{}C", "\\prescript", ["a", "b", "C"]],
  ["a", "\\group", ["a"]],
  ["\\mathrel{a}", "\\mathrel", ["a"]],
  ["\\cancel{x}", "\\cancel", ["x"]],
  ["\\vec{x}", "\\vec", ["x"]],
  ["\\overline{x}", "\\bar", ["x"]],
  ["\\wideparen{x}", "\\wideparen", ["x"]],
  ["\\underparen{x}", "\\underparen", ["x"]],
  ["\\mathring{x}", "\\mathring", ["x"]],
  ["\\underbrace{x}", "\\underbrace", ["x"]],
  ["\\xrightarrow[n]{f}", "\\xrightarrow", ["f"], "n"],
  ["\\xmapsto{f}", "\\xmapsto", ["f"]],
  ["\\tallymark{7}", "\\tallymark", ["7"]],
  ["\\boxed-container{x}", "\\boxed-container", ["x"]],
  ["\\operatorname{grad}", "\\operatorname", ["grad"]],
  ["\\ket{a}", "\\ket", ["a"]],
  ["\\mel**{a}{H}{b}", "\\mel", ["a", "H", "b"]],
  ["\\mel**{a}{H}{a}", "\\expval", ["H", "a"]],
  ["$x$", "\\inline-math", ["x"]],
  ["$$x$$", "\\math-container", ["x"]],
])("reads what it writes: %s", (latex, command, args, option) => {
  const definition = symbolRegistry.getCustomSymbolComponent(command);
  // The optional argument goes before the required ones and is null when the row has none, so the
  // positions of the others don't shift.
  const read = definition?.toModel?.(
    command,
    option ? linesOf(option) : null,
    ...args.map(linesOf),
  );
  // The result may be one block, a list or nothing, and all three become a list here. Nothing read
  // gives an empty string, which fails since no row expects one.
  expect(writeLine([read ?? []].flat() as Block[], {})).toBe(latex);
});

// The operators are given with ^ first, yet the subscript is written first. A script without a
// base is written bare, as _{i}.
test("scripts and limits are read from their operators", () => {
  const scripts = scriptsFromLatex(
    { operator: "^", argument: "m" },
    { operator: "_", argument: "k" },
  );
  expect(write(["x", scripts])).toBe("x_{k}^{m}");
  expect(write([scriptsFromLatex({ operator: "_", argument: "i" })])).toBe("_{i}");
  // The sum takes its limits from the same script block that was written after x above, and keeps
  // the \nolimits it was given.
  const sum = symbolRegistry.getCustomSymbolComponent("\\sum") as IntegralLikeSc;
  expect(write([sum.fromLatex("\\nolimits", scripts)])).toBe("\\sum\\nolimits _{k}^{m}");
});

test("a brace has its label, and a big delimiter its side, from what LaTeX says", () => {
  const brace = symbolRegistry.getCustomSymbolComponent("\\underbrace") as BraceSc;
  // The index block that follows the brace becomes its label, and the result is spread because
  // fromLatex returns a list.
  expect(write([...brace.fromLatex(linesOf("x"), index("n"))])).toBe("\\underbrace{x}_{n}");
  const big = symbolRegistry.getCustomSymbolComponent("\\bigl") as BigDelimiterSc;
  const read = (...args: Parameters<BigDelimiterSc["fromLatex"]>) =>
    write([big.fromLatex(...args)]);
  expect(read("Big", "l", "\\{")).toBe("\\Bigl\\{");
  // The delimiter outweighs the side: \rceil can only close, so "l" still gives \biggr. A bar has
  // no side of its own, so the next check finds the given side kept, and the left one when there
  // is none.
  expect(read("bigg", "l", "\\rceil")).toBe("\\biggr\\rceil");
  expect([read("big", "r", "|"), read("big", undefined, "|")]).toEqual(["\\bigr|", "\\bigl|"]);
});

// Both arrows get the same headers map through the options. Its key is the plain arrow name
// without the x, so the second arrow adds no further entry, and the formula itself holds just the
// two commands.
test("arrows that LaTeX lacks are defined once", () => {
  const headers = new Map<string, string>();
  const arrows = () => composite("\\xleftrightarrows", { top: "f" });
  expect(write([arrows(), arrows()], { headers })).toBe("\\xleftrightarrows{f}".repeat(2));
  expect([...headers.keys()]).toEqual(["\\leftrightarrows"]);
  expect(headers.get("\\leftrightarrows")).toContain("{\\scriptstyle #2}");
});

test("an integral that the target doesn't know is named and leaves the formula readable", () => {
  const unsupported: string[] = [];
  const convertedInfo = { addUnSupportedLatex: (command: string) => unsupported.push(command) };
  // The cast is needed because only the two fields that matter for this case are filled in.
  const options = { mathType: "mathjax", convertedInfo } as unknown as ConvertOptions;
  const integral = composite("\\oiint", { from: "b", to: "a" });
  // The limits b and a are left out of the result, while the x after the integral is kept.
  expect(write([integral, "x"], options)).toBe("\\oiint x");
  expect(unsupported).toEqual(["\\oiint"]);
});

test("MathML keeps size and limits", () => {
  // Turns an editor into a single mi with the joined text of its first line. A missing editor and
  // an empty one both give an empty value, so a test can't tell them apart by the node alone.
  // Asking for another variant returns the same generator and changes nothing.
  const generator: MathmlGenerator = {
    generateEditor: (editor) => ({
      type: "mi",
      value: editor?.lines[0]?.blocks.map(({ text }) => text).join("") ?? "",
    }),
    withContextMathvariant: () => generator,
  };
  const toMathml = (block: CompositeBlock) =>
    symbolRegistry.getCustomSymbolComponent(block.text)?.toMathml?.(block, generator);
  const mi = (value: string) => ({ type: "mi", value });
  // The fraction is wrapped in an mstyle that turns display style off, which sets \tfrac apart
  // from a plain mfrac.
  expect(toMathml(composite("\\tfrac", { value: "1", sub1: "2" }))).toEqual({
    type: "mstyle",
    displaystyle: false,
    scriptlevel: "0",
    element: { type: "mfrac", numerator: mi("1"), denominator: mi("2") },
  });
  expect(toMathml(composite("\\check", { value: "x" }))).toEqual({
    type: "mover",
    accent: true,
    base: mi("x"),
    overscript: { type: "mo", value: "ˇ" },
  });
  // Without labels the arrow is a bare operator, with no mover or munder around it.
  expect(toMathml(composite("\\xmapsto", {}))).toEqual({ type: "mo", value: "↦" });
  // The brace is the inner munder and the label the outer one, so the label stands below the
  // brace. toMatchObject compares only the fields named here.
  expect(toMathml(composite("\\underbrace", { value: "x", sub1: "n" }))).toMatchObject({
    base: { type: "munder", base: mi("x"), underscript: { value: "⏟" } },
    underscript: mi("n"),
  });
  // No limits are given at all, so the operator stands alone. The integral below has an empty
  // lower limit and still keeps its place in a munderover, though LaTeX leaves such a limit out.
  expect(toMathml(composite("\\prod", {}))).toEqual({ type: "mo", value: "∏", largeop: true });
  expect(toMathml(composite("\\lim", { to: "x" }))).toHaveProperty("base", {
    type: "mo",
    value: "lim",
    movablelimit: true,
  });
  expect(toMathml(composite("\\int", { from: "b", to: "" }))).toMatchObject({
    type: "munderover",
    base: { value: "∫", movablelimit: true },
    overscript: mi("b"),
    underscript: mi(""),
  });
});

// Each row has the name in the model, the LaTeX with its spaces, and the character for MathML. A
// bare "(" counts as an opening one and gets \left. The two formats can differ: \right\angle is
// written as \right> but shown as ⟩, and the dot of \left. becomes an empty operator.
test.each([
  ["(", "\\left(", "("],
  ["{", "\\left\\{", "{"],
  ["\\right\\angle", "\\right>", "⟩"],
  ["\\left\\lceil", "\\left\\lceil ", "⌈"],
  ["\\right|", "\\right| ", "|"],
  ["\\right\\backslash", "\\right\\backslash ", "\\"],
  ["\\left.", "\\left. ", ""],
])("the delimiter %s has its names in LaTeX and MathML", (name, latex, value) => {
  const block = symbolRegistry.getModelByName(name) as SingleBlock;
  const definition = symbolRegistry.getCustomSymbolComponent(block.text);
  // The delimiter is written as if it were the first thing in its line.
  const position = { latexArray: [], blockIndex: 0, wrapBlocks: [] };
  expect(block).toMatchObject({ type: "single", text: name });
  expect(definition?.toLatex?.(block, {}, writer, position)).toBe(latex);
  const operator = { type: "mo", fence: true, value };
  const { toMathml } = definition ?? {};
  // No generator is passed, so this also holds the delimiters to producing their operator without
  // one.
  const generator = undefined as unknown as MathmlGenerator;
  // toMathml was taken off its definition above, so call has to supply the definition as this
  // again.
  expect(toMathml?.call(definition, block, generator)).toEqual(operator);
  // With ___normal set, the operator is the same but no longer grows with its content.
  const normal = { ...block, ___normal: true };
  expect(toMathml?.call(definition, normal, generator)).toEqual({ ...operator, stretchy: false });
});
