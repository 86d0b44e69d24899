/** What the user reads beside an expression that can't be sampled. */
export function explainFailure(error: unknown): string {
  // Very deep formulas use up the engine's stack.
  if (error instanceof RangeError) return "The formula is too long";
  const message = error instanceof Error ? error.message : String(error);
  if (message.startsWith("Unexpected operator ,")) {
    return "A comma stands between two formulas. Type a decimal comma as {,}";
  }
  const [, letter] = /^Undefined symbol (.*)$/.exec(message) ?? [];
  if (letter) return `“${letter}” is neither a coordinate here nor a variable with a value`;
  // The place is one in the text that the page made of the formula.
  return message.replace(/ \(char \d+\)$/, "");
}
