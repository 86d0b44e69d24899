/*
 * Draws the control points that a library shape defines and passes their drags back to the shape's
 * management object. Each press creates a drag record with the shape as it was then; each move
 * builds a full description of pointer, keys and surroundings, lets the management compute the
 * changed shape and reports it. On release the last description goes to controlPointMoved, if the
 * shape has one, for a final adjustment.
 */
import type { ReactNode } from "react";
import { controlPointOptions } from "../../diagram/arrows/controlPointOptions.ts";
import { diagramPlacement } from "../../diagram/diagramPlacement.ts";
import { compositeShapeRegistry } from "../../diagram/entities/compositeShapeRegistry.ts";
import { svgPathData } from "../../diagram/paths/svgPathData.ts";
import type {
  CompositeShapeEntity,
  ControlPointMoveInfo,
  ShapeControlPoint,
  ShapeEntity,
} from "../../diagram/types.ts";
import type { Point } from "../../model/records/types.ts";
import type { HandlePress } from "./ControlHandle.tsx";
import type { ControlsContext } from "./controlsContext.ts";
import { DragHandle } from "./DragHandle.tsx";

interface ShapeControlPointsProps {
  readonly shape: CompositeShapeEntity;
  readonly context: ControlsContext;
}

/**
 * One mutable record per press. The list of other shapes is filled on the first move, and last is
 * replaced on every move.
 */
interface Drag {
  readonly shape: CompositeShapeEntity;
  readonly otherShapes: { list?: readonly ShapeEntity[] };
  last?: ControlPointMoveInfo;
}

/** The handles that a shape of the library asks for. What moving one does is the shape's affair. */
export function ShapeControlPoints({ context, shape }: ShapeControlPointsProps): ReactNode {
  const management = compositeShapeRegistry.getShapeManagement(shape);
  const zoom = context.getDzContainer();
  const lines = management.getSupplementaryLines?.(shape);
  // After a press without movement last is undefined, so controlPointMoved isn't called and
  // onEntityMoved gets undefined.
  const end = ({ last }: Drag) => {
    context.onEntityMoved(last && management.controlPointMoved?.(last));
    context.onSnapPoint(undefined);
  };
  return (
    <g className="shape-control-points">
      {lines && (
        <path
          className="guide-line"
          d={svgPathData.pathsD(lines)}
          strokeWidth={1 / zoom.zoomRatio}
        />
      )}
      {management.getControlPoints(shape, context.subSelection, zoom).map((point) => (
        <DragHandle<Drag>
          key={point.key}
          context={context}
          start={() => {
            // This happens at the press, so the sub-selection is already set when the first move
            // arrives.
            if (point.subSelectionOnClick) {
              context.onSubSelectionChanged(point.subSelectionOnClick);
            }
            return { shape, otherShapes: {} };
          }}
          onMove={(drag, pointer, event) => {
            const info = buildMoveInfo(context, drag, point.key, pointer, event);
            // This must run before the snap point is read: buildMoveInfo sets no outputSnapPoint,
            // so the field has a value only if the management writes it into info.
            const moved = management.moveControlPoint(info);
            drag.last = info;
            context.onSnapPoint(info.outputSnapPoint);
            context.onEntityMoving(moved);
          }}
          onEnd={end}
        >
          {(press) => <Handle point={point} zoomRatio={zoom.zoomRatio} onPress={press} />}
        </DragHandle>
      ))}
    </g>
  );
}

function buildMoveInfo(
  { diagramModel, getDzContainer }: ControlsContext,
  { otherShapes, shape }: Drag,
  key: string,
  point: Point,
  e: MouseEvent,
): ControlPointMoveInfo {
  // Whether to snap to other shapes is decided once per drag, and an empty list counts as decided
  // because ??= replaces only null and undefined. The shape itself is left out so that it can't
  // snap to its own points.
  otherShapes.list ??= controlPointOptions.isSnapToOtherShapes(diagramModel, {})
    ? (diagramModel.shapes ?? []).filter(({ id }) => id !== shape.id)
    : [];
  // Unlike the list of shapes, the modifier keys and the grid size are taken from the current
  // event, so pressing or releasing a key takes effect in the middle of a drag.
  return {
    key,
    point,
    shape,
    diagramModel,
    e,
    otherShapes: otherShapes.list,
    isShift: e.shiftKey,
    isControl: e.ctrlKey,
    isAlt: e.altKey,
    snapToGridSize: diagramPlacement.getGridSizeIfSnapEnabled(diagramModel, e),
    dzc: getDzContainer(),
  };
}

interface HandleProps {
  readonly point: ShapeControlPoint;
  readonly zoomRatio: number;
  readonly onPress: HandlePress;
}

function Handle({ onPress, point, zoomRatio }: HandleProps): ReactNode {
  const { cursor = "crosshair", p, rotation = 0, selected, smaller, type } = point;
  // Dividing by the zoom keeps a length constant on screen: at zoom 2 a stroke of 0.5 units is one
  // pixel wide. The radius gives up one such pixel.
  const full = controlPointOptions.getCpRadius(zoomRatio) - 1 / zoomRatio;
  // A smaller handle has two thirds of the size, for instance 4 instead of 6; the square type
  // ignores the flag.
  const half = smaller && type !== "square" ? full / 1.5 : full;
  const stroke = { stroke: "white", strokeWidth: 1 / zoomRatio };
  const side = { x: -half, y: -half, width: 2 * half, height: 2 * half };
  // The group sits on the control point, so all forms are drawn around 0,0. The square type
  // appears as a diamond with its tips at the distance half, and a type without a branch of its
  // own becomes a green rectangle.
  return (
    <g
      className="control-handle"
      transform={`translate(${p.x} ${p.y}) rotate(${rotation})`}
      style={{ cursor, opacity: selected ? 1 : 0.7 }}
      onMouseDown={onPress}
      onTouchStart={onPress}
    >
      {type === "square" ? (
        <path
          className="dsquarecp"
          d={`M${-half} 0L0 ${-half}L${half} 0L0 ${half}Z`}
          style={{ ...stroke, stroke: "orange", fill: "yellow" }}
        />
      ) : type === "skew" ? (
        <rect
          {...side}
          className="dscp"
          transform="skewX(-30)"
          style={{ ...stroke, fill: "orange" }}
        />
      ) : type === "circle" || type === "circle-sub" ? (
        <circle
          className={type === "circle" ? "dcirclecp" : "dsubcircletcp"}
          r={half}
          style={{ ...stroke, fill: type === "circle" ? "green" : "gray" }}
        />
      ) : (
        <rect {...side} className="drectcp" style={{ ...stroke, fill: "green" }} />
      )}
    </g>
  );
}
