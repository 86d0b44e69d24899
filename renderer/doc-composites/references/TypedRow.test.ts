/*
 * Types words into a TypedRow sign by sign and checks which row each one leads to. The names are
 * chosen to be confusable, so that the order of preference between whole number, beginning and
 * text shows in the resulting index.
 */
import type { KeyboardEvent } from "react";
import { expect, test } from "vitest";
import { TypedRow } from "./TypedRow.ts";

const names = ["Theorem 11.5", "Theorem 1.50", "Section 1", "Theorem 1.5", "(1.5)", "(2)"];
const rows = names.map((name) => ({ name, text: name === "(2)" ? "Let $f$ be 1.6" : "By 1.5" }));

function type(row: TypedRow, typed: string, start: number): number | undefined {
  // Signs follow each other by 200 ms, within the pause that joins them, while the words start
  // 10,000 ms apart and so begin anew. The index after the last sign counts.
  const found = [...typed].map((key, index) => {
    const event = { key, timeStamp: start + index * 200, nativeEvent: { key } };
    const ignore = () => {};
    return row.find(
      { ...event, preventDefault: ignore, stopPropagation: ignore } as unknown as KeyboardEvent,
      rows,
    );
  });
  return found.at(-1);
}

// For "1.5" the whole number in "Theorem 1.5" gives 3, although "Theorem 1.50" stands earlier at
// 1. "f be" is in no name and is found in the text of "(2)", at 5.
test("what is typed leads to its number first, then to the beginning of one, then to words", () => {
  const row = new TypedRow();
  const found = ["1.5", "(1.5)", "theorem 1.5", "1.50", "1", "f be", "1.7", " "].map(
    (typed, index) => type(row, typed, (index + 1) * 10_000),
  );
  expect(found).toEqual([3, 3, 3, 1, 2, 5, -1, undefined]);
});
