// What one press of Left or Right does inside a line.
import { type WalkDirection, walkAround } from "../../editor-view/caret/charPositionSearch.ts";
import { horizontalCursorInference } from "../../editor-view/caret/horizontalCursorInference.ts";
import { lineDirectionSides, type Side } from "../../editor-view/caret/lineDirectionSides.ts";
import type { IVLine } from "../../editor-view/caret/visualCursorBuilder.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { ZoomPos } from "../../editor-view/types.ts";
import type { LineLayout } from "./lineLayout.ts";
import { visualLinePositionFinder } from "./visualLinePositionFinder.ts";

/**
 * Only names the step; the caller looks up the line or walks into the block.
 */
export type HorizontalStep =
  /** Over the line's start or end, to the line before or behind it. */
  | { readonly type: "line-up" | "line-down" }
  | { readonly type: "next-char"; readonly nextCharIndex: number }
  | { readonly type: "inside-block"; readonly attachedElement: HTMLElement };

const { lineDirToSide, positionOposite } = lineDirectionSides;

/** `pos` is where the caret stands, for positions that are drawn at two places. */
export function resolveHorizontalStep(
  layout: LineLayout,
  charIndex: number,
  side: Side,
  pos: ZoomPos,
): HorizontalStep {
  const { chars, rows } = layout;
  const { lineDir, total } = chars;
  // In a left-to-right line Left is backward and can lead to the line above; in a right-to-left
  // line Right is.
  const isBackward = side === lineDirToSide(lineDir);
  const leaveLine: HorizontalStep = { type: isBackward ? "line-up" : "line-down" };
  // Positions run from 0 to total inclusive: a line of 3 characters has 4. An empty line has
  // nothing to step over, so any move leaves it.
  if (total === 0 || charIndex < 0 || charIndex > total) return leaveLine;

  const { ivline, tuple } = layout.positionAt(charIndex);
  // Settled before the edge test and the search below: here Left goes back one index, while Right
  // enters the second of the two blocks.
  if (tuple.type === "middle-left-overlaped-index") {
    return side === "left"
      ? { type: "next-char", nextCharIndex: charIndex - 1 }
      : { type: "inside-block", attachedElement: tuple.secondIRange.block };
  }
  const atEdge = horizontalCursorInference.isAtEdge(rows, ivline.vcursor.vline);
  // A wrapped line has several rows, and only the first one, or the last when moving forward,
  // borders on another line. At the edge of a row in between, the move goes on within this line.
  const outermost = rows.at(isBackward ? 0 : -1);
  if (atEdge && atEdge[1] === side && atEdge[0] === outermost) return leaveLine;

  // Asked before the walk, which can only answer with an index of this line and so would never
  // lead into a block.
  const composite = findEnteredComposite(layout, ivline, charIndex, side);
  if (composite) return { type: "inside-block", attachedElement: composite };

  const direction = findWalkDirection(ivline, side);
  const next = visualLinePositionFinder.findByDirection(layout, charIndex, direction, side, pos);
  // Without a further position on that side the caret leaves the line, as it does at the edge.
  return next === undefined ? leaveLine : { type: "next-char", nextCharIndex: next };
}

/** The composite that stands beside the caret on the side of the move. */
function findEnteredComposite(
  layout: LineLayout,
  ivline: IVLine,
  charIndex: number,
  side: Side,
): HTMLElement | undefined {
  const forward = positionOposite(lineDirToSide(layout.chars.lineDir));
  // These are functions so that only the case that applies looks at the elements or walks the
  // characters.
  const here = () => enterable(ivline.vcursor.attachedElement);
  const firstBehind = (flow: Side) => findFirstWithFlow(layout, charIndex + 1, "increase", flow);
  const firstBefore = (flow: Side) => findFirstWithFlow(layout, charIndex - 1, "decrease", flow);

  // Which neighbour counts depends on how the text flows around the caret. With the flow it is
  // mostly the block at the caret's own index; against it, one found by walking from the index
  // before or behind.
  switch (ivline.type) {
    case "same-dir-break":
    case "left-overlaped":
      return undefined;
    case "change-direction":
      if (ivline.changeDirection === "split") {
        return side === forward ? here() : firstBefore(forward);
      }
      return side === forward ? firstBehind(forward) : here();
    default: {
      const isWithFlow = ivline.flowDirection === side;
      if (ivline.curInLine === "begin") return isWithFlow ? here() : firstBehind(side);
      if (ivline.curInLine === "end") {
        return isWithFlow ? firstBefore(positionOposite(side)) : here();
      }
      // Inside a run the second drawn caret, if there is one, holds the block on the side against
      // the flow.
      return isWithFlow ? here() : enterable(ivline.altVCursor?.attachedElement);
    }
  }
}

/**
 * A block that can't be entered counts as none, so the caller goes on to the walk and treats it
 * like a letter.
 */
function enterable(element: HTMLElement | undefined): HTMLElement | undefined {
  return element && editAreaDom.hasChildEditorAndAllowMoveInside(element) ? element : undefined;
}

/** The block of the first character that flows that way. */
function findFirstWithFlow(
  { chars }: LineLayout,
  start: number,
  direction: WalkDirection,
  flow: Side,
): HTMLElement | undefined {
  // A start outside the characters becomes 0, which keeps rangeAt within bounds: with 5
  // characters, both -1 and 5 begin at 0.
  const first = start >= 0 && start < chars.total ? start : 0;
  for (const index of walkAround(chars.total, first, direction)) {
    const range = chars.rangeAt(index);
    // The first match decides. If its block can't be entered the answer is none, and no later
    // block is tried.
    if (range.flow === flow) return enterable(range.block);
  }
  return undefined;
}

/**
 * Translates a side of the screen into rising or falling indexes, which differ where text runs
 * from right to left.
 */
function findWalkDirection(ivline: IVLine, side: Side): WalkDirection {
  switch (ivline.type) {
    case "same-dir-break":
      return ivline.flowDirection === "right" ? "decrease" : "increase";
    case "change-direction":
      // At a join Right rises and Left falls; at a split it is the reverse.
      return (ivline.changeDirection === "join") === (side === "right") ? "increase" : "decrease";
    case "left-overlaped":
      return side === "right" ? "increase" : "decrease";
    default:
      // In text that flows to the left, Left therefore leads to higher indexes.
      return ivline.flowDirection === side ? "increase" : "decrease";
  }
}
