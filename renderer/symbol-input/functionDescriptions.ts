/*
 * Supplies the symbols offered for the expression of a function plot. A fixed list gives their
 * names and order, and the symbol registry gives the entries themselves. Where a row has its own
 * description, that replaces the general one in a copy of the entry.
 */
import { logService } from "../model/environment/logService.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";

/** What the expression of a function plot may use. A row without a description keeps the one that
 * the symbol has everywhere. */
const rows: readonly (readonly [name: string, description?: string])[] = [
  ["\\sqrt"],
  ["\\frac"],
  ["\\dfrac"],
  ["\\power"],
  ["\\plot-cases"],
  ["\\abs", "the absolute value of a number, ex: abs(3-x)"],
  ["\\acos", "arccosine (in radians) of the given number if it's between -1 and 1, ex: acos(0.5)"],
  ["\\asin", "arcsine (in radians) of the given number if it's between -1 and 1, ex: asin(0.5) "],
  ["\\atan", "arctangent (in radians) of the given number, ex: atan(2x)"],
  ["\\cos", "cosine of the given number (radians), ex: cos(x𝜋)"],
  ["\\cosec", "cosecant of given number (in radians), ex: cosec(x𝜋)"],
  ["\\sec", "secant of given number (in radians), ex: sec(x𝜋)"],
  ["\\cosh", "hyperbolic cosine of the given number, ex: cosh(2x)"],
  ["\\cot", "cotangent of given number (in radians),ex: cot(x𝜋) "],
  ["\\ln", "natural (e) logarithm of a number, ex: ln(10)"],
  ["\\log10", "logarithm to the base 10, ex: log10(10)"],
  ["\\log2", "logarithm to the base 2, ex: log2(10)"],
  ["\\max", "maximum value from numbers, ex: max(10,x,2x,...)"],
  ["\\min", "minimum value from numbers, ex: min(10,x,2x,...)"],
  ["\\sin", "sin of the given number (radians), ex: sin(x𝜋)"],
  ["\\sinh", "hyperbolic sin of the given number, ex: sinh(2x)"],
  ["\\tan", "tangent of the given number, ex: ran(1)"],
  ["\\tanh", "hyperbolic tangent of the given number, ex: tanh(1)"],
  ["\\floor-pair", "the largest integer less than or equal to a given number, ex: ⌊x⌋"],
  ["\\floor", "the largest integer less than or equal to a given number, ex: floor(x)"],
  ["\\ceil-pair", "smallest integer greater than or equal to a given number, ex: ⌈x⌉"],
  ["\\ceil-fun", "smallest integer greater than or equal to a given number, ex: ceil(x)"],
  ["\\vert-pair", "the absolute value of a number, ex: |3-x|"],
  ["\\times"],
  ["\\plus"],
  ["\\minus"],
  ["\\slash"],
  ["\\percent", "remainder operator. ex: 5 % 2 = 1"],
  ["\\exclam", "factorials, ex: 6! = 720"],
  ["\\ast"],
  ["\\caret", "power, ex: 2^3 = 8"],
  ["\\ampersand"],
  ["\\vert"],
  ["\\degree", "convert degrees to radians, ex: sin(60°) or 2sin(2x-60°)"],
  ["\\pi"],
];

/**
 * The registry is asked at each call and not on loading, so this module may be imported before the
 * registry is filled. The call itself has to come after that.
 */
export const functionDescriptions = {
  // The result keeps the order of the rows.
  getSourceForPlotFunction: (): readonly SymbolInfo[] =>
    rows.flatMap(([name, description]) => {
      // A name the registry doesn't know costs only its own row: it is logged, and the empty array
      // makes flatMap leave it out.
      const info = symbolRegistry.getByName(name);
      if (!info) logService.warn(`missing: ${name}`);
      // The spread makes a new object, because the registry's entry is shared and has to keep its
      // description for other uses. Rows without a description, such as "\\pi", pass on the
      // registry's own object, so callers mustn't change what they get.
      return info ? [description ? { ...info, description } : info] : [];
    }),
};
