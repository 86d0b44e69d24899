/*
 * Shows the rectangle of a running drag and reports it once when the drag ends. It doesn't listen
 * for presses itself: its owner calls setMouseDown, the tracker then delivers moves that set the
 * box in the state, and the release clears it. Start and current position are both converted to
 * points by the same helper.
 */
import { Component, type ReactNode } from "react";
import type { DocZoomContainer, ZoomPos } from "../../editor-view/types.ts";
import { ZoomAwareDragTracker } from "../../editor-view/ZoomAwareDragTracker.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Box } from "../../model/records/types.ts";
import type { PressEvent } from "../../ui/dom/MovingHandler.ts";

interface RectangleSelectionLayerProps {
  readonly getDzContainer: () => DocZoomContainer;
  readonly getBaseElement: () => Element | null;
  readonly onRectangleSelect: (box: Box) => void;
}

/** The rectangle that a drag over the empty canvas spans. */
export class RectangleSelectionLayer extends Component<
  RectangleSelectionLayerProps,
  { readonly box: Box | undefined }
> {
  override state = { box: undefined as Box | undefined };
  private readonly tracker = new ZoomAwareDragTracker<undefined>(undefined, () =>
    this.props.getDzContainer(),
  );

  constructor(props: RectangleSelectionLayerProps) {
    super(props);
    this.tracker.onMoving = (_delta, point, { downPoint }) =>
      this.setState({ box: toBox(downPoint, point) });
    // The box is cleared in any case, but a press that didn't move reports nothing, so a plain
    // click selects no rectangle.
    this.tracker.onMoved = ({ didMove, downPoint }, point) => {
      this.setState({ box: undefined });
      if (didMove) this.props.onRectangleSelect(toBox(downPoint, point));
    };
  }

  override componentWillUnmount(): void {
    // Stops a running drag, which would otherwise set state on a removed component.
    this.tracker.cancel();
  }

  setMouseDown(event: PressEvent): void {
    const base = this.props.getBaseElement();
    if (!base) return;
    // The base element must be set before the press is passed on; without one the drag doesn't
    // start.
    this.tracker.setBaseElement(base);
    this.tracker.mouseDown(event, undefined);
  }

  override render(): ReactNode {
    const { box } = this.state;
    if (!box) return null;
    // A box keeps the order of the drag, while an SVG rect needs its top left corner and positive
    // sizes. A drag from (80, 60) to (20, 10) is drawn from (20, 10), 60 wide and 50 high;
    // onRectangleSelect still gets p1 as the start.
    const { p1 } = geometry.normalizePointTupple(box);
    return (
      <svg className="rectangle-selection no-print" aria-hidden="true">
        <rect x={p1.x} y={p1.y} {...geometry.rectWidthHeight(box)} />
      </svg>
    );
  }
}

const toBox = (from: ZoomPos, to: ZoomPos): Box => ({
  p1: zoomRectGeometry.toPoint(from),
  p2: zoomRectGeometry.toPoint(to),
});
