const evaluationsPerLook = 1024;

let deadline = Number.POSITIVE_INFINITY;
let evaluations = 0;

/**
 * Formulas come from documents of strangers, and some would keep the worker, or the page, busy for
 * hours. Whoever samples one says before how long that may take; beyond it, the sampling throws.
 */
export const samplingBudget = {
  start(milliseconds: number): void {
    deadline = performance.now() + milliseconds;
  },

  /** For every single evaluation: it seldom looks at the clock. */
  countEvaluation(): void {
    if (++evaluations % evaluationsPerLook === 0) samplingBudget.check();
  },

  check(): void {
    if (performance.now() > deadline) throw new Error("This takes too long to compute");
  },
};
