/** The place of the brace that closes a group; nothing when it is far away. */
export function findGroupEnd(text: string, start: number, longest = 10_000): number | undefined {
  const sign = /\\[\s\S]|[{}]/g;
  sign.lastIndex = start;
  let depth = 1;
  for (let found = sign.exec(text); found; found = sign.exec(text)) {
    if (found[0] === "{") depth += 1;
    else if (found[0] === "}") depth -= 1;
    if (depth === 0) return found.index;
    if (found.index > start + longest) break;
  }
  return undefined;
}
