/*
 * Runs the drag that joins two labels. The owner hands over the canvas with setInfo and then
 * begins a drag with startAt; from there the tracker reports each move to follow, which keeps the
 * pointer and the label found there in the state. The preview is drawn from that state alone.
 * Letting go clears it and, if a target was found, passes a new connection to the owner.
 */
import { Component, type MouseEvent, type ReactNode, type TouchEvent } from "react";
import type { DocZoomContainer, ZoomPos, ZoomRect } from "../../editor-view/types.ts";
import { ZoomAwareDragTracker } from "../../editor-view/ZoomAwareDragTracker.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import type { Point } from "../../model/records/types.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { ArrowPath } from "./ArrowPath.tsx";
import "./connections.css";
import { findSelectableId } from "../diagramSelection.ts";
import { findLabelCover } from "../entities/labelCovers.ts";
import { shapeInteriors } from "../entities/shapeInteriors.ts";
import { shapeHitTests } from "../paths/shapeHitTests.ts";
import { editorFrameSnapShapes } from "../snapping/editorFrameSnapShapes.ts";
import type {
  ConnectionEntity,
  DiagramBlock,
  LabelEditorModel,
  LabelRefMap,
  TemporaryShape,
} from "../types.ts";

export interface ConnectionFinderProps {
  readonly diagramModel: DiagramBlock;
  readonly refMap: LabelRefMap;
  getDocZoomContainer(): DocZoomContainer;
  addConnection(connection: ConnectionEntity): void;
  /** The press on an arrow was no drag. */
  onClick?(): void;
}

interface ConnectionFinderState {
  readonly source?: LabelEditorModel | undefined;
  /** Absent until the pointer moves. */
  readonly pointer?: Point | undefined;
  /**
   * Set together with the box when the pointer is over another label, and cleared when it is over
   * none.
   */
  readonly targetId?: string | undefined;
  readonly targetBox?: ZoomRect | undefined;
}

/**
 * Each key is named although its value is undefined: setState merges, so a key left out would keep
 * its old value.
 */
const idle: ConnectionFinderState = {
  source: undefined,
  pointer: undefined,
  targetId: undefined,
  targetBox: undefined,
};
const previewStyle = { style: { stroke: "green", strokeWidth: 1 } };

/** Follows the pointer from one label to the other, and joins them when it is let go there. */
export class ConnectionFinder extends Component<ConnectionFinderProps, ConnectionFinderState> {
  override state: ConnectionFinderState = idle;

  /**
   * The container is asked for through a function, so the tracker gets it from the current props
   * and not from those at construction.
   */
  private readonly tracker = new ZoomAwareDragTracker(undefined, () =>
    this.props.getDocZoomContainer(),
  );
  private canvas: Element | undefined;

  constructor(props: ConnectionFinderProps) {
    super(props);
    this.tracker.onMoving = (_delta, point, _info, event) => this.follow(point, event);
    // A press without a move has a source but no target, so finish adds nothing and only the click
    // is reported.
    this.tracker.onMoved = ({ didMove }) => {
      this.finish();
      if (!didMove) this.props.onClick?.();
    };
  }

  /**
   * A drag that is still running would otherwise go on reporting to a component that is gone.
   */
  override componentWillUnmount() {
    this.tracker.cancel();
  }

  setInfo(canvas: Element) {
    this.canvas = canvas;
    this.tracker.setBaseElement(canvas);
  }

  startAt(source: LabelEditorModel, event: MouseEvent | TouchEvent) {
    this.tracker.mouseDown(event, undefined);
    // Spreading idle first drops the pointer and target of an earlier drag, so no preview appears
    // before the first move.
    this.setState({ ...idle, source });
  }

  /**
   * Holds only the ids of the two labels and the look of the arrow, no course. It builds the
   * entity and leaves adding it to the caller.
   */
  createNewConnection(fromEditorId: string, toEditorId: string): ConnectionEntity {
    const id = idGenerator.nextDiagramConnectionId();
    return { id, fromEditorId, toEditorId, head: ">", shaft: "-", tail: "no", mVer: 1 };
  }

  private follow({ left, top }: ZoomPos, event: Event) {
    const pointer = { x: left, y: top };
    const over = this.findLabel(event, pointer);
    // Over no label at all the id is undefined, which differs from that of the source, so the
    // target is cleared further down.
    if (over?.id === this.state.source?.id) {
      // On the way back over its own label the drag keeps what it had found.
      this.setState({ pointer });
      return;
    }
    // Converted to the coordinates of the canvas, as the preview is drawn in them. Without a
    // canvas there is no box, yet the target still counts.
    const targetBox =
      over && this.canvas
        ? zoomRectGeometry.getBCRectToElement(
            over.element,
            this.canvas,
            this.props.getDocZoomContainer(),
          )
        : undefined;
    this.setState({ pointer, targetId: over?.id, targetBox });
  }

  /** The one below the pointer, or the text of the shape there. Only labels that stand for themselves
   * can be joined. */
  private findLabel(event: Event, point: Point) {
    const { refMap, diagramModel } = this.props;
    const pointer = pointerEvents.getLeftTopFromEvent(event);
    const container = findLabelCover(this.canvas ?? null, pointer)?.parentElement;
    const shape = shapeInteriors.findShapeAround(diagramModel, point);
    // A label cover goes before a shape: if its container belongs to no entry of refMap, the id
    // stays undefined and the shape is not tried.
    const id = container
      ? Object.keys(refMap).find((key) => refMap[key]?.editor?.parentElement === container)
      : shape && shapeInteriors.findTexts(diagramModel, new Set([shape.id]))[0]?.id;
    const element = id && refMap[id]?.editor?.parentElement;
    return element && diagramModel.elements[id] && findSelectableId(diagramModel, id) === id
      ? { id, element }
      : undefined;
  }

  private finish() {
    // Taken out before the reset clears them. The target is never the source, because follow
    // returns before it would store that id.
    const { source, targetId } = this.state;
    this.setState(idle);
    if (source && targetId) {
      this.props.addConnection(this.createNewConnection(source.id, targetId));
    }
  }

  /** Where the way from the middle of the label to the pointer leaves its frame. */
  private getStartPoint(source: LabelEditorModel, pointer: Point): Point | undefined {
    const element = this.props.refMap[source.id]?.editor?.parentElement;
    if (!element) return undefined;
    const text = editorFrameSnapShapes.getTextRectInfo(element, source);
    const frame = editorFrameSnapShapes.getFrameShape(source, text);
    // A throwaway straight segment, made only to be intersected with the frame. If the two do not
    // meet, as when the pointer is still inside the frame, the result is undefined.
    const way: TemporaryShape = {
      id: idGenerator.nextTemporaryEntity(),
      breakDownInfo: { data: [{ p1: text.p, p2: pointer }] },
    };
    return shapeHitTests.getIntersects(way, editorFrameSnapShapes.frameToTemporaryShape(frame))[0];
  }

  override render(): ReactNode {
    const { source, pointer, targetBox } = this.state;
    // Undefined before the first move, without a measured label or without a crossing; in each of
    // these cases no preview is drawn.
    const start = source && pointer && this.getStartPoint(source, pointer);
    if (!start) return null;
    return (
      <g className="connection-preview no-print">
        <ArrowPath
          type="straight"
          data={[start, pointer]}
          head=">"
          htmlStyleInfo={previewStyle}
          className="connection"
        />
        {targetBox && (
          <rect
            x={targetBox.left}
            y={targetBox.top}
            width={targetBox.right - targetBox.left}
            height={targetBox.bottom - targetBox.top}
            fill="none"
            stroke="green"
            strokeDasharray="2 2"
          />
        )}
      </g>
    );
  }
}
