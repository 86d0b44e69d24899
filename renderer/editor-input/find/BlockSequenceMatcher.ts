import { blockKinds } from "../../model/records/blockKinds.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { textModeBlocks } from "../../model/records/textModeBlocks.ts";
import type { Block } from "../../model/records/types.ts";
import { compareFormulas, joinTexts, toSearchPattern } from "./comparableText.ts";
import { type CharSpan, TextRun } from "./TextRun.ts";

export interface MatchSpan extends CharSpan {
  readonly exceptPower?: boolean | undefined;
}

interface PlacedBlock {
  readonly block: Block;
  readonly charIndex: number;
}

/**
 * Finds a sequence of blocks in a line: composites as they are, and the text between them. The
 * text before the first composite may begin, and that behind the last may end, within a longer one.
 */
export class BlockSequenceMatcher {
  private readonly pattern: readonly Block[];
  private readonly endsWithText: boolean;
  /** The line so far. */
  private readonly pieces: (TextRun | PlacedBlock)[] = [];
  /** Where the last match ends; the next one begins behind it. */
  private lastTo = -1;

  /** @param pattern its texts joined */
  constructor(pattern: readonly Block[]) {
    this.pattern = pattern;
    this.endsWithText = blockKinds.isTextBlockModel(pattern.at(-1));
  }

  take(block: Block, charIndex: number): readonly MatchSpan[] {
    if (blockKinds.isTextBlockModel(block)) {
      const last = this.pieces.at(-1);
      const run = last instanceof TextRun ? last : new TextRun();
      if (run !== last) this.pieces.push(run);
      run.add(compareFormulas(block), charIndex);
      return [];
    }
    const ended = this.end();
    this.pieces.push({ block, charIndex });
    return this.endsWithText ? ended : this.matchLastPieces();
  }

  end(): readonly MatchSpan[] {
    return this.endsWithText ? this.matchLastPieces() : [];
  }

  private matchLastPieces(): readonly MatchSpan[] {
    const { pattern, pieces } = this;
    const start = pieces.length - pattern.length;
    const spans: MatchSpan[] = [];
    for (const index of pattern.keys()) {
      const piece = pieces[start + index];
      const span = piece && this.matchPiece(piece, index);
      if (!span) return [];
      spans.push(span);
    }
    const from = spans[0]?.from ?? 0;
    const last = spans.at(-1);
    if (!last || from <= this.lastTo) return [];
    this.lastTo = last.to;
    return [{ ...last, from }];
  }

  private matchPiece(piece: TextRun | PlacedBlock, index: number): MatchSpan | undefined {
    const expected = this.pattern[index] as Block;
    const isLast = index === this.pattern.length - 1;
    if (piece instanceof TextRun) {
      if (!blockKinds.isTextBlockModel(expected)) return undefined;
      const text = toSearchPattern(expected.text);
      return piece.find(new RegExp(`${index > 0 ? "^" : ""}${text}${isLast ? "" : "$"}`));
    }
    const { block, charIndex } = piece;
    const span = { from: charIndex, to: charIndex };
    if (deepBlockContentCompare(expected, block)) return span;
    const subscript = isLast && blockUtils.isIndex(expected) && withoutPower(block);
    return subscript && deepBlockContentCompare(expected, subscript)
      ? { ...span, exceptPower: true }
      : undefined;
  }
}

/** Whatever is raised is the variable with its subscript. */
function withoutPower(block: Block): Block | undefined {
  if (!blockUtils.isPowerIndex(block)) return undefined;
  const { indexValue } = block.elements;
  return { ...block, elements: { indexValue } };
}

/** Whether two blocks read the same; their ids and other styles than alphabets don't count. */
function deepBlockContentCompare(a: Block, b: Block): boolean {
  if (a.type !== b.type || !isSameCommand(a, b)) return false;
  if (a.type !== "composite" || b.type !== "composite") return true;
  const keys = textModeBlocks.getExistKeyWithValue(a.elements);
  return (
    bracketOf(a) === bracketOf(b) &&
    keys.length === textModeBlocks.getExistKeyWithValue(b.elements).length &&
    keys.every((key) =>
      isSameList(a.elements[key]?.lines, b.elements[key]?.lines, (lineA, lineB) =>
        isSameList(joinTexts(lineA.blocks), joinTexts(lineB.blocks), deepBlockContentCompare),
      ),
    )
  );
}

/** What a script is, its elements tell: a subscript whose power was deleted is one like any other. */
const isSameCommand = (a: Block, b: Block): boolean =>
  a.text === b.text || (blockUtils.isPowerIndex(a) && blockUtils.isPowerIndex(b));

/** Of a matrix: the delimiters around it. */
const bracketOf = (block: Block): unknown => (block as { readonly bracket?: unknown }).bracket;

function isSameList<T>(
  a: readonly T[] = [],
  b: readonly T[] = [],
  isSame: (a: T, b: T) => boolean,
): boolean {
  return a.length === b.length && a.every((item, index) => isSame(item, b[index] as T));
}
