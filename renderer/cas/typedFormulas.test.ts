// A formula means the same to a plot, to computer algebra and to the reader of the page. Each row is
// computed by both of them.
import { beforeAll, expect, test } from "vitest";
import { type CasConverter, createCasConverter } from "../../workers/cas/casConverter.ts";
import { math, power } from "../../workers/cas/mathFixture.ts";
import type { PythonRunner } from "../../workers/cas/PythonRunner.ts";
import { startPython } from "../../workers/cas/testPython.ts";
import { PlotExpressionEvaluator } from "../../workers/plot/formula/PlotExpressionEvaluator.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { editorModelToExpression } from "../plot/editorModelToExpression.ts";
import { describeCasFailure } from "./casFailure.ts";
import type { CasBlocks } from "./types.ts";

/**
 * Both are set once before the tests and shared by the rows.
 */
let converter: CasConverter;
let python: PythonRunner;

beforeAll(async () => {
  // No names from the editor's symbols are passed, so the rows rest on what the converter knows by
  // itself.
  converter = createCasConverter({ constantTextFuncs: [], symbolLatexNames: {} });
  // Starting Python may take long, hence the limit of two minutes below.
  python = await startPython();
}, 120_000);

const { E, PI, sin, cos, tan, atan, log, log10 } = Math;

/** Typed with x = 3, y = 5 and a = 2. "^" begins a raised box: a character, or what is in braces. */
const values: Readonly<Record<string, number>> = {
  // Numbers
  "1 000 + 1": 1001,
  "1 234 567.5x": 3703702.5,
  ".5x": 1.5,
  "3*-2": -6,
  "2--3": 5,
  "½+½": 1,
  "2.5e-3+1.5E3": 1500.0025,
  "2e-3": 2 * E - 3,
  "2½x": 7.5,

  // Powers, in boxes, as small digits and as plain text
  "2^x^2": 512,
  "2^{-x}^2": 2 ** -9,
  "(2^x)^2": 64,
  "x²−1": 8,
  "x⁻¹": 1 / 3,
  "ax^2": 18,
  "-x^2": -9,
  "3!^2": 36,
  "2x!": 12,
  "5!!": 15,
  "2^x2^x": 64,
  "x^2 3": 27,
  "(-8)^{1/3}": -2,

  // Products without a sign
  xy: 15,
  "x(x+1)": 12,
  "a/xy": 2 / 15,
  "x/2x": 0.5,
  "1/2x": 1.5,
  "1/2(x+1)": 2,
  "y/2(x+1)": 5 / 8,
  "1+5 % 2": 2,
  "12:4+x": 6,
  "2{x+(y-1)}": 14,

  // Absolute values
  "2|x-5|": 4,
  "|-3||2|": 6,
  "|x-|x-5||": 1,
  "sin(2|x|)": sin(6),
  "\\left|x-5\\right|^2": 4,
  "⌊x/2⌋+⌈x/2⌉": 3,

  // Names
  "sqrt(16)+cbrt(-8)": 2,
  "log10(1000)+log2(8)": 6,
  "ceil(2.1)+floor(2.1)": 5,
  "lcm(4,6)+gcd(6x,12)+max (x,y)": 23,
  "gcd(12,18,8)+lcm(2,x,4)": 14,
  "sign(-x)+square(x)+cube(x)": 35,
  "atan2(1,1)+asinh(0)+sinc(0)+erf(0)": PI / 4 + 1,
  "arsinh(0)+arctg(0)+Sin(0)+ctg(π/4)": 1,
  "arcsen(1)+senh(0)+tgh(0)+cotg(π/4)+cosec(π/2)": PI / 2 + 2,
  xsenx: 3 * sin(3),
  "cotg x+cotgx+arctgx": 2 / tan(3) + atan(3),
  "tg x+2tgx+tg^2 x": 3 * tan(3) + tan(3) ** 2,
  "Sin x+Cosx": sin(3) + cos(3),
  "xln(x)+lg x": 3 * log(3) + log10(3),
  "sin 30 deg": 0.5,
  "mod(7,x)+hypot(3,4)+round(2.5)": 9,
  "2pi x+πx": 9 * PI,
  "cos(60°)+cos(60 deg)": 1,
  "e^x": E ** 3,

  // Functions without brackets
  "sin x cos x": sin(3) * cos(3),
  "xsinx+cos2x": 3 * sin(3) + cos(6),
  "sin 2(x+1)": sin(8),
  "sin 2πx^2": sin(18 * PI),
  "sin^2 x + 1": sin(3) ** 2 + 1,
  "cos^{-1}(0)": PI / 2,
  "sin^{-2}(x)": sin(3) ** -2,
};

// The values settle how far a sign reaches: "1/2x" is (1/2)·3 = 1.5, but "x/2x" is 3/(2·3) = 0.5.
test.each(Object.entries(values))("%s is %d to plots and to SymPy", async (typed, expected) => {
  // Close means within 0.005, the default of two decimal places.
  expect(evaluate(typed)).toBeCloseTo(expected);
  const program = converter.toPythonCode({ type: "simplify", expr: toBlocks(typed) });
  // The generated program would simplify; this puts the numbers in instead. The searched line must
  // match the program's own to the letter, or `replace` changes nothing and x, y and a stay
  // letters.
  const [, log] = await python.run(
    program.replace(
      "expr = simplify(oriExpr)",
      () => "expr = N(oriExpr.subs({'x': 3, 'y': 5, 'a': 2}))",
    ),
  );
  // If the log has no such line, Number(undefined) is NaN and the row fails.
  expect(Number(/Output Expr Str: {2}(.*)/.exec(log)?.[1])).toBeCloseTo(expected);
});

// The second entry is a part of the message, so the rest of the wording may change. Compare "sin
// 2(x+1)" above, which has a value, with "sin x(x+1)" here, which is refused.
test.each([
  ["sin x(x+1)", "how far “sin” reaches"],
  ["sin x e^x", "how far “sin” reaches"],
  ["sin πx/2", "how far “sin” reaches"],
  ["log2x", "how far “log” reaches"],
  ["asinx", "Write “arcsin”"],
  ["|2|x|-1|", "which bars belong together"],
  ["x^10", "A number behind a power"],
  ["1.2.3", "A point stands"],
  ["(x+1)₂", "Only a letter can have a subscript"],
  ["x±1", "“±” can't be computed with"],
  ["x+5%", "“%” can't be computed with"],
  ["50%x", "“%” can't be computed with"],
])("%s is refused by both, since nobody knows its meaning", (typed, message) => {
  expect(() => evaluate(typed)).toThrow(message);
  // Stays empty if nothing is thrown, and then the last check fails, as no expected message is
  // empty.
  let failure = "";
  try {
    // Python isn't run: the refusal has to come while the program is being written.
    converter.toPythonCode({ type: "simplify", expr: toBlocks(typed) });
  } catch (error) {
    // What is compared is the summary made from the error, not the converter's raw message.
    failure = describeCasFailure((error as Error).message).summary;
  }
  expect(failure).toContain(message);
});

/**
 * Here x = 3 is the point of evaluation, while y and a are given as constants. The three numbers
 * must agree with those put into the SymPy program above.
 */
function evaluate(typed: string): number {
  const model = modelFactory.createEditorWithSingleLineBlocks(toBlocks(typed));
  return new PlotExpressionEvaluator("x", editorModelToExpression(model), { y: 5, a: 2 }).evaluate(
    3,
  );
}

/**
 * The group in the pattern makes `split` keep the raised boxes: "2^x^2" gives "2", "^x", "", "^2"
 * and "". Two boxes in a row are a tower, so this is 2^(3²) = 512. The `replace` strips "^" or
 * "^{" and "}", which turns "^{-1}" into "-1".
 */
const toBlocks = (typed: string): CasBlocks =>
  typed
    .split(/(\^\{[^}]*\}|\^.)/)
    .flatMap((part) =>
      part.startsWith("^") ? power(part.replace(/^\^\{?|\}$/g, "")) : math(part),
    );
