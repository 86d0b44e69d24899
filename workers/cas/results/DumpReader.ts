/*
 * Reads the dump of a SymPy result into the tree that is later written as blocks. `read` is the
 * entry: it converts the whole dump through `c`, which looks up the node's kind in a table and
 * recurses into the arguments, and then passes the tree through the transforms. Entries of the
 * table get the reader as an argument, and through it the options, the name parser and the helpers
 * for larger kinds. What `c` returns is therefore still untransformed, and helpers that call it
 * must not expect merged fractions or ordered sums.
 */
import { AddTransforms } from "./AddTransforms.ts";
import { blackboardSetLetters, numberSymbolMap } from "./constantSigns.ts";
import { FracTransforms } from "./FracTransforms.ts";
import { floatTextParser } from "./floatTextParser.ts";
import { GenericFuncReader } from "./GenericFuncReader.ts";
import { MulTransforms } from "./MulTransforms.ts";
import { NDimArrayReader } from "./NDimArrayReader.ts";
import { NotTransforms } from "./NotTransforms.ts";
import { PolyElementReader } from "./PolyElementReader.ts";
import { PowTransforms } from "./PowTransforms.ts";
import { prKit } from "./prKit.ts";
import { QuantityReader } from "./QuantityReader.ts";
import { SetReader } from "./SetReader.ts";
import { SqrtTransforms } from "./SqrtTransforms.ts";
import { SymbolNameParser } from "./SymbolNameParser.ts";
import { TensorReader } from "./TensorReader.ts";
import type {
  BracketKind,
  ConversionOps,
  DumpNode,
  NodeReader,
  PrList,
  PrListType,
  PrNode,
} from "./types.ts";

/** Reads one dump into the tree that the writer takes. */
export class DumpReader implements NodeReader {
  readonly symbolLatexNames: NodeReader["symbolLatexNames"];
  readonly ops: ConversionOps;
  readonly nameParser: SymbolNameParser;
  readonly genericFunc: GenericFuncReader;
  /**
   * These helpers are made before the constructor's body runs, so they must not use the options or
   * the name parser while being constructed. `genericFunc` is made in the constructor because it
   * needs the finished name parser.
   */
  readonly set = new SetReader(this);
  readonly nDimArray = new NDimArrayReader(this);
  readonly polyElement = new PolyElementReader(this);
  readonly quantity = new QuantityReader(this);
  readonly tensor = new TensorReader(this);

  /** They build on each other's results: powers become fractions before fractions merge. */
  private readonly transforms = [
    new PowTransforms(),
    new FracTransforms(),
    new MulTransforms(),
    new SqrtTransforms(),
    new AddTransforms(),
    new NotTransforms(),
  ];

  constructor(symbolLatexNames: NodeReader["symbolLatexNames"], ops: ConversionOps) {
    this.symbolLatexNames = symbolLatexNames;
    this.ops = ops;
    this.nameParser = new SymbolNameParser(symbolLatexNames);
    this.genericFunc = new GenericFuncReader(this, this.nameParser);
  }

  read(dump: DumpNode): PrNode {
    // Several solutions are listed as in a text: "x = −1, 1", since "[−1, 1]" is an interval.
    const isListing = dump.func === "List" && !!dump.args?.length;
    // Only a list at the top that isn't empty loses its brackets. An empty one, or one inside
    // another result, is read by the table and keeps them.
    const tree = isListing ? prKit.varList(this.m(dump.args ?? []), listed) : this.c(dump);
    // Each group works on the tree that the previous one returned, so changing the order of the
    // groups changes the result.
    return this.transforms.reduce((node, group) => group.transform(node, this.ops), tree);
  }

  c(node: DumpNode): PrNode {
    if (typeof node?.func !== "string") throw new Error("This isn't a result of SymPy");
    // The check for an own property matters because the kind comes from the data: "constructor"
    // would otherwise find what every object inherits, instead of being read as a function.
    const read = Object.hasOwn(readers, node.func) ? readers[node.func] : undefined;
    // The kind serves as the name only if the dump has none, since the spread comes later and
    // overrides it.
    return read ? read(node, this) : this.genericFunc.convert({ name: node.func, ...node });
  }

  m(nodes: readonly DumpNode[]): readonly PrNode[] {
    return nodes.map((node) => this.c(node));
  }
}

type Read = (node: DumpNode, reader: DumpReader) => PrNode;
const listed = { separator: "," } as const;

/**
 * The helpers from here to `operator` are constants that are called while the table is being
 * built, so they have to stay above it.
 */
const number: Read = ({ value = "" }) => prKit.int(value);
const numberSymbol: Read = ({ func }, { ops }) => numberSymbolMap.map(func, ops);
const setLetter: Read = ({ func }) => blackboardSetLetters.map(func);
const word =
  (text: string): Read =>
  () =>
    prKit.var(text, { normalText: true });
const list =
  (type: PrListType): Read =>
  ({ args = [] }, reader) =>
    prKit.list(type, reader.m(args)) as PrList;
const items =
  (bracket: BracketKind): Read =>
  ({ args = [] }, reader) =>
    prKit.brackets(reader.m(args), bracket);
/** What is written above a matrix is no exponent to compute with. */
const above =
  (sign: string): Read =>
  ({ args = [] }, reader) => ({
    ...prKit.pow(first(args, reader), prKit.var(sign)),
    preventTransform: true,
  });
/**
 * Expects exactly two arguments, the left side and the right side.
 */
const relation =
  (sign: string): Read =>
  ({ args = [] }, reader) => {
    const [left, right] = reader.m(args) as [PrNode, PrNode];
    return prKit.rel(sign, left, right);
  };
/**
 * A higher value binds closer. The kind is kept as `nativeType` and the flag as `nativeInfo`,
 * because the writers decide by them, for example when they put brackets around a formula inside
 * another one.
 */
const operator =
  (op: string, precedentValue: number, isBoolean?: boolean): Read =>
  ({ args = [], func }, reader) =>
    prKit.bin(reader.m(args), op, {
      precedentValue,
      nativeType: func,
      ...(isBoolean && { nativeInfo: { isBoolean } }),
    });

/**
 * An argument that is missing leaves an empty place instead of failing.
 */
function first(args: readonly DumpNode[], reader: DumpReader): PrNode {
  return args[0] ? reader.c(args[0]) : prKit.empty();
}

/** A value and its condition. The last piece is for whatever the others leave. */
function readPiece({ args = [] }: DumpNode, reader: DumpReader): PrNode {
  const [value, condition] = args as [DumpNode, DumpNode];
  // SymPy gives the last piece the condition True, which would say nothing to a reader.
  const isRest = condition.func === "BooleanTrue";
  return prKit.varList([
    reader.c(value),
    isRest ? prKit.var("otherwise", { normalText: true }) : reader.c(condition),
  ]);
}

/** What formulas have in one sign, for `joinDegreeSigns`. */
const degrees: ReadonlyMap<string, string> = new Map([
  ["℃", "°C"],
  ["℉", "°F"],
]);

/** Every other kind is read as a function of its own name. */
const readers: Readonly<Record<string, Read>> = {
  Symbol: ({ name = "" }, { nameParser, ops }) => {
    const { constants, units } = ops.upright;
    // Both this lookup and the ones for units and constants take the name as it came; the quotes
    // are removed only for display. "℃" becomes a quantity with the sign "°C".
    const degree = degrees.get(name);
    const sign = prKit.var(degree ?? name.replaceAll('"', ""), { bold: "upright" });
    // Units are checked before constants, so a name in both sets is a unit. A name in neither is
    // parsed, which can split it into a letter and its indices.
    if (degree || units.has(name)) return prKit.quantity(sign);
    return constants.has(name) ? sign : nameParser.parseSymbol(name);
  },
  MatrixSymbol: ({ name = "" }, { nameParser, ops }) =>
    nameParser.parseSymbol(name, ops.matrixSymbol.style === "bold"),
  Str: ({ value = "" }) => prKit.var(value, { normalText: true }),

  Integer: number,
  One: number,
  NegativeOne: number,
  Zero: number,
  Rational: ({ args = [] }, reader) => {
    const [numerator, denominator] = reader.m(args) as [PrNode, PrNode];
    return prKit.frac(numerator, denominator);
  },
  Float: ({ value = "" }, { ops }) =>
    floatTextParser.parse(ops.float.keepsPoint ? value : value.replace(/\.0$/, "")),
  NaN: numberSymbol,
  Infinity: numberSymbol,
  // A product with −1 and not a sign of its own, so that the rules for negative factors apply to
  // it as well.
  NegativeInfinity: () => prKit.mul([prKit.negativeOne(), prKit.var("∞")]),
  ComplexInfinity: numberSymbol,
  Exp1: numberSymbol,
  ImaginaryUnit: numberSymbol,
  Pi: numberSymbol,
  EulerGamma: numberSymbol,
  Catalan: numberSymbol,
  GoldenRatio: numberSymbol,
  HBar: numberSymbol,
  TribonacciConstant: numberSymbol,
  BooleanTrue: word("True"),
  BooleanFalse: word("False"),
  NoneType: word("Unknown"),

  // The mark for a given order has to survive, because the ordering of sums respects it.
  Add: ({ args = [], ordered }, reader) => ({ ...prKit.add(reader.m(args)), ordered }),
  Mul: ({ args = [], ordered, unevaluated }, reader) => {
    // Units move behind the other factors, which keep their order among themselves: m · 3 · x
    // becomes 3 · x · m. A product that is marked as unevaluated stays as it was entered.
    const factors = reader.m(args);
    // SymPy has units among the letters.
    const sorted = unevaluated
      ? factors
      : factors.toSorted((a, b) => Number(prKit.isWordUnit(a)) - Number(prKit.isWordUnit(b)));
    return { ...prKit.mul(sorted), ordered, unevaluated };
  },
  Pow: ({ args = [] }, reader) => {
    const [base, exponent] = reader.m(args) as [PrNode, PrNode];
    return prKit.pow(base, exponent);
  },
  /** Of what doesn't commute: a fraction would hide on which side it stands. */
  MatPow: ({ args = [] }, reader) => {
    const [base, exponent] = reader.m(args) as [PrNode, PrNode];
    return { ...prKit.pow(base, exponent), preventTransform: true };
  },
  Inverse: above("-1"),
  Transpose: above("T"),
  Adjoint: above("†"),
  Mod: operator("mod", 50),

  GenericFunc: (node, { genericFunc }) => genericFunc.convert(node),
  Abs: items("|"),
  Determinant: items("|"),
  AccumulationBounds: items("<"),
  Lambda: ({ args = [] }, reader) => {
    const [signature, expression] = reader.m(args) as [PrNode, PrNode];
    // A single variable stands bare, as in x ↦ x + 1, while several get brackets. The value 5 is
    // the lowest in this table, so an implication with its 10 needs no brackets on the right.
    const variables = prKit.singleOrBrackets(prKit.extractIfVarList(signature));
    return prKit.bin([variables, expression], "↦", { precedentValue: 5 });
  },

  // The first argument is the expression, the others are the steps. `partial` later decides
  // between ∂ and d.
  Derivative: ({ args = [], partial }, reader) => ({
    ...prKit.list("Derivative", reader.m(args)),
    partial,
  }),
  Integral: list("Integral"),
  Sum: list("Sum"),
  Product: list("Product"),
  Limit: list("Limit"),
  Subs: list("Subs"),
  Order: list("Order"),
  Piecewise: ({ args = [] }, reader) =>
    prKit.list(
      "Piecewise",
      args.map((piece) => readPiece(piece, reader)),
    ),
  /** 𝓛ₜ[f](s), and with the exponent −1 the way back. */
  UnifiedTransform: ({ args = [], inversed, name = "" }, reader) => {
    const [expression, from, to] = reader.m(args) as [PrNode, PrNode, PrNode];
    const sign = prKit.var(name, { bold: "calligraphic" });
    // Without `preventTransform` the exponent −1 could be turned into a fraction, although it
    // stands for the inverse here.
    const indexed = inversed
      ? { ...prKit.pow(sign, prKit.negativeOne(), from), preventTransform: true }
      : prKit.index(sign, from);
    // Sign, expression and variable form a list without a separator, so they are written next to
    // each other.
    return prKit.varList([indexed, prKit.brackets([expression], "["), prKit.brackets([to])]);
  },

  Equality: relation("=="),
  Unequality: relation("≠"),
  StrictLessThan: relation("<"),
  LessThan: relation("≤"),
  StrictGreaterThan: relation(">"),
  GreaterThan: relation("≥"),
  /** a = b < c, with the signs among its arguments. */
  Chain: ({ args = [] }, reader) =>
    prKit.varList(
      args.map((arg) => (arg.func === "Str" ? prKit.var(arg.value ?? "") : reader.c(arg))),
    ),
  And: operator("∧", 20, true),
  Or: operator("∨", 18, true),
  Xor: operator("⊻", 16, true),
  Implies: operator("⇒", 10, true),
  Equivalent: operator("⇔", 10, true),
  Not: ({ args = [] }, reader) => ({
    ...prKit.unary(first(args, reader), "¬", "before"),
    nativeType: "Not",
    nativeInfo: { isBoolean: true },
  }),

  List: items("["),
  Tuple: items("("),
  FiniteSet: items("{"),
  Interval: ({ args = [] }, reader) => {
    // The two flags tell whether an end is left out. With True and False for 0 and 1, the left
    // bracket is round and the right one square: (0, 1].
    const [from, to, isOpenLeft, isOpenRight] = args as [DumpNode, DumpNode, DumpNode, DumpNode];
    return prKit.varList(reader.m([from, to]), {
      ...listed,
      bracket: isOpenLeft.func === "BooleanTrue" ? "(" : "[",
      rightBracket: isOpenRight.func === "BooleanTrue" ? "(" : "[",
    });
  },
  EmptySet: () => prKit.var("∅"),
  Naturals: setLetter,
  // There is no letter of its own for the naturals with zero, so the one for the naturals gets the
  // index 0.
  Naturals0: () => prKit.index(blackboardSetLetters.map("Naturals"), prKit.zero()),
  UniversalSet: setLetter,
  Reals: setLetter,
  Integers: setLetter,
  Rationals: setLetter,
  Complexes: setLetter,
  Contains: operator("∈", 30),
  Union: operator("∪", 42),
  Intersection: operator("∩", 44),
  Complement: operator("∖", 42),
  SymmetricDifference: operator("△", 42),
  ProductSet: operator("×", 46),
  ImageSet: (node, { set }) => set.convert(node),
  ConditionSet: (node, { set }) => set.convert(node),
  ComplexRegion: (node, { set }) => set.convert(node),

  Matrix: ({ args = [] }, reader) => {
    // The dump holds all elements in one list and the shape beside it, such as six elements and
    // (2, 3). The writer cuts the list into rows by that shape, so the elements have to stay in
    // row order.
    const [elements = [], shape = []] = reader.m(args).map(prKit.extractIfVarList);
    const [rows = 0, columns = 0] = shape.map(prKit.extractIntegerValue);
    return prKit.matrix(elements, rows, columns, "[");
  },
  NDimArray: (node, { nDimArray }) => nDimArray.convert(node),
  Tensor: (node, { tensor }) => tensor.tensor(node),
  TensorIndex: (node, { tensor }) => tensor.tensorIndex(node),
  /** An element of a matrix or of an indexed name. */
  Indexed: ({ args = [] }, reader) => {
    // The first argument is the name, and all others go into one index with commas between them,
    // as in A with the index 1,2.
    const [base = prKit.empty(), ...indices] = reader.m(args);
    return prKit.index(base, prKit.varList(indices, { separator: "," }));
  },
  KroneckerProduct: operator("⊗", 50),
  TensorProduct: operator("⊗", 50),
  HadamardProduct: operator("∘", 50),

  // Elements of polynomial rings and of fraction fields share one reader, which has to tell them
  // apart by the node.
  PolyElement: (node, { polyElement }) => polyElement.convert(node),
  FracElement: (node, { polyElement }) => polyElement.convert(node),
  Quantity: (node, { quantity }) => quantity.convert(node),
};
