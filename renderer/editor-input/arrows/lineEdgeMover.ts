import { linePointResolver } from "../../editor-view/caret/linePointResolver.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { writtenEnd } from "../../model/edit/writtenEnd.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { getEndsOfEditor, keyHandledResults } from "../keys/keyHandledResults.ts";
import { selectionEnds } from "./selectionEnds.ts";
import { stepOutMover } from "./stepOutMover.ts";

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

/** A wrapped line has the edges of its visual line. Pressed again at the edge of a formula or of a part
 * of it, the key leads to that of the line around it. */
function moveToEdge(
  cm: ContainerModel,
  selection: boolean,
  edge: "start" | "end",
): KeyHandledResult {
  const start = selectionEnds.start(cm);
  const { cursorPos: caret, cursorSelected, target } = start;
  const keyInfo = { selection, clearHiddenIputText: true };
  if (!caret) return { keyInfo };
  const { relativeGeoPosition, positionType } = caret;
  const isPressedAgain = !selection && caret.direction === edge;
  const around = isPressedAgain && isAtEdge(start, edge) ? findLineAround(caret.line) : undefined;
  const line = around ?? caret.line;
  const from = around ? start.withCaret(stepOutMover.changeSelected(cursorSelected)) : start;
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
  const cursorPos = { ...found, charIndex, direction: selection ? undefined : edge };
  return { action: "CursorChagnedFromCharId", cursorPos, keyInfo };
}

function isAtEdge(cm: ContainerModel, edge: "start" | "end"): boolean {
  const charIndex = cm.cursorPos?.charIndex;
  const blocks = cm.getSelectedLine()?.blocks ?? [];
  return charIndex === (edge === "start" ? 0 : modelQueries.getTotalChar(blocks));
}

/** The line in which the block around this one stands as a word does; none for the cell of a grid. */
function findLineAround(line: HTMLElement): HTMLElement | undefined {
  const composite = editAreaDom.closestSymbolContainerOrRoot(line);
  if (!composite || !editAreaDom.hasChildEditorAndAllowMoveInside(composite)) return undefined;
  const block = editAreaDom.viewOf(composite)?.getModel?.();
  return block && blockKinds.isPartOfText(block) && !blockKinds.isTabularCompositeBlock(block)
    ? editAreaDom.closetEditLine(composite)
    : undefined;
}

/** Carets that are known by a place at their foot, on the border to the next visual line. */
const marksFoot = new Set(["baseline", "bottom"]);
