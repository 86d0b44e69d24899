import { supportedMathNames } from "../plot/formula/supportedMathNames.ts";
import { sympyFunctionPaths } from "./sympyNames.ts";

/** Of which neither a plot nor SymPy knows what they stand for. */
const unknownFunctions = ["dim", "inf", "deg", "ker", "hom", "Pr", "Var", "Cov", "Corr"];

/** What one country or another calls the circular functions. */
const circularSpellings = {
  ...{ sin: ["sin", "sen"], cos: ["cos"], tan: ["tan", "tg"] },
  ...{ cot: ["cot", "ctg", "cotg"], sec: ["sec"], csc: ["csc", "cosec"] },
};

const capitalize = (name: string): string => name.charAt(0).toUpperCase() + name.slice(1);

/** From each spelling to the usual name, for the functions that stand before their argument without
 * brackets, and behind other letters, as in "xsinx". */
export const elementaryFunctions: ReadonlyMap<string, string> = new Map([
  ...Object.entries(circularSpellings).flatMap(([name, spellings]) =>
    spellings.flatMap((spelling) => [
      [spelling, name] as const,
      [`${spelling}h`, `${name}h`] as const,
      [`arc${spelling}`, `a${name}`] as const,
      [`arc${spelling}h`, `a${name}h`] as const,
      [`ar${spelling}h`, `a${name}h`] as const,
    ]),
  ),
  ...["log", "lg", "ln", "exp", "sqrt", "cbrt"].map((name) => [name, name] as const),
  ...["sin", "cos", "tan", "cot", "ln", "log", "exp", "sqrt"].map(
    (name) => [capitalize(name), name] as const,
  ),
]);

/** What other countries and other keyboards call the usual functions. */
export const otherSpellings: ReadonlyMap<string, string> = new Map([
  ...elementaryFunctions,
  ...["max", "min", "abs"].map((name) => [capitalize(name), name] as const),
]);

/** Every word that is a function wherever mathematics is typed, whoever computes it in the end: where
 * only some knew a name, the others would make a product of its letters. */
export const functionNames: ReadonlySet<string> = new Set([
  ...sympyFunctionPaths.keys(),
  ...supportedMathNames.functions,
  ...unknownFunctions,
  ...otherSpellings.keys(),
]);

/** In a formula, "deg" is the sign of degrees. */
export const isFunctionName = (text: string): boolean => functionNames.has(text) && text !== "deg";
