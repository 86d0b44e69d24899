/** Between an equation and its number, in pixels. */
const gap = 8;

/** Of the element that holds the number. Rules with ":has" would cost every line of a document. */
const below = "data-tag-below";

/** The number of an equation stands beside it, and below it where both don't fit. */
export const tagPlacement = {
  fit(tag: HTMLElement): void {
    const place = tag.parentElement;
    const line = place?.localName === "line" ? place : findLastLine(place);
    const last = line?.lastElementChild;
    if (!last || last === tag) return;
    const isCovering = last.getBoundingClientRect().right + gap > tag.getBoundingClientRect().left;
    place?.toggleAttribute(below, isCovering);
  },

  /** The equation has no number any more. */
  clear: (place: Element): void => place.removeAttribute(below),
};

const findLastLine = (place: Element | null): Element | undefined =>
  [...(place?.querySelectorAll("line") ?? [])].at(-1);
