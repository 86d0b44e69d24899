// Where the caret of a position stands in a rendered line.
import { charPositionSearch } from "../../editor-view/caret/charPositionSearch.ts";
import { closestVLineResolver } from "../../editor-view/caret/closestVLineResolver.ts";
import {
  type CursorHPosition,
  horizontalCursorInference,
} from "../../editor-view/caret/horizontalCursorInference.ts";
import type { VLine } from "../../editor-view/caret/lineDirectionSides.ts";
import { type IVLine, visualCursorBuilder } from "../../editor-view/caret/visualCursorBuilder.ts";
import {
  type VisualLine,
  visualLineExtractor,
} from "../../editor-view/caret/visualLineExtractor.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type {
  DocZoomContainer,
  PreviousCaret,
  ZoomPos,
  ZoomRect,
} from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";

/** One drawn caret place. */
export interface CaretAnchor {
  /**
   * The top is a level to hang the caret on, not yet the top of the drawn caret; positionType says
   * which level it is.
   */
  readonly pos: ZoomPos;
  readonly positionType: string;
  /**
   * The font size at this element gives the caret its height.
   */
  readonly attachElement: HTMLElement;
}

export interface CaretGeometry {
  readonly cursor: CaretAnchor;
  /** The second place of a position at a change of direction. */
  readonly subCursor?: CaretAnchor | undefined;
}

interface CaretRequest {
  readonly line: HTMLElement;
  readonly charIndex: number;
  /** Where the user pointed; it decides between the two places of a position at a wrap. */
  readonly requestGeoPos?: ZoomPos | undefined;
  /**
   * Stands in for a pointed place when there is none, so that a caret at a wrap stays near where
   * it was.
   */
  readonly prevPos?: PreviousCaret | undefined;
  readonly dzContainer: DocZoomContainer;
}

export const cursorGeometry = {
  // Rows and the tuple around charIndex are both measured from the same blocks and with the same
  // container, then joined into an ivline that names the one or two places of the position. Each
  // place is turned into an anchor on its row.
  calculateGeoPos(request: CaretRequest): CaretGeometry {
    const { line, charIndex, dzContainer: zc } = request;
    // An empty line has no characters to measure, so it is placed by its own box.
    if (editAreaDom.isEmptyLine(line)) return placeInEmptyLine(line, zc);

    const blocks = editAreaDom.findBlocks(line);
    const rows = visualLineExtractor.extract(line, blocks, zc);
    const tuple = charPositionSearch.extractTuple(line, blocks, charIndex, zc);
    const ivline = visualCursorBuilder.extractVLine(tuple, rows, zc);
    const wanted = request.requestGeoPos ?? request.prevPos?.pos;
    const anchorAt = ({ vline, element }: Place) => anchor(line, rows, vline, element, zc);

    const main = anchorAt(closestVLineResolver.resolveMainPlace(ivline, wanted, rows));
    const second = findSecondPlace(ivline, wanted, rows);
    // Only at the start of the line; a second place is dropped here, as the caret then belongs to
    // the block's top and not to a row.
    if (tuple.type === "begin-line" && fillsItsLine(main.attachElement)) {
      return { cursor: atHead(main, zc) };
    }
    return {
      cursor: ivline.type === "left-overlaped" ? raiseByHalf(main) : main,
      subCursor: second && anchorAt(second),
    };
  },
};

/**
 * A horizontal place still without its height: anchor adds that from the row and the element.
 */
interface Place {
  readonly vline: VLine;
  readonly element: HTMLElement;
}

function placeInEmptyLine(line: HTMLElement, zc: DocZoomContainer): CaretGeometry {
  const inferred = horizontalCursorInference.inferCursorHPositionEmptyLine(line, zc);
  // The left edge is that of the empty block if there is one, otherwise of the line itself; the
  // inference supplies only the height.
  const { left } = zoomRectGeometry.getBCRect(editAreaDom.getEmptyBlock(line) ?? line, zc);
  const { top, positionType } = readAnchor(inferred);
  return {
    cursor: { pos: { left, top, zc }, positionType, attachElement: line },
  };
}

/**
 * Undefined means that the position is drawn once. That holds for all kinds of ivline but the
 * three handled here, and for a single one without a subVLine.
 */
function findSecondPlace(
  ivline: IVLine,
  wanted: ZoomPos | undefined,
  rows: readonly VisualLine[],
): Place | undefined {
  if (ivline.type === "single") {
    const { subVLine, vcursor } = ivline;
    return subVLine && { vline: subVLine, element: vcursor.attachedElement };
  }
  if (ivline.type !== "change-direction" && ivline.type !== "same-dir-break") return undefined;
  // This second place can itself lie at a wrap, so it has two candidates, and the one closer to
  // the wanted position is taken.
  const { vline, edgeWrapVLine, attachedElement } = ivline.subVCursor;
  const { resolveClosestVLineFrom2VLines } = closestVLineResolver;
  return {
    vline: resolveClosestVLineFrom2VLines(vline, edgeWrapVLine, wanted, rows),
    element: attachedElement,
  };
}

function anchor(
  line: HTMLElement,
  rows: readonly VisualLine[],
  vline: VLine,
  element: HTMLElement,
  zc: DocZoomContainer,
): CaretAnchor {
  // The vline was built from these same rows, so its row is taken to be among them; pass both from
  // one measurement.
  const row = horizontalCursorInference.findWLine(rows, vline) as VisualLine;
  const inferred = horizontalCursorInference.inferCursorHPosition(line, row, element);
  const { top, positionType } = readAnchor(inferred);
  return { pos: { left: vline.left, top, zc }, positionType, attachElement: element };
}

/** The caret beside a block that covers its neighbour stands at the block's upper half. */
function raiseByHalf(caret: CaretAnchor): CaretAnchor {
  // With a font size of 20, a baseline at 100 becomes 90; the left edge and the position type
  // stay.
  const half = editAreaDom.getComputedFontSize(caret.attachElement) / 2;
  return { ...caret, pos: { ...caret.pos, top: caret.pos.top - half } };
}

/**
 * Asks the block's model, not its markup. An element without a view hands undefined to the check.
 */
const fillsItsLine = (element: HTMLElement): boolean =>
  blockKinds.isSingeLineBlock(editAreaDom.viewOf(element)?.getModel?.());

/** In front of a table is above it: what is typed there stands there, and the first row is next. */
function atHead(caret: CaretAnchor, zc: DocZoomContainer): CaretAnchor {
  const { top } = zoomRectGeometry.getBCRect(caret.attachElement, zc);
  // "top" is none of the levels that calculateTop shifts by a share of the font size, so the caret
  // begins at the block's upper edge.
  return { ...caret, pos: { ...caret.pos, top }, positionType: "top" };
}

/**
 * Brings each kind of inferred position to one level and its name. There is no default: a new kind
 * needs its own case.
 */
function readAnchor(anchored: CursorHPosition): { top: number; positionType: string } {
  switch (anchored.type) {
    case "base-line-block":
      // The lower edge of this rectangle serves as the baseline, and calculateTop goes up from
      // there.
      return { top: anchored.baselineBlockRect.bottom, positionType: "baseline" };
    case "non-char-block-intersection":
      return { top: anchored.bottom, positionType: "bottom" };
    case "edit-area-block":
      return middleOf(anchored.rect);
    case "rect-block":
      return middleOf(anchored.rb.rect);
    case "empty-block":
      return middleOf(anchored.emptyBlockRect);
    case "custom-baseline":
      // The block has named its own level and type, which pass through unchanged.
      return anchored.info;
  }
}

/**
 * A box from 40 to 60 gives 50; with a font size of 16 in text mode, calculateTop then starts the
 * caret at 42, centred in the box.
 */
function middleOf(rect: ZoomRect): { top: number; positionType: string } {
  return { top: (rect.top + rect.bottom) / 2, positionType: "middle" };
}
