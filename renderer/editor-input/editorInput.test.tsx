/*
 * Drives a mounted editor in a real browser and compares the text form of its model with what the
 * keys should have produced. Most input goes through `userEvent`; events that must follow each
 * other without a gap are dispatched by hand, and compositions are sent over the Chrome DevTools
 * Protocol, which the browser therefore has to support. Each test mounts its own editor with a
 * starting block and a caret route, sends input, then reads the model, and waits for pending
 * updates where the page or a following key depends on them.
 */
import { describe, expect, test } from "vitest";
import { cdp, userEvent } from "vitest/browser";
import type { MathEditor } from "../editor-view/MathEditor.tsx";
import { modelFactory } from "../model/modelFactory.ts";
import type { Block, CursorRoute, EditorModel } from "../model/types.ts";
import { composite, enter, mountEditor, readText } from "./mountedEditor.tsx";

const textOf = (editor: MathEditor) => readText(editor.getModel());
const settled = (editor: MathEditor) => editor.rootBatchUpdater.waitFree();
const edit = (content?: string | Block, selected?: CursorRoute) =>
  mountEditor({ model: modelFactory.createEditorWith(content), selected });
/**
 * The caret starts inside the formula. Without content the formula is created with no `mathValue`
 * given.
 */
const formula = (content?: string | Block) =>
  edit(composite("\\inline-math", content ? { mathValue: content } : {}), enter(["mathValue"]));

const fractionInCell = () =>
  composite("\\table", {
    "0_1": composite("\\inline-math", { mathValue: composite("\\frac") }),
  });
/**
 * One key per level: the table cell, the content of its formula, then the numerator of the
 * fraction in it.
 */
const numerator = enter(["0_1", "mathValue", "numerator"]);

/**
 * The 11 letters repeat, so index 11 is "a" again and the 200th letter is "b" (199 % 11 = 1).
 * Neighbours differ, so a swapped pair shows up as well as a lost key.
 */
const letters = Array.from({ length: 200 }, (_, index) => "abcdefghijk"[index % 11]).join("");

describe("typing", () => {
  test.each([
    ["on a line", undefined, undefined, letters],
    [
      "in a fraction in a table cell",
      fractionInCell(),
      numerator,
      `\\table{}{\\inline-math{\\frac{${letters}}{}}}`,
    ],
  ])("200 keys without a pause arrive in order %s", async (_place, block, route, expected) => {
    const editor = await edit(block, route);
    await userEvent.keyboard(letters);
    // Read before waiting: the model must hold all keys as soon as they are sent, while the page
    // may follow later.
    expect(textOf(editor)).toBe(expected);
    await settled(editor);
    expect(document.querySelector("math-type")?.textContent).toContain(letters);
  });

  test("keys that need the caret wait for it, and all others behind them", async () => {
    const editor = await edit(undefined);
    const input = editor.getHiddenInput() as HTMLTextAreaElement;
    // Imitates a key that reaches the hidden input. There is no await between calls, so the editor
    // gets no pause in which to catch up.
    const type = (text: string) => {
      input.value = text;
      input.dispatchEvent(new InputEvent("input", { bubbles: true }));
    };
    const left = { key: "ArrowLeft", keyCode: 37, bubbles: true, cancelable: true };
    for (const letter of "ad") type(letter);
    // The caret has to move between "a" and "d" before "b" and "c" go in. If the letters overtook
    // the arrow, the text would be "adbc".
    input.dispatchEvent(new KeyboardEvent("keydown", left));
    for (const letter of "bc") type(letter);
    await expect.poll(() => textOf(editor)).toBe("abcd");
  });
});

describe("mathematics", () => {
  test.each([
    ["a script takes one character", "x^2y", "x\\power{2}y"],
    ["and a sign before it", "x^-1y", "x\\power{-1}y"],
    ["a dollar opens a formula in text", "a$x^2y", "a\\inline-math{x\\power{2}y}", "text"],
  ])("%s", async (_name, keys, expected, place?: string) => {
    // Only rows marked "text" start on a plain line; the others start in a formula, which the
    // comparison below wraps around the expected text.
    const editor = await (place === "text" ? edit() : formula());
    await userEvent.keyboard(keys);
    expect(textOf(editor)).toBe(place === "text" ? expected : `\\inline-math{${expected}}`);
  });

  test("a script that the caret has left takes nothing more", async () => {
    const editor = await formula(composite("\\frac", { numerator: "n" }));
    await userEvent.keyboard("^");
    // The click takes the caret from the new script into the fraction, whose numerator must then
    // receive the letters.
    const [first] = document.querySelectorAll("compositeblock compositeblock:last-child block");
    await userEvent.click(first as Element);
    await userEvent.keyboard("ab");
    // Where the click lands beside "n" is left open, so "nab" and "abn" both pass.
    expect(textOf(editor)).toMatch(/frac\{(n?ab|abn)\}/);
  });
});

test("undo and redo give each state back exactly", async () => {
  const editor = await edit(fractionInCell(), numerator);
  const states: (EditorModel | CursorRoute | undefined)[][] = [];
  const remember = () => {
    const { mainModel, mainSelected } = editor.getEditState();
    return [mainModel, mainSelected];
  };
  const keys = ["a", "b", "{Shift>}{ArrowLeft}{/Shift}", "c", "{Backspace}", "d", "e"];
  states.push(remember());
  for (const key of keys) {
    await userEvent.keyboard(key);
    const state = remember();
    // A key that leaves the model object the same only moves the selection, so it updates the last
    // state instead of adding one. Each state thus holds the selection from just before the next
    // change, which is what undo must bring back.
    if (state[0] !== states.at(-1)?.[0]) states.push(state);
    else states[states.length - 1] = state;
  }
  // The last state is the current one, so undo starts at the one before it, with one step for each
  // change of the model.
  for (const state of states.slice(0, -1).reverse()) {
    await userEvent.keyboard("{Control>}z{/Control}");
    expect(remember()).toEqual(state);
  }
  // Redo is compared by model only, not by selection.
  for (const state of states.slice(1)) {
    await userEvent.keyboard("{Control>}y{/Control}");
    expect(remember()[0]).toEqual(state[0]);
  }
});

describe("an input method", () => {
  const compose = (text: string) =>
    cdp().send("Input.imeSetComposition", {
      text,
      selectionStart: text.length,
      selectionEnd: text.length,
    });

  test("replaces what it has composed with each update", async () => {
    const editor = await edit("ab", enter([], 1));
    // Each update must replace the one before it: after "n" and "ni" the text is "anib", not
    // "annib".
    for (const text of ["n", "ni", "你", "你ha", "你好"]) {
      await compose(text);
      expect(textOf(editor)).toBe(`a${text}b`);
    }
    await cdp().send("Input.insertText", { text: "你好" });
    await userEvent.keyboard("c");
    expect(textOf(editor)).toBe("a你好cb");
  });

  test("ends when its text leaves a script", async () => {
    const editor = await formula();
    await userEvent.keyboard("x^");
    await compose("é");
    // The composed "é" fills the script, so the caret has to be behind it before "y" is typed.
    await settled(editor);
    await userEvent.keyboard("y");
    expect(textOf(editor)).toBe("\\inline-math{x\\power{é}y}");
  });
});
