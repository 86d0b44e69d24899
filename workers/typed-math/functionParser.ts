import { astContainer } from "./astContainer.ts";
import { isOpenBracket } from "./bracketTokens.ts";
import { isFunctionName, otherSpellings } from "./functionNames.ts";
import type { TokenStream } from "./TokenStream.ts";
import type { TreeBuilder } from "./t2a.ts";
import { genericFunction, group } from "./treeNodes.ts";
import type { CasNode, CasToken, CasTokens, CasTree, VariableNode } from "./types.ts";

// Functions and what belongs to them: sin²(x), log₂ 8, cos 2πft, f(x).

export function parseFunction(name: string, stream: TokenStream, builder: TreeBuilder): CasNode {
  let power: CasTokens = [];
  let index: CasTokens = [];
  let token = advanceToSign(stream);
  while (token.type === "container-token" && token.groupType === "power-index") {
    if (token.power.length > 0) power = token.power;
    const subscript = token.readIndex();
    if (subscript.length > 0) index = subscript;
    token = advanceToSign(stream);
  }
  const usual = otherSpellings.get(name) ?? name;
  const isInverse = isMinusOne(power) && inverseFunctions.test(usual);
  const args = isOpenBracket(token)
    ? builder.parseArguments(stream)
    : [parseBareArgument(name, token, stream, builder)];
  const called = isInverse
    ? `a${usual}`
    : usual === "gamma" && args.length > 1
      ? "uppergamma"
      : usual;
  const applied =
    index.length > 0
      ? applyIndexed(called, args, builder.parseTokens(index))
      : genericFunction(called, args);
  if (power.length === 0 || isInverse) return applied;
  return group([astContainer.power([applied], builder.parseTokens(power))]);
}

/** Without brackets a function takes what is written in one go: sin 2πx², but not "sin x (x + 1)",
 * where the second factor may belong to it or not. */
function parseBareArgument(
  name: string,
  first: CasToken,
  stream: TokenStream,
  builder: TreeBuilder,
): CasTree {
  const isMinus = first.type === "op-token" && first.op === "-";
  if (!isMinus && !startsArgument(first)) throw new Error("Unexpected end input");
  let nodes = builder.parseInto([], first, stream);
  let last = first;
  for (;;) {
    const isApart = stream.peekNextToken()?.type === "space-token";
    const next = isApart ? stream.peekNextToken(2) : stream.peekNextToken();
    const isScript = next?.type === "factorial-token" || isPowerIndex(next);
    const isOneWord = !isApart && isWord(last) && isWord(next);
    // Somebody who writes "sin πx/2" hardly means half of the sine.
    const isAngle = next?.type === "op-token" && next.op === "/" && nodes.some(isAngleUnit);
    const isFactor = startsFactor(next) || (next?.type === "bar-token" && !stream.isInBars);
    const isLongRoot = /^(sq|cb)rt$/.test(name) && (isFactor || nodes.length > 1);
    if (isAngle || isLongRoot || (isFactor && !isOneWord && !nodes.every(isNumeral))) {
      throw new Error(`Unclear argument:${name}`);
    }
    if (!isScript && !isFactor) return { symbols: nodes };
    if (isApart) stream.advanceToken();
    last = stream.advanceToken();
    nodes = builder.parseInto(nodes, last, stream);
  }
}

/** The base of a logarithm or the order of a polylogarithm; any other subscript would change what
 * the function is. */
function applyIndexed(name: string, args: readonly CasTree[], index: CasTree): CasNode {
  if (name === "log") return genericFunction(name, [...args, index]);
  if (name === "Li") return genericFunction("polylog", [index, ...args]);
  // Results write atan₂.
  if (/^(arc|a)tan$/.test(name) && args.length === 2) return genericFunction("atan2", args);
  throw new Error(`Unsupported subscript of ${name}`);
}

/** The space in "sin x" means nothing. */
function advanceToSign(stream: TokenStream): CasToken {
  const token = stream.advanceToken();
  return token.type === "space-token" ? stream.advanceToken() : token;
}

/** f(x) is no product. Of f(x + 1) nobody knows, unless f is a function elsewhere; nor of the letters
 * that results use for functions, but for sums, as in C(1 + r); nor of F(2) − F(0). */
export function parseUnknownFunction(
  name: VariableNode,
  stream: TokenStream,
  builder: TreeBuilder,
  isCertain: boolean,
): CasNode | undefined {
  const inner = stream.peekGroup();
  if (!inner) return undefined;
  if (isStatement(inner)) throw new Error(`Unknown function:${name.name}`);
  const isValued = stream.valuedLetters.has(name.name);
  const isUsual = isValued || name.indexStr !== undefined || /^[fWSCKE𝜁]$/u.test(name.name);
  // Results have the power of a function behind its name.
  const isRaised = isPowerIndex(stream.peekNextToken(inner.length + 3));
  const isFactor =
    !/^[fW𝜁]$/u.test(name.name) && (isRaised || (!isValued && inner.some(isSumSign)));
  if (!isCertain && (!isUsual || isFactor)) return undefined;
  stream.advanceToken();
  const values = builder.parseArguments(stream);
  const known = name.indexStr === undefined && resultFunctions.get(name.name);
  if (known && !inner.some(isSumSign)) return genericFunction(known, values);
  const kind = isCertain ? "unknown-function" : "function-or-product";
  const args = [{ symbols: [name] }, ...values];
  return { type: "func-symbol", kind: "container", name: kind, args };
}

/** What P(X ≤ 2), P(A ∩ B) and P(B | A) have in their brackets, and no factor ever has. */
const isStatement = (tokens: CasTokens): boolean =>
  tokens.some(
    (token) =>
      token.type === "relation-token" || (token.type === "infix-func-token" && token.op !== "mod"),
  ) || tokens.filter(({ type }) => type === "bar-token").length % 2 === 1;

/** Letters under which results show a function. */
const resultFunctions: ReadonlyMap<string, string> = new Map([
  ["W", "LambertW"],
  ["𝜁", "zeta"],
]);

const isSumSign = (token: CasToken): boolean =>
  token.type === "op-token" && /^[+-]$/.test(token.op);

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

export const isPowerIndex = (
  token: CasToken | undefined,
): token is Extract<CasToken, { readonly groupType: "power-index" }> =>
  token?.type === "container-token" && token.groupType === "power-index";

const isNumeral = ({ type }: CasNode): boolean =>
  type === "number-symbol" || type === "float-symbol" || type === "op-symbol";

const isAngleUnit = (node: CasNode): boolean =>
  node.type === "var-symbol" && /^[π𝜋°]$/u.test(node.name);

export const startsArgument = (token: CasToken | undefined): boolean =>
  isWord(token) ||
  token?.type === "number-token" ||
  token?.type === "name-token" ||
  token?.type === "bar-token" ||
  (token?.type === "container-token" && token.groupType !== "power-index");

/** Another function or sign begins something new. */
export const startsFactor = (token: CasToken | undefined): boolean =>
  token?.type === "number-token" ||
  token?.type === "encoded-var-token" ||
  isOpenBracket(token) ||
  (token?.type === "text-token" && !isFunctionName(token.text)) ||
  (token?.type === "container-token" && /^(frac|sqrt|binom|matrix)$/.test(token.groupType));
