import { supportedMathNames } from "./supportedMathNames.ts";

/** All that a formula can be: nothing in it names code. Operators are calls like any other. */
export type Formula =
  | { readonly type: "number"; readonly value: number }
  | { readonly type: "symbol"; readonly name: string }
  | { readonly type: "call"; readonly name: string; readonly args: readonly Formula[] }
  | { readonly type: "choice"; readonly parts: readonly [Formula, Formula, Formula] };

/** The parser's tree, as far as formulas may use it. */
export type ParsedNode =
  | { readonly type: "ConstantNode"; readonly value: unknown }
  | { readonly type: "SymbolNode"; readonly name: string }
  | { readonly type: "ParenthesisNode"; readonly content: ParsedNode }
  | OperatorNode
  | FunctionNode
  | {
      readonly type: "ConditionalNode";
      readonly condition: ParsedNode;
      readonly trueExpr: ParsedNode;
      readonly falseExpr: ParsedNode;
    }
  | {
      readonly type: "RelationalNode";
      readonly conditionals: readonly string[];
      readonly params: readonly ParsedNode[];
    };

interface OperatorNode {
  readonly type: "OperatorNode";
  readonly fn: string;
  readonly args: readonly ParsedNode[];
  /** A product without a sign. */
  readonly implicit: boolean;
}

interface FunctionNode {
  readonly type: "FunctionNode";
  readonly fn: ParsedNode;
  readonly args: readonly ParsedNode[];
}

/**
 * Reads a formula as people mean it where the parser, made for programs, sees something else: xy is
 * a product, a(x+1) is one too, sin² x is a power of a sine, and the cube root of -8 is -2.
 */
export const MathExpressionRewriter = {
  process(node: ParsedNode): Formula {
    switch (node.type) {
      case "ConstantNode":
        if (typeof node.value !== "number") throw new Error(`Not a number: ${String(node.value)}`);
        return toNumber(node.value);
      case "SymbolNode":
        return product(splitName(node.name));
      case "ParenthesisNode":
        return process(node.content);
      case "OperatorNode":
        return readOperator(node);
      case "FunctionNode":
        return readCall(node);
      case "ConditionalNode":
        return {
          type: "choice",
          parts: [process(node.condition), process(node.trueExpr), process(node.falseExpr)],
        };
      case "RelationalNode":
        return readRelation(node.conditionals, node.params.map(process));
      default:
        throw new Error("Only formulas that give a number can be drawn");
    }
  },
};

const { process } = MathExpressionRewriter;

const toNumber = (value: number): Formula => ({ type: "number", value });
const call = (name: string, ...args: readonly Formula[]): Formula => ({ type: "call", name, args });
const product = (factors: readonly Formula[]): Formula =>
  factors.reduce((left, right) => call("multiply", left, right));

/** x2y is x times 2 times y. */
function splitName(name: string): readonly Formula[] {
  if (supportedMathNames.isSupportedVariableNames(name)) return [{ type: "symbol", name }];
  const pieces = name.match(/\d+\.?\d*|\.\d+|./gu) ?? [name];
  return pieces.map((piece) =>
    Number.isNaN(Number(piece)) ? { type: "symbol", name: piece } : toNumber(Number(piece)),
  );
}

function readOperator(node: OperatorNode): Formula {
  const { fn, args, implicit } = node;
  const [first, second] = args as readonly [ParsedNode, ParsedNode];
  if (implicit) return readImplicitProduct(node);
  if (fn === "pow") return applyToLast(first, (base) => raise(base, second));
  if (fn === "factorial") return applyToLast(first, (base) => call(fn, base));
  return call(fn, ...args.map(process));
}

/** In xy² and a(x+1)² only the last factor is raised. */
function applyToLast(node: ParsedNode, apply: (base: Formula) => Formula): Formula {
  const factors =
    node.type === "SymbolNode"
      ? splitName(node.name)
      : (readProductWithParentheses(node) ?? [process(node)]);
  return product([...factors.slice(0, -1), apply(factors.at(-1) as Formula)]);
}

/** Odd roots of negative numbers are real here; a power with a fraction for its exponent is not. */
function raise(base: Formula, exponent: ParsedNode): Formula {
  const fraction = withoutParentheses(exponent);
  if (fraction.type === "OperatorNode" && fraction.fn === "divide") {
    const [numerator, denominator] = fraction.args.map(readNonZero);
    if (numerator && denominator) {
      return call("safeNthRoot", call("pow", base, numerator), denominator);
    }
  }
  return call("pow", base, process(exponent));
}

const withoutParentheses = (node: ParsedNode): ParsedNode =>
  node.type === "ParenthesisNode" ? withoutParentheses(node.content) : node;

function readNonZero(node: ParsedNode): Formula | undefined {
  const constant = withoutParentheses(node);
  return constant.type === "ConstantNode" && constant.value ? process(constant) : undefined;
}

/** A call of a name that is no function is a product: a(x+1). */
function readProductWithParentheses(node: ParsedNode): readonly Formula[] | undefined {
  if (node.type !== "FunctionNode" || node.fn.type !== "SymbolNode") return undefined;
  const [argument] = node.args;
  if (!argument || node.args.length > 1 || isFunctionName(node.fn.name)) return undefined;
  return [...splitName(node.fn.name), process(argument)];
}

function readCall(node: FunctionNode): Formula {
  const [reason] = node.args;
  // The page couldn't read the formula, and says why.
  if (
    node.fn.type === "SymbolNode" &&
    node.fn.name === "unreadable" &&
    reason?.type === "ConstantNode"
  ) {
    throw new Error(String(reason.value));
  }
  const factors = readProductWithParentheses(node);
  if (factors) return product(factors);
  if (node.fn.type !== "SymbolNode") throw new Error("Only functions can be called");
  return call(node.fn.name, ...node.args.map(process));
}

const isFunctionName = (name: string) =>
  supportedMathNames.isSupported(name) && !supportedMathNames.isConstant(name);

/**
 * Functions without parentheses, as in 2 sin 3x cos² y. Each of them takes the numbers behind it and
 * the factor that follows them.
 */
function readImplicitProduct(node: OperatorNode): Formula {
  const nodes = listFactors(node);
  const factors: Formula[] = [];
  for (let index = 0; index < nodes.length; index++) {
    const factor = nodes[index] as ParsedNode;
    const name = readFunctionHead(factor);
    if (!name || index === nodes.length - 1) {
      factors.push(process(factor));
      continue;
    }
    const argument: Formula[] = [];
    do argument.push(process(nodes[++index] as ParsedNode));
    while (isNumeral(argument.at(-1)) && nodes[index + 1] && !isHead(nodes[index + 1]));
    const value = call(name, product(argument));
    factors.push(
      factor.type === "OperatorNode" ? raise(value, factor.args[1] as ParsedNode) : value,
    );
  }
  return product(factors);
}

const listFactors = (node: ParsedNode): readonly ParsedNode[] =>
  node.type === "OperatorNode" && node.implicit ? node.args.flatMap(listFactors) : [node];

/** The function's name in sin and in sin². */
function readFunctionHead(node: ParsedNode): string | undefined {
  if (node.type === "SymbolNode") return isFunctionName(node.name) ? node.name : undefined;
  const [base] = node.type === "OperatorNode" && node.fn === "pow" ? node.args : [];
  return base?.type === "SymbolNode" ? readFunctionHead(base) : undefined;
}

const isNumeral = (formula: Formula | undefined) =>
  formula?.type === "number" || (formula?.type === "symbol" && formula.name === "pi");

const isHead = (node: ParsedNode | undefined) => node && readFunctionHead(node) !== undefined;

/** 0 < x < 1 */
const readRelation = (relations: readonly string[], params: readonly Formula[]): Formula =>
  relations
    .map((name, index) => call(name, params[index] as Formula, params[index + 1] as Formula))
    .reduce((left, right) => call("and", left, right));
