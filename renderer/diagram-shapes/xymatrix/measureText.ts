import type { Size } from "./types.ts";

// In ems: the padding of a label, and what a line is higher than its letters. A fraction fills it.
const padding = 0.4;
const lineAir = 0.35;
const plainLine = 1.65;

/** The text of a rendered label, as the eye sees it. */
export function measureText(area: HTMLElement | null | undefined): Size | undefined {
  if (!area) return undefined;
  const fontSize = Number.parseFloat(getComputedStyle(area).fontSize);
  const { offsetHeight: height, offsetWidth: width } = area;
  const air = height > plainLine * fontSize ? padding : padding + lineAir;
  return { width, height: height - air * fontSize };
}
