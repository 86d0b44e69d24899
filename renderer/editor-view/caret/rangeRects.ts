// Where a character is drawn, and where the caret stands before and after it. In text that runs
// right to left the caret after a character stands at its left edge.
import type { GraphemeString } from "../../model/records/graphemeText.ts";
import type { TextDirection } from "../../model/records/types.ts";
import { editAreaDom } from "../editAreaDom.ts";
import type { DocZoomContainer, ZoomRect } from "../types.ts";
import { zoomRectGeometry } from "../zoomRectGeometry.ts";
import { lineDirectionSides, type Side, type VLine } from "./lineDirectionSides.ts";

const { anyHorizontalVLineSideCompare, lineDirToSide, positionOposite, vlineFromRect } =
  lineDirectionSides;

/** The drawn extent of one caret position's character. */
export interface IRange {
  /** One rectangle; more for a block that wraps over several visual lines. */
  readonly rects: readonly [ZoomRect, ...ZoomRect[]];
  readonly block: HTMLElement;
  readonly startIndexVLine: VLine;
  readonly endIndexVLine: VLine;
  /** The side of the character on which the caret stands after it. */
  readonly flow: Side;
}

export const rangeRects = {
  retrieveSingleRangePosInfo(
    block: HTMLElement,
    graphemes: GraphemeString,
    index: number,
    lineDir: TextDirection,
    zc: DocZoomContainer,
  ): IRange {
    return editAreaDom.isNonChar(block)
      ? rangeOfNonChar(block, index, lineDir, zc)
      : rangeOfTextChar(block, graphemes, index, lineDir, zc);
  },

  getCompositeBlockRects(
    block: HTMLElement,
    zc: DocZoomContainer,
  ): readonly [ZoomRect, ...ZoomRect[]] {
    const [first, ...others] = editAreaDom.viewOf(block)?.getWraplineRects?.() ?? [];
    return first ? [first, ...others] : [zoomRectGeometry.getBCRect(block, zc)];
  },

  singleRangeRectFrom(
    block: HTMLElement,
    graphemes: GraphemeString,
    index: number,
    zc: DocZoomContainer,
  ): ZoomRect {
    if (editAreaDom.isNonChar(block)) return zoomRectGeometry.getBCRect(block, zc);
    const from = graphemes.rawIndexAt(index);
    const to = graphemes.rawIndexAt(index + 1);
    const rects = zoomRectGeometry.getBCRects(editAreaDom.rangeFrom2Indexes(block, from, to), zc);
    // The first character of a wrapped line also has an empty rectangle at the end of the line
    // before.
    const drawn = rects.find((rect) => Math.round(zoomRectGeometry.widthOf(rect)) > 0);
    return drawn ?? rects[0] ?? zoomRectGeometry.getBCRect(block, zc);
  },

  /** A block's direction is that of the text around it, which may differ from the line's. */
  detectNonCharDirection(block: HTMLElement, lineDir: TextDirection): TextDirection {
    const before = findTextSibling(block, "previousElementSibling");
    const after = findTextSibling(block, "nextElementSibling");
    if (!before || !after) return lineDir;
    const endSides = edgesAt(before, before.textContent?.length ?? 0);
    const startSides = edgesAt(after, 0);
    if (endSides.has("right") && startSides.has("left")) return "ltr";
    if (endSides.has("left") && startSides.has("right")) return "rtl";
    return lineDir;
  },
};

function rangeOfNonChar(
  block: HTMLElement,
  index: number,
  lineDir: TextDirection,
  zc: DocZoomContainer,
): IRange {
  if (index !== 0) throw new Error("retrieveSingleRangePosInfo: out of range");
  const rects = rangeRects.getCompositeBlockRects(block, zc);
  const left = vlineFromRect(rects[0], "left");
  const right = vlineFromRect(rects.at(-1) as ZoomRect, "right");
  return rangeRects.detectNonCharDirection(block, lineDir) === "ltr"
    ? { rects, block, startIndexVLine: left, endIndexVLine: right, flow: "right" }
    : { rects, block, startIndexVLine: right, endIndexVLine: left, flow: "left" };
}

function rangeOfTextChar(
  block: HTMLElement,
  graphemes: GraphemeString,
  index: number,
  lineDir: TextDirection,
  zc: DocZoomContainer,
): IRange {
  if (index + 1 > graphemes.length) throw new Error("Something wrong with passed index");
  const box = rangeRects.singleRangeRectFrom(block, graphemes, index, zc);
  const caretsAt = (position: number) =>
    zoomRectGeometry.getBCRects(
      editAreaDom.rangeFromIndex(block, graphemes.rawIndexAt(position)),
      zc,
    );

  // The browser draws an empty range at a change of direction or a wrap twice. When that leaves
  // open which of the two belongs to this character, the range before it decides.
  const after = caretsAt(index + 1);
  // A blank at which the line wraps hangs at the visual line's end, whatever text it belongs to.
  const isHanging =
    after.some(({ top }) => top > box.bottom - 1) && !graphemes.charAt(index).trim();
  const onEdge = after.filter((vline) => anyHorizontalVLineSideCompare([vline], box, null));
  const isAmbiguous = onEdge.length === 0 || (after.length > 1 && onEdge.length === after.length);
  const startSide = lineDirToSide(lineDir);
  const flow = isHanging
    ? positionOposite(startSide)
    : isAmbiguous
      ? positionOposite(anyHorizontalVLineSideCompare(caretsAt(index), box, startSide))
      : anyHorizontalVLineSideCompare(after, box, positionOposite(startSide));
  return {
    rects: [box],
    block,
    startIndexVLine: vlineFromRect(box, positionOposite(flow)),
    endIndexVLine: vlineFromRect(box, flow),
    flow,
  };
}

function findTextSibling(
  block: Element,
  next: "previousElementSibling" | "nextElementSibling",
): Element | undefined {
  let sibling = block[next];
  while (sibling && !editAreaDom.isChar(sibling)) sibling = sibling[next];
  return sibling ?? undefined;
}

/** The edges of a text's rectangles at which the caret at the index stands. */
function edgesAt(block: Element, index: number): Set<Side | "inside" | "not-matched"> {
  const text = editAreaDom.rangeFrom2Indexes(block, 0, block.textContent?.length ?? 0);
  const carets = Array.from(editAreaDom.rangeFromIndex(block, index).getClientRects());
  const boxes = Array.from(text.getClientRects());
  return new Set(
    carets.flatMap((caret) =>
      boxes.map((box) => lineDirectionSides.horizontalVLineSideCompare(caret, box)),
    ),
  );
}
