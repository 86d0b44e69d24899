import { animateTo, finishAnimation, stopAnimation } from "./elementAnimation.ts";
import { queryAll } from "./selectorQuery.ts";

/** One element, several, the window, or a selector over the whole document. */
export type Elements = string | Element | Window | Document | Iterable<Element> | null | undefined;

export interface ScrollOffsets {
  readonly scrollTop?: number;
  readonly scrollLeft?: number;
}

type Dimension = "width" | "height";

/**
 * The page's operations on rendered elements. Reading takes the value of the first element,
 * writing applies to all.
 */
export const domQuery = {
  toElements,

  /** Also takes selectors relative to the roots, such as ">diagram-bar>item". */
  queryAll: (roots: Elements, selector: string | undefined) =>
    queryAll(toElements(roots), selector),

  queryFirst: (root: ParentNode, selector: string) => root.querySelector<HTMLElement>(selector),

  /** Sets element properties, such as the scroll offsets, at once. */
  setValues(elements: Elements, values: Partial<HTMLElement>) {
    for (const element of toElements(elements)) Object.assign(element, values);
  },

  /** The width or height inside padding and borders; of the window, without its scroll bars. */
  contentSize(elements: Elements, dimension: Dimension): number | undefined {
    if (elements instanceof Window) {
      const root = document.documentElement;
      return dimension === "width" ? root.clientWidth : root.clientHeight;
    }
    const element = first(elements);
    return element && contentSizeOf(element, dimension);
  },

  visibleHeight: (elements: Elements) => first(elements)?.clientHeight ?? 0,

  animateTo: (
    elements: Elements,
    targets: Record<string, number | undefined>,
    duration?: number,
    done?: () => void,
  ) => animateTo(toElements(elements), targets, duration, done),

  /**
   * Scrolls softly to the offsets that `find` names, and asks again on arrival: on the way the browser
   * lays out lines whose height it had only guessed.
   */
  scrollTo(elements: Elements, find: () => ScrollOffsets | undefined, duration?: number) {
    const offsets = find();
    if (!offsets) return;
    domQuery.animateTo(elements, { ...offsets }, duration, () =>
      domQuery.setValues(elements, find() ?? {}),
    );
  },

  stopAnimation: (elements: Elements) => stopAnimation(toElements(elements)),

  finishAnimation: (elements: Elements) => finishAnimation(toElements(elements)),
};

function toElements(elements: Elements): HTMLElement[] {
  if (!elements || elements instanceof Window) return [];
  if (elements instanceof Document) return [elements.documentElement];
  if (typeof elements === "string") return [...document.querySelectorAll<HTMLElement>(elements)];
  return (elements instanceof Element ? [elements] : [...elements]) as HTMLElement[];
}

const first = (elements: Elements): HTMLElement | undefined => toElements(elements)[0];

/** The number a computed length begins with; 0 for words such as "auto". */
const pixels = (text: string): number => Number.parseFloat(text) || 0;

const sides = { width: ["Left", "Right"], height: ["Top", "Bottom"] } as const;

function contentSizeOf(element: HTMLElement, dimension: Dimension): number {
  const style = getComputedStyle(element);
  const computed = Number.parseFloat(style[dimension]);
  if (Number.isFinite(computed) && style.boxSizing !== "border-box") return computed;

  const frame = sides[dimension].reduce(
    (sum, side) => sum + pixels(style[`padding${side}`]) + pixels(style[`border${side}Width`]),
    0,
  );
  const outer = Number.isFinite(computed) ? computed : element.getBoundingClientRect()[dimension];
  return Math.max(0, outer - frame);
}
