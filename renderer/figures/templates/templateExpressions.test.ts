/*
 * Evaluates single expressions against a sample template and compares the outcome with a number
 * or, where the expected result is a string, with the message of the error thrown.
 */
import { expect, test } from "vitest";
import { sampleTemplate } from "../figureFixture.ts";
import type { Expression } from "../types.ts";
import { compileTemplateExpression } from "./templateExpressions.ts";

/**
 * The scope holds only a = 4, and every label reads "AB", hence the text length of 2 for "rod".
 */
const evaluate = (expression: unknown) =>
  compileTemplateExpression(sampleTemplate)(
    expression as Expression,
    new Map([["a", 4]]),
    { label: () => "AB" },
    () => {},
  );
const outside = "Invalid drawing template coordinate";

test.each<[unknown, number | string]>([
  [["-", 5], -5],
  [["-", 5, 2, 7], 3],
  [["+", 1, 2, "a"], 7],
  [["max", 1, "a", 2], 4],
  [["abs", -3], 3],
  [["round", -2.5], -2],
  [["atan2", 1, 0], Math.PI / 2],
  [["text-length", "rod"], 2],
  [["if", 0, ["/", 1, 0], 4], 4],
  [["aqueous-ph", 0.1, 0, 0], 1],
  [["aqueous-ph", 0, 0, 0], 7],
  [["aqueous-ph", 0.1, 0, 1e-5], 3],
  [["aqueous-ph", 11, 0, 0], "Invalid aqueous equilibrium concentrations"],
  [["/", 1, 0], outside],
  [["sqrt", -1], outside],
  [["log", 0], outside],
  [["*", 1e6, 1e6], outside],
  ["b", "Unknown drawing template value: b"],
  [["cbrt", 8], "Unsupported drawing template operator"],
])("%j", (expression, result) => {
  // One decimal allows a difference below 0.05; the weak acid needs it, as its pH is about 3.002.
  if (typeof result === "string") expect(() => evaluate(expression)).toThrow(new Error(result));
  else expect(evaluate(expression)).toBeCloseTo(result, 1);
});
