import { CursorPositionBuilder } from "../../editor-view/caret/CursorPositionBuilder.ts";
import { domCharIndex } from "../../editor-view/caret/domCharIndex.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import type { MoveTarget } from "../arrows/renderedTreeVisitor.ts";
import { stepOutMover } from "../arrows/stepOutMover.ts";

/**
 * People leave a formula or a table for the text around it, and that may end with it. Up and Down then
 * lead to its own line, before or behind it, where the user writes on; only the next key leaves the
 * text, be it the document, a solution or a cell.
 */
export function stayInText(
  cm: ContainerModel,
  direction: "up" | "down",
  target: MoveTarget,
): MoveTarget {
  const line = findLineOfBlock(cm, direction);
  const text = line && editAreaDom.closestEditor(line);
  if (!text || !isOutside(text, target)) return target;
  const charIndex = direction === "up" ? 0 : domCharIndex.getNumberOfCharsFromLine(line);
  return {
    ...CursorPositionBuilder.fromCharIndex(charIndex, line, text),
    maxRelativeXAxisPosition: cm.cursorPos?.maxRelativeXAxisPosition,
  };
}

/** The way back into it, or over one that the caret can't enter. */
export const entersLineBlock = (
  cm: ContainerModel,
  direction: "up" | "down",
  target: MoveTarget,
): boolean =>
  !cm.isBlockSelected() &&
  isBeforeLineBlock(cm, direction) &&
  cm.cursorPos !== undefined &&
  isOutside(cm.cursorPos.editor, target);

/** Behind the block that ends with the caret's caption. A picture within words has no line below it. */
export function leaveCaption(cm: ContainerModel): ContainerModel | undefined {
  const { cursorSelected: route, model } = cm;
  if (!route || !cm.isAtCaption() || cm.isInSelection()) return undefined;
  const { charIndex, lineIndex } = modelQueries.findLeafSelected(route);
  const lines = modelQueries.getSelectedEditor(model, route)?.lines ?? [];
  const isAtEnd =
    lineIndex === lines.length - 1 &&
    charIndex === modelQueries.getTotalChar(lines[lineIndex]?.blocks ?? []);
  const block = cm.getStyleCascadeContext().at(-1);
  return isAtEnd && block && !blockKinds.isPartOfText(block)
    ? cm.withCaret(stepOutMover.changeSelected(route))
    : undefined;
}

/** Behind the picture or box in a cell whose text the caret is in. A list there has the keys for itself. */
export function leaveTextInCell(cm: ContainerModel): ContainerModel | undefined {
  const isInText = cm.isAtCaption() || blockKinds.holdsText(cm.getStyleCascadeContext().at(-1));
  if (!cm.cursorSelected || !isInText || cm.isSelectedLineListType()) return undefined;
  const outside = cm.withCaret(stepOutMover.changeSelected(cm.cursorSelected));
  return outside.isAtTabularCell() ? outside : leaveTextInCell(outside);
}

const isOutside = (text: HTMLElement, target: MoveTarget): boolean =>
  target?.type !== "lazy" && !(target && text.contains(target.editor));

/** Of the one that the caret is in, or would pass. */
function findLineOfBlock(cm: ContainerModel, direction: "up" | "down"): HTMLElement | undefined {
  const { cursorPos: caret, target } = cm;
  if (!caret || target.oneMode) return undefined;
  if (isBeforeLineBlock(cm, direction)) return caret.line;
  const block = findLineBlock(caret.editor);
  return block && editAreaDom.closetEditLine(block);
}

/** Also while that is selected. */
function isBeforeLineBlock(cm: ContainerModel, direction: "up" | "down"): boolean {
  const { cursorSelected: route, model } = cm;
  const line = route && modelQueries.getSelectedLineFromRoot(model, route);
  if (!route || !modelQueries.isSingeLineBlockInLine(line)) return false;
  const { charIndex } = modelQueries.findLeafSelected(route);
  return cm.isBlockSelected() || charIndex === (direction === "up" ? 1 : 0);
}

/** The innermost one around the area that the arrow keys may leave. */
function findLineBlock(area: HTMLElement): HTMLElement | undefined {
  const block = editAreaDom.closestSymbolContainerOrRoot(area);
  if (!block || editAreaDom.isMathTypeElement(block)) return undefined;
  if (editAreaDom.shouldNotMoveOutsideEditor(block) && !editAreaDom.isCaption(area)) {
    return undefined;
  }
  if (blockKinds.isSingeLineBlock(editAreaDom.viewOf(block)?.getModel?.())) return block;
  const around = editAreaDom.closestEditor(block);
  return around && findLineBlock(around);
}

/**
 * Who selects line by line doesn't mean the formula or the table that the next line consists of. The
 * selection ends at that, and takes it in with the next key.
 */
export function stopAtLineBlock(
  { cursorPos, cursorSelected: route, model }: ContainerModel,
  direction: "up" | "down",
  target: MoveTarget,
): CursorRoute | undefined {
  if (!route || !cursorPos || target?.type !== "cursor-position") return undefined;
  const { editor, line } = cursorPos;
  const entersOther = editor !== target.editor && editor.contains(target.editor);
  if (!entersOther || line.contains(target.editor)) return undefined;
  const { charIndex, lineIndex } = modelQueries.findLeafSelected(route);
  const next = { lineIndex: lineIndex + (direction === "up" ? -1 : 1), charIndex: 0 };
  const nextRoute = modelQueries.changeLeafSelected(route, next);
  const isAtBlock = modelQueries.isSingeLineBlockInLine(
    modelQueries.getSelectedLineFromRoot(model, nextRoute),
  );
  if (!isAtBlock) return undefined;
  const isBehindWords = direction === "up" && charIndex > 0;
  return isBehindWords ? modelQueries.changeLeafSelected(route, { charIndex: 0 }) : nextRoute;
}
