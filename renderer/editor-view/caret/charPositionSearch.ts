// A caret position of a rendered line, told by the characters around it.
import { type GraphemeString, graphemeText } from "../../model/records/graphemeText.ts";
import type { TextDirection } from "../../model/records/types.ts";
import { editAreaDom } from "../editAreaDom.ts";
import type { DocZoomContainer, ZoomRect } from "../types.ts";
import { lineDirectionSides } from "./lineDirectionSides.ts";
import { type IRange, rangeRects } from "./rangeRects.ts";

/**
 * `charIndex` counts caret places, not characters: a line of n characters has the places 0 to n,
 * and place i lies between the characters i - 1 and i.
 */
interface Position {
  readonly charIndex: number;
  readonly lineDir: TextDirection;
}

export interface MiddleTuple extends Position {
  readonly type: "middle-index" | "middle-left-overlaped-index";
  /** The character before the caret, and the one after it. */
  readonly firstIRange: IRange;
  readonly secondIRange: IRange;
}

/**
 * The begin and end cases also carry the character at the opposite end of the line. In a line of
 * one character both fields hold the same range.
 */
export type CharTuple =
  | (Position & { readonly type: "empty-line"; readonly line: HTMLElement })
  | (Position & {
      readonly type: "out-of-range";
      readonly line: HTMLElement;
      /**
       * Taken at the clamped index, so it is never itself "out-of-range".
       */
      readonly posibleTupleInfo: CharTuple;
    })
  | (Position & {
      readonly type: "begin-line";
      readonly iRange: IRange;
      readonly endLineIRange: IRange;
    })
  | (Position & {
      readonly type: "end-line";
      readonly iRange: IRange;
      readonly beginLineIRange: IRange;
    })
  | MiddleTuple;

export const charPositionSearch = {
  extractTuple(
    line: HTMLElement,
    blocks: readonly HTMLElement[],
    charIndex: number,
    zc: DocZoomContainer,
  ): CharTuple {
    const chars = new LineChars(line, blocks, zc);
    const { lineDir, total } = chars;
    // Has to be settled before `tupleAt`, which measures a character in each case and would find
    // none here.
    if (total === 0) return { type: "empty-line", line, lineDir, charIndex: 0 };
    if (charIndex >= 0 && charIndex <= total) return chars.tupleAt(charIndex);
    // With five characters, -2 becomes place 0 and 9 becomes place 5. The result carries the
    // clamped index, not the one asked for.
    const nearest = charIndex < 0 ? 0 : total;
    return {
      type: "out-of-range",
      line,
      lineDir,
      charIndex: nearest,
      posibleTupleInfo: chars.tupleAt(nearest),
    };
  },
};

export type WalkDirection = "increase" | "decrease";

/** All indexes below the count once, from the start on and around the ends. */
export function* walkAround(
  count: number,
  start: number,
  direction: WalkDirection,
): Generator<number> {
  for (let step = 0; step < count; step++) {
    // Adding `count` keeps the remainder from going negative: with a count of 4 and a start of 1,
    // "decrease" yields 1, 0, 3, 2.
    yield (direction === "increase" ? start + step : start - step + count) % count;
  }
}

/** The characters of a rendered line, each measured when it is asked for. */
export class LineChars {
  readonly lineDir: TextDirection;
  readonly total: number;
  readonly #zc: DocZoomContainer;
  /**
   * Keyed by the index in the line. Nothing clears it, so an instance holds only as long as the
   * layout it measured.
   */
  readonly #ranges = new Map<number, IRange>();
  readonly #pieces: { block: HTMLElement; text: GraphemeString; start: number }[] = [];

  constructor(line: HTMLElement, blocks: readonly HTMLElement[], zc: DocZoomContainer) {
    this.lineDir = lineDirectionSides.getLineDir(line);
    this.#zc = zc;
    let start = 0;
    for (const block of blocks) {
      // A block that isn't text counts as one character, so the caret can stand before or behind
      // it but not inside.
      const text = editAreaDom.isNonChar(block) ? oneChar : graphemeText.getGraphemeString(block);
      this.#pieces.push({ block, text, start });
      // The blocks "ab", a formula and "cd" start at 0, 2 and 3, and the total is 5.
      start += text.length;
    }
    this.total = start;
  }

  rangeAt(index: number): IRange {
    const known = this.#ranges.get(index);
    if (known) return known;
    const { block, text, start } = this.#pieceAt(index);
    const range = rangeRects.retrieveSingleRangePosInfo(
      block,
      text,
      index - start,
      this.lineDir,
      this.#zc,
    );
    this.#ranges.set(index, range);
    return range;
  }

  /** Only the rectangles, which cost a third of the whole. */
  rectsAt(index: number): readonly [ZoomRect, ...ZoomRect[]] {
    const { block, text, start } = this.#pieceAt(index);
    return editAreaDom.isNonChar(block)
      ? rangeRects.getCompositeBlockRects(block, this.#zc)
      : [rangeRects.singleRangeRectFrom(block, text, index - start, this.#zc)];
  }

  #pieceAt(index: number) {
    // Starts ascend, so the last piece that begins at or before the index holds it. Searching from
    // the end also skips an empty text, which shares its start with the next piece. An index past
    // the end is not refused here but falls to the last piece, so callers must stay below `total`.
    const piece = this.#pieces.findLast(({ start }) => start <= index);
    if (!piece) throw new Error("Something wrong with passed index");
    return piece;
  }

  /**
   * Needs at least one character and an index from 0 to `total`; `extractTuple` sees to both.
   */
  tupleAt(charIndex: number): CharTuple {
    const { lineDir, total } = this;
    if (charIndex === 0) {
      const [iRange, endLineIRange] = [this.rangeAt(0), this.rangeAt(total - 1)];
      return { type: "begin-line", iRange, endLineIRange, lineDir, charIndex };
    }
    if (charIndex === total) {
      const [iRange, beginLineIRange] = [this.rangeAt(total - 1), this.rangeAt(0)];
      return { type: "end-line", iRange, beginLineIRange, lineDir, charIndex };
    }
    const [firstIRange, secondIRange] = [this.rangeAt(charIndex - 1), this.rangeAt(charIndex)];
    // The block behind the caret decides, not the one before it.
    const isOverlapped = editAreaDom.isLeftOverlapped(secondIRange.block);
    const type = isOverlapped ? "middle-left-overlaped-index" : "middle-index";
    return { type, firstIRange, secondIRange, lineDir, charIndex };
  }
}

/**
 * Stands below the class that reads it, which works because the constructor runs only after the
 * module has loaded.
 */
const oneChar = graphemeText.getGraphemeStringUncached(" ");
