// The environments of LaTeX by their names, those of formulas first.
import { fontSizeCommands } from "../../model/styles/fontSizeResolver.ts";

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

/** Boxes of Z notation. */
export const zEnvironments = new Set(["schema", "axdef", "gendef", "zed"]);

export const aligns = { center: "center", flushright: "right", flushleft: "left" } as const;
export const lists = {
  itemize: "unorder",
  compactitem: "unorder",
  description: "unorder",
  tablenotes: "unorder",
  enumerate: "order",
  compactenum: "order",
} as const;
/** They only frame what stands in them; a command for their look has nothing here. */
export const frames = new Set([
  "adjustbox",
  "document",
  "figure",
  "minipage",
  "titlepage",
  "samepage",
  "multicols",
  "sloppypar",
  "frontmatter",
  "subequations",
  "otherlanguage",
  ..."framed shaded snugshade leftbar landscape spacing singlespace onehalfspace doublespace".split(
    " ",
  ),
  ..."english french german ngerman greek italian latin portuguese russian spanish".split(" "),
]);
/** Of them, those with a width or a number behind the name. */
export const sizedFrames = new Set([
  "adjustbox",
  "minipage",
  "multicols",
  "otherlanguage",
  "spacing",
]);
export const quotes = new Set(["abstract", "quote", "quotation", "verse"]);

/** What stands in them is numbered like the text around them. */
export const isPlainFrame = (name: string): boolean =>
  (frames.has(name) && name !== "figure" && name !== "subequations") ||
  Object.hasOwn(aligns, name) ||
  quotes.has(name) ||
  fontSizeCommands.has(`\\${name}`);

/** Environments with a language of their own. */
export const drawings = new Set(
  `algorithm algorithmic alltt asy axis circuitikz feynman filecontents forest picture
    prooftree pspicture tabbing tikzcd tikzpicture`.split(/\s+/),
);
