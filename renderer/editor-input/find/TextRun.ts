import { type GraphemeString, graphemeText } from "../../model/records/graphemeText.ts";
import { toComparable } from "./comparableText.ts";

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

  add(text: string, charIndex: number): void {
    const comparable = toComparable(text);
    this.pieces.push({ text: comparable, rawStart: this.text.length, charIndex });
    this.text += comparable;
  }

  findAll(search: string): CharSpan[] {
    const spans: CharSpan[] = [];
    let at = this.text.indexOf(search);
    while (at >= 0) {
      const span = this.spanAt(at, search.length);
      if (span) spans.push(span);
      at = this.text.indexOf(search, span ? at + search.length : at + 1);
    }
    return spans;
  }

  /** Nothing where the text begins or ends inside a character: no "e" is found in an "é" that is
   * written as a letter and its accent. */
  spanAt(rawIndex: number, length: number): CharSpan | undefined {
    const from = this.charIndexAt(rawIndex);
    const end = this.charIndexAt(rawIndex + length);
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
