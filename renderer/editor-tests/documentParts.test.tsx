// Tables of contents, breaks, ruled lines, Z boxes and what stands in headers and footers.
import { afterEach, describe, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { tocBuilder } from "../doc-composites/contents/tocBuilder.ts";
import type { PrefixBlock, TocSettings } from "../doc-composites/contents/tocRecords.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { Block, CompositeBlock, CursorRoute, LineModel } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { composite, enter, line, mountLines, readText, unmountEditor } from "./mountedEditor.tsx";

// The page is scrolled by a test that follows a heading, and later tests measure and click by
// position, so each starts from the top.
afterEach(() => {
  unmountEditor();
  window.scrollTo(0, 0);
});

const section = (text: string, indentIndex = 0): LineModel => ({
  ...line(text),
  style: { listType: "section", indentIndex },
});
const texts = (selector: string) =>
  Array.from(document.querySelectorAll(selector), ({ textContent }) => textContent?.trim());
/**
 * Expects the element to be there. A selector without a match makes the test fail right here.
 */
const rectOf = (selector: string) =>
  (document.querySelector(selector) as HTMLElement).getBoundingClientRect();

/**
 * Waits for the updater after the keys, so that the model and the page can be read directly
 * afterwards.
 */
async function press(editor: MathEditor, keys: string): Promise<void> {
  await userEvent.keyboard(keys);
  await editor.rootBatchUpdater.waitFree();
}

async function select(editor: MathEditor, route: CursorRoute): Promise<void> {
  batchedUpdates.in(() => editor.setSelection(undefined, route));
  await editor.rootBatchUpdater.waitFree();
}

/**
 * Goes through the symbol registry, the command's name giving the symbol to insert at the caret. A
 * name that isn't registered would reach the editor as undefined, since the cast hides it.
 */
async function insert(editor: MathEditor, command: string): Promise<void> {
  batchedUpdates.in(() =>
    editor.insertBySymbolInfo(symbolRegistry.getByName(command) as SymbolInfo),
  );
  await editor.rootBatchUpdater.waitFree();
}

/**
 * Sends only the mousedown, with no mouseup or click after it. If nothing matches, it does nothing
 * and doesn't complain, so the checks that follow have to notice.
 */
const pressOn = (selector: string) =>
  document
    .querySelector(selector)
    ?.dispatchEvent(new MouseEvent("mousedown", { bubbles: true, cancelable: true }));

test("a block that can't be drawn leaves a sign, and the rest can be written in", async () => {
  // A fraction given as a plain single block, without the parts that a fraction is drawn from.
  const broken = { id: "n0.1", type: "single", text: "\\frac" } as const;
  const editor = await mountLines([line("before", broken, "after"), line("next")]);
  expect(texts("editarea-line, line")[0]).toMatch(/before.*\\frac.*after/);
  // Position 7 is behind the broken block: six letters and the block as one character. Backspace
  // therefore removes just the block, and the "!" takes its place.
  await select(editor, { lineIndex: 0, charIndex: 7 });
  await press(editor, "{Backspace}!");
  expect(readText(editor.getModel())).toContain("before!after");
  expect(document.querySelector(".broken-block")).toBeNull();
});

test("a table of contents lists the headings, follows them when asked, and leads to them", async () => {
  const bold = { ...line("Aims"), style: { listType: "section" as const } };
  const footnote = composite("\\footnote");
  // A bold heading with a footnote in it. The list has to give its words without the footnote's
  // mark.
  const first = { ...bold, blocks: [{ ...bold.blocks[0], style: { isBold: true } }, footnote] };
  // Enough text to push the last heading out of the window, so that scrolling to it can be seen.
  const filler = Array.from({ length: 80 }, (_, index) => line(`text ${index}`));
  const editor = await mountLines(
    [
      // The list takes the place of this heading, which then counts no more.
      { ...line(), style: { listType: "section" } },
      first as LineModel,
      section("Means", 1),
      section("Tools", 2),
      ...filler,
      section("End"),
    ],
    { selected: { lineIndex: 0, charIndex: 0 } },
  );
  await insert(editor, "\\table-of-content");
  const entries = () => texts(".toc-ea > line");
  // The numbers follow the indent of the headings, so an indent of 2 gives "1.1.1." and the next
  // one without indent starts "2.".
  await expect.poll(entries).toEqual(["1.Aims", "1.1.Means", "1.1.1.Tools", "2.End"]);
  expect(document.querySelectorAll(".toc-ea .footnote-symbol")).toHaveLength(0);
  expect(texts("toc-refresh")).toEqual([]);

  // Looked up by its text, as the inserted list may have shifted the lines. Position 5 is the end
  // of "Means".
  const heading = editor.getModel().lines.findIndex(({ blocks }) => blocks[0]?.text === "Means");
  await select(editor, { lineIndex: heading, charIndex: 5 });
  await press(editor, "!");
  // The heading has changed, but the list keeps the old text until it is asked to refresh. The
  // offer to do so appears with the pointer over the list and goes away once the entries are right
  // again.
  expect(entries()[1]).toBe("1.1.Means");
  await userEvent.hover(document.querySelector(".toc-ea") as HTMLElement);
  await expect.poll(() => texts("toc-refresh").length).toBe(1);
  pressOn(".icon-refresh");
  await expect.poll(() => entries()[1]).toBe("1.1.Means!");
  expect(texts("toc-refresh")).toEqual([]);

  // Measured before the click, since the click scrolls. Compared with the window further down, it
  // shows that the heading had really been out of sight.
  const before = rectOf("line.section:last-of-type").top;
  await userEvent.click(document.querySelector(".toc-ea > line:last-of-type block") as HTMLElement);
  const end = () => [...document.querySelectorAll("line.section")].at(-1)?.getBoundingClientRect();
  await expect.poll(() => end()?.top).toBeLessThan(window.innerHeight);
  expect(before).toBeGreaterThan(window.innerHeight);
  // Written without another click, so the text proves where the caret went: to the start of the
  // last heading.
  await press(editor, "The ");
  expect(texts("line.section").at(-1)).toBe("2.The End");
});

describe("the arrow of a reference leads the caret to", () => {
  const theorem = composite("\\theorem", { theorem: "Claim" });
  const image = composite("\\image-container", { caption: "cat" });
  const anchor = composite("\\anchor-tag");
  const exercise = composite("\\exercise", { question: "Why", hint: "", solution: "" });
  // Fills both places where a reference can keep its target, so that one helper serves theorems
  // and captions as well as anchors.
  const refTo = (name: string, id: string) =>
    ({ ...composite(name), refTagId: id, refSettings: { refBlockId: id } }) as Block;

  // The last column is the text after an "!" has been typed, and so tells where the caret landed:
  // before the first letter of the target's content or, for an anchor, right before the anchor
  // itself.
  test.each([
    ["a theorem", refTo("\\theorem-ref", theorem.id), "!Claim"],
    ["an exercise", refTo("\\theorem-ref", exercise.id), "!Why"],
    ["a caption", refTo("\\image-caption-ref", image.id), "!cat"],
    ["an anchor", refTo("\\anchor-tag-ref", anchor.id), "a !"],
  ])("%s", async (_name, reference, expected) => {
    const parts = [theorem, exercise, image].map((part) => line(part));
    const lines = [line("see ", reference), ...parts, line("a ", anchor)];
    const editor = await mountLines(lines, { selected: { lineIndex: 0, charIndex: 0 } });
    // "see " is four characters long, so position 4 is the reference, and controlled selects it as
    // a block. Its buttons are looked for after that.
    await select(editor, { lineIndex: 0, charIndex: 4, controlled: true });
    const arrow = ".block-actions > :is([title^=Show], [title^=Go])";
    expect(document.querySelector(arrow)).not.toBeNull();
    pressOn(arrow);
    await press(editor, "!");
    expect(readText(editor.getModel())).toContain(expected);
  });

  // The button is there in a read-only editor too, but pressing it must leave the selection as it
  // was. As no change is expected, the test waits for the updater and then compares.
  test("nothing where nothing can be written", async () => {
    const lines = [line("see ", refTo("\\theorem-ref", theorem.id)), line(theorem)];
    const selected = { lineIndex: 0, charIndex: 4, controlled: true };
    const editor = await mountLines(lines, { selected, selectOnly: true });
    expect(document.querySelector(".block-actions > button")).not.toBeNull();
    pressOn(".block-actions > button");
    await editor.rootBatchUpdater.waitFree();
    expect(editor.getSafeSelected()).toEqual(selected);
  });
});

// Three levels of headings are listed without any settings. With sectionLevel 1 only "A" is left
// and the figure is indented below it by four spaces. Without headings the figure isn't indented,
// and the marked item follows.
test.each<[TocSettings, string[]]>([
  [{}, ["1.A", "1.1.B", "1.1.1.C"]],
  [{ sectionLevel: 1, imageCaption: true }, ["1.A", "    Figure 1: cat"]],
  [{ showSection: false, imageCaption: true, showTocItem: true }, ["Figure 1: cat", "here"]],
])("with the settings %j a table of contents lists %j", async (settings, expected) => {
  const image = composite("\\image-container", { caption: "cat" });
  const item = composite("\\table-of-content-item", { value: "here" });
  const lines = [section("A"), section("B", 1), section("C", 2), line(image), line("x", item)];
  const editor = await mountLines(lines);
  await expect.poll(() => texts(".image-caption")).toEqual(["cat"]);
  const list = composite("\\table-of-content");
  // Calls the builder directly with the model, so the settings are tested without going through a
  // dialog.
  const toc = tocBuilder.build(list, editor.getModel(), settings, "default");
  // The first block of an entry is its prefix, whose visible part is in prefixText and not in text
  // like that of the blocks after it.
  const entries = toc.tableOfContent?.lines.map(({ blocks: [prefix, ...text] }) =>
    [(prefix as PrefixBlock).prefixText, ...text.map((block) => block.text)].join(""),
  );
  expect(entries).toEqual(expected);
});

test("the end of a proof keeps to the right end of its line", async () => {
  const editor = await mountLines([line("so", composite("\\qed"))], {
    selected: { lineIndex: 0, charIndex: 0 },
  });
  // The distance between the right edges of the sign and of its line. It is a function because
  // typing moves the text, and the distance has to be measured again afterwards.
  const gap = () => Math.abs(rectOf(".qed-real").right - rectOf("line").right);
  await expect.poll(gap).toBeLessThan(1);
  await press(editor, "and ");
  await expect.poll(gap).toBeLessThan(1);
});

test("in a formula within the text it is a sign among others", async () => {
  const formula = composite("\\inline-math");
  const mathValue = { ...formula.elements.mathValue, lines: [line(composite("\\qed"), "next")] };
  const block = { ...formula, elements: { mathValue } } as CompositeBlock;
  const editor = await mountLines([line(block, " so")], { selected: enter(["mathValue"]) });
  await press(editor, "x");
  // With 0 digits the two edges may differ by less than half a pixel. The sign then sits where its
  // symbol is and isn't pushed to the end of the line, although "next" follows it.
  expect(rectOf(".qed-real").right).toBeCloseTo(rectOf(".qed-symbol").right, 0);
  expect(rectOf(".qed-name").width).toBe(0);
});

// With "ab", a tab and "c", lines in the blanks give two strokes, one for the tab and one for the
// rest behind the "c". A line under the text is one stroke from end to end, and an empty section
// has one as well.
test.each([
  ["in the blanks", "ab\tc", false, 2],
  ["under all of it", "ab\tc", true, 1],
  ["of an empty section", "", false, 1],
])("ruled lines %s", async (_name, text, lineOnText, count) => {
  const section = composite("\\underline-section", { ulvalue: text });
  const lineStyle = { line: "dashed", color: "#b8b8b8", lineOnText };
  await mountLines([line({ ...section, lineStyle } as CompositeBlock)]);
  const path = () => document.querySelector(".role-lines-container path");
  // Each stroke starts with an M in the path, so splitting there gives one piece per stroke. The
  // piece before the first M is dropped, and a missing path counts as no strokes.
  const strokes = () => path()?.getAttribute("d")?.split("M").slice(1) ?? [];
  await expect.poll(() => strokes().length).toBe(count);
  expect(strokes().some((stroke) => stroke.includes(" L200,"))).toBe(true);
  expect(path()?.getAttribute("stroke-dasharray")).toBe("4 2");
});

test("the caret stands on both sides of a line break", async () => {
  const editor = await mountLines([line("ab", composite("\\line-break"), "cd")], {
    selected: { lineIndex: 0, charIndex: 1 },
  });
  // The break counts as one character, so 2 is before it and 3 behind it. From 1 the caret goes to
  // 2, 3 and 4. Home stops at 3, the start of the second row, and the left arrow steps back over
  // the break to 2. There Home gives 0 and End 2, within the first row.
  const seen: (number | undefined)[] = [];
  for (const key of [
    "ArrowRight",
    "ArrowRight",
    "ArrowRight",
    "Home",
    "ArrowLeft",
    "Home",
    "End",
  ]) {
    await press(editor, `{${key}}`);
    seen.push(editor.getEditState().mainSelected?.charIndex);
  }
  expect(seen).toEqual([2, 3, 4, 3, 2, 0, 2]);
});

test("a page break says that tables can't be broken by it", async () => {
  // The same block twice, once in a line and once in a cell, as only its surroundings decide which
  // text it shows.
  const table = composite("\\table", { "0_0": composite("\\page-break") });
  await mountLines([line(composite("\\page-break")), line(table)]);
  await expect
    .poll(() => texts(".role-page-break-block"))
    .toEqual(["Page Break", "Page Break not supported in Table"]);
});

test("a Z box keeps its sections through other types, and the keys lead through them", async () => {
  const box = composite("\\z-schema", { name: "N", symDec: "d", conPre: "p" });
  // The line index comes after the spread, because the box is in the second line and the route has
  // to lead there.
  const editor = await mountLines([line("a"), line(box), line("b")], {
    selected: { ...enter(["name"]), lineIndex: 1 },
  });
  const getBox = () => editor.getModel().lines[1]?.blocks[0] as CompositeBlock;
  // Joins each key with its text, as in "symDecd", so one comparison checks which sections there
  // are, their order and their content.
  const read = () => Object.entries(getBox().elements).map(([key, value]) => key + readText(value));
  // Two steps down lead from the name past the declarations to the condition, in the order in
  // which the box shows its sections.
  await press(editor, "{ArrowDown}{ArrowDown}");
  expect(editor.getEditState().mainSelected?.key).toBe("conPre");

  pressOn("bulb");
  await expect.poll(() => document.querySelector(".block-settings")).toBeTruthy();
  // Opens the list of types in the settings and picks the option whose text is exactly the name,
  // then waits until the box has been changed.
  const choose = async (name: string) => {
    await userEvent.click(document.querySelector(".block-settings [aria-label=Type]") as Element);
    const options = [...document.querySelectorAll("[role=option]")];
    await userEvent.click(options.find(({ textContent }) => textContent === name) as Element);
    await editor.rootBatchUpdater.waitFree();
  };
  // The basic type has one section, so name and condition vanish from the elements. Changing back
  // must bring them again with their old text, "N" and "p".
  await choose("Basic");
  expect(read()).toEqual(["symDecd"]);
  await choose("Schema");
  expect(read()).toEqual(["nameN", "symDecd", "conPrep"]);
  expect(document.querySelectorAll(".block-settings button")).toHaveLength(0);
});

test("a video that is inserted asks at once for its address", async () => {
  const editor = await mountLines([line()], { selected: { lineIndex: 0, charIndex: 0 } });
  await insert(editor, "\\video-container");
  const input = () => document.querySelector<HTMLInputElement>(".block-settings input");
  await expect.poll(input).toBeTruthy();
  await userEvent.fill(input() as HTMLInputElement, "javascript:alert(1)");
  expect(document.querySelector(".video-frame a")).toBeNull();
  await userEvent.fill(input() as HTMLInputElement, "example.org/v");
  await expect
    .poll(() => document.querySelector(".video-frame a")?.getAttribute("href"))
    .toBe("https://example.org/v");
});

test.each(["", "One."])("a press beside the text %j of a theorem goes into it", async (text) => {
  const theorem = composite("\\theorem", { theorem: text });
  const editor = await mountLines([line(theorem), line("")]);
  const { height, width } = rectOf(".theorem");
  // Close to the right edge and at half the height, beside the text and not on it. The caret is
  // expected at the end of the text, so "One." becomes "One.So".
  const position = { x: width - 9, y: height / 2 };
  await userEvent.click(document.querySelector(".theorem") as HTMLElement, { position });
  await press(editor, "So");
  expect(document.querySelector(".edit-theorem-content")?.textContent?.trim()).toBe(`${text}So`);
});

test("the summary of a part that is folded is written at once, wherever the caret was", async () => {
  const group = composite("\\text-mode-group", { value: "answer" });
  // The caret starts in the other line, before "question". The typed "S" nevertheless has to end
  // up in the summary, with the question unchanged.
  const selected = { lineIndex: 0, charIndex: 0 };
  const editor = await mountLines([line("question"), line(group)], { selected });
  pressOn(".settings-show-hide");
  await editor.rootBatchUpdater.waitFree();
  await press(editor, "S");
  expect(readText(editor.getModel())).toBe("question\n\\text-mode-group{ ?S }");
});

test("a folded group can be read where nothing can be written", async () => {
  const group = composite("\\text-mode-group", { value: "answer" });
  const editor = await mountLines([line(group)], { selectOnly: true });
  const written = readText(editor.getModel());
  // The first press folds the group, so the answer gives way to the summary " ? ". The second
  // unfolds it, and the text must be exactly what it was at the start.
  for (const expected of [written.replace("answer", " ? "), written]) {
    pressOn(".settings-show-hide");
    await editor.rootBatchUpdater.waitFree();
    expect(readText(editor.getModel())).toBe(expected);
  }
});

test("a double click on a footnote below the text opens it for writing", async () => {
  const fnLines = [line("A note")];
  await mountLines([line("text", { ...composite("\\footnote"), fnLines })], {
    footnoteEnabled: true,
  });
  await expect.poll(() => document.querySelector(".footnote-mt-container line")).toBeTruthy();
  // The dialog is recognised by the focus lying inside it, so it has to be open and ready for
  // typing, not just present.
  await userEvent.dblClick(document.querySelector(".footnote-mt-container line") as Element);
  await vi.waitFor(() => expect(document.activeElement?.closest(".footnote-dialog")).toBeTruthy());
});

// While the dialog is open, the document changes beneath it and the footnote moves to another
// line. The dialog has to follow its footnote, and Escape must not throw away what has been
// written.
test("Escape keeps a footnote that is being written, also after its line was split by somebody", async () => {
  const editor = await mountLines([line("before")], { selected: { lineIndex: 0, charIndex: 6 } });
  await insert(editor, "\\footnote");
  await vi.waitFor(() => expect(document.activeElement?.closest(".footnote-dialog")).toBeTruthy());
  await userEvent.keyboard("note");
  const [first] = editor.getModel().lines as [LineModel];
  const [text, note] = first.blocks as [Block, Block];
  // The first line keeps its identity with just the text, and the same footnote block goes into a
  // new line after it, as if somebody had pressed Enter between them.
  const split = [{ ...first, blocks: [text] }, line(note)];
  batchedUpdates.in(() => editor.change({ model: { ...editor.getModel(), lines: split } }));
  // Makes sure the dialog still shows the text after the change, before Escape is tried. Otherwise
  // the last check could pass on a dialog that had lost its footnote.
  await vi.waitFor(() => expect(texts(".footnote-dialog").join()).toContain("note"));
  await userEvent.keyboard("{Escape}");
  expect(document.querySelector(".footnote-dialog")).not.toBeNull();
});
