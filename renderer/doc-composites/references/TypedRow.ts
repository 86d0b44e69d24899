import type { KeyboardEvent } from "react";
import { writesSign } from "../../ui/dom/writesSign.ts";

export interface NamedRow {
  /** Such as "Theorem 1.5". */
  readonly name: string;
  readonly text: string;
}

/** Milliseconds. Signs that come sooner behind each other belong together. */
const longestPause = 1500;

/** What is typed in a list leads to the row that shows it: "1.5", or a word. */
export class TypedRow {
  private typed = "";
  private time = 0;

  /** The index of the row, -1 where none shows it; nothing for a key that isn't typed text. */
  find(event: KeyboardEvent, rows: readonly NamedRow[]): number | undefined {
    if (!writesSign(event.nativeEvent)) return undefined;
    const before = event.timeStamp - this.time < longestPause ? this.typed : "";
    // A blank in no word chooses the row.
    if (!before && event.key === " ") return undefined;
    event.preventDefault();
    event.stopPropagation();
    this.typed = before + event.key;
    this.time = event.timeStamp;
    return findRow(this.typed, rows);
  }
}

function findRow(typed: string, rows: readonly NamedRow[]): number {
  const wanted = toWords(typed).trim();
  if (!wanted) return -1;
  const names = rows.map(({ name }) => toWords(name));
  // "1.5" is rather Theorem 1.5 than 1.50, and no 11.5.
  const found = [` ${wanted} `, ` ${wanted}`].map((words) =>
    names.findIndex((name) => name.includes(words)),
  );
  const inText = () => rows.findIndex(({ text }) => toWords(text).includes(wanted));
  return found.find((index) => index >= 0) ?? inText();
}

/** Each between blanks, without the brackets of "(1.5)". */
const toWords = (text: string): string =>
  ` ${text.toLowerCase().replace(/[^\p{L}\p{N}.]+/gu, " ")} `.replace(/ {2,}/g, " ");
