import { modelQueries } from "./modelQueries.ts";
import type { EditorModel, ElementMap } from "./types.ts";

/** Margins of a script's elements, each in em of the element itself. */
export interface ScriptMargins {
  readonly marginBottomEm: number;
  readonly marginTopEm: number;
  readonly marginLeftEm?: number | undefined;
}

/** The margins of scripts that need no measuring, and tests of which scripts are empty. */
export const scriptLayoutHelpers = {
  bothScriptsMargins: { marginBottomEm: -0.885714, marginTopEm: -0.60899 } as ScriptMargins,
  singleScriptMargins: { marginBottomEm: -1.065714, marginTopEm: -0.747899 } as ScriptMargins,

  isBothTopBottomEmpty: (elements: ElementMap): boolean =>
    isMissingOrEmpty(elements.powerValue) && isMissingOrEmpty(elements.indexValue),
  isTopEmpty: (elements: ElementMap): boolean => isMissingOrEmpty(elements.powerValue),
  isBottomEmpty: (elements: ElementMap): boolean => isMissingOrEmpty(elements.indexValue),
};

function isMissingOrEmpty(editor: EditorModel | undefined): boolean {
  return !editor || modelQueries.isEditorEmpty(editor);
}
