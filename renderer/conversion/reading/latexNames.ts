// What the readers of LaTeX know by name, besides the symbols of the registry.
import { findDelimiter } from "../../symbols/delimiters/delimiterCatalogue.ts";
import type { SymbolDefinition } from "../../symbols/types.ts";

/** An environment may end with the name of another one of its family. */
export interface Environment {
  readonly family: "equation" | "multline" | "alignment" | "matrix" | "array";
  /** Of a grid in mathematics. */
  readonly command?: string;
  /** In text, where it stands on lines of its own. */
  readonly displayed?: string;
  /** An argument stands behind the name. */
  readonly hasArgument?: boolean;
  /** Has columns for the signs of relations alone. */
  readonly isEqnArray?: boolean;
  /** The second column is text. */
  readonly hasWords?: boolean;
}

const aligned = { family: "alignment", command: "\\aligned", displayed: "\\align" } as const;
const gathered = { family: "alignment", command: "\\gathered", displayed: "\\gather" } as const;
const matrix = (command: string): Environment => ({ family: "matrix", command });

/** A star only says that nothing is numbered, but for the names that have one here. */
export const mathEnvironments = new Map<string, Environment>([
  ["equation", { family: "equation" }],
  ["displaymath", { family: "equation" }],
  ["math", { family: "equation" }],
  ["multline", { family: "multline", displayed: "\\multiline" }],
  ["align", aligned],
  ["flalign", aligned],
  ["alignat", { ...aligned, hasArgument: true }],
  ["xalignat", { ...aligned, hasArgument: true }],
  ["xxalignat", { ...aligned, hasArgument: true }],
  ["eqnarray", { ...aligned, isEqnArray: true }],
  ["IEEEeqnarray", { ...aligned, hasArgument: true, isEqnArray: true }],
  ["gather", gathered],
  ...["matrix", "pmatrix", "bmatrix", "Bmatrix", "vmatrix", "Vmatrix", "smallmatrix"].map(
    (name): [string, Environment] => [name, matrix(`\\${name}`)],
  ),
  // Small ones in the usual size
  ...["p", "b", "B", "v", "V"].map((fence): [string, Environment] => [
    `${fence}smallmatrix`,
    matrix(`\\${fence}matrix`),
  ]),
  ["cases", matrix("\\cases")],
  ["cases*", { ...matrix("\\cases"), hasWords: true }],
  ["dcases*", { ...matrix("\\cases"), hasWords: true }],
  ["dcases", matrix("\\cases")],
  ["drcases", matrix("\\drcases")],
  ["rcases", matrix("\\drcases")],
  ["aligned", matrix("\\aligned")],
  ["alignedat", { ...matrix("\\aligned"), hasArgument: true }],
  ["split", matrix("\\aligned")],
  ["gathered", matrix("\\gathered")],
  ["array", { family: "array", command: "\\array", hasArgument: true }],
]);

/** Commands whose arguments are keys, files and numbers, which no text is made of. */
export const hasKeys =
  /^\\(?:[a-zA-Z]*cite[a-z]*|[a-zA-Z]*ref|[gG]ls[a-z]*|bibitem|ce|ding|(?:fp|int)eval|genfrac|include(?:graphics)?|input|num|pgfmath[a-z]+|qty|SI|SIrange|si|unit)$/;

/** Parts of proofs, boxes and words between rows, whose arguments are text in formulas, too. */
export const textParts =
  /^\\(?:AxiomC|[A-Z][a-z]+InfC|(?:Left|Right)Label|(?:short)?intertext|[lr]lap|(?:f|fcolor|color|frame|make|par|resize|rotate|scale)box)$/;

/** Blocks that formulas don't take. */
export const isForText = (definition: SymbolDefinition): boolean =>
  [definition.getSymbolInfo()].flat().some((info) => info.insertInTextModeOnly);

/** Boxes of Z notation. */
export const zEnvironments = new Set(["schema", "axdef", "gendef", "zed"]);

/** Of commands whose arguments aren't their elements, one by one. */
export const argumentCounts: Readonly<Record<string, number>> = {
  "\\longdivision": 0,
  "\\binom": 2,
  "\\prescript": 3,
  "\\tallymark": 1,
  "\\bra": 1,
  "\\ket": 1,
  "\\bra\\ket": 2,
  "\\expval": 2,
  "\\mel": 3,
};

const delimiterNames: Readonly<Record<string, string>> = {
  "<": "\\angle",
  ">": "\\angle",
  "\\langle": "\\angle",
  "\\rangle": "\\angle",
  "\\{": "{",
  "\\}": "}",
  "\\lbrace": "{",
  "\\rbrace": "}",
  "\\lbrack": "[",
  "\\rbrack": "]",
  "\\vert": "|",
  "\\lvert": "|",
  "\\rvert": "|",
  "\\|": "\\Vert",
  "\\lVert": "\\Vert",
  "\\rVert": "\\Vert",
};

/** The command of the block for what stands behind "\left" or "\right". */
export function findDelimiterCommand(side: "\\left" | "\\right", sign: string): string | undefined {
  return findDelimiter(side + (delimiterNames[sign] ?? sign))?.command;
}
