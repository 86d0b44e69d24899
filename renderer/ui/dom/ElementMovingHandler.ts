/*
 * Measures pointer positions from a base element's corner, while the parent class decides when a
 * drag begins, moves and ends.
 */
import { getElementRect } from "./elementGeometry.ts";
import { MovingHandler, type PressEvent } from "./MovingHandler.ts";
import { pointerEvents } from "./pointerEvents.ts";

export interface ScreenPoint {
  readonly x: number;
  readonly y: number;
}

/** Drags in screen pixels from the base element's top left corner. */
export class ElementMovingHandler<Data = undefined> extends MovingHandler<ScreenPoint, Data> {
  private cachedBaseRect: DOMRect | undefined;

  protected override getPointFromEvent(event: PressEvent): ScreenPoint {
    const { left, top } = pointerEvents.getLeftTopFromEvent(event);
    // Without a cached rectangle, a base that shifts during the drag shifts the points too.
    const base = this.cachedBaseRect ?? getElementRect(this.baseElement as Element);
    return { x: left - base.left, y: top - base.top };
  }

  protected override subtractPoint(a: ScreenPoint, b: ScreenPoint): ScreenPoint {
    return { x: a.x - b.x, y: a.y - b.y };
  }

  protected override handleMouseDown() {
    // Runs after the press point was taken, so that point has measured the base itself.
    if (this.options.cacheBaseRect) {
      this.cachedBaseRect = getElementRect(this.baseElement as Element);
    }
  }

  protected override handleMouseUp() {
    // Also reached by `cancel`. A rectangle left here would falsify the next press point.
    this.cachedBaseRect = undefined;
  }
}
