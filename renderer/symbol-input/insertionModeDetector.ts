/*
 * Takes a snapshot of the caret's surroundings from the container model, then reduces such a
 * snapshot to one mode. The detector reads only the state it is given, so the caller has to build
 * a new one when the caret moves.
 */
import type { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import { type PlaceKind, placeRules } from "../model/records/placeRules.ts";
import { getTextBefore, goesOnBehind } from "./textBeforeCaret.ts";
import type { CursorInsertionState } from "./types.ts";

/** Two places with the same mode take the same entries of the suggestion box. */
export type InsertionMode = PlaceKind | "plot-func" | "root-custom-symbols" | "z-spec";

export function buildCursorInsertionState(
  cm: ContainerModel,
  insidePlotFunction: boolean,
): CursorInsertionState {
  return {
    placeKind: placeRules.placeKind(cm),
    isInsideDiagram: cm.isInsideDiagram(),
    insideZSpec: cm.insideZSpec(),
    insidePlotFunction,
    isDisplayed: !cm.findInlineMathScope(),
    before: getTextBefore(cm),
    goesOn: goesOnBehind(cm),
    isInSelection: cm.isInSelection(),
  };
}

export const insertionModeDetector = {
  detectInsertionMode(state: CursorInsertionState, hasRootSymbols: boolean): InsertionMode {
    // The order decides: a plot function wins over any place, and root symbols never replace the
    // math modes, only the remaining kinds such as text.
    const { insidePlotFunction, insideZSpec, placeKind } = state;
    if (insidePlotFunction) return "plot-func";
    if (placeKind === "math") return insideZSpec ? "z-spec" : "math";
    return hasRootSymbols ? "root-custom-symbols" : placeKind;
  },
};
