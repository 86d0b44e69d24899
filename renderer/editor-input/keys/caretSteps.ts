import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditResult } from "../../model/records/types.ts";
import { stepOutMover } from "../arrows/stepOutMover.ts";

// Where a caret is among the parts of a formula, and the small steps of which typing there consists.

export function depthOf(route: CursorRoute | undefined): number {
  return route ? 1 + depthOf(route.selected) : 0;
}

/** The way to the part that the caret is in. What lies in it begins with the same. */
export const pathOf = ({ charIndex, key, lineIndex, selected }: CursorRoute): string =>
  selected ? `${lineIndex}:${charIndex}:${key}/${pathOf(selected)}` : "";
export const keyOf = (caret: CursorRoute) => modelQueries.findLeafParentSelected(caret)?.key ?? "";
export const isInScript = (caret: CursorRoute) => /^(power|index)Value$/.test(keyOf(caret));

export const placeOf = (cm: ContainerModel, { editorModel, editorSelected }: EditResult) =>
  cm.withCaret(editorSelected, editorModel);

export const toEdit = ({ cursorSelected, model }: ContainerModel): EditResult => ({
  editorModel: model,
  editorSelected: cursorSelected as CursorRoute,
});

export function moveBy(caret: CursorRoute, offset: number): CursorRoute {
  const { charIndex } = modelQueries.findLeafSelected(caret);
  return modelQueries.changeLeafSelected(caret, { charIndex: charIndex + offset });
}

/** The caret when signs come or go before the part that it is in, on that level of the formula. */
export const shiftAt = (route: CursorRoute, depth: number, offset: number): CursorRoute =>
  depth > 1 && route.selected
    ? { ...route, selected: shiftAt(route.selected, depth - 1, offset) }
    : { ...route, charIndex: route.charIndex + offset };

/** What an input method has composed ends where the caret leaves it. */
export const leaveTo = (editorSelected: CursorRoute, edit: EditResult): EditResult => ({
  ...edit,
  editorSelected,
  customData: { ...edit.customData, stopComposition: true },
});
export const stepOut = (edit: EditResult): EditResult =>
  leaveTo(stepOutMover.changeSelected(edit.editorSelected), edit);

export function removeBefore(cm: ContainerModel): EditResult | undefined {
  const removed = insertRemoveOps.removeCurrent(cm, true);
  return removed && "editorModel" in removed ? removed : undefined;
}
