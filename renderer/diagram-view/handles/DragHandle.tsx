/*
 * Turns a press on any drawn handle into a drag with a start value, moves and an end. The press
 * function goes to the children, which attach it to their element; on a press the tracker receives
 * the value of start() and hands it back with each later call. Positions reach the owner as
 * diagram points, together with the point of the press.
 */
import { Component, type ReactNode } from "react";
import { ZoomAwareDragTracker } from "../../editor-view/ZoomAwareDragTracker.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import type { Point } from "../../model/records/types.ts";
import type { HandlePress } from "./ControlHandle.tsx";
import type { ControlsContext } from "./controlsContext.ts";

interface DragHandleProps<Drag> {
  readonly context: Pick<
    ControlsContext,
    "claimPress" | "getDzContainer" | "getRootElement" | "selectLabelBelow"
  >;
  /** What stands at the press: each move is computed from it, never from the move before. */
  readonly start: () => Drag;
  /** Points are in pixels of the diagram. */
  readonly onMove: (drag: Drag, point: Point, event: MouseEvent, downPoint: Point) => void;
  readonly onEnd: (drag: Drag, didMove: boolean) => void;
  readonly children: (press: HandlePress) => ReactNode;
}

/** Follows the pointer from a press on what it draws to the release. */
export class DragHandle<Drag> extends Component<DragHandleProps<Drag>> {
  private readonly tracker = new ZoomAwareDragTracker<Drag>(undefined, () =>
    this.props.context.getDzContainer(),
  );

  constructor(props: DragHandleProps<Drag>) {
    super(props);
    const { toPoint } = zoomRectGeometry;
    // The props are read at each call, so a parent that renders again during a drag gets its
    // newest callbacks called.
    this.tracker.onMoving = (_delta, point, { customData, downPoint }, event) =>
      this.props.onMove(customData, toPoint(point), event as MouseEvent, toPoint(downPoint));
    this.tracker.onMoved = ({ customData, didMove }) => {
      const { context, onEnd } = this.props;
      // A press without movement is first offered to selectLabelBelow. If that returns true, onEnd
      // is not called at all, so owners can't rely on it after a plain click.
      if (didMove || !context.selectLabelBelow?.()) onEnd(customData, didMove);
    };
  }

  override componentWillUnmount(): void {
    this.tracker.cancel();
  }

  private readonly press: HandlePress = (event) => {
    const { context, start } = this.props;
    const root = context.getRootElement();
    if (!root) return;
    context.claimPress(event);
    this.tracker.setBaseElement(root);
    this.tracker.mouseDown(event, start());
  };

  override render(): ReactNode {
    return this.props.children(this.press);
  }
}
