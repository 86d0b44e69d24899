// Sides and directions of text, and where a caret line stands at a rectangle.
import type { TextDirection } from "../../model/records/types.ts";
import { editAreaDom } from "../editAreaDom.ts";

export type Side = "left" | "right";

/** A vertical caret line; a rectangle serves as the one at its left edge. */
export interface VLine {
  readonly left: number;
  readonly top: number;
  readonly bottom: number;
}

interface Box extends VLine {
  readonly right: number;
}

export const lineDirectionSides = {
  /** The side where a line of that direction starts. */
  lineDirToSide: (dir: TextDirection): Side => (dir === "ltr" ? "left" : "right"),
  isSideMatchLineDir: (side: Side, dir: TextDirection): boolean =>
    side === lineDirectionSides.lineDirToSide(dir),
  positionOposite: (side: Side): Side => (side === "left" ? "right" : "left"),
  almostMatch: (a: number, b: number): boolean => Math.abs(a - b) <= 1,
  horizontalCompare: (a: { left: number }, b: { left: number }): Side =>
    a.left < b.left ? "left" : "right",

  horizontalVLineSideCompare(
    vline: { readonly left: number },
    rect: Box,
  ): Side | "inside" | "not-matched" {
    if (lineDirectionSides.almostMatch(vline.left, rect.left)) return "left";
    if (lineDirectionSides.almostMatch(vline.left, rect.right)) return "right";
    return rect.left <= vline.left && vline.left <= rect.right ? "inside" : "not-matched";
  },

  /** The side of the rectangle at which the first line that stands on an edge stands. */
  anyHorizontalVLineSideCompare<T>(
    vlines: readonly { readonly left: number }[],
    rect: Box,
    fallback: T,
  ): Side | T {
    for (const vline of vlines) {
      const side = lineDirectionSides.horizontalVLineSideCompare(vline, rect);
      if (side === "left" || side === "right") return side;
    }
    return fallback;
  },

  vlineFromRect: (rect: Box, side: Side): VLine => ({
    left: rect[side],
    top: rect.top,
    bottom: rect.bottom,
  }),

  getLineDir: (line: Element): TextDirection => editAreaDom.getTextDirectionFromLine(line),
};
