/*
 * Pins down how formulas become nested expressions: precedence and grouping, which texts are
 * refused, and which fields of a node are left alone.
 */
import { expect, it } from "vitest";
import { readFormulas } from "./formulas.ts";

// Some results are rewritten on the way: `b <= 1` turns into `1 >= b`, `!c` into `1 - c`, and a
// square into a product of its base with itself.
it.each([
  ["x", "x"],
  ["-12.5", -12.5],
  ["2 * x + 3 * y + 1", ["+", ["*", 2, "x"], ["*", 3, "y"], 1]],
  ["a - b - c / 2", ["-", ["-", "a", "b"], ["/", "c", 2]]],
  ["-(a + b)^2", ["-", ["*", ["+", "a", "b"], ["+", "a", "b"]]]],
  ["a > 0 && b <= 1 || !c", ["max", ["*", [">", "a", 0], [">=", 1, "b"]], ["-", 1, "c"]]],
  ["a < 0 ? -1 : a == 0 ? 0 : 1", ["if", ["<", "a", 0], -1, ["if", ["==", "a", 0], 0, 1]]],
  ["min(a, round(b, 1), π)", ["min", "a", ["/", ["round", ["*", "b", 10]], 10], Math.PI]],
  ["textLength(caption)", ["text-length", "caption"]],
])("reads %s", (formula, expression) => {
  expect(readFormulas(formula)).toEqual(expression);
});

// These fail at different points: "sine" is no known function, "a b" leaves a token over, and "$"
// and a single "=" are no tokens at all.
it.each(["", "a b", "a +", "(a", "sine(a)", "a $ b", "a = b"])("refuses %j", (formula) => {
  expect(() => readFormulas(formula)).toThrow(`Not a formula: ${formula}`);
});

it("reads what is a formula in a node, and leaves the rest", () => {
  const node = { type: "text", value: "a + 1", append: " a + 1", at: ["x * 2", ["max", "x/2", 1]] };
  expect(readFormulas(node)).toEqual({
    ...node,
    value: ["+", "a", 1],
    at: [
      ["*", "x", 2],
      ["max", ["/", "x", 2], 1],
    ],
  });
});
