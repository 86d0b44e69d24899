/** What the user reads beside an expression that can't be sampled. */
export function explainFailure(error: unknown): string {
  // Very deep formulas use up the engine's stack.
  if (error instanceof RangeError) return "The formula is too long";
  const message = error instanceof Error ? error.message : String(error);
  if (message.startsWith("Unexpected operator ,")) {
    return "A comma stands between two formulas. Type a decimal comma as {,}";
  }
  // The place is one in the text that the page made of the formula.
  return message.replace(/ \(char \d+\)$/, "");
}
