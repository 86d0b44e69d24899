import { domQuery, type Elements } from "./domQuery.ts";
import { findRectElementToElement } from "./elementGeometry.ts";
import { pointerEvents } from "./pointerEvents.ts";

const pixelsPerLine = 16;

export interface ScrollToElementOptions {
  /** Where the target ends up, in pixels below the container's top. */
  offsetToTop?: number;
  duration?: number;
}

/** Keeps the page behind a list still when the wheel takes the list past its end. */
export const scrollContainment = {
  registerEventToFixScroll(area: HTMLElement) {
    area.addEventListener("wheel", containWheel, pointerEvents.getFalsePassiveObject());
  },

  unregisterEventToFixScroll(area: HTMLElement) {
    area.removeEventListener("wheel", containWheel);
  },

  /** The whole document scrolls where no element does. */
  getScrollSelector: (element?: HTMLElement | null) => element ?? "html, body",

  scrollToElement(
    container: Elements,
    target: Elements,
    { offsetToTop = 200, duration = 500 }: ScrollToElementOptions = {},
  ) {
    const [scroller] = domQuery.toElements(container);
    const [element] = domQuery.toElements(target);
    if (!scroller || !element) return;
    const find = () => {
      // Somebody may have removed it meanwhile.
      if (!element.isConnected) return undefined;
      const { top } = findRectElementToElement(element, scroller);
      return { scrollTop: scroller.scrollTop + top - offsetToTop };
    };
    domQuery.scrollTo(scroller, find, duration);
  },
};

function containWheel(event: Event) {
  const { deltaMode, deltaY } = event as WheelEvent;
  const area = event.currentTarget as HTMLElement;
  const height = domQuery.visibleHeight(area);
  const unit = [1, pixelsPerLine, height][deltaMode] ?? 1;
  const delta = deltaY * unit;
  const room = area.scrollHeight - height - area.scrollTop;
  if (delta >= 0 ? delta <= room : -delta <= area.scrollTop) return;
  area.scrollTop = delta >= 0 ? area.scrollHeight : 0;
  event.preventDefault();
  event.stopPropagation();
}
