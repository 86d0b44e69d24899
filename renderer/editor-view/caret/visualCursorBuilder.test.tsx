/*
 * Checks what a character index of a rendered line becomes on its way to a drawn caret. The helper
 * renders one line, splits it into blocks and visual lines, and returns functions that look up the
 * tuple at an index, the range of a character and the place of the caret. Each call renders its
 * own fixture, and the functions it returns share that line's measurements. The last tests look at
 * a block's direction and at the visual lines themselves, on which the places depend.
 */
import { describe, expect, test } from "vitest";
import { editAreaDom } from "../editAreaDom.ts";
import { emptyText, fraction, renderFixture, textLine } from "../renderedFixture.ts";
import { charPositionSearch, walkAround } from "./charPositionSearch.ts";
import { visualCursorBuilder } from "./visualCursorBuilder.ts";
import { visualLineExtractor } from "./visualLineExtractor.ts";

function read(html: string) {
  const { find, zc } = renderFixture(html);
  const line = find("line");
  const blocks = editAreaDom.findBlocks(line);
  const rows = visualLineExtractor.extract(line, blocks, zc);
  const tupleAt = (index: number) => charPositionSearch.extractTuple(line, blocks, index, zc);
  // Of two ranges the second is taken, the character behind the position: for index 3 of "abcשלום"
  // that is the first Hebrew letter. Without any range the result is undefined.
  const rangeOf = (index: number) => {
    const tuple = tupleAt(index);
    return "secondIRange" in tuple
      ? tuple.secondIRange
      : "iRange" in tuple
        ? tuple.iRange
        : undefined;
  };
  const placeAt = (index: number) => visualCursorBuilder.extractVLine(tupleAt(index), rows, zc);
  return { line, blocks, rows, zc, tupleAt, rangeOf, placeAt };
}

describe("a caret position", () => {
  test("at a wrap stands at the start of the lower line and the end of the upper one", () => {
    const { placeAt, rows } = read(textLine("<block>hello world this is wrapped</block>"));
    // The main cursor stands at the left of the lower line and keeps the upper line's end as its
    // other edge.
    expect(placeAt(20)).toMatchObject({
      type: "line-wrap",
      vcursor: { vline: { left: 0 }, edgeWrapVLine: { left: rows[0]?.rect.right } },
      altVCursor: { edgeWrapVLine: { left: 0 } },
    });
    // Index 0 also starts a visual line, but with none above it there is no second edge.
    expect(placeAt(0)).toMatchObject({ curInLine: "begin", vcursor: { edgeWrapVLine: undefined } });
  });

  test("before a right-to-left word stands at its right end, and behind the letter before it", () => {
    const { placeAt, rangeOf } = read(textLine("<block>abcשלום</block>"));
    const first = rangeOf(3);
    // The three Latin letters end near 28.8 and the Hebrew word begins at its far right. Index 3
    // therefore has both places, and index 7 has the same two with main and secondary exchanged.
    expect(placeAt(3)).toMatchObject({
      type: "change-direction",
      changeDirection: "join",
      vcursor: { vline: { left: first?.rects[0].right }, dir: "left", vlineSide: "right" },
      subVCursor: { vline: { left: expect.closeTo(28.9, 0) }, dir: "right" },
    });
    // The word ends at its left, the line at its right.
    expect(placeAt(7)).toMatchObject({
      curInLine: "end",
      vcursor: { vline: { left: expect.closeTo(28.9, 0) } },
      subVLine: { left: first?.rects[0].right },
    });
  });

  test("beside a block, outside the line, and in an empty line", () => {
    const { placeAt, tupleAt } = read(textLine(`<block>ab</block>${fraction}<block>c</block>`));
    expect(placeAt(2)).toMatchObject({ type: "single", flowDirection: "right" });
    // The fraction counts as one character, so the line has 2 + 1 + 1 = 4. Indexes beyond either
    // end are taken as that end: 6 comes back as 4.
    expect(tupleAt(-3)).toMatchObject({
      posibleTupleInfo: { type: "begin-line" },
    });
    expect(tupleAt(6)).toMatchObject({ charIndex: 4, posibleTupleInfo: { type: "end-line" } });
    const empty = read(textLine(emptyText, { dir: "rtl" }));
    // With no character to give a direction, the line's own one decides.
    expect(empty.placeAt(0)).toMatchObject({ curInLine: "empty-line", flowDirection: "left" });
  });

  test("is offered once by a walk around the line", () => {
    const offered = [...walkAround(4, 3, "increase"), ...walkAround(4, 1, "decrease")];
    // Each walk begins at its start index, wraps at the count of 4 and stops before it would
    // repeat one.
    expect(offered).toEqual([3, 0, 1, 2, 1, 0, 3, 2]);
  });
});

test("a block takes the direction of the text around it, in a line that runs the other way", () => {
  const html = `<block>ab</block>${fraction}<block>cd</block>`;
  const flowIn = (content: string) => {
    // The letters "ab" take indexes 0 and 1, so index 2 yields the range of the fraction.
    const range = read(textLine(content, { dir: "rtl" })).rangeOf(2);
    return range?.flow;
  };
  // With text on one side only, the block falls back to the line's direction. With "cd" behind it,
  // the facing edges of both texts show that they run left to right.
  expect(flowIn(`<block>ab</block>${fraction}`)).toBe("left");
  expect(flowIn(html.replace("<compositeblock", '<compositeblock dir="ltr"'))).toBe("right");
});

test("the visual lines fill the line's box, whatever stands high or low in them", () => {
  const raised = '<compositeblock style="vertical-align: 14px; font-size: 8px">2</compositeblock>';
  const { rows, line, blocks } = read(
    textLine(`<block>so </block>${fraction}${raised}<block> and then wraps</block>`),
  );
  expect(rows).toHaveLength(2);
  // The wrapping text belongs to this row as well, and neither the fraction nor the raised block
  // opens a row of its own. A set is compared because only membership matters.
  expect(new Set(rows[0]?.rbs.map(({ block }) => block))).toEqual(new Set(blocks));
  expect(rows[1]?.rect.top).toBe((rows[0]?.rect.bottom ?? 0) + 1);
  expect(rows[1]?.rect.bottom).toBeCloseTo(line.offsetHeight, 0);
});
