/*
 * Draws a box around the selection with handles to move, resize, turn and skew it, and turns their
 * drags into changes of the entities. A resize, turn or skew starts with a snapshot from
 * getFramed(); each move computes the whole change from that snapshot and gives it to show(),
 * which keeps the new box in state and passes the entities to the context. finish() drops that
 * box, so the next render measures the entities again. The pivot is separate: while dragged it
 * lives in state, afterwards in the context's sub-selection.
 */
import { Component, type ReactNode } from "react";
import { controlMetrics } from "../../diagram/arrows/controlMetrics.ts";
import { controlPointOptions } from "../../diagram/arrows/controlPointOptions.ts";
import { diagramEditorKeys } from "../../diagram/diagramEditorKeys.ts";
import { diagramPlacement } from "../../diagram/diagramPlacement.ts";
import { entityClassifier } from "../../diagram/entities/entityClassifier.ts";
import { openLabelAt } from "../../diagram/entities/labelCovers.ts";
import {
  type FramedEntities,
  fitIntoFrame,
  getGroupBoxRect,
  rotateFramed,
  skewFramed,
  type TransformedEntities,
} from "../../diagram/entities/selectionTransforms.ts";
import { guideDetector } from "../../diagram/snapping/guideDetector.ts";
import { snapPointDetector } from "../../diagram/snapping/snapPointDetector.ts";
import type { DiagramBlock, DiagramEntity } from "../../diagram/types.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { type ResizeHandle, shapeTransforms } from "../../model/geometry/shapeTransforms.ts";
import { skewGeometry } from "../../model/geometry/skewGeometry.ts";
import type { Point, ShapeRect } from "../../model/records/types.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { ControlHandle, type HandlePress } from "./ControlHandle.tsx";
import type { ControlsContext } from "./controlsContext.ts";
import { DragHandle } from "./DragHandle.tsx";

interface TransformControlsProps {
  readonly context: ControlsContext;
  /** As they are shown. */
  readonly entities: readonly DiagramEntity[];
  readonly allEditors: DiagramBlock["elements"];
  /** Of a group. */
  readonly rotation?: number | undefined;
  readonly skewX?: number | undefined;
  /** With a handle in the middle that moves everything. */
  readonly onMovePress?: HandlePress | undefined;
  readonly isResizable?: boolean | undefined;
  readonly isSkewable?: boolean | undefined;
  readonly hasOutline?: boolean | undefined;
}

const color = "green";
/**
 * The two numbers are indexes into the corners, which run from the top left clockwise. A handle
 * stands midway between its two corners, and naming one corner twice puts it on that corner. For
 * "right", corners 1 and 2 at (100, 0) and (100, 60) give (100, 30).
 */
const handleCorners: readonly (readonly [ResizeHandle, string, number, number])[] = [
  ["left-top", "nwse-resize", 0, 0],
  ["top", "ns-resize", 0, 1],
  ["top-right", "nesw-resize", 1, 1],
  ["right", "ew-resize", 1, 2],
  ["right-bottom", "nwse-resize", 2, 2],
  ["bottom", "ns-resize", 2, 3],
  ["bottom-left", "nesw-resize", 3, 3],
  ["left", "ew-resize", 3, 0],
];

/**
 * The box around selected entities, with the handles that resize, turn and skew them. A click on
 * the turning handle shows a pivot to turn around.
 */
export class TransformControls extends Component<
  TransformControlsProps,
  { readonly rect: ShapeRect | undefined; readonly pivot: Point | undefined }
> {
  /** During a gesture the box turns with its content, which afterwards gets an upright one. */
  override state = {
    rect: undefined as ShapeRect | undefined,
    pivot: undefined as Point | undefined,
  };

  /**
   * Serves both render(), to measure the box, and the handles, as the start value of a drag. The
   * snapshot holds the entities shown at the press, so later renders don't change what a running
   * drag computes from.
   */
  private readonly getFramed = (): FramedEntities => {
    const { allEditors, context, entities, rotation = 0, skewX = 0 } = this.props;
    return { entities, rotation, skewX, allEditors, editorRef: context.refMap };
  };

  /**
   * Every step of a resize, turn or skew passes through here, which keeps the drawn box and the
   * reported entities in agreement.
   */
  private show(changed: TransformedEntities): void {
    this.setState({ rect: changed.rect });
    this.props.context.onEntitiesChanging(changed);
  }

  private readonly finish = (): void => {
    this.setState({ rect: undefined });
    this.props.context.onEntityMoved();
  };

  override render(): ReactNode {
    const { context, hasOutline = true, isResizable = true, isSkewable = true } = this.props;
    // During a gesture the box from the last step wins over a new measurement, which could lose
    // the rotation the box has gained.
    const rect = this.state.rect ?? getGroupBoxRect(this.getFramed());
    // The flip is switched off so that the corners are listed as for an unflipped box, the order
    // handleCorners counts on.
    const corners = shapeTransforms.rectTo4Points({ ...rect, flipX: false });
    // This is false unless a pivot is the sub-selection. With a pivot the move handle gives way,
    // because renderPivot() puts a turning handle on the same centre.
    const pivot = context.subSelection?.type === "rotation-around" && this.getPivot();
    return (
      <g className="transform-controls">
        {hasOutline && this.renderOutline(corners)}
        {!pivot && this.renderMoveHandle(rect)}
        {isResizable && this.renderResizeHandles(corners, rect.rotation)}
        {this.renderRotationHandle(rect)}
        {isSkewable && this.renderSkewHandle(rect)}
        {pivot && this.renderPivot(geometry.getCenterPoint(rect), pivot)}
      </g>
    );
  }

  private getZoomRatio = (): number => this.props.context.getDzContainer().zoomRatio;

  private renderOutline(corners: readonly Point[]): ReactNode {
    // Widths and dashes are divided by the zoom, so at zoom 2 a dash of 2.5 units still measures 5
    // pixels on screen.
    const zoom = this.getZoomRatio();
    return (
      <polygon
        className="group-outline"
        points={corners.map(({ x, y }) => `${x},${y}`).join(" ")}
        fill="none"
        stroke={color}
        strokeWidth={1 / zoom}
        strokeDasharray={5 / zoom}
      />
    );
  }

  private renderMoveHandle(rect: ShapeRect): ReactNode {
    const { context, onMovePress } = this.props;
    if (!onMovePress) return null;
    // Here the whole group is scaled by 1 / zoom, so the numbers of the square and the arrows
    // inside are screen pixels and need no division of their own.
    const zoom = this.getZoomRatio();
    const { x, y } = geometry.getCenterPoint(rect);
    return (
      <g
        className="group-box-move"
        transform={`translate(${x} ${y}) rotate(${rect.rotation ?? 0}) scale(${1 / zoom})`}
        onMouseDown={onMovePress}
        onTouchStart={onMovePress}
        // The first click has put it over the text that is to be opened.
        onDoubleClick={(event) =>
          openLabelAt(context.getRootElement(), pointerEvents.getLeftTopFromEvent(event))
        }
      >
        <rect x={-10} y={-10} width={20} height={20} fill="#ffffff96" stroke={color} />
        <path
          d="M0-6.5V6.5M-6.5 0H6.5M-2-4.5L0-6.5L2-4.5M-2 4.5L0 6.5L2 4.5M-4.5-2L-6.5 0L-4.5 2M4.5-2L6.5 0L4.5 2"
          fill="none"
          stroke={color}
        />
      </g>
    );
  }

  private renderResizeHandles(corners: readonly Point[], rotation = 0): ReactNode {
    const { context } = this.props;
    const zoom = this.getZoomRatio();
    const size = controlMetrics.getRectControlSize() / zoom;
    return handleCorners.map(([name, cursor, from, to]) => {
      // The corners are already turned with the box, so the point is final, and the rotation below
      // only turns the small square around its own middle.
      const { x, y } = geometry.getCenterPoint(corners[from] as Point, corners[to] as Point);
      return (
        <DragHandle
          key={name}
          context={context}
          start={this.getFramed}
          onMove={(framed, pointer, event) => {
            // The grid is asked for on every move with the current event, so a modifier key can
            // change the snapping during a drag.
            const grid = diagramPlacement.getGridSizeIfSnapEnabled(context.diagramModel, event);
            // The box comes from the snapshot, not from the one on screen. Feeding the result of
            // one move into the next would add up the pointer's distance and the grid's rounding.
            const next = shapeTransforms.moveControlPoint(
              name,
              getGroupBoxRect(framed),
              geometry.snapToGridSize(pointer, grid),
              { keepRatio: event.shiftKey, symmetricResize: event.altKey },
            );
            this.show(fitIntoFrame(framed, next));
          }}
          onEnd={this.finish}
        >
          {(press) => (
            <rect
              className={`control-handle drectcp ${name}`}
              x={x - size / 2}
              y={y - size / 2}
              width={size}
              height={size}
              transform={`rotate(${rotation} ${x} ${y})`}
              style={{ fill: color, stroke: "white", strokeWidth: 1 / zoom, cursor }}
              onMouseDown={press}
              onTouchStart={press}
            />
          )}
        </DragHandle>
      );
    });
  }

  private renderRotationHandle(rect: ShapeRect): ReactNode {
    const { context } = this.props;
    const zoom = context.getDzContainer();
    // The handle is drawn at p, and cp is the centre to turn around. The drag keeps the cp of the
    // press, so a box that changes while it turns can't shift the centre.
    const { cp, p } = controlPointOptions.getRotationPoint(rect, rect.rotation ?? 0, zoom);
    return (
      <>
        <line
          className="guide-line"
          x1={cp.x}
          y1={cp.y}
          x2={p.x}
          y2={p.y}
          strokeWidth={1 / zoom.zoomRatio}
        />
        <DragHandle
          context={context}
          start={() => ({ framed: this.getFramed(), cp })}
          onMove={({ cp: center, framed }, pointer, event, down) => {
            // The angle runs from the point of the press to the pointer, so it is a turn relative
            // to the start and not the final rotation.
            const angle = geometry.angleFrom3Points360(down, pointer, center);
            this.show(rotateFramed(framed, snapTurn(framed.rotation, angle, event)));
          }}
          onEnd={(_drag, didMove) => {
            // A click changes no entity, so it brings up the pivot instead of reporting an end.
            // DragHandle may have given the click to a label below, and then neither happens.
            if (didMove) this.finish();
            else this.showPivot(cp);
          }}
        >
          {(press) => (
            <ControlHandle
              className="drcp test-rotation-control-point"
              at={p}
              zoomRatio={zoom.zoomRatio}
              radius={controlMetrics.getRotationRadius() / zoom.zoomRatio}
              style={{ fill: "orange" }}
              onPress={press}
            />
          )}
        </DragHandle>
      </>
    );
  }

  private renderSkewHandle(rect: ShapeRect): ReactNode {
    const { context } = this.props;
    const zoom = this.getZoomRatio();
    const { rotation = 0, skewX } = rect;
    const center = geometry.getCenterPoint(rect);
    const corner = this.getSkewCorner(rect, skewX);
    // The handle is placed under the bottom left corner of the box as if it were not turned, and
    // the next line turns that place around the centre. Adding the distance after turning would
    // put the handle beside a turned box instead of below its edge.
    const below = { x: corner.x, y: corner.y + controlMetrics.skewControlDistance() / zoom };
    const { x, y } = geometry.pointRotate(below, center, rotation);
    const half = controlMetrics.getRectControlSize() / 2 / zoom;
    return (
      <DragHandle
        context={context}
        start={() => {
          // The box is measured once at the press, so each move compares the pointer with the same
          // corner and centre.
          const framed = this.getFramed();
          return { framed, box: getGroupBoxRect(framed) };
        }}
        onMove={({ box, framed }, pointer) => {
          const middle = geometry.getCenterPoint(box);
          // The pointer is turned back by the rotation at the press, so the skew is measured in an
          // upright box. At a rotation of 90, a pointer that moves along the turned edge counts as
          // moving horizontally.
          const straight = geometry.pointRotate(pointer, middle, -framed.rotation);
          const skew = skewGeometry.skewXAngleFromDisplacementCp(
            middle,
            this.getSkewCorner(box),
            straight,
          );
          // Some pointer positions can give no finite angle. Such a move is skipped, and the last
          // good skew stays on screen.
          if (Number.isFinite(skew)) this.show(skewFramed(framed, skew));
        }}
        onEnd={this.finish}
      >
        {(press) => (
          <g transform={`translate(${x} ${y}) rotate(${rotation}) skewX(-30)`}>
            <rect
              className="control-handle dscp"
              x={-half}
              y={-half}
              width={2 * half}
              height={2 * half}
              style={{ ...controlPointOptions.baseStyle(zoom), fill: "orange" }}
              onMouseDown={press}
              onTouchStart={press}
            />
          </g>
        )}
      </DragHandle>
    );
  }

  /** At a label it leaves room for the arrow below, from which connections are drawn. */
  private getSkewCorner(box: ShapeRect, skewX?: number): Point {
    // Index 3 is the bottom left corner. render passes the present skew to find where the handle
    // belongs, while a drag leaves it out to get the corner from which the displacement is
    // measured.
    const { x, y } = skewGeometry.rectTo4PointsSkewed(box, skewX)[3];
    const [entity, ...others] = this.props.entities;
    const isLabel = entity && !others.length && entityClassifier.isDiagramEditor(entity);
    // For a single label the corner moves 5 screen pixels to the left: x 100 becomes 97.5 at zoom
    // 2. Drawing and dragging share this shift, so the handle doesn't jump when it is pressed.
    return { x: isLabel ? x - 5 / this.getZoomRatio() : x, y };
  }

  // Turning around a pivot

  private showPivot({ x, y }: Point): void {
    const { onSubSelectionChanged, subSelection } = this.props.context;
    // A pivot that is already shown stays where the user put it; a further click on the turning
    // handle would otherwise send it back to its first place.
    if (subSelection?.type === "rotation-around") return;
    // The pivot starts 50 units left of the centre, so that the two handles don't cover each
    // other: a centre at (200, 120) gives (150, 120).
    onSubSelectionChanged({ type: "rotation-around", point: { x: x - 50, y } });
  }

  /**
   * While the pivot is dragged its place in state comes first, otherwise the sub-selection's. The
   * cast relies on callers asking only when a pivot is selected or has just been moved.
   */
  private getPivot = (): Point =>
    this.state.pivot ?? (this.props.context.subSelection?.point as Point);

  private renderPivot(center: Point, pivot: Point): ReactNode {
    const { context } = this.props;
    const zoom = this.getZoomRatio();
    const radius = controlMetrics.getRotationRadius() / zoom;
    const handle = { zoomRatio: zoom, radius, style: { fill: "orange" } };
    // The arms of the cross end one screen pixel inside the circle. With a radius of 6 at zoom 1
    // each arm is 5 long and the whole cross 10 wide.
    const arm = radius - 1 / zoom;
    // The handle at the centre turns the entities around the pivot, and the one at the pivot moves
    // just the pivot. The cross is painted over the second, so it must let pointer events through
    // or it would catch the presses meant for that handle.
    return (
      <>
        <line
          x1={center.x}
          y1={center.y}
          x2={pivot.x}
          y2={pivot.y}
          stroke="orange"
          strokeWidth={1 / zoom}
          strokeDasharray={`${4 / zoom} ${2 / zoom}`}
        />
        <DragHandle
          context={context}
          start={this.getFramed}
          onMove={(framed, pointer, event, down) => {
            // The angle is measured around the pivot, and the same pivot goes to rotateFramed(),
            // so the entities travel along a circle with the pointer.
            const angle = geometry.angleFrom3Points360(down, pointer, pivot);
            this.show(rotateFramed(framed, snapTurn(framed.rotation, angle, event), pivot));
          }}
          onEnd={this.finish}
        >
          {(press) => (
            <ControlHandle
              {...handle}
              className="test-rotate-around-central-shape-point"
              at={center}
              onPress={press}
            />
          )}
        </DragHandle>
        <DragHandle
          context={context}
          start={() => listSnapPoints(context)}
          onMove={(points, pointer, event) =>
            this.setState({
              pivot: event.ctrlKey ? pointer : snapPivot(pointer, points, context),
            })
          }
          onEnd={(_points, didMove) => {
            // The new place is stored in the sub-selection before the state is cleared, because
            // getPivot() reads it from that state. A mere click leaves the pivot alone.
            if (didMove) {
              context.onSubSelectionChanged({ type: "rotation-around", point: this.getPivot() });
            }
            this.setState({ pivot: undefined });
          }}
        >
          {(press) => (
            <ControlHandle
              {...handle}
              className="test-rotate-around-point"
              at={pivot}
              onPress={press}
            />
          )}
        </DragHandle>
        <path
          d={`M${pivot.x - arm} ${pivot.y}h${2 * arm}M${pivot.x} ${pivot.y - arm}v${2 * arm}`}
          stroke="#a06802"
          strokeWidth={1 / zoom}
          pointerEvents="none"
        />
      </>
    );
  }
}

/** How near a right angle attracts, in degrees: three pixels at a small shape. */
const rightAngleReach = 5;

/** As elsewhere, Ctrl lets go of what attracts. Shift keeps to steps. */
function snapTurn(from: number, angle: number, { ctrlKey, shiftKey }: MouseEvent): number {
  // Steps apply to the final rotation, while the result is the turn still to be added to from.
  // From 80 with an angle of 12, the sum 92 rounds to 90 and the result is 10. With Shift, from 10
  // with an angle of 17, the sum 27 rounds to 30 and the result is 20.
  const step = shiftKey ? 15 : 90;
  const snapped = Math.round((from + angle) / step) * step - from;
  // Shift is tested first, so with both keys held the steps of 15 remain. Near a full turn the
  // result can be 360: from 0, an angle of 358 is within reach of it.
  return shiftKey || (!ctrlKey && Math.abs(snapped - angle) <= rightAngleReach) ? snapped : angle;
}

/**
 * Collected once when the pivot is pressed and then used for the whole drag, since the shapes and
 * labels don't move meanwhile.
 */
const listSnapPoints = ({ diagramModel, refMap }: ControlsContext): readonly Point[] =>
  snapPointDetector.getSnapablePointsFromShapesInfo({
    shapes: diagramModel.shapes ?? [],
    frameInfo: { refMap },
    editors: diagramEditorKeys.getDiagramEditors(diagramModel.elements),
  });

function snapPivot(pointer: Point, points: readonly Point[], context: ControlsContext): Point {
  const { horizontalGuides, verticalGuides } = context.diagramModel;
  // The reach is 5 pixels on screen, so 2.5 units at zoom 2 and 10 at zoom 0.5.
  const reach = 5 / context.getDzContainer().zoomRatio;
  const near = snapPointDetector.detectPointFromSnapablePoints(pointer, points, reach);
  // A point of a shape wins over guides and fixes both coordinates at once.
  if (near) return near.snapPoint;
  const { x, y } = pointer;
  const vertical = guideDetector.detectVerticalWithPoints(verticalGuides, [pointer], reach);
  const horizontal = guideDetector.detectHorizontalWithPoints(horizontalGuides, [pointer], reach);
  // Each guide fixes one coordinate by itself. With a vertical guide at x 100 and no horizontal
  // one near, a pointer at (101, 40) gives (100, 40). A guide at 0 works too, since ?? gives way
  // only to null and undefined.
  return { x: vertical?.guide.x ?? x, y: horizontal?.guide.y ?? y };
}
