/** Coefficients from the constant upwards: [c, b, a] is a·t² + b·t + c. */
export type Polynomial = readonly number[];

export const evaluate = (polynomial: Polynomial, t: number): number =>
  polynomial.reduceRight((sum, coefficient) => sum * t + coefficient, 0);

export const derivative = (polynomial: Polynomial): Polynomial =>
  polynomial.slice(1).map((coefficient, index) => coefficient * (index + 1));

export const sum = (a: Polynomial, b: Polynomial): Polynomial =>
  Array.from({ length: Math.max(a.length, b.length) }, (_, at) => (a[at] ?? 0) + (b[at] ?? 0));

export const scale = (polynomial: Polynomial, factor: number): Polynomial =>
  polynomial.map((coefficient) => coefficient * factor);

export function product(a: Polynomial, b: Polynomial): Polynomial {
  const result = new Array<number>(a.length + b.length - 1).fill(0);
  a.forEach((left, i) => {
    b.forEach((right, j) => {
      result[i + j] = (result[i + j] as number) + left * right;
    });
  });
  return result;
}

/**
 * The roots between two numbers, in order. Between two neighbouring extremes there is at most one,
 * so the roots of the derivative part the range into pieces that are searched by halving.
 */
export function findRoots(polynomial: Polynomial, from: number, to: number): number[] {
  const size = Math.max(...polynomial.map(Math.abs));
  const negligible = size * 1e-13;
  const degree = polynomial.findLastIndex((coefficient) => Math.abs(coefficient) > negligible);
  if (degree < 1) return [];
  const trimmed = polynomial.slice(0, degree + 1);
  const limits = [from, ...findRoots(derivative(trimmed), from, to), to];

  const roots: number[] = [];
  for (const [index, limit] of limits.entries()) {
    const previous = limits[index - 1];
    // Where a curve only touches, rounding decides on which side of 0 the extreme lies.
    if (Math.abs(evaluate(trimmed, limit)) <= negligible) roots.push(limit);
    else if (previous !== undefined) {
      const before = evaluate(trimmed, previous);
      if (Math.abs(before) > negligible && before * evaluate(trimmed, limit) < 0) {
        roots.push(halve(trimmed, previous, limit));
      }
    }
  }
  return roots;
}

function halve(polynomial: Polynomial, from: number, to: number): number {
  let [low, high] = [from, to];
  const rising = evaluate(polynomial, high) > 0;
  for (let step = 0; step < 60 && high - low > Number.EPSILON; step++) {
    const middle = (low + high) / 2;
    if (evaluate(polynomial, middle) > 0 === rising) high = middle;
    else low = middle;
  }
  return (low + high) / 2;
}
