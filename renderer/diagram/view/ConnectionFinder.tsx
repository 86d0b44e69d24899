/*
 * Draws a green arrow from a label to the pointer while a press is dragged, and hands a new
 * connection to the owner if the drag ends with a target label. A press enters through startAt and
 * goes to the tracker; each move writes source, pointer and target into state, and render works
 * from that state alone plus the measured labels. The end of the drag clears the state and then
 * creates the connection. Without a drag nothing is drawn.
 */
import { Component, type MouseEvent, type ReactNode, type TouchEvent } from "react";
import { ZoomAwareDragTracker } from "../../editor-view/ZoomAwareDragTracker.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { idGenerator } from "../../model/idGenerator.ts";
import type { Point } from "../../model/types.ts";
import { pointerEvents } from "../../ui/pointerEvents.ts";
import { ArrowPath } from "../ArrowPath.tsx";
import { isOwnedEditorId } from "../diagramNeighbours.ts";
import { editorFrameSnapShapes } from "../editorFrameSnapShapes.ts";
import { shapeHitTests } from "../shapeHitTests.ts";
import type { ConnectionEntity, DiagramBlock, LabelEditorModel, LabelRefMap } from "../types.ts";
import type { ControlsContext } from "./controlsContext.ts";
import { measureFrame } from "./EditorFramesLayer.tsx";

interface ConnectionFinderProps {
  readonly diagramModel: DiagramBlock;
  readonly getRefMap: () => LabelRefMap;
  readonly getDzContainer: ControlsContext["getDzContainer"];
  readonly getRootElement: ControlsContext["getRootElement"];
  readonly addConnection: (connection: ConnectionEntity) => void;
}

interface ConnectionDrag {
  readonly source: LabelEditorModel;
  readonly pointer: Point;
  readonly target?: LabelEditorModel | undefined;
}

/** The arrow that is being drawn from one label to another. */
export class ConnectionFinder extends Component<
  ConnectionFinderProps,
  { readonly drag: ConnectionDrag | undefined }
> {
  override state = { drag: undefined as ConnectionDrag | undefined };
  private readonly tracker = new ZoomAwareDragTracker<LabelEditorModel>(undefined, () =>
    this.props.getDzContainer(),
  );

  constructor(props: ConnectionFinderProps) {
    super(props);
    // The updater form of setState is needed because findTarget is given the target of the move
    // before, and React may not have applied that move yet.
    this.tracker.onMoving = (_delta, position, { customData: source }, event) =>
      this.setState(({ drag }) => ({
        drag: {
          source,
          pointer: zoomRectGeometry.toPoint(position),
          target: this.findTarget(event, source, drag?.target),
        },
      }));
    this.tracker.onMoved = () => {
      // Read before the state is cleared, as the connection is made from this last drag. One that
      // ends without a target adds nothing.
      const { drag } = this.state;
      this.setState({ drag: undefined });
      if (drag?.target) this.props.addConnection(createConnection(drag.source, drag.target));
    };
  }

  override componentWillUnmount(): void {
    // A drag still under way would otherwise go on calling setState after the unmount.
    this.tracker.cancel();
  }

  startAt(source: LabelEditorModel, event: MouseEvent | TouchEvent): void {
    const root = this.props.getRootElement();
    // Positions are measured against the root element, so before it exists no drag is started.
    if (!root) return;
    this.tracker.setBaseElement(root);
    this.tracker.mouseDown(event, source);
  }

  /** Passing over the source again keeps the target. */
  private findTarget(
    event: Event,
    source: LabelEditorModel,
    target: LabelEditorModel | undefined,
  ): LabelEditorModel | undefined {
    // A TouchEvent has no clientX or clientY of its own, so both are undefined for touches. They
    // are read just in the mouse branch.
    const { clientX, clientY } = event as globalThis.MouseEvent;
    const element = pointerEvents.isTouchEvent(event)
      ? pointerEvents.getTargetOnMoveEvent(event)
      : document.elementFromPoint(clientX, clientY);
    // tagName is upper case for HTML elements. Over anything but a cover layer the target is
    // dropped, so a release on empty canvas adds no connection.
    if (!(element instanceof Element) || element.tagName !== "COVERLAYER") return undefined;
    const id = element.closest("dg-editor-container")?.getAttribute("data-editor-id") ?? "";
    if (id === source.id) return target;
    const { diagramModel } = this.props;
    const label = diagramModel.elements[id] as LabelEditorModel | undefined;
    // A label in a group, or one that isOwnedEditorId reports as owned, can't be connected, and
    // passing over it also drops the target found before.
    return label?.isInGroup || isOwnedEditorId(diagramModel, id) ? undefined : label;
  }

  override render(): ReactNode {
    const { drag } = this.state;
    if (!drag) return null;
    const { pointer, source, target } = drag;
    const refMap = this.props.getRefMap();
    const frame = measureFrame(source, refMap);
    const outline = frame && editorFrameSnapShapes.frameToTemporaryShape(frame);
    // The way runs from the label's own point to the pointer. Where it meets the frame's outline
    // the arrow starts, so the arrow doesn't cross the label's content.
    const way = { p1: source.shape.data.p, p2: pointer };
    // Without a measured frame there is no outline to meet and start stays undefined. Nothing is
    // drawn then, but the drag goes on.
    const [start] = shapeHitTests.getIntersectsFromPaths(
      outline?.breakDownInfo?.data ?? [],
      [way],
      true,
    );
    // The target's box needs its mounted editor. If that is missing, the arrow is still drawn and
    // just the dashed box is left out.
    const targetElement = target && refMap[target.id]?.editor?.parentElement;
    const box =
      target &&
      targetElement &&
      editorFrameSnapShapes.findBoundingRect(
        editorFrameSnapShapes.getTextRectInfo(targetElement, target),
      );
    // The dashed box keeps a margin of 2 on each side: a target from x 10 to x 50 gets a rectangle
    // at x 8 with width 44.
    return (
      start && (
        <g pointerEvents="none">
          <ArrowPath
            type="straight"
            data={[start, pointer]}
            head=">"
            className="connection"
            htmlStyleInfo={{ style: { stroke: "green", strokeWidth: 1 } }}
          />
          {box && (
            <rect
              x={box.p1.x - 2}
              y={box.p1.y - 2}
              width={box.p2.x - box.p1.x + 4}
              height={box.p2.y - box.p1.y + 4}
              fill="none"
              stroke="green"
              strokeDasharray="2 2"
            />
          )}
        </g>
      )
    );
  }
}

/**
 * Stores the ids of the two labels, not their positions. The direction is that of the drag, from
 * the pressed label to the target.
 */
const createConnection = (from: LabelEditorModel, to: LabelEditorModel): ConnectionEntity => ({
  id: idGenerator.nextDiagramConnectionId(),
  fromEditorId: from.id,
  toEditorId: to.id,
  head: ">",
  shaft: "-",
  tail: "no",
  mVer: 1,
});
