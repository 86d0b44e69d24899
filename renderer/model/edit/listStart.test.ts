/*
 * Checks what becomes of a list's start number when items are cut, pasted, joined with words or
 * pushed down by plain text. Cases build an editor from short lines, run insertRemoveOps on a
 * state with a caret or a selection, and feed the resulting model to draw, so expected values read
 * like the numbers on screen. The cut cases use the removal's result as the model for the paste.
 * The last test compares line styles instead.
 */
import { expect, test } from "vitest";
import { LineNumberingTracker } from "../numbering/LineNumberingTracker.ts";
import type { EditorModel, EditResult, LineModel, LineStyle } from "../records/types.ts";
import { editorOf, lineOf, stateOf } from "./editorFixture.ts";
import { insertRemoveOps } from "./insertRemoveOps.ts";

/** "4. a, 5. b, - c" for a list that starts at 4 and a paragraph. */
function draw({ lines }: EditorModel): string {
  // The tracker counts on from line to line, so each drawing needs a new one and must pass the
  // lines in order.
  const tracker = new LineNumberingTracker();
  return lines
    .map((line) => {
      const { indentIndex = 0, indentCounters } = tracker.next(line);
      // Counters start at zero: a listItemResetIndex of 3 is drawn as "4.". A line without
      // counters gets the dash.
      const mark = indentCounters ? `${(indentCounters[indentIndex] ?? 0) + 1}.` : "-";
      return `${">".repeat(indentIndex)}${mark} ${line.blocks[0]?.text ?? ""}`;
    })
    .join(", ");
}

/**
 * An empty text gives a line without blocks, which is how an empty item looks here.
 */
const item = (text: string, style: LineStyle = {}): LineModel => ({
  ...lineOf(...(text ? [text] : [])),
  style: { listType: "order", ...style },
});
/**
 * The names hold for this order: the start 3 makes "4.", and the other two count on. Without
 * `four` above it, `five` is drawn as "1.".
 */
const [four, five, six] = [item("a", { listItemResetIndex: 3 }), item("b"), item("c")];
const ten = item("d", { listItemResetIndex: 9 });
const sub = item("s", { indentIndex: 1, listItemResetIndex: 2 });

/** Cuts whole lines, up to the start of the next one, and pastes them at the start of a line that is left. */
test.each<
  [string, readonly LineModel[], cut: readonly [number, number], string, at: string, string]
>([
  ["the first item", [four, five, six], [0, 1], "4. b, 5. c", "1/0", "4. b, 5. a, 6. c"],
  ["another one to the front", [four, five, six], [1, 2], "4. a, 5. c", "0/0", "4. b, 5. a, 6. c"],
  ["two to the end", [four, five, six], [0, 2], "4. c", "0/1", "4. c, 5. a, 6. b"],
  ["into an empty item", [four, five, item("")], [0, 1], "4. b, 5. ", "1/0", "4. b, 5. a"],
  ["below the list", [four, five, lineOf()], [0, 1], "4. b, - ", "1/0", "4. b, 5. a, - "],
  [
    "into another list",
    [four, five, lineOf("p"), item("x")],
    [0, 1],
    "4. b, - p, 1. x",
    "2/0",
    "4. b, - p, 1. a, 2. x",
  ],
  [
    "the one of a second count",
    [five, ten, six],
    [1, 2],
    "1. b, 10. c",
    "0/0",
    "1. d, 2. b, 10. c",
  ],
  ["a part that starts later", [five, sub, six], [1, 2], "1. b, 2. c", "1/0", "1. b, >3. s, 2. c"],
  ["a list and what follows", [four, lineOf("p"), five], [0, 2], "1. b", "0/0", "4. a, - p, 1. b"],
])("cut and pasted: %s", (_name, lines, [from, to], left, place, expected) => {
  // The selection ends at the start of line `to`, so the break behind the last cut line goes too
  // and no empty line is left.
  const state = stateOf(editorOf(...lines), `${to}/0`, `${from}/0`);
  const cut = insertRemoveOps.getSelectionData(state);
  const rest = (insertRemoveOps.removeSelection(state) as EditResult).editorModel;
  expect(draw(rest)).toBe(left);
  // `place` counts in the lines that are left. For "the first item", b has taken over the start 3
  // by then, so a comes in below it at 1/0 and has to give up its own: "4. b, 5. a, 6. c".
  const pasted = insertRemoveOps.insertLines(cut, stateOf(rest, place), {
    lines: cut,
    isTextMode: true,
    isPureText: false,
    isTabularCellsSelected: false,
    isFromLineStart: true,
  });
  expect(draw(pasted?.editorModel as EditorModel)).toBe(expected);
});

const plain = (...texts: readonly string[]) => ({
  lines: texts.map((text) => lineOf(...(text ? [text] : []))),
  isTextMode: false,
  isPureText: true,
  isTabularCellsSelected: false,
});

// The last pasted text joins the words behind the caret: "y" before "a" makes "5. ya". A trailing
// empty text leaves the item below as it was.
test.each<[string, readonly LineModel[], at: string, readonly string[], string]>([
  ["in front of the first item", [four, five], "0/0", ["x", "y"], "4. x, 5. ya, 6. b"],
  ["in front of another one", [four, five], "1/0", ["x", "y", ""], "4. a, 5. x, 6. y, 7. b"],
  ["within one", [item("ab"), five], "0/1", ["x", "y"], "1. ax, 2. yb, 3. b"],
])("the lines of a plain text are items %s", (_name, lines, place, texts, expected) => {
  const envelope = plain(...texts);
  const pasted = insertRemoveOps.insertLines(
    envelope.lines,
    stateOf(editorOf(...lines), place),
    envelope,
  );
  expect(draw(pasted?.editorModel as EditorModel)).toBe(expected);
});

test("items keep their numbers when the first one goes on with words", () => {
  // The words of `four` join the paragraph, which has no number to show. Its start 3 would be
  // gone, so b gets 4 and is still drawn as "5.".
  const pasted = insertRemoveOps.insertLines([four, five], stateOf(editorOf("x"), "0/1"));
  expect(draw(pasted?.editorModel as EditorModel)).toBe("- xa, 5. b");
});

test.each<LineStyle>([{ align: "center" }, { indentIndex: 1 }, { listType: "section" }])(
  "words behind pasted lines keep the format of their line: %o",
  (style) => {
    // The caret stands between a and b. Both rounds of the loop start from this one state.
    const state = stateOf(editorOf({ ...lineOf("ab"), style }), "0/1");
    const copied = { ...plain("x", "y", "z"), isTextMode: true, isPureText: false };
    for (const envelope of [plain("x", "y", "z"), copied]) {
      const pasted = insertRemoveOps.insertLines(envelope.lines, state, envelope);
      const styles = pasted?.editorModel.lines.map((line) => line.style);
      // "ax" and "zb" each hold a part of the old line and have its style; "y" between them has
      // none.
      expect(styles).toEqual([style, undefined, style]);
    }
  },
);
