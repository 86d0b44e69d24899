/*
 * Draws a small picture of each way to write a division. A table holds the positions and strokes
 * that differ between the layouts, and the component adds what they share: four working lines and
 * the two underlines between them.
 */
import type { ReactNode } from "react";
import type { LayoutName } from "./longDivisionNames.ts";

/**
 * Positions are in units of the 50 by 70 view box; the height of the boxes, 7, is set when they
 * are drawn.
 */
interface Picture {
  /** Of the divisor, the dividend and the quotient: left edge, top and width. */
  readonly boxes: readonly (readonly [x: number, y: number, width: number])[];
  /** Of the four working lines. */
  readonly lines: readonly [x: number, y: number];
  /**
   * Further path commands are appended directly to this string, so it must be complete path data.
   */
  readonly strokes: string;
}

/**
 * The record has to name every layout, so a new one without a picture does not compile. The three
 * stacked-right-right variants differ in their strokes alone.
 */
const pictures: Readonly<Record<LayoutName, Picture>> = {
  "left-top": {
    boxes: [
      [2, 18, 9],
      [17, 18, 26],
      [17, 6, 20],
    ],
    lines: [17, 29],
    strokes: "M14 15.5H44M14 15.5Q17.5 21 13 27",
  },
  "stacked-right-right": {
    boxes: [
      [30, 6, 14],
      [4, 6, 20],
      [30, 18, 16],
    ],
    lines: [4, 18],
    strokes: "M27 4V62M27 16H47",
  },
  "medium-stacked-right-right": {
    boxes: [
      [30, 6, 14],
      [4, 6, 20],
      [30, 18, 16],
    ],
    lines: [4, 18],
    strokes: "M27 4V28M27 16H47",
  },
  "short-stacked-right-right": {
    boxes: [
      [30, 6, 14],
      [4, 6, 20],
      [30, 18, 16],
    ],
    lines: [4, 18],
    strokes: "M27 4V16H47",
  },
  "right-top": {
    boxes: [
      [33, 18, 11],
      [4, 18, 22],
      [4, 6, 18],
    ],
    lines: [4, 29],
    strokes: "M3 15.5H47M30 15.5V28H47",
  },
  "left-slash-right": {
    boxes: [
      [2, 8, 8],
      [17, 8, 13],
      [37, 8, 11],
    ],
    lines: [17, 20],
    strokes: "M11.5 17L15 7M32 7L35.5 17",
  },
  "left-bracket-right": {
    boxes: [
      [2, 8, 8],
      [17, 8, 13],
      [37, 8, 11],
    ],
    lines: [17, 20],
    strokes: "M12 6.5Q16 12 12 17.5M35 6.5Q31 12 35 17.5",
  },
  "right-right": {
    boxes: [
      [22, 8, 8],
      [2, 8, 14],
      [38, 8, 10],
    ],
    lines: [2, 20],
    strokes: "M18.5 10H19.5M18.5 14H19.5M32 10.5H36M32 13.5H36",
  },
  "stacked-left-left": {
    boxes: [
      [8, 6, 11],
      [26, 6, 20],
      [4, 18, 15],
    ],
    lines: [26, 18],
    strokes: "M22.5 4V62M3 16H22.5",
  },
};

/** Grey boxes stand for the numbers. */
export function LongDivisionLayoutIcon({ layout }: { readonly layout: LayoutName }): ReactNode {
  // The working lines stand 10 apart, the last two moved 3 to the right by `row >> 1`. For
  // "left-top", starting at 17, 29, they lie at 17, 39 and then 20, 49 and 20, 59. The underlines
  // at 37.5 and 57.5 fall into the gaps below the first and third. Corners serve as keys, so no
  // two boxes of a picture may share one.
  const { boxes, lines, strokes } = pictures[layout];
  const [x, y] = lines;
  return (
    <svg viewBox="0 0 50 70" className="division-picture" aria-label={layout}>
      {[
        ...boxes,
        ...[0, 1, 2, 3].map((row) => [x + 3 * (row >> 1), y + 10 * row, 14] as const),
      ].map(([left, top, width]) => (
        <rect key={`${left} ${top}`} x={left} y={top} width={width} height="7" fill="#d3d3d3" />
      ))}
      <path
        d={`${strokes}M${x} ${y + 8.5}h15M${x + 3} ${y + 28.5}h15`}
        fill="none"
        stroke="currentColor"
      />
    </svg>
  );
}
