import type { CSSProperties } from "react";

/** Adds to a margin that may already be set in em. */
export function addMarginEm(
  style: CSSProperties,
  side: "marginTop" | "marginBottom",
  em: number | undefined,
): void {
  if (em) style[side] = `${getMarginEm(style, side) + em}em`;
}

export function getMarginEm(style: CSSProperties, side: "marginTop" | "marginBottom"): number {
  return Number.parseFloat(String(style[side] ?? 0)) || 0;
}
