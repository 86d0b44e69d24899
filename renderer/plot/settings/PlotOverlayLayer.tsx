/*
 * Shows the drawing of the registered tool over the plot and leads mouse input to it; without a
 * tool it draws nothing. The registry is the source of the tool, read anew at each render and
 * press, and its listener triggers the redraw when it reports a change. Moves over the transparent
 * rectangle update `mousePos` for the tool's drawing, while presses take the document listener.
 */
import { Component, createRef, type ReactNode } from "react";
import type { Box, Point } from "../../model/records/types.ts";
import { plotOverlayRegistry } from "../poincare/plotOverlayRegistry.ts";

interface PlotOverlayLayerProps {
  /** The plot inside of the preview's drawing. */
  readonly viewBounds: Box;
}

/** While a tool has the preview, its drawing lies over the plot and it gets the presses. */
export class PlotOverlayLayer extends Component<
  PlotOverlayLayerProps,
  { readonly mousePos?: Point | undefined }
> {
  override state: { readonly mousePos?: Point | undefined } = {};
  private readonly box = createRef<SVGRectElement>();
  private stopListening: (() => void) | undefined;

  override componentDidMount() {
    this.stopListening = plotOverlayRegistry.addListener(() =>
      this.setState({ mousePos: undefined }),
    );
    // Before the preview, which would begin to move the plot.
    document.addEventListener("mousedown", this.handlePress, true);
  }

  override componentWillUnmount() {
    this.stopListening?.();
    document.removeEventListener("mousedown", this.handlePress, true);
  }

  private readonly handlePress = (event: MouseEvent) => {
    const tool = plotOverlayRegistry.getRegistration();
    const box = this.box.current;
    // Only a press on the rectangle itself belongs to the tool; others go on to their usual
    // targets.
    if (!tool || !box || event.target !== box) return;
    event.stopImmediatePropagation();
    event.preventDefault();
    const { x, y } = this.toDrawing(event, box);
    tool.onMouseDown?.(x, y, event);
  };

  /**
   * Counts from the corner of the whole SVG, not of `viewBounds`, with one unit as one CSS pixel:
   * `clientX` 150 with the SVG at 40 gives 110.
   */
  private toDrawing(event: Pick<MouseEvent, "clientX" | "clientY">, box: SVGRectElement): Point {
    const { left, top } = (box.ownerSVGElement as SVGSVGElement).getBoundingClientRect();
    return { x: event.clientX - left, y: event.clientY - top };
  }

  override render(): ReactNode {
    const tool = plotOverlayRegistry.getRegistration();
    if (!tool) return null;
    const { viewBounds } = this.props;
    const { p1, p2 } = viewBounds;
    return (
      <g>
        {tool.render({ viewBounds, mousePos: this.state.mousePos })}
        <rect
          ref={this.box}
          x={p1.x}
          y={p1.y}
          width={p2.x - p1.x}
          height={p2.y - p1.y}
          fill="transparent"
          style={{ cursor: tool.cursor ?? "crosshair" }}
          onMouseMove={(event) =>
            this.setState({ mousePos: this.toDrawing(event, event.currentTarget) })
          }
          onMouseLeave={() => this.setState({ mousePos: undefined })}
        />
      </g>
    );
  }
}
