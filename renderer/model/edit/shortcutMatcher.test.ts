/*
 * Types sequences into real matchers and checks what comes out, first with the built-in shortcuts,
 * then with those of Z notation, the user's and hotkeys. A matcher only reports a match, so
 * typeText does the replacing and feeds its result back in as the text before the next letter.
 * Hotkeys go through matchHotkey instead, where the caller hands the first step back with the
 * second key.
 */
import { describe, expect, test } from "vitest";
import { GraphemeString } from "../records/graphemeText.ts";
import { modelFactory } from "../records/modelFactory.ts";
import type {
  HotkeyMatch,
  HotkeyShortcut,
  InputShortcut,
  ShortcutMatcher,
} from "../records/types.ts";
import { createShortcutMatcher, createZSpecMatcher } from "./shortcutMatcher.ts";

/** Types the text into a text block that already holds something, letter by letter. */
function typeText(matcher: ShortcutMatcher, text: string, mode: "text" | "math" = "text"): string {
  let result = "";
  for (const letter of text) {
    // Rebuilt for each letter from the replaced text, so a longer sequence has to match even after
    // its beginning has turned into a sign.
    const before = new GraphemeString(result);
    const match = matcher.matchSequenceByInsertedOneChar(before, letter, before.length);
    const line = mode === "text" ? match?.data.textModeLine : match?.data.mathModeLine;
    result += letter;
    if (!match || !line) continue;
    // The count includes the letter just added: "a->" loses 2 characters and keeps "a".
    const kept = [...result].slice(0, -match.replacementInfo.deletedCount).join("");
    result = kept + line.blocks.map((block) => block.text).join("");
  }
  return result;
}

describe("the built-in shortcuts", () => {
  test.each([
    ["<<<", "⋘"],
    [">>>", "⋙"],
    ["~~==", "≅"],
    ["~~/", "≉"],
    ["==/", "≢"],
    ["a=/b", "a≠b"],
    ["-:", "÷"],
    ["><", "≷"],
    ["a->", "a→"],
    ["a<->", "a↔"],
    ["a-->", "a⟶"],
    ["a==> <==>", "a⟹ ⟺"],
    ["a mod b", "a mod b"],
    ["~/a </b>/c", "~/a </b>/c"],
  ])("turn %s into %s in text", (typed, result) => {
    expect(typeText(createShortcutMatcher(), typed)).toBe(result);
  });

  // The same matches are found as in text, but the math line is read: "~/" stays as it is there
  // and becomes "≁" here. Both blanks around "mod" go with it.
  test.each([
    ["a->", "a\\rightarrow"],
    ["a<->", "a↔"],
    ["a mod b", "a\\modb"],
    ["a~/b</c", "a≁b≮c"],
  ])("turn %s into a block in math", (typed, result) => {
    expect(typeText(createShortcutMatcher(), typed, "math")).toBe(result);
  });

  test("tell how much is replaced, and by what", () => {
    // The emoji counts as one character, so offset 2 lies behind "-", and the "b" after it plays
    // no part.
    const match = createShortcutMatcher().matchSequenceByInsertedOneChar(
      new GraphemeString("👍🏽-b"),
      ">",
      2,
    );
    expect(match?.replacementInfo).toEqual({
      deletedCount: 2,
      textModeInsertedCount: 1,
      mathModeInsertedCount: 1,
      singleTextModeTextOnly: true,
      singleMathModeTextOnly: false,
    });
  });

  test("match text that an input method commits", () => {
    const [before, composed] = [new GraphemeString("a="), new GraphemeString("/")];
    const match = createShortcutMatcher().matchSequence(before, composed, 2);
    expect(match?.data.textModeLine?.blocks[0]?.text).toBe("≠");
  });
});

test("Z notation has its own", () => {
  const matcher = createZSpecMatcher();
  expect(typeText(matcher, "a<=b=>c@+-")).toBe("a≤b⇒c•+-");
  expect(typeText(matcher, "if ", "math")).toBe("if ");
  // The matcher passes this condition on without testing it; replaceSequence compares it with the
  // character in front.
  expect(
    matcher.matchSequenceByInsertedOneChar(new GraphemeString("if"), " ", 2)?.data,
  ).toMatchObject({ shortcut: { startAtLineOrWhiteSpace: true }, textModeLine: undefined });
});

test("the user's shortcuts hold over the built-in ones, and longer ones over shorter", () => {
  const line = modelFactory.createPureTextLine;
  const own = (sequence: string, result: string): InputShortcut => ({
    id: sequence,
    shortcut: { type: "char-sequence", sequence },
    textModeLine: line(result),
  });
  const matcher = createShortcutMatcher();
  // "=>" wins over a built-in one of equal length because the user's come first and sorting by
  // length is stable.
  matcher.setShortcutModels([own("=>", "1"), own("sc->", "2"), own("==>", "3")]);
  expect(typeText(matcher, "a=> sc-> -> ==>")).toBe("a1 2 → 3");
});

test("a hotkey of two steps takes its second key with the same modifiers", () => {
  const matcher = createShortcutMatcher();
  const hotkey = (id: string, keyCode: number, secondKeyCode?: number): HotkeyShortcut => ({
    id,
    shortcut: { type: "hot-key", control: true, keyCode, secondKeyCode },
  });
  matcher.setShortcutModels([hotkey("km", 75, 77), hotkey("kl", 75, 76), hotkey("m", 77)]);
  const press = (keyCode: number, first?: HotkeyMatch, ctrlKey = true) => {
    const modifiers = { ctrlKey, shiftKey: false, altKey: false, metaKey: false };
    return matcher.matchHotkey?.({ ...modifiers, keyCode }, first);
  };
  const first = press(75);
  expect(first).toEqual({ type: "first-matched", keyCode: 75 });
  expect(press(76, first)).toMatchObject({ type: "matched", data: { id: "kl" } });
  expect(press(77, first)).toMatchObject({ type: "matched", data: { id: "km" } });
  expect(press(77)).toMatchObject({ type: "matched", data: { id: "m" } });
  // Without Control neither the second step nor a fresh start fits, as all four modifiers have to
  // agree exactly.
  expect(press(76, first, false)).toBeUndefined();
});
