/*
 * Records strokes from pointer events, paints them at once and hands over the whole drawing
 * whenever a stroke ends. Pressing begins a list of points, moving adds to it, and lifting or
 * leaving the canvas closes it. Points are kept in the canvas's own units, 250 by 120, whatever
 * its size on the screen.
 */
import { Component, createRef, type PointerEvent, type ReactNode } from "react";
import { Icon } from "../../ui/icons/icons.tsx";
import "./handwriting.css";
import type { HandwritingStrokes, StrokePoint } from "./types.ts";

interface HandwritingCanvasProps {
  readonly hint: string;
  /** The whole drawing, each time a stroke has ended. */
  readonly onStrokesReceived: (strokes: HandwritingStrokes) => void;
}

const width = 250;
const height = 120;

/** Takes a drawing by mouse, pen or finger. */
export class HandwritingCanvas extends Component<HandwritingCanvasProps> {
  private readonly canvas = createRef<HTMLCanvasElement>();
  private strokes: HandwritingStrokes = [];
  /** Of the stroke being drawn; none while the pen is up. */
  private points: readonly StrokePoint[] | undefined;

  override componentDidMount(): void {
    const canvas = this.canvas.current;
    const pen = canvas?.getContext("2d");
    if (!canvas || !pen) return;
    // The bitmap has more pixels on a dense screen: 500 by 240 at a ratio of 2. Scaling the pen
    // lets the rest of the code go on in units of 250 by 120.
    pen.scale(devicePixelRatio, devicePixelRatio);
    pen.lineWidth = 3;
    pen.lineCap = pen.lineJoin = "round";
    pen.strokeStyle = getComputedStyle(canvas).color;
  }

  private readonly start = (event: PointerEvent<HTMLCanvasElement>): void => {
    if (event.button !== 0 || !event.isPrimary) return;
    // A finger keeps its first target otherwise, and never leaves it.
    event.currentTarget.releasePointerCapture(event.pointerId);
    this.points = [];
    this.record(event);
  };

  private readonly move = (event: PointerEvent): void => {
    if (this.points && event.isPrimary) this.record(event);
  };

  /**
   * Lifting, leaving and cancelling all arrive here, and often more than one of them for the same
   * stroke. The first clears the points, so the others do nothing and the stroke is added once.
   */
  private readonly end = (event: PointerEvent): void => {
    if (!this.points || !event.isPrimary) return;
    this.strokes = [...this.strokes, this.points];
    this.points = undefined;
    this.props.onStrokesReceived(this.strokes);
  };

  private record({ clientX, clientY }: PointerEvent): void {
    const canvas = this.canvas.current as HTMLCanvasElement;
    const rect = canvas.getBoundingClientRect();
    // The box around it may be drawn larger or smaller than it is.
    const scale = width / rect.width;
    const x = (clientX - rect.left) * scale;
    const y = (clientY - rect.top) * scale;
    // The first point has none before it, so its line begins and ends in the same place.
    const previous = this.points?.at(-1) ?? { x, y };
    this.points = [...(this.points ?? []), { x, y, time: Date.now() }];
    const pen = canvas.getContext("2d");
    pen?.beginPath();
    pen?.moveTo(previous.x, previous.y);
    pen?.lineTo(x, y);
    pen?.stroke();
  }

  /**
   * The parent isn't told, so its results stay until the next stroke ends.
   */
  private readonly erase = (): void => {
    this.strokes = [];
    this.points = undefined;
    this.canvas.current?.getContext("2d")?.clearRect(0, 0, width, height);
  };

  override render(): ReactNode {
    return (
      <div className="drawing-container">
        <div className="drawing-hint">{this.props.hint}</div>
        <canvas
          ref={this.canvas}
          aria-label="Drawing area"
          width={width * devicePixelRatio}
          height={height * devicePixelRatio}
          onPointerDown={this.start}
          onPointerMove={this.move}
          onPointerUp={this.end}
          onPointerLeave={this.end}
          onPointerCancel={this.end}
        />
        <button
          type="button"
          className="drawing-eraser"
          aria-label="Erase the drawing"
          title="Erase the drawing"
          tabIndex={-1}
          onClick={this.erase}
        >
          <Icon name="eraser" size={15} />
        </button>
      </div>
    );
  }
}
