/** What the user reads beside an expression that can't be sampled. */
export function explainFailure(error: unknown): string {
  // Very deep formulas use up the engine's stack.
  if (error instanceof RangeError) return "The formula is too long";
  return error instanceof Error ? error.message : String(error);
}
