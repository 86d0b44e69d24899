/*
 * Drives a mounted editor through 90 seeded random edits, each at a freshly picked selection, and
 * checks the whole model after every one. Then it undoes them all and expects the starting lines
 * back. Selection, edit and check each wait for drawing, so no step works on a stale view.
 */
import { afterEach, expect, test } from "vitest";
import { getController } from "../editor-input/editorContainerController.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { createRandom, findUnlawful, pickRoutes, type Random } from "../model/edit/randomEdits.ts";
import { assignIds } from "../model/records/idAssigner.ts";
import type { LineModel } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import {
  composite,
  line,
  mountLines,
  pressKey,
  unmountEditor,
  whenDrawn,
} from "./mountedEditor.tsx";

// What people do, in any order and at any place. The seed is fixed: the same step fails again.

afterEach(unmountEditor);

/**
 * `String.raw` keeps the backslashes; in a plain template the `\t` of `\table` would become a tab.
 */
const inserted =
  String.raw`\table \theorem \math-container \align \inline-math \exercise \page-break
  \horizontal-line \boxed-container \code-section \latex-table \text-mode-group \frac`.split(/\s+/);
/**
 * These are functions so that each paste builds its lines anew and no two pastes share objects.
 */
const pasted: readonly (() => readonly LineModel[])[] = [
  () => [line("pasted")],
  () => [line("first"), line(composite("\\table", { "0_0": "a" })), line("last")],
  () => [{ ...line("Title"), style: { listType: "section" } }, line("text")],
  () => [line(composite("\\math-container", { mathValue: "x" }))],
];

const ctrl = { ctrlKey: true };
/**
 * Repeats are weights: the plain key 8 (Backspace) fills three of the 13 entries.
 */
const keys: readonly (readonly [keyCode: number, modifiers?: KeyboardEventInit])[] = [
  ...[8, 8, 8, 13, 13, 46, 46, 9].map((code) => [code] as const),
  [8, ctrl],
  [46, ctrl],
  [49, { ...ctrl, altKey: true }],
  [55, { ...ctrl, shiftKey: true }],
  [56, { ...ctrl, shiftKey: true }],
];

async function edit(editor: MathEditor, random: Random): Promise<string> {
  // Of the values 0 to 7, four press a key, one types, two insert a command and one pastes.
  const way = random.below(8);
  if (way < 4) {
    const [keyCode, modifiers] = random.pick(keys);
    await pressKey(editor, keyCode, modifiers);
    return `key ${keyCode} ${JSON.stringify(modifiers)}`;
  }
  if (way < 5) {
    editor.insertText("ab");
    return "text";
  }
  if (way < 7) {
    const command = random.pick(inserted);
    editor.insertBySymbolInfo(symbolRegistry.getByName(command) as SymbolInfo);
    return command;
  }
  const lines = assignIds(random.pick(pasted)());
  editor.handleResult(getController(editor).insertLines(lines, editor.getContainerModel()));
  return "paste";
}

test.each([1, 2, 3])(
  "any edit leaves a lawful document, and undo leads back (%s)",
  async (seed) => {
    const random = createRandom(seed);
    const editor = await mountLines([
      line("First words"),
      line(composite("\\table")),
      line("last"),
    ]);
    // Kept by reference, not copied, so the final comparison relies on edits leaving these objects
    // unchanged.
    const first = editor.getModel().lines;
    for (let step = 0; step < 90; step++) {
      const [main, extended] = pickRoutes(editor.getModel(), random);
      batchedUpdates.in(() => editor.setSelection(extended, main));
      await whenDrawn();
      const name = await edit(editor, random);
      await whenDrawn();
      // Names the step, the edit and both routes, so a failure can be traced without running the
      // seed by hand.
      const where = `step ${step}, ${name} at ${JSON.stringify([main, extended])}`;
      expect(findUnlawful(editor.getModel()), where).toBeUndefined();
    }
    // 100 undos for 90 steps leave some over; those must change nothing once the start is reached.
    for (let step = 0; step < 100; step++) await pressKey(editor, 90, ctrl);
    expect(editor.getModel().lines).toEqual(first);
  },
);
