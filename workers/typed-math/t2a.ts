import { graphemeText } from "../../renderer/model/records/graphemeText.ts";
import { astContainer } from "./astContainer.ts";
import { isCloseBracket, isLetterList, isOpenBracket } from "./bracketTokens.ts";
import { joinDegreeSigns } from "./degreeSigns.ts";
import { joinTypedDerivatives, moveDerivedValues } from "./differentials.ts";
import { isFunctionName } from "./functionNames.ts";
import {
  isPowerIndex,
  parseFunction,
  parseUnknownFunction,
  startsArgument,
} from "./functionParser.ts";
import { readRecurringDecimals } from "./recurringDecimals.ts";
import { symbolUtils } from "./symbolUtils.ts";
import { letterFunctionNames, sympyConstantNames } from "./sympyNames.ts";
import { TokenStream } from "./TokenStream.ts";
import { timesInserter } from "./timesInserter.ts";
import { genericFunction, group, variable } from "./treeNodes.ts";
import {
  findCalledFunction,
  isCertainName,
  isPlainFunction,
  splitTypedFunctions,
} from "./typedFunctions.ts";
import { raiseTypedPowers } from "./typedPowers.ts";
import type {
  CasNode,
  CasToken,
  CasTokens,
  CasTree,
  FuncNode,
  InfixOperator,
  RelationOperator,
  SymbolMap,
  VariableNode,
} from "./types.ts";

type PowerIndexToken = Extract<CasToken, { readonly groupType: "power-index" }>;
type IsEnd = (next: CasToken, nodes: readonly CasNode[]) => boolean;

/** What only several tokens say together, in this order. */
const readings: readonly ((tokens: CasTokens) => CasTokens)[] = [
  ...[raiseTypedPowers, readRecurringDecimals, joinDegreeSigns, moveDerivedValues],
  ...[joinTypedDerivatives, splitTypedFunctions],
];

/** Documents come from strangers, and nobody types as much. */
const longestList = 5000;

/** Builds the expression tree of a token list. What can be meant in two ways is refused. */
export class TreeBuilder {
  private readonly hasUnknownFunctions: boolean;
  private symbolOverrides: ReadonlySet<string> = new Set();
  private functionLetters: ReadonlySet<string> = new Set();

  /** Where only numbers are computed, the f of f(x) can be nothing but a factor. */
  constructor({ hasUnknownFunctions = true } = {}) {
    this.hasUnknownFunctions = hasUnknownFunctions;
  }

  /** Names that are variables for now, even where they name a constant. */
  setSymbolOverrides(names: ReadonlySet<string> = new Set()) {
    this.symbolOverrides = names;
  }

  /** Letters that are functions for now, whatever stands in the brackets behind them. */
  setFunctionLetters(names: ReadonlySet<string>) {
    this.functionLetters = names;
  }

  toAst(tokens: CasTokens): CasTree {
    return timesInserter.insertTimes(this.parseTokens(tokens));
  }

  extractAllVarNames(tree: CasTree): SymbolMap {
    return symbolUtils.extractAllVarNames(tree, this.symbolOverrides);
  }

  // For the parsers of containers and functions

  /** Still without the products that the mathematics leaves out. */
  parseTokens(tokens: CasTokens): CasTree {
    if (tokens.length > longestList) throw new Error("The formula is too long");
    // "max (x, 2)"
    const signs = tokens.filter(
      ({ type }, index) => type !== "space-token" || !isOpenBracket(tokens[index + 1]),
    );
    const stream = new TokenStream(
      readings.reduce<CasTokens>((read, reading) => reading(read), signs),
    );
    return { symbols: this.parseNodes(stream, () => false) };
  }

  /** Reads on until the next token is an end, which stays, or nothing follows. */
  parseNodes(stream: TokenStream, isEnd: IsEnd): readonly CasNode[] {
    let nodes: readonly CasNode[] = [];
    for (;;) {
      const next = stream.peekNextToken();
      if (!next || isEnd(next, nodes)) return nodes;
      stream.advanceToken();
      nodes = this.parseInto(nodes, next, stream);
    }
  }

  /** Scripts change what stands before them; everything else is put behind it. */
  parseInto(nodes: readonly CasNode[], token: CasToken, stream: TokenStream): readonly CasNode[] {
    if (token.type === "container-token" && token.groupType === "power-index") {
      return this.parseScripts(nodes, token, stream);
    }
    if (token.type === "factorial-token") {
      const isDouble = stream.peekNextToken()?.type === "factorial-token";
      if (isDouble) stream.advanceToken();
      return applyFactorial(nodes, isDouble);
    }
    if (token.type === "bar-token") {
      const isUnclear = endsWithOperand(nodes) && hasAbsoluteValueBefore(nodes);
      if (isUnclear) throw new Error("Unclear bars");
      return [...nodes, this.parseAbsoluteValue(stream)];
    }
    const isWord = token.type === "name-token" || token.type === "text-token";
    const operator = isWord && endsWithOperand(nodes) && wordOperators.get(token.text);
    if (operator) return [...nodes, { type: "infix-func-symbol", kind: "leaf", op: operator }];
    const last = nodes.at(-1);
    if (token.type === "number-token" && isPower(last) && !isApart(stream)) {
      throw new Error("Unclear power");
    }
    if (token.type === "container-token" && isMixedNumber(last, token)) {
      throw new Error("Unclear mixed number");
    }
    return [...nodes, ...this.parse(token, stream)];
  }

  private parse(token: CasToken, stream: TokenStream): readonly CasNode[] {
    switch (token.type) {
      case "number-token": {
        const type = token.text.includes(".") ? "float-symbol" : "number-symbol";
        return [{ type, kind: "leaf", value: token.text }];
      }
      case "op-token":
        if (!isArithmeticOperator(token.op) || (token.op === "%" && !isRemainder(stream))) {
          throw new Error(`Unsupported operation:${token.op}`);
        }
        return [{ type: "op-symbol", kind: "leaf", op: token.op === ":" ? "/" : token.op }];
      case "relation-token":
        return [{ type: "relation-symbol", kind: "leaf", op: normalizeRelationOp(token.op) }];
      case "infix-func-token":
        return [{ type: "infix-func-symbol", kind: "leaf", op: token.op }];
      case "text-token":
        return token.isUpright && isUnit(token.text, stream)
          ? [variable(`"${token.text}"`)]
          : this.parseText(token.text, stream);
      case "encoded-var-token":
        // No derivative of f is known here, nor is f′ a factor.
        if (isLetterList(stream.peekGroup() ?? [])) {
          throw new Error(`Unclear product:${token.name.replace(/prime/g, "′")}(…)`);
        }
        return [variable(token.name)];
      case "name-token":
        return [parseFunction(token.text, stream, this)];
      case "container-token":
        return astContainer.parse(token, stream, this);
      case "bracket-token":
        if (token.state === "close") throw new Error("Umatched bracket found");
        return [token.text === "{" ? this.parseSet(stream) : this.parseGroup(stream)];
      case "space-token":
        return [];
      case "bar-token":
      case "coma-token":
      case "factorial-token":
        throw new Error("Unsupported Token");
    }
  }

  private parseText(text: string, stream: TokenStream): readonly CasNode[] {
    if (text === "deg") return [variable("°")];
    const isConstant = sympyConstantNames.has(text) && !this.symbolOverrides.has(text);
    const isLetter = /^.$/u.test(text);
    if (isConstant && !(isLetter && isOpenBracket(stream.peekNextToken()))) return [variable(text)];
    const name = findFunction(text, stream.peekNextToken());
    const letters = this.splitLetters(name ? text.slice(0, -name.length) : text, stream);
    if (name) {
      return [...letters, parseFunction(letterFunctionNames.get(name) ?? name, stream, this)];
    }
    const last = letters.at(-1);
    if (!last || !this.hasUnknownFunctions || this.symbolOverrides.has(last.name)) return letters;
    const isFunction = this.functionLetters.has(last.name) || stream.functionLetters.has(last.name);
    const isCertain = isFunction && !/^[eπ𝜋°]$/u.test(last.name);
    const call = parseUnknownFunction(last, stream, this, isCertain);
    return call ? [...letters.slice(0, -1), call] : letters;
  }

  /** Neighbouring letters are factors, but for π as people type it, and the change of something. */
  private splitLetters(text: string, stream: TokenStream): readonly VariableNode[] {
    const clusters = graphemeText.getGraphemeStringUncached(
      text.replace(spelledLetters, (name) => greekLetters.get(name) ?? name),
    );
    const letters = Array.from({ length: clusters.length }, (_, index) => clusters.charAt(index));
    const nodes: VariableNode[] = [];
    while (letters.length > 0) {
      const letter = letters.shift() as string;
      if (letter === "p" && letters[0] === "i") {
        if (this.symbolOverrides.has("i")) throw new Error("Unclear product:pi");
        letters.shift();
        nodes.push(variable("𝜋"));
      } else if (/^[Δ∂𝜕]$/u.test(letter)) {
        const changed = letters.shift() ?? stream.takeLetter();
        nodes.push(variable(letter + (changed ?? "")));
      } else nodes.push(variable(letter));
    }
    return nodes;
  }

  // Functions

  /** A subscript belongs to the function's name, as in x₁(t). */
  private parseScripts(
    nodes: readonly CasNode[],
    token: PowerIndexToken,
    stream: TokenStream,
  ): readonly CasNode[] {
    const applied = astContainer.applyScripts(nodes, token, this);
    const last = applied.at(-1);
    const group = stream.peekGroup();
    if (!group) return applied;
    const [base] = (isPower(last) && last.args[0]?.symbols) || [];
    const letterFunction = base?.type === "var-symbol" && letterFunctionNames.get(base.name);
    if (letterFunction) {
      return raiseCall(applied, parseFunction(letterFunction, stream, this));
    }
    if (!this.hasUnknownFunctions) return applied;
    const isCall = isLetterList(group);
    if (last?.type === "var-symbol" && last.indexStr !== undefined) {
      const call = parseUnknownFunction(last, stream, this, isCall);
      return call ? [...applied.slice(0, -1), call] : applied;
    }
    const isName =
      base?.type === "var-symbol" && (/^[fghW𝜁]$/u.test(base.name) || base.indexStr !== undefined);
    if (!isName || (!isCall && !/^[fW𝜁]$/u.test(base.name))) return applied;
    // The inverse of f, or x divided by it?
    if (token.power[0]?.type === "op-token") throw new Error(`Unclear product:${base.name}(…)`);
    const call = parseUnknownFunction(base, stream, this, isCall);
    return call ? raiseCall(applied, call) : applied;
  }

  /** Up to the bracket that closes them. */
  parseArguments(stream: TokenStream): readonly CasTree[] {
    const args: CasTree[] = [];
    for (;;) {
      args.push({ symbols: this.parseInBrackets(stream, isEndOfArgument) });
      const end = stream.tryAdvanceToken();
      if (!end) throw new Error("Unexpected end input for parsing arugments");
      if (end.type === "bracket-token") return args;
    }
  }

  // Brackets

  private parseInBrackets(stream: TokenStream, isEnd: IsEnd, isInBars = false) {
    const before = stream.isInBars;
    stream.isInBars = isInBars;
    const nodes = this.parseNodes(stream, isEnd);
    stream.isInBars = before;
    return nodes;
  }

  private parseGroup(stream: TokenStream): CasNode {
    const symbols = this.parseInBrackets(stream, isCloseBracket);
    if (!stream.tryAdvanceToken()) throw new Error("End input unexpected");
    if (symbols.length === 0) throw new Error("Unexpected end input");
    return group(symbols);
  }

  /** {a, b} or {x | x > 0}. */
  private parseSet(stream: TokenStream): CasNode {
    const items: CasTree[] = [];
    let isBuilder = false;
    for (;;) {
      const symbols = this.parseInBrackets(stream, isEndOfItem);
      const end = stream.tryAdvanceToken();
      if (!end) throw new Error("End input unexpected");
      if (symbols.length > 0 || items.length > 0) items.push({ symbols });
      if (end.type === "bracket-token") break;
      isBuilder ||= isSuchThat(end);
    }
    if (isBuilder && items.length !== 2) throw new Error("Unsupported Token");
    const name = isBuilder ? "set-builder" : "finite-set";
    return { type: "func-symbol", kind: "container", name, args: items };
  }

  /** A bar closes what another one has opened, unless it stands where a value has to begin. */
  private parseAbsoluteValue(stream: TokenStream): CasNode {
    const isEnd: IsEnd = (next, nodes) =>
      isCloseBracket(next) || (next.type === "bar-token" && endsWithOperand(nodes));
    const symbols = this.parseInBrackets(stream, isEnd, true);
    if (stream.tryAdvanceToken()?.type !== "bar-token") {
      throw new Error("Unexpected set-builder separator outside a set");
    }
    return genericFunction("abs", [{ symbols }]);
  }
}

/** The function whose name a text is, or with which it ends when a bracket follows: "xsin(x)". */
function findFunction(text: string, next: CasToken | undefined): string | undefined {
  if (isOpenBracket(next)) return findCalledFunction(text);
  if (isPlainFunction(text)) return text;
  // Two letters may well be factors.
  if (text.length > 2 && isCertainName(text)) throw new Error(`Unclear argument:${text}`);
  return undefined;
}

/** Whether the name of a function is one of a unit: nothing follows that the function could take. */
function isUnit(name: string, stream: TokenStream): boolean {
  if (!isFunctionName(name)) return false;
  let distance = 1;
  let next = stream.peekNextToken(distance);
  let isMinusBehind = false;
  while (next?.type === "space-token" || isPowerIndex(next)) {
    isMinusBehind ||= isPowerIndex(next) && isMinus(next.power[0]);
    next = stream.peekNextToken(++distance);
  }
  if (!next) return true;
  if (isOpenBracket(next)) return false;
  // "5 sec − 2 sec" and "0.4 min⁻¹ t", but "sin −x" and "sin⁻¹ x"
  if (isMinusBehind || isMinus(next)) return name === "sec" || !isPlainFunction(name);
  return !startsArgument(next);
}

const isMinus = (token: CasToken | undefined): boolean =>
  token?.type === "op-token" && token.op === "-";

/** Greek letters that people spell out. */
const greekLetters: ReadonlyMap<string, string> = new Map([
  ["alpha", "𝛼"],
  ["delta", "𝛿"],
  ["epsilon", "𝜖"],
  ["theta", "𝜃"],
  ["kappa", "𝜅"],
  ["lambda", "𝜆"],
  ["sigma", "𝜎"],
  ["omega", "𝜔"],
]);
const spelledLetters = new RegExp([...greekLetters.keys()].join("|"), "g");

/** Between two operands; before brackets some of them are functions. */
const wordOperators: ReadonlyMap<string, InfixOperator> = new Map([
  ["mod", "mod"],
  ["bmod", "mod"],
  ["and", "∧"],
  ["or", "∨"],
]);

/** The power at a function's name, as in Γ²(x), is that of its value. */
function raiseCall(nodes: readonly CasNode[], call: CasNode): readonly CasNode[] {
  const { args } = nodes.at(-1) as FuncNode;
  return [...nodes.slice(0, -1), astContainer.power([call], args[1] as CasTree)];
}

const isPower = (node: CasNode | undefined): node is FuncNode =>
  node?.type === "func-symbol" && node.name === "power";

/** Who types x^10 may not see that the 0 stands behind the raised box. With a power of its own, or
 * behind a blank, a number is a factor. */
const isApart = (stream: TokenStream): boolean =>
  stream.peekNextToken(-1)?.type === "space-token" || isPowerIndex(stream.peekNextToken());

/** 2 and a half at school, and one in algebra. */
function isMixedNumber(whole: CasNode | undefined, token: CasToken): boolean {
  return (
    whole?.type === "number-symbol" &&
    token.type === "container-token" &&
    token.groupType === "frac" &&
    [token.enumerator, token.denominator].every(
      ([number, ...others]) => number?.type === "number-token" && others.length === 0,
    )
  );
}

function applyFactorial(nodes: readonly CasNode[], isDouble: boolean): readonly CasNode[] {
  const operand = nodes.at(-1);
  if (!operand || !endsWithOperand(nodes)) {
    throw new Error("Factorial requires a previous expression");
  }
  const args = [{ symbols: [operand] }];
  if (isDouble) return [...nodes.slice(0, -1), genericFunction("factorial2", args)];
  const factorial: CasNode = { type: "func-symbol", kind: "container", name: "factorial", args };
  return [...nodes.slice(0, -1), factorial];
}

/** Of |2|x|-1| nobody knows which bars belong together. */
function hasAbsoluteValueBefore(nodes: readonly CasNode[]): boolean {
  const start = nodes.findLastIndex((node) => !endsWithOperand([node])) + 1;
  return nodes
    .slice(start, -1)
    .some((node) => node.type === "generic-func-symbol" && node.name === "abs");
}

const isEndOfArgument = (next: CasToken): boolean =>
  isCloseBracket(next) || next.type === "coma-token";

/** A bar that could begin an absolute value does so. */
function isEndOfItem(next: CasToken, nodes: readonly CasNode[]): boolean {
  return (
    isCloseBracket(next) ||
    next.type === "coma-token" ||
    (isSuchThat(next) && endsWithOperand(nodes))
  );
}

/** In {x | x > 0}, or {x : x > 0}. */
const isSuchThat = (token: CasToken): boolean =>
  token.type === "bar-token" || (token.type === "op-token" && token.op === ":");

function endsWithOperand(nodes: readonly CasNode[]): boolean {
  const last = nodes.at(-1);
  return (
    last !== undefined &&
    last.type !== "op-symbol" &&
    last.type !== "relation-symbol" &&
    last.type !== "infix-func-symbol"
  );
}

/** 5 % 2 is 1, but nobody computes with 5%, and 5%x is hardly the remainder of a division by x. */
function isRemainder(stream: TokenStream): boolean {
  const next = stream.peekNextToken(stream.peekNextToken()?.type === "space-token" ? 2 : 1);
  const before = stream.peekNextToken(stream.peekNextToken(-1)?.type === "space-token" ? -2 : -1);
  const isOfNumber = before?.type === "number-token" && next?.type !== "number-token";
  return !isOfNumber && (isOpenBracket(next) || startsArgument(next));
}

function isArithmeticOperator(op: string): op is "+" | "-" | "*" | "/" | ":" | "×" | "%" {
  return ["+", "-", "*", "/", ":", "×", "%"].includes(op);
}

const relations: ReadonlyMap<string, RelationOperator> = new Map([
  ["=", "="],
  ["==", "="],
  ["≡", "="],
  ["<", "<"],
  [">", ">"],
  ["<=", "≤"],
  ["≤", "≤"],
  [">=", "≥"],
  ["≥", "≥"],
  ["!=", "≠"],
  ["≠", "≠"],
  ["≢", "≠"],
]);

function normalizeRelationOp(op: string): RelationOperator {
  const relation = relations.get(op);
  if (!relation) throw new Error(`Unsupported relation:${op}`);
  return relation;
}
