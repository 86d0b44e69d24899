// A document of many lines shows the first ones at once; nobody has to know that others follow.
import { afterEach, expect, test } from "vitest";
import { editAreaDom } from "../editor-view/editAreaDom.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { drawWholePage } from "../editor-view/lazy/drawWholePage.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CompositeBlock, LineModel, LineStyle } from "../model/records/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { composite, line, mountLines, unmountEditor, whenDrawn } from "./mountedEditor.tsx";

afterEach(unmountEditor);

const createLines = (count: number): LineModel[] =>
  Array.from({ length: count }, (_, index) => line(`line ${index}`));
/**
 * Counts in the whole document, so only one editor may be mounted at a time.
 */
const countDrawn = () => document.querySelectorAll("line.root").length;
const pause = (milliseconds: number) => new Promise((done) => setTimeout(done, milliseconds));

test("the first lines know the numbers of what is below, and the others follow", async () => {
  const tagInfo = { type: "auto" as const, tagId: "tid0.1" };
  const mathValue = modelFactory.createEditorWith([{ ...line("a"), tagInfo }]);
  const equation = { ...composite("\\math-container"), displayMode: true, elements: { mathValue } };
  const reference = { ...composite("\\tag-ref"), refTagId: tagInfo.tagId } as CompositeBlock;
  await mountLines([line("see ", reference), ...createLines(500), line(equation)]);
  // The reference in the first line already shows the number of the equation in the last one,
  // while lines between them are still missing.
  expect(countDrawn()).toBeLessThan(500);
  expect(document.querySelector(".tag-ref")?.textContent).toContain("1");
  // One line with the reference, 500 plain ones and one with the equation.
  await expect.poll(countDrawn).toBe(502);
  expect(document.querySelector("waiting-lines")).toBeNull();
});

test.each([60, 110, 205, 350])("of %d lines none waits in the end", async (count) => {
  await mountLines(createLines(count));
  await expect.poll(countDrawn).toBe(count);
  await expect.poll(() => document.querySelector(".growing")).toBeNull();
});

test("whoever reads the page gets all of it, and the caret waits for nothing", async () => {
  const editor = await mountLines(createLines(5000));
  drawWholePage(editor.getMathTypeHtmlElement());
  // Read without waiting: drawWholePage has to be done with all lines when it returns.
  expect(countDrawn()).toBe(5000);
  // The helper remembers only how to take down the latest editor. Without this call the first one
  // would stay on the page and its 5000 lines would be counted below.
  unmountEditor();

  const other = await mountLines(createLines(5000));
  batchedUpdates.in(() => other.setSelected({ lineIndex: 3000, charIndex: 2 }));
  expect(document.querySelector("line.selected")?.textContent).toBe("line 3000");
  expect(countDrawn()).toBeGreaterThan(3050);
});

test("a tab that isn't displayed draws on when it is shown", async () => {
  const editor = await mountLines(createLines(5000));
  const page = editor.getMathTypeHtmlElement() as HTMLElement;
  page.style.display = "none";
  // Leaves time for a step of drawing that was already under way. The second pause then shows that
  // the count stands still.
  await pause(100);
  const drawn = countDrawn();
  expect(drawn).toBeLessThan(5000);
  await pause(100);
  expect(countDrawn()).toBe(drawn);
  page.style.display = "";
  await expect.poll(countDrawn).toBe(5000);
});

/** Few headings: after those, all lines get their places anew. */
const styles: readonly (LineStyle | undefined)[] = [
  ...[undefined, undefined, undefined, undefined, undefined],
  ...Array<LineStyle>(5).fill({ pSpacing: { before: 1, after: 0.5 } }),
  ...Array<LineStyle>(5).fill({ listType: "order", indentIndex: 0 }),
  { listType: "order", indentIndex: 1 },
  { listType: "unorder", indentIndex: 0 },
  { listType: "section", indentIndex: 0 },
];

test("after any edits the page is the one that the record would get anew", async () => {
  // A fixed seed gives the same edits in every run, so a failure can be repeated. Any added or
  // reordered call of random changes all that follow.
  let seed = 7;
  const random = (end: number) => {
    // The product stays below 2^53 and is therefore exact. The first call gives 7 * 48271 =
    // 337897, and 337897 % 18 = 1 picks the second of the 18 styles.
    seed = (seed * 48_271) % 2_147_483_647;
    return seed % end;
  };
  const withStyle = (text: string): LineModel => ({
    ...line(text),
    style: styles[random(styles.length)],
  });
  const lines = Array.from({ length: 400 }, (_, index) => withStyle(`line ${index}`));
  const editor = await mountLines(lines);
  for (let round = 0; round < 40; round++) {
    for (let edit = 0; edit < 3; edit++) editAnywhere(editor, random, withStyle);
    await whenDrawn();
    // Both readings need all lines on the page, as lines that still wait would be missing from the
    // comparison.
    drawWholePage(editor.getMathTypeHtmlElement());
    const page = readPage(editor);
    // The model stays as it is and only the page is built again, so a difference comes from how
    // the edits were drawn.
    batchedUpdates.in(editor.requestRecreateWholePage);
    await whenDrawn();
    expect(page).toEqual(readPage(editor));
  }
});

function editAnywhere(
  editor: MathEditor,
  random: (end: number) => number,
  createLine: (text: string) => LineModel,
): void {
  const model = editor.getModel();
  // There must be at least one line here: random(0) would give NaN.
  const at = random(model.lines.length);
  // Mostly small edits, but one in six takes away up to 60 lines, fewer near the end of the
  // document.
  const removed = [0, 0, 1, 1, 3, 60][random(6)] ?? 0;
  const added = [1, 1, 0, 1, 2, 70][random(6)] ?? 0;
  const inserted = Array.from({ length: added }, (_, index) => createLine(`new ${index}`));
  // What was taken away may come back elsewhere, as a line that is moved does.
  const moved = random(2) ? model.lines.slice(at, at + Math.min(removed, 3)) : [];
  // Works on a copy, so the lines of the current model stay untouched. What is put back comes from
  // the removed lines alone, at most three of them, and so no line gets in twice.
  const lines = model.lines.toSpliced(at, removed, ...inserted);
  lines.splice(random(lines.length), 0, ...moved);
  // Chosen last, when the list has its final length, so that the caret's line exists.
  const selected = { lineIndex: random(lines.length), charIndex: 0 };
  batchedUpdates.in(() => editor.change({ model: { ...model, lines }, selected }));
}

function readPage(editor: MathEditor): string[] {
  const area = editor.getEditorHtmlElement() as HTMLElement;
  const lines = editAreaDom.findEditLines(area);
  for (const index of [0, lines.length >> 1, lines.length - 1]) {
    const element = lines[index] as HTMLElement;
    expect(editAreaDom.findLineByIndex(area, index)).toBe(element);
    expect(editAreaDom.findEditLineIndex(area, element)).toBe(index);
    expect(editAreaDom.getNextLine(element)).toBe(lines[index + 1]);
    expect(editAreaDom.findPrevLine(element)).toBe(lines[index - 1]);
  }
  // Beside the text this compares the classes and the margins, where a line can differ although
  // its words are right.
  return lines.map(({ className, style, textContent }) =>
    [className, style.marginTop, style.marginBottom, textContent].join("|"),
  );
}
