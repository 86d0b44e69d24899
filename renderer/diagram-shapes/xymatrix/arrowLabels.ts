/*
 * Gives an arrow's labels as one list, where even an empty `labels` outranks `labelEditorId`.
 */
import type { ArrowLabel, XyMatrixArrow } from "./types.ts";

export const getArrowLabels = ({
  labelEditorId,
  labelPosition = "above",
  labels,
}: XyMatrixArrow): readonly ArrowLabel[] =>
  labels ?? (labelEditorId ? [{ editorId: labelEditorId, position: labelPosition }] : []);
