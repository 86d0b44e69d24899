/*
 * Checks in a browser window where suggestionBoxPositioner puts the box for a given window size,
 * anchor, tab and preference. The helper findPlace turns a wanted window position into an anchor
 * relative to a placed element, so that one expected place holds at several zoom ratios.
 */
import { afterEach, expect, test } from "vitest";
import { page } from "vitest/browser";
import { DocZoomContainer } from "../editor-view/editor/DocZoomContainer.ts";
import { type PreferPosition, suggestionBoxPositioner } from "./suggestionBoxPositioner.ts";
import type { SuggestionTab } from "./suggestionLists.ts";

const element = document.createElement("div");
element.style.cssText = "position: absolute; left: 40px; top: 30px";
afterEach(() => element.remove());

function findPlace(
  [left, top]: readonly [number, number],
  tab: SuggestionTab,
  prefer: PreferPosition,
  zoomRatio = 1,
) {
  document.body.append(element);
  const zc = Object.assign(new DocZoomContainer(), { mtElement: element, zoomRatio });
  // Takes off the element's offset of 40 and 30, then the zoom: the window position 500, 200 at
  // ratio 2 becomes 230, 85. The offsets must match the style above.
  const anchor = { left: (left - 40) / zoomRatio, top: (top - 30) / zoomRatio, zc };
  return suggestionBoxPositioner.calculatePosition(tab, anchor, element, prefer);
}

// The places are measured from the window's lower right corner.
test.each([
  ["where it fits", [500, 600], "all", "default", [500, 600]],
  ["over the line at the bottom", [500, 100], "all", "default", [500, 354]],
  ["above the line, when wished", [500, 100], "all", "avoid", [500, 459]],
  ["inside the right edge", [100, 600], "all", "default", [296, 600]],
  ["with the categories beside it", [100, 600], "categories", "default", [338, 600]],
] as const)("the box goes %s", async (_where, [right, bottom], tab, prefer, expected) => {
  // At this height the box may reach down to 800 - 40 = 760. With the anchor at 700 and a box
  // height of 314, "default" gives 760 - 314 = 446 and "avoid" gives 700 - 45 - 314 = 341.
  await page.viewport(1000, 800);
  for (const zoomRatio of [0.5, 1, 2]) {
    const place = findPlace([1000 - right, 800 - bottom], tab, prefer, zoomRatio);
    expect(place).toEqual({ left: 1000 - expected[0], top: 800 - expected[1], shortage: 0 });
  }
});

test.each([
  ["below", 300, 300],
  ["above", 380, 75],
])("in a low window a lower box stands %s the line, when wished", async (_side, line, top) => {
  await page.viewport(1000, 600);
  // The box may end at 560. From 300 there are 260 pixels below and 180 above, so it stays and
  // lacks 614 - 560 = 54. From 380 there are 180 below and 260 above, so it moves up, stops at 75
  // and lacks 75 + 314 - 335 = 54.
  expect(findPlace([100, line], "all", "avoid")).toEqual({ left: 100, top, shortage: 54 });
});
