/*
 * Pins down which command a key press gives, by system and by place of the caret. The large table
 * calls the two mappings directly, so neither the check for typed text nor the redo exception for
 * Linux takes part in it. The last test goes through keyCommandMapper instead, to cover typed
 * text. press builds the event from a written form, and caretIn answers the mapper's questions
 * about the place.
 */
import { describe, expect, test } from "vitest";
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import {
  DefaultKeyActionMapping,
  type KeyPress,
  keyCommandMapper,
  MacKeyActionMapping,
} from "./keyCommandMapper.ts";

type Place = "text" | "code" | "math" | "last cell" | "first element" | "field" | "raised text";

const caretIn = (place: Place) =>
  ({
    // Raised text is text mode too, so its Tab row holds only while the mapper asks for raised
    // text first; the other way round it would give "tab" instead of "step-out".
    isTextModeSelected: () => ["text", "code", "raised text"].includes(place),
    insideCodeSection: () => place === "code",
    isMathModeSelected: () => place !== "text",
    isAtSubSuperScript: () => place === "raised text",
    isFieldLineSelected: () => place === "field",
    isSelectedLineListType: () => false,
    isAtTabularCell: () => place === "last cell",
    isTabularCellsSelected: () => false,
    isLastTabularCell: () => place === "last cell",
    findPreviousElementNameOfComposite: () => null,
    // Only here is there an element to go on to; in plain "math" the same Tab finds none and steps
    // out.
    findNextElementNameOfComposite: () => (place === "first element" ? "sub1" : null),
  }) as unknown as ContainerModel;

/** "Ctrl+Shift+90" and the like. */
function press(keys: string): KeyPress {
  const parts = keys.split("+");
  // The key code has to come last; the modifiers before it may stand in any order.
  return {
    keyCode: Number(parts.at(-1)),
    key: "",
    metaKey: parts.includes("Cmd"),
    ctrlKey: parts.includes("Ctrl"),
    altKey: parts.includes("Alt"),
    shiftKey: parts.includes("Shift"),
  };
}

describe.each([
  ["macOS", MacKeyActionMapping, "Cmd"],
  ["other systems", DefaultKeyActionMapping, "Ctrl"],
])("on %s", (system, mapping, command) => {
  const isMac = system === "macOS";

  // An expected undefined means that the mapping has no command for the key; getCommandFrom would
  // report it as null.
  test.each<[string, Place, string | undefined]>([
    [`${command}+66`, "text", "toggle-bold"],
    [`${command}+66`, "math", "toggle-mathbf"],
    [`${command}+Shift+66`, "math", "toggle-mathbb"],
    [`${command}+Shift+67`, "text", "copy"],
    [`${command}+Shift+67`, "math", "toggle-mathcal"],
    [`${command}+Shift+76`, "text", "align-left"],
    [`${command}+Shift+76`, "math", undefined],
    [`${command}+Shift+55`, "math", "order-list"],
    [`${command}+Alt+50`, "text", "section-level-2"],
    [`${command}+Shift+90`, "text", isMac ? "redo" : "undo"],
    [`${command}+89`, "text", isMac ? undefined : "redo"],
    [`${command}+37`, "text", isMac ? "first-line" : "previous-break"],
    [`${command}+38`, "text", isMac ? "home" : "up"],
    ["36", "text", "first-line"],
    ["Ctrl+36", "text", "home"],
    ["Shift+Alt+40", "text", "duplicate-line"],
    ["Alt+65", "text", undefined],
    ["9", "text", "tab"],
    ["Shift+9", "text", "outdent"],
    ["Shift+9", "code", "tab"],
    ["9", "raised text", "step-out"],
    ["9", "last cell", "step-out"],
    ["9", "first element", "next-element"],
    ["Shift+9", "first element", "none"],
    ["9", "math", "step-out"],
    ["9", "field", undefined],
    ["Ctrl+9", "math", undefined],
  ])("%s in %s", (keys, place, expected) => {
    expect(mapping.map(press(keys), caretIn(place))).toBe(expected);
  });
});

test("letters and digits are text, with AltGr too", () => {
  const actionOf = (event: KeyPress) =>
    keyCommandMapper.getCommandFrom(event, caretIn("text")).action;
  expect(actionOf(press("Shift+53"))).toBeNull();
  const altGr = { ...press("Ctrl+Alt+65"), key: "ą" };
  // Without getModifierState the press counts as Ctrl+Alt+A, and Ctrl makes it a command. This
  // needs the mapping for other systems, as on macOS only Cmd does so.
  expect(actionOf(altGr)).toBe("select-all");
  expect(actionOf({ ...altGr, getModifierState: (name) => name === "AltGraph" })).toBeNull();
});
