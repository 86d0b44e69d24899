/** Margins of a script's elements, each in em of the element itself. */
export interface ScriptMargins {
  readonly marginBottomEm: number;
  readonly marginTopEm: number;
  readonly marginLeftEm?: number | undefined;
}

/** The margins of scripts that need no measuring. */
export const scriptLayoutHelpers = {
  bothScriptsMargins: { marginBottomEm: -0.885714, marginTopEm: -0.60899 } as ScriptMargins,
  singleScriptMargins: { marginBottomEm: -1.065714, marginTopEm: -0.747899 } as ScriptMargins,
};
