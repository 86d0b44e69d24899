import { graphemeText } from "../../renderer/model/graphemeText.ts";
import { astContainer } from "./astContainer.ts";
import { extraFuncNames } from "./extraFuncNames.ts";
import { symbolUtils } from "./symbolUtils.ts";
import { letterFunctionNames, sympyConstantNames } from "./sympyNames.ts";
import { TokenStream } from "./TokenStream.ts";
import { timesInserter } from "./timesInserter.ts";
import { splitTypedFunctions } from "./typedFunctions.ts";
import type {
  CasNode,
  CasToken,
  CasTokens,
  CasTree,
  RelationOperator,
  SymbolMap,
  VariableNode,
} from "./types.ts";

type IsEnd = (next: CasToken, nodes: readonly CasNode[]) => boolean;

/** Builds the expression tree of a token list. */
export class TreeBuilder {
  private readonly constantTextFuncSet: ReadonlySet<string>;
  /** The longest first. */
  private readonly typedFunctions: readonly string[];
  private symbolOverrides: ReadonlySet<string> = new Set();

  constructor(constantTextFuncSet: ReadonlySet<string>) {
    this.constantTextFuncSet = constantTextFuncSet;
    this.typedFunctions = [...constantTextFuncSet]
      .filter((name) => name.length > 2 && !extraFuncNames.includes(name))
      .sort((a, b) => b.length - a.length);
  }

  /** Names that are variables for now, even where they name a constant. */
  setSymbolOverrides(names: ReadonlySet<string> = new Set()) {
    this.symbolOverrides = names;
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
    const stream = new TokenStream(splitTypedFunctions(tokens, this.constantTextFuncSet));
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
      return astContainer.applyScripts(nodes, token, this);
    }
    if (token.type === "bar-token" && !endsWithOperand(nodes)) {
      return [...nodes, this.parseAbsoluteValue(stream)];
    }
    if (token.type === "name-token" && /^b?mod$/.test(token.text) && endsWithOperand(nodes)) {
      return [...nodes, { type: "infix-func-symbol", kind: "leaf", op: "mod" }];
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
        if (!isArithmeticOperator(token.op)) throw new Error(`Unsupported operation:${token.op}`);
        return [{ type: "op-symbol", kind: "leaf", op: token.op }];
      case "relation-token":
        return [{ type: "relation-symbol", kind: "leaf", op: normalizeRelationOp(token.op) }];
      case "infix-func-token":
        return [{ type: "infix-func-symbol", kind: "leaf", op: token.op }];
      case "factorial-token":
        return [{ type: "factorial-symbol", kind: "leaf" }];
      case "text-token":
        return this.parseText(token.text, stream);
      case "encoded-var-token":
        return [variable(token.name)];
      case "name-token":
        return [this.parseFunction(token.text, stream)];
      case "container-token":
        return astContainer.parse(token, stream, this);
      case "bracket-token":
        if (token.state === "close") throw new Error("Umatched bracket found");
        return [token.text === "{" ? this.parseSet(stream) : this.parseGroup(stream)];
      case "space-token":
        return [];
      case "bar-token":
        throw new Error("Unexpected set-builder separator outside a set");
      case "coma-token":
        throw new Error("Unsupported Token");
    }
  }

  private parseText(text: string, stream: TokenStream): readonly CasNode[] {
    if (sympyConstantNames.has(text) && !this.symbolOverrides.has(text)) return [variable(text)];
    const letterFunction = letterFunctionNames.get(text);
    if (letterFunction) return [this.parseFunction(letterFunction, stream)];
    if (this.constantTextFuncSet.has(text)) return [this.parseFunction(text, stream)];
    const name = this.findFunctionAtEnd(text, stream);
    const letters = name ? text.slice(0, -name.length) : text;
    // Neighbouring letters are factors.
    const clusters = graphemeText.getGraphemeStringUncached(letters);
    const factors = Array.from({ length: clusters.length }, (_, index) =>
      variable(clusters.charAt(index)),
    );
    if (!name) return factors;
    return [...factors, this.parseFunction(letterFunctionNames.get(name) ?? name, stream)];
  }

  /** Somebody typed "xsin(x)". Short names may well be variables, and rare ones, too. */
  private findFunctionAtEnd(text: string, stream: TokenStream): string | undefined {
    const next = stream.peekNextToken();
    if (next?.type !== "bracket-token" || next.state !== "open") return undefined;
    const names = [...this.typedFunctions, ...letterFunctionNames.keys()];
    return names.find((name) => text.endsWith(name));
  }

  // Functions

  private parseFunction(name: string, stream: TokenStream): CasNode {
    let token = advanceToSign(stream);
    if (token.type !== "container-token" || token.groupType !== "power-index") {
      return genericFunction(name, this.parseNextArg(token, stream));
    }
    const { power } = token;
    const index = token.readIndex();
    token = advanceToSign(stream);
    const args = this.parseNextArg(token, stream);
    const applied =
      index.length > 0
        ? applyIndexed(name, args, this.parseTokens(index))
        : genericFunction(name, args);
    return power.length > 0 ? astContainer.power([applied], this.parseTokens(power)) : applied;
  }

  private parseNextArg(token: CasToken, stream: TokenStream): readonly CasTree[] {
    if (token.type === "bracket-token" && token.state === "open") {
      return this.parseArguments(stream);
    }
    // Without brackets a function takes what is written in one go: sin 2x², but not sin 2(x + 1).
    let nodes = this.parseInto([], token, stream);
    let last = token;
    for (;;) {
      const next = stream.peekNextToken();
      const isScript = next?.type === "container-token" && next.groupType === "power-index";
      const isLetter = next?.type === "text-token" || next?.type === "encoded-var-token";
      if (!next || !(isScript || (isLetter && last.type === "number-token"))) break;
      nodes = this.parseInto(nodes, stream.advanceToken(), stream);
      last = next;
    }
    return [{ symbols: nodes }];
  }

  private parseArguments(stream: TokenStream): readonly CasTree[] {
    const args: CasTree[] = [];
    for (;;) {
      args.push({ symbols: this.parseNodes(stream, isEndOfItem) });
      const end = stream.tryAdvanceToken();
      if (!end) throw new Error("Unexpected end input for parsing arugments");
      if (end.type === "bracket-token") return args;
    }
  }

  // Brackets

  private parseGroup(stream: TokenStream): CasNode {
    const symbols = this.parseNodes(stream, isCloseBracket);
    if (!stream.tryAdvanceToken()) throw new Error("End input unexpected");
    return { type: "group-symbol", kind: "groupable", symbols };
  }

  /** {a, b} or {x | x > 0}. */
  private parseSet(stream: TokenStream): CasNode {
    const items: CasTree[] = [];
    let isBuilder = false;
    for (;;) {
      const symbols = this.parseNodes(stream, isEndOfItem);
      const end = stream.tryAdvanceToken();
      if (!end) throw new Error("End input unexpected");
      if (symbols.length > 0 || items.length > 0) items.push({ symbols });
      if (end.type === "bracket-token") break;
      isBuilder ||= end.type === "bar-token";
    }
    if (isBuilder && items.length !== 2) throw new Error("Unsupported Token");
    const name = isBuilder ? "set-builder" : "finite-set";
    return { type: "func-symbol", kind: "container", name, args: items };
  }

  private parseAbsoluteValue(stream: TokenStream): CasNode {
    const symbols = this.parseNodes(
      stream,
      (next, nodes) => next.type === "bar-token" && endsWithOperand(nodes),
    );
    if (!stream.tryAdvanceToken()) {
      throw new Error("Unexpected set-builder separator outside a set");
    }
    return genericFunction("abs", [{ symbols }]);
  }
}

function variable(name: string): VariableNode {
  return { type: "var-symbol", kind: "leaf", name };
}

function genericFunction(name: string, args: readonly CasTree[]): CasNode {
  return { type: "generic-func-symbol", kind: "container", name, args };
}

/** The base of a logarithm or the order of a polylogarithm; any other subscript would change what
 * the function is. */
function applyIndexed(name: string, args: readonly CasTree[], index: CasTree): CasNode {
  if (name === "log") return genericFunction(name, [...args, index]);
  if (name === "Li") return genericFunction("polylog", [index, ...args]);
  throw new Error(`Unsupported subscript of ${name}`);
}

/** The space in "sin x" means nothing. */
function advanceToSign(stream: TokenStream): CasToken {
  const token = stream.advanceToken();
  return token.type === "space-token" ? stream.advanceToken() : token;
}

function isCloseBracket(next: CasToken): boolean {
  return next.type === "bracket-token" && next.state === "close";
}

/** A bar that could begin an absolute value does so. */
function isEndOfItem(next: CasToken, nodes: readonly CasNode[]): boolean {
  return (
    isCloseBracket(next) ||
    next.type === "coma-token" ||
    (next.type === "bar-token" && endsWithOperand(nodes))
  );
}

function endsWithOperand(nodes: readonly CasNode[]): boolean {
  const last = nodes.at(-1);
  return (
    last !== undefined &&
    last.type !== "op-symbol" &&
    last.type !== "relation-symbol" &&
    last.type !== "infix-func-symbol"
  );
}

function isArithmeticOperator(op: string): op is "+" | "-" | "*" | "/" | "×" {
  return ["+", "-", "*", "/", "×"].includes(op);
}

const relations: ReadonlyMap<string, RelationOperator> = new Map([
  ["=", "="],
  ["==", "="],
  ["<", "<"],
  [">", ">"],
  ["<=", "≤"],
  ["≤", "≤"],
  [">=", "≥"],
  ["≥", "≥"],
  ["!=", "≠"],
  ["≠", "≠"],
]);

function normalizeRelationOp(op: string): RelationOperator {
  const relation = relations.get(op);
  if (!relation) throw new Error(`Unsupported relation:${op}`);
  return relation;
}
