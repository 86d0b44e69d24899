/** Between an equation and its number, in pixels. */
const gap = 8;

/** Of the element that holds the number. Rules with ":has" would cost every line of a document. */
const below = "data-tag-below";

/**
 * The number of an equation stands beside it, on its baseline, and below it where both don't fit.
 * The style sheet has it in the middle, where it stays beside several lines.
 */
export const tagPlacement = {
  fit(tag: HTMLElement): void {
    const place = tag.parentElement;
    const lines = findLines(place);
    const last = lines.at(-1)?.lastElementChild;
    if (!last || last === tag) return;
    const end = last.getBoundingClientRect();
    const isCovering = end.right + gap > tag.getBoundingClientRect().left;
    const baseline = isCovering ? undefined : findBaseline(lines, end);
    // Nothing is laid out anew for a translation, however many numbers a document has.
    tag.style.translate = baseline === undefined ? "" : `0 ${getShift(tag, baseline)}px`;
    place?.toggleAttribute(below, isCovering);
  },

  /** The equation has no number any more. */
  clear: (place: Element): void => place.removeAttribute(below),
};

function findLines(place: Element | null): readonly Element[] {
  if (place?.localName === "line") return [place];
  return [...(place?.querySelectorAll(":scope > :is(area-container, editarea) > line") ?? [])];
}

/** Nothing for an equation of several lines. */
function findBaseline(lines: readonly Element[], end: DOMRect): number | undefined {
  const [line, ...others] = lines;
  const baseline = line?.querySelector("baselineblock")?.getBoundingClientRect().top;
  const isOneLine = others.length === 0 && baseline !== undefined && end.top < baseline;
  return isOneLine ? baseline : undefined;
}

/** From the middle of what the number is placed in, in pixels of the document. */
function getShift(tag: HTMLElement, baseline: number): number {
  const frame = tag.offsetParent as HTMLElement | null;
  if (!frame?.offsetHeight) return 0;
  const { height, top } = frame.getBoundingClientRect();
  const middle = (baseline - top - height / 2) / (height / frame.offsetHeight);
  return Math.round(middle + belowMark - riseOfMiddle * tag.offsetHeight);
}

/** The letters of a line stand on whole pixels, one below the mark of its baseline. */
const belowMark = 1;

/** From the baseline of the number to its middle, as a share of its height. */
const riseOfMiddle = 0.29;
