/*
 * Both movers ignore the caret and the zoom container they are given and answer undefined, so
 * neither names a target.
 */
import type { FullCursorInformation } from "../editor-view/caretTypes.ts";
import type { DocZoomContainer } from "../editor-view/types.ts";
import type { MoveTarget } from "./renderedTreeVisitor.ts";

export const leftMover = {
  move: (_caret: FullCursorInformation, _zc: DocZoomContainer): MoveTarget => undefined,
};

export const rightMover = {
  move: (_caret: FullCursorInformation, _zc: DocZoomContainer): MoveTarget => undefined,
};
