import type { ContainerModel } from "../editor-view/ContainerModel.ts";
import type { CursorInsertionState } from "./types.ts";

/** Two places with the same mode take the same entries of the suggestion box. */
export type InsertionMode =
  | "plot-func"
  | "root-custom-symbols"
  | "very-restricted-text-mode"
  | "restricted-text-mode"
  | "text-mode"
  | "z-spec"
  | "math-mode";

export function buildCursorInsertionState(
  cm: ContainerModel,
  insidePlotFunction: boolean,
): CursorInsertionState {
  return {
    isTextMode: cm.isTextModeSelected(),
    isInsideDiagram: cm.isInsideDiagram(),
    isInsideLatexTable: cm.isInsideLatexTable(),
    isInsideRawLatex: cm.isInsideRawLatex(),
    isAtTextModeGroupInline: cm.isAtTextModeGroupInline(),
    isAtCaption: cm.isAtCaption(),
    insideZSpec: cm.insideZSpec(),
    isRestrictedTextMode: cm.isRestrictedTextMode(),
    isRestrictedTextModeInMath: cm.isRestrictedTextModeInMath(),
    insidePlotFunction,
  };
}

export const insertionModeDetector = {
  detectInsertionMode(state: CursorInsertionState, hasRootSymbols: boolean): InsertionMode {
    if (state.insidePlotFunction) return "plot-func";
    if (!state.isTextMode) return state.insideZSpec ? "z-spec" : "math-mode";
    if (hasRootSymbols) return "root-custom-symbols";
    if (state.isRestrictedTextModeInMath) return "very-restricted-text-mode";
    const isRestricted =
      state.isInsideDiagram ||
      state.isInsideLatexTable ||
      state.isInsideRawLatex ||
      state.isAtCaption ||
      state.isRestrictedTextMode ||
      state.isAtTextModeGroupInline;
    return isRestricted ? "restricted-text-mode" : "text-mode";
  },
};
