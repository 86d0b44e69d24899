import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import {
  createLatexTable,
  type LatexTableBlock,
} from "../doc-composites/latex-table/latexTableBlock.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { CursorRoute } from "../model/records/types.ts";
import "../ui/theme.css";
import { composite, line, mountLines, readText, unmountEditor } from "./mountedEditor.tsx";

beforeEach(() => page.viewport(1100, 700));
afterEach(() => {
  unmountEditor();
});

async function mount(table: LatexTableBlock | undefined, selected: CursorRoute) {
  const lines = table ? [line("before"), line(table), line("behind")] : [line("abcd")];
  const editor = await mountLines(lines, { style: { width: 640, margin: 50 }, selected });
  return editor;
}

const inCell = (key: string): CursorRoute => ({
  lineIndex: 1,
  charIndex: 0,
  key,
  selected: { lineIndex: 0, charIndex: 0 },
});
const tableOf = (editor: MathEditor) => editor.getModel().lines[1]?.blocks[0] as LatexTableBlock;

async function press(editor: MathEditor, keys: string): Promise<void> {
  await userEvent.keyboard(keys);
  await editor.rootBatchUpdater.waitFree();
}

test("keys in a LaTeX table", async () => {
  const editor = await mount(createLatexTable(2, 2), inCell("0_0"));
  // Shift+Tab returns from "d" in 1_0 to the start of 0_1, hence "ec". Control+Enter then adds a
  // row below row 0, which moves "d" to 2_0 and leaves the caret in 1_1 for "f".
  await press(editor, "a{Enter}b{Tab}c{Tab}d{Shift>}{Tab}{/Shift}e{Control>}{Enter}{/Control}f");
  const { elements, hLines, row } = tableOf(editor);
  const texts = Object.entries(elements).map(([key, cell]) => `${key} ${readText(cell)}`);
  // An empty cell yields only its key and a blank, four characters such as "1_0 ", so longer texts
  // are the cells with content.
  expect(texts.filter((text) => text.length > 4)).toEqual(["0_0 a\nb", "0_1 ec", "1_1 f", "2_0 d"]);
  expect([row, hLines?.length]).toEqual([3, 4]);
});

test("the designer changes rules and widths on a copy that OK brings back", async () => {
  const editor = await mount(createLatexTable(2, 2), inCell("0_0"));
  const openDesigner = async () => {
    await userEvent.click(document.querySelector("bulb") as Element);
    await vi.waitFor(() => expect(document.querySelector(".h-controls")).not.toBeNull());
  };
  const click = (selector: string, index: number) =>
    userEvent.click(document.querySelectorAll(selector)[index] as Element);

  const before = tableOf(editor);
  await openDesigner();
  await click(".role-h-increase", 0);
  await userEvent.click(page.getByText("Cancel"));
  // Identity, not mere equality: Cancel leaves the very same block in the model.
  expect(tableOf(editor)).toBe(before);

  await openDesigner();
  await click(".role-h-increase", 1);
  await click(".role-booktab-tick", 2);
  await click(".role-v-decrease", 0);
  // The sections of the first rule come before those of the middle one.
  await click(".role-v-border-section", 2);
  // Its middle lies on a rule.
  const column = document.querySelectorAll(".border-selection__column-section")[1] as Element;
  await userEvent.click(column, { position: { x: 10, y: 12 } });
  await userEvent.click(page.getByText("Auto"));
  await userEvent.click(page.getByText("Full Width"));
  await userEvent.click(page.getByText("OK", { exact: true }));
  const table = tableOf(editor);
  // Two rows give each vertical rule two sections, so section 2 is the upper one of the middle
  // rule, and pressing it makes `borders[0]` false.
  expect(table).toMatchObject({
    text: "\\latex-table",
    hLines: [{ nOfLines: 1 }, { nOfLines: 2 }, { nOfLines: 1, booktabRule: true }],
    vLines: [{ nOfLines: 0 }, { borders: [false, true] }, { nOfLines: 1 }],
    columnWidths: [undefined, 2],
    tableWidth: "full-width",
  });
  // `toMatchObject` ignores surplus properties, so this one's absence needs its own check.
  expect(table).not.toHaveProperty("___designedWidth");
  await editor.rootBatchUpdater.waitFree();
  // No click goes before this key: it lands in cell 0_0 only if closing the designer gives the
  // caret back.
  await press(editor, "x");
  expect(readText(tableOf(editor).elements["0_0"])).toBe("x");
});

test("a template comes between the halves of a line, with selected text in its first cell", async () => {
  const editor = await mount(undefined, { lineIndex: 0, charIndex: 2 });
  // The caret stands behind "ab" and the selection takes "c", which leaves "d" for the line below
  // the table.
  await press(editor, "{Shift>}{ArrowRight}{/Shift}\\latex-table{Enter}");
  await vi.waitFor(() => expect(document.querySelector(".latex-table-template")).not.toBeNull());
  await press(editor, "{ArrowRight}{Enter}x");
  const { lines } = editor.getModel();
  expect(lines.map(({ style }) => style?.align)).toEqual([undefined, "center", undefined]);
  expect(readText({ lines: [lines[0], lines[2]] as typeof lines })).toBe("ab\nd");
  expect(readText(tableOf(editor).elements["0_0"])).toBe("xc");
  expect(tableOf(editor).hLines?.[0]).toEqual({ nOfLines: 1, booktabRule: true });
});

test("words behind a table with a caption begin below it", async () => {
  const size = { row: 1, column: 1 };
  const table = composite("\\latex-table", { "0_0": "a", caption: "b" }, size);
  // Character 1 is behind the table on its own line, since a block counts as one character.
  const selected = { lineIndex: 0, charIndex: 1 };
  const editor = await mountLines([line(table)], { selected });
  await userEvent.keyboard("So");
  await expect.poll(() => readText(editor.getModel())).toBe("\\latex-table{a}{b}\nSo");
});
