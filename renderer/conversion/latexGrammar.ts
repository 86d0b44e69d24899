import type { LineModel } from "../model/types.ts";
import { LatexSource } from "./LatexSource.ts";
import { TextReader } from "./TextReader.ts";

/** Paragraphs with formulas in them, or the content of one math area. */
export type LatexStartRule = "Expression" | "MathExpression";

/** Reads a whole LaTeX text, or throws a syntax error. A command that nobody knows is none. */
export const latexGrammar = {
  parse(text: string, startRule: LatexStartRule): readonly LineModel[] {
    const source = new LatexSource(startRule === "Expression" ? getDocumentBody(text) : text);
    source.skipDefinitions();
    const reader = new TextReader(source);
    if (startRule === "Expression") return reader.readDocument();
    const lines = reader.math.readLines(/(?!)/y);
    if (!source.isAtEnd()) source.fail();
    return lines;
  },
};

/** Of a whole file only what is printed. */
function getDocumentBody(text: string): string {
  const [before, body] = text.split("\\begin{document}", 2);
  return body === undefined ? (before as string) : (body.split("\\end{document}", 1)[0] as string);
}
