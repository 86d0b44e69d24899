import type {
  LineData,
  PathSegment,
  QuadraticBezierData,
} from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import type { ArrowTipName } from "../types.ts";

/** The outlines of all arrow tips for a line of one pixel. The tip's own x axis runs along the
 * line, away from the way it points, so that the body lies on the positive side of its anchor. */
export interface TipShape {
  /** Tips of the same outline face either way; bars face outwards at both ends. */
  readonly facing: "forward" | "backward" | "outward" | "line";
  readonly scale: "chevron" | "bar";
  /** From the least to the greatest x of the outline. */
  readonly extent: readonly [number, number];
  readonly lines?: readonly PathSegment[] | undefined;
  readonly arc?: TipArc | undefined;
  readonly isFilled?: boolean | undefined;
  /** One of its sides, a curve from the anchor; a thick or double line meets it there. */
  readonly wing?: { readonly cp: Point; readonly end: Point } | undefined;
}

/** An SVG arc that turns counter-clockwise. */
export interface TipArc {
  readonly p1: Point;
  readonly p2: Point;
  readonly rx: number;
  readonly ry: number;
  readonly xRotation: number;
}

const barHalf = 5.59;
const chevronStep = 6.71;
const chevronLength = 10.93;

const bar = (x = 0): LineData => ({ p1: { x, y: barHalf }, p2: { x, y: -barHalf } });

const wings = {
  narrow: { cp: { x: 4.96, y: 0.45 }, end: { x: chevronLength, y: 3.29 } },
  wide: { cp: { x: 4.96, y: 1 }, end: { x: chevronLength, y: 4.9 } },
};
type Width = keyof typeof wings;

function chevron(width: Width, x = 0): readonly QuadraticBezierData[] {
  const { cp, end } = wings[width];
  const tip = { x, y: 0 };
  return [
    { p1: { x: end.x + x, y: -end.y }, cp: { x: cp.x + x, y: -cp.y }, p2: tip },
    { p1: tip, cp: { x: cp.x + x, y: cp.y }, p2: { x: end.x + x, y: end.y } },
  ];
}

const singleChevron = (width: Width, before: readonly LineData[] = []) => ({
  scale: "chevron" as const,
  extent: [0, chevronLength] as const,
  lines: [...before, ...chevron(width)],
  wing: wings[width],
});

const doubleChevron = (width: Width, before: readonly LineData[] = []) => ({
  scale: "chevron" as const,
  extent: [0, chevronLength + chevronStep] as const,
  lines: [...before, ...chevron(width, chevronStep), ...chevron(width)],
  wing: wings[width],
});

const outline = (...points: readonly [Point, Point, ...Point[]]) => ({
  scale: "chevron" as const,
  extent: [0, Math.max(...points.map(({ x }) => x))] as const,
  lines: geometry.pointsToLines(points, true),
  wing: { cp: geometry.getMiddlePointLine(points[0], points[1]), end: points[1] },
  isFilled: true,
});

const triangle = outline({ x: 0, y: 0 }, { x: 10, y: 4 }, { x: 10, y: -4 });
const dart = outline({ x: 0, y: 0 }, { x: 11, y: 4 }, { x: 8, y: 0 }, { x: 11, y: -4 });

const elegant = {
  scale: "chevron" as const,
  extent: [0, 14] as const,
  lines: [
    { p1: { x: 0, y: 0 }, cp: { x: 7, y: 1 }, p2: { x: 14, y: 5 } },
    { p1: { x: 14, y: 5 }, cp: { x: 9, y: 0 }, p2: { x: 14, y: -5 } },
    { p1: { x: 14, y: -5 }, cp: { x: 7, y: -1 }, p2: { x: 0, y: 0 } },
  ],
  wing: { cp: { x: 7, y: 1 }, end: { x: 14, y: 5 } },
  isFilled: true,
};

const parenthesis = {
  scale: "bar" as const,
  extent: [0, 5] as const,
  lines: [{ p1: { x: 5, y: -barHalf }, cp: { x: -5, y: 0 }, p2: { x: 5, y: barHalf } }],
};

// Half an ellipse from the end of the line to one side of it
const hookLength = 4.5;
const hookHalf = 3;
function hook(side: "up" | "down", bulge: "(" | ")"): TipShape {
  const end = { x: 0, y: (side === "up" ? -2 : 2) * hookHalf };
  const line = { x: 0, y: 0 };
  // The arc turns counter-clockwise, so it bulges to the right when it goes up.
  const [p1, p2] = (side === "up") === (bulge === ")") ? [line, end] : [end, line];
  return {
    facing: "line",
    scale: "bar",
    extent: bulge === ")" ? [0, hookLength] : [-hookLength, 0],
    arc: { p1, p2, rx: hookLength, ry: hookHalf, xRotation: 0 },
  };
}

const forward = <Shape>(shape: Shape) => ({ facing: "forward" as const, ...shape });
const backward = <Shape>(shape: Shape) => ({ facing: "backward" as const, ...shape });

export const arrowTipShapes: Readonly<Record<Exclude<ArrowTipName, "no">, TipShape>> = {
  ">": forward(singleChevron("narrow")),
  "<": backward(singleChevron("narrow")),
  "2>": forward(singleChevron("wide")),
  "2<": backward(singleChevron("wide")),
  "f>": forward(triangle),
  "f<": backward(triangle),
  "fh>": forward(dart),
  "fh<": backward(dart),
  ">|": forward(singleChevron("narrow", [bar()])),
  "|<": backward(singleChevron("narrow", [bar()])),
  "2>|": forward(singleChevron("wide", [bar()])),
  "2|<": backward(singleChevron("wide", [bar()])),
  ">>": forward(doubleChevron("narrow")),
  "<<": backward(doubleChevron("narrow")),
  "2>>": forward(doubleChevron("wide")),
  "2<<": backward(doubleChevron("wide")),
  ">>|": forward(doubleChevron("narrow", [bar()])),
  "|<<": backward(doubleChevron("narrow", [bar()])),
  "2>>|": forward(doubleChevron("wide", [bar()])),
  "2|<<": backward(doubleChevron("wide", [bar()])),
  "|": { facing: "outward", scale: "bar", extent: [0, 0], lines: [bar()] },
  "||": {
    facing: "outward",
    scale: "bar",
    extent: [-3.35 * 1.5, 0],
    lines: [bar(), bar(-3.35 * 1.5)],
  },
  ")": forward(parenthesis),
  "(": backward(parenthesis),
  "elg>": forward(elegant),
  "elg<": backward(elegant),
  "hook-up-(": hook("up", "("),
  "hook-down-(": hook("down", "("),
  "hook-up-)": hook("up", ")"),
  "hook-down-)": hook("down", ")"),
};
