/** In units of half the distance between the charges: the positive one is at (−1, 0). */
export type FieldPoint = readonly [x: number, y: number];

const chargeRadius = 0.27;
const stepLength = 0.025;
const mostSteps = 700;
/** How far a simplified line may lie beside the traced one. */
const tolerance = 0.003;

/**
 * The field line that leaves the positive charge of a dipole at an angle. One that leaves the view
 * has a partner, which comes in from the other side and ends at the negative charge.
 */
export function traceElectricFieldLines(angle: number): readonly (readonly FieldPoint[])[] {
  const line = simplify(trace(angle));
  const [x, y] = line.at(-1) as FieldPoint;
  if (Math.hypot(x - 1, y) <= 0.35) return [line];
  return [line, line.map(([x, y]): FieldPoint => [-x, y]).reverse()];
}

function trace(angle: number): readonly FieldPoint[] {
  let point: FieldPoint = [chargeRadius * Math.cos(angle) - 1, chargeRadius * Math.sin(angle)];
  const line: FieldPoint[] = [];
  for (let step = 0; step < mostSteps; step++) {
    const next = advance(point);
    const [x, y] = next;
    const isOutside = Math.abs(x) > 2.65 || Math.abs(y) > 1.65;
    if (isOutside || Math.hypot(x - 1, y) < chargeRadius) break;
    point = next;
    if (step % 3 === 0) line.push(point);
  }
  if (line.at(-1) !== point) line.push(point);
  return line;
}

/** A step along the field by the classical Runge–Kutta method. */
function advance(point: FieldPoint): FieldPoint {
  const move = ([dx, dy]: FieldPoint, by: number): FieldPoint => [
    point[0] + dx * by,
    point[1] + dy * by,
  ];
  const k1 = getDirection(point);
  const k2 = getDirection(move(k1, stepLength / 2));
  const k3 = getDirection(move(k2, stepLength / 2));
  const k4 = getDirection(move(k3, stepLength));
  const mean = (axis: 0 | 1) => (k1[axis] + 2 * k2[axis] + 2 * k3[axis] + k4[axis]) / 6;
  return move([mean(0), mean(1)], stepLength);
}

function getDirection([x, y]: FieldPoint): FieldPoint {
  const positive = Math.hypot(x + 1, y) ** 3;
  const negative = Math.hypot(x - 1, y) ** 3;
  const [fieldX, fieldY] = [(x + 1) / positive - (x - 1) / negative, y / positive - y / negative];
  const strength = Math.hypot(fieldX, fieldY);
  return [fieldX / strength, fieldY / strength];
}

/** Keeps the point that is farthest from the straight way, until all others are near enough. */
function simplify(line: readonly FieldPoint[]): readonly FieldPoint[] {
  const [first, last] = [line[0], line.at(-1)];
  if (!first || !last || line.length <= 2) return line;
  const distances = line.map((point) => getDistance(point, first, last));
  const farthest = Math.max(...distances);
  if (farthest <= tolerance) return [first, last];
  const split = distances.indexOf(farthest);
  return [...simplify(line.slice(0, split + 1)), ...simplify(line.slice(split)).slice(1)];
}

/** From the segment between two points. */
function getDistance([x, y]: FieldPoint, [x0, y0]: FieldPoint, [x1, y1]: FieldPoint): number {
  const [dx, dy] = [x1 - x0, y1 - y0];
  const part = ((x - x0) * dx + (y - y0) * dy) / (dx * dx + dy * dy || 1);
  const nearest = Math.min(1, Math.max(0, part));
  return Math.hypot(x - x0 - nearest * dx, y - y0 - nearest * dy);
}
