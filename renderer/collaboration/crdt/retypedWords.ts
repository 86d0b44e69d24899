import type { CharUnit } from "./charUnits.ts";

/**
 * What a new word has in common with the one in whose place it was put is chance, as in "beta" and
 * "delta". Such letters count as new: with the old ones the new word would lose them to whoever
 * replaces the old word at the same time. A word was replaced if more of it has gone than stayed, or
 * if it differs at several places: who types changes it at one place at a time.
 *
 * @param matches for each new unit the old index that it had, or -1
 */
export function withoutRetypedWords(
  matches: readonly number[],
  old: readonly CharUnit[],
  now: readonly CharUnit[],
): readonly number[] {
  const stayed = new Set(matches);
  const cleaned = [...matches];
  let start = 0;
  for (let end = 0; end <= now.length; end += 1) {
    if (isInWord(now[end])) continue;
    const word = matches.slice(start, end);
    const kept = word.filter((match) => match >= 0);
    const gone = findWord(old, kept).filter((index) => !stayed.has(index));
    const isReplaced =
      gone.length > kept.length || (gone.length > 0 && countChanges(word, new Set(gone)) > 1);
    if (kept.length < word.length && isReplaced) cleaned.fill(-1, start, end);
    start = end + 1;
  }
  return cleaned;
}

/** The old indexes of the word, or words, that these letters stood in. */
function findWord(old: readonly CharUnit[], kept: readonly number[]): number[] {
  let [start = 0] = kept;
  let end = (kept.at(-1) ?? -1) + 1;
  if (end === 0) return [];
  while (isInWord(old[start - 1])) start -= 1;
  while (isInWord(old[end])) end += 1;
  return Array.from({ length: end - start }, (_, index) => start + index);
}

/** The places in a word at which letters have come or gone. */
function countChanges(word: readonly number[], gone: ReadonlySet<number>): number {
  const runs = word.filter((match, index) => {
    const left = word[index - 1] ?? -1;
    return match >= 0 && (left < 0 || left !== match - 1);
  });
  const [first = -1, last = -1] = [word[0], word.at(-1)];
  const isWholeAtStart = first >= 0 && !gone.has(first - 1);
  const isWholeAtEnd = last >= 0 && !gone.has(last + 1);
  return runs.length + 1 - Number(isWholeAtStart) - Number(isWholeAtEnd);
}

/** Only of scripts that part words with spaces; in others a whole sentence would be one. */
export const isInWord = (unit: CharUnit | undefined): boolean =>
  typeof unit === "string" && /^[\p{LC}\p{M}\p{Nd}]/u.test(unit);
