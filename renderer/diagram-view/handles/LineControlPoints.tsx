/*
 * Draws the draggable points of a line or polygon and turns drags into changed entities. A press
 * stores the entity as it was rendered, and move() computes each new version from that stored one,
 * so rounding and snapping don't add up over a drag. Vertices go through snapping and become the
 * sub-selection, while control points of curves follow the pointer directly. Changes go out
 * through onEntityMoving, and the release reports the end and clears the snap mark.
 */
import { Component, type ReactNode } from "react";
import { entitySettings } from "../../diagram/entities/entitySettings.ts";
import { linePointEditing } from "../../diagram/paths/linePointEditing.ts";
import { getLinePoints } from "../../diagram/paths/linePoints.ts";
import type { ArrowEntity, PolygonEntity } from "../../diagram/types.ts";
import { ZoomAwareDragTracker } from "../../editor-view/ZoomAwareDragTracker.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import type { RelativeCubic } from "../../model/geometry/controlPoints.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import { ControlHandle, type HandlePress } from "./ControlHandle.tsx";
import type { ControlsContext } from "./controlsContext.ts";
import { snapVertex, type VertexDrag } from "./linePointSnapping.ts";

interface LineControlPointsProps {
  readonly entity: ArrowEntity | PolygonEntity;
  readonly context: ControlsContext;
}

/**
 * The index of a main point counts vertices, that of a sub-point counts curves, where the key
 * tells which of the curve's two control points is held.
 */
type Drag =
  | (VertexDrag & { readonly type: "mainPoint" })
  | {
      readonly type: "subPoint";
      readonly entity: ArrowEntity | PolygonEntity;
      /** Of the curve. */
      readonly index: number;
      readonly key: "cp" | "cp2";
    };

/** The vertices of a line or polygon, and the control points of curves. */
export class LineControlPoints extends Component<LineControlPointsProps> {
  private readonly tracker = new ZoomAwareDragTracker<Drag>(undefined, () =>
    this.props.context.getDzContainer(),
  );

  constructor(props: LineControlPointsProps) {
    super(props);
    this.tracker.onMoving = (_delta, position, { customData }, event) =>
      this.move(zoomRectGeometry.toPoint(position), customData, event as MouseEvent);
    this.tracker.onMoved = () => {
      this.props.context.onEntityMoved();
      this.props.context.onSnapPoint(undefined);
    };
  }

  override componentWillUnmount(): void {
    this.tracker.cancel();
  }

  /**
   * Each handle gets its own press handler, bound to the drag it would start. Without a root
   * element the press is neither claimed nor tracked.
   */
  private readonly press =
    (drag: Drag): HandlePress =>
    (event) => {
      const { claimPress, getRootElement, onSubSelectionChanged } = this.props.context;
      const root = getRootElement();
      if (!root) return;
      claimPress(event);
      this.tracker.setBaseElement(root);
      this.tracker.mouseDown(event, drag);
      // Only a vertex becomes the sub-selection, which render() then shows at full opacity.
      // Pressing a control point leaves the sub-selection as it was.
      if (drag.type === "mainPoint") {
        onSubSelectionChanged({ type: "line-point", index: drag.index });
      }
    };

  private move(point: Point, drag: Drag, event: MouseEvent): void {
    const { context } = this.props;
    if (drag.type === "subPoint") {
      const changed = moveControlPoint(drag, point);
      if (changed) context.onEntityMoving(changed);
      return;
    }
    const zoom = context.getDzContainer();
    // The snapped point replaces the raw one for the vertex, and the snap point goes to the
    // context on each move so that the mark keeps up with the drag.
    const snapped = snapVertex(point, drag, context.diagramModel, event, zoom);
    context.onSnapPoint(snapped.snapPoint);
    const { entity, index } = drag;
    const noWay = { x: 0, y: 0 };
    context.onEntityMoving(
      linePointEditing.moveMainControlPoint(entity, index, snapped.point, noWay),
    );
  }

  override render(): ReactNode {
    const { context, entity } = this.props;
    // A quadratic line gets no handles here, neither for its ends nor for its curve.
    if (entity.type === "quadratic") return null;
    const { zoomRatio } = context.getDzContainer();
    // This is false when no vertex is selected. The strict comparison below keeps false apart from
    // index 0, so the first vertex isn't highlighted by mistake.
    const selected = context.subSelection?.type === "line-point" && context.subSelection.index;
    const points = getLinePoints(entity);
    // Curves are stored with relative points, but handles need absolute positions. Two curves give
    // four grey handles; for other types the list is empty and only vertices are drawn.
    const cubics =
      entity.type === "cubic" || entity.type === "polygon-curve"
        ? geometry.toAbsoluteControlPointCubics(entity.data)
        : [];
    // A closed curve ends where it begins.
    const vertices = entity.type === "polygon-curve" ? points.slice(0, -1) : points;
    // SVG paints later elements on top, so a vertex stays reachable where a control point lies on
    // the same spot.
    return (
      <g className="line-control-points">
        {cubics.flatMap((cubic, index) =>
          (["cp", "cp2"] as const).map((key) => (
            <ControlHandle
              // biome-ignore lint/suspicious/noArrayIndexKey: as below
              key={`${key}${index}`}
              className="sub-point"
              at={cubic[key]}
              zoomRatio={zoomRatio}
              style={{ fill: "gray", opacity: 0.5 }}
              onPress={this.press({ type: "subPoint", entity, index, key })}
            />
          )),
        )}
        {vertices.map((point, index) => (
          <ControlHandle
            // biome-ignore lint/suspicious/noArrayIndexKey: vertices have a place and nothing else
            key={index}
            className="main-point"
            at={point}
            zoomRatio={zoomRatio}
            style={{ opacity: index === selected ? 1 : 0.5 }}
            onPress={this.press({ type: "mainPoint", entity, index })}
          />
        ))}
      </g>
    );
  }
}

/**
 * Gives a copy of the entity with one control point moved. The entity in the drag stays as it was
 * at the press, because with() copies the array and the next move starts from it again.
 */
function moveControlPoint(
  { entity, index, key }: Extract<Drag, { type: "subPoint" }>,
  point: Point,
): ArrowEntity | PolygonEntity | undefined {
  // The cast holds because render() makes sub-points only for the two types whose data are cubics.
  const cubics = entity.data as readonly RelativeCubic[];
  const cubic = cubics[index];
  // An index without a curve ends here, before with() would throw a RangeError; the caller then
  // reports no change.
  if (!cubic) return undefined;
  const isFirst = key === "cp";
  // Null stands for the control point that isn't being dragged.
  const changed = cubics.with(
    index,
    geometry.setAbsoluteCpForBezier(cubic, isFirst ? point : null, isFirst ? null : point),
  );
  const closed = entity.type === "polygon-curve";
  // The smoothing function depends on which control point was moved. An entity with
  // isControlPointBreak set skips smoothing, so its neighbouring curve keeps its shape and a
  // corner can form.
  const smooth = isFirst ? geometry.smoothBeziersFromCurrentPoint : geometry.smoothBeziers;
  const data = entitySettings.getSettings(entity, "isControlPointBreak")
    ? changed
    : smooth(changed, closed);
  return { ...entity, data } as typeof entity;
}
