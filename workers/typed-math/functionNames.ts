import { supportedMathNames } from "../plot/formula/supportedMathNames.ts";
import { extraFuncNames } from "./extraFuncNames.ts";
import { sympyFunctionPaths } from "./sympyNames.ts";

/** Commands of the editor that neither a plot nor SymPy can compute. */
const unknownFunctions = ["dim", "inf", "deg", "ker", "hom", "Pr"];

const capitalize = (name: string): string => name.charAt(0).toUpperCase() + name.slice(1);

const inverses = (spelling: string, name: string): readonly (readonly [string, string])[] => [
  [`arc${spelling}`, `a${name}`],
  [`arc${spelling}h`, `a${name}h`],
  [`ar${spelling}h`, `a${name}h`],
];

const foreignNames = { sen: "sin", tg: "tan", ctg: "cot", cotg: "cot", cosec: "csc" };

/** What other countries and other keyboards call the usual functions. */
export const otherSpellings: ReadonlyMap<string, string> = new Map([
  ...["sin", "cos", "tan", "cot", "sec", "csc"].flatMap((name) => inverses(name, name)),
  ...Object.entries(foreignNames).flatMap(([spelling, name]) => [
    [spelling, name] as const,
    [`${spelling}h`, `${name}h`] as const,
    ...inverses(spelling, name),
  ]),
  ...["sin", "cos", "tan", "cot", "ln", "log", "exp", "sqrt", "max", "min", "abs"].map(
    (name) => [capitalize(name), name] as const,
  ),
]);

/** Every word that is a function wherever mathematics is typed, whoever computes it in the end: where
 * only some knew a name, the others would make a product of its letters. */
export const functionNames: ReadonlySet<string> = new Set([
  ...sympyFunctionPaths.keys(),
  ...supportedMathNames.functions,
  ...unknownFunctions,
  ...otherSpellings.keys(),
]);

/** Those that are also found behind other letters, as in "xsin(x)", the longest first. Short names may
 * well be variables, and rare ones, too. */
export const embeddedFunctionNames: readonly string[] = [
  ...sympyFunctionPaths.keys(),
  ...otherSpellings.keys(),
]
  .filter((name) => name.length > 2 && !extraFuncNames.includes(name))
  .sort((a, b) => b.length - a.length);
