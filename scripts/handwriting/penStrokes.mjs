// Drawings as strokes of a pen, in a field of nine by nine.

/** @typedef {{ x: number, y: number }} Point */
/** @typedef {Point[][]} Drawing */

/**
 * Strokes separated by blanks, points as two digits, x and y, from 0 to 9 with y downwards; "-" joins
 * two points by a straight line, "~" by a curve through its neighbours.
 * @param {string} text @returns {Drawing}
 */
export function draw(text) {
  return text.split(" ").map((stroke) => {
    const points = [...stroke.matchAll(/(\d)(\d)/g)].map(([, x, y]) => ({
      x: Number(x),
      y: Number(y),
    }));
    const joints = [...stroke.matchAll(/[-~]/g)].map(([joint]) => joint);
    const first = /** @type {Point} */ (points[0]);
    /** @type {Point[]} */
    const line = [first];
    for (let i = 0; i + 1 < points.length; i++) {
      const from = /** @type {Point} */ (points[i]);
      const to = /** @type {Point} */ (points[i + 1]);
      const isCurve = joints[i] === "~";
      const before = isCurve && joints[i - 1] === "~" ? points[i - 1] : undefined;
      const after = isCurve && joints[i + 1] === "~" ? points[i + 2] : undefined;
      for (let step = 1; step <= 8; step++) {
        line.push(isCurve ? curve(before, from, to, after, step / 8) : mix(from, to, step / 8));
      }
    }
    return line;
  });
}

/** @param {Point} a @param {Point} b @param {number} t */
const mix = (a, b, t) => ({ x: a.x + (b.x - a.x) * t, y: a.y + (b.y - a.y) * t });

/** The curve of Catmull and Rom; at an end it takes the bend of its only neighbour.
 * @param {Point | undefined} p0 @param {Point} p1 @param {Point} p2 @param {Point | undefined} p3
 * @param {number} t @returns {Point} */
function curve(p0, p1, p2, p3, t) {
  const before = p0 ?? (p3 ? reflect(p1, p2, p3) : mix(p2, p1, 2));
  const after = p3 ?? (p0 ? reflect(p2, p1, p0) : mix(p1, p2, 2));
  /** @param {"x" | "y"} key */
  const along = (key) => {
    const [a, b, c, d] = [before[key], p1[key], p2[key], after[key]];
    return (
      b +
      ((c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * (b - c) + d - a) * t * t * t) / 2
    );
  };
  return { x: along("x"), y: along("y") };
}

/** The point before `near` for a curve that bends evenly from there over `far` to `next`.
 * @param {Point} near @param {Point} far @param {Point} next */
const reflect = (near, far, next) => ({
  x: near.x - (far.x - near.x) + (next.x - far.x - (far.x - near.x)) / 2,
  y: near.y - (far.y - near.y) + (next.y - far.y - (far.y - near.y)) / 2,
});

/** @param {Drawing} drawing @param {(point: Point) => Point} place @returns {Drawing} */
const change = (drawing, place) => drawing.map((stroke) => stroke.map(place));
/** @param {Drawing} drawing */
export const mirror = (drawing) => change(drawing, ({ x, y }) => ({ x: 9 - x, y }));
/** @param {Drawing} drawing */
export const flip = (drawing) => change(drawing, ({ x, y }) => ({ x, y: 9 - y }));
/** Clockwise. @param {Drawing} drawing @param {number} degrees */
export const turn = (drawing, degrees) => {
  const angle = (degrees / 180) * Math.PI;
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  return change(drawing, ({ x, y }) => ({
    x: 4.5 + (x - 4.5) * cos - (y - 4.5) * sin,
    y: 4.5 + (x - 4.5) * sin + (y - 4.5) * cos,
  }));
};
/** Squeezed into a part of the field.
 * @param {Drawing} drawing @param {number} left @param {number} top @param {number} right
 * @param {number} bottom */
export const squeeze = (drawing, left, top, right, bottom) =>
  change(drawing, ({ x, y }) => ({
    x: left + (x / 9) * (right - left),
    y: top + (y / 9) * (bottom - top),
  }));
/** @param {number} x @param {number} y @param {number} radius @returns {Drawing} */
export const circle = (x, y, radius) => [
  Array.from({ length: 33 }, (_, i) => {
    const angle = (i / 32) * 2 * Math.PI - 1.6;
    return { x: x + radius * Math.cos(angle), y: y + radius * Math.sin(angle) };
  }),
];
/** A mark of the pen. @param {number} x @param {number} y @returns {Drawing} */
export const dot = (x, y) => [
  [
    { x, y },
    { x: x + 0.3, y: y + 0.3 },
  ],
];
