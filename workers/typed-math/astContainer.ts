/*
 * Turns one drawn construct into nodes of the syntax tree. Fractions, roots, binomials, matrices
 * and cases carry all of their content in the token, while derivatives, sums, limits and integrals
 * also read on in the shared stream to find what they act on. Scripts go the other way and rework
 * the last node that has already been read. Nested token lists go back through the builder, so
 * constructs may stand inside each other. Input without a clear meaning throws, but a subscript on
 * a variable that can't be parsed merely leaves its indices out.
 */
import { modelSerializer } from "../../renderer/model/records/modelSerializer.ts";
import { isCloseBracket, isOpenBracket } from "./bracketTokens.ts";
import { findDerivative, findDifferentials } from "./differentials.ts";
import { symbolUtils } from "./symbolUtils.ts";
import { sympyConstantNames } from "./sympyNames.ts";
import type { TokenStream } from "./TokenStream.ts";
import type { TreeBuilder } from "./t2a.ts";
import { group, isMatrixNode, listNodes } from "./treeNodes.ts";
import type {
  CasNode,
  CasToken,
  CasTokens,
  CasTree,
  ContainerToken,
  FuncName,
  FuncNode,
  PowerIndexContent,
  TokenCell,
} from "./types.ts";

type Nodes = readonly CasNode[];
type ContentOf<Type> = Extract<ContainerToken, { readonly groupType: Type }>;

/** Reads the constructs that the editor draws: fractions, roots, matrices, and the signs that act on
 * what stands behind them. */
export const astContainer = {
  parse(token: ContainerToken, stream: TokenStream, builder: TreeBuilder): Nodes {
    const tree = (tokens: CasTokens) => builder.parseTokens(tokens);
    switch (token.groupType) {
      case "frac": {
        // Asked first, because d/dx arrives as an ordinary fraction. It then takes the term behind
        // it from the stream, which a quotient never does.
        const derivative = findDerivative(token);
        if (derivative) return [parseDerivative(derivative, stream, builder)];
        return [func("quotient", [token.enumerator, token.denominator].map(tree))];
      }
      case "sqrt":
        return [func("root", [token.base, token.root].map(tree))];
      case "binom":
        return [func("binomial", [tree(token.top), tree(token.bottom)])];
      case "matrix": {
        // The cells are laid out row by row, so the arguments alone don't tell the shape. Six of
        // them may be 2 × 3 or 3 × 2, and row and column decide. The width is that of the first
        // row, or 0 without rows.
        const args = token.cells.flat().map(({ tokens }) => tree(tokens));
        const [row, column] = [token.cells.length, token.cells[0]?.length ?? 0];
        const matrix = { ...func("matrix", args), row, column };
        return [token.isDeterminant ? func("determinant", [{ symbols: [matrix] }]) : matrix];
      }
      case "cases":
        // Each row yields a value and then its condition, so two rows make four arguments in the
        // order value, condition, value, condition.
        return [func("piecewise", token.cells.flatMap(splitCase).map(tree))];
      case "big-operator":
        return [parseBigOperator(token, stream, builder)];
      case "limit":
        return [parseLimit(token, stream, builder)];
      case "integral":
        return [parseIntegral(token, stream, builder)];
      case "power-index":
        // Without nodes to attach to, this always ends in the error about a missing base.
        return astContainer.applyScripts([], token, builder);
    }
  },

  /** The scripts belong to the last node: 2x² is twice the square of x. */
  applyScripts(nodes: Nodes, token: PowerIndexContent, builder: TreeBuilder): Nodes {
    const last = nodes.at(-1);
    // A sign or a relation can't carry scripts, so "2 + ²" is refused like a script at the very
    // start.
    if (!last || last.type === "op-symbol" || last.type === "relation-symbol") {
      throw new Error("Missing base for power");
    }
    const before = nodes.slice(0, -1);
    const [sign, ...others] = token.power;
    if (last.type === "var-symbol") refuseNumbering(last.name, token.power);
    const isTransposed = sign?.type === "text-token" && sign.text === "T" && others.length === 0;
    // Only a matrix is transposed. On any other base a raised T goes on as an ordinary exponent.
    if (isTransposed && isMatrixNode(last)) {
      return [...before, func("transpose", [{ symbols: [last] }])];
    }
    // With a power in the token, x² followed by ³ becomes x^(2³). With a subscript alone, the base
    // gets it: x² followed by ₁ becomes (x₁)².
    if (last.type === "func-symbol" && last.name === "power") {
      const [base = { symbols: [] }, exponent = { symbols: [] }] = last.args;
      // A power typed behind another one stands as high as that one's exponent, and belongs to it.
      const args =
        token.power.length > 0
          ? [base, { symbols: astContainer.applyScripts(exponent.symbols, token, builder) }]
          : [{ symbols: astContainer.applyScripts(base.symbols, token, builder) }, exponent];
      return [...before, { ...last, args }];
    }
    // Must come before applyIndex, which would take the lower bound of a bracket for a place such
    // as "x = 2" and refuse a plain 0.
    if (last.type === "group-symbol" && hasIndex(token) && token.power.length > 0) {
      return [...before, parseBounds(last, token, builder)];
    }
    // The subscript goes on first, so that x₁² is the square of x₁. Without a power the indexed
    // node stands as it is.
    const base = applyIndex(last, token, builder);
    return [
      ...before,
      token.power.length > 0 ? astContainer.power([base], builder.parseTokens(token.power)) : base,
    ];
  },

  power: (base: Nodes, exponent: CasTree): CasNode => func("power", [{ symbols: base }, exponent]),
};

/** f⁽²⁾ and f⁽ⁿ⁾ are derivatives. But many type x^(2) and a^(x). */
function refuseNumbering(letter: string, [open, content, close, ...others]: CasTokens) {
  // Exactly one token may stand between the brackets. f^(2) and f^(n) are refused, while f^(n + 1)
  // has no closing bracket in third place and stays a power.
  const isGroup = isOpenBracket(open) && isCloseBracket(close) && others.length === 0;
  if (!isGroup || !/^[fgh]$/.test(letter)) return;
  if (content?.type !== "number-token" && content?.type !== "text-token") return;
  throw new Error(`Unclear exponent:(${content.text})`);
}

function func(name: FuncName, args: readonly CasTree[]): FuncNode {
  return { type: "func-symbol", kind: "container", name, args };
}

/** An emptied box is no subscript, although it is still in the document. */
const hasIndex = ({ indexRaw }: PowerIndexContent): boolean =>
  indexRaw?.lines.some(({ blocks }) => blocks.some(({ type, text }) => type || text.trim())) ??
  false;

/**
 * Puts the subscript on a node according to its kind: a place for a bracketed group, indices for a
 * variable, an error for the rest. The early return matters for numbers and functions, which may
 * well have a power but no subscript.
 */
function applyIndex(node: CasNode, token: PowerIndexContent, builder: TreeBuilder): CasNode {
  const { indexRaw, readIndex } = token;
  if (!hasIndex(token)) return node;
  if (node.type === "group-symbol") return parseValueAt(node, readIndex(), builder);
  if (node.type !== "var-symbol") throw new Error("Unsupported subscript");
  // Constants with names of two or more characters take no free subscript, as they would turn into
  // some other variable. A name of one letter isn't caught here and gets its subscript like other
  // variables.
  if (/^\w{2,}$/.test(node.name) && sympyConstantNames.has(node.name)) {
    return { ...node, name: parseSetWithIndex(node.name, readIndex()) };
  }
  // The text of the subscript is kept even when its mathematics can't be read and indices is
  // undefined. The fallback to no lines only satisfies the types, since hasIndex has found content
  // in the box.
  const indexStr = modelSerializer.stringifyStripId({ lines: indexRaw?.lines ?? [] });
  return { ...node, indexStr, indices: parseIndices(readIndex, builder) };
}

/** ℕ₀ is the only one that has a name. */
function parseSetWithIndex(name: string, [index, ...others]: CasTokens): string {
  const isZero = index?.type === "number-token" && index.text === "0" && others.length === 0;
  if (name !== "Naturals" || !isZero) throw new Error("Unsupported subscript");
  return "Naturals0";
}

/** Results have the slope at a place as "d/dx f(x)", a bar, and "x = 2" at its foot. */
function parseValueAt(node: CasNode, place: CasTokens, builder: TreeBuilder): CasNode {
  // Only an equals sign separates the variable from its value. "x = 2" gives the two sides that
  // are needed; "2" gives one and "x = y = 2" three, and both throw.
  const isEquals = (token: CasToken) => token.type === "relation-token" && token.op === "=";
  const sides = splitAt(place, isEquals).map((tokens) => builder.parseTokens(tokens));
  if (sides.length !== 2) throw new Error("Unsupported subscript");
  return func("value-at", [{ symbols: [node] }, ...sides]);
}

/** What an integral grows by between its bounds, as in [x²]₀¹. */
function parseBounds(node: CasNode, token: PowerIndexContent, builder: TreeBuilder): CasNode {
  // Each bound is read by itself. One with a relation, as "x = 1", names its variable; a bare 1
  // needs the bracket to contain a single variable that it can stand for.
  const parseAt = (bound: CasTokens): CasNode => {
    const isNamed = bound.some(({ type }) => type === "relation-token");
    if (isNamed) return parseValueAt(node, bound, builder);
    const letter = findOnlyLetter({ symbols: [node] }, builder);
    return func("value-at", [{ symbols: [node] }, letter, builder.parseTokens(bound)]);
  };
  const minus: CasNode = { type: "op-symbol", kind: "leaf", op: "-" };
  // The power is the upper bound and comes first: [x²]₀¹ becomes x² at 1 minus x² at 0, held
  // together as one node.
  return group([parseAt(token.power), minus, parseAt(token.readIndex())]);
}

function findOnlyLetter(tree: CasTree, builder: TreeBuilder): CasTree {
  // In [x²] only x can be meant, but in [ax²] the bound might belong to a or x, so two names
  // throw, and so does none. The node itself is returned, which keeps a subscript it has.
  const names = builder.extractAllVarNames(tree);
  const letter = listNodes(tree).find(
    (node) => node.type === "var-symbol" && names.has(symbolUtils.symbolName(node)),
  );
  if (names.size !== 1 || !letter) throw new Error("Unclear bounds");
  return { symbols: [letter] };
}

/** Nothing for a subscript that is no mathematics. */
function parseIndices(
  readIndex: PowerIndexContent["readIndex"],
  builder: TreeBuilder,
): readonly CasTree[] | undefined {
  // A failure while reading or parsing the subscript is no failure of the formula. The variable
  // keeps its indexStr, and only the indices are missing.
  try {
    const parts = splitAt(readIndex(), ({ type }) => type === "coma-token");
    return parts.flatMap((tokens): readonly CasTree[] => {
      const tree = builder.toAst(tokens);
      const letters = tree.symbols.filter(({ type }) => type === "var-symbol");
      // In aᵢⱼ stand two indices and no product.
      const isList = tokens.length === 1 && tokens[0]?.type === "text-token";
      // "i, j" has been split at the comma already. A single text "ij" gives one tree for each
      // letter, while "i + 1" stays one tree.
      return isList ? letters.map((letter) => ({ symbols: [letter] })) : [tree];
    });
  } catch {
    return undefined;
  }
}

/** The value and its condition, which the user may have put into one cell: "x, if x > 0". */
function splitCase([first, second]: readonly TokenCell[]): readonly [CasTokens, CasTokens] {
  // Only the first comma divides the cell. "x, if x > 0" gives the value x and the condition "x >
  // 0" once the word is filtered out; without a comma the whole first cell is the value, and the
  // second cell has the condition.
  const tokens = first?.tokens ?? [];
  const comma = tokens.findIndex(({ type }) => type === "coma-token");
  const value = comma < 0 ? tokens : tokens.slice(0, comma);
  const condition = [
    ...(comma < 0 ? [] : tokens.slice(comma + 1)),
    ...(second?.tokens ?? []),
  ].filter((token) => !isCaseWord(token));
  // Spaces and commas left at the end are cut off. When nothing else remains, as after
  // "otherwise", the index is -1 and the condition is empty.
  const end = condition.findLastIndex(
    ({ type }) => type !== "space-token" && type !== "coma-token",
  );
  return [value, condition.slice(0, end + 1)];
}

/** What stands before a condition, or in place of one. Other words may be quantities. */
const isCaseWord = (token: CasToken): boolean =>
  isText(token, /^(if|for|when|otherwise|else)$/) ||
  (token.type === "encoded-var-token" && foreignCaseWords.has(token.name.slice(1, -1)));

/**
 * Compared with the name without its first and last character, which are the quotes. The match is
 * exact, so a capital letter or another space makes it an ordinary quantity.
 */
const foreignCaseWords: ReadonlySet<string> = new Set([
  ...["wenn", "falls", "für", "sonst", "andernfalls"],
  ...["si", "cuando", "para", "en otro caso", "en caso contrario"],
  ...["pour", "quand", "sinon", "autrement"],
  ...["se", "quando", "per", "altrimenti", "caso contrário"],
]);

// Sums, products, limits

function parseBigOperator(
  { funcName, from, to }: ContentOf<"big-operator">,
  stream: TokenStream,
  builder: TreeBuilder,
): CasNode {
  const range = splitRange(from, to).map((tokens) => builder.parseTokens(tokens));
  // The arguments are the term, the index, the lower and the upper bound: n² from n = 1 to 10
  // gives n², n, 1, 10.
  return func(funcName, [parseTerm(stream, builder), ...range]);
}

/** The index and its bounds, from "n = 1" or from "1 ≤ n ≤ 9". */
function splitRange(from: CasTokens, to: CasTokens): readonly CasTokens[] {
  // Both notations end in the same order of index, lower and upper bound. "1 ≤ n ≤ 9" splits into
  // 1, n, 9 and is returned as n, 1, 9. That form has its upper bound inside, so anything above
  // the sign makes it unclear.
  const parts = splitAt(from, ({ type }) => type === "relation-token");
  const signs = from.flatMap((token) => (token.type === "relation-token" ? [token.op] : []));
  const [first = [], second = [], third = []] = parts;
  if (signs.join() === "=" && to.length > 0) return [first, second, to];
  if (signs.join() === "≤,≤" && to.length === 0) return [second, first, third];
  throw new Error("A sum or product needs an index with both bounds, such as n = 1 and 10");
}

/** A sign acts on the product behind it, up to the next sum, relation or bracket. */
function parseTerm(stream: TokenStream, builder: TreeBuilder): CasTree {
  // The callback tells where the term stops. A plus or minus stops it only after something has
  // been read, so that a sum over −n keeps its sign. Other operators, such as a multiplication,
  // carry on with the product.
  const symbols = builder.parseNodes(stream, (next, nodes) => {
    if (next.type === "op-token") return nodes.length > 0 && /^[+-]$/.test(next.op);
    if (next.type === "bracket-token") return next.state === "close";
    // Inside bars, a bar behind some content closes the absolute value around the sum. A bar in
    // first place opens a new one and belongs to the term.
    if (next.type === "bar-token") return nodes.length > 0 && stream.isInBars;
    return termEnds.includes(next.type);
  });
  if (symbols.length === 0) throw new Error("Unexpected end input");
  return { symbols };
}

const termEnds: readonly CasToken["type"][] = [
  ...(["relation-token", "infix-func-token", "coma-token"] as const),
];

function parseLimit(
  { from }: ContentOf<"limit">,
  stream: TokenStream,
  builder: TreeBuilder,
): CasNode {
  // Only the arrow divides, and exactly two parts must result: "x → 0" gives x and 0.
  const parts = splitAt(from, (token) => token.type === "relation-token" && token.op === "→");
  const [variable, target] = parts;
  if (!variable || !target || parts.length > 2) {
    throw new Error("A limit needs a variable and its target, such as x → 0");
  }
  const { tokens, side } = splitLimitTarget(target);
  const trees = [variable, tokens].map((part) => builder.parseTokens(part));
  // The side is a field of the node and no argument; it is undefined when the variable comes from
  // both sides.
  return { ...func("limit", [parseTerm(stream, builder), ...trees]), side };
}

/** In 0⁺, or 0+, the sign is no calculation but the side from which the variable comes. */
export function splitLimitTarget(target: CasTokens): {
  readonly tokens: CasTokens;
  readonly side: "+" | "-" | undefined;
} {
  const last = target.at(-1);
  // "0+" becomes 0 with the side "+". The length test keeps a target that is nothing but a sign
  // from becoming empty.
  if (target.length > 1 && last?.type === "op-token" && /^[+-]$/.test(last.op)) {
    return { tokens: target.slice(0, -1), side: last.op as "+" | "-" };
  }
  if (last?.type === "container-token" && last.groupType === "power-index") {
    const [sign] = last.power;
    // The raised sign must be the whole power. 0⁺ loses its script and gets a side, while x² keeps
    // its exponent.
    if (last.power.length === 1 && sign?.type === "op-token" && /^[+-]$/.test(sign.op)) {
      return { tokens: target.slice(0, -1), side: sign.op as "+" | "-" };
    }
  }
  return { tokens: target, side: undefined };
}

// Calculus

function parseIntegral(
  { intCount, from, to }: ContentOf<"integral">,
  stream: TokenStream,
  builder: TreeBuilder,
): CasNode {
  // The first comparison is true when just one bound is filled in. Double signs with bounds are
  // refused because nothing tells which variable they belong to.
  if (from.length > 0 !== to.length > 0 || (intCount > 1 && from.length > 0)) {
    throw new Error("An integral needs both bounds or none; write one sign for each variable");
  }
  const { integrand, variables, rest } = findDifferentials(stream.rest, intCount);
  // The integrand was taken from a copy of the rest, so the stream must go on behind the "dx".
  // Otherwise the caller would read the integrand a second time.
  stream.replaceRest(rest);
  let tree = builder.parseTokens(integrand);
  const bounds = from.length > 0 ? [from, to] : [];
  // The innermost variable comes first, and each round wraps the tree so far: with dx dy, the
  // integral over x becomes the integrand of the one over y.
  for (const variable of variables) {
    const args = [variable, ...bounds].map((tokens) => builder.parseTokens(tokens));
    tree = { symbols: [func("integral", [tree, ...args])] };
  }
  return tree.symbols[0] as CasNode;
}

function parseDerivative(
  variables: readonly CasTokens[],
  stream: TokenStream,
  builder: TreeBuilder,
): CasNode {
  const trees = variables.map((tokens) => builder.parseTokens(tokens));
  // The trees alternate between a variable and its order: ∂²/∂x∂y gives x, 1, y, 1 behind the
  // term.
  return func("derivative", [parseTerm(stream, builder), ...trees]);
}

/**
 * Separators are dropped, and n of them make n + 1 parts, which may be empty. Even an empty list
 * gives one part, so callers check the number of parts.
 */
export function splitAt(tokens: CasTokens, isSeparator: (token: CasToken) => boolean): CasTokens[] {
  const parts: CasToken[][] = [[]];
  for (const token of tokens) {
    if (isSeparator(token)) parts.push([]);
    else parts.at(-1)?.push(token);
  }
  return parts;
}

function isText(token: CasToken, words: RegExp): boolean {
  return token.type === "text-token" && words.test(token.text);
}
