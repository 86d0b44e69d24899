/*
 * Turns the pointer positions of a drag into positions relative to the base element, using the
 * zoom container asked for at each measurement. With cacheBaseRect the base is measured once at
 * mouse down and that rectangle serves until mouse up; otherwise each event measures it again.
 */
import { MovingHandler, type MovingOptions, type PressEvent } from "../ui/dom/MovingHandler.ts";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";
import type { DocZoomContainer, ZoomPos, ZoomRect } from "./types.ts";
import { zoomRectGeometry } from "./zoomRectGeometry.ts";

/** Drags in document pixels from the base element's top left corner, whatever the zoom. */
export class ZoomAwareDragTracker<Data = undefined> extends MovingHandler<ZoomPos, Data> {
  readonly #requestDocZoomContainer: () => DocZoomContainer;
  #cachedBaseRect: ZoomRect | undefined;

  constructor(options: MovingOptions | undefined, requestDocZoomContainer: () => DocZoomContainer) {
    super(options);
    this.#requestDocZoomContainer = requestDocZoomContainer;
  }

  protected override getPointFromEvent(event: PressEvent): ZoomPos {
    const base = this.#cachedBaseRect ?? this.#measureBase();
    return zoomRectGeometry.getPosFromAbsToRect(pointerEvents.getLeftTopFromEvent(event), base);
  }

  /**
   * Both points should share one zoom container, since the result carries on that of the first.
   */
  protected override subtractPoint(a: ZoomPos, b: ZoomPos): ZoomPos {
    return { left: a.left - b.left, top: a.top - b.top, zc: a.zc };
  }

  protected override handleMouseDown(): void {
    if (this.options.cacheBaseRect) this.#cachedBaseRect = this.#measureBase();
  }

  protected override handleMouseUp(): void {
    // The next drag must not start from this one's rectangle, as the base may have moved.
    this.#cachedBaseRect = undefined;
  }

  #measureBase(): ZoomRect {
    const base = this.baseElement as Element;
    return zoomRectGeometry.getBCRect(base, this.#requestDocZoomContainer());
  }
}
