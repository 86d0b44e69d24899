import { type GraphemeString, graphemeText } from "../../model/records/graphemeText.ts";

export interface CharSpan {
  readonly from: number;
  /** The last character of the span. */
  readonly to: number;
}

interface Piece {
  readonly text: string;
  readonly rawStart: number;
  readonly charIndex: number;
  clusters?: GraphemeString;
}

/** Neighbouring texts of a line, whatever their styles, as one text to search. */
export class TextRun {
  text = "";
  private readonly pieces: Piece[] = [];

  add(comparable: string, charIndex: number): void {
    this.pieces.push({ text: comparable, rawStart: this.text.length, charIndex });
    this.text += comparable;
  }

  /** @param isWholeWord whether a match within a word is none */
  findAll(search: RegExp, isWholeWord: boolean): CharSpan[] {
    const spans: CharSpan[] = [];
    const pattern = new RegExp(search, "g");
    for (let match = pattern.exec(this.text); match; match = pattern.exec(this.text)) {
      const isPart = isWholeWord && isPartOfWord(match);
      const span = isPart ? undefined : this.toSpan(match);
      if (span) spans.push(span);
      else pattern.lastIndex = match.index + 1;
    }
    return spans;
  }

  find(search: RegExp): CharSpan | undefined {
    const match = search.exec(this.text);
    return match ? this.toSpan(match) : undefined;
  }

  /** Nothing where the text begins or ends inside a character: no "e" is found in an "é" that is
   * written as a letter and its accent. */
  private toSpan({ 0: text, index }: RegExpExecArray): CharSpan | undefined {
    const from = this.charIndexAt(index);
    const end = this.charIndexAt(index + text.length);
    return from === undefined || end === undefined ? undefined : { from, to: end - 1 };
  }

  private charIndexAt(rawIndex: number): number | undefined {
    const piece = this.pieces.findLast(({ rawStart }) => rawStart <= rawIndex);
    if (!piece) return undefined;
    piece.clusters ??= graphemeText.getGraphemeStringUncached(piece.text);
    const local = rawIndex - piece.rawStart;
    const index = piece.clusters.getClusterIndexFromUTF16Index(local);
    return piece.clusters.rawIndexAt(index) === local ? piece.charIndex + index : undefined;
  }
}

/** Also of "i.i.d." and "s'il", and of a command. */
function isPartOfWord({ 0: found, index, input }: RegExpExecArray): boolean {
  const end = index + found.length;
  return (
    /(?:[\p{L}\p{M}\p{N}][.'’]?|\\)$/u.test(input.slice(Math.max(0, index - 3), index)) ||
    /^[.'’]?[\p{L}\p{M}\p{N}]/u.test(input.slice(end, end + 3))
  );
}
