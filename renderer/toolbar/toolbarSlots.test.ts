/*
 * Replays short strings of toolbar requests on a fresh `ToolbarSlots` and compares what is shown,
 * from left to right. Each word picks a slot and is also the element type of its component, so the
 * shown slots can be read back as a string of the same words.
 */
import { createElement } from "react";
import { expect, test } from "vitest";
import type { ToolbarSlot } from "../editor-view/types.ts";
import { ToolbarSlots } from "./toolbarSlots.ts";

const slotNames: Readonly<Record<string, ToolbarSlot>> = {
  line: "LineSettings",
  table: "TableSettings",
  selection: "SelectionSettings",
  diagram: "DiagramSettings",
};

/** Plays requests such as "table line -table" and tells what the toolbar shows then. */
function showAfter(requests: string, mathOptionOnly = false): string {
  const slots = new ToolbarSlots();
  for (const request of requests.split(" ")) {
    // The minus is taken off for the lookup, so "-table" and "table" mean the same slot. Every
    // word has to be a key of `slotNames`.
    const key = slotNames[request.replace("-", "")] as ToolbarSlot;
    if (request.startsWith("-")) slots.request({ type: "remove", key });
    else slots.request({ type: "add", key, component: createElement(request) });
  }
  return slots
    .getShown(mathOptionOnly)
    .map(({ component }) => component.type)
    .join(" ");
}

test.each([
  ["selection line", "line selection"],
  ["selection table line", "line table selection"],
  // The caret stays in the table, and then leaves it.
  ["selection table line selection table line selection", "line table selection"],
  ["selection table line selection line", "line selection"],
  ["selection table line diagram", "diagram"],
  ["selection line diagram selection", "line selection"],
  ["selection line diagram -diagram", "line selection"],
])("after %s the toolbar shows %s", (requests, shown) => {
  expect(showAfter(requests)).toBe(shown);
});

test("an editor for one formula shows no line settings", () => {
  // Both slots are filled here; the line settings are left out only when the keys are picked for
  // showing.
  expect(showAfter("line selection", true)).toBe("selection");
});
