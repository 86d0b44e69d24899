/** So many values at even distances, the first and the last at the ends of the interval. */
export function spacedValues(from: number, to: number, count: number): readonly number[] {
  const length = Math.max(Math.round(count) || 0, 0);
  const step = length > 1 ? (to - from) / (length - 1) : 0;
  const values = Array.from({ length }, (_, index) => from + index * step);
  if (length > 1) values[length - 1] = to;
  return values;
}
