import { theoremRules } from "../model/theoremRules.ts";
import type { LineModel, TheoremInfo } from "../model/types.ts";
import { LatexSource } from "./LatexSource.ts";
import { TextReader } from "./TextReader.ts";

/** Paragraphs with formulas in them, or the content of one math area. */
export type LatexStartRule = "Expression" | "MathExpression";

/** Reads a whole LaTeX text, or throws a syntax error. A command that nobody knows is none. */
export const latexGrammar = {
  parse(text: string, startRule: LatexStartRule, theoremInfo?: TheoremInfo): readonly LineModel[] {
    const source = new LatexSource(startRule === "Expression" ? getDocumentBody(text) : text);
    source.skipDefinitions();
    const reader = new TextReader(source, findTheoremKeys(text, theoremInfo));
    if (startRule === "Expression") return reader.readDocument();
    const lines = reader.math.readLines(/(?!)/y);
    if (!source.isAtEnd()) source.fail();
    return lines;
  },
};

/** By environment. A text may have declared environments of its own for kinds of these names. */
function findTheoremKeys(text: string, info: TheoremInfo | undefined): ReadonlyMap<string, string> {
  const theorems = theoremRules.getTheorems(info);
  const keys = new Map(theorems.map(({ env, key }) => [env, key]));
  const declarations = /\\newtheorem\*?\s*\{([^{}]*)\}\s*(?:\[[^\]]*\]\s*)?\{([^{}]*)\}/g;
  for (const [, environment = "", declared = ""] of text.matchAll(declarations)) {
    const theorem = theorems.find(({ name }) => name.toLowerCase() === declared.toLowerCase());
    if (theorem) keys.set(environment, theorem.key);
  }
  return keys;
}

/** Of a whole file only what is printed. */
function getDocumentBody(text: string): string {
  const [before, body] = text.split("\\begin{document}", 2);
  return body === undefined ? (before as string) : (body.split("\\end{document}", 1)[0] as string);
}
