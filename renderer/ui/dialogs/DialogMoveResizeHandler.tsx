/*
 * Turns drags on a dialog into new positions and sizes, and draws the border strips where a resize
 * drag begins. A press stores the geometry of that moment with one of two moving handlers, which
 * hands it back on each move together with the distance. The result goes out through
 * `onPosSizeChange`, and the owner has to return it through `updateProps`, because the next press
 * starts from the props.
 */
import type { ReactElement } from "react";
import "./DialogMoveResizeHandler.css";
import { ElementMovingHandler, type ScreenPoint } from "../dom/ElementMovingHandler.ts";
import type { PressEvent } from "../dom/MovingHandler.ts";
import { TouchOrMouseDownListener } from "../dom/TouchOrMouseDownListener.tsx";

export type ResizeEdge = "l" | "t" | "r" | "b" | "l+t" | "t+r" | "r+b" | "b+l";

interface DialogMoveResizeProps {
  dialogPos: ScreenPoint;
  dialogSize: ScreenPoint;
  onPosSizeChange?: (position: ScreenPoint, size: ScreenPoint) => void;
}

interface ResizeStart {
  /**
   * The edge or corner being dragged, not a place; that is `dialogPos`.
   */
  pos: ResizeEdge;
  dialogPos: ScreenPoint;
  dialogSize: ScreenPoint;
}

/**
 * Moves and resizes a floating window. It keeps no place or size: the owner stores what is
 * reported and hands it back through `updateProps`.
 */
export class DialogMoveResizeHandler {
  private props: DialogMoveResizeProps;
  private readonly moveHandler = new ElementMovingHandler<{ lastPoint: ScreenPoint }>();
  private readonly resizeHandler = new ElementMovingHandler<ResizeStart>();

  constructor(props: DialogMoveResizeProps) {
    this.props = props;
    this.moveHandler.onMoving = (delta, _point, { customData: { lastPoint } }) => {
      // The distance is added to the place at the press, not to the one last reported, so it has
      // to be the whole way since the press.
      const position = { x: lastPoint.x + delta.x, y: lastPoint.y + delta.y };
      this.props.onPosSizeChange?.(position, this.props.dialogSize);
    };
    this.resizeHandler.onMoving = (delta, _point, { customData }) => {
      const { position, size } = resize(customData, delta);
      // Dragging "r", "b" or "r+b" yields no position, so the current one is reported unchanged.
      this.props.onPosSizeChange?.(position ?? this.props.dialogPos, size);
    };
  }

  updateProps(props: DialogMoveResizeProps) {
    this.props = props;
  }

  containerMoveMouseDown(event: PressEvent) {
    this.moveHandler.mouseDown(event, { lastPoint: this.props.dialogPos });
  }

  containerResizeMouseDown(event: PressEvent, edge: ResizeEdge) {
    const { dialogPos, dialogSize } = this.props;
    this.resizeHandler.mouseDown(event, { pos: edge, dialogPos, dialogSize });
  }

  dispose() {
    this.moveHandler.cancel();
    this.resizeHandler.cancel();
  }
}

/** No position when only the right or bottom edge moves. */
function resize({ pos, dialogPos, dialogSize }: ResizeStart, delta: ScreenPoint) {
  const edges = pos.split("+");
  const left = edges.includes("l");
  const top = edges.includes("t");
  const width = left ? -delta.x : edges.includes("r") ? delta.x : 0;
  const height = top ? -delta.y : edges.includes("b") ? delta.y : 0;
  // The opposite edge stays put. Dragging "l" by 10 with x 100 and width 300 gives x 110 and width
  // 290, so the right edge remains at 400.
  const position = { x: dialogPos.x + (left ? delta.x : 0), y: dialogPos.y + (top ? delta.y : 0) };
  return {
    position: left || top ? position : undefined,
    size: { x: dialogSize.x + width, y: dialogSize.y + height },
  };
}

// The corners come last and so lie above the ends of the edges.
const edges: ResizeEdge[] = ["l", "t", "r", "b", "l+t", "t+r", "r+b", "b+l"];

export const resizeAreaRenderer = {
  /** The invisible strips on a floating window's border. */
  renderResizeArea(onPress: (event: Event, edge: ResizeEdge) => void): ReactElement {
    return (
      <div className="dkc-resize">
        {edges.map((edge) => (
          <TouchOrMouseDownListener key={edge} onTouchOrMouseDown={(event) => onPress(event, edge)}>
            <div data-edge={edge} />
          </TouchOrMouseDownListener>
        ))}
      </div>
    );
  },
};
