/*
 * Reads and changes page elements through one loose argument type. Each call first turns its
 * argument into a plain array, so an empty selection makes writes do nothing and reads give
 * undefined, false, 0 or empty text. The window and the document are special: listeners and custom
 * events reach them directly, while other operations see no element for the window and the root
 * element for the document. Lookups that several elements can answer alike return each result
 * once.
 */
import { animateTo, stopAnimation } from "./elementAnimation.ts";
import { queryAll } from "./selectorQuery.ts";

/** One element, several, the window, or a selector over the whole document. */
export type Elements = string | Element | Window | Document | Iterable<Element> | null | undefined;

type Dimension = "width" | "height";
type StyleValues = Record<string, string | number | null | undefined>;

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

  // Duplicates go before the filter, in case the same parent was given twice. Without a selector
  // all children stay.
  childrenOf: (elements: Elements, selector?: string) =>
    unique(toElements(elements).flatMap((element) => htmlChildren(element))).filter(
      (child) => !selector || child.matches(selector),
    ),

  // An element can be its own answer, for a selector as for a given element, since `closest` and
  // `contains` both include the element itself.
  closestOf: (elements: Elements, target: string | Element) =>
    present(
      toElements(elements).map((element) =>
        typeof target === "string"
          ? element.closest<HTMLElement>(target)
          : target.contains(element) && (target as HTMLElement),
      ),
    ),

  parentsOf: (elements: Elements) =>
    present(toElements(elements).map((element) => element.parentElement)),

  siblingOf: (elements: Elements, side: "next" | "prev") =>
    present(
      toElements(elements).map((element) =>
        side === "next" ? element.nextElementSibling : element.previousElementSibling,
      ),
    ),

  matchesSelector: (elements: Elements, selector: string) =>
    first(elements)?.matches(selector) ?? false,

  hasClassName: (elements: Elements, name: string) =>
    first(elements)?.classList.contains(name) ?? false,

  getAttr: (elements: Elements, name: string) => first(elements)?.getAttribute(name) ?? undefined,

  // Gives the computed value, not only what the element's own style says. Both `fontSize` and
  // `font-size` work.
  getStyleValue(elements: Elements, property: string): string | undefined {
    const element = first(elements);
    return element && getComputedStyle(element).getPropertyValue(cssName(property));
  },

  /** A bare number is a length in pixels, except where CSS takes plain numbers. */
  setStyleValue(elements: Elements, property: string | StyleValues, value?: string | number) {
    // A single name with its value becomes a record of one, so both call forms share the loop.
    const values = typeof property === "string" ? { [property]: value } : property;
    const targets = toElements(elements);
    for (const element of targets) {
      for (const [name, given] of Object.entries(values)) {
        element.style.setProperty(cssName(name), cssValue(name, given));
      }
    }
    return targets;
  },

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

  // The distance from the inner border edge of the offset parent to the element's margin edge;
  // without such a parent, from the window's corner. With tops at 150 and 100, a border of 2 and a
  // margin of 8 it is 150 - 100 - 2 - 8 = 40.
  offsetPosition(elements: Elements): { top: number; left: number } | undefined {
    const element = first(elements);
    if (!element) return undefined;
    const rect = element.getBoundingClientRect();
    const parent = element.offsetParent;
    const origin = parent?.getBoundingClientRect() ?? { top: 0, left: 0 };
    const style = getComputedStyle(element);
    return {
      top: rect.top - origin.top - (parent?.clientTop ?? 0) - pixels(style.marginTop),
      left: rect.left - origin.left - (parent?.clientLeft ?? 0) - pixels(style.marginLeft),
    };
  },

  textOf: (elements: Elements) => first(elements)?.textContent ?? "",

  setText(elements: Elements, text: string) {
    for (const element of toElements(elements)) element.textContent = text;
  },

  // Only the first parent receives the node, as a node can stand in just one place.
  appendTo(parent: Elements, element: Node) {
    first(parent)?.append(element);
  },

  removeElements(elements: Elements) {
    for (const element of toElements(elements)) element.remove();
  },

  listen(
    elements: Elements,
    type: string,
    listener: (event: Event) => void,
    options?: AddEventListenerOptions | boolean,
  ) {
    for (const target of toTargets(elements)) target.addEventListener(type, listener, options);
  },

  // Takes effect only with the same listener function and the same capture setting that `listen`
  // was given.
  unlisten(
    elements: Elements,
    type: string,
    listener: (event: Event) => void,
    options?: AddEventListenerOptions | boolean,
  ) {
    for (const target of toTargets(elements)) target.removeEventListener(type, listener, options);
  },

  /** Also moves the focus or clicks, as the native event of that name does. */
  triggerEvent(elements: Elements, type: string) {
    for (const element of toElements(elements)) {
      // The element's own method does what a dispatched event can't: an event named "focus" alone
      // would not move the focus.
      if (type === "click" || type === "focus" || type === "blur") element[type]();
      else element.dispatchEvent(new Event(type, { bubbles: true, cancelable: true }));
    }
  },

  /** The event bubbles and carries the data as its `detail`. */
  triggerCustomEvent(elements: Elements, name: string, detail?: unknown) {
    for (const target of toTargets(elements)) {
      target.dispatchEvent(new CustomEvent(name, { bubbles: true, detail }));
    }
  },

  animateTo: (
    elements: Elements,
    targets: Record<string, number | undefined>,
    duration?: number,
    done?: () => void,
  ) => animateTo(toElements(elements), targets, duration, done),

  stopAnimation: (elements: Elements) => stopAnimation(toElements(elements)),
};

function toElements(elements: Elements): HTMLElement[] {
  // The window has no element to stand for it; `toTargets` handles it for events.
  if (!elements || elements instanceof Window) return [];
  if (elements instanceof Document) return [elements.documentElement];
  if (typeof elements === "string") return [...document.querySelectorAll<HTMLElement>(elements)];
  // Spreading copies the collection, so a live one such as `children` can't shift while the loop
  // removes its elements.
  return (elements instanceof Element ? [elements] : [...elements]) as HTMLElement[];
}

function toTargets(elements: Elements): EventTarget[] {
  const isTarget = elements instanceof Window || elements instanceof Document;
  return isTarget ? [elements] : toElements(elements);
}

const first = (elements: Elements): HTMLElement | undefined => toElements(elements)[0];

const htmlChildren = (element: Element) => [...element.children] as HTMLElement[];

const unique = <T>(items: T[]): T[] => [...new Set(items)];

/**
 * Drops the misses, null or false, and then repeats: siblings that share a parent yield it once.
 */
const present = (elements: (Element | null | false)[]) =>
  unique(elements.filter(Boolean)) as HTMLElement[];

/** The number a computed length begins with; 0 for words such as "auto". */
const pixels = (text: string): number => Number.parseFloat(text) || 0;

const sides = { width: ["Left", "Right"], height: ["Top", "Bottom"] } as const;

function contentSizeOf(element: HTMLElement, dimension: Dimension): number {
  const style = getComputedStyle(element);
  const computed = Number.parseFloat(style[dimension]);
  // With content-box sizing the computed length already leaves out padding and borders.
  if (Number.isFinite(computed) && style.boxSizing !== "border-box") return computed;

  // For border-box they are taken off: a width of 200 with paddings of 10 and borders of 1 gives
  // 200 - 22 = 178.
  const frame = sides[dimension].reduce(
    (sum, side) => sum + pixels(style[`padding${side}`]) + pixels(style[`border${side}Width`]),
    0,
  );
  // An inline element computes to "auto", which is no number, so its measured rectangle serves
  // instead.
  const outer = Number.isFinite(computed) ? computed : element.getBoundingClientRect()[dimension];
  return Math.max(0, outer - frame);
}

/**
 * Custom properties keep their spelling, because their names are case-sensitive; `marginTop`
 * becomes `margin-top`.
 */
const cssName = (name: string): string =>
  name.startsWith("--") ? name : name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);

/**
 * Tested against the name as the caller wrote it, hence both spellings of some properties.
 */
const plainNumbers = /^(--|opacity$|zIndex$|z-index$|zoom$|order$|flex|lineHeight$|line-height$)/;

/**
 * The number 12 for `width` becomes "12px", for `zIndex` "12"; the text "12" is passed on without
 * a unit.
 */
function cssValue(name: string, value: string | number | null | undefined): string {
  if (typeof value === "number" && !plainNumbers.test(name)) return `${value}px`;
  return String(value ?? "");
}
