import { blockKinds } from "../model/blockKinds.ts";
import { modelFactory } from "../model/modelFactory.ts";
import type { LineModel } from "../model/types.ts";
import { type LatexStartRule, latexGrammar } from "./latexGrammar.ts";

/** The one way to read LaTeX: what can't be read gives no lines. */
export class LatexParser {
  parse(text: string, startRule: LatexStartRule | "" = "Expression"): readonly LineModel[] {
    try {
      return this.addingLastLineIfNeeded(latexGrammar.parse(text, startRule || "Expression"));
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
