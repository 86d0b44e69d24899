/*
 * Moves the spelling results of a line to their new positions after an edit, so that marks need
 * not vanish until the worker answers. It compares the old and the new text from both ends, keeps
 * what lies in the common start, shifts what lies in the common end and drops the rest. Blocks
 * with inner editors are handled in the same way, line by line, through recursion. Positions refer
 * to the text of getCheckedText, which findBlockAt maps back to blocks.
 */
import type { Block, EditorModel, LineModel } from "../model/records/types.ts";
import type { SpellCheckCompositeResult, SpellCheckLineResult } from "./types.ts";

/**
 * What is known of a line carried over to the line after an edit, until the edited one is checked:
 * words before and after the change keep their marks, words that it touches lose them.
 */
export function followSpelling(
  result: SpellCheckLineResult,
  previous: LineModel,
  next: LineModel,
): SpellCheckLineResult {
  const before = getCheckedText(previous);
  const after = getCheckedText(next);
  const prefix = countCommonStart(before, after);
  const suffix = countCommonEnd(before, after, prefix);
  const shift = after.length - before.length;
  // Both ends are inclusive. When "teh cat" becomes "teh big cat", prefix is 4, suffix 3 and shift
  // 4: a mark at 0 to 2 stays, and one at 4 to 6 moves to 8 to 10. What lies in neither part gives
  // undefined.
  const follow = (from: number, to = from): number | undefined => {
    if (to < prefix) return from;
    return from >= before.length - suffix ? from + shift : undefined;
  };

  const charRanges = result.charRanges.flatMap(({ from, to }) => {
    const start = follow(from, to);
    return start === undefined ? [] : [{ from: start, to: start + to - from }];
  });
  const compositeBlocks = result.compositeBlocks.flatMap((composite) => {
    const charIndex = follow(composite.charIndex);
    if (charIndex === undefined) return [];
    const from = findBlockAt(previous, composite.charIndex);
    const to = findBlockAt(next, charIndex);
    // The same object means that nothing inside was edited, so only the position is new. This
    // relies on edits making new blocks instead of changing old ones.
    if (from === to) return [{ ...composite, charIndex }];
    return [{ charIndex, editors: followElements(composite, from, to) }];
  });
  return { ...result, charRanges, compositeBlocks };
}

/** The text whose positions the results name: one blank for each block that isn't text. */
export const getCheckedText = ({ blocks }: LineModel): string =>
  blocks.map((block) => (block.type ? " " : block.text)).join("");

/**
 * Counts as getCheckedText does, with one position for a block that isn't text, and the two must
 * stay in step. A position at or past the end gives undefined.
 */
export function findBlockAt(line: LineModel, position: number): Block | undefined {
  let rest = position;
  for (const block of line.blocks) {
    const length = block.type ? 1 : block.text.length;
    if (rest < length) return block;
    rest -= length;
  }
  return undefined;
}

function followElements(
  { editors }: SpellCheckCompositeResult,
  from: Block | undefined,
  to: Block | undefined,
): SpellCheckCompositeResult["editors"] {
  return editors.flatMap((editor) => {
    const previous = getElement(from, editor.key);
    const next = getElement(to, editor.key);
    if (!previous || !next) return [];
    if (previous === next) return [editor];
    // Inner lines are matched by id, since lines may have been added or removed above them; the
    // new index replaces the old one. Results of lines that are gone are dropped.
    const lines = editor.lines.flatMap((line) => {
      const edited = previous.lines[line.lineIndex];
      const lineIndex = next.lines.findIndex(({ id }) => id === edited?.id);
      const found = next.lines[lineIndex];
      return edited && found ? [{ ...followSpelling(line, edited, found), lineIndex }] : [];
    });
    return [{ ...editor, lines }];
  });
}

const getElement = (block: Block | undefined, key: string): EditorModel | undefined =>
  (block && "elements" in block && block.elements[key]) || undefined;

function countCommonStart(a: string, b: string): number {
  let count = 0;
  // Needs no check against the end of b: an index past it gives undefined, which equals no
  // character.
  while (count < a.length && a[count] === b[count]) count++;
  return count;
}

function countCommonEnd(a: string, b: string, prefix: number): number {
  // The common end may not reach into the common start. From "aa" to "aaa" the prefix is 2, so
  // nothing is left for the suffix and no character is counted twice.
  const most = Math.min(a.length, b.length) - prefix;
  let count = 0;
  while (count < most && a[a.length - 1 - count] === b[b.length - 1 - count]) count++;
  return count;
}
