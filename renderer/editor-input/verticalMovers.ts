/*
 * Both movers ignore the caret they are given and return undefined, so neither names a target.
 */
import type { FullCursorInformation } from "../editor-view/caretTypes.ts";
import type { MoveTarget } from "./renderedTreeVisitor.ts";

export const upMover = {
  move: (_caret: FullCursorInformation): MoveTarget => undefined,
};

export const downMover = {
  move: (_caret: FullCursorInformation): MoveTarget => undefined,
};
