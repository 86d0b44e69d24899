// Captions, footnotes and anchors: what the page shows of their numbers.
import { afterEach, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { countTemplate } from "../model/numbering/countTemplate.ts";
import type { CaptionInfo } from "../model/records/captionRecords.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, CursorRoute, LineModel, PageSettings } from "../model/records/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { composite, line, mountEditor, unmountEditor } from "./mountedEditor.tsx";

afterEach(unmountEditor);

/**
 * The mark inside a template that gives way to the number, so `Figure ${count}a` becomes "Figure
 * 2a" for the count 2.
 */
const count = countTemplate.placeholder;

type Settings = Partial<PageSettings>;

/**
 * Takes partial settings and casts them, so a test names just the settings it is about. Footnotes
 * are switched on for all tests here.
 */
const mount = (lines: readonly LineModel[], pageSettings?: Settings, selected?: CursorRoute) =>
  mountEditor({
    footnoteEnabled: true,
    selected,
    model: { ...modelFactory.createEditorWith(lines), pageSettings: pageSettings as PageSettings },
  });

const textsOf = (selector: string) =>
  Array.from(document.querySelectorAll(selector), ({ textContent }) => textContent);
const captions = () => textsOf(".role-caption-container > span > span");
const references = () => textsOf("[data-caption-ref-id]");

/**
 * The id is spread in after the composite and replaces its own, so that references can be written
 * with a known id.
 */
const image = (id: string, cpi?: CaptionInfo): Block =>
  ({ ...composite("\\image-container", { caption: "c" }), id, cpi }) as Block;
const reference = (refTagId: string): Block => ({
  ...composite("\\image-caption-ref"),
  refTagId,
});
const section = (text: string): LineModel => ({ ...line(text), style: { listType: "section" } });
const imageCaptions = (numeringType: string) => ({
  imageCaptions: [{ id: "1", name: "Figure", numeringType }],
});

/**
 * Returns when the editor's updater is free again, so the model can be read right after it.
 */
async function press(editor: MathEditor, keys: string): Promise<void> {
  await userEvent.keyboard(keys);
  await editor.rootBatchUpdater.waitFree();
}

/**
 * Takes the caret first and the other end second, the reverse of setSelection. Without the second
 * argument the selection is a mere caret.
 */
async function select(editor: MathEditor, main: CursorRoute, extended?: CursorRoute) {
  batchedUpdates.in(() => editor.setSelection(extended, main));
  await editor.rootBatchUpdater.waitFree();
}

const at = (lineIndex: number, charIndex = 0): CursorRoute => ({ lineIndex, charIndex });

test("a caption's own settings change its prefix and the numbers behind it", async () => {
  const skipped = { type: "custom-ignore", template: `Figure ${count}a` } as const;
  // The second caption shows the next number, 2, in its own template but doesn't use it up, so the
  // third is 2 again. Empty settings change nothing. The fourth restarts at 10, and the fifth goes
  // on from there with 11.
  const infos = [undefined, { display: skipped }, {}, { resetAtNumber: 10 }, undefined];
  await mount(infos.map((info, index) => line(image(`i${index}`, info))));
  const expected = ["Figure 1:", "Figure 2a:", "Figure 2:", "Figure 10:", "Figure 11:"];
  await expect.poll(captions).toEqual(expected);
});

test("the list to choose a caption from has all of that name, whatever they belong to", async () => {
  const table = composite("\\table", { "0_0": "a", caption: "t" }, { row: 1, column: 1 });
  // The table captions get the same name as the image captions. That makes them one series, so the
  // table is "Figure 2" and turns up in a list that was opened for images.
  const asFigure = { ...imageCaptions("default"), tableCaptions: [{ id: "1", name: "Figure" }] };
  const editor = await mount([line(image("i")), line(table)], asFigure);
  const rows = page.getByRole("dialog", { name: "Select caption" }).getByRole("option");
  editor.handlers.captionNumberingHandler?.showCaptionRefDialog("image");
  await expect
    .poll(() => rows.elements().map((row) => row.textContent))
    .toEqual(["Figure 1:c", "Figure 2:t"]);
});

// The three images stand before, in and after the first of two sections. "section" puts the
// section number in front but counts on, giving 0.1, 1.2, 2.3, while "section-rs" starts again at
// 1 in each. Without the first section the last image falls into section 1: 1.3 or 1.1.
test.each([
  ["default", ["Figure 1:", "Figure 2:", "Figure 3:"], "Figure 3:"],
  ["section", ["Figure 0.1:", "Figure 1.2:", "Figure 2.3:"], "Figure 1.3:"],
  ["section-rs", ["Figure 0.1:", "Figure 1.1:", "Figure 2.1:"], "Figure 1.1:"],
])(
  "numbering by %s, and the last caption with a section less before it",
  async (rule, all, last) => {
    const lines = [
      line(image("a")),
      section("1"),
      line(image("b")),
      section("2"),
      line(image("c")),
    ];
    const editor = await mount(lines, imageCaptions(rule));
    await expect.poll(captions).toEqual(all);
    // toSpliced makes a new array, so the lines of the mounted model stay as they were and the
    // editor gets a real change to compare with.
    const fewer = { ...editor.getModel(), lines: lines.toSpliced(1, 1) };
    batchedUpdates.in(() => editor.setMainModel(fewer));
    await expect.poll(() => captions().at(-1)).toBe(last);
  },
);

// Follows one image, n0.2, through a cut, a paste and a paste over itself. References hold its id,
// so they are right only if the id survives the clipboard. The reference to "gone" shows "?"
// throughout.
test("references follow their captions when these are renumbered, cut and pasted", async () => {
  const lines = [line(image("n0.1")), line(image("n0.2")), line("x", reference("n0.2"))];
  const editor = await mount([...lines, line(reference("gone"))]);
  await expect.poll(references).toEqual(["Figure 2", "?"]);
  // With controlled set, the selection is the block at this place and not a caret before it, so
  // the cut takes the whole image.
  await select(editor, { ...at(0), controlled: true });
  // One transfer object serves all events below, so that a paste finds what the cut or copy before
  // it put in.
  const copied = new DataTransfer();
  // Sends the clipboard event straight to the hidden input, without the system clipboard. It
  // bubbles and can be cancelled, as a browser's own would.
  const send = (type: "cut" | "paste") =>
    editor
      .getHiddenInput()
      ?.dispatchEvent(
        new ClipboardEvent(type, { clipboardData: copied, bubbles: true, cancelable: true }),
      );
  send("cut");
  await expect.poll(references).toEqual(["Figure 1", "?"]);
  // The place of the image is looked up anew, because the cut before may have changed the lines
  // above it.
  const [target] = editor
    .getModel()
    .lines.flatMap(({ blocks }) => blocks.filter(({ id }) => id === "n0.2"));
  const lineIndex = editor
    .getModel()
    .lines.findIndex(({ blocks }) => blocks.includes(target as Block));
  await select(editor, { ...at(lineIndex), controlled: true });
  send("cut");
  await expect.poll(references).toEqual(["?", "?"]);
  send("paste");
  await expect.poll(references).toEqual(["Figure 1", "?"]);
  // Over itself, with the line above it
  const { lines: pasted } = editor.getModel();
  const last = pasted.findIndex(({ blocks }) => blocks.some(({ id }) => id === "n0.2"));
  // From the start of the first line to just behind the image, which is one character long.
  await select(editor, at(last, 1), at(0));
  editor
    .getHiddenInput()
    ?.dispatchEvent(
      new ClipboardEvent("copy", { clipboardData: copied, bubbles: true, cancelable: true }),
    );
  send("paste");
  // The expected text is the same as before the paste, so polling would succeed at once and prove
  // nothing. Waiting for the updater makes sure the paste has been worked in.
  await editor.rootBatchUpdater.waitFree();
  expect(references()).toEqual(["Figure 1", "?"]);
});

test("new words and rules for the document's captions show at once, also after undo", async () => {
  const editor = await mount([line(image("a")), line(reference("a"))]);
  await expect.poll(references).toEqual(["Figure 1"]);
  batchedUpdates.in(() =>
    editor.setPageSettings({ imageCaptions: [{ id: "1", name: "Picture" }] } as PageSettings),
  );
  await expect.poll(references).toEqual(["Picture 1"]);
  // The new caption name counts as a step of its own in the history, so one undo brings "Figure"
  // back.
  await press(editor, "{Control>}z{/Control}");
  await expect.poll(references).toEqual(["Figure 1"]);
});

test("exercises are numbered anew when one comes before them, in the document's words", async () => {
  const exercise = () => line(composite("\\exercise"));
  const editor = await mount([line("x"), exercise(), exercise()]);
  const headings = () => textsOf(".exercise-number");
  await expect.poll(headings).toEqual(["Exercise 1", "Exercise 2"]);
  // The lines are read from the mounted model, so the two old exercises keep their identity and
  // just move down by one when the new one is put before them.
  const { lines } = editor.getModel();
  // The template replaces the whole heading, including the colon at its end, with {number} giving
  // way to the count.
  const worksheetLabels = { exerciseHeading: "Task {number}:" };
  batchedUpdates.in(() =>
    editor.setMainModel({ ...editor.getModel(), lines: [exercise(), ...lines] }),
  );
  await expect.poll(headings).toEqual(["Exercise 1", "Exercise 2", "Exercise 3"]);
  batchedUpdates.in(() => editor.setPageSettings({ worksheetLabels } as PageSettings));
  await expect.poll(headings).toEqual(["Task 1:", "Task 2:", "Task 3:"]);
});

test("footnotes are numbered in order and listed at the foot of the page", async () => {
  const footnote = (text: string): Block => ({ ...composite("\\footnote"), fnLines: [line(text)] });
  // The second footnote sits inside a formula, to show that the count goes into nested content in
  // reading order and doesn't stop at the top level of the lines.
  const inFormula = composite("\\inline-math", { mathValue: footnote("b") });
  const editor = await mount([line("x", footnote("a")), line(inFormula), line(footnote("c"))]);
  // Reads the marks in the text together with the list at the foot, where a line gives its number
  // and text, as in "1a". Both have to change in step.
  const notes = () => [textsOf(".footnote-number"), textsOf(".footnote-mt-container line")];
  await expect.poll(notes).toEqual([
    ["1", "2", "3"],
    ["1a", "2b", "3c"],
  ]);
  // The caret stands behind the "x", so Delete removes the footnote "a" and the other two move up.
  await select(editor, at(0, 1));
  await press(editor, "{Delete}");
  await expect.poll(notes).toEqual([
    ["1", "2"],
    ["1b", "2c"],
  ]);
});

test("anchors count by their names, and references show them or their numbers", async () => {
  const anchor = (id: string, name: string, display: string): Block =>
    ({ ...composite("\\anchor-tag"), id, refSettings: { name, display } }) as Block;
  const anchorRef = (refSettings: object): Block =>
    ({ ...composite("\\anchor-tag-ref"), refSettings }) as Block;
  const example = `Example ${count}`;
  // The name "ex" has a count of its own, apart from the empty name, so the anchors give 1, 1 and
  // 2. A reference either repeats the anchor's text, "Example 2", or puts its number into a
  // template of its own, "(2)".
  const editor = await mount([
    line(anchor("a", "ex", example), anchor("b", "", count), anchor("c", "ex", example)),
    line(anchorRef({ refBlockId: "c", useAnchorDisplay: true })),
    line(
      composite("\\inline-math", {
        mathValue: anchorRef({ refBlockId: "c", display: `(${count})` }),
      }),
    ),
    line(anchorRef({ refBlockId: "a", useAnchorDisplay: true })),
  ]);
  const shown = () => textsOf(".anchor-tag-border");
  await expect
    .poll(shown)
    .toEqual(["Example 1", "1", "Example 2", "Example 2", "(2)", "Example 1"]);
  // Deletes the anchor "a". "c" becomes the first of its name, both references to it follow, and
  // the one to "a" is left with "?".
  await select(editor, at(0));
  await press(editor, "{Delete}");
  await expect.poll(shown).toEqual(["1", "Example 1", "Example 1", "(1)", "?"]);
});
