/*
 * Turns a dumped function call into a print node by looking its name up in a table of forms. The
 * arguments are converted first, so a form receives finished nodes and only arranges them as
 * scripts, brackets or plain arguments. Most table entries come from small builders that fix a
 * letter and tell which argument goes where; the irregular functions have a form of their own. A
 * name without an entry is written as an ordinary function through the name parser.
 */
import { prKit } from "./prKit.ts";
import type { SymbolNameParser } from "./SymbolNameParser.ts";
import type { DumpNode, FuncLayout, NodeReader, PrNode } from "./types.ts";

/** Writes SymPy's functions as mathematics does: "besselj(n, x)" is J with the order below it. */
export class GenericFuncReader {
  private readonly main: NodeReader;
  private readonly nameParser: SymbolNameParser;

  constructor(main: NodeReader, nameParser: SymbolNameParser) {
    this.main = main;
    this.nameParser = nameParser;
  }

  convert({ name = "", args = [] }: DumpNode): PrNode {
    // The logarithm takes the name chosen in the options before the lookup, so the table is
    // searched for that name.
    const written = name === "log" ? this.main.ops.log.natural : name;
    // Object.hasOwn keeps a user's function called "toString" or "constructor" from finding a
    // member that each object inherits.
    const form = Object.hasOwn(funcForms, written) ? funcForms[written] : undefined;
    return (form ?? named(written))(this.main.m(args), this.nameParser);
  }
}

/**
 * Receives the converted arguments in SymPy's order. The parser is passed along for forms that go
 * through named; others ignore it.
 */
type FuncForm = (args: readonly PrNode[], nameParser: SymbolNameParser) => PrNode;

// The shapes. "First" and "second" tell which argument becomes a script.

/** The arguments stay as they are; the name may spell out scripts, as "f_1" does. */
function named(name: string, layout?: FuncLayout): FuncForm {
  return (args, nameParser) => nameParser.parse(name, (base) => prKit.genFunc(base, args, layout));
}

/**
 * besselj(n, x) gives J(x) with index n. Without arguments the index is an empty node.
 */
function firstIndexOfGenericFunc(name: string, layout?: FuncLayout): FuncForm {
  return ([first = prKit.empty(), ...rest]) =>
    prKit.index(prKit.genFunc(name, rest, layout), first);
}

/**
 * hankel1(n, x) gives H(x) with "(1)" above and n below; the third argument of prKit.pow is the
 * index.
 */
function firstIndexOfGenericFuncWithPow(name: string, power: string): FuncForm {
  return ([first, ...rest]) => prKit.pow(prKit.genFunc(name, rest), prKit.var(power), first);
}

/**
 * LambertW(x, k) gives W(x) with index k, and LambertW(x) plain W(x).
 */
function secondIndexOfGenericFunc(name: string): FuncForm {
  return ([first = prKit.empty(), second]) => {
    const applied = prKit.genFunc(name, [first]);
    return second ? prKit.index(applied, second) : applied;
  };
}

/**
 * Ynm(n, m, θ, φ) gives Y(θ, φ) with n below and m above. Without a second argument there is
 * nothing to put above, so it throws.
 */
function indexPowerGenericFunc(name: string): FuncForm {
  return ([index, power, ...rest]) => {
    if (!power) throw new Error("not enough params");
    // An order of −1 makes no fraction.
    return { ...prKit.pow(prKit.genFunc(name, rest), power, index), preventTransform: true };
  };
}

/** @param count how many arguments behind the first stand above, in brackets */
function indexPowerBracketGenericFunc(name: string, count: number, layout?: FuncLayout): FuncForm {
  // With a count of 2, jacobi(n, a, b, x) gives P(x) with n below and (a, b) above. Fewer than
  // count arguments behind the first throw.
  return ([index, ...rest]) => {
    if (rest.length < count) throw new Error("not enough params");
    const power = prKit.brackets(rest.slice(0, count));
    return prKit.pow(prKit.genFunc(name, rest.slice(count), layout), power, index);
  };
}

const commaList = (...items: readonly PrNode[]) => prKit.varList(items, { separator: "," });
const whole = { powerIndexPos: "wrap-all" } as const;
const powerAfter = { powerIndexPos: "power-after" } as const;
const endPower = { allowAncesstorPowerAtEnd: true } as const;
const operatorName = { forceUsingOperatorName: true } as const;

/**
 * Keys are the function names as they arrive from the dump, with the logarithm already renamed.
 */
const funcForms: Readonly<Record<string, FuncForm>> = {
  // Each pair arrives as a list of key and value, which is opened and joined again with a colon.
  dict: (pairs) =>
    prKit.brackets(
      pairs.map((pair) => prKit.varList(prKit.extractIfVarList(pair), { separator: ":" })),
      "{",
    ),
  exp: ([exponent = prKit.one()]) => ({
    // A fraction below a fraction bar would hide that this is the exponential function.
    ...prKit.pow(prKit.var("e"), exponent),
    preventTransform: true,
  }),
  binomial: (args) => prKit.list("Binomial", args),
  factorial: ([value = prKit.empty()]) => prKit.unary(value, "!", "after"),
  subfactorial: ([value = prKit.empty()]) => prKit.unary(value, "!", "before"),
  factorial2: ([value = prKit.empty()]) => prKit.unary(value, "!!", "after"),
  floor: (args) => prKit.brackets(args, "floor"),
  ceiling: (args) => prKit.brackets(args, "ceil"),
  conjugate: ([value = prKit.empty()]) => prKit.over("overline", value),
  min: named("min", { powerIndexPos: "all-after" }),
  max: named("max", { powerIndexPos: "all-after" }),
  log: named("log", powerAfter),
  ln: named("ln", powerAfter),

  polylog: firstIndexOfGenericFunc("Li"),
  besselj: firstIndexOfGenericFunc("J"),
  bessely: firstIndexOfGenericFunc("Y"),
  besseli: firstIndexOfGenericFunc("I"),
  besselk: firstIndexOfGenericFunc("K"),
  jn: firstIndexOfGenericFunc("j"),
  yn: firstIndexOfGenericFunc("y"),
  hankel1: firstIndexOfGenericFuncWithPow("H", "(1)"),
  hankel2: firstIndexOfGenericFuncWithPow("H", "(2)"),
  hn1: firstIndexOfGenericFuncWithPow("h", "(1)"),
  hn2: firstIndexOfGenericFuncWithPow("h", "(2)"),
  stieltjes: firstIndexOfGenericFunc("𝛾", powerAfter),
  catalan: firstIndexOfGenericFunc("C"),
  bernoulli: firstIndexOfGenericFunc("B"),
  fibonacci: firstIndexOfGenericFunc("F"),
  lucas: firstIndexOfGenericFunc("L"),
  tribonacci: firstIndexOfGenericFunc("T"),
  euler: firstIndexOfGenericFunc("E"),
  expint: firstIndexOfGenericFunc("E"),
  // bell(n) is B with index n and bell(n, x) adds the argument x. Only bell(n, k, list) has two
  // indices, with the members of the list as arguments; a different count takes the first form.
  bell([first = prKit.empty(), second, list, ...more], nameParser) {
    if (!second || !list || more.length > 0) {
      // The gaps left by destructuring are removed, or undefined would be passed on as an
      // argument.
      const rest = [second, list, ...more].filter((arg) => arg !== undefined);
      return firstIndexOfGenericFunc("B")([first, ...rest], nameParser);
    }
    const applied = prKit.genFunc("B", prKit.extractIfVarList(list));
    return prKit.index(applied, commaList(first, second));
  },
  chebyshevt: firstIndexOfGenericFunc("T", whole),
  chebyshevu: firstIndexOfGenericFunc("U", whole),
  legendre: firstIndexOfGenericFunc("P", whole),
  laguerre: firstIndexOfGenericFunc("L", whole),
  hermite: firstIndexOfGenericFunc("H", whole),
  jacobi: indexPowerBracketGenericFunc("P", 2, endPower),
  gegenbauer: indexPowerBracketGenericFunc("C", 1, endPower),
  assoc_legendre: indexPowerBracketGenericFunc("P", 1),
  assoc_laguerre: indexPowerBracketGenericFunc("L", 1),
  LambertW: secondIndexOfGenericFunc("W"),
  Ynm: indexPowerGenericFunc("Y"),
  Znm: indexPowerGenericFunc("Z"),

  fresnels: named("S"),
  fresnelc: named("C"),
  elliptic_k: named("K"),
  elliptic_f: named("F", { argSeparator: "|" }),
  elliptic_e: named("E", { argSeparator: "|" }),
  // Two arguments are parted by a bar. With three, the first is set off by a semicolon and the bar
  // comes between the others: n; φ | m.
  elliptic_pi: (args, nameParser) =>
    named("𝛱", { argSeparator: args.length > 2 ? ";|" : "|" })(args, nameParser),
  primenu: named("𝜈", whole),
  primeomega: named("𝛺", whole),
  totient: named("𝜙", whole),
  reduced_totient: named("𝜆", whole),
  uppergamma: named("𝛤"),
  lowergamma: named("𝛾"),
  gamma: named("𝛤"),
  dirichlet_eta: named("𝜂"),
  lerchphi: named("𝛷"),
  // divisor_sigma(n, k) puts k below and keeps n as the argument; with a single argument there is
  // no index.
  divisor_sigma: (args, nameParser) =>
    (args.length === 2 ? secondIndexOfGenericFunc("𝜎") : named("𝜎"))(args, nameParser),
  // One or two arguments give 𝜎 with a star above and the second, if there is one, below. Other
  // counts are written as a plain function.
  udivisor_sigma: ([value, index, ...more], nameParser) =>
    value && more.length === 0
      ? prKit.pow(prKit.genFunc("𝜎", [value]), prKit.var("*"), index)
      : named("𝜎")(
          [value, index, ...more].filter((arg) => arg !== undefined),
          nameParser,
        ),
  // Bypasses the name parser, which could read the underscore as the start of an index.
  polar_lift: (args) => prKit.genFunc("polar_lift", args),
  KroneckerDelta: named("𝛿", powerAfter),
  DiracDelta: named("𝛿", powerAfter),
  beta: named("B", operatorName),
  // No Greek letter, but the first letters of a name.
  Chi: (args) => prKit.genFunc("Chi", args, operatorName),
  mathieuc: named("C", powerAfter),
  mathieus: named("S", powerAfter),
  // The prime is set as a power of the applied function.
  mathieucprime: (args) => prKit.pow(prKit.genFunc("C", args, endPower), prKit.var("′")),
  mathieusprime: (args) => prKit.pow(prKit.genFunc("S", args, endPower), prKit.var("′")),

  /** Its nine arguments are the four counts, the four lists of parameters and the variable. */
  meijerg([p, q, m, n, ...args]) {
    // The first four arguments are cast, so they are taken to be present. The counts m and n stand
    // above the G, p and q below it, and the four lists fill a table of two rows: an, ap over bm,
    // bq.
    const [an, ap, bm, bq, value = prKit.empty()] = args;
    const sign = prKit.pow(
      prKit.var("G"),
      commaList(m as PrNode, n as PrNode),
      commaList(p as PrNode, q as PrNode),
    );
    return prKit.varList([sign, parameters([an, ap, bm, bq], 2, value)]);
  },
  // Gives p before the F and q below it, then the two lists on top of each other, as in ₂F₁.
  hyper([p, q, ap, bq, value = prKit.empty()]) {
    const sign = prKit.index(prKit.var("F"), q as PrNode);
    const prescript = prKit.list("PrescriptIdx", [p as PrNode]);
    return prKit.varList([prescript, sign, parameters([ap, bq], 1, value)]);
  },
};

/** Lists of parameters in two rows, a bar and the variable. */
function parameters(
  lists: readonly (PrNode | undefined)[],
  columns: number,
  value: PrNode,
): PrNode {
  // A missing list still fills its cell with an empty node, so the cells keep their places in the
  // table.
  const cells = lists.map((list) => prKit.removeVarListBracket(list ?? prKit.empty()));
  return prKit.varList([prKit.matrix(cells, 2, columns), value], { separator: "|", bracket: "(" });
}
