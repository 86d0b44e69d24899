// From what is on the screen to a caret position: the element under a click, a point, an inline
// area's ends.
import { blockKinds } from "../../model/records/blockKinds.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import { editAreaDom } from "../editAreaDom.ts";
import { routeCorrector } from "../editor/routeCorrector.ts";
import type { CursorPosition, ZoomPos } from "../types.ts";
import { zoomRectGeometry } from "../zoomRectGeometry.ts";
import { CursorPositionBuilder } from "./CursorPositionBuilder.ts";
import { domCharIndex } from "./domCharIndex.ts";
import { linePointResolver } from "./linePointResolver.ts";
import { nearestRectSearch } from "./nearestRectSearch.ts";

type Place = Pick<CursorPosition, "line" | "lineIndex" | "charIndex" | "editor">;

export const cursorPositionResolver = {
  /** Null when the point lies on a block that refuses the caret. The position may lie in an area
   * inside the caller's: its `editor` tells. */
  buildCursorPosition(editor: HTMLElement, target: Element, pos: ZoomPos): CursorPosition | null {
    if (editAreaDom.isEditAreaLine(editor)) return linePointResolver.buildForWriting(editor, pos);
    const hit = findHit(target);
    const isBesideLines = !hit || hit.localName === "editarea" || hit.localName === "line-group";
    const place = isBesideLines ? cursorPositionResolver.findNearestLine(hit ?? editor, pos) : hit;
    if (!place) return null;
    const caption = findCaptionBeside(place, pos);
    if (caption) return cursorPositionResolver.buildCursorPosition(caption, caption, pos);
    return editAreaDom.isBlock(place) ? buildAtBlock(place, target, pos) : buildAtLine(place, pos);
  },

  buildCursorPositionForEditAreaBlock(block: HTMLElement, pos: ZoomPos): CursorPosition | null {
    return cursorPositionResolver.buildCursorPosition(block, block, pos);
  },

  /** Of an area, or of one group of its lines. */
  findNearestLine(area: HTMLElement, pos: ZoomPos): HTMLElement | undefined {
    const lines = zoomRectGeometry.getWrappedRects(editAreaDom.findEditLines(area), pos.zc);
    return nearestRectSearch.findNearestVerticalStackOfRect(lines, pos)?.element;
  },

  getFirstCursorPositionFormEditAreaBlock(block: HTMLElement): CursorPosition {
    return CursorPositionBuilder.fromCharIndex(0, block, block);
  },
  getLastCursorPositionFormEditAreaBlock(block: HTMLElement): CursorPosition {
    return CursorPositionBuilder.fromCharIndex(
      domCharIndex.getNumberOfCharsFromLine(block),
      block,
      block,
    );
  },

  /** The caret's own record as a position, without how it got there. */
  fullPosToDomPos({ line, lineIndex, charIndex, editor }: Place): CursorPosition {
    return { type: "cursor-position", line, lineIndex, charIndex, editor };
  },

  /** Whether two routes lead to the same place. */
  isSelectedDeepEqual: routeCorrector.isTheSameLineAndChar,
};

function buildAtBlock(block: HTMLElement, target: Element, pos: ZoomPos): CursorPosition | null {
  if (block.classList.contains("role-prevent-selection")) return null;
  const area = findTextBeside(block, target, pos);
  const line = area
    ? cursorPositionResolver.findNearestLine(area, pos)
    : editAreaDom.closetEditLine(block);
  return line ? linePointResolver.buildForWriting(line, pos) : null;
}

function buildAtLine(line: HTMLElement, pos: ZoomPos): CursorPosition {
  if (isBelowProof(line, pos)) {
    const end = domCharIndex.getNumberOfCharsFromLine(line);
    return new CursorPositionBuilder().withLine(line).withCharIndex(end).build();
  }
  const side = findSideOfBlock(line, pos);
  return side
    ? linePointResolver.buildEdge(line, pos, side)
    : linePointResolver.buildForWriting(line, pos);
}

/** People click above or below a table or the like to write on there. */
function findSideOfBlock(line: HTMLElement, pos: ZoomPos): "start" | "end" | undefined {
  const block = editAreaDom.findLastMathLineBlock(line);
  if (!block || !blockKinds.isSingeLineBlock(editAreaDom.viewOf(block)?.getModel?.())) return;
  const { bottom, top } = zoomRectGeometry.getBCRect(block, pos.zc);
  if (pos.top < top) return "start";
  return pos.top > bottom ? "end" : undefined;
}

/** Of the block that is hit. One that ends where its caption does leaves the room behind that to its
 * line. */
function findCaptionBeside(place: HTMLElement, pos: ZoomPos): HTMLElement | undefined {
  const block = editAreaDom.isBlock(place) ? place : editAreaDom.findLastMathLineBlock(place);
  const areas = block ? editAreaDom.findEditors(block) : [];
  return findAreaBeside(areas.filter(editAreaDom.isCaption), pos);
}

/** Where nothing follows a proof, people click below it to go on after it. */
function isBelowProof(line: HTMLElement, pos: ZoomPos): boolean {
  const sign = editAreaDom.findLastMathLineBlock(line);
  return (
    editAreaDom.getCompositeLatexName(sign) === "\\qed" &&
    !editAreaDom.getNextLine(line) &&
    pos.top > zoomRectGeometry.getBCRect(line, pos.zc).bottom
  );
}

/** Beside the few letters of a cell, or the first line of a theorem that runs on behind its name, only
 * the block is hit. The text that has this room is meant. */
function findTextBeside(
  block: HTMLElement,
  target: Element,
  pos: ZoomPos,
): HTMLElement | undefined {
  const areas = editAreaDom.findEditors(block).filter((area) => !editAreaDom.isCaption(area));
  const model = editAreaDom.viewOf(block)?.getModel?.();
  if (editAreaDom.isTabularComposite(block)) {
    const cell = areas.find((area) => area.parentElement?.contains(target));
    return cell ?? (blockKinds.isSingleBlock(model) ? findAreaBeside(areas, pos) : undefined);
  }
  // A heading stands for the whole block.
  const isRoom = areas.some((area) => target.contains(area));
  const isOfText =
    isRoom && blockKinds.isSingeLineBlock(model) && placeRules.kindInside(model, "") !== "math";
  const rects = zoomRectGeometry.getWrappedRects(isOfText ? areas : [], pos.zc);
  return nearestRectSearch.findNearestVerticalStackOfRect(rects, pos)?.element;
}

/** Of displayed equations, and captions, as far as about a letter from their ends. Farther away people
 * click to write on behind the block. */
function findAreaBeside(
  areas: readonly HTMLElement[],
  { left, top, zc }: ZoomPos,
): HTMLElement | undefined {
  const reach = 16;
  return areas.find((area) => {
    const rect = zoomRectGeometry.getBCRect(area.parentElement ?? area, zc);
    const isInRow = rect.top <= top && top <= rect.bottom;
    return isInRow && rect.left - reach <= left && left <= rect.right + reach;
  });
}

const hitNames = ["line-group", "line", "editarea", "editarea-line", "editarea-block"];

/** The nearest of a block, a line and what holds lines around the element that was hit, be it the
 * line's bullet, the room beside its text or a part of a drawing. */
function findHit(target: Element): HTMLElement | undefined {
  let hit: Element | null = target;
  while (hit && !(hit instanceof HTMLElement && isHit(hit))) hit = hit.parentElement;
  return hit ?? undefined;
}

function isHit(element: HTMLElement): boolean {
  return editAreaDom.isBlock(element) || hitNames.includes(element.localName);
}
