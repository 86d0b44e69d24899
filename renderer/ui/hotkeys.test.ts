/*
 * Turns simulated key presses into readable shortcut text, and checks that a detected shortcut
 * still matches its event after a trip through JSON.
 */
import { expect, test } from "vitest";
import { hotkeys } from "./hotkeys.ts";

/**
 * The spread follows the four false flags, so a case names just the modifiers that are held down.
 */
const press = (keyCode: number, modifiers = {}) => ({
  shiftKey: false,
  altKey: false,
  ctrlKey: false,
  metaKey: false,
  ...modifiers,
  keyCode,
});

test.each([
  [press(75, { ctrlKey: true, shiftKey: true }), "Ctrl+Shift+K"],
  [
    press(65, { metaKey: true, ctrlKey: true, altKey: true, shiftKey: true }),
    "Win+Ctrl+Alt+Shift+A",
  ],
  [press(17, { ctrlKey: true }), "Ctrl"],
  [press(8, { altKey: true }), "Alt+BACKSPACE / DELETE"],
  [press(63), "SS"],
  [press(99), "3"],
  [press(220), "\\"],
  [press(250, { ctrlKey: true }), "Ctrl+NONE"],
])("%o reads %s", (event, text) => {
  expect(hotkeys.hotkeyInfoToText(hotkeys.detect(event))).toBe(text);
});

test("a stored shortcut matches its keys alone, the default none", () => {
  const event = press(75, { ctrlKey: true });
  const stored = JSON.stringify(hotkeys.detect(event));
  expect(hotkeys.match(event, hotkeys.safeParseHotkey(stored))).toBe(true);
  expect(hotkeys.match(press(75), hotkeys.safeParseHotkey(stored))).toBe(false);
  // Missing, empty, malformed and incomplete stored text must each give a shortcut that this press
  // does not match.
  for (const text of [undefined, "", "abc", "{}"]) {
    expect(hotkeys.match(press(220), hotkeys.safeParseHotkey(text))).toBe(false);
  }
});
