import type { DrawingTemplate, Expression, TemplateOperator } from "../types.ts";

/**
 * Names and their values where an expression stands. Recipes never hide a name, so one map serves a
 * whole figure: a loop only sets its names anew.
 */
type ValueScope = ReadonlyMap<string, number>;

export interface LabelTexts {
  /** The current text of a template's label. */
  readonly label: (key: string) => string;
}

/** `step` is called for every element that is evaluated, so that the caller can limit the work. */
export type EvaluateExpression = (
  expression: Expression,
  scope: ValueScope,
  context: LabelTexts,
  step: () => void,
) => number;

type Closure = (scope: ValueScope, context: LabelTexts, step: () => void) => number;

interface Operator {
  /** How many operands it takes at least and at most. */
  readonly operands: readonly [number, number];
  /** Of the operands' values. Absent for the two operators that don't evaluate every operand. */
  readonly apply?: (...values: number[]) => number;
}

const maxOperands = 16;

export const templateOperators: Readonly<Record<TemplateOperator, Operator>> = {
  "+": { operands: [1, maxOperands], apply: (...terms) => guard(sum(terms)) },
  "*": { operands: [1, maxOperands], apply: (...factors) => guard(multiply(factors)) },
  "-": { operands: [1, 2], apply: (a, b) => guard(b === undefined ? -a : a - b) },
  "/": { operands: [2, 2], apply: (a, b) => guard(a / b) },
  min: { operands: [1, maxOperands], apply: Math.min },
  max: { operands: [1, maxOperands], apply: Math.max },
  sin: { operands: [1, 1], apply: Math.sin },
  cos: { operands: [1, 1], apply: Math.cos },
  tan: { operands: [1, 1], apply: (a) => guard(Math.tan(a)) },
  sqrt: { operands: [1, 1], apply: (a) => guard(Math.sqrt(a)) },
  abs: { operands: [1, 1], apply: Math.abs },
  exp: { operands: [1, 1], apply: (a) => guard(Math.exp(a)) },
  log: { operands: [1, 1], apply: (a) => guard(Math.log(a)) },
  round: { operands: [1, 1], apply: Math.round },
  floor: { operands: [1, 1], apply: Math.floor },
  atan2: { operands: [2, 2], apply: Math.atan2 },
  "<": { operands: [2, 2], apply: (a, b) => Number(a < b) },
  ">": { operands: [2, 2], apply: (a, b) => Number(a > b) },
  ">=": { operands: [2, 2], apply: (a, b) => Number(a >= b) },
  "==": { operands: [2, 2], apply: (a, b) => Number(a === b) },
  "aqueous-ph": { operands: [3, 3], apply: getAqueousPh },
  if: { operands: [3, 3] },
  "text-length": { operands: [1, 1] },
};

export const isTemplateOperator = (name: string): name is TemplateOperator =>
  Object.hasOwn(templateOperators, name);

const evaluators = new WeakMap<DrawingTemplate, EvaluateExpression>();

/**
 * Evaluates the expressions of a template, each compiled once. The closures are kept as long as the
 * template; one that isn't frozen may change, so nothing is kept for it.
 */
export function compileTemplateExpression(template: DrawingTemplate): EvaluateExpression {
  const known = evaluators.get(template);
  if (known) return known;
  const evaluate = createEvaluator();
  if (Object.isFrozen(template)) evaluators.set(template, evaluate);
  return evaluate;
}

function createEvaluator(): EvaluateExpression {
  // Arrays by identity: the same array is the same expression.
  const closures = new Map<Expression, Closure>();
  const compile = (expression: Expression): Closure => {
    let closure = closures.get(expression);
    if (!closure) {
      closure = createClosure(expression, compile);
      closures.set(expression, closure);
    }
    return closure;
  };
  return (expression, scope, context, step) => compile(expression)(scope, context, step);
}

function createClosure(expression: Expression, compile: (part: Expression) => Closure): Closure {
  if (typeof expression === "number") {
    return (_scope, _context, step) => {
      step();
      return guard(expression);
    };
  }
  if (typeof expression === "string") {
    return (scope, _context, step) => {
      step();
      const value = scope.get(expression);
      if (value === undefined) throw new Error(`Unknown drawing template value: ${expression}`);
      return guard(value);
    };
  }
  const [operator, ...operands] = expression;
  if (operator === "text-length") {
    return (_scope, context, step) => {
      step();
      return context.label(String(operands[0])).length;
    };
  }
  const parts = operands.map(compile);
  if (operator === "if") return compileIf(parts);
  const apply = isTemplateOperator(operator) ? templateOperators[operator].apply : undefined;
  // What subtraction has beyond two operands doesn't count.
  return compileCall(apply, operator === "-" ? parts.slice(0, 2) : parts);
}

const compileIf =
  ([condition, then, otherwise]: readonly Closure[]): Closure =>
  (scope, context, step) => {
    step();
    const chosen = condition?.(scope, context, step) ? then : otherwise;
    return chosen?.(scope, context, step) ?? Number.NaN;
  };

/** Figures are evaluated while a slider moves; calls with one or two operands need no list. */
function compileCall(apply: Operator["apply"], parts: readonly Closure[]): Closure {
  if (!apply) {
    return (_scope, _context, step) => {
      step();
      throw new Error("Unsupported drawing template operator");
    };
  }
  const [first, second] = parts;
  if (first && parts.length === 1) {
    return (scope, context, step) => {
      step();
      return apply(first(scope, context, step));
    };
  }
  if (first && second && parts.length === 2) {
    return (scope, context, step) => {
      step();
      return apply(first(scope, context, step), second(scope, context, step));
    };
  }
  return (scope, context, step) => {
    step();
    return apply(...parts.map((part) => part(scope, context, step)));
  };
}

const largest = 1e9;

/** Everything beyond would be an infinite line or a hole in a path. */
function guard(value: number): number {
  if (Math.abs(value) <= largest) return value;
  throw new Error("Invalid drawing template coordinate");
}

const sum = (terms: readonly number[]) => terms.reduce((total, term) => total + term, 0);
const multiply = (factors: readonly number[]) =>
  factors.reduce((product, factor) => product * factor, 1);

const ionProductOfWater = 1e-14;

/**
 * The pH at 25 °C of a monoprotic acid partly neutralised by a strong base, in mol/L. With a
 * constant of 0 the acid is a strong one. The pH balances the charges, which fall with it.
 */
function getAqueousPh(acid: number, base: number, constant: number): number {
  const given = [acid, base, constant];
  if (!given.every((value) => value >= 0 && value <= 10)) {
    throw new Error("Invalid aqueous equilibrium concentrations");
  }
  let [low, high] = [-2, 16];
  for (let round = 0; round < 48; round++) {
    const middle = (low + high) / 2;
    const hydrogen = 10 ** -middle;
    const dissociated = constant === 0 ? acid : (acid * constant) / (constant + hydrogen);
    const balance = hydrogen + base - ionProductOfWater / hydrogen - dissociated;
    if (balance > 0) low = middle;
    else high = middle;
  }
  return (low + high) / 2;
}
