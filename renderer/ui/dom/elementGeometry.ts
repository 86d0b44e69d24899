// Reading a rectangle forces the layout of the page. A key press and the caret computation behind
// it ask for the same rectangles many times, so they run inside one cache window.

export type RectTarget = Element | Range;

let cache: Map<RectTarget, DOMRect> | undefined;

/** The rectangle in the window's coordinates; inside a cache window the one read first. */
export function getElementRect(target: RectTarget): DOMRect {
  const known = cache?.get(target);
  if (known) return known;
  const rect = target.getBoundingClientRect();
  cache?.set(target, rect);
  return rect;
}

/**
 * Remembers every rectangle read while `work` runs. An inner window shares the map of the outer.
 */
export function cacheGetElementRectWithin<T>(work: () => T): T {
  const outer = cache;
  cache = outer ?? new Map();
  try {
    return work();
  } finally {
    cache = outer;
  }
}

export function getElementClientSize(element: Element): { width: number; height: number } {
  return { width: element.clientWidth, height: element.clientHeight };
}

/** The target's rectangle seen from the other element's top left corner. */
export function findRectElementToElement(target: RectTarget, other: RectTarget): DOMRect {
  return findRectElementToRect(target, getElementRect(other));
}

function findRectElementToRect(target: RectTarget, origin: { left: number; top: number }): DOMRect {
  const rect = getElementRect(target);
  return new DOMRect(rect.left - origin.left, rect.top - origin.top, rect.width, rect.height);
}

/** In pixels that know nothing of the zoom. */
export function getComputedFontSize(element: Element): number {
  return Number.parseFloat(getComputedStyle(element).fontSize);
}

/** The stroke, in pixels, of symbols that are drawn with lines: as thick as a font's own rules. */
export function strokeWidthForFontSize(fontSize: number): number {
  return Math.max(1, fontSize * 0.05);
}
