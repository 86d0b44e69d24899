// Left and Right lead to what is drawn beside the caret, whatever the direction of the text.

import { CursorPositionBuilder } from "../../editor-view/caret/CursorPositionBuilder.ts";
import type { FullCursorInformation } from "../../editor-view/caret/caretTypes.ts";
import { geoPositionBuilder } from "../../editor-view/caret/geoPositionBuilder.ts";
import { lineDirectionSides, type Side } from "../../editor-view/caret/lineDirectionSides.ts";
import { linePointResolver } from "../../editor-view/caret/linePointResolver.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { DocZoomContainer } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { resolveHorizontalStep } from "./horizontalStepResolver.ts";
import { LineLayout } from "./lineLayout.ts";
import type { MoveTarget } from "./renderedTreeVisitor.ts";
import { SideEntryVisitor } from "./sideEntryVisitor.ts";
import { SideExitVisitor } from "./sideExitVisitor.ts";

export const leftMover = {
  move: (caret: FullCursorInformation, zc: DocZoomContainer) => move(caret, "left", zc),
};
export const rightMover = {
  move: (caret: FullCursorInformation, zc: DocZoomContainer) => move(caret, "right", zc),
};

/**
 * Measures the line anew for each press, lets the resolver choose the kind of step, and turns that
 * into a target. Only the steps that leave the line or enter a block need another element.
 */
function move(caret: FullCursorInformation, side: Side, zc: DocZoomContainer): MoveTarget {
  const { charIndex, editor, line, lineIndex, positionType } = caret;
  const pos = zoomRectGeometry.geoPosFromCursor(caret, "ori");
  const prevPos = { pos, positionType };
  const step = resolveHorizontalStep(new LineLayout(line, zc), charIndex, side, pos);
  // A move to the right comes into a block or the next line from its left, and the other way
  // round.
  const entrySide = lineDirectionSides.positionOposite(side);
  switch (step.type) {
    case "next-char": {
      // The index counts in the same line, so line and editor stay those of the caret. The old
      // position goes along as prevPos.
      const { nextCharIndex } = step;
      const place = { line, lineIndex, editor, charIndex: nextCharIndex };
      return { type: "cursor-position", ...place, prevPos };
    }
    case "inside-block":
      return new SideEntryVisitor(pos, entrySide).visit(step.attachedElement);
    default: {
      const isUp = step.type === "line-up";
      const next = isUp ? editAreaDom.findPrevLine(line) : editAreaDom.getNextLine(line);
      // At the first or last line of the area the walk goes outwards from the editor, with this
      // line as the place it came from.
      if (!next) return new SideExitVisitor(caret, side).visit(editor, line);
      // Must come before the measuring below: a line that isn't drawn yet has no text to find a
      // position in.
      if (editAreaDom.isLazyLine(next)) return CursorPositionBuilder.lazyLine;
      // Just inside the line's corner where its text ends, or begins.
      const corner = geoPositionBuilder
        .fromRect(zoomRectGeometry.getBCRect(next, zc))
        .pickBuild(entrySide, isUp ? "bottom" : "top", { x: 1, y: isUp ? -1 : 1 });
      // In left-to-right text, Right at the end of a line aims at the top left corner of the next
      // one, and Left at the start aims at the bottom right corner of the one before.
      return linePointResolver.build(next, corner, prevPos);
    }
  }
}
