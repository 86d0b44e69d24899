/** How near to zero a root must be, as a part of the difference between the ends. */
const rootPrecision = 1e-3;
/** A straight line through both ends mostly meets the root; if not, the interval is halved. */
const maxGuesses = 3;
const maxSteps = 40;

/**
 * Where a function is zero between two values of different sign. At a pole or a step it changes its
 * sign, too, without ever coming near zero.
 */
export function findRoot(
  compute: (at: number) => number,
  from: number,
  to: number,
  fromValue: number,
  toValue: number,
): number | undefined {
  const precision = Math.abs(toValue - fromValue) * rootPrecision;
  let low = { at: from, value: fromValue };
  let high = { at: to, value: toValue };
  for (let step = 0; step < maxSteps; step++) {
    const guess = low.at - (low.value * (high.at - low.at)) / (high.value - low.value);
    const at = step < maxGuesses && Number.isFinite(guess) ? guess : (low.at + high.at) / 2;
    const value = compute(at);
    if (Math.abs(value) <= precision) return at;
    if (value > 0 === low.value > 0) low = { at, value };
    else high = { at, value };
  }
  return undefined;
}
