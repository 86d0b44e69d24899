/*
 * Checks that what stands in a line survives changes around it. One test moves two tables between
 * lines by key presses and compares the elements on the page by identity, then clicks, types and
 * deletes to see that they still work. The other swaps a diagram for one that can't be drawn and
 * back, first through the model and then through the state of its view alone.
 */
import type { Component } from "react";
import { afterEach, expect, test } from "vitest";
import { keyHandledResults } from "../editor-input/keys/keyHandledResults.ts";
import type { LineModel } from "../model/records/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import {
  composite,
  line,
  mountLines,
  pressKey,
  readText,
  unmountEditor,
  whenDrawn,
} from "./mountedEditor.tsx";

afterEach(unmountEditor);

/**
 * Key codes for pressKey. The name enter stands for a number here, not for the helper that builds
 * routes.
 */
const [backspace, enter, right] = [8, 13, 39];

test("a table keeps its elements while Enter and Backspace take it from line to line", async () => {
  const tables = ["a", "b"].map((text) =>
    composite("\\latex-table", { "0_0": text }, { row: 1, column: 2 }),
  );
  const editor = await mountLines([line("x", ...tables, "y")], {
    selected: { lineIndex: 0, charIndex: 1 },
  });
  const drawn = () => [...document.querySelectorAll<HTMLElement>("compositeblock.role-tabular")];
  // The first child of each line's blocks is left out; the rest are its texts and tables in order.
  const readLines = () =>
    [...document.querySelectorAll("line.root > blocks")].map(({ children }) =>
      [...children].slice(1).map((element) => element.textContent?.trim()),
    );
  // Kept from before the first key press, to be compared with what is on the page after the moves.
  const [first, second] = drawn();
  expect(readLines()).toEqual([["x", "a", "b", "y"]]);

  await pressKey(editor, enter);
  expect(readLines()).toEqual([["x"], ["a", "b", "y"]]);
  await pressKey(editor, backspace);
  expect(readLines()).toEqual([["x", "a", "b", "y"]]);
  // A table counts as one place for the caret: 1 is after "x", 2 is after the first table.
  editor.setSelected({ lineIndex: 0, charIndex: 2 });
  await editor.rootBatchUpdater.waitFree();
  await pressKey(editor, enter);
  expect(readLines()).toEqual([
    ["x", "a"],
    ["b", "y"],
  ]);
  expect(drawn()).toEqual([first, second]);
  // Equality alone would also accept new elements with the same content; toBe asks for the very
  // same ones.
  expect(drawn()[0]).toBe(first);
  expect(drawn()[1]).toBe(second);

  // The moved table hears the pointer, and what is typed goes into it.
  const cell = second?.querySelector("block") as HTMLElement;
  const { left, top } = cell.getBoundingClientRect();
  // One pixel from the left edge the caret lands before the "b", so the typed text gives "new b".
  const press = { bubbles: true, clientX: left + 1, clientY: top + 5 };
  cell.dispatchEvent(new MouseEvent("mousedown", press));
  cell.dispatchEvent(new MouseEvent("mouseup", press));
  await editor.rootBatchUpdater.waitFree();
  editor.insertText("new ");
  await editor.rootBatchUpdater.waitFree();
  expect(readText(editor.getModel())).toBe("x\\latex-table{a}{}\n\\latex-table{new b}{}y");
  expect(second?.textContent).toContain("new b");

  // From the start of the first line to behind the table in the second: both tables and the line
  // break are in it, and "y" is left.
  editor.setSelection({ lineIndex: 0, charIndex: 0 }, { lineIndex: 1, charIndex: 1 });
  await editor.rootBatchUpdater.waitFree();
  await pressKey(editor, backspace);
  await pressKey(editor, right);
  expect(readLines()).toEqual([["y"]]);
  expect(drawn()).toEqual([]);
});

test("a drawing that fails leaves a sign in its place, and is there again when it is sound", async () => {
  const drawing = composite("\\diagram");
  // A circle without data makes the drawing fail. The block keeps its id, by which show finds the
  // one to replace.
  const broken = { ...drawing, shapes: [{ id: "dp1", type: "circle", data: null }] };
  const caret = { lineIndex: 0, charIndex: 0, controlled: true };
  const editor = await mountLines([line(drawing)], { selected: caret });
  const { model } = editor.getContainerModel();
  const [drawn] = model.lines as readonly [LineModel];
  const show = async (block: typeof drawing) => {
    const blocks = drawn.blocks.map((other) => (other.id === drawing.id ? block : other));
    const changed = { model: { ...model, lines: [{ ...drawn, blocks }] }, selected: caret };
    batchedUpdates.in(() =>
      editor.handleResult(keyHandledResults.fromDataOrCursorSelectedInfoChanged(changed)),
    );
    await whenDrawn();
  };
  const readLine = () => document.querySelector("line.root")?.textContent;
  // Counted while the drawing is sound, to see at the end that the failures left nothing more in
  // the body.
  const pieces = document.body.childElementCount;

  await show(broken);
  expect(readLine()).toBe("⚠ \\diagram");
  await show(drawing);
  expect(document.querySelector("line.root math-diagram")).not.toBeNull();

  // As during a drag, when the line doesn't change.
  const view = editor.getSelectedDiagramInstance() as unknown as Component<object, object>;
  // Goes past the model, so the view has to show the sign by itself, and at once, as nothing is
  // awaited before the reading.
  batchedUpdates.in(() => view.setState({ data: broken }));
  expect(readLine()).toBe("⚠ \\diagram");
  expect(document.body.childElementCount).toBe(pieces);
});
