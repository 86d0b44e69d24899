// Drawings as strokes of a pen, in a field of nine by nine.

/** @typedef {{ x: number, y: number }} Point */
/** @typedef {Point[][]} Drawing */

/**
 * Strokes are separated by blanks. A point is two digits, x and y, from 0 to 9 with y downwards; "-"
 * joins two by a straight line, "~" by a curve through its neighbours. One alone is a dot, and an "o"
 * before a point and a digit a circle with that radius.
 * @param {string} text @returns {Drawing}
 */
export const draw = (text) => text.split(" ").map(drawStroke);

/** @param {string} text @returns {Point[]} */
function drawStroke(text) {
  const points = [...text.matchAll(/(\d)(\d)/g)].map(([, x, y]) => ({
    x: Number(x),
    y: Number(y),
  }));
  const [first = { x: 0, y: 0 }, ...others] = points;
  if (text.startsWith("o")) return drawCircle(first, Number(text.at(-1)));
  if (others.length === 0) return [first, { x: first.x + 0.3, y: first.y + 0.3 }];
  const joints = text.replace(/\d/g, "");
  const line = [first];
  others.forEach((to, i) => {
    const from = /** @type {Point} */ (points[i]);
    const isCurve = joints[i] === "~";
    const before = isCurve && joints[i - 1] === "~" ? points[i - 1] : undefined;
    const after = isCurve && joints[i + 1] === "~" ? points[i + 2] : undefined;
    for (let step = 1; step <= 8; step++) {
      line.push(isCurve ? curve(before, from, to, after, step / 8) : mix(from, to, step / 8));
    }
  });
  return line;
}

/** @param {Point} center @param {number} radius */
const drawCircle = (center, radius) =>
  Array.from({ length: 33 }, (_, i) => {
    const angle = (i / 32) * 2 * Math.PI - 1.6;
    return { x: center.x + radius * Math.cos(angle), y: center.y + radius * Math.sin(angle) };
  });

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

/** @param {Drawing} drawing @returns {Drawing} */
export const mirror = (drawing) =>
  drawing.map((stroke) => stroke.map(({ x, y }) => ({ x: 9 - x, y })));
