import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { DocZoomContainer } from "../editor-view/editor/DocZoomContainer.ts";
import { suggestionBoxPositioner } from "./suggestionBoxPositioner.ts";

// The places are measured from the window's lower right corner.
test.each([
  ["where it fits", [500, 600], "all", "default", [500, 600]],
  ["over the line at the bottom", [500, 100], "all", "default", [500, 354]],
  ["above the line, when wished", [500, 100], "all", "avoid", [500, 459]],
  ["inside the right edge", [100, 600], "all", "default", [296, 600]],
  ["with the categories beside it", [100, 600], "categories", "default", [338, 600]],
] as const)("the box goes %s", async (_where, anchor, tab, prefer, expected) => {
  await page.viewport(1000, 800);
  const element = document.body.appendChild(document.createElement("div"));
  element.style.cssText = "position: absolute; left: 40px; top: 30px";
  for (const zoomRatio of [0.5, 1, 2]) {
    const zc = Object.assign(new DocZoomContainer(), { mtElement: element, zoomRatio });
    const [right, bottom] = [1000 - anchor[0], 800 - anchor[1]];
    const position = suggestionBoxPositioner.calculatePosition(
      tab,
      { left: (right - 40) / zoomRatio, top: (bottom - 30) / zoomRatio, zc },
      element,
      prefer,
    );
    expect(position).toEqual({ left: 1000 - expected[0], top: 800 - expected[1] });
  }
  element.remove();
});
