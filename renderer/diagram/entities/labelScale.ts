import type { LabelEditorModel } from "../types.ts";

/** Labels beside the arrows of a commutative diagram are smaller than what its cells hold. */
export const getLabelScale = ({ xyMatrixRole }: Pick<LabelEditorModel, "xyMatrixRole">): number =>
  xyMatrixRole === "label" ? 0.78 : 1;
