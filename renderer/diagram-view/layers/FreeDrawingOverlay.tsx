/*
 * Takes the presses over a diagram and turns each stroke into a shape. DragHandle carries one
 * array of points from start through onMove to finish, while the state holds a copy for the
 * preview line. At the end the preview is cleared and the shape is created asynchronously before
 * onCreateEntity receives it. Escape leaves the drawing mode through a listener on the document.
 */
import { Component, type ReactNode } from "react";
import { createFreeDrawing, type FreeDrawingInfo } from "../../diagram/paths/freeDrawing.ts";
import type { CompositeShapeEntity } from "../../diagram/types.ts";
import type { Point } from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import type { ControlsContext } from "../handles/controlsContext.ts";
import { DragHandle } from "../handles/DragHandle.tsx";

interface FreeDrawingOverlayProps {
  readonly freeDrawingInfo: FreeDrawingInfo;
  readonly context: Pick<ControlsContext, "claimPress" | "getDzContainer" | "getRootElement">;
  /** The first stroke selects the diagram, when it isn't. */
  readonly requestSelect: (() => void) | undefined;
  readonly requestStopDrawing: () => void;
  readonly onCreateEntity: (shape: CompositeShapeEntity<object>) => void;
}

/** Lies over the diagram in drawing mode: each stroke becomes a shape. */
export class FreeDrawingOverlay extends Component<
  FreeDrawingOverlayProps,
  { readonly points: readonly Point[] }
> {
  override state = { points: [] as readonly Point[] };

  override componentDidMount(): void {
    // The last argument asks for the capture phase, which reaches the document before the elements
    // inside it.
    document.addEventListener("keydown", this.handleKey, true);
  }

  override componentWillUnmount(): void {
    // The capture flag has to match the one used for adding, or the listener would stay.
    document.removeEventListener("keydown", this.handleKey, true);
  }

  /** Before the editor, which would put its selection away. */
  private readonly handleKey = (event: KeyboardEvent): void => {
    // As long as requestSelect is set the diagram isn't selected, and the key is left to other
    // handlers.
    if (event.key !== "Escape" || this.props.requestSelect) return;
    event.preventDefault();
    event.stopPropagation();
    this.props.requestStopDrawing();
  };

  private readonly finish = async (stroke: Point[]): Promise<void> => {
    // Cleared before the waiting below, and for strokes that are too short as well, so no preview
    // remains.
    this.setState({ points: [] });
    // Fewer than two points make no line, so a mere click creates nothing.
    if (stroke.length < 2) return;
    // Read before the await, so the stroke keeps the colour, thickness and zoom that held when it
    // ended.
    const { context, freeDrawingInfo, onCreateEntity } = this.props;
    const { zoomRatio } = context.getDzContainer();
    onCreateEntity(await createFreeDrawing(stroke, freeDrawingInfo, zoomRatio));
  };

  override render(): ReactNode {
    const { context, freeDrawingInfo, requestSelect } = this.props;
    const { strokeColor, thickness } = freeDrawingInfo;
    // The transparent rectangle has a fill, though an invisible one, and so takes presses over the
    // whole area. Empty parts of an SVG group would let them pass.
    return (
      <DragHandle<Point[]>
        context={context}
        start={() => {
          // Each press gets a new array, so strokes don't run into one another.
          requestSelect?.();
          return [];
        }}
        onMove={(stroke, point) => {
          stroke.push(point);
          // The stroke itself goes on growing, so the state gets a copy that later points don't
          // change.
          this.setState({ points: [...stroke] });
        }}
        onEnd={this.finish}
      >
        {(press) => (
          <svg
            className="free-drawing no-print"
            aria-hidden="true"
            onMouseDown={press}
            onTouchStart={press}
          >
            <rect width="100%" height="100%" fill="transparent" />
            <polyline
              points={this.state.points.map(({ x, y }) => `${x},${y}`).join(" ")}
              stroke={colorUtils.getHtmlColor(strokeColor)}
              strokeWidth={thickness}
            />
          </svg>
        )}
      </DragHandle>
    );
  }
}
