/*
 * Runs lines and LaTeX through the parsers and writers and compares the exact output, so blanks
 * and braces count too. Some tests build their lines by hand, others parse text first and write
 * out the result. They share one symbol registry, which must be filled before the first of them.
 */
import { beforeAll, expect, test } from "vitest";
import { docCompositeDefinitions } from "../doc-composites/docCompositeDefinitions.ts";
import { mathCompositeDefinitions } from "../math-composites/mathCompositeDefinitions.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type {
  Block,
  BlockStyle,
  CompositeBlock,
  LineModel,
  LineStyle,
} from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { LatexParser } from "./reading/LatexParser.ts";
import { TypedLatexParser } from "./reading/TypedLatexParser.ts";
import { bbcodeConverter } from "./writing/BbcodeConverter.ts";
import { fullLatexConverter } from "./writing/FullLatexConverter.ts";
import { MathmlTreeBuilder } from "./writing/MathmlTreeBuilder.ts";
import { mathmlElementGenerator } from "./writing/mathmlElementGenerator.ts";
import { plainTextLatexConverter } from "./writing/PlainTextLatexConverter.ts";

beforeAll(() => symbolRegistry.initAll([...mathCompositeDefinitions, ...docCompositeDefinitions]));

type Part = string | [string, BlockStyle];
const line = (parts: readonly Part[], style?: LineStyle): LineModel => ({
  ...modelFactory.createLineFromBlocks(
    parts.map((part): Block => {
      const [text, blockStyle] = typeof part === "string" ? [part] : part;
      return modelFactory.createTextBlock(text, blockStyle && { style: blockStyle });
    }),
  ),
  ...(style && { style }),
});

test("overlapping styles become nested groups", () => {
  const bold = { isBold: true };
  const both = { isBold: true, isItalic: true };
  const lines = [
    line([
      ["a", bold],
      ["b", bold],
      ["c", both],
      ["d", both],
      ["e", { isItalic: true }],
    ]),
    line([
      ["x", { isBold: false }],
      ["y", { color: "#000000", bgColor: "red" }],
    ]),
  ];
  // Bold spans a to d, so italic nests inside it for c and d; e is italic only and needs a group
  // of its own after bold closes. Switching bold off leaves bare braces around x, and the colours
  // of y leave no trace in this output.
  expect(fullLatexConverter.toLatex(lines, {})).toBe("\\textbf{ab\\textit{cd}}\\textit{e}\n\n{x}y");
});

// An expected undefined means that the text isn't read as a formula. Blanks depend on the dollars:
// "$2 a_1$" loses its blank, whereas the one in "2 a for" becomes a backslash and a blank. A
// script without braces takes one character, so x^12 is x to the 1, followed by 2.
test.each([
  ["x^2+1", "x^{2} +1"],
  ["$x_1$", "x_{1}"],
  ["\\frac12", "\\frac{1}{2}"],
  ["\\{1,2\\} ", "\\left\\{1,2\\right\\}"],
  ["100\\%", "100\\%"],
  ["a\\,b\\ ", "a\\, b\\ "],
  ["$2 a_1$", "2a_{1}"],
  ["x^2 y = 2 a for x>0", "x^{2} y=2\\ a\\ for\\ x >0"],
  ["see 1+1", undefined],
  ["x_1\nx_2", undefined],
  ["\\unheard x", undefined],
  ["1{,}000", "1{,}000"],
  ["\\mathbb R", "\\mathbb{R} "],
  ["x^12\\,y", "x^{1} 2\\, y"],
])("the formula that %s means", (text, expected) => {
  const lines = new TypedLatexParser().readTypedFormula(text);
  const latex = plainTextLatexConverter.toLatex(lines, { inMathExpression: true });
  expect(lines.length > 0 ? latex : undefined).toBe(expected);
});

test("the same lines as plain text and as BBCode", () => {
  const lines = [
    line(["Intro"], { listType: "section" }),
    line(["a_b & ", ["bold", { isBold: true }], ["big", { fontSize: "\\large" }]]),
    line(["one"], { listType: "order" }),
    line(["two"], { listType: "order", indentIndex: 1 }),
    line(["mid"], { align: "center" }),
    line(["end"]),
  ];
  expect(plainTextLatexConverter.toLatex(lines, {})).toBe(
    "Intro\na_b & boldbig\none\n  two\nmid\nend",
  );
  // Item two sits one level deeper, so its list opens inside the first and both close together
  // after it. The line break before [/center] stands in for the one between the lines, so "end"
  // follows directly.
  expect(bbcodeConverter.toLatex(lines, {})).toBe(
    [
      "[size=4][b]Intro[/b][/size]",
      "a_b & [b]bold[/b][size=3]big[/size]",
      "[list=1]\n[*] one\n[list=a]\n[*] two\n[/list]\n[/list]",
      "[center]mid\n[/center]end",
    ].join("\n"),
  );
});

test("items bring the numbers that LaTeX wouldn't give them", () => {
  const listType = ["a)", "1.", "[i]"];
  const lines = [
    line(["one"], { listType }),
    line(["two"], { listType }),
    line(["in it"], { listType, indentIndex: 1 }),
    line(["deeper"], { listType, indentIndex: 2 }),
    line([" "]),
    line(["first"], { listType: "order" }),
    line(["fifth"], { listType: "order", listItemResetIndex: 4 }),
    line(["more of it"], { listType: "order", listTypeSkip: true }),
    line(["sixth"], { listType: "order" }),
    line(["shown one level higher"], { listType: "order", indentIndex: 2 }),
  ];
  const latex = fullLatexConverter.toLatex(lines, {});
  const marks = latex.match(/(?<=\\item).*/g);
  // Labels appear where LaTeX's own count would differ: after "first" it would go on with 2, so
  // reset index 4 gives [5.], and the next item needs [6.]. Braces in [{[i]}] keep the inner
  // bracket from ending the label. The blank line and the skipped one yield no item.
  expect(marks).toEqual([
    ...["[a)] one", "[b)] two", "[1.] in it", "[{[i]}] deeper"],
    ...[" first", "[5.] fifth", "[6.] sixth", " shown one level higher"],
  ]);
  const [one, two] = new LatexParser().parse(latex);
  // Only "a)" survives the way back; the deeper levels return as "a.", "i." and "A.", not as the
  // "1." and "[i]" written.
  expect([one, two].map((item) => item?.style)).toEqual(
    Array(2).fill({ listType: ["a)", "a.", "i.", "A."] }),
  );
});

test("letters need Vietnamese fonts only in Vietnamese", () => {
  const lines = [line(["ẽ and ạ"]), line(["một bạn ở Việt Nam"])];
  // The choice isn't made for the whole document: ạ turns into \d{a} in the first line but stays
  // as it is in "bạn".
  expect(fullLatexConverter.toLatex(lines, {})).toBe("\\~{e} and \\d{a}\n\nmột bạn ở Việt Nam");
});

test("blanks of a formula keep its words apart", () => {
  const latex = fullLatexConverter.toLatex([line(["a b\tc"])], { inMathExpression: true });
  // TeX ignores plain blanks in math, so the space and the tab need commands.
  expect(latex).toBe("a\\ b\\quad c");
});

test("a composite that nobody defines stops the conversion", () => {
  const lines = [modelFactory.createLineFromBlock(modelFactory.createComposite("\\nothing"))];
  expect(() => fullLatexConverter.toLatex(lines, {})).toThrow("could not found composite");
});

// A lone letter in mi is italic by default in MathML, hence the mathvariant for the upright d,
// while the bold v becomes a character of its own.
test.each([
  ["x_1^2", "<msubsup><mi>x</mi><mn>1</mn><mn>2</mn></msubsup>"],
  ["a<3.5", "<mrow><mi>a</mi><mo>&lt;</mo><mn>3.5</mn></mrow>"],
  ["\\mathbf{v}-\\mathrm{d}", '<mrow><mi>𝐯</mi><mo>−</mo><mi mathvariant="normal">d</mi></mrow>'],
  [
    "\\begin{array}{l|c}a&b\\end{array}",
    '<mtable columnalign="left center" columnlines="solid"><mtr>' +
      '<mtd style="text-align:left"><mi>a</mi></mtd>' +
      '<mtd style="border-left:1px solid"><mi>b</mi></mtd></mtr></mtable>',
  ],
  [
    "\\left(\\frac{a}{b}\\right)^2",
    '<msup><mrow><mo fence="true">(</mo><mfrac><mi>a</mi><mi>b</mi></mfrac>' +
      '<mo fence="true">)</mo></mrow><mn>2</mn></msup>',
  ],
  [
    "\\sum_{i}^{n}",
    '<munderover><mo largeop="true" movablelimits="true">∑</mo><mi>i</mi><mi>n</mi></munderover>',
  ],
])("%s in MathML", (latex, mathml) => {
  const [area] = new LatexParser().parse(`$${latex}$`)[0]?.blocks ?? [];
  const root = new MathmlTreeBuilder().generateMath(area as CompositeBlock);
  expect(mathmlElementGenerator.generate(root).mathml).toBe(
    `<math xmlns="http://www.w3.org/1998/Math/MathML" display="inline">${mathml}</math>`,
  );
});
