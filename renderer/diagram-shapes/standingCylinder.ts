/*
 * Gives the visible lines and the closed outline of one cylinder. The upper half of the base stays
 * out of both, since the body hides it.
 */
import type { BoxFrame } from "./boxFrame.ts";
import { ellipse, loop, together, trail } from "./outlinePen.ts";

/** A cylinder whose lid is seen from above, and its silhouette. */
export function standingCylinder({ x0, x1, y0, y1 }: BoxFrame, lidHeight: number) {
  const lid = ellipse(x0, y0, x1, y0 + lidHeight);
  const base = ellipse(x0, y1 - lidHeight, x1, y1);
  // Middle of the lid, where it is widest and the straight sides begin: y0 of 10 and a lid of 20
  // give 20.
  const side = y0 + lidHeight / 2;
  return {
    drawn: together(
      trail([x1, side], base[2], base[3], [x0, side]),
      loop(lid[2], lid[3], lid[0], lid[1]),
    ),
    silhouette: loop([x1, side], base[2], base[3], lid[0], lid[1]),
  };
}
