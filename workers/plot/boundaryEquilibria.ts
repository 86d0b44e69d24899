/*
 * Finds the directions in which a flow far from the origin moves straight in or out. The turning
 * is sampled round a large circle, and the power with which it grows is estimated from a second
 * circle and divided out. Sign changes and near stops become candidates, which are grouped,
 * refined by halving and freed of duplicates. Angles wrap around throughout, so a result may be
 * slightly negative.
 */
import type { FlowField } from "./phasePlane.ts";

/**
 * Half a degree apart.
 */
const directions = 720;
const turn = 2 * Math.PI;
/**
 * In radians, about 11 degrees. Candidates nearer than this are treated as one rest, and refined
 * rests nearer than `distinctAngle` as duplicates.
 */
const clusterAngle = 0.2;
const distinctAngle = 0.15;

/** How fast the flow turns about the origin, at a place far out. */
export function getTurning(field: FlowField, angle: number, radius: number): number {
  const x = Math.cos(angle);
  const y = Math.sin(angle);
  const flow = field({ x: x * radius, y: y * radius });
  // The part of the flow across the direction, positive when counterclockwise. For x' = y, y' = -x
  // at angle 0 it is minus the radius.
  return x * flow.y - y * flow.x;
}

/** The directions, in radians, in which the flow at infinity doesn't turn. */
export function findBoundaryEquilibria(field: FlowField, radius: number): readonly number[] {
  const angles = Array.from({ length: directions }, (_, index) => (index * turn) / directions);
  const far = angles.map((angle) => getTurning(field, angle, radius));
  // A tenth of the radius, so that the ratio of far to near is 10 to the power of the degree.
  const near = angles.map((angle) => getTurning(field, angle, radius / 10));
  const scale = radius ** findDegree(near, far);
  const found: number[] = [];
  for (const cluster of clusterAngles(findCandidates(angles, far, scale))) {
    const angle = refineBoundaryAngle(field, findMiddle(cluster), radius, scale);
    if (!found.some((other) => distance(other, angle) < distinctAngle)) found.push(angle);
  }
  return found;
}

/** With which power of the radius the flow grows. */
function findDegree(near: readonly number[], far: readonly number[]): number {
  let growth = 1;
  for (const [index, value] of near.entries()) {
    if (Math.abs(value) <= 1e-10) continue;
    const ratio = Math.abs((far[index] as number) / value);
    // The largest ratio wins: 1000 means degree 3. Huge ratios and NaN are passed over.
    if (ratio > growth && ratio < 1e10) growth = ratio;
  }
  return Math.max(1, Math.round(Math.log10(growth)));
}

/** Where the turning changes its direction, or nearly stops. */
function findCandidates(
  angles: readonly number[],
  turnings: readonly number[],
  scale: number,
): readonly number[] {
  const sizes = turnings.map((value) => Math.abs(value / scale));
  // Relative to the strongest turning. If the flow turns nowhere, this is 0 and no direction
  // qualifies.
  const threshold = 1e-4 * Math.max(...sizes);
  const at = (list: readonly number[], index: number) =>
    list[(index + directions) % directions] as number;
  return angles.flatMap((angle, index) => {
    const size = at(sizes, index);
    const next = at(sizes, index + 1);
    if (Math.sign(at(turnings, index)) * Math.sign(at(turnings, index + 1)) < 0) {
      // Places the zero on a straight line between both samples: sizes 1 and 3 put it a quarter of
      // the way along.
      return [angle + ((size / (size + next)) * turn) / directions];
    }
    // Catches a turning that touches zero without changing its sign, and one that is exactly zero
    // at a sample, where the product of signs is 0.
    return size < threshold && size <= at(sizes, index - 1) && size <= next ? [angle] : [];
  });
}

function clusterAngles(angles: readonly number[]): readonly (readonly number[])[] {
  const clusters: number[][] = [];
  for (const angle of angles) {
    // One near member is enough, so a group can grow wider than the limit: 0, 0.15 and 0.3 form
    // one.
    const cluster = clusters.find((members) =>
      members.some((member) => distance(member, angle) < clusterAngle),
    );
    if (cluster) cluster.push(angle);
    else clusters.push([angle]);
  }
  return clusters;
}

/** Along the circle. */
function distance(a: number, b: number): number {
  const difference = Math.abs(a - b) % turn;
  // The shorter way round: 0.1 and 6.2 are about 0.18 apart, not 6.1.
  return Math.min(difference, turn - difference);
}

/** Counted from the first member, so that a cluster on both sides of angle 0 has its middle there. */
function findMiddle([first = 0, ...others]: readonly number[]): number {
  // For 0.05 and 6.2 the offsets are 0 and about -0.13, so the middle is near -0.02.
  const offsets = [0, ...others.map((angle) => signedDistance(first, angle))];
  return first + (Math.min(...offsets) + Math.max(...offsets)) / 2;
}

function signedDistance(from: number, to: number): number {
  const difference = (to - from) % turn;
  if (difference > Math.PI) return difference - turn;
  return difference < -Math.PI ? difference + turn : difference;
}

function refineBoundaryAngle(
  field: FlowField,
  angle: number,
  radius: number,
  scale: number,
): number {
  const measure = (at: number) => getTurning(field, at, radius) / scale;
  // Tries 2 degrees to each side, then 5. If the sign is the same on both sides, there is nothing
  // to halve and the angle stays as it was.
  const halfWidth = [Math.PI / 90, Math.PI / 36].find(
    (width) => measure(angle - width) * measure(angle + width) <= 0,
  );
  if (halfWidth === undefined) return angle;
  let low = angle - halfWidth;
  let high = angle + halfWidth;
  const isLowPositive = measure(low) > 0;
  for (let step = 0; step < 30; step++) {
    const middle = (low + high) / 2;
    const value = measure(middle);
    if (Math.abs(value) < 1e-12) return middle;
    // Keeps the zero between `low` and `high`, as `low` retains the sign it began with. Thirty
    // halvings leave less than 1e-9 radians.
    if (value > 0 === isLowPositive) low = middle;
    else high = middle;
  }
  return (low + high) / 2;
}
