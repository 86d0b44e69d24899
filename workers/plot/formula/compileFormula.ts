import type { PlotScope } from "../../../renderer/plot/worker/types.ts";
import type { Formula } from "./MathExpressionRewriter.ts";
import { restrictedMathInstance } from "./restrictedMathInstance.ts";

/** Takes the values of up to three variables. Comparisons give a boolean, which counts as 0 or 1. */
export type CompiledFormula = (a: number, b: number, c: number) => number;

export interface FormulaNames {
  /** Those that change from one evaluation to the next, in the order of the arguments. */
  readonly variables: string;
  readonly scope: PlotScope;
  /** Hears which piece of a function in pieces is in use. */
  readonly breakMark: (branch: number) => number;
}

/**
 * Makes nested functions of a formula: seven times as fast as the engine's own evaluation, and
 * nothing in them but arithmetic.
 */
export function compileFormula(formula: Formula, names: FormulaNames): CompiledFormula {
  switch (formula.type) {
    case "number": {
      const { value } = formula;
      return () => value;
    }
    case "symbol":
      return compileSymbol(formula.name, names);
    case "choice": {
      const [condition, yes, no] = formula.parts.map((part) => compileFormula(part, names)) as [
        CompiledFormula,
        CompiledFormula,
        CompiledFormula,
      ];
      return (a, b, c) => (condition(a, b, c) ? yes(a, b, c) : no(a, b, c));
    }
    case "call": {
      const args = formula.args.map((arg) => compileFormula(arg, names));
      return isSquare(formula)
        ? square(args[0] as CompiledFormula)
        : compileCall(formula.name, args, names);
    }
  }
}

function compileSymbol(name: string, { variables, scope }: FormulaNames): CompiledFormula {
  switch (variables.indexOf(name)) {
    case 0:
      return (a) => a;
    case 1:
      return (_, b) => b;
    case 2:
      return (_, __, c) => c;
  }
  const value = Object.hasOwn(scope, name) ? scope[name] : restrictedMathInstance.getConstant(name);
  if (typeof value !== "number") throw new Error(`Undefined symbol ${name}`);
  return () => value;
}

function compileCall(
  name: string,
  args: readonly CompiledFormula[],
  { breakMark }: FormulaNames,
): CompiledFormula {
  const [first, second] = args as readonly [CompiledFormula, CompiledFormula];
  const operator = args.length === 2 ? binaryOperators.get(name) : undefined;
  if (operator) return operator(first, second);
  const compute =
    name === "breakMark" ? breakMark : restrictedMathInstance.getFunction(name, args.length);
  switch (args.length) {
    case 1:
      return (a, b, c) => compute(first(a, b, c));
    case 2:
      return (a, b, c) => compute(first(a, b, c), second(a, b, c));
    default:
      return (a, b, c) => compute(...args.map((arg) => arg(a, b, c)));
  }
}

const isSquare = ({ name, args: [, exponent] }: Extract<Formula, { readonly type: "call" }>) =>
  name === "pow" && exponent?.type === "number" && exponent.value === 2;

/** Most powers are squares, and a product is much faster. */
function square(base: CompiledFormula): CompiledFormula {
  return (a, b, c) => {
    const value = base(a, b, c);
    return value * value;
  };
}

type Operator = (left: CompiledFormula, right: CompiledFormula) => CompiledFormula;

const binaryOperators: ReadonlyMap<string, Operator> = new Map(
  Object.entries<Operator>({
    add: (left, right) => (a, b, c) => left(a, b, c) + right(a, b, c),
    subtract: (left, right) => (a, b, c) => left(a, b, c) - right(a, b, c),
    multiply: (left, right) => (a, b, c) => left(a, b, c) * right(a, b, c),
    divide: (left, right) => (a, b, c) => left(a, b, c) / right(a, b, c),
    pow: (left, right) => (a, b, c) => left(a, b, c) ** right(a, b, c),
  }),
);
