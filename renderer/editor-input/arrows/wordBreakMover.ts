/*
 * Moves the caret by a word to the left or right, by repeating the single horizontal step and
 * checking the characters that each step crosses. The steps run on plain indexes within one line,
 * and only the final index is written into a copy of the route. If already the first step leaves
 * the text of the line, the ordinary arrow mover decides instead and its target is returned. A
 * container without a caret or a route gives undefined.
 */
import type { Side } from "../../editor-view/caret/lineDirectionSides.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { graphemeText } from "../../model/records/graphemeText.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { leftMover, rightMover } from "./horizontalMovers.ts";
import { resolveHorizontalStep } from "./horizontalStepResolver.ts";
import { LineLayout } from "./lineLayout.ts";
import type { MoveTarget } from "./renderedTreeVisitor.ts";

/** A route inside the caret's line, or where the plain arrow key leads. */
export type WordBreak =
  | {
      readonly type: "selected";
      readonly cloneSelected: CursorRoute;
      readonly leafSelected: CursorRoute;
    }
  | { readonly type: "dom-cursor-info"; readonly info: MoveTarget };

/**
 * Bounds the loop; a longer word is crossed in several moves, each of which stops after 50 steps.
 */
const maxSteps = 50;

/** Steps over blanks and then over a word, as they are seen on the screen. */
export const wordBreakMover = {
  next(containerModel: ContainerModel, direction: Side): WordBreak | undefined {
    const { cursorPos: caret, cursorSelected: route } = containerModel;
    if (!caret || !route) return undefined;
    const zc = containerModel.getDocZoomContainer();
    const layout = new LineLayout(caret.line, zc);
    const pos = zoomRectGeometry.geoPosFromCursor(caret, "ori");
    const chars = getChars(caret.line);
    const start = modelQueries.findLeafSelected(route).charIndex;
    let charIndex = start;
    let isInWord = false;
    for (let count = 0; count < maxSteps; count++) {
      const step = resolveHorizontalStep(layout, charIndex, direction, pos);
      if (step.type !== "next-char") {
        // After at least one step the caret stops at the obstacle; only the next key press, which
        // starts there, goes through the plain mover.
        if (count > 0) break;
        const mover = direction === "left" ? leftMover : rightMover;
        return { type: "dom-cursor-info", info: mover.move(caret, zc) };
      }
      const { nextCharIndex } = step;
      // The next index may be smaller, or more than one away, so the crossed range is sorted
      // before it is sliced.
      const [from, to] = [Math.min(charIndex, nextCharIndex), Math.max(charIndex, nextCharIndex)];
      const isBlank = /\s/.test(chars.slice(from, to).join(""));
      // Tested before charIndex advances, so the caret stops in front of the blank. In " ab c"
      // from 0 to the right, the blank is skipped, a and b set isInWord, and the blank at 3 ends
      // the run with charIndex 3.
      if (isBlank && isInWord) break;
      isInWord ||= !isBlank;
      charIndex = nextCharIndex;
    }
    // The fields that describe a selected or controlled block belong to the old index and are
    // cleared with the move.
    const cloneSelected = modelQueries.changeLeafSelected(route, {
      charIndex,
      controlled: undefined,
      listTypeSelect: undefined,
      controlSelectedInfo: undefined,
    });
    const leafSelected = modelQueries.findLeafSelected(cloneSelected);
    return { type: "selected", cloneSelected, leafSelected };
  },
};

/** By caret position; whatever is no text separates words as a blank does. */
function getChars(line: HTMLElement): string[] {
  return editAreaDom.findBlocks(line).flatMap((block) => {
    if (editAreaDom.isNonChar(block)) return [" "];
    const text = graphemeText.getGraphemeString(block);
    // charAt keeps one entry per unit of text.length; spreading the string would join surrogate
    // pairs and shift the indexes after them.
    return Array.from({ length: text.length }, (_, index) => text.charAt(index));
  });
}
