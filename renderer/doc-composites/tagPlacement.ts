/** Between an equation and its number, in pixels. */
const gap = 8;

/** The number of an equation stands beside it, and below it where both don't fit. */
export const tagPlacement = {
  fit(tag: HTMLElement): void {
    const place = tag.parentElement;
    const line =
      place?.localName === "line" ? place : [...(place?.querySelectorAll("line") ?? [])].at(-1);
    const last = line?.lastElementChild;
    if (!last || last === tag) return;
    const isCovering = last.getBoundingClientRect().right + gap > tag.getBoundingClientRect().left;
    if (tag.hasAttribute(below) !== isCovering) tag.toggleAttribute(below);
  },
};

const below = "data-below";
