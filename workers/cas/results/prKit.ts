// Builds and tests the nodes of the tree in which a result is rewritten.
import type {
  BracketKind,
  FuncLayout,
  PrBinaryOp,
  PrFrac,
  PrGenericFunc,
  PrIndex,
  PrListOf,
  PrListType,
  PrMatrix,
  PrNode,
  PrOverSymbol,
  PrPow,
  PrQuantity,
  PrRelational,
  PrSqrt,
  PrUnaryOp,
  PrVar,
  PrVarList,
  VarListLayout,
} from "./types.ts";

type VarOptions = Pick<PrVar, "bold" | "normalText" | "nativeType">;
/**
 * All optional, since `bin` has a default for the strength and the other two may be absent.
 */
type BinaryOptions = Partial<Pick<PrBinaryOp, "precedentValue" | "nativeType" | "nativeInfo">>;

/** Each call makes a new record. */
export const prKit = {
  var: (name: string, options?: VarOptions): PrVar => ({
    type: "Var",
    kind: "Leaf",
    name,
    ...options,
  }),
  int,
  // Keeps the text as it is, so "3.0" doesn't turn into "3".
  float: (text: string): PrVar => prKit.var(text, { nativeType: "Float" }),
  one: (): PrVar => int(1),
  negativeOne: (): PrVar => int(-1),
  zero: (): PrVar => int(0),
  /** Shows nothing. */
  empty: (): PrVar => prKit.var(""),

  list,
  add: (terms: readonly PrNode[]) => list("Add", terms),
  mul: (factors: readonly PrNode[]) => list("Mul", factors),
  // The index is appended only when there is one, because the number of symbols tells whether the
  // power has it: a with 2 and i gives [a, 2, i].
  pow: (base: PrNode, exponent: PrNode, index?: PrNode): PrPow => ({
    type: "Pow",
    kind: "Container",
    symbols: index ? [base, exponent, index] : [base, exponent],
  }),
  index: (base: PrNode, index: PrNode): PrIndex => ({
    type: "Index",
    kind: "Container",
    symbols: [base, index],
  }),
  frac: (numerator: PrNode, denominator: PrNode): PrFrac => ({
    type: "Frac",
    kind: "Container",
    symbols: [numerator, denominator],
  }),
  // A single symbol means a square root; a cube root has the 3 as its second.
  sqrt: (radicand: PrNode, degree?: PrNode): PrSqrt => ({
    type: "Sqrt",
    kind: "Container",
    symbols: degree ? [radicand, degree] : [radicand],
  }),
  genFunc: (
    func: string | PrNode,
    args: readonly PrNode[],
    layout?: FuncLayout,
  ): PrGenericFunc => ({
    type: "GenericFunc",
    kind: "Container",
    func,
    symbols: args,
    ...layout,
  }),
  // Strength 0 is the weakest: `opJoin` by its own rule puts such an operand in parentheses beside
  // any sign of relation, sum or product. Pass `precedentValue` where that is too much.
  bin: (operands: readonly PrNode[], op: string, options?: BinaryOptions): PrBinaryOp => ({
    type: "BinaryOp",
    kind: "Container",
    symbols: operands,
    op,
    precedentValue: 0,
    ...options,
  }),
  unary: (operand: PrNode, op: string, position: "before" | "after"): PrUnaryOp => ({
    type: "UnaryOp",
    kind: "Container",
    symbols: [operand],
    op,
    position,
  }),
  rel: (op: string, left: PrNode, right: PrNode): PrRelational => ({
    type: "Relational",
    kind: "Container",
    symbols: [left, right],
    op,
    nativeInfo: { isRelational: true },
  }),
  over: (accent: string, node: PrNode): PrOverSymbol => ({
    type: "OverSymbol",
    kind: "Container",
    symbols: [node],
    accent,
  }),
  varList: (items: readonly PrNode[], layout?: VarListLayout): PrVarList => ({
    type: "VarList",
    kind: "Container",
    symbols: items,
    ...layout,
  }),
  /** Items between brackets, with commas. */
  brackets: (items: readonly PrNode[], bracket: BracketKind = "("): PrVarList =>
    prKit.varList(items, { separator: ",", bracket }),
  // The items must already lie row by row, and their number isn't checked. With 3 columns, the
  // second row starts at item 3.
  matrix: (
    items: readonly PrNode[],
    row: number,
    column: number,
    bracket?: BracketKind,
  ): PrMatrix => ({
    type: "Matrix",
    kind: "Container",
    symbols: items,
    row,
    column,
    bracket,
  }),
  // The unit is in `pr` and not in `symbols`, so a step that walks the symbols of a tree doesn't
  // reach it.
  quantity: (pr: PrNode): PrQuantity => ({
    type: "Quantity",
    kind: "Container",
    symbols: [],
    pr,
  }),
  /** Such as km². The degree sign stands at its number. */
  isWordUnit(node: PrNode): boolean {
    // A power counts by its base, however deep; a quantity that holds a power inside itself
    // doesn't count.
    if (node.type === "Pow") return prKit.isWordUnit(node.symbols[0]);
    return node.type === "Quantity" && node.pr.type !== "Pow";
  },

  /** The items of a list, or the node alone. */
  extractIfVarList: (node: PrNode): readonly PrNode[] =>
    node.type === "VarList" ? node.symbols : [node],
  // Changes a copy. The separator stays, so the items still have their commas.
  removeVarListBracket: (node: PrNode): PrNode =>
    node.type === "VarList" ? { ...node, bracket: undefined, rightBracket: undefined } : node,
  singleOrBrackets: (items: readonly PrNode[]): PrNode =>
    items.length === 1 ? (items[0] as PrNode) : prKit.brackets(items),
  /** A sum or product of the items in their order; zero when there are none. */
  zeroOrSingleOr(type: "Add" | "Mul", items: readonly PrNode[]): PrNode {
    // A single item comes back as it is, without a list around it. An empty product gives zero
    // too, not one.
    if (items.length < 2) return items[0] ?? prKit.zero();
    // The mark says that the order is meant, so that later sorting leaves the items where they
    // are.
    return { ...(type === "Add" ? prKit.add(items) : prKit.mul(items)), ordered: true };
  },

  // Compares the text: a float "1" is one, but "1.0" isn't.
  isOne: (node: PrNode | undefined): boolean => isNumber(node) && node.name === "1",
  isNegativeOne: (node: PrNode | undefined): boolean => isNumber(node) && node.name === "-1",
  isZero: (node: PrNode | undefined): boolean => node?.type === "Var" && node.name === "0",
  isInfinity: (node: PrNode | undefined): boolean => node?.type === "Var" && node.name === "∞",
  // Minus infinity in the form of a product, [-1, ∞], as `floatTextParser` builds it.
  isNegativeInfinity: (node: PrNode): boolean =>
    isNegated(node, "Var") && prKit.isInfinity(node.symbols[1]),
  isNumber,
  isIntType,
  isNegativeInt: (node: PrNode | undefined): node is PrVar =>
    isIntType(node) && node.name.startsWith("-"),
  // Zero has no minus sign and must be excluded by name; it is neither positive nor negative here.
  isPositiveInt: (node: PrNode | undefined): node is PrVar =>
    isIntType(node) && !node.name.startsWith("-") && node.name !== "0",
  // A float gives nothing, even "2.0". Beyond 2^53 the number may differ from the digits in the
  // name.
  extractIntegerValue: (node: PrNode | undefined): number | undefined =>
    isIntType(node) ? Number(node.name) : undefined,

  isNegated,

  symbolEquals,
};

const oneTypes = new Map([
  ["1", "One"],
  ["-1", "NegativeOne"],
]);

/**
 * Takes text as well, so that long integers keep all their digits. The type follows from that
 * text: "1" left over from "-1" becomes "One" again.
 */
function int(value: number | string): PrVar {
  const name = String(value);
  return prKit.var(name, { nativeType: oneTypes.get(name) ?? "Integer" });
}

function list<Type extends PrListType>(type: Type, symbols: readonly PrNode[]): PrListOf<Type> {
  return { type, kind: "Container", symbols };
}

const intTypes: readonly (string | undefined)[] = ["Integer", "One", "NegativeOne"];

/**
 * The type decides, not the name: a leaf "2" without `nativeType` is no integer.
 */
function isIntType(node: PrNode | undefined): node is PrVar {
  return node?.type === "Var" && intTypes.includes(node.nativeType);
}

/**
 * Constants such as 𝜋 and ∞ are leaves too, but no numbers in this sense.
 */
function isNumber(node: PrNode | undefined): node is PrVar {
  return node?.type === "Var" && (node.nativeType === "Float" || isIntType(node));
}

/** The product of minus one and a node of that kind. */
function isNegated(node: PrNode, type: PrNode["type"]): node is PrListOf<"Mul"> {
  // The minus one must come first and have one partner: -1·x·y doesn't pass.
  if (node.type !== "Mul" || node.symbols.length !== 2) return false;
  return prKit.isNegativeOne(node.symbols[0]) && node.symbols[1]?.type === type;
}

/** Field by field; a field without value is as good as none. */
function symbolEquals(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (typeof a !== "object" || typeof b !== "object" || !a || !b) return false;
  // Takes the keys of both sides, or a field that only `b` has would go unnoticed. Lists of
  // different length differ in this way too.
  const keys = new Set([...Object.keys(a), ...Object.keys(b)]);
  const [left, right] = [a, b] as Record<string, unknown>[];
  return [...keys].every((key) => symbolEquals(left?.[key], right?.[key]));
}
