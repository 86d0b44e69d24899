/*
 * Turns the formula strings in a template's values and nodes into nested arrays that begin with an
 * operator. `readPart` walks the data and hands strings to `readFormula`, which parses each
 * distinct one once. The parser is a recursive descent from the loosest binding to the tightest:
 * choice, binary operators, unary signs, power, operand. What it reads is joined by the builders
 * in `binaryOperators` and `functions`. Text that isn't wholly a formula throws, so fields with
 * plain text have to be kept away from it.
 */
import type { Expression, TemplateOperator } from "../../figures/types.ts";
import {
  divideExpr,
  equalsExpr,
  ifExpr,
  moduloExpr,
  multiplyExpr,
  opExpr,
  powerExpr,
  roundToDigitsExpr,
  subtractExpr,
} from "./expressions.ts";

/** What the templates write formulas with: a number or a text. */
export type Formula = number | string;

/**
 * Reads the formulas of a template's values and nodes, "160 + 76 * cos(theta)", into expressions.
 * A name alone is a formula, too; texts that aren't one (label keys, units) stay as they are.
 */
export function readFormulas<Part>(part: Part): Part {
  return readPart(part) as Part;
}

/**
 * Fields that hold plain text. A new one of that sort must be added here, or its content is
 * parsed: "m/s" would become a division, and "kg m" would throw.
 */
const textFields = new Set(["type", "key", "anchor", "append", "prefix", "text", "index"]);

function readPart(part: unknown): unknown {
  if (typeof part === "string") return readFormula(part);
  if (Array.isArray(part)) {
    const [first, ...operands] = part;
    // An array that begins with a listed operator is an expression already, and only its operands
    // are read. Others, such as points, are read item by item.
    return operators.has(first) ? [first, ...operands.map(readPart)] : part.map(readPart);
  }
  if (typeof part !== "object" || part === null) return part;
  return mapFields(part, (value, name) => {
    // Any name may be that of a value.
    if (name === "values") return mapFields(value as object, readPart);
    return textFields.has(name) ? value : readPart(value);
  });
}

const mapFields = (record: object, change: (value: unknown, name: string) => unknown) =>
  Object.fromEntries(Object.entries(record).map(([name, value]) => [name, change(value, name)]));

type Join = (a: Expression, b: Expression) => Expression;
type Call = (...operands: readonly Expression[]) => Expression;

/**
 * Right only for conditions that are exactly 0 or 1; a value of 3 would give -2.
 */
const not = (condition: Expression) => subtractExpr(1, condition);

/** a + b + c is one sum, as long as an expression may be. */
const chain =
  (operator: TemplateOperator): Join =>
  (a, b) =>
    Array.isArray(a) && a[0] === operator && a.length < 17
      ? opExpr(operator, ...a.slice(1), b)
      : opExpr(operator, a, b);

/** The loosest first. Conditions are 0 or 1, so "and" is a product and "or" the greater of both. */
const binaryOperators: readonly { readonly [symbol: string]: Join }[] = [
  { "||": chain("max") },
  { "&&": chain("*") },
  {
    "==": equalsExpr,
    "!=": (a, b) => not(equalsExpr(a, b)),
    "<": (a, b) => opExpr("<", a, b),
    ">": (a, b) => opExpr(">", a, b),
    "<=": (a, b) => opExpr(">=", b, a),
    ">=": (a, b) => opExpr(">=", a, b),
  },
  { "+": chain("+"), "-": subtractExpr },
  { "*": chain("*"), "/": divideExpr },
];

const plainFunctions = (
  "min max sin cos tan sqrt abs exp log floor atan2".split(" ") as TemplateOperator[]
).map((operator): [string, Call] => [operator, (...operands) => opExpr(operator, ...operands)]);

/**
 * The digits of `round` must be written as a number, because the power of ten is computed while
 * reading: round(b, 1) becomes round(b * 10) / 10. With one operand, `mod` divides by 1 and so
 * gives the fractional part.
 */
const functions: ReadonlyMap<string, Call> = new Map<string, Call>([
  ...plainFunctions,
  [
    "round",
    (a = 0, digits) => (digits ? roundToDigitsExpr(a, Number(digits)) : opExpr("round", a)),
  ],
  ["mod", (a = 0, m = 1) => moduloExpr(a, m)],
  ["pow", (base = 0, exponent = 1) => powerExpr(base, exponent)],
  ["log10", (a = 0) => divideExpr(opExpr("log", a), Math.LN10)],
  ["radians", (degrees = 0) => divideExpr(multiplyExpr(degrees, Math.PI), 180)],
  ["textLength", (label = "") => opExpr("text-length", label)],
  ["aqueousPh", (...operands) => opExpr("aqueous-ph", ...operands)],
]);

/**
 * Lists operators that would not survive being read as a formula: "+" alone would throw, and
 * "text-length" would become a subtraction. Word operators such as "max" or "if" need no entry,
 * since they read as names and come out unchanged.
 */
const operators: ReadonlySet<unknown> = new Set<TemplateOperator>([
  "+",
  "-",
  "*",
  "/",
  "<",
  ">",
  ">=",
  "==",
  "text-length",
  "aqueous-ph",
]);

/**
 * Two-character operators stand before single ones, or "<=" would be split. The sticky flag ends
 * the matching at the first character that fits no token, which the check at the end of
 * `parseFormula` relies on.
 */
const token = /\s*(\d+(?:\.\d+)?(?:e-?\d+)?|π|[a-z]\w*|&&|\|\||[=!<>]=|[-+*/^<>!?:,()])\s*/giy;

/** Three of four formulas were read before; a formula always means the same. */
const known = new Map<string, Expression>();

/**
 * Parts with the same formula share one expression array, so it must not be changed in place. A
 * formula that fails throws before it is stored.
 */
function readFormula(formula: string): Expression {
  const expression = known.get(formula) ?? parseFormula(formula);
  known.set(formula, expression);
  return expression;
}

/** Tokens are taken from the front. */
function parseFormula(formula: string): Expression {
  const tokens = Array.from(formula.matchAll(token), ([, text = ""]) => text);
  let place = 0;

  const fail = (): never => {
    throw new Error(`Not a formula: ${formula}`);
  };
  const take = (wanted: string): boolean => {
    if (tokens[place] !== wanted) return false;
    place++;
    return true;
  };
  const expect = (wanted: string) => take(wanted) || fail();

  // Both branches may be choices themselves, so `a ? b : c ? d : e` groups to the right.
  const readChoice = (): Expression => {
    const condition = readBinary(0);
    if (!take("?")) return condition;
    const then = readChoice();
    expect(":");
    return ifExpr(condition, then, readChoice());
  };

  // The level is an index into `binaryOperators`; past the last entry come the unary signs. Each
  // right operand is read one level tighter, and the loop joins to the left: `a - b - c / 2`
  // becomes (a - b) - (c / 2).
  const readBinary = (level: number): Expression => {
    const joins = binaryOperators[level];
    if (!joins) return readUnary();
    let result = readBinary(level + 1);
    for (;;) {
      const join = joins[tokens[place] ?? ""];
      if (!join) return result;
      place++;
      result = join(result, readBinary(level + 1));
    }
  };

  // Signs bind tighter than the binary operators but looser than a power: `-x^2` is -(x * x),
  // while `!a == b` compares 1 - a with b.
  const readUnary = (): Expression => {
    if (take("!")) return not(readUnary());
    if (!take("-")) return readPower();
    const operand = readUnary();
    // A negative number stays a plain number instead of becoming an operation.
    return typeof operand === "number" ? -operand : opExpr("-", operand);
  };

  const readPower = (): Expression => {
    const base = readOperand();
    if (!take("^")) return base;
    // The exponent must be a whole number written out, as the base is repeated that many times:
    // x^3 becomes x * x * x. This also holds for a negative base, unlike `pow`, which takes a
    // logarithm.
    return multiplyExpr(...Array<Expression>(Number(tokens[place++])).fill(base));
  };

  const readOperand = (): Expression => {
    const text = tokens[place++] ?? fail();
    if (text === "(") {
      const inner = readChoice();
      expect(")");
      return inner;
    }
    if (text === "π") return Math.PI;
    if (/^\d/.test(text)) return Number(text);
    if (!/^[a-z]/i.test(text)) return fail();
    // A name without a parenthesis stays a string. With one it is a call, which needs at least one
    // operand.
    if (!take("(")) return text;
    const operands = [readChoice()];
    while (take(",")) operands.push(readChoice());
    expect(")");
    // For an unknown name `fail` is called in place of the function, and it throws.
    return (functions.get(text) ?? fail)(...operands);
  };

  const result = readChoice();
  // Two checks are needed. For "a $ b" the tokens end after "a", so their text differs from the
  // formula; for "a b" the text matches, but the second token is never taken.
  const isWhole = tokens.join("") === formula.replace(/\s/g, "") && place === tokens.length;
  return isWhole ? result : fail();
}
