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

  /** The caret needs a place behind a formula that fills its line. */
  addingLastLineIfNeeded(lines: readonly LineModel[]): readonly LineModel[] {
    const last = lines.at(-1)?.blocks;
    return last?.length === 1 && blockKinds.isSingleBlock(last[0])
      ? [...lines, modelFactory.createEmptyLine()]
      : lines;
  }
}
