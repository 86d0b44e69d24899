/*
 * Checks the round trip of a shortcut: a key press is detected, written as text, stored as JSON,
 * read back and matched against the same press. Further cases cover stored text that can't be read
 * and shortcuts of two steps.
 */
import { expect, test } from "vitest";
import type { HotkeyInfo } from "../../model/records/types.ts";
import { hotkeyLabel } from "./hotkeyLabel.ts";
import { hotkeys } from "./hotkeys.ts";

const press = (keyCode: number, held: Partial<KeyboardEvent> = {}) => ({
  shiftKey: false,
  altKey: false,
  ctrlKey: false,
  metaKey: false,
  ...held,
  keyCode,
});

// Code 63 has no sign of its own, so its table name "ß" is capitalised to "SS", while a typed "ß"
// stays as it is. "Dead" is longer than one character, so the table's name for 222 is used
// instead.
test.each([
  [press(75, { ctrlKey: true, shiftKey: true }), "Ctrl+Shift+K", false],
  [press(17, { ctrlKey: true }), "Ctrl", true],
  [press(8, { altKey: true }), "Alt+BACKSPACE / DELETE", false],
  [press(250, { ctrlKey: true }), "Ctrl+NONE", false],
  [
    press(65, { metaKey: true, ctrlKey: true, altKey: true, shiftKey: true }),
    "Win+Ctrl+Alt+Shift+A",
    false,
  ],
  [press(63), "SS", false],
  [press(192, { ctrlKey: true, key: "ö" }), "Ctrl+Ö", false],
  [press(219, { ctrlKey: true, key: "ß" }), "Ctrl+ß", false],
  [press(222, { ctrlKey: true, key: "Dead" }), "Ctrl+'", false],
])("a press is named, stored and recognised again: %#", (event, text, modifierOnly) => {
  const info = hotkeys.detect(event);
  expect(hotkeys.hotkeyInfoToText(info)).toBe(text);
  expect(info.modifierOnly).toBe(modifierOnly);
  const stored = hotkeys.safeParseHotkey(JSON.stringify(info));
  expect(hotkeys.match(event, stored)).toBe(true);
  // One differing modifier is enough to refuse the match.
  expect(hotkeys.match({ ...event, shiftKey: !event.shiftKey }, stored)).toBe(false);
});

const backslash: HotkeyInfo = { keyCode: 220 };

test.each([undefined, "", "abc", "null", "5", "[1]"])(
  "unreadable text %j is a backslash",
  (text) => {
    const info = hotkeys.safeParseHotkey(text);
    expect(info).toEqual(backslash);
    // The editor sees the plain backslash itself.
    expect(hotkeys.match(press(220), info)).toBe(false);
  },
);

// The second step is written without modifiers, as they are the same for both. Control counts 1
// and shift 8, which makes the 9 below.
test("a shortcut of two steps names both keys", () => {
  const first = { type: "hot-key", control: true, shift: true, keyCode: 75 } as const;
  expect(hotkeyLabel.getText({ ...first, secondKeyCode: 77 })).toBe("Ctrl+Shift+K,M");
  expect(hotkeyLabel.getText({ type: "char-sequence", sequence: "->" })).toBe("->");
  expect(hotkeyLabel.constructModifierHashForShorctut(first)).toBe(9);
});
