// Makes a new drawing out of a drawing: what another hand, another mood and another mouse would have
// made of it, as the strokes that the canvas of the Drawing tab reports.
/** @import { Drawing, Point } from "./penStrokes.mjs" */
/** @typedef {{ x: number, y: number, time: number }[]} Stroke */

/** Numbers from 0 to 1 that are the same for the same seed.
 * @param {number} seed */
export function createRandom(seed) {
  let state = seed >>> 0;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let t = Math.imul(state ^ (state >>> 15), 1 | state);
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t;
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
  };
}

/** @param {Drawing} drawing @param {() => number} random
 * @param {number} roughness 1 for a usual hand @returns {Stroke[]} */
export function distort(drawing, random, roughness) {
  /** Around 0, mostly within the width. @param {number} width */
  const vary = (width) => (random() + random() + random() - 1.5) * width * roughness;
  let strokes = drawing
    .map((stroke) => beginElsewhere(stroke, random))
    .map((stroke) => moveStroke(bend(stroke, vary), vary));
  strokes = shuffle(strokes, random).map((stroke) =>
    random() < 0.3 ? stroke.toReversed() : stroke,
  );
  strokes = keepPenDown(strokes, random);
  const place = slant(random, vary);
  let time = 1_000_000;
  return strokes.map((stroke) => {
    const timed = moveInTime(stroke.map(place), time, random, vary);
    time = /** @type {{ time: number }} */ (timed.at(-1)).time + 100 + random() * 400;
    return timed;
  });
}

/** @typedef {(width: number) => number} Vary */

/** A closed line can begin anywhere. @param {Point[]} stroke @param {() => number} random */
function beginElsewhere(stroke, random) {
  const [start, end] = [/** @type {Point} */ (stroke[0]), /** @type {Point} */ (stroke.at(-1))];
  const isClosed = stroke.length > 8 && Math.hypot(end.x - start.x, end.y - start.y) < 0.7;
  if (!isClosed || random() < 0.4) return stroke;
  const cut = Math.floor(random() * (stroke.length - 1));
  return [...stroke.slice(cut), ...stroke.slice(1, cut + 1)];
}

/** Waves along both axes, so that straight lines bow and circles dent.
 * @param {Point[]} stroke @param {Vary} vary @returns {Point[]} */
function bend(stroke, vary) {
  const waves = [0.35, 0.7].map((pace) => ({
    pace: pace + vary(0.2),
    x: vary(0.63),
    y: vary(0.63),
    phaseX: vary(6),
    phaseY: vary(6),
  }));
  return stroke.map(({ x, y }) => {
    let [dx, dy] = [0, 0];
    for (const wave of waves) {
      dx += wave.x * Math.sin(y * wave.pace + x * 0.2 + wave.phaseX);
      dy += wave.y * Math.sin(x * wave.pace + y * 0.2 + wave.phaseY);
    }
    return { x: x + dx, y: y + dy };
  });
}

/** Every part lands a little beside its place, larger or smaller.
 * @param {Point[]} stroke @param {Vary} vary */
function moveStroke(stroke, vary) {
  const [dx, dy, scaleX, scaleY] = [vary(0.7), vary(0.7), 1 + vary(0.15), 1 + vary(0.15)];
  const middle = /** @type {Point} */ (stroke[stroke.length >> 1]);
  return stroke.map(({ x, y }) => ({
    x: middle.x + (x - middle.x) * scaleX + dx,
    y: middle.y + (y - middle.y) * scaleY + dy,
  }));
}

/** @template T @param {T[]} items @param {() => number} random */
function shuffle(items, random) {
  if (random() < 0.5) return items;
  return items
    .map((item) => ({ item, rank: random() }))
    .sort((a, b) => a.rank - b.rank)
    .map(({ item }) => item);
}

/** Many don't lift the pen between two parts that nearly meet.
 * @param {Point[][]} strokes @param {() => number} random */
function keepPenDown(strokes, random) {
  /** @type {Point[][]} */
  const result = [];
  for (const stroke of strokes) {
    const last = result.at(-1);
    const end = last?.at(-1);
    const start = /** @type {Point} */ (stroke[0]);
    const isNear = end && Math.hypot(start.x - end.x, start.y - end.y) < 2.5;
    if (last && isNear && random() < 0.35) last.push(...stroke);
    else result.push([...stroke]);
  }
  return result;
}

/** The whole drawing turned, slanted, stretched and put somewhere on the canvas.
 * @param {() => number} random @param {Vary} vary @returns {(point: Point) => Point} */
function slant(random, vary) {
  const angle = vary(0.22);
  const [cos, sin, lean] = [Math.cos(angle), Math.sin(angle), vary(0.3)];
  const size = 4 + random() * 7;
  const [scaleX, scaleY] = [size * Math.exp(vary(0.5)), size * Math.exp(vary(0.5))];
  const [left, top] = [20 + random() * 80, random() * 20];
  return ({ x, y }) => {
    const [a, b] = [(x - y * lean) * scaleX, y * scaleY];
    return { x: left + a * cos - b * sin, y: top + a * sin + b * cos };
  };
}

/** The pointer at the moments when events come: slower at the ends, in whole pixels, a bit shaky.
 * @param {Point[]} stroke @param {number} start @param {() => number} random @param {Vary} vary */
function moveInTime(stroke, start, random, vary) {
  /** @type {number[]} */
  const way = [0];
  for (let i = 1; i < stroke.length; i++) {
    const [a, b] = [/** @type {Point} */ (stroke[i - 1]), /** @type {Point} */ (stroke[i])];
    way.push(/** @type {number} */ (way[i - 1]) + Math.hypot(b.x - a.x, b.y - a.y));
  }
  const length = /** @type {number} */ (way.at(-1));
  const count = Math.max(2, Math.round((length / (2 + random() * 7)) * (0.7 + random())));
  const [hesitation, interval] = [random(), 8 + random() * 9];
  let next = 1;
  return Array.from({ length: count }, (_, i) => {
    const part = i / (count - 1);
    const eased = part + hesitation * (part * part * (3 - 2 * part) - part);
    const target = eased * length;
    while (next < way.length - 1 && /** @type {number} */ (way[next]) < target) next++;
    const [a, b] = [/** @type {Point} */ (stroke[next - 1]), /** @type {Point} */ (stroke[next])];
    const [from, to] = [/** @type {number} */ (way[next - 1]), /** @type {number} */ (way[next])];
    const share = to > from ? (target - from) / (to - from) : 0;
    return {
      x: Math.round(a.x + (b.x - a.x) * share + vary(0.6)),
      y: Math.round(a.y + (b.y - a.y) * share + vary(0.6)),
      time: Math.round(start + i * interval),
    };
  });
}
