import { supportedMathNames } from "../plot/formula/supportedMathNames.ts";
import { extraFuncNames } from "./extraFuncNames.ts";
import { sympyFunctionPaths } from "./sympyNames.ts";

/** Commands of the editor that neither a plot nor SymPy can compute. */
const unknownFunctions = ["dim", "inf", "deg", "ker", "hom", "Pr"];

/** Every word that is a function wherever mathematics is typed, whoever computes it in the end: where
 * only some knew a name, the others would make a product of its letters. */
export const functionNames: ReadonlySet<string> = new Set([
  ...sympyFunctionPaths.keys(),
  ...supportedMathNames.functions,
  ...unknownFunctions,
]);

/** Those that are also found behind other letters, as in "xsin(x)", the longest first. Short names may
 * well be variables, and rare ones, too. */
export const embeddedFunctionNames: readonly string[] = [...sympyFunctionPaths.keys()]
  .filter((name) => name.length > 2 && !extraFuncNames.includes(name))
  .sort((a, b) => b.length - a.length);
