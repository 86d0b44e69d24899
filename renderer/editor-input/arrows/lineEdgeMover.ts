import { linePointResolver } from "../../editor-view/caret/linePointResolver.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { writtenEnd } from "../../model/edit/writingLine.ts";
import { getEndsOfEditor, keyHandledResults } from "../keys/keyHandledResults.ts";
import { selectionEnds } from "./selectionEnds.ts";

/** Moves to the ends of the editor, and to those of the line that the reader sees. */
export const lineEdgeMover = {
  moveHome(cm: ContainerModel, extend: boolean): KeyHandledResult {
    const { start } = getEndsOfEditor(cm);
    return keyHandledResults.cursorPosition(start.route, extend);
  },
  moveEndEditor(cm: ContainerModel, extend: boolean): KeyHandledResult {
    const { end } = getEndsOfEditor(cm);
    const last = cm.model.lines.at(-1);
    const isInText = end.route === end.leaf && last && !extend;
    const route = isInText ? { ...end.leaf, charIndex: writtenEnd(last) } : end.route;
    return keyHandledResults.cursorPosition(route, extend);
  },
  moveFirstLine: (cm: ContainerModel, extend: boolean) => moveToEdge(cm, extend, "start"),
  moveEndLine: (cm: ContainerModel, extend: boolean) => moveToEdge(cm, extend, "end"),
};

/** A wrapped line has the edges of its visual line. */
function moveToEdge(
  cm: ContainerModel,
  selection: boolean,
  edge: "start" | "end",
): KeyHandledResult {
  const from = selectionEnds.start(cm);
  const { cursorPos: caret, target } = from;
  const keyInfo = { selection, clearHiddenIputText: true };
  if (!caret) return { keyInfo };
  const { line, relativeGeoPosition, positionType } = caret;
  const zc = target.docZoomContainer;
  const box = zoomRectGeometry.getBCRect(line, zc);
  const isLeftToRight = editAreaDom.getTextDirectionFromLine(line) === "ltr";
  // Where two visual lines meet, the point tells which of them the caret stands in.
  const point = {
    left: (edge === "start") === isLeftToRight ? box.left - 1 : box.right + 1,
    top: relativeGeoPosition.top + (marksFoot.has(positionType) ? -1 : 1),
    zc,
  };
  const found = linePointResolver.buildEdge(line, point, edge);
  // What is selected and typed anew at the end of a proof leaves that its sign.
  const text = from.isTextModeSelected() ? from.getSelectedLine() : undefined;
  const charIndex = Math.min(found.charIndex, text ? writtenEnd(text) : found.charIndex);
  const cursorPos = { ...found, charIndex };
  return { action: "CursorChagnedFromCharId", cursorPos, keyInfo };
}

/** Carets that are known by a place at their foot, on the border to the next visual line. */
const marksFoot = new Set(["baseline", "bottom"]);
