import type { LabelShape } from "../../diagram/types.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import type { FigureLabel } from "../types.ts";

type TextBoxAnchor = NonNullable<LabelShape["anchor"]>;

// From the base line of a text to the middle, the bottom and the top of its box, in font sizes
const toMiddle = -0.35;
const toBottom = 0.25;
const toTop = -0.85;
/** Between a label beside its point and that point */
const gap = 0.3;

/**
 * The text box of a label: its base line is near the label's point, and the box grows away from
 * where the label belongs, however long its text gets.
 */
export function placeTextBox(label: FigureLabel): Pick<LabelShape, "anchor" | "data"> {
  const { fontSize, layoutShift, p, rotation } = label;
  const { anchor, dx, dy } = chooseAnchor(label);
  const point = { x: p.x + dx * fontSize, y: p.y + dy * fontSize };
  const turned = rotation ? geometry.pointRotate(point, p, rotation) : point;
  return {
    anchor,
    data: { p: layoutShift ? geometry.addPoint(turned, layoutShift) : turned, rotation },
  };
}

const anchorsAtPoint = { start: "left", middle: "center", end: "right" } as const;

/**
 * Where the text of a label begins, ends or has its middle, on its base line: the anchor is "start"
 * for a text that begins there.
 */
export function placeBaseLine(label: FigureLabel): Pick<FigureLabel, "anchor" | "p"> {
  const { fontSize, layoutShift, p, rotation } = label;
  const { anchor, dx } = chooseAnchor(label);
  const point = geometry.pointRotate({ x: p.x + dx * fontSize, y: p.y }, p, rotation);
  return {
    anchor: anchor.includes("left") ? "start" : anchor.includes("right") ? "end" : "middle",
    p: layoutShift ? geometry.addPoint(point, layoutShift) : point,
  };
}

/** With the way from the label's point to the anchor, in font sizes. */
function chooseAnchor(label: FigureLabel): {
  readonly anchor: TextBoxAnchor;
  readonly dx: number;
  readonly dy: number;
} {
  const { anchor, attachment, inside, key, p, rotation } = label;
  const offset = geometry.substractPoint(p, geometry.pointRotate(attachment, p, -rotation));
  const [aside, upright] = [Math.abs(offset.x), Math.abs(offset.y)];
  const tolerance = 1e-6 * Math.max(1, aside, upright);
  const isOff = aside > tolerance || upright > tolerance;
  if (inside || key === undefined || !isOff) {
    return { anchor: anchorsAtPoint[anchor], dx: 0, dy: toMiddle };
  }
  if (aside > upright + tolerance) {
    if (anchor !== "middle") return { anchor: anchorsAtPoint[anchor], dx: 0, dy: toMiddle };
    return offset.x < 0
      ? { anchor: "right", dx: gap, dy: toMiddle }
      : { anchor: "left", dx: -gap, dy: toMiddle };
  }
  const side = getSide(anchor, offset, tolerance);
  return offset.y < 0
    ? { anchor: anchorsAbove[side], dx: 0, dy: toBottom }
    : { anchor: anchorsBelow[side], dx: 0, dy: toTop };
}

type Side = "start" | "middle" | "end";
const anchorsAbove = { start: "bottom-left", middle: "bottom", end: "right-bottom" } as const;
const anchorsBelow = { start: "left-top", middle: "top", end: "top-right" } as const;

/** Which end of the text stands at the point of a label above or below its place. */
function getSide(anchor: FigureLabel["anchor"], { x, y }: Point, tolerance: number): Side {
  if (anchor !== "middle") return anchor;
  const isAside = Math.abs(x) > 0.25 * Math.abs(y) + tolerance;
  return isAside ? (x < 0 ? "end" : "start") : "middle";
}
