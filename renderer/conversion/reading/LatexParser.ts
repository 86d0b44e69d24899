import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { LineModel } from "../../model/records/types.ts";
import { LatexError } from "./LatexSource.ts";
import {
  type LatexReading,
  type LatexStartRule,
  latexGrammar,
  type Surroundings,
} from "./latexGrammar.ts";

/** Without lines when the text can't be read. */
export interface ParsedLatex extends LatexReading {
  /** Where the text breaks off. */
  readonly errorLine?: number | undefined;
}

/** The one way to read LaTeX: what can't be read gives no lines. */
export class LatexParser {
  parse(
    text: string,
    startRule: LatexStartRule | "" = "Expression",
    surroundings?: Surroundings,
  ): readonly LineModel[] {
    return this.parseWithReport(text, startRule, surroundings).lines;
  }

  parseWithReport(
    text: string,
    startRule: LatexStartRule | "",
    surroundings?: Surroundings,
  ): ParsedLatex {
    try {
      const reading = latexGrammar.parse(text, startRule || "Expression", surroundings);
      return { ...reading, lines: this.addingLastLineIfNeeded(reading.lines) };
    } catch (error) {
      const isUnreadable = error instanceof LatexError;
      // That is everyday: the suggestion box reads what is still being typed.
      if (!isUnreadable) console.warn("Could not parse latex", error);
      const errorLine = isUnreadable ? error.getLine() : undefined;
      return { errorLine, hasPlainHeadings: false, kept: [], lines: [], theoremInfo: undefined };
    }
  }

  /** The formula that a plain text means: one with a command, or with powers and indices on its one
   * line, that can be read whole. */
  readTypedFormula(text: string): readonly LineModel[] {
    // The last blank may be that of a command: "\ ".
    const written = text.trimStart().replace(/(?<!\\)\s+$/, "");
    if (!/\\[a-zA-Z{}|,;:!>%$&# ]|\{,\}|^.*[\^_].*$/.test(written)) return [];
    const latex = written.replace(/^(?:\$\$?|\\[([])([\s\S]*?)(?:\$\$?|\\[)\]])$/, "$1");
    const isLatex = latex !== written || latex.includes("\\");
    const formula = isLatex ? latex : keepBlanks(groupScripts(latex));
    const { kept, lines } = this.parseWithReport(formula, "MathExpression");
    return kept.length > 0 ? [] : lines;
  }

  /** The caret needs a place behind a formula that fills its line. */
  addingLastLineIfNeeded(lines: readonly LineModel[]): readonly LineModel[] {
    const last = lines.at(-1)?.blocks;
    return last?.length === 1 && blockKinds.isSingleBlock(last[0])
      ? [...lines, modelFactory.createEmptyLine()]
      : lines;
  }
}

/** Typed, "x^10", "e^-x" and "x^(n+1)" have all of it in the power. */
const groupScripts = (text: string): string =>
  text.replace(/([\^_])(-?(?:\p{N}+|\p{L}|\([^()]*\)))/gu, "$1{$2}");

/** Those that stay when the text is typed in a formula: between its parts, but behind a script only
 * before words, as in "x^2 for x > 0". */
const keepBlanks = (text: string): string =>
  text.replace(/(?<=[\p{L}\p{N})}]) +(?=\p{L}{2})|(?<=[\p{L}\p{N}]) +(?=[\p{L}\p{N}])/gu, "\\ ");
