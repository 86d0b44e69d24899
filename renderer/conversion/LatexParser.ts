import { blockKinds } from "../model/blockKinds.ts";
import { modelFactory } from "../model/modelFactory.ts";
import type { LineModel } from "../model/types.ts";
import { type KeptLatex, LatexError } from "./LatexSource.ts";
import { type LatexStartRule, latexGrammar, type Surroundings } from "./latexGrammar.ts";

export interface ParsedLatex {
  /** None when the text can't be read. */
  readonly lines: readonly LineModel[];
  /** What stays in the document as LaTeX, because nobody can read it. */
  readonly kept: readonly KeptLatex[];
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
      const { kept, lines } = latexGrammar.parse(text, startRule || "Expression", surroundings);
      return { kept, lines: this.addingLastLineIfNeeded(lines) };
    } catch (error) {
      console.warn("Could not parse latex", error);
      const errorLine = error instanceof LatexError ? error.getLine() : undefined;
      return { errorLine, kept: [], lines: [] };
    }
  }

  /** The caret needs a place behind a formula that fills its line. */
  addingLastLineIfNeeded(lines: readonly LineModel[]): readonly LineModel[] {
    const last = lines.at(-1)?.blocks;
    return last?.length === 1 && blockKinds.isSingleBlock(last[0])
      ? [...lines, modelFactory.createEmptyLine()]
      : lines;
  }
}
