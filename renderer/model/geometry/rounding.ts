/** Rounds half up, also below zero: -2.5 gives -2. */
export const rounding = {
  round2: (value: number): number => Math.round(value * 100) / 100,
  round4: (value: number): number => Math.round(value * 10000) / 10000,
  /** Closed ranges, which overlap where they touch. */
  rangeOverlap: (a1: number, a2: number, b1: number, b2: number): boolean => a2 >= b1 && b2 >= a1,
};
