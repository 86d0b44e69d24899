/*
 * Turns a marker type, a centre and a size into one SVG element, with an empty result for types it
 * does not know.
 */
import type { CSSProperties, ReactNode } from "react";
import type { Point } from "../model/records/types.ts";
import type { PlotMarkerType } from "./types.ts";

/** Draws the marks of single points, in plots and in the list to choose them from. */
export const pointMarkerDrawer = {
  draw(
    { x, y }: Point,
    size: number,
    type: PlotMarkerType,
    key: string,
    style: CSSProperties,
  ): ReactNode {
    // The point is the centre and size the full width: size 8 at x 10 reaches from 6 to 14.
    const half = size / 2;
    const [left, right, top, bottom] = [x - half, x + half, y - half, y + half];
    // The fill is overridden because the style may bring one meant for circles and squares, while
    // these marks consist of strokes alone.
    const line = (d: string) => <path key={key} d={d} style={{ ...style, fill: "none" }} />;
    switch (type) {
      case "o":
        return <circle key={key} cx={x} cy={y} r={half} style={style} />;
      case "r":
        return <rect key={key} x={left} y={top} width={size} height={size} style={style} />;
      case "x":
        return line(`M${left},${top} L${right},${bottom} M${right},${top} L${left},${bottom}`);
      case "+":
        return line(`M${left},${y} L${right},${y} M${x},${top} L${x},${bottom}`);
      case "-":
        return line(`M${left},${y} L${right},${y}`);
      case "|":
        return line(`M${x},${top} L${x},${bottom}`);
      default:
        return null;
    }
  },
};
