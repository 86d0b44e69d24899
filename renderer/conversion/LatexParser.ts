import { blockKinds } from "../model/blockKinds.ts";
import { modelFactory } from "../model/modelFactory.ts";
import type { LineModel, TheoremInfo } from "../model/types.ts";
import { type LatexStartRule, latexGrammar } from "./latexGrammar.ts";

/** The one way to read LaTeX: what can't be read gives no lines. */
export class LatexParser {
  parse(
    text: string,
    startRule: LatexStartRule | "" = "Expression",
    theoremInfo?: TheoremInfo,
  ): readonly LineModel[] {
    try {
      const lines = latexGrammar.parse(text, startRule || "Expression", theoremInfo);
      return this.addingLastLineIfNeeded(lines);
    } catch (error) {
      console.warn("Could not parse latex", error);
      return [];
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
