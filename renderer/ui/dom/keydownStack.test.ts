/*
 * Presses keys on a bare event target set in place of the window, and checks which handlers ran
 * and whether the default action was prevented.
 */
import { expect, test, vi } from "vitest";
import { type KeydownHandler, keydownStack } from "./keydownStack.ts";

test("the newest key handler comes first and can keep the key", () => {
  const page = new EventTarget();
  vi.stubGlobal("window", page);
  const calls: string[] = [];
  const press = () => {
    calls.length = 0;
    const event = new Event("keydown", { cancelable: true });
    page.dispatchEvent(event);
    return [...calls, event.defaultPrevented];
  };
  const dialog: KeydownHandler = () => calls.push("dialog");
  const drag: KeydownHandler = (info) => {
    calls.push("drag");
    info.stopOther = true;
  };
  const closing: KeydownHandler = () => {
    calls.push("closing");
    keydownStack.remove(closing);
    keydownStack.remove(dialog);
  };
  keydownStack.stack(dialog);
  expect(press()).toEqual(["dialog", false]);
  keydownStack.stack(drag);
  expect(press()).toEqual(["drag", true]);
  keydownStack.remove(drag);
  keydownStack.stack(closing);
  // `closing` removes `dialog` during the press, so `dialog` is skipped although the loop began
  // with it; the next press finds no handler.
  expect(press()).toEqual(["closing", false]);
  expect(press()).toEqual([false]);
  vi.unstubAllGlobals();
});
