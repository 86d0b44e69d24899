import { afterEach, expect, test } from "vitest";
import {
  composite,
  line,
  mountLines,
  pressKey,
  readText,
  unmountEditor,
} from "./mountedEditor.tsx";

afterEach(unmountEditor);

const [backspace, enter, right] = [8, 13, 39];

test("a table keeps its elements while Enter and Backspace take it from line to line", async () => {
  const tables = [composite("\\table", { "0_0": "a" }), composite("\\table", { "0_0": "b" })];
  const editor = await mountLines([line("x", ...tables, "y")], {
    selected: { lineIndex: 0, charIndex: 1 },
  });
  const drawn = () => [...document.querySelectorAll<HTMLElement>("compositeblock.role-tabular")];
  const readLines = () =>
    [...document.querySelectorAll("line.root > blocks")].map(({ children }) =>
      [...children].slice(1).map((element) => element.textContent?.trim()),
    );
  const [first, second] = drawn();
  expect(readLines()).toEqual([["x", "a", "b", "y"]]);

  await pressKey(editor, enter);
  expect(readLines()).toEqual([["x"], ["a", "b", "y"]]);
  await pressKey(editor, backspace);
  expect(readLines()).toEqual([["x", "a", "b", "y"]]);
  editor.setSelected({ lineIndex: 0, charIndex: 2 });
  await editor.rootBatchUpdater.waitFree();
  await pressKey(editor, enter);
  expect(readLines()).toEqual([
    ["x", "a"],
    ["b", "y"],
  ]);
  expect(drawn()).toEqual([first, second]);
  expect(drawn()[0]).toBe(first);
  expect(drawn()[1]).toBe(second);

  // The moved table hears the pointer, and what is typed goes into it.
  const cell = second?.querySelector("block") as HTMLElement;
  const { left, top } = cell.getBoundingClientRect();
  const press = { bubbles: true, clientX: left + 1, clientY: top + 5 };
  cell.dispatchEvent(new MouseEvent("mousedown", press));
  cell.dispatchEvent(new MouseEvent("mouseup", press));
  await editor.rootBatchUpdater.waitFree();
  editor.insertText("new ");
  await editor.rootBatchUpdater.waitFree();
  expect(readText(editor.getModel())).toBe("x\\table{a}{}\n\\table{new b}{}y");
  expect(second?.textContent).toContain("new b");

  editor.setSelection({ lineIndex: 0, charIndex: 0 }, { lineIndex: 1, charIndex: 1 });
  await editor.rootBatchUpdater.waitFree();
  await pressKey(editor, backspace);
  await pressKey(editor, right);
  expect(readLines()).toEqual([["y"]]);
  expect(drawn()).toEqual([]);
});
