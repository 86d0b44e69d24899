import type { Size } from "./types.ts";

/** Above and below the letters: the padding of a label and what a line has more than its letters. */
const lineAir = 0.75;

/** The text of a rendered label, as the eye sees it. */
export function measureText(area: HTMLElement | null | undefined): Size | undefined {
  if (!area) return undefined;
  const fontSize = Number.parseFloat(getComputedStyle(area).fontSize);
  return { width: area.offsetWidth, height: area.offsetHeight - lineAir * fontSize };
}
