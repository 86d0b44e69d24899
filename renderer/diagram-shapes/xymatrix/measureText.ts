import type { Size } from "./types.ts";

/** The text of a rendered label, without the air above and below its line. */
export function measureText(area: HTMLElement | null | undefined): Size | undefined {
  if (!area) return undefined;
  return { width: area.offsetWidth, height: area.offsetHeight };
}
