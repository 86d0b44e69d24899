/*
 * Draws draggable markers on a bar and reports what the mouse does with them as positions from 0
 * to 1. The stops belong to the parent; the only state here is whether the dragged one would be
 * removed on release. A press on the bar adds a stop, while a press on a marker activates it and
 * starts the drag handler. That handler then reports moves while dragging and one final move or
 * removal at the end.
 */
import { Component, createRef, type MouseEvent, type ReactNode } from "react";
import type { FillGradient } from "../../diagram/types.ts";
import { clamp } from "../../model/geometry/clamp.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { ElementMovingHandler } from "../../ui/dom/ElementMovingHandler.ts";

type GradientStop = FillGradient["stops"][number];

interface GradientStopsProps {
  readonly stops: readonly GradientStop[];
  readonly activeIndex: number;
  readonly onActivate: (index: number) => void;
  readonly onAdd: (pos: number) => void;
  readonly onMove: (index: number, pos: number, changing: boolean) => void;
  readonly onRemove: (index: number) => void;
  readonly onDragging: (isDragging: boolean) => void;
}

/**
 * Recorded at the press. `pos` remains the starting position during the whole drag, and each move
 * is added to it.
 */
interface DraggedStop {
  readonly index: number;
  readonly pos: number;
}

/**
 * Serves both as the drawn width of the bar and as the divisor that turns pixels into positions,
 * so the two cannot drift apart.
 */
const width = 280;
/** A stop this far above or below its bar goes away when it is let go. */
const removalDistance = 30;

/** The bar under a gradient: a press adds a stop, a drag moves one or pulls it out. */
export class GradientStops extends Component<GradientStopsProps, { readonly isRemoving: boolean }> {
  override state = { isRemoving: false };
  private readonly bar = createRef<HTMLDivElement>();
  private readonly drag = this.createDrag();

  override componentWillUnmount(): void {
    // Ends a drag that is still running when the bar goes away.
    this.drag.cancel();
  }

  private createDrag(): ElementMovingHandler<DraggedStop> {
    const drag = new ElementMovingHandler<DraggedStop>({ cacheBaseRect: true });
    // Shifts the starting position and keeps it on the bar: from 0.25, 70 pixels to the right give
    // 0.25 + 70 / 280 = 0.5. Props are read at the call, so a long-lived handler still uses the
    // latest callbacks.
    const moveBy = ({ index, pos }: DraggedStop, x: number, changing: boolean) =>
      this.props.onMove(index, clamp(pos + x / width, 0, 1), changing);
    drag.onMovingStarted = () => this.props.onDragging(true);
    drag.onMoving = (delta, { y }, { customData }) => {
      const isRemoving = Math.abs(y) > removalDistance;
      if (isRemoving !== this.state.isRemoving) this.setState({ isRemoving });
      // While the stop is far enough out to be removed, no moves are reported and it stays at its
      // last position.
      if (!isRemoving) moveBy(customData, delta.x, true);
    };
    drag.onMoved = ({ customData, didMove, downPoint }, { x }) => {
      // A press without movement ends here, having only activated the stop.
      if (!didMove) return;
      this.props.onDragging(false);
      // The state must be read before it is reset below, since it decides between removal and the
      // final move. The latter reports `changing` as false.
      if (this.state.isRemoving) this.props.onRemove(customData.index);
      else moveBy(customData, x - downPoint.x, false);
      this.setState({ isRemoving: false });
    };
    return drag;
  }

  private readonly add = (event: MouseEvent): void => {
    const { current: bar } = this.bar;
    if (event.button !== 0 || !bar) return;
    event.preventDefault();
    // Measures from the left edge of the bar: a press 140 pixels in gives 0.5.
    this.props.onAdd(clamp((event.clientX - bar.getBoundingClientRect().left) / width, 0, 1));
  };

  private press(event: MouseEvent, index: number): void {
    if (event.button !== 0 || !this.bar.current) return;
    // Keeps the press from reaching the bar, whose own handler would add another stop at this
    // place.
    event.stopPropagation();
    this.props.onActivate(index);
    // The bar has to be set as base before the drag starts.
    this.drag.setBaseElement(this.bar.current);
    this.drag.mouseDown(event, { index, pos: this.props.stops[index]?.pos ?? 0 });
  }

  /**
   * Markers are 12 pixels wide and are moved 6 to the left, so their tips stand on the position:
   * 0.5 gives a left of 134. The active one lies above its neighbours, and while it is about to be
   * removed it drops by 15 pixels and shows a cross instead of its colour.
   */
  override render(): ReactNode {
    const { activeIndex, stops } = this.props;
    return (
      <div ref={this.bar} className="gradient-stops" style={{ width }} onMouseDown={this.add}>
        {stops.map(({ color, pos }, index) => {
          const isActive = index === activeIndex;
          return (
            <svg
              // biome-ignore lint/suspicious/noArrayIndexKey: the order of stops is that of their adding
              key={index}
              className={classNames("gradient-stop", isActive && "active")}
              width="12"
              height="22"
              style={{
                left: pos * width - 6,
                top: isActive && this.state.isRemoving ? 15 : 0,
                zIndex: isActive ? 1 : undefined,
              }}
              onMouseDown={(event) => this.press(event, index)}
              aria-hidden="true"
            >
              <path d="M0.5 5.5L6 0.5L11.5 5.5V21.5H0.5Z" />
              {isActive && this.state.isRemoving ? (
                <path className="cross" d="M3 10L9 16M9 10L3 16" />
              ) : (
                <rect x="2.5" y="8.5" width="7" height="11" fill={colorUtils.getHtmlColor(color)} />
              )}
            </svg>
          );
        })}
      </div>
    );
  }
}
