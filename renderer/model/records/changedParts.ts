// What an edit didn't touch stays the same record. So what it did touch is found without a look into
// the rest of the document, and a typed letter costs next to nothing.
import type { EditorModel, ElementMap, LineModel } from "./types.ts";

export interface ChangedLines {
  readonly start: number;
  /** Behind the last of them. */
  readonly end: number;
  readonly formerEnd: number;
}

/** What lies between the lines that are still the same from either end. */
export function findChangedLines(
  lines: readonly LineModel[],
  former: readonly LineModel[],
): ChangedLines {
  if (lines === former) return { start: 0, end: 0, formerEnd: 0 };
  const shorter = Math.min(lines.length, former.length);
  let start = 0;
  while (start < shorter && lines[start] === former[start]) start++;
  let end = lines.length;
  const more = former.length - end;
  while (end > start && end + more > start && lines[end - 1] === former[end - 1 + more]) end--;
  return { start, end, formerEnd: end + more };
}

/** The elements that aren't the same: one of the thousands of cells that a table may have. */
export function findChangedElements(elements: ElementMap, former: ElementMap): ElementMap {
  const changed: Record<string, EditorModel | undefined> = {};
  for (const key of Object.keys(elements)) {
    if (elements[key] !== former[key]) changed[key] = elements[key];
  }
  return changed;
}
