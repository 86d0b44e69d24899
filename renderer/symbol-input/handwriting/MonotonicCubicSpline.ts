/** A smooth curve through the given values that never swings beyond them (Fritsch and Carlson). */
export class MonotonicCubicSpline {
  private readonly knots: readonly number[];
  private readonly values: readonly number[];
  private readonly tangents: readonly number[];

  /** At least two knots, each above the one before it. */
  constructor(knots: readonly number[], values: readonly number[]) {
    this.knots = [...knots];
    this.values = [...values];
    this.tangents = computeTangents(knots, values);
  }

  /** Behind the last knot its piece goes on; before the first knot there is nothing. */
  interpolate(t: number): number {
    const { knots, tangents, values } = this;
    let i = knots.length - 2;
    while (i >= 0 && !((knots[i] as number) <= t)) i--;
    const start = knots[i] as number;
    const h = (knots[i + 1] as number) - start;
    if (h === 0) throw new Error("error h is zero");
    const s = (t - start) / h;
    const s2 = s * s;
    const s3 = s2 * s;
    const result =
      (2 * s3 - 3 * s2 + 1) * (values[i] as number) +
      (s3 - 2 * s2 + s) * h * (tangents[i] as number) +
      (-2 * s3 + 3 * s2) * (values[i + 1] as number) +
      (s3 - s2) * h * (tangents[i + 1] as number);
    if (!Number.isNaN(result)) return result;
    console.error("The curve has no value at", t);
    throw new Error("error");
  }
}

function computeTangents(knots: readonly number[], values: readonly number[]): readonly number[] {
  const slopes: number[] = [];
  for (let i = 0; i + 1 < knots.length; i++) {
    const rise = (values[i + 1] as number) - (values[i] as number);
    slopes.push(rise / ((knots[i + 1] as number) - (knots[i] as number)));
  }
  const tangents = knots.map((_, i) => {
    const before = slopes[i - 1] ?? (slopes[i] as number);
    return (before + (slopes[i] ?? before)) / 2;
  });
  slopes.forEach((slope, i) => {
    if (slope === 0) tangents[i] = tangents[i + 1] = 0;
  });
  // All ratios are taken before any tangent is shortened.
  const ratios = slopes.map((slope, i) => ({
    alpha: (tangents[i] as number) / slope,
    beta: (tangents[i + 1] as number) / slope,
  }));
  slopes.forEach((slope, i) => {
    const { alpha, beta } = ratios[i] as { alpha: number; beta: number };
    const square = alpha ** 2 + beta ** 2;
    if (!(square > 9)) return;
    const scale = (3 / Math.sqrt(square)) * slope;
    tangents[i] = scale * alpha;
    tangents[i + 1] = scale * beta;
  });
  return tangents;
}
