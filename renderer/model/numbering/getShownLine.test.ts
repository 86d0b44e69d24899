/*
 * Checks the level at which each line shows twice: against levels written by hand, and against one
 * tracker that takes the same lines in order.
 */
import { expect, test } from "vitest";
import { lineOf, text } from "../edit/editorFixture.ts";
import type { LineModel } from "../records/types.ts";
import { getShownLine } from "./getShownLine.ts";
import { LineNumberingTracker } from "./LineNumberingTracker.ts";

const lines = (short: string): readonly LineModel[] =>
  short.split(" ").map((part) => {
    const [kind, level] = part;
    // Any other sign, such as "x", gives plain text, which keeps its stored level.
    const listType = { "-": "order", "#": "section" }[kind ?? ""] as
      | "order"
      | "section"
      | undefined;
    return { ...lineOf(text(part)), style: { listType, indentIndex: Number(level) } };
  });

// In the last row "-3" shows at 0, since the text before it ends the list, while the "#2" after it
// looks past both to "#1" and shows at 1.
test.each([
  ["-0 -1 -2 -0 -3 -3 -3 -1", "0 1 2 0 1 1 1 1"],
  ["-1 -2 -1 -0 -1", "0 1 0 0 1"],
  ["-2 -2 -2 x2 -1", "0 0 0 2 0"],
  ["#1 -1 #2 x0 -3 #2 #0 #2", "0 0 1 0 0 1 0 1"],
])("the levels of %s show as %s", (short, shown) => {
  const all = lines(short);
  const levels = all.map((_, index) => getShownLine(all, index).style?.indentIndex);
  expect(levels.join(" ")).toBe(shown);
  const tracker = new LineNumberingTracker();
  const drawn = all.map((line) => tracker.next(line).indentIndex ?? line.style?.indentIndex);
  expect(drawn).toEqual(levels);
});
