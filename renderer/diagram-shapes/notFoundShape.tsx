import type { ReactNode } from "react";
import type { CompositeShapeEntity, ShapeIcon, ShapeViewProps } from "../diagram/types.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { Box, ShapeRect } from "../model/records/types.ts";
import { getSides, RectShapeManagement } from "./RectShapeManagement.ts";
import { ShapeGroup, ShapeParts } from "./ShapeView.tsx";
import { drawIcon } from "./shapeIcon.tsx";

/**
 * Stands in for types that this version doesn't know. Such a shape can be moved, resized and
 * removed, and keeps every field it came with.
 */
export class NotFoundManagement extends RectShapeManagement {
  getType(): string {
    return "not-found";
  }

  getComponent() {
    return NotFoundView;
  }

  override getIcon(): ShapeIcon {
    return drawIcon(this.getType(), <path d="M3,4.6 H20 V15.4 H3 Z" />);
  }

  override getBoundingRect(shape: CompositeShapeEntity): Box {
    return super.getBoundingRect(repair(shape));
  }

  override scale(
    shape: CompositeShapeEntity,
    from: Box,
    to: Box,
    isFlipX?: boolean,
  ): CompositeShapeEntity {
    return super.scale(repair(shape), from, to, isFlipX);
  }
}

function NotFoundView(props: ShapeViewProps): ReactNode {
  const { data } = repair(props.shape);
  const [{ x, y }, style] = [geometry.getCenterPoint(data), { stroke: "red", fill: "none" }];
  return (
    <ShapeGroup view={props}>
      <ShapeParts view={{ ...props, styleInfo: { style } }} parts={[{ lines: getSides(data) }]} />
      <text
        x={x}
        y={y + 10}
        textAnchor="middle"
        fill="red"
        stroke="red"
        transform={data.rotation ? `rotate(${data.rotation} ${x} ${y})` : undefined}
      >
        ???
      </text>
    </ShapeGroup>
  );
}

const standardBox: ShapeRect = { p1: { x: 20, y: 20 }, p2: { x: 90, y: 60 } };

/** A type without a box gets one in its very record, so that whatever follows finds it too. */
function repair(shape: CompositeShapeEntity): CompositeShapeEntity {
  const data = shape.data as Partial<ShapeRect> | undefined;
  if (data?.p1 && data.p2) return shape;
  return Object.assign(shape, { data: { ...data, ...standardBox } });
}
