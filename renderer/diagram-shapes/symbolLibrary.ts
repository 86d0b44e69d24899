/*
 * Turns a table of drawings into symbols once, when the module loads: the parts of an entry are
 * joined into one path, and the places where wires attach are derived from the ends of those same
 * parts. Nobody lists terminals by hand, so moving the end of a wire in the table also moves or
 * removes a terminal. The small drawing helpers are constants used while the table is built and
 * therefore have to stand above it, whereas the two functions at the end are hoisted.
 */
import { genericPaths } from "../diagram/paths/genericPaths.ts";
import type { PathJson } from "../diagram/types.ts";
import type { Point } from "../model/records/types.ts";
import { type Corner, ellipse, loop, type ShapePart, trail } from "./outlinePen.ts";

/** A symbol of electrical or logic diagrams, drawn within 0 to its width and height. */
export interface LibrarySymbol {
  readonly name: string;
  /**
   * Width and height span the drawing's own coordinates, not the size on a page: resistor-1 is
   * drawn as 100 by 30 and may well be shown as 80 by 24.
   */
  readonly w: number;
  readonly h: number;
  /**
   * All parts as one compound path, in the same coordinates as the terminals.
   */
  readonly paper: PathJson;
  /** Where wires go on: its ends at the left and right side, or else in the middle of the others. */
  readonly terminals: readonly Point[];
}

/**
 * Gives undefined for an unknown name. The map is read at the time of the call, so it may be
 * defined further down.
 */
export const symbolLibrary = {
  find: (name: string): LibrarySymbol | undefined => symbols.get(name),
};

// Parts that enter a circuit are 100 wide, and their wires end in the middle of both sides.

const wire = (...corners: readonly Corner[]): ShapePart => trail(...corners);
/**
 * Runs from the upper left corner to the right, then down and back. That first corner also counts
 * as an end when terminals are sought, so a box starting exactly at a side would add one.
 */
const box = (x0: number, y0: number, x1: number, y1: number): ShapePart =>
  loop([x0, y0], [x1, y0], [x1, y1], [x0, y1]);
const circle = (x: number, y: number, radius: number): ShapePart =>
  loop(...ellipse(x - radius, y - radius, x + radius, y + radius));

/** A curve through control points. */
const curve = (from: Corner, control1: Corner, control2: Corner, to: Corner) => {
  const toPoint = ([x, y]: Corner) => ({ x, y });
  return { p1: toPoint(from), cp: toPoint(control1), cp2: toPoint(control2), p2: toPoint(to) };
};

/** Wires at half the height, up to a part in the middle. */
const wires = (y: number, left: number, right: number): readonly ShapePart[] => [
  wire([0, y], [left, y]),
  wire([right, y], [100, y]),
];

/**
 * Two wires from the left side, at a quarter and three quarters of a height of 60. They stop at x,
 * where the back of the gate is: 20 for a straight back, 26 for the hollow one, whose curve is
 * about that far in at these heights.
 */
const inputs = (x: number) => [wire([0, 15], [x, 15]), wire([0, 45], [x, 45])];
/**
 * Starts at the gate's tip or behind its small circle: nand has a circle around 84 with radius 4,
 * hence 88.
 */
const output = (x: number) => wire([x, 30], [100, 30]);

/**
 * Takes the second and third quarter of the ellipse, its right half. The loop adds the straight
 * edges from x 20 to the middle at 50 and closes the flat back.
 */
const roundGate = (): ShapePart => {
  const [, top, bottom] = ellipse(20, 0, 80, 60);
  return loop([20, 0], top, bottom, [20, 60]);
};
const pointedGate = (): ShapePart =>
  loop(
    curve([18, 0], [48, 0], [68, 8], [82, 30]),
    curve([82, 30], [68, 52], [48, 60], [18, 60]),
    curve([18, 60], [32, 42], [32, 18], [18, 0]),
  );

/** Half circles side by side. */
const coil = (y: number, count: number): ShapePart => {
  // The coil spans 20 to 80 whatever the count, which fits wires ending at these places. With 4
  // arcs each is 15 wide, with 5 it is 12; the height stays 12, so the arcs are mostly halves of
  // ellipses.
  const width = 60 / count;
  return trail(
    ...Array.from({ length: count }, (_, index) => {
      const x = 20 + index * width;
      // The first two quarters lead from the left over the top to the right. Each arc ends where
      // the next begins, so they join without a gap.
      const [up, down] = ellipse(x, y - 12, x + width, y + 12);
      return [up, down];
    }).flat(),
  );
};

/**
 * Shared by the light bulb and the lamp, whose wires end at 30 and 70, on the circle's edge.
 */
const rays = circle(50, 30, 20);
/**
 * How far the lamp's cross reaches from the center in x and y to end on that circle: about 14.14
 * for the radius of 20.
 */
const diagonal = 20 * Math.SQRT1_2;

/**
 * The key is the name a symbol is found by. A wire meant as terminal has to start or end exactly
 * at 0 or at the full width; a corner in the midst of a part doesn't count.
 */
const drawings: Readonly<Record<string, readonly [w: number, h: number, ...ShapePart[]]>> = {
  and: [100, 60, roundGate(), ...inputs(20), output(80)],
  nand: [100, 60, roundGate(), circle(84, 30, 4), ...inputs(20), output(88)],
  or: [100, 60, pointedGate(), ...inputs(26), output(82)],
  nor: [100, 60, pointedGate(), circle(86, 30, 4), ...inputs(26), output(90)],
  xor: [
    100,
    60,
    pointedGate(),
    trail(curve([10, 60], [24, 42], [24, 18], [10, 0])),
    ...inputs(18),
    output(82),
  ],
  inverter: [
    100,
    60,
    loop([20, 2], [76, 30], [20, 58]),
    circle(80, 30, 4),
    wire([0, 30], [20, 30]),
    output(84),
  ],

  "resistor-1": [100, 30, box(20, 3, 80, 27), ...wires(15, 20, 80)],
  "resistor-2": [
    100,
    30,
    wire(
      [0, 15],
      [20, 15],
      [25, 3],
      [35, 27],
      [45, 3],
      [55, 27],
      [65, 3],
      [75, 27],
      [80, 15],
      [100, 15],
    ),
  ],
  "memristor-1": [
    100,
    30,
    box(16, 3, 84, 27),
    wire(
      [0, 15],
      [24, 15],
      [24, 8],
      [37, 8],
      [37, 22],
      [50, 22],
      [50, 8],
      [63, 8],
      [63, 22],
      [76, 22],
      [76, 15],
      [100, 15],
    ),
  ],
  "capacitor-1": [
    100,
    60,
    wire([0, 30], [45, 30]),
    wire([55, 0], [55, 60]),
    wire([45, 0], [45, 60]),
    wire([55, 30], [100, 30]),
  ],
  inductor: [100, 24, coil(14, 4), wire([20, 20], [80, 20]), ...wires(14, 20, 80)],
  "inductor-3": [100, 24, coil(14, 3), ...wires(14, 20, 80)],
  "inductor-5": [100, 24, coil(14, 5), ...wires(14, 20, 80)],
  "monocell-battery": [
    100,
    60,
    wire([0, 30], [45, 30]),
    wire([45, 0], [45, 60]),
    wire([55, 15], [55, 45]),
    wire([55, 30], [100, 30]),
  ],
  "fuse-1": [100, 30, box(20, 3, 80, 27), wire([0, 15], [100, 15])],
  diode: [
    100,
    50,
    loop([32, 3], [68, 25], [32, 47]),
    wire([68, 3], [68, 47]),
    ...wires(25, 32, 68),
  ],

  "2-way-switch": [
    100,
    50,
    circle(27, 25, 3),
    circle(73, 8, 3),
    circle(73, 42, 3),
    wire([0, 25], [24, 25]),
    wire([30, 24], [70, 9]),
    wire([76, 8], [100, 8]),
    wire([76, 42], [100, 42]),
  ],
  "simple-switch": [
    100,
    40,
    circle(27, 20, 3),
    circle(73, 20, 3),
    wire([30, 19], [70, 2]),
    ...wires(20, 24, 76),
  ],
  "stay-put": [100, 40, circle(70, 14, 6), wire([30, 20], [66, 2]), ...wires(20, 30, 70)],
  contact: [100, 50, wire([38, 5], [38, 45]), wire([62, 5], [62, 45]), ...wires(25, 38, 62)],
  "not-contact": [
    100,
    50,
    wire([38, 5], [38, 45]),
    wire([62, 5], [62, 45]),
    wire([30, 45], [70, 5]),
    ...wires(25, 38, 62),
  ],
  "output-1": [
    100,
    50,
    trail(curve([42, 5], [30, 17], [30, 33], [42, 45])),
    trail(curve([58, 5], [70, 17], [70, 33], [58, 45])),
    ...wires(25, 33, 67),
  ],
  "output-2": [100, 50, circle(50, 25, 20), ...wires(25, 30, 70)],

  "light-bulb": [
    100,
    60,
    rays,
    trail([30, 30], curve([42, 30], [42, 14], [58, 14], [58, 30]), [70, 30]),
    ...wires(30, 30, 70),
  ],
  lamp: [
    100,
    60,
    rays,
    wire([50 - diagonal, 30 - diagonal], [50 + diagonal, 30 + diagonal]),
    wire([50 - diagonal, 30 + diagonal], [50 + diagonal, 30 - diagonal]),
    ...wires(30, 30, 70),
  ],
  loudspeaker: [
    70,
    70,
    box(15, 20, 35, 50),
    loop([35, 20], [60, 2], [60, 68], [35, 50]),
    wire([0, 27], [15, 27]),
    wire([0, 43], [15, 43]),
  ],
  headphones: [
    70,
    60,
    box(2, 30, 14, 56),
    box(56, 30, 68, 56),
    trail(curve([8, 30], [8, -8], [62, -8], [62, 30])),
  ],
  "aerial---antenna-1": [60, 80, wire([30, 80], [30, 0]), wire([2, 0], [30, 35], [58, 0])],
  "signal-ground": [60, 50, wire([30, 0], [30, 20]), loop([5, 20], [55, 20], [30, 48])],

  "pulse-1": [80, 40, wire([0, 38], [25, 38], [25, 2], [55, 2], [55, 38], [80, 38])],
  "pulse-2": [80, 40, wire([0, 2], [25, 2], [25, 38], [55, 38], [55, 2], [80, 2])],
  sawtooth: [80, 40, wire([0, 38], [38, 2], [38, 38], [76, 2], [76, 38])],
  "sine-wave": [
    80,
    40,
    trail(
      curve([0, 20], [14.6, -5], [25.4, -5], [40, 20]),
      curve([40, 20], [54.6, 45], [65.4, 45], [80, 20]),
    ),
  ],
  "square-wave": [
    80,
    40,
    wire([0, 38], [0, 2], [20, 2], [20, 38], [40, 38], [40, 2], [60, 2], [60, 38], [80, 38]),
  ],
  "slow-square-wave": [
    80,
    40,
    wire([0, 38], [8, 2], [30, 2], [38, 38], [48, 38], [56, 2], [78, 2]),
  ],
};

/**
 * A map rather than the plain record, so that a name such as "toString" isn't found through the
 * object's prototype.
 */
const symbols: ReadonlyMap<string, LibrarySymbol> = new Map(
  Object.entries(drawings).map(([name, [w, h, ...parts]]) => [
    name,
    { name, w, h, paper: toPath(parts), terminals: findTerminals(parts, w, h) },
  ]),
);

/**
 * For resistor-1 the ends include (20, 3), (0, 15), (20, 15), (80, 15) and (100, 15), of which (0,
 * 15) and (100, 15) remain. Ends at the top or bottom count only if none is at a side:
 * signal-ground has just (30, 0). The headphones match neither rule and get an empty list.
 */
function findTerminals(parts: readonly ShapePart[], w: number, h: number): readonly Point[] {
  // A part without lines has no ends; the filter drops the undefined ones.
  const ends = parts.flatMap(({ lines }) =>
    [lines[0]?.p1, lines.at(-1)?.p2].filter((end) => end !== undefined),
  );
  // Compared exactly, without tolerance, so the table's coordinates mustn't be off by a fraction.
  const atSides = ends.filter(({ x }) => x === 0 || x === w);
  return atSides.length > 0
    ? atSides
    : ends.filter(({ x, y }) => x === w / 2 && (y === 0 || y === h));
}

/**
 * Each part becomes a path of its own before they are joined, so no line connects one part to the
 * next.
 */
function toPath(parts: readonly ShapePart[]): PathJson {
  const paths = parts.map(({ lines }) => genericPaths.fromGenericLines(lines));
  return genericPaths.compoundPath(paths);
}
