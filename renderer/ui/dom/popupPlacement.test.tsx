import { afterEach, beforeEach, expect, test } from "vitest";
import { page } from "vitest/browser";
import { popupPlacement } from "./popupPlacement.ts";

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
  const mainElement = addElement(
    document.body,
    `position: fixed; left: ${x}px; top: ${y}px; width: 50px; height: 20px`,
  );
  const request = { type: "fixed" as const, mainElement, elementToSearchContext: mainElement };
  expect(popupPlacement.suggestExpandPositionLeftTop(request, { width, height })).toMatchObject({
    left,
    top,
  });
});

test.each(["transform: translate(0)", "contain: layout"])(
  "inside an ancestor with %s a fixed popup still stands at its trigger",
  (style) => {
    const ancestor = addElement(
      document.body,
      `position: absolute; left: 90px; top: 70px; ${style}`,
    );
    const mainElement = addElement(ancestor, "width: 50px; height: 20px");
    const { left, top } = popupPlacement.suggestExpandPositionLeftTop({
      type: "fixed",
      mainElement,
      elementToSearchContext: mainElement,
    });
    const popup = addElement(ancestor, `position: fixed; left: ${left}px; top: ${top}px`);
    const { x, y } = popup.getBoundingClientRect();
    expect([x, y]).toEqual([90, 90]);
  },
);
