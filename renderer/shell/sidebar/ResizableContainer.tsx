/*
 * Lets the user drag one edge of a container to resize it. A press on the edge starts the moving
 * handler, each move draws a guide line, and the end of the drag reports the size to the owner.
 * The container never sets its own size: the owner has to pass the new one back in through style.
 */
import { Component, type CSSProperties, createRef, type ReactNode } from "react";
import { createPortal } from "react-dom";
import { classNames } from "../../ui/dom/classNames.ts";
import { ElementMovingHandler } from "../../ui/dom/ElementMovingHandler.ts";
import { getElementRect } from "../../ui/dom/elementGeometry.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { TouchOrMouseDownListener } from "../../ui/dom/TouchOrMouseDownListener.tsx";
import "./ResizableContainer.css";

interface ResizableContainerProps {
  className?: string;
  style?: CSSProperties;
  disabled?: boolean;
  /** The edge that is dragged. */
  position: "top" | "right";
  min: number;
  max: number;
  /** The new size in pixels, once the drag has ended. */
  onResized: (size: number) => void;
  children: ReactNode;
}

interface ResizableContainerState {
  /** The line that follows the pointer; the container itself changes only at the end. */
  guide?: CSSProperties;
}

/** Changes its size by one edge. */
export class ResizableContainer extends Component<
  ResizableContainerProps,
  ResizableContainerState
> {
  override state: ResizableContainerState = {};
  private readonly container = createRef<HTMLDivElement>();
  private readonly moving = new ElementMovingHandler();

  constructor(props: ResizableContainerProps) {
    super(props);
    // The two callbacks take their arguments in a different order; the event is the fourth here
    // and the third in onMoved.
    this.moving.onMoving = (_delta, _point, _info, event) => this.showGuide(event);
    this.moving.onMoved = (info, _point, event) => {
      this.setState({ guide: undefined });
      // A press that didn't move reports nothing, so a mere click on the edge leaves the size
      // alone.
      if (info.didMove) this.props.onResized(this.findSize(event));
    };
  }

  override componentWillUnmount() {
    // Ends a drag that is still going on, so that its callbacks don't reach an unmounted
    // component.
    this.moving.cancel();
  }

  private readonly handlePress = (event: Event) => {
    if (!pointerEvents.isLeftButtonOrTouch(event)) return;
    this.moving.mouseDown(event, undefined);
  };

  private showGuide(event: Event) {
    const container = this.container.current;
    if (!container) return;
    const rect = getElementRect(container);
    // Already limited, so the guide stops at min and max even if the pointer goes on. For a top
    // edge with the bottom at 500 and a size of 200, the line is drawn at 300.
    const size = this.findSize(event);
    this.setState({
      guide:
        this.props.position === "top"
          ? { left: rect.left, width: rect.width, top: rect.bottom - size, height: 1 }
          : { top: rect.top, height: rect.height, left: rect.left + size, width: 2 },
    });
  }

  private findSize(event: Event): number {
    const { min, max, position } = this.props;
    const container = this.container.current;
    // Without an element there is nothing to measure, and the smallest size is the answer.
    if (!container) return min;
    const rect = getElementRect(container);
    // The end of a touch has no place of its own any more.
    const touch = (event as TouchEvent).changedTouches?.[0];
    const { left, top } = touch
      ? { left: touch.clientX, top: touch.clientY }
      : pointerEvents.getLeftTopFromEvent(event);
    // Measured from the opposite edge, which stays put. With left at 10 and the pointer at 260 the
    // size is 250; with a max of 600, a pointer at 700 gives 600 and not 690.
    const size = position === "top" ? rect.bottom - top : left - rect.left;
    return Math.round(Math.min(max, Math.max(min, size)));
  }

  override render() {
    const { className, style, disabled, position, children } = this.props;
    const { guide } = this.state;
    return (
      <div ref={this.container} className={classNames("resizable", className)} style={style}>
        {children}
        {!disabled && (
          <TouchOrMouseDownListener onTouchOrMouseDown={this.handlePress}>
            <div className={`resize-edge resize-edge-${position}`} />
          </TouchOrMouseDownListener>
        )}
        {guide &&
          createPortal(
            <div className={`resize-overlay resize-overlay-${position}`}>
              <div className="resize-guide" style={guide} />
            </div>,
            document.body,
          )}
      </div>
    );
  }
}
