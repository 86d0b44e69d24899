/*
 * Lets the user drag the right edge of the page to set its width. A press hands the current width
 * to the mover, each movement turns it into a preview in the state, and the release reports the
 * result to the parent. The page itself keeps its width until then.
 */
import { Component } from "react";
import { ElementMovingHandler } from "../../ui/dom/ElementMovingHandler.ts";
import { TouchOrMouseDownListener } from "../../ui/dom/TouchOrMouseDownListener.tsx";
import "../elements.ts";
import "./PageWidthResizeBar.css";

interface PageWidthResizeBarProps {
  readonly show: boolean;
  readonly pageWidthPixel: number;
  readonly onPageWidthChanged: (pixels: number) => void;
}

interface PageWidthResizeBarState {
  /** While the bar is dragged: where the pointer is in the window, and the width it would give. */
  readonly drag?: { readonly left: number; readonly width: number } | undefined;
}

/**
 * Pixels. The limits apply on release, not to the preview.
 */
const narrowest = 200;
const widest = 2400;

/** The page's right edge, which gives it another width. */
export class PageWidthResizeBar extends Component<
  PageWidthResizeBarProps,
  PageWidthResizeBarState
> {
  override state: PageWidthResizeBarState = {};
  private readonly mover = new ElementMovingHandler<number>({ stopPropagation: true });

  override componentDidMount() {
    // The width at the press comes back as customData, so a start of 700 and a movement of 52.4
    // give 752.
    this.mover.onMoving = (delta, point, { customData: startWidth }) =>
      this.setState({ drag: { left: point.x, width: Math.round(startWidth + delta.x) } });
    this.mover.onMoved = () => {
      // Read before it is cleared. A press without movement leaves no drag, so the width isn't
      // reported.
      const { drag } = this.state;
      this.setState({ drag: undefined });
      if (drag) {
        this.props.onPageWidthChanged(Math.min(widest, Math.max(narrowest, drag.width)));
      }
    };
  }

  override componentWillUnmount() {
    // Ends a drag still in progress, whose handlers would set state here.
    this.mover.cancel();
  }

  private readonly handlePress = (event: Event) => {
    event.stopPropagation();
    this.mover.mouseDown(event, this.props.pageWidthPixel);
  };

  override render() {
    const { drag } = this.state;
    if (!this.props.show) return <resize-bar hidden />;
    return (
      <>
        <TouchOrMouseDownListener onTouchOrMouseDown={this.handlePress}>
          <resize-bar title="Drag to change the page width" />
        </TouchOrMouseDownListener>
        {drag && (
          <resizing-bar style={{ left: drag.left }}>
            <resizing-info>width: {drag.width}px</resizing-info>
          </resizing-bar>
        )}
      </>
    );
  }
}
