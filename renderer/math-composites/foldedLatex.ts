/*
 * Writes `\stepcounter` commands for the numbered parts inside a collapsed group, so that numbers
 * after it stay right. `stepOver` collects the parts line by line, `getCounter` maps each to a
 * LaTeX counter, and theorems take a longer way through their rules.
 */
import { findNumberedParts, type NumberedPart } from "../model/numbering/numberedParts.ts";
import type { CollapsibleBlock } from "../model/records/collapsibleGroup.ts";
import { theoremRules } from "../model/records/theoremRules.ts";
import type { ConvertOptions } from "../symbols/types.ts";

/** LaTeX counts what is written; what a group has folded away counts all the same. */
export const foldedLatex = {
  /** Has the counters go on as if it stood there. */
  stepOver({ collapsed, hiddenData }: CollapsibleBlock, options: ConvertOptions): string {
    if (!collapsed || !hiddenData || options.textType !== "latex-latex") return "";
    // Parts without a counter give undefined, which `?? []` turns into nothing. Repeats are kept
    // on purpose: two automatic equations and a table give `\stepcounter{equation}` twice and
    // `\stepcounter{table}` once.
    const counters = hiddenData.lines
      .flatMap(findNumberedParts)
      .flatMap((part) => getCounter(part, options) ?? []);
    return counters.map((counter) => `\\stepcounter{${counter}}`).join("");
  },
};

function getCounter(part: NumberedPart, options: ConvertOptions): string | undefined {
  switch (part.kind) {
    case "equation":
      return part.rule.type === "auto" ? "equation" : undefined;
    case "theorem":
      return getTheoremCounter(part.rule, options);
    case "diagram":
    case "image":
      return "figure";
    case "table":
    case "footnote":
      return part.kind;
    default:
      return undefined;
  }
}

function getTheoremCounter(key: string | undefined, options: ConvertOptions): string | undefined {
  const { convertedInfo, theoremInfo } = options;
  const theorem = theoremRules.getTheoremOrDefault(key, theoremInfo);
  // LaTeX has proofs, without numbers.
  if (theorem.ignoreNumbering || theorem.env === "proof") return undefined;
  // The theorem is recorded as required although only its counter is written here.
  convertedInfo?.addRequiredTheorem(theorem.key, theoremInfo);
  // A theorem that shares its numbering steps the counter of its master, or its own when no master
  // is found.
  const isSharing = theorem.numeringType === "share";
  const owner = isSharing ? theoremRules.findMaster(theorem, theoremInfo) : undefined;
  return theoremRules.getEnvironment(owner ?? theorem);
}
