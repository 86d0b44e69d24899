/*
 * Drives the XyMatrix dialog and the drawn diagram in a real browser, checking both the source
 * that the dialog shows and the one that the document holds. Most tests start from `insertMatrix`,
 * which puts a new matrix below or beside existing text and waits for its dialog. The spacing test
 * instead parses tikzcd source and measures the boxes on the page.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { LatexParser } from "../conversion/reading/LatexParser.ts";
import type { DiagramBlock } from "../diagram/types.ts";
import { xyMatrixService } from "../diagram-shapes/xymatrix/xyMatrixService.ts";
import { plotHandlers } from "../diagram-view/insertion/plotSelectionHandler.tsx";
import { EditorContainerController } from "../editor-input/editorContainerController.ts";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { line, mountLines, pressKey, readText, unmountEditor } from "./mountedEditor.tsx";

beforeEach(async () => {
  await page.viewport(1200, 800);
  // The tests call the plot handler through `?.`, so without a registered one nothing would open
  // and only the wait for the dialog would fail.
  registerEditorHandlers(plotHandlers);
});
afterEach(unmountEditor);

const button = (name: string) => page.getByRole("button", { name, exact: true });
/**
 * Locators look up their element at each use, so they can be made here before any dialog exists.
 */
const dialog = page.getByRole("dialog", { name: "XyMatrix" });
const shownSource = page.getByRole("textbox", { name: "XyMatrix source" });

/**
 * Searches only the blocks directly in the document's lines, and reads the first shape of the
 * first diagram found there.
 */
function read(editor: MathEditor): string | undefined {
  const blocks = editor.getModel().lines.flatMap((row) => row.blocks);
  const diagram = blocks.find(({ text }) => text === "\\diagram") as DiagramBlock;
  return xyMatrixService.getShapes(diagram)[0]?.data.source;
}

async function insertMatrix(): Promise<MathEditor> {
  const editor = await mountLines([line("text")], { style: { width: 600 } });
  editor.handlers.plotSelectionHandler?.showPlotSelection("xymatrix", true);
  await expect.element(dialog).toBeVisible();
  return editor;
}

const square = "\\xymatrix{\nA\\ar[r] & B \\\\\nC & D}";

test("a new one opens its dialog, which changes the document on Apply and OK only", async () => {
  const editor = await insertMatrix();
  expect(read(editor)).toBe(square);
  await button("Arrow").click();
  await userEvent.click(document.querySelector(".xymatrix-cell math-type") as Element);
  await userEvent.keyboard("{End}_1");
  // The Arrow button gave C its `\ar[r]`, and `_1` typed at the end of A became `A_{1}`.
  const edited = "\\xymatrix{\nA_{1}\\ar[r] & B \\\\\nC\\ar[r] & D}";
  await expect.element(shownSource).toHaveValue(edited);
  // The dialog already shows the edits, but the document keeps the old source until Apply.
  expect(read(editor)).toBe(square);

  await button("Apply").click();
  expect(read(editor)).toBe(edited);
  // This row is added after Apply, so Cancel drops it and leaves the applied edits in place.
  await button("Row").click();
  await button("Cancel").click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(read(editor)).toBe(edited);
  // Key code 90 is Z. One undo takes back the arrow and the subscript together, since Apply
  // brought both in.
  await pressKey(editor, 90, { ctrlKey: true });
  expect(read(editor)).toBe(square);
});

test("an arrow gets a label, whose menu offers what is free", async () => {
  await insertMatrix();
  const choose = async (control: string, option: string) => {
    await page.getByTitle(control, { exact: true }).click();
    await page.getByRole("option", { name: option }).click();
  };
  await choose("Add label", "Add new Above Position");
  await userEvent.click(document.querySelector(".xymatrix-label math-type") as Element);
  await userEvent.keyboard("f");
  // `replace` with a string changes the first match only, which is enough as the square has a
  // single `\ar`.
  await expect.element(shownSource).toHaveValue(square.replace("\\ar", "\\ar^{f}"));
  await choose("Add label", "Add new Middle Position");
  await page.getByTitle("Label position").first().click();
  const options = page
    .getByRole("option")
    .elements()
    .map((element) => element.textContent);
  // Above and Middle are taken, so Below is the only position left to move to or to add.
  expect(options).toEqual([
    "Change to Below Position",
    "Add new Below Position",
    "Delete this label",
  ]);
  await page.getByRole("option", { name: "Delete this label" }).click();
  // The Middle label never got any content, so with `f` gone the source is the plain square again.
  await expect.element(shownSource).toHaveValue(square);
});

test("one can write on below it; a cell typed into on the canvas keeps its arrows beside it", async () => {
  const editor = await insertMatrix();
  await button("OK").click();
  // What is written on stands below the diagram.
  await userEvent.keyboard("on");
  await expect.poll(() => readText(editor.getModel())).toBe("\\diagram{A}{B}{C}{D}\non\ntext");

  // Index 1 is the cell that holds B. It is looked up anew at each call, so a redrawn element is
  // no problem.
  const cell = () => document.querySelectorAll("dg-editor-container")[1] as HTMLElement;
  await userEvent.dblClick(cell());
  await userEvent.keyboard("{End}CDEFGHIJKL");
  await expect.poll(() => cell().textContent).toContain("BCDEFGHIJKL");
  // Pixels between the right end of the first arrow, which runs from A to B, and the left edge of
  // B.
  const gap = () => {
    const arrow = document.querySelector(".xymatrix-arrow") as Element;
    return cell().getBoundingClientRect().left - arrow.getBoundingClientRect().right;
  };
  await expect.poll(gap).toBeGreaterThan(0);
  // Ten more letters have widened the cell, yet the arrow must still end within 8 pixels of it.
  expect(gap()).toBeLessThan(8);

  // A press on an arrow takes hold of the whole.
  const isSelected = () => document.querySelector(".composite-shape.selected") !== null;
  expect(isSelected()).toBe(false);
  const press = new MouseEvent("mousedown", { bubbles: true, cancelable: true });
  document.querySelector(".xymatrix-arrow")?.dispatchEvent(press);
  await expect.poll(isSelected).toBe(true);
});

test.each([
  String.raw`\operatorname{Hom}(H_n(X\times Y;\mathbb{Z}),G) \arrow[r,"f^*"] & \operatorname{Hom}(H_n(X\times Z;\mathbb{Z}),G)`,
  String.raw`H_n(A\cap B) \arrow[r,"(i_*,j_*)"] & H_n(A)\oplus H_n(B) \arrow[r] & H_n(X)\otimes\mathbb{Q}`,
])("even gaps between the objects, in a frame that holds them: %s", async (body) => {
  await mountLines(new LatexParser().parse(`\\begin{tikzcd}${body}\\end{tikzcd}`));
  // Widths measured before the fonts have loaded would be those of fallback letters.
  await document.fonts.ready;
  // Boxes of 40 pixels or less are left out, and the rest are sorted from left to right so that
  // neighbours in the list are neighbours on the page.
  const boxes = [...document.querySelectorAll("dg-editor-container > editarea")]
    .map((element) => element.getBoundingClientRect())
    .filter(({ width }) => width > 40)
    .sort((a, b) => a.left - b.left);
  const frame = document.querySelector("math-diagram")?.getBoundingClientRect() as DOMRect;
  // One pixel of tolerance on either side allows for fractional positions.
  expect(boxes[0]?.left).toBeGreaterThanOrEqual(frame.left - 1);
  expect(boxes.at(-1)?.right).toBeLessThanOrEqual(frame.right + 1);
  // `slice(1)` shifts the list but `entries` counts from 0, so `boxes[index]` is the left
  // neighbour: index 0 compares the second box with the first.
  for (const [index, box] of boxes.slice(1).entries()) {
    const gap = box.left - (boxes[index] as DOMRect).right;
    expect(gap).toBeGreaterThan(50);
    expect(gap).toBeLessThan(75);
  }
});

test("Cancel takes a new one back, and nothing of what was typed before", async () => {
  registerEditorHandlers({ editorContainerController: () => new EditorContainerController() });
  const editor = await mountLines([line()], { style: { width: 600 } });
  await userEvent.keyboard("words");
  editor.handlers.plotSelectionHandler?.showPlotSelection("xymatrix", true);
  await button("Cancel").click();
  // Polled, as the matrix may go only after the click has returned. The typed word must survive
  // its removal.
  await expect.poll(() => readText(editor.getModel())).toBe("words");
  // Shows that the caret is back behind the word and the editor takes keys again.
  await userEvent.keyboard("!");
  expect(readText(editor.getModel())).toBe("words!");
});
