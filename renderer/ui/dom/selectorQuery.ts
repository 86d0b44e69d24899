/**
 * The elements under the roots that match the selector. One that begins with ">" is relative to
 * the roots: ">bar>item" gives the items of their `bar` children.
 */
export function queryAll(roots: Element[], selector: string | undefined): HTMLElement[] {
  const found = splitGroup(selector ?? "").flatMap((part) =>
    roots.flatMap((root) => [
      ...root.querySelectorAll<HTMLElement>(part.startsWith(">") ? `:scope ${part}` : part),
    ]),
  );
  return [...new Set(found)];
}

/** Splits "a, b" at the commas outside brackets, parentheses and quotes. */
function splitGroup(selector: string): string[] {
  const parts = [""];
  let depth = 0;
  let quote = "";
  for (const char of selector) {
    if (char === "," && depth === 0 && !quote) {
      parts.push("");
      continue;
    }
    parts[parts.length - 1] += char;
    if (quote) {
      if (char === quote) quote = "";
    } else if (char === '"' || char === "'") quote = char;
    else if (char === "(" || char === "[") depth++;
    else if (char === ")" || char === "]") depth--;
  }
  return parts.map((part) => part.trim()).filter(Boolean);
}
