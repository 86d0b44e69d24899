/*
 * Turns the flat tokens of a formula into nested nodes in one pass from left to right. Three
 * passes over the tokens come first, then parseNodes hands each token, with the nodes read so far,
 * to parseInto, which appends to them or replaces the last one. Brackets, bars, sets and arguments
 * come back to parseNodes with their own end test on the same TokenStream, so all levels share its
 * position and its isInBars flag. Products stay implicit until toAst passes the finished tree to
 * timesInserter. Errors are thrown, so one bad token ends the whole parse.
 */
import { graphemeText } from "../../renderer/model/graphemeText.ts";
import { astContainer } from "./astContainer.ts";
import { isCloseBracket, isLetterList, isOpenBracket } from "./bracketTokens.ts";
import { joinTypedDerivatives } from "./differentials.ts";
import { embeddedFunctionNames, functionNames } from "./functionNames.ts";
import { symbolUtils } from "./symbolUtils.ts";
import { letterFunctionNames, sympyConstantNames } from "./sympyNames.ts";
import { TokenStream } from "./TokenStream.ts";
import { timesInserter } from "./timesInserter.ts";
import { isPlainFunction, splitTypedFunctions } from "./typedFunctions.ts";
import { raiseTypedPowers } from "./typedPowers.ts";
import type {
  CasNode,
  CasToken,
  CasTokens,
  CasTree,
  RelationOperator,
  SymbolMap,
  VariableNode,
} from "./types.ts";

type PowerIndexToken = Extract<CasToken, { readonly groupType: "power-index" }>;
/**
 * Gets the nodes read so far on this level too, because a bar closes something only behind an
 * operand.
 */
type IsEnd = (next: CasToken, nodes: readonly CasNode[]) => boolean;

/** Documents come from strangers, and nobody types as much. */
const longestList = 5000;

/** Builds the expression tree of a token list. What can be meant in two ways is refused. */
export class TreeBuilder {
  /**
   * Read while parsing and while collecting names, and kept from one tree to the next, so it has
   * to be set before toAst. Calling the setter without names clears it.
   */
  private symbolOverrides: ReadonlySet<string> = new Set();

  /** Names that are variables for now, even where they name a constant. */
  setSymbolOverrides(names: ReadonlySet<string> = new Set()) {
    this.symbolOverrides = names;
  }

  toAst(tokens: CasTokens): CasTree {
    // One call at the top is enough: insertTimes goes down through the arguments of containers and
    // the contents of groups.
    return timesInserter.insertTimes(this.parseTokens(tokens));
  }

  extractAllVarNames(tree: CasTree): SymbolMap {
    return symbolUtils.extractAllVarNames(tree, this.symbolOverrides);
  }

  // For the parsers of containers and functions

  /** Still without the products that the mathematics leaves out. */
  parseTokens(tokens: CasTokens): CasTree {
    // Counts this list only. A container token is one entry here, and its contents are measured
    // when they come through this method themselves, as the power of a function does. The check
    // stands before the rewriting, so that works on bounded lists too.
    if (tokens.length > longestList) throw new Error("The formula is too long");
    // The innermost pass has to be first: splitTypedFunctions finds the sine in "xsin" when a
    // container follows, and in xsin^2 there is a container only after raiseTypedPowers has
    // replaced the "^".
    const stream = new TokenStream(
      splitTypedFunctions(joinTypedDerivatives(raiseTypedPowers(tokens))),
    );
    // Nothing ends the outermost list, so a closing bracket without a partner reaches parse and
    // throws there.
    return { symbols: this.parseNodes(stream, () => false) };
  }

  /** Reads on until the next token is an end, which stays, or nothing follows. */
  parseNodes(stream: TokenStream, isEnd: IsEnd): readonly CasNode[] {
    let nodes: readonly CasNode[] = [];
    for (;;) {
      // The end token is left for the caller to consume. Since running out of tokens returns in
      // the same way, a caller that needs its closing sign must check that there is one.
      const next = stream.peekNextToken();
      if (!next || isEnd(next, nodes)) return nodes;
      // Advancing before parsing guarantees progress in each round, and lets the parsers look at
      // what follows their token with a plain peek.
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
      // Two signs side by side are one double factorial, so n!! is factorial2(n) and n!!! is
      // factorial(factorial2(n)). With a space token between two signs, the factorial is applied
      // twice.
      const isDouble = stream.peekNextToken()?.type === "factorial-token";
      if (isDouble) stream.advanceToken();
      return applyFactorial(nodes, isDouble);
    }
    if (token.type === "bar-token") {
      // A bar that closes an absolute value ends parseNodes before it gets here, so this one opens
      // a new one. Behind an operand that is a product, as in x|y|, and it is refused if an
      // absolute value already stands among the factors before x.
      const isUnclear = endsWithOperand(nodes) && hasAbsoluteValueBefore(nodes);
      if (isUnclear) throw new Error("Unclear bars");
      return [...nodes, this.parseAbsoluteValue(stream)];
    }
    // As an operator it needs an operand before it. At the start of a list or behind a sign, the
    // token goes on to parse like any other name or text.
    const isModulo =
      (token.type === "name-token" || token.type === "text-token") && /^b?mod$/.test(token.text);
    if (isModulo && endsWithOperand(nodes)) {
      return [...nodes, { type: "infix-func-symbol", kind: "leaf", op: "mod" }];
    }
    return [...nodes, ...this.parse(token, stream)];
  }

  private parse(token: CasToken, stream: TokenStream): readonly CasNode[] {
    switch (token.type) {
      case "number-token": {
        // The digits stay text, so long numbers aren't rounded to a JavaScript number. The point
        // alone decides the type: 2.0 is a float-symbol, which timesInserter doesn't treat as a
        // whole number in 1/2 x.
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
      case "text-token":
        return this.parseText(token.text, stream);
      case "encoded-var-token":
        // No derivative of f is known here, nor is f′ a factor.
        if (isLetterList(stream.peekGroup() ?? [])) {
          throw new Error(`Unclear product:${token.name.replace(/prime/g, "′")}(…)`);
        }
        return [variable(token.name)];
      case "name-token":
        return [this.parseFunction(token.text, stream)];
      case "container-token":
        return astContainer.parse(token, stream, this);
      case "bracket-token":
        // The closing brackets of groups, sets and arguments end their lists and are consumed
        // there, so one that arrives here closes nothing.
        if (token.state === "close") throw new Error("Umatched bracket found");
        return [token.text === "{" ? this.parseSet(stream) : this.parseGroup(stream)];
      case "space-token":
        // Spaces leave no node, but they have to survive as tokens until here, because
        // parseBareArgument decides by them where an argument ends.
        return [];
      case "bar-token":
      case "coma-token":
      case "factorial-token":
        // parseInto has dealt with bars and factorials already. What comes here is a comma outside
        // arguments and sets, as in (1, 2).
        throw new Error("Unsupported Token");
    }
  }

  private parseText(text: string, stream: TokenStream): readonly CasNode[] {
    const isConstant = sympyConstantNames.has(text) && !this.symbolOverrides.has(text);
    // The name of a constant stays in one piece instead of falling into letters. An open bracket
    // behind it sends the text on to the search for functions.
    if (isConstant && !isOpenBracket(stream.peekNextToken())) return [variable(text)];
    const name = findFunction(text, stream.peekNextToken());
    // With "xsin" before a bracket the name is "sin", so "x" is left to be split and stands as a
    // factor before the call. If the text is the name itself, no letters are left.
    const letters = this.splitLetters(name ? text.slice(0, -name.length) : text, stream);
    if (name) {
      return [...letters, this.parseFunction(letterFunctionNames.get(name) ?? name, stream)];
    }
    const last = letters.at(-1);
    if (!last) return letters;
    // These letters stay factors before a bracket even when the stream counts them among its
    // function letters. An override makes them ordinary variables again, which may be called.
    const isFactor = /^[eiπ𝜋°]$/u.test(last.name) && !this.symbolOverrides.has(last.name);
    const isCertain = !isFactor && stream.functionLetters.has(last.name);
    const call = this.parseUnknownFunction(last, stream, isCertain);
    // Just the last letter touches the bracket, so in xf(2) the x remains a factor and f alone is
    // replaced by the call.
    return call ? [...letters.slice(0, -1), call] : letters;
  }

  /** Neighbouring letters are factors, but for π as people type it, and the change of something. */
  private splitLetters(text: string, stream: TokenStream): readonly VariableNode[] {
    if (text === "deg") return [variable("°")];
    // Spelled names are replaced before the split, so "xalpha" gives x and 𝛼. Splitting by
    // graphemes keeps a letter and its combining accents together as one variable.
    const clusters = graphemeText.getGraphemeStringUncached(
      text.replace(spelledLetters, (name) => greekLetters.get(name) ?? name),
    );
    const letters = Array.from({ length: clusters.length }, (_, index) => clusters.charAt(index));
    const nodes: VariableNode[] = [];
    while (letters.length > 0) {
      const letter = letters.shift() as string;
      if (letter === "p" && letters[0] === "i") {
        // Once i is a variable, "pi" could also be p times i.
        if (this.symbolOverrides.has("i")) throw new Error("Unclear product:pi");
        letters.shift();
        nodes.push(variable("𝜋"));
      } else if (/^[Δ∂𝜕]$/u.test(letter)) {
        // The sign and its letter make one name: "ΔxT" gives Δx and T. If the text ends with the
        // sign, the letter is asked from the stream, and without one the sign is a variable by
        // itself.
        const changed = letters.shift() ?? stream.takeLetter();
        nodes.push(variable(letter + (changed ?? "")));
      } else nodes.push(variable(letter));
    }
    return nodes;
  }

  // Functions

  /** f(x) is no product. Of f(x + 1) nobody knows, unless f is a function elsewhere; nor of the letters
   * that results use for functions, but for sums, as in C(1 + r). */
  private parseUnknownFunction(
    name: VariableNode,
    stream: TokenStream,
    isCertain: boolean,
  ): CasNode | undefined {
    // Undefined means that this is no call, and the bracket will be read as a factor. Nothing is
    // consumed before that is decided, so the caller can go on from the same place.
    const inner = stream.peekGroup();
    if (!inner) return undefined;
    const isUsual = name.indexStr !== undefined || /^[fWSCKE𝜁]$/u.test(name.name);
    const isFactor = !/^[fW𝜁]$/u.test(name.name) && inner.some(isSumSign);
    // For letters that aren't certain: C(n) passes as usual without a sum, C(1 + r) is a product
    // because of its sign, f(x + 1) passes since f is exempt from the sum rule, and x(t) is a
    // product because x is not a usual name.
    if (!isCertain && (!isUsual || isFactor)) return undefined;
    stream.advanceToken();
    const values = this.parseArguments(stream);
    const known = name.indexStr === undefined && resultFunctions.get(name.name);
    // W(x) becomes LambertW(x), but W(x + 1) and a W with a subscript keep their letter, as there
    // the name may mean something else.
    if (known && !inner.some(isSumSign)) return genericFunction(known, values);
    const kind = isCertain ? "unknown-function" : "function-or-product";
    // The name goes first as a whole variable node, which keeps its subscript; the values follow
    // in order, so f(x, y) has three arguments.
    const args = [{ symbols: [name] }, ...values];
    return { type: "func-symbol", kind: "container", name: kind, args };
  }

  /** A subscript belongs to the function's name, as in x₁(t). */
  private parseScripts(
    nodes: readonly CasNode[],
    token: PowerIndexToken,
    stream: TokenStream,
  ): readonly CasNode[] {
    // Scripts are applied first, because the test below needs the variable with its subscript
    // already attached.
    const applied = astContainer.applyScripts(nodes, token, this);
    const last = applied.at(-1);
    const group = stream.peekGroup();
    if (!group) return applied;
    const isCall = isLetterList(group);
    if (last?.type === "var-symbol" && last.indexStr !== undefined) {
      // A list of letters in the brackets makes the call certain. With other contents the
      // subscript only makes it possible, and a plus or minus sign among them keeps it a product.
      const call = this.parseUnknownFunction(last, stream, isCall);
      return call ? [...applied.slice(0, -1), call] : applied;
    }
    // The inverse of f, or x divided by it?
    const base = nodes.at(-1);
    // Looks at the node from before the script was applied. So f²(x) is refused, while y²(x)
    // without a subscript stays a product.
    const isFunction = base?.type === "var-symbol" && (/^[fgh]$/.test(base.name) || token.indexRaw);
    if (isCall && isFunction) throw new Error(`Unclear product:${base.name}(…)`);
    return applied;
  }

  private parseFunction(name: string, stream: TokenStream): CasNode {
    // In "log2x" the 2 may be the base or a factor.
    const isUnclear = /\d$/.test(name) && startsArgument(stream.peekNextToken());
    if (isUnclear) throw new Error(`Unclear argument:${name.replace(/\d+$/, "")}`);
    let power: CasTokens = [];
    let index: CasTokens = [];
    let token = advanceToSign(stream);
    // Power and subscript may come in one token or in several, in either order. An empty part
    // leaves what was read before, so a typed power, whose readIndex gives nothing, doesn't erase
    // the base of a logarithm.
    while (token.type === "container-token" && token.groupType === "power-index") {
      if (token.power.length > 0) power = token.power;
      const subscript = token.readIndex();
      if (subscript.length > 0) index = subscript;
      token = advanceToSign(stream);
    }
    // sin^-1 x is asin(x). The power is used up by the new name and must not be applied again
    // below.
    const isInverse = isMinusOne(power) && inverseFunctions.test(name);
    const called = isInverse ? `a${name}` : name;
    // The token is consumed already: parseArguments starts behind the open bracket, and a bare
    // argument needs its first token handed over.
    const args = isOpenBracket(token)
      ? this.parseArguments(stream)
      : [this.parseBareArgument(called, token, stream)];
    const applied =
      index.length > 0
        ? applyIndexed(called, args, this.parseTokens(index))
        : genericFunction(called, args);
    if (power.length === 0 || isInverse) return applied;
    // The power belongs to the whole call, so sin²x is (sin x)². The group makes it a single node,
    // which a following factorial takes as a whole.
    return group([astContainer.power([applied], this.parseTokens(power))]);
  }

  /** Without brackets a function takes what is written in one go: sin 2πx², but not "sin x (x + 1)",
   * where the second factor may belong to it or not. */
  private parseBareArgument(name: string, first: CasToken, stream: TokenStream): CasTree {
    // Only a minus may lead, as in sin -x. An open bracket can't be first, because parseFunction
    // sends it to parseArguments.
    const isMinus = first.type === "op-token" && first.op === "-";
    if (!isMinus && !startsArgument(first)) throw new Error("Unexpected end input");
    let nodes = this.parseInto([], first, stream);
    let last = first;
    for (;;) {
      const isApart = stream.peekNextToken()?.type === "space-token";
      // Looks past one space without consuming it. If the argument ends here, both the space and
      // what follows stay for the caller.
      const next = isApart ? stream.peekNextToken(2) : stream.peekNextToken();
      const isScript = next?.type === "factorial-token" || isPowerIndex(next);
      const isOneWord = !isApart && isWord(last) && isWord(next);
      // Somebody who writes "sin πx/2" hardly means half of the sine.
      const isAngle = next?.type === "op-token" && next.op === "/" && nodes.some(isAngleUnit);
      // Inside bars the next bar closes the absolute value, as in |sin x|. Outside, it opens a
      // further factor, so sin 2|x| is taken whole.
      const isFactor = startsFactor(next) || (next?.type === "bar-token" && !stream.isInBars);
      // A root takes a single node. In sqrt2x it could end behind the 2 or the x, and sqrt xy has
      // the same two readings, so both are refused.
      const isLongRoot = /^(sq|cb)rt$/.test(name) && (isFactor || nodes.length > 1);
      // Another factor may follow while there are only numbers and the leading minus, as in sin
      // 2(x + 1), or if both tokens are letters without a space between them. In sin x (x + 1) the
      // list already holds x, so the bracket is refused.
      if (isAngle || isLongRoot || (isFactor && !isOneWord && !nodes.every(isNumeral))) {
        throw new Error(`Unclear argument:${name}`);
      }
      if (!isScript && !isFactor) return { symbols: nodes };
      // The space goes first, so that the next advance yields the factor or script itself.
      if (isApart) stream.advanceToken();
      last = stream.advanceToken();
      nodes = this.parseInto(nodes, last, stream);
    }
  }

  private parseArguments(stream: TokenStream): readonly CasTree[] {
    const args: CasTree[] = [];
    for (;;) {
      // Pushed before the end is known, so empty brackets give one argument without symbols, not
      // an empty list. Each round consumes its comma, and the closing bracket returns.
      args.push({ symbols: this.parseInBrackets(stream, isEndOfArgument) });
      const end = stream.tryAdvanceToken();
      if (!end) throw new Error("Unexpected end input for parsing arugments");
      if (end.type === "bracket-token") return args;
    }
  }

  // Brackets

  private parseInBrackets(stream: TokenStream, isEnd: IsEnd, isInBars = false) {
    // Brackets within bars switch the flag off, since a bar in them can't close the outer one
    // before the bracket ends. The old value has to come back afterwards, or the rest of the
    // absolute value would take its closing bar for a factor.
    const before = stream.isInBars;
    stream.isInBars = isInBars;
    const nodes = this.parseNodes(stream, isEnd);
    stream.isInBars = before;
    return nodes;
  }

  private parseGroup(stream: TokenStream): CasNode {
    const symbols = this.parseInBrackets(stream, isCloseBracket);
    // parseNodes stops at the closing bracket or at the end of the input, and this tells the two
    // apart while consuming the bracket.
    if (!stream.tryAdvanceToken()) throw new Error("End input unexpected");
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
      // An empty list counts only when an item came before it: {} has no items, but {a,} has two,
      // the second of them empty.
      if (symbols.length > 0 || items.length > 0) items.push({ symbols });
      if (end.type === "bracket-token") break;
      // In {x | x > 0} the bar follows the operand x and so separates. In {|x|, 1} the first bar
      // stands where a value begins, so it is read as an absolute value and the set stays finite.
      isBuilder ||= end.type === "bar-token";
    }
    // A builder is one term and one condition; {x, y | x > 0} has three items and is refused.
    if (isBuilder && items.length !== 2) throw new Error("Unsupported Token");
    const name = isBuilder ? "set-builder" : "finite-set";
    return { type: "func-symbol", kind: "container", name, args: items };
  }

  /** A bar closes what another one has opened, unless it stands where a value has to begin. */
  private parseAbsoluteValue(stream: TokenStream): CasNode {
    // In ||x| - 1| the second bar has no operand before it and opens an inner value. The third
    // closes that one, and the last, behind the 1, closes the outer. A closing bracket also ends
    // the list, so that the check below can refuse it.
    const isEnd: IsEnd = (next, nodes) =>
      isCloseBracket(next) || (next.type === "bar-token" && endsWithOperand(nodes));
    const symbols = this.parseInBrackets(stream, isEnd, true);
    if (stream.tryAdvanceToken()?.type !== "bar-token") {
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

function group(symbols: readonly CasNode[]): CasNode {
  return { type: "group-symbol", kind: "groupable", symbols };
}

/** The base of a logarithm or the order of a polylogarithm; any other subscript would change what
 * the function is. */
function applyIndexed(name: string, args: readonly CasTree[], index: CasTree): CasNode {
  // The base goes behind the argument and the order goes before it: log₂(x) is log(x, 2), Li₂(x)
  // is polylog(2, x).
  if (name === "log") return genericFunction(name, [...args, index]);
  if (name === "Li") return genericFunction("polylog", [index, ...args]);
  // Results write atan₂.
  if (/^(arc|a)tan$/.test(name) && args.length === 2) return genericFunction("atan2", args);
  throw new Error(`Unsupported subscript of ${name}`);
}

/** The function whose name a text is, or with which it ends when a bracket follows: "xsin(x)". */
function findFunction(text: string, next: CasToken | undefined): string | undefined {
  // A degree is no function; splitLetters turns "deg" into its sign.
  const isName = functionNames.has(text) && text !== "deg";
  if (isOpenBracket(next)) {
    const names = [...embeddedFunctionNames, ...letterFunctionNames.keys()];
    // A text that is a whole name is never cut to a shorter name at its end. Otherwise the first
    // match in list order wins, so embedded names go before the letters.
    return isName ? text : names.find((name) => text.endsWith(name));
  }
  if (isPlainFunction(text)) return text;
  // Two letters may well be factors.
  if (isName && text.length > 2) throw new Error(`Unclear argument:${text}`);
  return undefined;
}

/** Letters under which results show a function. */
const resultFunctions: ReadonlyMap<string, string> = new Map([
  ["W", "LambertW"],
  ["𝜁", "zeta"],
]);

/**
 * A leading sign counts as well, so C(-x) is read as a product unless C is known to be a function.
 */
const isSumSign = (token: CasToken): boolean =>
  token.type === "op-token" && /^[+-]$/.test(token.op);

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
/**
 * No name in the list begins another one, so their order is free. A longer name that starts with a
 * shorter one would have to stand before it.
 */
const spelledLetters = new RegExp([...greekLetters.keys()].join("|"), "g");

/**
 * Other functions keep the power: ln^-1 x is one divided by the logarithm.
 */
const inverseFunctions = /^(sin|cos|tan|cot|sec|csc)h?$/;

function isMinusOne(power: CasTokens): boolean {
  const [minus, one] = power.filter(({ type }) => type !== "space-token");
  return (
    power.length === 2 &&
    minus?.type === "op-token" &&
    minus.op === "-" &&
    one?.type === "number-token" &&
    one.text === "1"
  );
}

const isWord = (token: CasToken | undefined): boolean =>
  token?.type === "text-token" || token?.type === "encoded-var-token";

const isPowerIndex = (token: CasToken | undefined): boolean =>
  token?.type === "container-token" && token.groupType === "power-index";

/**
 * Operators count because of the leading minus: in sin -2x the list holds "-" and 2 when x
 * arrives, and x must still be accepted.
 */
const isNumeral = ({ type }: CasNode): boolean =>
  type === "number-symbol" || type === "float-symbol" || type === "op-symbol";

const isAngleUnit = (node: CasNode): boolean =>
  node.type === "var-symbol" && /^[π𝜋°]$/u.test(node.name);

const startsArgument = (token: CasToken | undefined): boolean =>
  isWord(token) ||
  token?.type === "number-token" ||
  token?.type === "name-token" ||
  token?.type === "bar-token" ||
  (token?.type === "container-token" && token.groupType !== "power-index");

/** Another function or sign begins something new. */
const startsFactor = (token: CasToken | undefined): boolean =>
  token?.type === "number-token" ||
  token?.type === "encoded-var-token" ||
  isOpenBracket(token) ||
  (token?.type === "text-token" && !functionNames.has(token.text)) ||
  (token?.type === "container-token" && /^(frac|sqrt|binom|matrix)$/.test(token.groupType));

function applyFactorial(nodes: readonly CasNode[], isDouble: boolean): readonly CasNode[] {
  const operand = nodes.at(-1);
  if (!operand || !endsWithOperand(nodes)) {
    throw new Error("Factorial requires a previous expression");
  }
  // A factorial binds to the last node alone: in ab! that is b, in (a + b)! the whole group.
  const args = [{ symbols: [operand] }];
  if (isDouble) return [...nodes.slice(0, -1), genericFunction("factorial2", args)];
  const factorial: CasNode = { type: "func-symbol", kind: "container", name: "factorial", args };
  return [...nodes.slice(0, -1), factorial];
}

/** Of |2|x|-1| nobody knows which bars belong together. */
function hasAbsoluteValueBefore(nodes: readonly CasNode[]): boolean {
  // Only the factors since the last operator matter. In |a| + x|b| the search starts at x and
  // finds nothing; |a||b| passes too, since the last node is left out.
  const start = nodes.findLastIndex((node) => !endsWithOperand([node])) + 1;
  return nodes
    .slice(start, -1)
    .some((node) => node.type === "generic-func-symbol" && node.name === "abs");
}

/** The space in "sin x" means nothing. */
function advanceToSign(stream: TokenStream): CasToken {
  const token = stream.advanceToken();
  return token.type === "space-token" ? stream.advanceToken() : token;
}

const isEndOfArgument = (next: CasToken): boolean =>
  isCloseBracket(next) || next.type === "coma-token";

/** A bar that could begin an absolute value does so. */
function isEndOfItem(next: CasToken, nodes: readonly CasNode[]): boolean {
  return (
    isCloseBracket(next) ||
    next.type === "coma-token" ||
    (next.type === "bar-token" && endsWithOperand(nodes))
  );
}

/**
 * An empty list has no operand. The three types are the same as the operators in timesInserter; a
 * new kind of sign belongs in both, or bars and products would disagree on where a value ends.
 */
function endsWithOperand(nodes: readonly CasNode[]): boolean {
  const last = nodes.at(-1);
  return (
    last !== undefined &&
    last.type !== "op-symbol" &&
    last.type !== "relation-symbol" &&
    last.type !== "infix-func-symbol"
  );
}

/**
 * The compiler trusts this predicate, so the list and the type in the signature have to change
 * together.
 */
function isArithmeticOperator(op: string): op is "+" | "-" | "*" | "/" | "×" {
  return ["+", "-", "*", "/", "×"].includes(op);
}

/**
 * Different spellings share one operator here, so the tree holds "≤" for both "<=" and "≤".
 */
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
