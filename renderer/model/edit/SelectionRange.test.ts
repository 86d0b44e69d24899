/*
 * Pins down how two routes are put in order and what they span, without an editor or a page.
 * Routes are built by small helpers from bare numbers, and the span is checked at the level where
 * both routes start, in the cells of a table and at the deepest common place.
 */
import { describe, expect, test } from "vitest";
import { modelFactory } from "../records/modelFactory.ts";
import type { CursorRoute } from "../records/types.ts";
import { SelectionRange } from "./SelectionRange.ts";

const caret = (charIndex: number, lineIndex = 0): CursorRoute => ({ lineIndex, charIndex });
/**
 * Puts the caret into an element of the composite at that place, so calls can be nested to go
 * deeper.
 */
const inside = (route: CursorRoute, key: string, selected: CursorRoute): CursorRoute => ({
  ...route,
  key,
  selected,
});

describe("two places in document order", () => {
  const inNumerator = inside(caret(2), "numerator", caret(3));
  const inDenominator = inside(caret(2), "denominator", caret(1));

  // The later place comes first in each row, followed by the earlier one and the expected start
  // and end. An end of 3 for a route at place 2 means that the composite it enters lies inside the
  // span.
  test.each<[string, CursorRoute, CursorRoute, number, number]>([
    ["later lines", caret(0, 1), caret(5), 5, 0],
    ["a place and the composite behind it", inNumerator, caret(2), 2, 3],
    ["elements of one composite, by the places inside", inNumerator, inDenominator, 2, 3],
    ["one element of one composite", inNumerator, inside(caret(2), "numerator", caret(0)), 2, 2],
  ])("%s", (_name, second, first, from, to) => {
    // Both orders of the arguments must give the same result.
    for (const range of [new SelectionRange(first, second), new SelectionRange(second, first)]) {
      expect([range.fromSelected, range.toSelected]).toEqual([first, second]);
      expect([range.fromCharIndex, range.toCharIndex]).toEqual([from, to]);
    }
  });

  test("cells go by row, then column, wherever the places in them are", () => {
    // The upper right cell has the larger place inside, 9 against 0, so comparing inner places
    // before rows would turn the order round.
    const [right, below] = [inside(caret(0), "0_1", caret(9)), inside(caret(0), "1_0", caret(0))];
    const range = new SelectionRange(below, right);
    expect(range.fromSelected).toBe(right);
    // The first argument is kept as given, although it is the later place.
    expect(range.orginalFromSelected).toBe(below);
    expect(range.isTabularRoute()).toBe(true);
    // The rectangle covers rows 0 to 1 and columns 0 to 1, which takes in two cells that neither
    // route names.
    const keys = ["0_0", "0_1", "1_0", "1_1"];
    expect(range.getTabularSelectedKeys()).toEqual(keys);
    expect(range.getJoinStartSelected()).toEqual({ ...caret(0), keys });
  });
});

test("the common start goes down to where the places part", () => {
  const deep = (charIndex: number) =>
    inside(caret(1), "value", inside(caret(4), "0_0", caret(charIndex)));
  const range = new SelectionRange(deep(3), deep(5));
  // Both routes enter the same element here, so nothing is selected at this level; they part only
  // at the innermost places, 3 and 5.
  expect(range.isCurrentLevelSameRoute()).toBe(true);
  expect(range.isLeafLevelSameRoute()).toBe(false);
  expect(range.getJoinStartSelected()).toEqual(deep(3));
  expect(new SelectionRange(deep(3), deep(3)).isLeafLevelSameRoute()).toBe(true);
});

test("gives the blocks that the span touches", () => {
  const blocks = ["abc", "de", "f"].map((text) => modelFactory.createTextBlock(text));
  const lines = [
    modelFactory.createLineFromBlocks(blocks),
    modelFactory.createEmptyLine(),
    modelFactory.createLineFromBlocks(blocks),
  ];
  const read = (from: CursorRoute, to: CursorRoute) =>
    new SelectionRange(from, to)
      .getBlocks(lines)
      .map(({ text }) => text)
      .join(" ");
  // Place 3 is the border between "abc" and "de" and counts for the block behind it. The end is
  // exclusive, so place 4 still touches "de", and the empty line adds nothing.
  expect(read(caret(3), caret(4, 2))).toBe("de f abc de");
  // An end at the start of a line takes no block from that line.
  expect(read(caret(0), caret(0, 2))).toBe("abc de f");
  expect(read(caret(1), caret(2))).toBe("abc");
  expect(read(caret(2), caret(2))).toBe("");
});
