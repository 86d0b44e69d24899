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
    if (place === line) alignBaseline(tag, line as HTMLElement);
  },

  /** The equation has no number any more. */
  clear: (place: Element): void => place.removeAttribute(below),
};

/** Between the middle of the number and its baseline, and the height of its line. */
const [toBaseline, lineHeight] = [0.35, 1.2];

/** The number is centred. Where an equation is taller on one side, it moves to the signs' baseline;
 * that changes no layout, so the next number is measured as fast. */
function alignBaseline(tag: HTMLElement, line: HTMLElement): void {
  const baseline = line.querySelector(":scope > baselineblock:not(.inline)");
  const em = tag.getBoundingClientRect().height / lineHeight;
  if (!baseline || em === 0) return;
  const { bottom, top } = line.getBoundingClientRect();
  const shift = (baseline.getBoundingClientRect().bottom - (top + bottom) / 2) / em - toBaseline;
  const value = Math.abs(shift) < 0.1 ? "" : `${shift.toFixed(2)}em`;
  if (tag.style.getPropertyValue(shiftName) !== value) tag.style.setProperty(shiftName, value);
}

const shiftName = "--tag-shift";

const findLastLine = (place: Element | null): Element | undefined =>
  [...(place?.querySelectorAll("line") ?? [])].at(-1);
