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
  const printed = body === undefined ? before : body.split("\\end{document}", 1)[0];
  return (printed as string).replace(/\\maketitle(?![a-z])/i, () => createTitle(text));
}

/** LaTeX prints there what was said before, often in front of the document. */
function createTitle(text: string): string {
  const [title, author, date] = ["title", "author", "date"].map((name) => findArgument(text, name));
  const lines = [
    title && `{\\LARGE ${title}}`,
    author?.replace(/\s*\\and(?![a-z])\s*/gi, ", ").replace(/\\thanks(?![a-z])/gi, "\\footnote"),
    date?.replace(/\\today(?![a-z])/gi, ""),
  ];
  const shown = lines.filter((line) => line?.trim());
  return shown.length > 0 ? `\\begin{center}\n${shown.join("\n\n")}\n\\end{center}\n` : "";
}

function findArgument(text: string, command: string): string | undefined {
  const beginning = new RegExp(`\\\\${command}\\s*(?:\\[[^\\]]*\\]\\s*)?\\{`).exec(text);
  if (!beginning) return undefined;
  const start = beginning.index + beginning[0].length;
  let depth = 1;
  for (const { 0: sign, index } of text.slice(start).matchAll(/\\[\s\S]|[{}]/g)) {
    if (sign === "{") depth += 1;
    else if (sign === "}") depth -= 1;
    if (depth === 0) return text.slice(start, start + index);
  }
  return undefined;
}
