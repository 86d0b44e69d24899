import { theoremRules } from "../model/theoremRules.ts";
import type { Block, LineModel, TheoremDefinition, TheoremInfo } from "../model/types.ts";
import { type KeptLatex, LatexSource } from "./LatexSource.ts";
import { findLabels } from "./latexLabels.ts";
import { PrintedLatex } from "./PrintedLatex.ts";
import { TextReader } from "./TextReader.ts";

/** Paragraphs with formulas in them, or the content of one math area. */
export type LatexStartRule = "Expression" | "MathExpression";

/** What the document has that a text can mean. */
export interface Surroundings {
  readonly theoremInfo?: TheoremInfo | undefined;
  /** A citation of the items with these keys, when the document has them all. */
  readonly findCitation?: ((keys: readonly string[]) => Block | undefined) | undefined;
}

export interface LatexReading {
  readonly lines: readonly LineModel[];
  /** What stays LaTeX, because nobody can read it. */
  readonly kept: readonly KeptLatex[];
}

/** Reads a whole LaTeX text, or throws a `LatexError` where its structure breaks. */
export const latexGrammar = {
  parse(text: string, startRule: LatexStartRule, surroundings: Surroundings = {}): LatexReading {
    const isFile = startRule === "Expression";
    const printed = new PrintedLatex(text, isFile);
    const source = new LatexSource(printed);
    source.skipDefinitions();
    const theorems = findTheorems(text, surroundings.theoremInfo);
    const reader = new TextReader(source, {
      theorems,
      findCitation: surroundings.findCitation,
      hasChapters: /\\chapter(?![a-zA-Z])/.test(printed.text),
      isGerman: isGerman(text),
      labels: findLabels(printed.text, (environment) => theorems.has(environment)),
    });
    const lines = isFile ? reader.readDocument() : reader.math.readLines(/(?!)/y);
    if (!source.isAtEnd()) source.fail();
    return { lines, kept: source.getKept() };
  },
};

/** By environment. A text may have declared environments of its own for kinds of these names. */
function findTheorems(
  text: string,
  info: TheoremInfo | undefined,
): ReadonlyMap<string, TheoremDefinition> {
  const theorems = theoremRules.getTheorems(info);
  const byEnvironment = new Map(theorems.map((theorem) => [theorem.env, theorem]));
  const declarations = /\\newtheorem\*?\s*\{([^{}]*)\}\s*(?:\[[^\]]{0,500}\]\s*)?\{([^{}]*)\}/g;
  for (const [, environment = "", declared = ""] of text.matchAll(declarations)) {
    const theorem = theorems.find(({ name }) => name.toLowerCase() === declared.toLowerCase());
    if (theorem) byEnvironment.set(environment, theorem);
  }
  return byEnvironment;
}

/** Said by the language or the class in front of the document. */
const isGerman = (text: string): boolean =>
  /\\(?:usepackage|documentclass|documentstyle)\s*(?:\[[^\]]{0,500}german|\{n?german\})/.test(text);
