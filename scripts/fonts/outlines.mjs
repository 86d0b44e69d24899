// Operations on glyph outlines in font units, y up. The axis is 0 for x and 1 for y.
import opentype from "opentype.js";

/** @import { Path, PathCommand } from "opentype.js" */
/** @typedef {[number, number]} Point */
/** @typedef {{ from: Point, to: Point, controls: Point[] }} Segment */

/** The outline scaled about the origin, then moved.
 * @param {Path} path
 * @param {{ scaleX?: number, scaleY?: number, dx?: number, dy?: number }} change */
export function transformed(path, { scaleX = 1, scaleY = 1, dx = 0, dy = 0 }) {
  const result = new opentype.Path();
  result.commands = path.commands.map((command) => {
    const moved = { ...command };
    for (const key of /** @type {const} */ (["x", "x1", "x2"])) {
      if (moved[key] !== undefined) moved[key] = moved[key] * scaleX + dx;
    }
    for (const key of /** @type {const} */ (["y", "y1", "y2"])) {
      if (moved[key] !== undefined) moved[key] = moved[key] * scaleY + dy;
    }
    return moved;
  });
  return result;
}

/** The points of a drawing command, its end point last.
 * @param {PathCommand} command
 * @returns {Point[]} */
export function commandPoints(command) {
  /** @type {[number | undefined, number | undefined][]} */
  const pairs = [
    [command.x1, command.y1],
    [command.x2, command.y2],
    [command.x, command.y],
  ];
  return /** @type {Point[]} */ (pairs.filter(([x]) => x !== undefined));
}

/** The widest stretch of the axis without a point of the outline: an arrow's shaft.
 * @param {Path} path
 * @param {0 | 1} axis
 * @returns {[start: number, end: number]} */
export function shaftOf(path, axis) {
  const stops = [...new Set(path.commands.flatMap(commandPoints).map((point) => point[axis]))].sort(
    (a, b) => a - b,
  );
  let [start, end] = [0, 0];
  for (const [index, stop] of stops.entries()) {
    const previous = stops[index - 1] ?? stop;
    if (stop - previous > end - start) [start, end] = [previous, stop];
  }
  return [start, end];
}

/** The middle of the shaft.
 * @param {Path} path
 * @param {0 | 1} axis */
export function shaftCut(path, axis) {
  const [start, end] = shaftOf(path, axis);
  return (start + end) / 2;
}

/** What lies below (side -1) or above (side 1) the cut, its cut edge drawn out to `edge`.
 * @param {Path} path
 * @param {0 | 1} axis
 * @param {number} cut
 * @param {-1 | 1} side
 * @param {number} edge */
export function endPiece(path, axis, cut, side, edge) {
  const result = new opentype.Path();
  const isKept = (/** @type {Point} */ point) => (point[axis] - cut) * side > 0;
  for (const contour of contours(path)) {
    /** Segments that lie on the kept side, and the straight ones that a cut left shorter.
     * @type {Segment[]} */
    const kept = [];
    for (const segment of contour) {
      const [fromKept, toKept] = [isKept(segment.from), isKept(segment.to)];
      if (fromKept && toKept) kept.push(segment);
      else if (fromKept !== toKept) {
        if (segment.controls.length) throw new Error("A curve crosses the shaft");
        const crossing = crossingPoint(segment, axis, cut);
        crossing[axis] = edge;
        kept.push(fromKept ? { ...segment, to: crossing } : { ...segment, from: crossing });
      }
    }
    addContour(result, kept);
  }
  return result;
}

/** The cross-section at the cut, drawn out along the axis.
 * @param {Path} path
 * @param {0 | 1} axis
 * @param {number} cut
 * @param {number} start
 * @param {number} end */
export function shaftPiece(path, axis, cut, start, end) {
  const crossings = contours(path)
    .flat()
    .filter((segment) => (segment.from[axis] - cut) * (segment.to[axis] - cut) < 0)
    .map((segment) => crossingPoint(segment, axis, cut)[1 - axis] ?? 0)
    .sort((a, b) => a - b);
  const result = new opentype.Path();
  for (let index = 0; index + 1 < crossings.length; index += 2) {
    const [low = 0, high = 0] = crossings.slice(index, index + 2);
    if (axis === 0) addRectangle(result, start, low, end, high);
    else addRectangle(result, low, start, high, end);
  }
  return result;
}

/** @param {Path} path @param {number} x1 @param {number} y1 @param {number} x2 @param {number} y2 */
export function addRectangle(path, x1, y1, x2, y2) {
  path.moveTo(x1, y1);
  path.lineTo(x2, y1);
  path.lineTo(x2, y2);
  path.lineTo(x1, y2);
  path.close();
}

/** Contours as closed lists of segments.
 * @param {Path} path */
function contours(path) {
  /** @type {Segment[][]} */
  const result = [];
  /** @type {Segment[]} */
  let contour = [];
  /** @type {Point} */
  let at = [0, 0];
  for (const command of path.commands) {
    if (command.type === "Z") continue;
    const points = commandPoints(command);
    const to = /** @type {Point} */ (points.pop());
    if (command.type === "M") {
      contour = [];
      result.push(contour);
    } else contour.push({ from: at, to, controls: points });
    at = to;
  }
  for (const segments of result) {
    const [first, last] = [segments[0], segments.at(-1)];
    if (first && last && (first.from[0] !== last.to[0] || first.from[1] !== last.to[1])) {
      segments.push({ from: last.to, to: first.from, controls: [] });
    }
  }
  return result.filter((segments) => segments.length > 0);
}

/** @param {Segment} segment @param {0 | 1} axis @param {number} cut @returns {Point} */
function crossingPoint({ from, to }, axis, cut) {
  const share = (cut - from[axis]) / (to[axis] - from[axis]);
  return [from[0] + share * (to[0] - from[0]), from[1] + share * (to[1] - from[1])];
}

/** Gaps between neighbouring segments become straight lines.
 * @param {Path} path @param {Segment[]} segments */
function addContour(path, segments) {
  const [first] = segments;
  if (!first) return;
  path.moveTo(...first.from);
  let at = first.from;
  for (const { from, to, controls } of segments) {
    if (from[0] !== at[0] || from[1] !== at[1]) path.lineTo(...from);
    const [one, two] = controls;
    if (one && two) path.curveTo(...one, ...two, ...to);
    else if (one) path.quadTo(...one, ...to);
    else path.lineTo(...to);
    at = to;
  }
  path.close();
}
