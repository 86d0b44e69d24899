/*
 * Checks how the rendered editor is read: finding lines, blocks and areas, walking up from a
 * drawing, caching rectangles, stacking a popup over later lines and listing headings. Each test
 * renders a small piece of markup through the fixture and puts its questions to the resulting
 * elements, mostly through their ids. The line tests run the same expectations over four layouts,
 * since groups and containers must not show in the answers.
 */
import { describe, expect, test, vi } from "vitest";
import { editAreaDom } from "./editAreaDom.ts";
import { sectionLineSelector } from "./lines/sectionLineSelector.ts";
import { emptyText, fraction, mathLine, renderFixture, textLine } from "./renderedFixture.ts";

const line = (name: string) => `<line class="root text-mode" id="${name}"><blocks></blocks></line>`;
const lazy = (name: string) => `<lazy-line id="${name}"></lazy-line>`;
const ids = (elements: readonly (Element | undefined)[]) => elements.map((element) => element?.id);

// Each row gives the tags around the first two lines and around the third; empty strings leave the
// three lines as direct siblings.
describe.each([
  ["lines in groups", ["<line-group>", "</line-group>", "<line-group>", "</line-group>"]],
  ["lines without groups", ["", "", "", ""]],
])("%s", (_name, [open, close, openNext, closeNext]) => {
  const lines = `${open}${line("a")}${lazy("b")}${close}${openNext}${line("c")}${closeNext}`;

  // Without a container, a ref-tag follows the lines as their sibling, and it must be neither
  // counted nor returned as the line after "c".
  test.each(["", "area-container"])("are those of the area, inside %j too", (container) => {
    const inner = container
      ? `<${container}>${lines}</${container}>`
      : `${lines}<ref-tag></ref-tag>`;
    const { find } = renderFixture(`<editarea>${inner}</editarea>`);
    const area = find("editarea");
    // The lazy line "b" is left out unless placeholders are asked for, while the index lookups
    // below count it in every case.
    expect(ids(editAreaDom.findEditLines(area))).toEqual(["a", "c"]);
    expect(ids(editAreaDom.findEditLines(area, true))).toEqual(["a", "b", "c"]);
    expect([0, 1, 2, 3].map((index) => editAreaDom.findLineByIndex(area, index)?.id)).toEqual([
      "a",
      "b",
      "c",
      undefined,
    ]);
    // With groups, "c" is at 0 in its own group, and the two lines of the group before it make
    // that 2.
    expect(["#a", "#b", "#c"].map((id) => editAreaDom.findEditLineIndex(area, find(id)))).toEqual([
      0, 1, 2,
    ]);
    // An area is not one of its own lines, so it has no index.
    expect(editAreaDom.findEditLineIndex(area, area)).toBe(-1);
    expect(ids([editAreaDom.getFirstEditLine(area), editAreaDom.getLastEditLine(area)])).toEqual([
      "a",
      "c",
    ]);
    // With groups, the step from "b" to "c" climbs out of one group and enters the next at its
    // first line; the way back enters at the last.
    const neighbours = ["#a", "#b", "#c"].map((id) => [
      editAreaDom.findPrevLine(find(id))?.id,
      editAreaDom.getNextLine(find(id))?.id,
    ]);
    expect(neighbours).toEqual([
      [undefined, "b"],
      ["a", "c"],
      ["b", undefined],
    ]);
  });
});

// The number is how many blocks are expected: prefixes, the baselineblock and the ref-tag stand
// beside the blocks and don't count, so the line of mathematics has 2.
test.each([
  ["a prefix and blocks", "<prefix></prefix><blocks><block></block></blocks>", 1],
  [
    "a first line's prefix",
    "<first-line-prefix></first-line-prefix><prefix></prefix><blocks><block></block></blocks>",
    1,
  ],
  ["blocks alone", "<blocks><block></block></blocks>", 1],
  [
    "mathematics with a tag",
    "<baselineblock></baselineblock><ref-tag></ref-tag><block></block><compositeblock></compositeblock>",
    2,
  ],
  ["nothing", `<baselineblock></baselineblock>${emptyText}`, 0],
])("the blocks of a line with %s", (_name, html, count) => {
  const { find } = renderFixture(`<line>${html}</line>`);
  expect(editAreaDom.findBlocks(find("line"))).toHaveLength(count);
});

test("from a drawing inside a line the way up leads to the line, not to a stroke", () => {
  // The stroke's local name is "line" as well, but it is an SVG element and not an HTML one, so
  // the walk must pass it.
  const drawing = `<compositeblock data-command="\\diagram"><svg><line id="stroke" /></svg></compositeblock>`;
  const { find } = renderFixture(`<editarea>${textLine(drawing)}</editarea>`);
  expect(editAreaDom.closetEditLine(find("#stroke"))).toBe(find("line.root"));
});

test("a composite's areas are its own, and it may keep the caret out", () => {
  const { find } = renderFixture(
    textLine(`<compositeblock id="outer" data-command="\\boxed"><div><editarea id="own">
      ${mathLine(fraction)}</editarea></div></compositeblock>`),
  );
  // The area is found through the plain div around it, and the search doesn't go on inside an area
  // once it is found.
  const outer = find("#outer");
  expect(ids(editAreaDom.findEditors(outer))).toEqual(["own"]);
  expect(editAreaDom.hasChildEditorAndAllowMoveInside(outer)).toBe(true);
  // A block's view is read from this property of its element, so a plain object can stand there
  // and refuse the caret.
  Object.assign(outer, { componentInstance: { shouldNotMoveOutsideEditor: () => true } });
  expect(editAreaDom.hasChildEditorAndAllowMoveInside(outer)).toBe(false);
});

test("a rectangle is read once in a cache window", () => {
  const { find } = renderFixture(textLine("<block>a</block>"));
  // The spy wraps the method of this one element and has to be in place before the window opens,
  // or the first read would go uncounted.
  const read = vi.spyOn(find("line"), "getBoundingClientRect");
  editAreaDom.cacheGetElementRectWithin(() => {
    editAreaDom.getElementRect(find("line"));
    editAreaDom.getElementRect(find("line"));
  });
  expect(read).toHaveBeenCalledTimes(1);
});

test("what hangs out of the line in use lies over the lines of the next group", () => {
  const popup =
    '<compositeblock id="popup" style="position: absolute; top: 100%; left: 0">p</compositeblock>';
  const { find } = renderFixture(`<editarea class="text-mode">
    <line-group>${textLine(`<block>a</block>${popup}`, { className: "selected" })}</line-group>
    <line-group>${textLine("<block>below</block>")}</line-group></editarea>`);
  // The point lies just inside the popup's corner, where the popup hangs below its own line. This
  // needs real layout and painting, because elementFromPoint answers with the topmost element
  // there.
  const { left, top } = find("#popup").getBoundingClientRect();
  expect(document.elementFromPoint(left + 2, top + 5)?.id).toBe("popup");
});

test("headings are listed with their numbers, long ones cut", () => {
  const section = (text: string) =>
    textLine(`<block>${text}</block>`, { className: "section" })
      .replace("<line ", '<line data-line-id="n7" ')
      .replace("<prefix></prefix>", "<prefix>1.2</prefix>");
  // The limit is 50 characters with the dots included: 50 stay whole, while 51 become the first 47
  // and three dots. Both headings carry the same line id, so only their texts tell them apart.
  const { root } = renderFixture(section("x".repeat(50)) + section("y".repeat(51)));
  expect(sectionLineSelector.select(root)).toEqual([
    { lineId: "n7", prefix: "1.2", text: "x".repeat(50) },
    { lineId: "n7", prefix: "1.2", text: `${"y".repeat(47)}...` },
  ]);
});
