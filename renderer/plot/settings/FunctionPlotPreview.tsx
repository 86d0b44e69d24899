/*
 * Shows the plot live and turns dragging, the wheel and the zoom buttons into a new scale and
 * delta. The plot, its position and the measured size belong to the parent: changes go up through
 * callbacks and come back as props. Only the label insets are kept here. They are found after
 * drawing, so in full view one change may take several rounds of render and fitLabels until the
 * labels fit. Nothing is drawn before the first measurement has come back as viewSize.
 */
import {
  Component,
  createRef,
  type MouseEvent,
  type ReactNode,
  type TouchEvent,
  type WheelEvent,
} from "react";
import type { Box, Point } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { ElementMovingHandler } from "../../ui/dom/ElementMovingHandler.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { buildPlotInfo, getAxesSetting, getAxisSetting } from "../buildPlotInfo.ts";
import { FunctionPlotView } from "../FunctionPlotView.tsx";
import type { PlotAxes, PlotError, PlotExpression, PlotVariable } from "../types.ts";
import { PlotOverlayLayer } from "./PlotOverlayLayer.tsx";
import { zoomPlot } from "./plotZoom.ts";

interface Size {
  readonly width: number;
  readonly height: number;
}

/**
 * Compared by identity in shouldComponentUpdate, so any change must arrive as a new record.
 */
export interface PlotState {
  readonly axes: PlotAxes | undefined;
  readonly expressions: readonly PlotExpression[];
  readonly variables: readonly PlotVariable[];
  readonly delta: Point;
  readonly shapeViewSize: Size;
}

export interface PlotViewState {
  /** The plot fills the preview instead of having its own size. */
  readonly fullView: boolean;
  /** Of the preview's drawing, once it is measured. */
  readonly viewSize?: Size | undefined;
}

interface FunctionPlotPreviewProps {
  readonly plotState: PlotState;
  readonly viewState: PlotViewState;
  readonly isDark: boolean;
  /** The colour of the page. */
  readonly ground: string;
  /**
   * Both values travel together because zooming around a point changes both at once.
   */
  readonly onScaleAndDeltaChange: (scale: Point, delta: Point) => void;
  readonly onViewSizeChange: (size: Size) => void;
  readonly onFullViewChange: (fullView: boolean) => void;
  readonly onRendered: (errors: readonly PlotError[]) => void;
}

/** Room for the numbers beside a plot that fills the preview. */
interface Insets {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

const noInsets: Insets = { left: 0, top: 0, right: 0, bottom: 0 };
/**
 * The buttons pass this step with either sign, while the wheel passes its own distance.
 */
const zoomStep = 25;

/** The plot as it will look, which the user drags and zooms. */
export class FunctionPlotPreview extends Component<
  FunctionPlotPreviewProps,
  { readonly labelInsets: Insets }
> {
  override state = { labelInsets: noInsets };
  private readonly area = createRef<HTMLDivElement>();
  private readonly drawing = createRef<SVGSVGElement>();
  /**
   * An observer also reports when it starts to observe, and that gives the first viewSize.
   */
  private readonly observer = new ResizeObserver(() => this.measure());
  private readonly drag = this.createDrag();

  override componentDidMount() {
    if (this.area.current) {
      this.observer.observe(this.area.current);
      // React listens to the wheel without the right to keep the page from scrolling.
      this.area.current.addEventListener("wheel", preventScrolling, { passive: false });
    }
    this.fitLabels();
  }

  /**
   * The callbacks aren't compared, since the parent may create new ones on each render. The same
   * goes for isDark and ground: a change of these alone shows with the next redraw.
   */
  override shouldComponentUpdate(
    props: FunctionPlotPreviewProps,
    state: { readonly labelInsets: Insets },
  ): boolean {
    return (
      props.plotState !== this.props.plotState ||
      props.viewState !== this.props.viewState ||
      state.labelInsets !== this.state.labelInsets
    );
  }

  /**
   * This can set state again, but the rounds end as soon as fitLabels finds the same insets as
   * before.
   */
  override componentDidUpdate() {
    this.fitLabels();
  }

  override componentWillUnmount() {
    this.observer.disconnect();
    this.drag.cancel();
  }

  private measure(): void {
    const { area } = this;
    if (!area.current) return;
    const { clientHeight, clientWidth } = area.current;
    // The drawing is smaller than its area: an area of 620 by 430 gives a view of 600 by 400.
    this.props.onViewSizeChange({ width: clientWidth - 20, height: clientHeight - 30 });
  }

  /**
   * The rectangle is in the coordinates of the drawing. Rendering, zooming and the overlay rely on
   * the same one, so a point under the pointer stays matched to the plot.
   */
  private getViewport(): Box {
    const { plotState, viewState } = this.props;
    const { fullView, viewSize } = viewState;
    const { height, width } = plotState.shapeViewSize;
    if (fullView && viewSize) {
      const { bottom, left, right, top } = this.state.labelInsets;
      return {
        p1: { x: left, y: top },
        p2: { x: viewSize.width - right, y: viewSize.height - bottom },
      };
    }
    // Outside full view the plot keeps its own size and is centred. In a view 600 wide a plot of
    // 200 starts at x 200, while one of 800 starts at -100 and sticks out equally on both sides.
    const x = viewSize ? Math.round((viewSize.width - width) / 2) : 0;
    const y = viewSize ? Math.round((viewSize.height - height) / 2) : 0;
    return { p1: { x, y }, p2: { x: x + width, y: y + height } };
  }

  /** The numbers of some axis styles stand outside the plot. They make room until all are seen. */
  private fitLabels(): void {
    const { plotState, viewState } = this.props;
    const { labelInsets } = this.state;
    const { viewSize } = viewState;
    const isSchool = getAxesSetting(plotState.axes, "axisType") === "school";
    if (!viewState.fullView || isSchool) {
      // Insets left over from full view or another axis style are dropped, and state is set only
      // if there are any.
      if (Object.values(labelInsets).some(Boolean)) this.setState({ labelInsets: noInsets });
      return;
    }
    if (!this.drawing.current || !viewSize) return;
    // The search starts from the insets in use, so in one pass a side can only ask for more room,
    // never for less.
    let { bottom, left, right, top } = labelInsets;
    for (const group of this.drawing.current.querySelectorAll<SVGGElement>(
      ".test-xtl, .test-ytl",
    )) {
      // The box of an empty group lies at the origin and would ask for room that no label needs.
      if (!group.childElementCount) continue;
      const box = group.getBBox();
      // The labels were drawn with the present inset, so what is missing is added to it. With an
      // inset of 4 and a box starting at -10 the new inset is 4 + 12 = 16, which leaves a margin
      // of 2.
      left = Math.max(left, labelInsets.left + Math.ceil(2 - box.x));
      top = Math.max(top, labelInsets.top + Math.ceil(2 - box.y));
      right = Math.max(
        right,
        labelInsets.right + Math.ceil(box.x + box.width + 2 - viewSize.width),
      );
      bottom = Math.max(
        bottom,
        labelInsets.bottom + Math.ceil(box.y + box.height + 2 - viewSize.height),
      );
    }
    // No side takes more than a third, so at least a third of the width and height is left for the
    // plot. In a view 600 wide the left inset stops at 200 even if longer labels are then cut off.
    const fitted: Insets = {
      left: Math.min(left, viewSize.width / 3),
      top: Math.min(top, viewSize.height / 3),
      right: Math.min(right, viewSize.width / 3),
      bottom: Math.min(bottom, viewSize.height / 3),
    };
    const sides = ["left", "top", "right", "bottom"] as const;
    // Setting state without this check would start another update after each one.
    if (sides.some((side) => fitted[side] !== labelInsets[side])) {
      this.setState({ labelInsets: fitted });
    }
  }

  // Moving and zooming

  private getScale(): Point {
    const { axes } = this.props.plotState;
    return { x: getAxisSetting(axes?.xAxis, "scale"), y: getAxisSetting(axes?.yAxis, "scale") };
  }

  private createDrag() {
    const drag = new ElementMovingHandler<Point>({ stopPropagation: true });
    // The delta at the time of the press is the fixed start, and each move is added to that, not
    // to the delta of the move before. A start at x 30 and a move of 12 give 42.
    drag.onMoving = (moved, _point, { customData: start }) =>
      this.props.onScaleAndDeltaChange(this.getScale(), {
        x: start.x + moved.x,
        y: start.y + moved.y,
      });
    return drag;
  }

  private readonly handlePress = (event: MouseEvent | TouchEvent) => {
    if (!pointerEvents.isLeftButtonOrTouch(event)) return;
    this.drag.setBaseElement(event.currentTarget as Element);
    // The current delta is handed over as the drag's custom data, which onMoving receives as its
    // start.
    this.drag.mouseDown(event, this.props.plotState.delta);
    event.stopPropagation();
  };

  /** Around the pointer, or around the middle. */
  private zoom(step: number, pointer?: Point): void {
    const { p1, p2 } = this.getViewport();
    // The pointer is given in the drawing's coordinates, but zooming needs it relative to the
    // viewport. With a viewport starting at x 200 a pointer at 250 becomes 50.
    const fixed = pointer
      ? { x: pointer.x - p1.x, y: pointer.y - p1.y }
      : { x: (p2.x - p1.x) / 2, y: (p2.y - p1.y) / 2 };
    const position = { scale: this.getScale(), delta: this.props.plotState.delta };
    const { delta, scale } = zoomPlot(position, step, p2.y - p1.y, fixed);
    this.props.onScaleAndDeltaChange(scale, delta);
  }

  private readonly handleWheel = (event: WheelEvent) => {
    const drawing = this.drawing.current?.getBoundingClientRect();
    // A purely sideways scroll has no vertical distance and must not zoom.
    if (!drawing || event.deltaY === 0) return;
    // Scrolling up gives a negative deltaY, so the sign is turned to make it zoom in like the
    // positive step of the button.
    this.zoom(-event.deltaY, { x: event.clientX - drawing.left, y: event.clientY - drawing.top });
  };

  override render(): ReactNode {
    const { ground, isDark, onFullViewChange, onRendered, plotState, viewState } = this.props;
    const viewport = this.getViewport();
    const width = viewport.p2.x - viewport.p1.x;
    const height = viewport.p2.y - viewport.p1.y;
    return (
      <div className="plot-preview">
        <div className="plot-preview-header">
          <CheckBox
            name="View Full"
            checked={viewState.fullView}
            onValueChanged={onFullViewChange}
          />
          <span className="plot-preview-zoom">
            Zoom:
            <Button
              compact
              title="Zoom in"
              aria-label="Zoom in"
              onClick={() => this.zoom(zoomStep)}
            >
              <Icon name="add" size={12} />
            </Button>
            <Button
              compact
              title="Zoom out"
              aria-label="Zoom out"
              onClick={() => this.zoom(-zoomStep)}
            >
              <Icon name="minus" size={12} />
            </Button>
          </span>
        </div>
        <div
          ref={this.area}
          className="plot-preview-area"
          style={{ background: ground }}
          onMouseDown={this.handlePress}
          onTouchStart={this.handlePress}
          onWheel={this.handleWheel}
        >
          <svg ref={this.drawing} className="plot-preview-drawing" aria-hidden="true">
            {viewState.viewSize && (
              <>
                <FunctionPlotView
                  styleId="kkkid"
                  plotInfo={buildPlotInfo(plotState.axes, { width, height, isDark })}
                  expressions={plotState.expressions}
                  variables={plotState.variables}
                  shapeView={viewport}
                  delta={plotState.delta}
                  isDark={isDark}
                  onRendered={onRendered}
                  inSettingArea
                />
                <PlotOverlayLayer viewBounds={viewport} />
              </>
            )}
          </svg>
          <span className="plot-preview-hint">Drag to move, or scroll to zoom</span>
        </div>
      </div>
    );
  }
}

/**
 * Kept out of React's onWheel, whose handler does the zooming; this one only stops the page.
 */
const preventScrolling = (event: Event) => event.preventDefault();
