import { supportedMathNames } from "../../workers/plot/formula/supportedMathNames.ts";
import { MathTokenizer } from "../../workers/typed-math/m2t.ts";
import {
  isRelation,
  type Nodes,
  signLevels,
  splitAtSigns,
} from "../../workers/typed-math/signLevels.ts";
import { splitAtCommas } from "../../workers/typed-math/splitAtCommas.ts";
import { TreeBuilder } from "../../workers/typed-math/t2a.ts";
import type { CasNode, CasTree, FuncNode } from "../../workers/typed-math/types.ts";
import { describeCasFailure } from "../cas/casFailure.ts";
import { decimalComma } from "../model/records/decimalComma.ts";
import type { EditorModel } from "../model/records/types.ts";

const tokenizer = new MathTokenizer();
const treeBuilder = new TreeBuilder({ hasUnknownFunctions: false });

/**
 * A formula of the editor as text for the plot worker. It is read as computer algebra reads it, so
 * that a curve and its slope belong together. Why a formula can't be read or drawn stands in the text,
 * so that the worker reports the expression.
 */
export function editorModelToExpression(model: EditorModel): string {
  try {
    const tokens = tokenizer.parse(model.lines.flatMap((line) => line.blocks));
    return splitAtCommas(tokens)
      .map((part) => writeTree(treeBuilder.toAst(part)))
      .join(", ");
  } catch (error) {
    const { summary } = describeCasFailure((error as Error).message);
    return `unreadable(${JSON.stringify(summary)})`;
  }
}

/** Of lists of points, which are plain text. */
export const editorModelToPlainText = (model: EditorModel): string =>
  model.lines
    .flatMap((line) => line.blocks.map((block) => block.text))
    .join("")
    .replaceAll(decimalComma, ".");

/** Letters of formulas are characters of their own: an italic alpha isn't the one of a keyboard. */
export const toPlainLetters = (text: string): string =>
  text.replace(/[\u{1d400}-\u{1d7ff}ℎ]/gu, (letter) => letter.normalize("NFKC"));

const writeTree = ({ symbols }: CasTree): string => writeList(symbols);

/** An equals sign compares only where a function in pieces asks for it. */
function writeList(nodes: Nodes, equals?: string): string {
  for (const isSign of signLevels) {
    const { operands, signs } = splitAtSigns(nodes, isSign);
    const [first = "", ...others] = signs.length > 0 ? operands.map((part) => writeList(part)) : [];
    if (isSign === isRelation && signs.length > 0) {
      const write = (sign: string) => (sign === "=" ? equals : relations[sign]) ?? unknown(sign);
      return others.reduce((left, right, index) => {
        return `${left} ${write(signs[index] as string)} ${right}`;
      }, first);
    }
    if (signs.length > 0) {
      return others.reduce((left, right, index) => {
        const sign = signs[index] as string;
        return `${connectives[sign] ?? unknown(sign)}(${left}, ${right})`;
      }, first);
    }
  }
  return nodes.map(writeNode).join("");
}

function unknown(what: string): never {
  throw new Error(`Unsupported operation:${what}`);
}

const relations: Readonly<Record<string, string>> = {
  "<": "<",
  ">": ">",
  "≤": "<=",
  "≥": ">=",
  "≠": "!=",
};

const connectives: Readonly<Record<string, string>> = {
  "∧": "and",
  "∨": "or",
  "⊻": "xor",
  mod: "mod",
};

function writeNode(node: CasNode): string {
  switch (node.type) {
    case "number-symbol":
    case "float-symbol":
      return node.value;
    case "op-symbol":
      return node.op === "×" ? "*" : node.op;
    case "var-symbol": {
      const letter = toPlainLetters(node.name).replaceAll("prime", "′");
      if (node.indexStr !== undefined)
        throw new Error(`Unknown value:${letter} with its subscript`);
      if (!/^.$/u.test(letter)) throw new Error(`Unknown value:${letter.replaceAll('"', "")}`);
      return constants[letter] ?? letter;
    }
    case "group-symbol":
      return `(${writeList(node.symbols)})`;
    case "generic-func-symbol":
      return writeCall(node.name, node.args.map(writeTree).join(", "));
    case "func-symbol":
      return writeConstruct(node);
    case "relation-symbol":
    case "infix-func-symbol":
      return unknown(node.op);
  }
}

const constants: Readonly<Record<string, string>> = { π: "pi", "°": "deg", "∞": "(1/0)" };

function writeCall(name: string, args: string): string {
  // Here all numbers are real.
  if (name === "re" || name === "conjugate") return `(${args})`;
  if (name === "im") return "0";
  const engineName = engineNames[name] ?? name;
  if (!supportedMathNames.functions.includes(engineName)) {
    throw new Error(`Unrecognized function:${name}`);
  }
  return `${engineName}(${args})`;
}

/** Functions that the engine calls otherwise. */
const engineNames: Readonly<Record<string, string>> = {
  ceiling: "ceil",
  "ceil-fun": "ceil",
  lg: "log10",
  sgn: "sign",
};

function writeConstruct({ name, args }: FuncNode): string {
  const [first = "", second = ""] = name === "piecewise" ? [] : args.map(writeTree);
  switch (name) {
    case "power":
      return `((${first})^(${second}))`;
    case "root":
      return second ? `((${first})^(1/(${second})))` : `sqrt(${first})`;
    case "quotient":
      return `((${first})/(${second}))`;
    case "factorial":
      return `factorial(${first})`;
    case "binomial":
      return `combinations(${first}, ${second})`;
    case "piecewise":
      return writeCases(args);
    case "finite-set":
      return args.length === 1 ? `(${first})` : unknown("{…}");
    default:
      throw new Error("Only formulas that give a number can be drawn");
  }
}

/**
 * The first piece whose condition holds. The engine notices by `breakMark` that another piece has
 * begun, so that the curve doesn't run from one to the other.
 */
function writeCases(args: readonly CasTree[]): string {
  const pieces = args.flatMap((value, index) =>
    index % 2 === 0 ? [{ value, condition: args[index + 1]?.symbols ?? [] }] : [],
  );
  return pieces.reduceRight((otherwise, { value, condition }, index) => {
    const piece = `(${writeTree(value)}) + breakMark(${index + 1})`;
    return condition.length > 0
      ? `(${writeList(condition, "==")} ? ${piece} : ${otherwise})`
      : `(${piece})`;
  }, "NotANumber()");
}
