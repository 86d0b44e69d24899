/** A part of the new text, by the place where it stood. */
interface Piece {
  readonly at: number;
  readonly from: number;
}

/** Copies a text with changes, and knows where everything in the copy stood. */
export class ChangedText {
  text = "";
  private readonly given: string;
  private readonly pieces: Piece[] = [];
  /** What stands before it is copied. */
  private next: number;
  /** Of the text, which is put together anew whenever somebody reads in it. */
  private lastSigns = "";

  constructor(given: string, start = 0) {
    this.given = given;
    this.next = start;
  }

  /** Copies what stands before `start`; what stands up to `end` becomes `meaning`. */
  replace(start: number, end: number, meaning = ""): void {
    this.add(this.given.slice(this.next, start), this.next);
    this.add(meaning, start);
    this.next = end;
  }

  /** Of what was copied or written last, up to a hundred signs count. */
  endsWith = (pattern: RegExp): boolean => pattern.test(this.lastSigns);

  /** In the copy. */
  getLength = (place: number): number => this.text.length + place - this.next;

  /** In the text that was given. */
  getPlace(position: number): number {
    const index = this.pieces.findLastIndex(({ at }) => at <= position);
    const { at, from } = this.pieces[index] ?? { at: 0, from: 0 };
    return Math.min(from + position - at, this.pieces[index + 1]?.from ?? this.given.length);
  }

  private add(written: string, from: number): void {
    if (written === "") return;
    this.pieces.push({ at: this.text.length, from });
    // A letter behind the name of a command would become part of it
    const isBehindName = /^[a-zA-Z]/.test(written) && this.endsWith(/\\[a-zA-Z]+$/);
    const text = isBehindName ? ` ${written}` : written;
    this.text += text;
    this.lastSigns = (this.lastSigns + text.slice(-100)).slice(-100);
  }
}
