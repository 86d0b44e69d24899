/*
 * Checks the path from typed text or LaTeX to a plotted number: a model is built from the input,
 * `editorModelToExpression` writes it as text for the plot worker, and the worker's evaluator
 * computes it at one x. The tables compare results and not the text in between, so the writer and
 * the evaluator are tested as a pair. Formulas that can't be computed must throw, and the ends of
 * an interval are read separately by `readPlotNumber`.
 */
import { expect, test } from "vitest";
import { PlotExpressionEvaluator } from "../../workers/plot/formula/PlotExpressionEvaluator.ts";
import { LatexParser } from "../conversion/reading/LatexParser.ts";
import { mathCompositeDefinitions } from "../math-composites/mathCompositeDefinitions.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { editorModelToExpression } from "./editorModelToExpression.ts";
import { readPlotNumber } from "./settings/readPlotNumber.ts";

// Runs while the module loads, so the registry is filled before a test body looks up a symbol such
// as `\plot-cases`.
symbolRegistry.initAll(mathCompositeDefinitions);
const parser = new LatexParser();

/**
 * A string becomes the text of a one-line editor, while blocks are put into a line as they are.
 * The scope holds y = 3, so "xy" at 2 gives 6 and "x+2y(x)²" at 2 gives 2 + 2·3·4 = 26.
 */
function evaluate(content: string | readonly Block[], x: number): number {
  const model =
    typeof content === "string"
      ? modelFactory.createOneTextEditor(content)
      : modelFactory.createEditorWithSingleLineBlocks(content);
  const text = editorModelToExpression(model);
  // Failures of the conversion surface only here: `editorModelToExpression` catches them and
  // returns an `unreadable(…)` call as text, which the evaluator has to reject.
  return new PlotExpressionEvaluator("x", text, { y: 3 }).evaluate(x);
}

test.each([
  ["2x", 3, 6],
  ["xy", 2, 6],
  ["x+2y(x)²", 2, 26],
  ["x(x+1)", 2, 6],
  ["e^x", 1, Math.E],
  ["2πx", 1, 2 * Math.PI],
  ["sin 2x", 1, Math.sin(2)],
  ["xsin(x)", 1, Math.sin(1)],
  ["sin x cos x", 1, Math.sin(1) * Math.cos(1)],
  ["sin^2 x + 1", 1, Math.sin(1) ** 2 + 1],
  ["4 * sin(x) + 5 * cos(x/2)", 1, 4 * Math.sin(1) + 5 * Math.cos(0.5)],
  ["sin 30°", 0, 0.5],
  ["|x-|x||", -2, 4],
  ["2|x|", -2, 4],
  ["x²−1", 3, 8],
  ["max(x, 5)", 3, 5],
  ["log10(x)", 100, 2],
])("the text %s at %d is %d", (text, x, expected) => {
  // `toBeCloseTo` compares to two decimals by default, which absorbs the rounding of sines and
  // powers.
  expect(evaluate(text, x)).toBeCloseTo(expected);
});

// The cube root of -8 has to be -2, although it is written as a power with the exponent 1/(3), and
// a sine to the power -1 is the arcsine, not a reciprocal. The words beside the conditions are
// Spanish, so -3 takes the first piece (-6) and 3 the second (9).
test.each([
  ["\\frac{x+1}{2}x", 3, 6],
  ["\\sqrt[3]{x}", -8, -2],
  ["\\sin^{-1} x", 1, Math.PI / 2],
  ["\\sin^2 x\\cos x", 1, Math.sin(1) ** 2 * Math.cos(1)],
  ["\\log_2 x", 8, 3],
  ["\\left|x\\right|^2", -2, 4],
  ["\\lfloor x\\rfloor+\\left(x\\right)", 1.5, 2.5],
  ["e^{-x^2}", 1, 1 / Math.E],
  ["2\\cdot\\pi x", 1, 2 * Math.PI],
  ["\\arctan x", 1, Math.PI / 4],
  ["\\begin{cases}2x&\\text{si }x\\le0,\\\\x^2,&\\text{en otro caso.}\\end{cases}", -3, -6],
  ["\\begin{cases}2x&\\text{si }x\\le0,\\\\x^2,&\\text{en otro caso.}\\end{cases}", 3, 9],
])("the formula %s at %d is %d", (latex, x, expected) => {
  expect(evaluate(parser.parse(latex, "MathExpression")[0]?.blocks ?? [], x)).toBeCloseTo(expected);
});

test("a condition in words isn't passed over", () => {
  const latex = "\\begin{cases}x&\\text{if x is even}\\\\2x&\\text{if x is odd}\\end{cases}";
  const blocks = parser.parse(latex, "MathExpression")[0]?.blocks ?? [];
  expect(() => evaluate(blocks, 3)).toThrow();
});

test("a function in pieces has no value where none applies", () => {
  const info = symbolRegistry.getByName("\\plot-cases");
  const cases = info && symbolRegistry.getModelByInfo(info);
  // The registered model is used as a single block. At 2 and 1 it gives 5, and at 0 it gives -5.
  expect([2, 0, 1].map((x) => evaluate([cases as Block], x))).toEqual([5, -5, 5]);
});

test("the ends of an interval are typed as numbers or with π", async () => {
  const texts = ["-1.5", "0,5", "2pi", "4\\pi", "π/2", "1e3", "", "-", "x", "1,5,2"];
  // The first six texts are numbers, and a single comma counts as a decimal point, as in "0,5".
  // The last four, among them the empty text and "1,5,2" with its two commas, give undefined
  // instead of an error.
  expect(await Promise.all(texts.map(readPlotNumber))).toEqual([
    ...[-1.5, 0.5, 2 * Math.PI, 4 * Math.PI, Math.PI / 2, 1000],
    ...[undefined, undefined, undefined, undefined],
  ]);
});

test("what can't be computed is no expression", () => {
  const [line] = parser.parse("\\int_0^1 x", "MathExpression");
  expect(() => evaluate(line?.blocks ?? [], 1)).toThrow();
  const [turned] = parser.parse("\\begin{cases}x&\\text{unless }x>0\\end{cases}", "MathExpression");
  // The message has to name the word that wasn't understood, so the reason must survive its way
  // through the expression text.
  expect(() => evaluate(turned?.blocks ?? [], 1)).toThrow("unless");
});
