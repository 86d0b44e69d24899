/*
 * Plays a drag with made-up mouse events and compares the log of the three callbacks. The press
 * names no base element or container, so the handler falls back to the body and the document, and
 * events sent to the root element bubble up to it.
 */
import { expect, test, vi } from "vitest";
import { ElementMovingHandler } from "./ElementMovingHandler.ts";

function startDrag() {
  const handler = new ElementMovingHandler<string>();
  const calls: unknown[] = [];
  handler.onMovingStarted = () => calls.push("started");
  handler.onMoving = (delta) => calls.push(delta);
  handler.onMoved = (info) => calls.push(["moved", info.customData, info.didMove]);
  handler.mouseDown(new MouseEvent("mousedown", { clientX: 50, clientY: 60 }), "data");
  return { handler, calls };
}

// Outside the window the browser sends the events of a held pointer to the root element.
const send = (type: string, clientX = 0, clientY = 0) =>
  document.documentElement.dispatchEvent(new MouseEvent(type, { clientX, clientY, bubbles: true }));

test("a drag goes on outside the window and ends there", () => {
  const { handler, calls } = startDrag();
  send("mousemove", -30, 70);
  send("mouseup", -30, 70);
  // This move comes after the release and must leave no entry.
  send("mousemove", 0, 0);
  // The delta counts from the press: -30 - 50 = -80 and 70 - 60 = 10.
  expect(calls).toEqual(["started", { x: -80, y: 10 }, ["moved", "data", true]]);
  expect(handler.movingInfo).toBeNull();
});

test("a press without a move is a click", () => {
  const { calls } = startDrag();
  send("mouseup");
  expect(calls).toEqual([["moved", "data", false]]);
});

test("a cancelled drag reports nothing more", () => {
  const { handler, calls } = startDrag();
  const removed = vi.spyOn(document, "removeEventListener");
  handler.cancel();
  send("mousemove", 5, 5);
  send("mouseup");
  expect(calls).toEqual([]);
  // The empty log alone would also hold with listeners left behind, since they do nothing without
  // a `movingInfo`.
  expect(removed).toHaveBeenCalled();
});
