/*
 * Checks the way from a point to a caret position and back to the place where that caret is drawn.
 * Lines are rendered from markup, and the fixture supplies the points and elements. The round-trip
 * cases point at each caret of a line and compare where the position they find is drawn. The
 * others expect fixed indexes for points outside the text, beside mixed text, at a wrap and inside
 * a block, and many rest on the fixture's letter width and line height.
 */
import { describe, expect, test } from "vitest";
import { editAreaDom } from "../editAreaDom.ts";
import { emptyText, fraction, mathLine, renderFixture, textLine } from "../renderedFixture.ts";
import type { ZoomPos } from "../types.ts";
import { LineChars } from "./charPositionSearch.ts";
import { closestVLineResolver } from "./closestVLineResolver.ts";
import { cursorPositionResolver } from "./cursorPositionResolver.ts";
import { linePointResolver } from "./linePointResolver.ts";
import { visualCursorBuilder } from "./visualCursorBuilder.ts";
import { visualLineExtractor } from "./visualLineExtractor.ts";

/**
 * Wraps behind "hello world this is ", which has 20 characters, so that index 20 is both the end
 * of the upper visual line and the start of the lower one.
 */
const wrapped = "hello world this is a wrapped text";
const area = (lines: string) => `<editarea class="root-editor text-mode">${lines}</editarea>`;

/** Where the caret of a position is drawn when the user came from `from`. */
function drawnPlace(line: HTMLElement, charIndex: number, from: ZoomPos, wanted?: ZoomPos) {
  // Of the third argument only the zoom container is read; its coordinates play no part. The last
  // one lets the resolver choose where a position has two places.
  const blocks = editAreaDom.findBlocks(line);
  const rows = visualLineExtractor.extract(line, blocks, from.zc);
  const tuple = new LineChars(line, blocks, from.zc).tupleAt(charIndex);
  const ivline = visualCursorBuilder.extractVLine(tuple, rows, from.zc);
  return closestVLineResolver.resolveMainPlace(ivline, wanted, rows).vline;
}

describe.each([1, 2])("at zoom %d", (zoom) => {
  // A click on a drawn caret must bring the caret there, wherever the line wraps, turns its
  // direction or holds blocks.
  test.each([
    ["a wrapped line", textLine(`<block>${wrapped}</block>`)],
    [
      "blocks among text",
      textLine(`<block>so </block>${fraction}<block> and then ${wrapped}</block>`),
    ],
    ["a right-to-left word", textLine("<block>abc שלום def</block>")],
    ["a line that ends in Hebrew", textLine("<block>abc שלום עולם</block>")],
    [
      "a wrapped right-to-left line",
      textLine("<block>שלום עולם abc def שלום עולם שלום</block>", { dir: "rtl" }),
    ],
    ["letters of several characters", textLine("<block>e\u0301a👨‍👩‍👧b🇩🇪c</block>")],
    [
      "a line of mathematics",
      mathLine(
        `<block>x</block><block class="Binary">+</block>${fraction}${fraction}<block>y</block>`,
      ),
    ],
  ])("every caret of %s can be hit", (_name, html) => {
    const { at, find } = renderFixture(area(html), { zoom });
    const line = find("line");
    const total = new LineChars(line, editAreaDom.findBlocks(line), at(0, 0).zc).total;
    // The total itself is included, since a line has one caret more than characters.
    for (let index = 0; index <= total; index++) {
      const place = drawnPlace(line, index, at(0, 0));
      // At half its height the point lies inside the caret's own visual line, not on the border to
      // the next.
      const pos = at(place.left, (place.top + place.bottom) / 2);
      const found = linePointResolver.build(line, pos);
      const again = drawnPlace(line, found.charIndex, pos, pos);
      // Two positions can share a place, so the found index may differ from the one asked for.
      // Only the place must agree, to within half a unit; the index is there to name the caret in
      // a failure.
      expect([index, again.left, again.top]).toEqual([
        index,
        expect.closeTo(place.left, 0),
        expect.closeTo(place.top, 0),
      ]);
    }
  });
});

describe("a point", () => {
  // Characters are 9.6 wide and visual lines 22 high.
  const lines = `${textLine(`<block>${wrapped}</block>`)}${textLine(emptyText)}${textLine("<block>end</block>")}`;

  // Carets 3 and 4 stand at 28.8 and 38.4 with their middle at 33.6, so 31 gives 3 and 35 gives 4.
  // The first line fills heights 0 to 44, the empty one 44 to 66 and the last 66 to 88.
  test.each([
    ["left of the text", [-20, 10], [0, 0]],
    ["between two letters", [31, 10], [0, 3]],
    ["on the right half of a letter", [35, 10], [0, 4]],
    ["right of a wrapped visual line: at its end", [199, 10], [0, 20]],
    ["left of the next visual line: at its start", [-5, 30], [0, 20]],
    ["above the first line", [12, -50], [0, 1]],
    ["on an empty line", [120, 56], [1, 0]],
    ["right of a short line", [150, 78], [2, 3]],
    ["below the last line", [12, 500], [2, 1]],
  ])("%s", (_name, [left, top], [lineIndex, charIndex]) => {
    const { at, find } = renderFixture(area(lines));
    const editor = find("editarea");
    const pos = at(left as number, top as number);
    // The editor is also passed as the element pointed at, so that the line has to come from the
    // point alone.
    const found = cursorPositionResolver.buildCursorPosition(editor, editor, pos);
    expect(found).toMatchObject({ lineIndex, charIndex, editor, requestGeoPos: pos });
  });

  // The numbers are the indexes expected left and right of the text. The right-to-left line has 5
  // + 3 characters and ends at its left, hence 8 before 0.
  test.each([
    ["ltr", ["and ", "שלום", " too"], 0, 12],
    ["ltr", ["and ", "שלום"], 0, 8],
    ["rtl", ["שלום ", "and"], 8, 0],
  ] as const)("beside a line that runs %s: %j", (dir, texts, before, behind) => {
    const html = texts.map((text) => `<block>${text}</block>`).join("");
    const { at, find } = renderFixture(area(textLine(html, { dir })));
    const line = find("line");
    const blocks = Array.from(line.querySelectorAll("block"), (block) =>
      block.getBoundingClientRect(),
    );
    // The first block in the text may be drawn rightmost, so the outer edges are taken over all
    // blocks.
    const [left, right] = [
      Math.min(...blocks.map((rect) => rect.left)),
      Math.max(...blocks.map((rect) => rect.right)),
    ];
    const origin = at(0, 0).zc.getMtLefTop().left;
    const indexAt = (x: number) =>
      linePointResolver.buildForWriting(line, at(x - origin, 10)).charIndex;
    const places = [left - 200, left - 1, right + 1, right + 200].map(indexAt);
    expect(places).toEqual([before, before, behind, behind]);
  });

  test("at a wrap keeps the caret in the visual line that was hit", () => {
    const { at, find } = renderFixture(area(lines));
    const line = find("line");
    const end = at(199, 10);
    const start = at(-5, 30);
    // Index 20 has the same number in both cases; only the point passed as wanted tells the upper
    // place from the lower.
    expect(drawnPlace(line, 20, end, end).top).toBeLessThan(10);
    expect(drawnPlace(line, 20, start, start)).toMatchObject({ left: 0 });
  });

  test("inside a block finds the area that owns it, and a block may refuse the caret", () => {
    const html = textLine(`<block>a</block>${fraction}<block>b</block>`);
    const { zc, at, find } = renderFixture(area(html));
    const editor = find("editarea");
    const numerator = find("editarea-line");
    const rect = zc && numerator.getBoundingClientRect();
    const origin = zc.getMtLefTop();
    const pos = at(rect.right - origin.left, rect.top - origin.top + 5);
    const build = () =>
      cursorPositionResolver.buildCursorPosition(editor, find("editarea-line block"), pos);
    // The point is at the numerator's right edge, so the caret goes behind its third character and
    // not beside the fraction in the outer line.
    expect(build()).toMatchObject({ editor: numerator, line: numerator, charIndex: 3 });

    find("compositeblock").classList.add("role-prevent-selection");
    const hit = cursorPositionResolver.buildCursorPosition(editor, find("compositeblock"), pos);
    expect(hit).toBeNull();
  });
});
