import type { ReactNode } from "react";
import { ArrowPath } from "../diagram/ArrowPath.tsx";
import type { ArrowEntity, PolygonEntity, ShapeViewProps } from "../diagram/types.ts";
import type { CubicBezierData } from "../model/genericLines.ts";
import { geometry } from "../model/geometry.ts";
import type { Point, ShapeRect } from "../model/types.ts";
import type { BoxFrame } from "./boxFrame.ts";
import { OutlineShapeManagement } from "./OutlineShapeManagement.tsx";
import type { ShapePart } from "./outlinePen.ts";
import { defineShape } from "./shapeRow.ts";

/** In fractions of the box. Unlike those of a line of its own, curves have absolute points. */
type InnerShape = Omit<ArrowEntity | PolygonEntity, "data"> & {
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
        outline: (box, { innerShape }) => fitIntoBox(box, innerShape),
      }),
    );
  }

  protected override render(props: ShapeViewProps): ReactNode {
    const { innerShape } = props.shape.data as ShapeRect & { readonly innerShape?: InnerShape };
    const lines = this.getParts(props.shape)[0]?.lines ?? [];
    if (!innerShape || isPolygon(innerShape) || lines.length === 0) return super.render(props);
    const { angleBy, ...look } = innerShape as unknown as ArrowEntity;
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
    return innerShape.type === "cubic" ? (
      <ArrowPath {...common} type="cubic" data={lines as readonly CubicBezierData[]} />
    ) : (
      <ArrowPath {...common} type="straight" data={toPoints(lines)} />
    );
  }
}

const isPolygon = ({ type }: InnerShape): boolean => type === "polygon" || type === "polygon-curve";

const toPoints = (lines: ShapePart["lines"]): readonly Point[] => [
  ...lines.slice(0, 1).map(({ p1 }) => p1),
  ...lines.map(({ p2 }) => p2),
];

function fitIntoBox({ h, w, x0, y0 }: BoxFrame, inner: InnerShape | undefined): ShapePart {
  if (!inner) return { lines: [] };
  const place = ({ x, y }: Point): Point => ({ x: x0 + x * w, y: y0 + y * h });
  const isCurve = inner.type === "cubic" || inner.type === "polygon-curve";
  const lines = isCurve
    ? (inner.data as readonly CubicBezierData[])
    : geometry.pointsToLines(inner.data as readonly Point[], inner.type === "polygon");
  return { lines: lines.map((line) => geometry.mapLinePoints(line, place)) };
}
