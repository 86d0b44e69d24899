import { blockKinds } from "../../model/records/blockKinds.ts";
import { textModeBlocks } from "../../model/records/textModeBlocks.ts";
import type { Block } from "../../model/records/types.ts";
import { compareFormulas, toSearchPattern } from "./comparableText.ts";
import { type CharSpan, TextRun } from "./TextRun.ts";

/**
 * Finds a sequence of blocks in a line: composites as they are, and the text between them. The
 * text before the first composite may begin, and that behind the last may end, within a longer one.
 * A block at which a match fails isn't tried again as the start of the next.
 */
export class BlockSequenceMatcher {
  private readonly pattern: readonly Block[];
  /** How many blocks of the pattern are found so far. */
  private matched = 0;
  private start: number | undefined;
  private run = new TextRun();
  /** The next block of the pattern is a text that the line still has to show. */
  private expectsText: boolean;

  /** @param pattern without two texts beside each other, and those as they are compared */
  constructor(pattern: readonly Block[]) {
    this.pattern = pattern;
    this.expectsText = blockKinds.isTextBlockModel(pattern[0]);
  }

  take(block: Block, charIndex: number): readonly CharSpan[] {
    if (blockKinds.isTextBlockModel(block)) {
      if (this.expectsText) this.run.add(compareFormulas(block), charIndex);
      else this.restart();
      return [];
    }
    const spans: CharSpan[] = [];
    if (this.expectsText && !this.matchText(spans)) {
      this.restart();
      return spans;
    }
    // The block that ends a match with its text may begin the next one.
    if (!this.expectsText) this.matchBlock(block, charIndex, spans);
    return spans;
  }

  end(): readonly CharSpan[] {
    const spans: CharSpan[] = [];
    if (this.expectsText) this.matchText(spans);
    this.restart();
    return spans;
  }

  private matchText(spans: CharSpan[]): boolean {
    const { matched, pattern, run } = this;
    const text = toSearchPattern(pattern[matched]?.text ?? "");
    const isFirst = matched === 0;
    const isLast = matched === pattern.length - 1;
    const span = run.find(new RegExp(isFirst ? `${text}$` : isLast ? `^${text}` : `^${text}$`));
    if (!span) return false;
    this.advance(span, spans);
    return true;
  }

  private matchBlock(block: Block, charIndex: number, spans: CharSpan[]): void {
    const expected = this.pattern[this.matched];
    if (expected && deepBlockContentCompare(expected, block)) {
      this.advance({ from: charIndex, to: charIndex }, spans);
    } else {
      this.restart();
    }
  }

  private advance({ from, to }: CharSpan, spans: CharSpan[]): void {
    this.start ??= from;
    this.matched += 1;
    this.run = new TextRun();
    this.expectsText = blockKinds.isTextBlockModel(this.pattern[this.matched]);
    if (this.matched < this.pattern.length) return;
    spans.push({ from: this.start, to });
    this.restart();
  }

  private restart(): void {
    this.matched = 0;
    this.start = undefined;
    this.run = new TextRun();
    this.expectsText = blockKinds.isTextBlockModel(this.pattern[0]);
  }
}

/** Whether two blocks read the same; their ids and other styles than alphabets don't count. */
function deepBlockContentCompare(a: Block, b: Block): boolean {
  if (a.type !== b.type || readBlock(a) !== readBlock(b)) return false;
  if (a.type !== "composite" || b.type !== "composite") return true;
  const keys = textModeBlocks.getExistKeyWithValue(a.elements);
  return (
    bracketOf(a) === bracketOf(b) &&
    keys.length === textModeBlocks.getExistKeyWithValue(b.elements).length &&
    keys.every((key) =>
      isSameList(a.elements[key]?.lines, b.elements[key]?.lines, (lineA, lineB) =>
        isSameList(lineA.blocks, lineB.blocks, deepBlockContentCompare),
      ),
    )
  );
}

const readBlock = (block: Block): string =>
  blockKinds.isTextBlockModel(block) ? compareFormulas(block) : block.text;

/** Of a matrix: the delimiters around it. */
const bracketOf = (block: Block): unknown => (block as { readonly bracket?: unknown }).bracket;

function isSameList<T>(
  a: readonly T[] = [],
  b: readonly T[] = [],
  isSame: (a: T, b: T) => boolean,
): boolean {
  return a.length === b.length && a.every((item, index) => isSame(item, b[index] as T));
}
