import {
  abs,
  acos,
  acosh,
  acot,
  acoth,
  acsc,
  acsch,
  add,
  and,
  asec,
  asech,
  asin,
  asinh,
  atan,
  atan2,
  atanh,
  bellNumbers,
  bitAnd,
  bitNot,
  bitOr,
  bitXor,
  catalan,
  cbrt,
  ceil,
  combinations,
  compare,
  composition,
  cos,
  cosh,
  cot,
  coth,
  csc,
  csch,
  cube,
  divide,
  equal,
  erf,
  exp,
  expm1,
  fix,
  floor,
  gamma,
  gcd,
  hypot,
  isPrime,
  larger,
  largerEq,
  lcm,
  leftShift,
  log1p,
  log2,
  log10,
  mad,
  max,
  mean,
  median,
  min,
  mod,
  mode,
  multinomial,
  multiply,
  norm,
  not,
  nthRoot,
  or,
  parse,
  permutations,
  pow,
  prod,
  random,
  randomInt,
  rightArithShift,
  rightLogShift,
  round,
  sec,
  sech,
  sign,
  sin,
  sinh,
  smaller,
  smallerEq,
  sqrt,
  square,
  std,
  stirlingS2,
  subtract,
  sum,
  tan,
  tanh,
  unaryMinus,
  unaryPlus,
  unequal,
  variance,
  xor,
} from "mathjs/number";
import type { ParsedNode } from "./MathExpressionRewriter.ts";
import { samplingBudget } from "./samplingBudget.ts";

type NumberFunction = (...args: number[]) => number;

/** The engine's functions look for the kind of their arguments; behind each kind stands a faster one. */
type EngineFunction = NumberFunction & {
  readonly signatures: Readonly<Partial<Record<string, NumberFunction>>>;
};

// Names come from formulas. They are looked up in maps, since a record has names of its own, such as
// "constructor".
const tableOf = <Value>(record: Readonly<Record<string, unknown>>) =>
  new Map(Object.entries(record)) as ReadonlyMap<string, Value>;

const disabled = new Set(["createUnit", "eval", "simplify", "derivative"]);

const engineFunctions = tableOf<EngineFunction>({
  ...{ unaryMinus, unaryPlus, add, subtract, multiply, divide, pow, mod, abs, norm, sign },
  ...{ sqrt, cbrt, nthRoot, square, cube, exp, expm1, log10, log2, log1p },
  ...{ ceil, fix, floor, round, gcd, lcm, gamma, erf, random, randomInt },
  ...{ sin, cos, tan, cot, sec, csc, sinh, cosh, tanh, coth, sech, csch, atan2 },
  ...{ asin, acos, atan, acot, asec, acsc, asinh, acosh, atanh, acoth, asech, acsch },
  ...{ and, or, xor, not, bitAnd, bitOr, bitXor, bitNot },
  ...{ leftShift, rightArithShift, rightLogShift },
  ...{ equal, unequal, smaller, smallerEq, larger, largerEq, compare, equalScalar: equal },
  ...{ addScalar: add, multiplyScalar: multiply, divideScalar: divide },
});

const ofSeveral =
  (compute: NumberFunction): NumberFunction =>
  (...args) =>
    args.reduce((left, right) => compute(left, right));

/** Of any number of arguments. */
const listFunctions = tableOf<NumberFunction>({
  ...{ gcd: ofSeveral(gcd), lcm: ofSeveral(lcm) },
  ...{ hypot, max, min, sum, prod, mean, median, mode, mad, variance, std, multinomial },
});

/** They count up to their argument. Beyond these numbers they would run for ages, most of them only
 * to find that the result is too large. */
const countingFunctions = tableOf<readonly [EngineFunction, limit: number]>({
  combinations: [combinations, 1e4],
  permutations: [permutations, 1e4],
  composition: [composition, 1e4],
  catalan: [catalan, 1000],
  stirlingS2: [stirlingS2, 300],
  bellNumbers: [bellNumbers, 300],
  isPrime: [isPrime, 1e10],
});

/** By name and number of arguments. The engine's ways to round take a hundred times as long. */
const ownFunctions = tableOf<NumberFunction>({
  "NotANumber/0": () => Number.NaN,
  "floor/1": Math.floor,
  "ceil/1": Math.ceil,
  "fix/1": Math.trunc,
  "round/1": (x: number) => Math.sign(x) * Math.round(Math.abs(x)),
  "sinc/1": (x: number) => (x === 0 ? 1 : Math.sin(x) / x),
  "ln/1": Math.log,
  "log/1": Math.log,
  "log/2": (x: number, base: number) => Math.log(x) / Math.log(base),
  "factorial/1": (x: number) => (x < 0 ? Number.NaN : gamma(x + 1)),
  // 5!! is 5⋅3⋅1, and this the smooth curve through such points.
  "factorial2/1": (x: number) =>
    2 ** (x / 2) * gamma(x / 2 + 1) * (2 / Math.PI) ** ((1 - Math.cos(Math.PI * x)) / 4),
  "safeNthRoot/2": nthRoot,
});

const constants = tableOf<number>({
  deg: Math.PI / 180,
  pi: Math.PI,
  π: Math.PI,
  e: Math.E,
  E: Math.E,
});

const longestFormula = 20_000;

/**
 * The expression engine, as far as a formula can reach it: its parser, and those of its functions
 * that make a number of numbers. Whatever else it offers, such as to run a text, has no name here.
 * Some functions throw where they have no value.
 */
export const restrictedMathInstance = {
  parse(text: string): ParsedNode {
    if (text.length > longestFormula) throw new Error("The formula is too long");
    return parse(text) as unknown as ParsedNode;
  },

  getConstant: (name: string): number | undefined => constants.get(name),

  getFunction(name: string, argumentCount: number): NumberFunction {
    if (disabled.has(name)) throw new Error(`Function ${name} is disabled`);
    const found =
      ownFunctions.get(`${name}/${argumentCount}`) ?? findEngineFunction(name, argumentCount);
    if (!found) throw new Error(`There is no function ${name} of ${argumentCount} arguments`);
    return found;
  },
};

function findEngineFunction(name: string, argumentCount: number): NumberFunction | undefined {
  const kindsOf = (kind: string) => Array(argumentCount).fill(kind).join(",");
  const kinds = kindsOf("number");
  const [counting, limit = 0] = countingFunctions.get(name) ?? [];
  const compute = counting?.signatures[kinds];
  if (compute) {
    return (...args) => {
      samplingBudget.check();
      return args.some((arg) => Math.abs(arg) > limit) ? Number.NaN : compute(...args);
    };
  }
  return (
    engineFunctions.get(name)?.signatures[kinds] ??
    // "equal" takes everything.
    engineFunctions.get(name)?.signatures[kindsOf("any")] ??
    (argumentCount > 0 ? listFunctions.get(name) : undefined)
  );
}
