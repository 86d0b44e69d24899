/*
 * Runs formulas through parser, rewriter and compiler together, checking the values, the error
 * messages, the time limit and the branch number. The time limit is state shared by the whole
 * module, so a test that sets one must lift it again.
 */
import { expect, test } from "vitest";
import { PlotExpressionEvaluator } from "./PlotExpressionEvaluator.ts";
import { samplingBudget } from "./samplingBudget.ts";

/**
 * The sampled x wins over the 5 in the scope, since variables are looked up first: x2y at 2 is
 * 2⋅2⋅3 = 12.
 */
const evaluate = (formula: string, x: number) =>
  new PlotExpressionEvaluator("x", formula, { a: 2, b: 3, y: 3, x: 5 }).evaluate(x);

test.each([
  ["xy", 2, 6],
  ["x2y", 2, 12],
  ["ax^2", 3, 18],
  ["2pi x", 1, 2 * Math.PI],
  ["pi x", 1, Math.PI],
  ["cos(180 deg)", 0, -1],
  ["sin x", 1, Math.sin(1)],
  ["sin^2 x", 1, Math.sin(1) ** 2],
  ["2 sin 2x cos x", 1, 2 * Math.sin(2) * Math.cos(1)],
  ["a(x+1)", 1, 4],
  ["ab(x+1)^2", 1, 24],
  ["x(x+1)-2", 3, 10],
  ["sin(a(x+1))", 1, Math.sin(4)],
  ["x^(((1)/(3)))", -8, -2],
  ["x^(2/3)", -8, 4],
  ["x^(1/2)", -4, Number.NaN],
  ["log(8, 2)", 0, 3],
  ["ln(x)", -1, Number.NaN],
  ["nthRoot(x, 4)", -1, Number.NaN],
  ["x!", -1.5, Number.NaN],
  ["0 < x < 2 ? max(x, 1, a) : NotANumber()", 1, 2],
  ["0 < x < 2 ? max(x, 1, a) : NotANumber()", 3, Number.NaN],
  ["x > 0", 3, 1],
  ["x == 3 ? 2 : x != 4", 3, 2],
  ["x == 3 ? 2 : x != 4", 5, 1],
])("%s at %d is %d", (formula, x, expected) => {
  // closeTo never matches NaN, whereas toEqual takes NaN as equal to itself.
  expect(evaluate(formula, x)).toEqual(
    Number.isNaN(expected) ? expected : expect.closeTo(expected),
  );
});

test.each([
  ["simplify(x)", "Function simplify is disabled"],
  ["eval(1)", "Undefined symbol v"],
  ["evaluate(1, 2)", "no function evaluate"],
  ["constructor(1, 2)", "no function constructor"],
  ["import({a: 1}, {})", "Only formulas"],
  ["f(x) = x", "Only formulas"],
  ['x["constructor"]', "Only formulas"],
  ["sin.constructor(x)", "Only"],
  ["parse(x, x)", "no function parse"],
  ["sin(x, x)", "no function sin of 2"],
  ["2 +", "Unexpected end of expression"],
])("%s is no formula", (formula, message) => {
  expect(() => evaluate(formula, 1)).toThrow(message);
});

test("formulas that never end are stopped", () => {
  const evaluator = new PlotExpressionEvaluator(
    "x",
    "combinations(1e15, 5e14) + isPrime(9999999967)",
  );
  // Starts after the constructor, which checks the deadline too. The combinations exceed their
  // limit and give NaN at once; the prime stays below its own and is really computed.
  samplingBudget.start(50);
  expect(() => {
    for (;;) evaluator.evaluate(1);
  }).toThrow("too long");
  // Otherwise the next evaluator would already throw when it is made.
  samplingBudget.start(Number.POSITIVE_INFINITY);
});

test("a change of pieces is noticed in a sum of two functions in pieces", () => {
  // breakMark adds 0 to the value but feeds the branch: marks 1 and 1 give 2, then 2⋅31 + 2 = 64;
  // marks 2 and 1 give 95.
  const pieces = (at: number) => `(x < ${at} ? 1 + breakMark(1) : 2 + breakMark(2))`;
  const evaluator = new PlotExpressionEvaluator("x", `${pieces(1)} + ${pieces(3)}`);
  const branches = [0, 0.5, 2, 2.5, 4].map((x) => {
    evaluator.evaluate(x);
    return evaluator.branch;
  });
  const [first, second, third] = new Set(branches);
  expect(branches).toEqual([first, first, second, second, third]);
});
