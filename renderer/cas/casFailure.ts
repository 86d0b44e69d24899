/** A failure as the panel shows it: one line on the card, the whole text on request. */
export interface CasFailureText {
  readonly summary: string;
  readonly text: string;
}

/** Python ends its report with what went wrong, so that line is the one to show. */
export function describeCasFailure(message: string): CasFailureText {
  const lines = message
    .split("\n")
    .map((line) => line.trimEnd())
    .filter(Boolean);
  const last = lines.findLast((line) => !/^\s/.test(line)) ?? "Unknown error";
  return { summary: last.replace(/^\w*(Error|Exception): /, ""), text: lines.join("\n") };
}
