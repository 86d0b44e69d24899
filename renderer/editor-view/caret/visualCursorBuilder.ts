// From the characters around a caret position to the places on the screen where the caret may
// stand: at a wrap there are two, at a change of direction two as well, one for each text.
import type { TextDirection } from "../../model/records/types.ts";
import { editAreaDom } from "../editAreaDom.ts";
import type { DocZoomContainer, ZoomRect } from "../types.ts";
import { zoomRectGeometry } from "../zoomRectGeometry.ts";
import type { CharTuple, MiddleTuple } from "./charPositionSearch.ts";
import { horizontalCursorInference } from "./horizontalCursorInference.ts";
import { lineDirectionSides, type Side, type VLine } from "./lineDirectionSides.ts";
import type { IRange } from "./rangeRects.ts";
import type { VisualLine } from "./visualLineExtractor.ts";

const { isSideMatchLineDir, lineDirToSide, positionOposite, vlineFromRect } = lineDirectionSides;

/** One place where a caret position may be drawn. */
export interface VCursor {
  readonly vline: VLine;
  readonly attachedRect: ZoomRect;
  /** Its font size is the caret's height. */
  readonly attachedElement: HTMLElement;
  /** The same place at the other end of a wrap. */
  readonly edgeWrapVLine: VLine | undefined;
  /** The side toward which the text flows on. */
  readonly dir: Side;
  /** The side of `attachedRect` at which the caret stands. */
  readonly vlineSide: Side;
}

/** The places of one caret position; a `subVCursor` or `subVLine` gets a secondary caret. */
export type IVLine =
  | {
      readonly type: "single";
      readonly vcursor: VCursor;
      readonly altVCursor?: VCursor;
      readonly flowDirection: Side;
      readonly curInLine: "empty-line" | "begin" | "end" | "middle";
      readonly subVLine?: VLine | undefined;
    }
  | {
      /** At a wrap `vcursor` starts the lower visual line, `altVCursor` ends the upper one. */
      readonly type: "gap" | "line-wrap";
      readonly vcursor: VCursor;
      readonly altVCursor: VCursor;
      readonly flowDirection: Side;
      readonly curInLine: "middle";
    }
  | {
      readonly type: "left-overlaped";
      readonly vcursor: VCursor;
      readonly altVCursor: VCursor;
      readonly curInLine: "middle";
    }
  | {
      readonly type: "same-dir-break";
      readonly vcursor: VCursor;
      readonly subVCursor: VCursor;
      readonly flowDirection: Side;
      readonly curInLine: "middle";
    }
  | {
      readonly type: "change-direction";
      readonly vcursor: VCursor;
      readonly subVCursor: VCursor;
      readonly changeDirection: "split" | "join";
      readonly lineWrap: boolean;
      readonly curInLine: "middle";
    };

export const visualCursorBuilder = {
  extractVLine(tuple: CharTuple, visualLines: readonly VisualLine[], zc: DocZoomContainer): IVLine {
    switch (tuple.type) {
      case "out-of-range":
        return visualCursorBuilder.extractVLine(tuple.posibleTupleInfo, visualLines, zc);
      case "empty-line":
        return placeInEmptyLine(tuple.line, tuple.lineDir, zc);
      case "begin-line":
        return placeAtEnd(tuple.iRange, "begin", tuple.lineDir, visualLines);
      case "end-line":
        return placeAtEnd(tuple.iRange, "end", tuple.lineDir, visualLines);
      case "middle-left-overlaped-index": {
        const at = placer(tuple.lineDir, visualLines);
        return {
          type: "left-overlaped",
          vcursor: at(tuple.firstIRange, "right", "left"),
          altVCursor: at(tuple.secondIRange, "left", "left"),
          curInLine: "middle",
        };
      }
      case "middle-index":
        return visualCursorBuilder.inferTupleDirection(tuple, visualLines);
    }
  },

  inferTupleDirection(tuple: MiddleTuple, visualLines: readonly VisualLine[]): IVLine {
    const { firstIRange: before, secondIRange: after, lineDir } = tuple;
    const at = placer(lineDir, visualLines);
    const rowOf = ({ rects }: IRange) => horizontalCursorInference.findWLine(visualLines, rects[0]);
    const lineWrap = rowOf(before) !== rowOf(after);
    const flow = before.flow;
    const curInLine = "middle";

    if (flow !== after.flow) {
      const beforeStands = lineWrap
        ? lineDirToSide(lineDir)
        : lineDirectionSides.horizontalCompare(before.rects[0], after.rects[0]);
      // The text before ends at its outer edge, where the caret stays; or it ends where the text
      // after it is met, and the caret goes on to that one's start.
      const isSplit = beforeStands === flow;
      const ofBefore = at(before, flow, flow);
      const ofAfter = at(after, flow, positionOposite(flow));
      return {
        type: "change-direction",
        vcursor: isSplit ? ofBefore : ofAfter,
        subVCursor: isSplit ? ofAfter : ofBefore,
        changeDirection: isSplit ? "split" : "join",
        lineWrap,
        curInLine,
      };
    }

    const start = positionOposite(flow);
    if (lineWrap) {
      const vcursor = at(after, start, flow);
      const altVCursor = at(before, flow, flow);
      return { type: "line-wrap", vcursor, altVCursor, flowDirection: flow, curInLine };
    }

    const beforeStands = lineDirectionSides.horizontalCompare(before.rects[0], after.rects[0]);
    const facing = positionOposite(beforeStands);
    const room =
      beforeStands === "left"
        ? after.rects[0].left - before.rects[0].right
        : before.rects[0].left - after.rects[0].right;
    const ofBefore = at(before, facing, flow);
    const ofAfter = at(after, beforeStands, flow);
    const isFlowingOn = beforeStands !== flow;
    if (isFlowingOn && flow === "right" && room > 2 && before.block === after.block) {
      const places = { vcursor: ofBefore, subVCursor: ofAfter };
      return { type: "same-dir-break", ...places, flowDirection: flow, curInLine };
    }
    const type = Math.abs(room) < 1 ? "single" : "gap";
    const [vcursor, altVCursor] = isFlowingOn ? [ofAfter, ofBefore] : [ofBefore, ofAfter];
    return { type, vcursor, altVCursor, flowDirection: flow, curInLine };
  },

  buildVCursor(
    rects: readonly ZoomRect[],
    element: HTMLElement,
    side: Side,
    visualLines: readonly VisualLine[],
    lineDir: TextDirection,
    dir: Side,
  ): VCursor {
    const attachedRect = (side === "left" ? rects[0] : rects.at(-1)) as ZoomRect;
    const vline = vlineFromRect(attachedRect, side);
    const edgeWrapVLine = visualCursorBuilder.findEdgeVLine(visualLines, lineDir, vline);
    return { vline, attachedRect, attachedElement: element, edgeWrapVLine, dir, vlineSide: side };
  },

  /** The end of the neighbouring visual line where the text of this end goes on. */
  findEdgeVLine(
    visualLines: readonly VisualLine[],
    lineDir: TextDirection,
    vline: VLine,
  ): VLine | undefined {
    const atEdge = horizontalCursorInference.isAtEdge(visualLines, vline);
    if (!atEdge) return undefined;
    const [row, side] = atEdge;
    const step = isSideMatchLineDir(side, lineDir) ? -1 : 1;
    const neighbour = visualLines[visualLines.indexOf(row) + step];
    if (!neighbour || isSplitByBlock(row, neighbour)) return undefined;
    return vlineFromRect(neighbour.rect, positionOposite(side));
  },
};

/** Between the two stands a block, such as a line break: its start and its end are two positions. */
function isSplitByBlock(row: VisualLine, neighbour: VisualLine): boolean {
  return row.rbs.some(
    ({ block, isChar }) => !isChar && neighbour.rbs.some((other) => other.block === block),
  );
}

type Placer = (range: IRange, side: Side, dir: Side) => VCursor;

function placer(lineDir: TextDirection, visualLines: readonly VisualLine[]): Placer {
  return ({ rects, block }, side, dir) =>
    visualCursorBuilder.buildVCursor(rects, block, side, visualLines, lineDir, dir);
}

function placeInEmptyLine(line: HTMLElement, lineDir: TextDirection, zc: DocZoomContainer): IVLine {
  const element = editAreaDom.getEmptyBlock(line) ?? line;
  const attachedRect =
    zoomRectGeometry.getBCRects(element, zc)[0] ?? zoomRectGeometry.getBCRect(element, zc);
  return {
    type: "single",
    vcursor: {
      vline: vlineFromRect(attachedRect, "left"),
      attachedRect,
      attachedElement: element,
      edgeWrapVLine: undefined,
      dir: "left",
      vlineSide: "left",
    },
    flowDirection: lineDir === "ltr" ? "right" : "left",
    curInLine: "empty-line",
  };
}

/** Text that runs against its line begins, or ends, inside the visual line: the visual line's own
 * end is then the second place. */
function placeAtEnd(
  range: IRange,
  end: "begin" | "end",
  lineDir: TextDirection,
  visualLines: readonly VisualLine[],
): IVLine {
  const side = end === "begin" ? positionOposite(range.flow) : range.flow;
  const lineStart = lineDirToSide(lineDir);
  const lineSide = end === "begin" ? lineStart : positionOposite(lineStart);
  const vcursor = placer(lineDir, visualLines)(range, side, range.flow);
  const row = horizontalCursorInference.findWLine(visualLines, vcursor.vline);
  const outermost = row?.rbs.at(lineSide === "left" ? 0 : -1);
  return {
    type: "single",
    vcursor,
    flowDirection: range.flow,
    curInLine: end,
    subVLine: side !== lineSide && outermost ? vlineFromRect(outermost.rect, lineSide) : undefined,
  };
}
