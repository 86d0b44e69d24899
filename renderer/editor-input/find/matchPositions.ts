// Steps through the matches of a search. They form a tree that follows the nesting of composites;
// a position names one leaf of it.
import type { FindEntry, FindPosition } from "../types.ts";

type Entries = readonly FindEntry[];

export const matchPositions = {
  /** Behind the last match follows the first. */
  findNext: ({ results }: { readonly results: Entries }, position: FindPosition) =>
    step(results, position, 1) ?? getFirstMostNested(results, 0),
  // Before the first match comes the last. With no results the position is { resultIndex: -1 },
  // which names no entry.
  findPrevious: ({ results }: { readonly results: Entries }, position: FindPosition) =>
    step(results, position, -1) ?? getLastMostNested(results, results.length - 1),

  // Turns a running number, counted from 0 over the leaves, into a position. With entries that
  // hold 1, 3 and 1 matches, index 2 passes the first entry (rest 1), fits into the second as 1 <
  // 3, and becomes the second match inside it.
  getFindResultPositionFromIndex(entries: Entries, index: number): FindPosition | undefined {
    let rest = index;
    for (const [resultIndex, entry] of entries.entries()) {
      const count = countMatches(entry);
      if (rest < count) {
        if (!("children" in entry)) return { resultIndex };
        const nested = matchPositions.getFindResultPositionFromIndex(entry.children, rest);
        return { resultIndex, nestedPosition: nested };
      }
      rest -= count;
    }
    // The index is not below the number of matches, or there are no entries.
    return undefined;
  },

  /** The entry with nothing in it but the match at the position. */
  getFindResultFromPosition(entries: Entries, position: FindPosition): FindEntry | undefined {
    const entry = entries[position.resultIndex];
    // A leaf is the match itself and is returned as it is; a stale index gives undefined.
    if (!entry || !("children" in entry)) return entry;
    const { nestedPosition } = position;
    const child =
      nestedPosition && matchPositions.getFindResultFromPosition(entry.children, nestedPosition);
    // Copies the composite on the way down, so the full results keep their other children. A
    // position that stops at a composite yields undefined.
    return child && { ...entry, children: [child] };
  },

  countMatches,
};

/**
 * A composite counts for its leaves and not for itself; one without children counts 0.
 */
function countMatches(entry: FindEntry): number {
  if (!("children" in entry)) return 1;
  return entry.children.reduce((sum, child) => sum + countMatches(child), 0);
}

function getFirstMostNested(entries: Entries, resultIndex: number): FindPosition {
  const entry = entries[resultIndex];
  if (!entry || !("children" in entry)) return { resultIndex };
  return { resultIndex, nestedPosition: getFirstMostNested(entry.children, 0) };
}

function getLastMostNested(entries: Entries, resultIndex: number): FindPosition {
  const entry = entries[resultIndex];
  if (!entry || !("children" in entry)) return { resultIndex };
  const last = entry.children.length - 1;
  return { resultIndex, nestedPosition: getLastMostNested(entry.children, last) };
}

/**
 * Tries the innermost level first. When no neighbour is left there, undefined sends the caller one
 * level up to its own neighbour; at the top it makes findNext and findPrevious wrap round.
 */
function step(entries: Entries, position: FindPosition, by: 1 | -1): FindPosition | undefined {
  const { nestedPosition, resultIndex } = position;
  const entry = entries[resultIndex];
  const inner =
    entry && "children" in entry && nestedPosition && step(entry.children, nestedPosition, by);
  if (inner) return { resultIndex, nestedPosition: inner };
  const next = resultIndex + by;
  // Catches both ends, since index -1 holds no entry either.
  if (!entries[next]) return undefined;
  return by === 1 ? getFirstMostNested(entries, next) : getLastMostNested(entries, next);
}
