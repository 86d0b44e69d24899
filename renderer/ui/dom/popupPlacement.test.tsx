/*
 * Checks popup positions in a real browser layout, first as plain numbers for each way of fitting,
 * then by opening a popup and asking what is drawn at its corner.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { page } from "vitest/browser";
import { popupPlacement } from "./popupPlacement.ts";
import { showOnTop } from "./showOnTop.ts";

// The expected numbers below hold for this window size and a margin of 8.
beforeEach(() => page.viewport(800, 600));
afterEach(() => document.body.replaceChildren());

function addElement(parent: Element, style: string): HTMLElement {
  const element = document.createElement("div");
  element.style.cssText = style;
  parent.append(element);
  return element;
}

// The trigger is 20 high and 50 wide.
test.each([
  ["below", [100, 100], [200, 300], [100, 120]],
  ["above where the window ends", [100, 480], [200, 300], [100, 179]],
  ["pinned to the bottom without room on either side", [100, 280], [200, 400], [100, 192]],
  ["at the top when taller than the window", [100, 280], [200, 700], [100, 8]],
  ["moved in from the right edge", [700, 100], [200, 100], [592, 120]],
  ["at the left edge when wider than the window", [700, 100], [900, 100], [8, 120]],
])("a popup stands %s", (_name, [x, y], [width = 0, height = 0], [left, top]) => {
  // Above: 500 + 300 passes 592, so the top is 480 - 300 - 1 = 179. Pinned: 400 fits neither below
  // nor above, which leaves 600 - 400 - 8 = 192.
  const mainElement = addElement(
    document.body,
    `position: fixed; left: ${x}px; top: ${y}px; width: 50px; height: 20px`,
  );
  expect(popupPlacement.suggestExpandPositionLeftTop(mainElement, { width, height })).toEqual({
    left,
    top,
  });
});

// A document's page is zoomed, and lays out its groups of lines on their own.
test("above a page that clips, moves and zooms its content a popup still stands at its trigger", () => {
  const around = addElement(
    document.body,
    "position: absolute; left: 90px; top: 70px; overflow: hidden; contain: strict; zoom: 1.5; width: 60px; height: 30px",
  );
  const trigger = addElement(around, "width: 50px; height: 20px");
  const popup = addElement(around, "width: 100px; height: 80px");
  showOnTop(popup);
  const { left, top } = popupPlacement.suggestExpandPositionLeftTop(trigger);
  Object.assign(popup.style, { left: `${left}px`, top: `${top}px` });
  const { x, y } = trigger.getBoundingClientRect();
  // The trigger's 20 pixels measure 30 under the zoom of 1.5, while the popup keeps its own size.
  expect(popup.getBoundingClientRect()).toMatchObject({ x, y: y + 30, width: 100, height: 80 });
  // A point just inside the popup's far corner, beyond the box that clips.
  expect(document.elementFromPoint(x + 99, y + 109)).toBe(popup);
});
