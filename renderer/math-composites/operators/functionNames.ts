/** A name that is set upright, such as "sin". */
interface FunctionName {
  readonly command: string;
  /** In palettes and MathML. */
  readonly sign: string;
  readonly shown: string;
  /** The base of a logarithm, set lower behind the name. */
  readonly lowered?: string;
  readonly latex: string;
}

const special: Readonly<Record<string, Partial<FunctionName>>> = {
  bmod: { shown: "mod" },
  mod: { latex: "\\bmod" },
  "ceil-fun": { sign: "ceil", latex: "\\operatorname{ceil}" },
  log10: { shown: "log", lowered: "10", latex: "\\log_{10}" },
  log2: { shown: "log", lowered: "2", latex: "\\log_{2}" },
};

/** LaTeX has no commands for these, or others of the same name. */
const unknownToLatex = new Set(
  "abs floor arccosh arccoth arccsch arcsech arcsinh arctanh cosec sgn".split(" "),
);

const words = `abs acos arccos arccosh arccot arccoth arccsc arccsch arcsec arcsech arcsin arcsinh
  arctan arctanh arg asin atan bmod ceil-fun cos cosec cosh cot coth csc csch deg det dim exp floor
  gcd hom inf ker lg ln log log10 log2 max min mod Pr sec sech sgn sin sinh tan tanh`;

export const functionNames: ReadonlyMap<string, FunctionName> = new Map(
  words.split(/\s+/).map((word) => {
    const command = `\\${word}`;
    const latex = unknownToLatex.has(word) ? `\\operatorname{${word}}` : command;
    return [command, { command, sign: word, shown: word, latex, ...special[word] }];
  }),
);

/** Displayed, these have their index below them, as LaTeX sets it. */
export const namesWithLimits: ReadonlySet<string> = new Set([
  "\\det",
  "\\gcd",
  "\\inf",
  "\\max",
  "\\min",
  "\\Pr",
]);
