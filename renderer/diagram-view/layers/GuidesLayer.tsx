/*
 * Shows the guides of a diagram and lets them be dragged, snapped and removed. A drag starts with
 * measurements taken once, each move changes only the state and reports the snap point, and finish
 * hands one new model to onModelChanged. A guide is known by its axis and its index in the list,
 * so the list must keep its order during a drag. addGuide, for use outside the component, appends
 * a guide.
 */
import { Component, type ReactNode } from "react";
import { controlMetrics } from "../../diagram/arrows/controlMetrics.ts";
import { diagramEditorKeys } from "../../diagram/diagramEditorKeys.ts";
import { snapPointDetector } from "../../diagram/snapping/snapPointDetector.ts";
import type {
  DiagramBlock,
  HorizontalGuide,
  LabelRefMap,
  VerticalGuide,
} from "../../diagram/types.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import type { Point } from "../../model/records/types.ts";
import type { ControlsContext } from "../handles/controlsContext.ts";
import { DragHandle } from "../handles/DragHandle.tsx";

interface GuidesLayerProps {
  readonly model: DiagramBlock;
  readonly context: Pick<ControlsContext, "claimPress" | "getDzContainer" | "getRootElement">;
  readonly getRefMap: () => LabelRefMap;
  readonly onSnapPointChanged: (point: Point | undefined) => void;
  readonly onModelChanged: (model: DiagramBlock) => void;
}

/**
 * A vertical guide moves along x within the width, a horizontal one along y within the height. The
 * literal types from "as const" let these names be used as keys of models and points.
 */
const axes = {
  vertical: { list: "verticalGuides", field: "x", side: "width", cursor: "col-resize" },
  horizontal: { list: "horizontalGuides", field: "y", side: "height", cursor: "row-resize" },
} as const;

export type GuideAxis = keyof typeof axes;

/**
 * The new position is kept here until release, so a drag in progress leaves the model untouched.
 */
interface GuideDrag {
  readonly axis: GuideAxis;
  readonly index: number;
  readonly position: number;
  /** The pointer is outside, where letting go removes the guide. */
  readonly removeState: boolean;
}

/** What stands at the press. */
interface GuidePress {
  readonly width: number;
  readonly height: number;
  readonly position: number;
  readonly points: readonly Point[];
}

/**
 * How far past an edge the pointer may go before the guide counts as taken out.
 */
const outside = 10;
/**
 * The largest distance at which a guide still snaps.
 */
const reach = 5;

/** The lines that moved shapes snap to. They snap to the points of shapes themselves. */
export class GuidesLayer extends Component<
  GuidesLayerProps,
  { readonly drag: GuideDrag | undefined }
> {
  override state = { drag: undefined as GuideDrag | undefined };

  override render(): ReactNode {
    return (
      <svg className="role-guides no-print" aria-hidden="true">
        {this.renderGuides("vertical")}
        {this.renderGuides("horizontal")}
        {this.state.drag && <Notice isRemoving={this.state.drag.removeState} />}
      </svg>
    );
  }

  private renderGuides(axis: GuideAxis): ReactNode {
    const { drag } = this.state;
    return readPositions(this.props.model, axis).map((position, index) => {
      const isDragged = drag?.axis === axis && drag.index === index;
      // A dragged guide follows the drag. Once outside, it is shown at its old place again, in
      // red.
      const shown = isDragged && !drag.removeState ? drag.position : position;
      const color = isDragged ? (drag.removeState ? "red" : "#4caf50") : "rgb(128 128 128 / 60%)";
      return this.renderGuide(axis, index, shown, color);
    });
  }

  private renderGuide(axis: GuideAxis, index: number, at: number, stroke: string): ReactNode {
    const { context } = this.props;
    // The percentages span the whole canvas without its size being known.
    const place =
      axis === "vertical"
        ? { x1: at, x2: at, y1: "0%", y2: "100%" }
        : { x1: "0%", x2: "100%", y1: at, y2: at };
    // The second, transparent line is wider and makes the thin one easy to hit. The key holds no
    // position, so the handle stays mounted while its guide moves.
    return (
      <DragHandle
        key={`${axis}${index}`}
        context={context}
        start={() => this.start(axis, index)}
        onMove={(press, point, event, down) => this.move(axis, index, press, point, down, event)}
        onEnd={this.finish}
      >
        {(press) => (
          <g
            className="guide"
            style={{ cursor: axes[axis].cursor }}
            onMouseDown={press}
            onTouchStart={press}
          >
            <line {...place} stroke={stroke} />
            <line
              {...place}
              stroke="transparent"
              strokeWidth={controlMetrics.hiddenSelectLineWidth()}
            />
          </g>
        )}
      </DragHandle>
    );
  }

  /**
   * Taken once per drag, so the moves needn't measure or search the shapes again. The refs are
   * asked for here through a function, to have the labels' elements as they are at the press.
   */
  private start(axis: GuideAxis, index: number): GuidePress {
    const { context, getRefMap, model } = this.props;
    const root = context.getRootElement() as HTMLElement;
    return {
      width: root.offsetWidth,
      height: root.offsetHeight,
      position: readPositions(model, axis)[index] ?? 0,
      points: snapPointDetector.getSnapablePointsFromShapesInfo({
        shapes: model.shapes ?? [],
        frameInfo: { refMap: getRefMap() },
        editors: diagramEditorKeys.getDiagramEditors(model.elements),
      }),
    };
  }

  private move(
    axis: GuideAxis,
    index: number,
    press: GuidePress,
    point: Point,
    down: Point,
    event: MouseEvent,
  ): void {
    const { field, side } = axes[axis];
    // Each edge counts for both axes, so a vertical guide can also be dragged out at the top. At a
    // width of 400, x = 410 is still inside and 411 is out.
    const removeState =
      point.x < -outside ||
      point.y < -outside ||
      point.x > press.width + outside ||
      point.y > press.height + outside;
    // Moving by the difference keeps the grip: a guide at 100, pressed at 103 and dragged to 153,
    // goes to 150 and doesn't jump to the pointer.
    const wanted = press.position + point[field] - down[field];
    // At least 1 from either edge, so at a width of 400 the range is 1 to 399.
    const free = Math.max(1, Math.min(wanted, press[side] - 1));
    // Holding Ctrl turns snapping off, and a guide that is about to be removed doesn't snap
    // either.
    const snapPoint =
      removeState || event.ctrlKey ? undefined : findNearest(press.points, field, free);
    // Reported at each move, also as undefined, so that the last point doesn't stay marked.
    this.props.onSnapPointChanged(snapPoint);
    this.setState({
      drag: { axis, index, removeState, position: snapPoint ? snapPoint[field] : free },
    });
  }

  /**
   * The drag is read before the state is cleared. A press without a move has left it undefined,
   * and the model then stays as it is.
   */
  private readonly finish = (): void => {
    const { drag } = this.state;
    const { model, onModelChanged, onSnapPointChanged } = this.props;
    this.setState({ drag: undefined });
    onSnapPointChanged(undefined);
    if (!drag) return;
    const { field, list } = axes[drag.axis];
    const guides = (model[list] ?? []) as readonly (VerticalGuide | HorizontalGuide)[];
    // Guides without an id get one here. The list keeps its length and order, so drag.index still
    // fits below.
    const withIds = guides.map((guide, index) => ({
      ...guide,
      id: guide.id ?? idGenerator.nextDiagramGuideId(index),
    }));
    const changed = drag.removeState
      ? withIds.toSpliced(drag.index, 1)
      : withIds.map((guide, index) =>
          index === drag.index ? { ...guide, [field]: drag.position } : guide,
        );
    // Only the list of this axis is replaced; the guides of the other one stay the same array.
    onModelChanged({ ...model, [list]: changed });
  };
}

const readPositions = (model: DiagramBlock, axis: GuideAxis): readonly number[] =>
  axis === "vertical"
    ? (model.verticalGuides ?? []).map(({ x }) => x)
    : (model.horizontalGuides ?? []).map(({ y }) => y);

/**
 * Distance counts along one axis, however far away a point is on the other. For a vertical guide
 * at 100, points at x 96 and 103 are both in reach and 103 wins. Equal distances go to the earlier
 * point, as the sort is stable.
 */
function findNearest(
  points: readonly Point[],
  field: "x" | "y",
  position: number,
): Point | undefined {
  const distance = (point: Point) => Math.abs(point[field] - position);
  const [nearest] = points
    .filter((point) => distance(point) <= reach)
    .toSorted((a, b) => distance(a) - distance(b));
  return nearest;
}

/** Below the diagram, while a guide is dragged. */
const Notice = ({ isRemoving }: { readonly isRemoving: boolean }): ReactNode => (
  <svg className="guide-notice" y="100%" overflow="visible" aria-hidden="true">
    <rect width="100%" height={33} />
    <text x="50%" y={20} fill={isRemoving ? "red" : "orange"}>
      {isRemoving ? "Release to remove" : "Drag out to remove"}
    </text>
  </svg>
);

/** With a new guide, in the middle or beside the one that is there. */
export function addGuide(model: DiagramBlock, axis: GuideAxis, size: number): DiagramBlock {
  const { field, list } = axes[axis];
  const taken = readPositions(model, axis);
  let position = Math.round(size / 2);
  // Steps on until no guide has exactly this position: with size 400 and a guide at 200, the new
  // one goes to 220.
  while (taken.includes(position)) position += 20;
  const guide = { id: idGenerator.nextDiagramGuideId(), [field]: position };
  // Added at the end, so the indexes of the other guides don't change.
  return { ...model, [list]: [...(model[list] ?? []), guide] };
}
