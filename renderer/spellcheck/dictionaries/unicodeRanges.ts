/*
 * Turns ranges of code points into editable text and back. Parsing does not fail: what it can't
 * read becomes 0, and the check for usable ranges is left to the caller.
 */
import type { CodePointRange } from "../../model/records/types.ts";

/** Ranges of characters as text: "\u0041-\u005A \u0061-\u007A". */
export const unicodeRanges = {
  format: (ranges: readonly CodePointRange[]): string =>
    ranges.map(({ from, to }) => `${formatCodePoint(from)}-${formatCodePoint(to)}`).join(" "),

  /** Also takes decimal numbers: "65-90". */
  parse(text: string): CodePointRange[] {
    const numbers = text
      .split(/[-\s\\]+/)
      .filter(Boolean)
      .map(parseCodePoint);
    const ranges: CodePointRange[] = [];
    // Numbers are taken in pairs; a last one without a partner gets 0 as its end.
    for (let index = 0; index < numbers.length; index += 2) {
      ranges.push({ from: numbers[index] ?? 0, to: numbers[index + 1] ?? 0 });
    }
    return ranges;
  },
};

const formatCodePoint = (value: number): string =>
  `\\u${value.toString(16).toUpperCase().padStart(4, "0")}`;

const parseCodePoint = (text: string): number =>
  (/^[ux]/i.test(text) ? Number.parseInt(text.slice(1), 16) : Number.parseInt(text, 10)) || 0;
