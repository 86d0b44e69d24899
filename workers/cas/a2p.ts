/*
 * Writes a tree of typed mathematics as the text of one Python expression built from SymPy calls.
 * A list of nodes is split at the first level of signs that occurs in it, each side is written the
 * same way, and what has no such signs left is written node by node and joined. Constructs such as
 * powers or integrals write their arguments first and put them into a template. Two further
 * entries handle chains of relations and assumptions, and give undefined where the formula has
 * another shape. What can't be written throws an error meant to be read by the user.
 */
import {
  isRelation,
  type Nodes,
  type Sign,
  signLevels,
  splitAtSigns,
} from "../typed-math/signLevels.ts";
import { symbolUtils } from "../typed-math/symbolUtils.ts";
import { sympyFunctionPaths } from "../typed-math/sympyNames.ts";
import { group, isMatrixNode, listNodes } from "../typed-math/treeNodes.ts";
import type { CasNode, CasTree, FuncNode, VariableNode } from "../typed-math/types.ts";
import { pythonText } from "./pythonText.ts";

/** Writes an expression tree as one Python expression. */
export class PythonWriter {
  private symbolOverrides: ReadonlySet<string> = new Set();

  /**
   * The names hold for every later conversion until the next call, so they must be set before
   * converting; a call without names clears them.
   */
  setSymbolOverrides(names: ReadonlySet<string> = new Set()) {
    this.symbolOverrides = names;
  }

  /**
   * An arrow function, because it is handed to map by itself and still needs its "this".
   */
  convert = ({ symbols }: CasTree): string => this.writeList(symbols);

  /** "a = b < c" with its sides in their order, which "a = b and b < c" has lost. Nothing when the
   * formula is no such chain. */
  convertChain({ symbols }: CasTree): string | undefined {
    // The first level with a sign in it is where writeList would split, too. If that isn't the
    // relations, the formula is something larger, such as two relations joined by "∧", and no
    // chain.
    const [isSign] = signLevels.filter((isSign) => splitAtSigns(symbols, isSign).signs.length > 0);
    const { operands, signs } = splitAtSigns(symbols, isRelation);
    // SymPy would call a name and a set different.
    const isOfSets = signs[0] === "=" && operands.some((operand) => operand.some(isSet));
    if (isSign !== isRelation || (signs.length < 2 && !isOfSets)) return undefined;
    // For a = b < c this gives ___tvChain(a,Str('='),b,Str('<'),c): every side but the first is
    // preceded by its sign.
    const parts = operands.flatMap((operand, index) => [
      ...(index > 0 ? [`Str('${signs[index - 1]}')`] : []),
      this.writeList(operand),
    ]);
    return `___tvChain(${parts.join()})`;
  }

  /** SymPy draws its conclusions from predicates: "x > 0" helps only as "x is positive". Nothing when
   * the assumption is no inequality. */
  convertInequalityAssumption({ symbols }: CasTree): string | undefined {
    const { operands, signs } = splitAtSigns(symbols, isRelation);
    const [left, right] = operands;
    // Chains have more than one sign, and "=" and "∈" have no predicate, so both end in undefined.
    const predicate = signs.length === 1 && inequalityPredicates.get(signs[0] as string);
    if (!predicate || !left || !right) return undefined;
    // Comparing with 0 needs no difference: x > 0 becomes Q.positive(x), but x > 3 becomes
    // Q.positive((x)-(3)).
    const isZero =
      right.length === 1 && right[0]?.type === "number-symbol" && right[0].value === "0";
    const difference = isZero
      ? this.writeList(left)
      : `(${this.writeList(left)})-(${this.writeList(right)})`;
    return `${predicate}(${difference})`;
  }

  /** Python would bind these signs otherwise than mathematics does, so they become calls. */
  private writeList(nodes: Nodes): string {
    // The order of signLevels is the precedence: the first level found is split first and so ends
    // up as the outermost call. The sides come back here for the levels after it.
    for (const isSign of signLevels) {
      const { operands, signs } = splitAtSigns(nodes, isSign);
      if (signs.length === 0) continue;
      if (operands.some(({ length }) => length === 0)) {
        throw new Error(`One side of "${signs.join(" ")}" is empty`);
      }
      const texts = operands.map((operand) => this.writeList(operand));
      // Must come before the next check, which then sees the changed sign. So 3⁻¹ mod 7 goes to
      // ___tvMod, while 725/7 mod 7 stays with Mod.
      if (signs[0] === "mod" && isOfPowers(operands[0])) signs[0] = "(mod)";
      // Python works out arguments before a call. Inside the lambda, a purely numeric side such as
      // a huge power isn't computed until the lambda is called.
      if (signs[0] === "(mod)" && operands[0]?.every(isOfNumbers)) {
        texts[0] = `___tvAsWritten(lambda: ${texts[0]})`;
      }
      return isSign === isRelation ? writeRelations(texts, signs) : writeCalls(texts, signs);
    }
    // The texts are joined without anything between them, so each construct must bring the
    // brackets that hold it together beside its neighbours.
    return nodes.map((node) => this.writeNode(node)).join("");
  }

  private writeNode(node: CasNode): string {
    if (hasEmptyPlace(node)) throw new Error("Empty place");
    switch (node.type) {
      // Only zeros before another digit are dropped: 007 becomes 7, while 0 and 0.5 stay.
      case "number-symbol":
      case "float-symbol":
        // Python refuses 007.
        return node.value.replace(/^0+(?=\d)/, "");
      case "op-symbol":
        return node.op === "×" ? "*" : node.op;
      case "var-symbol":
        return symbolUtils.findConstant(node, this.symbolOverrides) ?? symbolUtils.symbolName(node);
      case "group-symbol":
        return `(${this.writeList(node.symbols)})`;
      case "generic-func-symbol": {
        const [value, divisor, ...others] = node.args;
        // Written as a function, mod(a, b) is turned into the sign between two groups, so that the
        // special treatment of powers in writeList applies to it as well.
        if (/^b?mod$/.test(node.name) && value && divisor && others.length === 0) {
          return this.writeList([group(value.symbols), mod, group(divisor.symbols)]);
        }
        const isOfMatrix = node.args.some(({ symbols }) => symbols.some(isMatrixNode));
        // Bars around a matrix mean its determinant, so they get the same call as the determinant
        // construct.
        if (node.name === "abs" && isOfMatrix) return `__bars(${node.args.map(this.convert)})`;
        const path = sympyFunctionPaths.get(node.name);
        if (!path) throw new Error(`Unrecognized function:${node.name}`);
        return `${path}(${node.args.map(this.convert).join(",")})`;
      }
      case "func-symbol":
        return this.writeConstruct(node);
      // Splitting uses these signs up, so one that arrives here stands where it joins nothing.
      case "relation-symbol":
      case "infix-func-symbol":
        throw new Error(`${node.type} outside its list`);
    }
  }

  private writeConstruct(node: FuncNode): string {
    const texts = node.args.map(this.convert);
    // A missing argument reads as empty text; the root relies on that to tell a square root from
    // one with a degree.
    const [first = "", second = "", ...rest] = texts;
    switch (node.name) {
      // As operators they also work on matrices.
      case "power":
        // A matrix in the exponent is written through exp and log. Otherwise x² gives ((x)**(2)),
        // and an exponent with a division, such as a/2, gives __power(sympify(x),a/2).
        if (node.args[1]?.symbols.some(isMatrixNode)) return `exp(log(${first})*(${second}))`;
        return isFraction(node.args[1])
          ? `__power(sympify(${first}),${second})`
          : `((${first})**(${second}))`;
      case "root":
        return second ? `__root(sympify(${first}),sympify(${second}))` : `sqrt(${first})`;
      // The inverse of a matrix is a power, too.
      case "quotient":
        return `((${first})*((${second})**(-1)))`;
      case "determinant":
        return `__bars(${first})`;
      case "transpose":
        return `(${first}).T`;
      case "dot":
      case "cross":
        return `(${first}).${node.name}(${second})`;
      // Here and in the next case the first argument is only a name and is quoted instead of
      // written as a symbol; the indices or arguments start with the second.
      case "indexed":
        return `IndexedBase(${pythonText(letterOf(node).name)})[${[second, ...rest].join(",")}]`;
      case "unknown-function":
        return `Function(${pythonText(symbolUtils.symbolText(letterOf(node)))})(${[second, ...rest].join(",")})`;
      case "function-or-product":
        throw new Error(`Unclear product:${letterOf(node).name}(…)`);
      case "factorial":
        return `factorial(${first})`;
      case "binomial":
        return `binomial(${first},${second})`;
      case "finite-set":
        return `FiniteSet(${texts.join(",")})`;
      case "set-builder":
        return this.writeSetBuilder(node.args);
      case "matrix": {
        // The entries lie row by row in one list. With 2 rows and 3 columns the slices are 0 to 2
        // and 3 to 5, which gives Matrix([[a,b,c],[d,e,f]]).
        const { row = 0, column = 0 } = node;
        const rows = Array.from({ length: row }, (_, index) =>
          texts.slice(index * column, (index + 1) * column).join(","),
        );
        return `Matrix([[${rows.join("],[")}]])`;
      }
      case "piecewise": {
        // Values and conditions alternate, so only even indexes start a case. An empty condition
        // becomes True: x if x > 0, otherwise 0 gives Piecewise((x,Gt(x,0)),(0,True)).
        const cases = texts.flatMap((value, index) =>
          index % 2 === 0 ? [`(${value},${texts[index + 1] || "True"})`] : [],
        );
        return `Piecewise(${cases.join(",")})`;
      }
      case "limit":
        return `limit(${first},${second},${rest.join()}${node.side ? `,'${node.side}'` : ""})`;
      case "integral":
        // With bounds the brackets make a tuple, (x,0,1); without them (x) is just x, and the
        // integral is indefinite.
        return `integrate(${first},(${[second, ...rest].join(",")}))`;
      case "derivative":
        return `diff(${first},${[second, ...rest].join(",")})`;
      case "value-at":
        return `Subs(${texts.join(",")})`;
      // Any other name is written as the Python function itself, followed by its range, so a
      // construct that needs another form must get a case of its own.
      default:
        return `${node.name}(${first},(${[second, ...rest].join(",")}))`;
    }
  }

  /** {x ∈ A | condition}, {x | condition} or {expression | x ∈ A}. */
  private writeSetBuilder([left, right]: readonly CasTree[]): string {
    const [element, base] = splitMembership(left);
    const condition = right?.symbols ?? [];
    const isVariable = element.length === 1 && element[0]?.type === "var-symbol";
    // {x ∈ A | x > 0} becomes ConditionSet(x,Gt(x,0),A); without "∈ A" the universal set stands in
    // its place.
    if (isVariable) {
      const set = base ? this.writeList(base) : "S.UniversalSet";
      return `ConditionSet(${this.writeList(element)},${this.writeList(condition)},${set})`;
    }
    // With anything but a lone variable on the left, the membership has to be on the right: {x² |
    // x ∈ A} becomes ImageSet(Lambda(x,((x)**(2))),A).
    const [variable, set] = splitMembership(right);
    if (base || !set)
      throw new Error('A set by a rule looks like "{x ∈ A | x > 0}" or "{x² | x ∈ A}"');
    const lambda = `Lambda(${this.writeList(variable)},${this.writeList(element)})`;
    return `ImageSet(${lambda},${this.writeList(set)})`;
  }
}

/** The name of an unknown function or of indexed values. */
const letterOf = ({ args: [name] }: FuncNode) => name?.symbols[0] as VariableNode;

/** A square root has no degree, the last case of a function no condition. SymPy itself finds out
 * about matrices. */
const hasEmptyPlace = (node: CasNode): boolean =>
  node.kind === "container" &&
  !["finite-set", "matrix", "piecewise"].includes(node.name) &&
  node.args.some(({ symbols }, index) => symbols.length === 0 && !(node.name === "root" && index));

/** Then a power is a root, which may be real where SymPy has a complex one. */
const isFraction = (exponent: CasTree | undefined): boolean =>
  exponent?.symbols.some(isDivision) ?? false;

/**
 * A division comes in two forms, as a sign in a row and as a fraction; both count.
 */
const isDivision = (node: CasNode): boolean =>
  (node.type === "op-symbol" && node.op === "/") ||
  (node.type === "func-symbol" && node.name === "quotient");

const mod: CasNode = { type: "infix-func-symbol", kind: "leaf", op: "mod" };

/** Number theory writes inverses as powers, as in 3⁻¹ mod 7; what remains of 725/7 is a fraction. */
const isOfPowers = (nodes: Nodes = []): boolean => {
  // One division outside the exponents is enough to make it a fraction, whatever powers stand
  // beside it.
  const parts = nodes.flatMap(listParts);
  return parts.some(isPower) && !parts.some(isDivision);
};

const isPower = (node: CasNode): node is FuncNode =>
  node.type === "func-symbol" && node.name === "power";

/** With what stands in brackets and below powers, but not in exponents. */
const listParts = (node: CasNode): Nodes => {
  // Of a power only the base is entered, so the division in 2^(1/2) isn't seen by isOfPowers.
  const inner = node.type === "group-symbol" ? node : isPower(node) ? node.args[0] : undefined;
  return [node, ...(inner?.symbols.flatMap(listParts) ?? [])];
};

/** Its powers may be too large to be worked out. */
const isOfNumbers = (node: CasNode): boolean =>
  listNodes({ symbols: [node] }).every(
    (part) =>
      ["number-symbol", "op-symbol", "group-symbol"].includes(part.type) ||
      (part.type === "func-symbol" && ["power", "quotient"].includes(part.name)),
  );

const calls: Readonly<Record<Sign, string>> = {
  "=": "Eq",
  "<": "Lt",
  ">": "Gt",
  "≤": "Le",
  "≥": "Ge",
  "≠": "Ne",
  "∈": "Contains",
  "⇔": "Equivalent",
  "⇒": "Implies",
  "∨": "Or",
  "⊻": "Xor",
  "∧": "And",
  "∪": "Union",
  "∖": "Complement",
  "∩": "Intersection",
  mod: "Mod",
  "(mod)": "___tvMod",
};

/**
 * Each predicate is applied to left minus right, so its sign is that of the comparison with zero.
 */
const inequalityPredicates: ReadonlyMap<string, string> = new Map([
  ["<", "Q.negative"],
  [">", "Q.positive"],
  ["≤", "Q.nonpositive"],
  ["≥", "Q.nonnegative"],
  ["≠", "~Q.zero"],
]);

/** Or the sign between two. */
const isSet = (node: CasNode): boolean =>
  (node.type === "func-symbol" && /^(finite-set|set-builder)$/.test(node.name)) ||
  (node.type === "infix-func-symbol" && /^[∪∩∖]$/.test(node.op)) ||
  (node.type === "var-symbol" && node.name === "EmptySet");

/** a < b < c means both. */
function writeRelations(texts: readonly string[], signs: readonly Sign[]): string {
  // Every inner side is used twice: a < b < c becomes And(Lt(a,b),Lt(b,c)).
  const relations = signs.map(
    (sign, index) => `${calls[sign]}(${texts[index]},${texts[index + 1]})`,
  );
  return relations.length === 1 ? relations.join() : `And(${relations.join(",")})`;
}

/** From left to right, but a ⇒ b ⇒ c is a ⇒ (b ⇒ c). */
function writeCalls(texts: readonly string[], signs: readonly Sign[]): string {
  const [first = "", ...others] = texts;
  // The first sign speaks for the whole row. Folding from the right gives Implies(a,Implies(b,c)),
  // whereas a ∖ b ∖ c below becomes Complement(Complement(a,b),c).
  if (signs[0] === "⇒") {
    return texts.reduceRight((right, left) => `Implies(${left},${right})`);
  }
  return others.reduce(
    (left, right, index) => `${calls[signs[index] as Sign]}(${left},${right})`,
    first,
  );
}

/**
 * The sides of "x ∈ A". Without the sign the second is undefined, which the callers test; a
 * missing tree gives an empty first side.
 */
function splitMembership(tree: CasTree | undefined): readonly [Nodes, Nodes | undefined] {
  const { operands } = splitAtSigns(tree?.symbols ?? [], (sign) => sign === "∈");
  return [operands[0] ?? [], operands[1]];
}
