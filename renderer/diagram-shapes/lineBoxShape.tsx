/*
 * Keeps a line, arrow or polygon as fractions of a box and draws it at the size that the box has.
 * The outline function turns the fractions into places in the diagram, and render reads them back
 * through getParts. Lines and arrows then go to ArrowPath, while the rest is left to the base
 * class.
 */
import type { ReactNode } from "react";
import { ArrowPath } from "../diagram/arrows/ArrowPath.tsx";
import { getBoxedLine } from "../diagram/paths/lineConversions.ts";
import type {
  ArrowEntity,
  CompositeShapeEntity,
  PolygonEntity,
  ShapeViewProps,
} from "../diagram/types.ts";
import type { CubicBezierData } from "../model/geometry/genericLines.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { Point } from "../model/records/types.ts";
import type { BoxFrame } from "./boxFrame.ts";
import { OutlineShapeManagement } from "./OutlineShapeManagement.tsx";
import type { ShapePart } from "./outlinePen.ts";
import { defineShape } from "./shapeRow.ts";

/** In fractions of the box. Unlike those of a line of its own, curves have absolute points. */
type InnerShape = Omit<ArrowEntity | PolygonEntity, "data"> & {
  /**
   * The type of the inner shape tells which of the two it is; fitIntoBox relies on that for its
   * casts.
   */
  readonly data: readonly Point[] | readonly CubicBezierData[];
};

/** A line, arrow or polygon that stretches and turns with a box. */
export class LineBoxManagement extends OutlineShapeManagement {
  constructor() {
    super(
      defineShape({
        type: "line-box",
        bounds: "outline",
        styles: [
          "thickness",
          "strokeColor",
          "fillColor",
          "intersection",
          "strokeType",
          "lineJoin",
          "lineCap",
          "boxShadow",
        ],
        defaults: { innerShape: undefined as InnerShape | undefined },
        // The default has no inner shape, which gives an outline without lines instead of an
        // error.
        outline: (box, { innerShape }) => fitIntoBox(box, innerShape),
      }),
    );
  }

  /** The shaft of a line is part of it, and it has no body that casts a shadow. */
  override isSupportStyle(key: string, shape: CompositeShapeEntity): boolean {
    const isOfLine = key === "strokeType" || key === "boxShadow";
    return super.isSupportStyle(key, shape) && !(isOfLine && getBoxedLine(shape));
  }

  protected override render(props: ShapeViewProps): ReactNode {
    const line = getBoxedLine(props.shape);
    // One part is enough, because fitIntoBox puts the whole line into a single part.
    const lines = this.getParts(props.shape)[0]?.lines ?? [];
    if (!line || lines.length === 0) return super.render(props);
    // ArrowPath takes angleBy under another name, so it is kept out of the spread. The spread
    // comes first, so that the selection and style of the box win over fields of the same name in
    // the line.
    const { angleBy, ...look } = line;
    const common = {
      ...look,
      isSelected: props.isSelected,
      isGroupSelected: props.isGroupSelected,
      isRemoteSelected: props.isRemoteSelected,
      remoteSelectedColor: props.remoteSelectedColor,
      className: props.className,
      htmlStyleInfo: props.styleInfo,
      thickness: props.shape.style?.thickness,
      headAngleByDistance: angleBy,
      noControlPointGuideLine: true,
      onMouseDown: props.onMouseDown,
    };
    return line.type === "cubic" ? (
      <ArrowPath {...common} type="cubic" data={lines as readonly CubicBezierData[]} />
    ) : (
      <ArrowPath {...common} type="straight" data={toPoints(lines)} />
    );
  }
}

/**
 * Takes the start of the first line and then the end of each: A to B and B to C give A, B, C. No
 * lines give no points.
 */
const toPoints = (lines: ShapePart["lines"]): readonly Point[] => [
  ...lines.slice(0, 1).map(({ p1 }) => p1),
  ...lines.map(({ p2 }) => p2),
];

/**
 * With x0 = 10, y0 = 20, w = 100 and h = 40, the fraction 0.5, 1 lands at 60, 60. Curves are
 * mapped as they are, whereas points have to be joined into lines first.
 */
function fitIntoBox({ h, w, x0, y0 }: BoxFrame, inner: InnerShape | undefined): ShapePart {
  if (!inner) return { lines: [] };
  const place = ({ x, y }: Point): Point => ({ x: x0 + x * w, y: y0 + y * h });
  const isCurve = inner.type === "cubic" || inner.type === "polygon-curve";
  const lines = isCurve
    ? (inner.data as readonly CubicBezierData[])
    : geometry.pointsToLines(inner.data as readonly Point[], inner.type === "polygon");
  return { lines: lines.map((line) => geometry.mapLinePoints(line, place)) };
}
