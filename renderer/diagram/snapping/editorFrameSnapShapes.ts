/*
 * Derives the frame around a label from its rendered element and turns it into a temporary shape
 * that others can snap to. The element and label first give a text box, then its skewed and turned
 * bounds, then a rectangle, ellipse or circle. The temporary shape follows the outermost outline
 * and carries its corners or extremes plus its centre. Labels without a rendered element yield
 * nothing.
 */
import type { GenericLine } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { skewGeometry } from "../../model/geometry/skewGeometry.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import type { Box, Point } from "../../model/records/types.ts";
import type { LabelEditorModel, LabelRefMap, TemporaryShape } from "../types.ts";
import { anchorGeometry, type LabelBox } from "./anchorGeometry.ts";

/** The box of a label's text before it is skewed and turned about its middle. */
export interface TextRectInfo {
  readonly id: string;
  /**
   * The middle of the box, not the point that the label hangs on.
   */
  readonly p: Point;
  readonly rotation: number;
  readonly skewX: number;
  readonly width: number;
  readonly height: number;
}

export type MeasuredLabel = LabelBox & Pick<HTMLElement, "clientWidth" | "clientHeight">;

interface RectFrame {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

interface EllipseFrame {
  readonly cp: Point;
  readonly rx: number;
  readonly ry: number;
}

interface CircleFrame {
  readonly cp: Point;
  readonly r: number;
}

/** With a second outline around the first when the frame is a double line. */
export type FrameShape =
  | {
      readonly type: "rectangle";
      readonly shape: { readonly rect: RectFrame };
      readonly outsideShape?: { readonly rect: RectFrame } | undefined;
    }
  | {
      readonly type: "ellipse";
      readonly shape: EllipseFrame;
      readonly outsideShape?: EllipseFrame | undefined;
    }
  | {
      readonly type: "circle";
      readonly shape: CircleFrame;
      readonly outsideShape?: CircleFrame | undefined;
    };

/**
 * Added to each side of a rectangle and to each radius, so a double rectangle is 6 wider outside
 * than inside.
 */
const doubleLineDistance = 3;
/**
 * Keeps round frames visible around empty or very short text. Rectangles have no such minimum.
 */
const smallestRadius = 6;
// The label's element has a transparent border of a pixel on each side.
const borders = 2;

/** The frames around labels, which stay upright when the text turns, and what snaps to them. */
export const editorFrameSnapShapes = {
  // An explicit size wins over the measured one for each dimension. The centre still comes from
  // the element's offset size.
  getTextRectInfo(element: MeasuredLabel, label: LabelEditorModel): TextRectInfo {
    const { rotation = 0, size, skewX = 0 } = label.shape.data;
    return {
      id: label.id,
      p: anchorGeometry.calculateCenterPoint(label, element),
      rotation,
      skewX,
      width: size?.width ?? element.clientWidth - borders,
      height: size?.height ?? element.clientHeight - borders,
    };
  },

  findBoundingRect({ p, width, height, rotation, skewX }: Omit<TextRectInfo, "id">): Box {
    const box = {
      p1: { x: p.x - width / 2, y: p.y - height / 2 },
      p2: { x: p.x + width / 2, y: p.y + height / 2 },
    };
    // The skewed and turned corners are enclosed again by an upright box, so the result grows as
    // the text turns.
    return geometry.getBoundingRectFromPoints(
      skewGeometry.rectTo4PointsSkewed(box, skewX, rotation),
    );
  },

  /** The frame that the label has, or would have as a rectangle. */
  getFrameShape({ shape }: Pick<LabelEditorModel, "shape">, text: TextRectInfo): FrameShape {
    const strokeType = shape.style?.strokeType;
    // Stroke types that start with "2" stand for double lines. A missing or non-string type counts
    // as single.
    const isDouble = typeof strokeType === "string" && strokeType.startsWith("2");
    // Builds the same outline with and without the margin, and leaves the outside key out for
    // single lines.
    const withOutside = <Shape>(build: (margin: number) => Shape) => ({
      shape: build(0),
      ...(isDouble && { outsideShape: build(doubleLineDistance) }),
    });

    if (shape.frameType === "circle") {
      // Rotation is dropped here, so the circle keeps its radius while the text turns. Skew still
      // counts.
      const box = editorFrameSnapShapes.findBoundingRect({ ...text, rotation: 0 });
      const { width, height } = geometry.rectWidthHeight(box);
      // Half the diagonal, borders included, reaches the corners. Text of 28 by 38 gives halves of
      // 15 and 20 and so a radius of 25, or 28 for the outer line.
      const r = Math.max(Math.hypot((width + borders) / 2, (height + borders) / 2), smallestRadius);
      const cp = geometry.getCenterPoint(box);
      return { type: "circle", ...withOutside((margin) => ({ cp, r: r + margin })) };
    }
    const box = editorFrameSnapShapes.findBoundingRect(text);
    const { width, height } = geometry.rectWidthHeight(box);
    if (shape.frameType === "ellipse") {
      const cp = geometry.getCenterPoint(box);
      // Dividing by the square root of two makes the ellipse pass through the corners of the box.
      // At a corner each axis contributes one half to the ellipse equation, and together they make
      // 1.
      const rx = Math.max(width / Math.SQRT2, smallestRadius);
      const ry = Math.max(height / Math.SQRT2, smallestRadius);
      return {
        type: "ellipse",
        ...withOutside((margin) => ({ cp, rx: rx + margin, ry: ry + margin })),
      };
    }
    // A text box lines up with rectangles of the same size.
    const room = shape.data.size ? 0 : 2;
    // For a box 40 wide and a label without a size, the inner line is 44 wide and the outer one
    // 50. The left edge moves out by 2 and 5, so both stay centred.
    return {
      type: "rectangle",
      ...withOutside((margin) => ({
        rect: {
          left: box.p1.x - room - margin,
          top: box.p1.y - room - margin,
          width: width + 2 * (room + margin),
          height: height + 2 * (room + margin),
        },
      })),
    };
  },

  frameToTemporaryShape(frame: FrameShape): TemporaryShape {
    // For a double frame these are the outer bounds, so nothing snaps to the inner line.
    const { p1, p2 } = getFrameBox(frame);
    const center = geometry.getCenterPoint(p1, p2);
    const isRectangle = frame.type === "rectangle";
    const corners = geometry.getPointsRect({ p1, p2 });
    const data: readonly GenericLine[] = isRectangle
      ? geometry.pointsToLines(corners)
      : geometry.ellipseToCubicBeziers(p1, p2);
    // Only the first four points of the rectangle serve as snap points. Round frames offer the
    // extremes instead, since the corners of their box aren't on the outline.
    const snapPoints = isRectangle ? corners.slice(0, 4) : getExtremes({ p1, p2 });
    return {
      id: idGenerator.nextTemporaryEntity(),
      breakDownInfo: { data },
      snapPoints: [...snapPoints, center],
    };
  },

  /** One for each label that is rendered. */
  getTemporaryShapes: (
    { refMap }: { readonly refMap: LabelRefMap },
    labels: readonly LabelEditorModel[],
  ): readonly TemporaryShape[] =>
    labels.flatMap((label) => {
      // A label may have no editor or parent element yet. Without one there is nothing to measure,
      // so it is skipped.
      const element = refMap[label.id]?.editor?.parentElement;
      if (!element) return [];
      const text = editorFrameSnapShapes.getTextRectInfo(element, label);
      const frame = editorFrameSnapShapes.getFrameShape(label, text);
      return [editorFrameSnapShapes.frameToTemporaryShape(frame)];
    }),
};

/** Around the outer line of a double frame. */
export function getFrameBox(frame: FrameShape): Box {
  if (frame.type === "rectangle") {
    const { left, top, width, height } = (frame.outsideShape ?? frame.shape).rect;
    return { p1: { x: left, y: top }, p2: { x: left + width, y: top + height } };
  }
  const outline = frame.outsideShape ?? frame.shape;
  // Only circles carry r, which tells the two round frames apart and lets both use the same sums.
  const [rx, ry] = "r" in outline ? [outline.r, outline.r] : [outline.rx, outline.ry];
  const { x, y } = outline.cp;
  return { p1: { x: x - rx, y: y - ry }, p2: { x: x + rx, y: y + ry } };
}

/** The middles of the sides: top, right, bottom, left. */
export function getExtremes({ p1, p2 }: Box): readonly [Point, Point, Point, Point] {
  // A box from (0, 0) to (20, 10) gives (10, 0), (20, 5), (10, 10) and (0, 5).
  const { x, y } = geometry.getCenterPoint(p1, p2);
  return [
    { x, y: p1.y },
    { x: p2.x, y },
    { x, y: p2.y },
    { x: p1.x, y },
  ];
}
