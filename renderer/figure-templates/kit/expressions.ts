import type { Expression, TemplateOperator } from "../../figures/types.ts";

// Joins expressions. Within a template a formula says the same and reads better ("x + 2 * r");
// these are for builders that are given expressions, whatever form they have.

export const opExpr = (
  operator: TemplateOperator,
  ...operands: readonly Expression[]
): Expression => [operator, ...operands];

export const addExpr = (...terms: readonly Expression[]) => opExpr("+", ...terms);
export const subtractExpr = (a: Expression, b: Expression) => opExpr("-", a, b);
export const multiplyExpr = (...factors: readonly Expression[]) => opExpr("*", ...factors);
export const divideExpr = (a: Expression, b: Expression) => opExpr("/", a, b);
/** a^b for a positive a. */
export const powerExpr = (a: Expression, b: Expression) =>
  opExpr("exp", multiplyExpr(b, opExpr("log", a)));
/** Conditions are 1 or 0; any value but 0 holds. */
export const equalsExpr = (a: Expression, b: Expression) => opExpr("==", a, b);
export const ifExpr = (condition: Expression, then: Expression, otherwise: Expression) =>
  opExpr("if", condition, then, otherwise);

/** Answers are shown rounded, or they would end in the noise of floating point. */
export function roundToDigitsExpr(a: Expression, digits = 2): Expression {
  const power = 10 ** digits;
  return divideExpr(opExpr("round", multiplyExpr(a, power)), power);
}

/** The remainder of a division by a positive m, never negative. */
export const moduloExpr = (a: Expression, m: Expression) =>
  subtractExpr(a, multiplyExpr(m, opExpr("floor", divideExpr(a, m))));

/** The parameter "angle", which is in degrees, in radians. */
export const angleRadiansExpr = divideExpr(multiplyExpr("angle", Math.PI), 180);
