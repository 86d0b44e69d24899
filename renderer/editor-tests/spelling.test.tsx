/*
 * Mounts editors with spell checking on and compares the words under the drawn marks with the
 * expected ones. Marks come after a dictionary has loaded and the checker has answered, so
 * expectMarked() retries for up to 30 seconds. Where the test is about marks moving with the text,
 * it waits a single frame and reads once, so that a fresh check can't hide a mark left in the
 * wrong place. Suggestions and ignored words go through the handler of the editor.
 */
import { afterEach, beforeAll, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { LineModel } from "../model/records/types.ts";
import { spellCheckHandlers } from "../spellcheck/spellCheckHandler.tsx";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { composite, line, mountEditor, pressKey, unmountEditor } from "./mountedEditor.tsx";

beforeAll(async () => {
  // Has to come before the first mount, as the tests take spellCheckHandler from the handlers of
  // the mounted editor.
  registerEditorHandlers(spellCheckHandlers);
  await page.viewport(800, 600);
});
afterEach(() => unmountEditor());

/**
 * Props are spread last, so a model given there replaces the one made from the lines, page
 * settings included.
 */
const mount = (lines: readonly LineModel[], props: MathEditorProps = {}): Promise<MathEditor> =>
  mountEditor({
    model: {
      ...modelFactory.createEditorWith(lines),
      pageSettings: { spellCheck: { language: "en-us" } },
    },
    spellCheck: true,
    style: { width: 500 },
    rootEditorStyle: { fontFamily: "Courier New", fontSize: 16 },
    ...props,
  });

/** The words above the marks, as they are drawn now. */
function readMarked(): string[] {
  const marks = document.querySelectorAll(".spell-check-overlay path");
  // caretPositionFromPoint gives the text position nearest to a point of the viewport. The points
  // lie 6 pixels above the mark and slightly inside its ends, so they fall on the first and the
  // last letter of the word. A word such as "stylled" may be drawn from two text nodes, "sty" and
  // "lled twice"; then the tail of the first is joined with the head of the second.
  return Array.from(marks, (mark) => {
    const { left, right, top } = mark.getBoundingClientRect();
    const at = (x: number) => document.caretPositionFromPoint(x, top - 6);
    const [start, end] = [at(left + 2), at(right - 1)];
    const first = start?.offsetNode.textContent ?? "";
    return start?.offsetNode === end?.offsetNode
      ? first.slice(start?.offset, end?.offset)
      : first.slice(start?.offset) + end?.offsetNode.textContent?.slice(0, end.offset);
  });
}
/** The first word of a language waits for its dictionary. */
const loadTime = { timeout: 30_000 };
const expectMarked = (...words: string[]) =>
  vi.waitFor(() => expect(readMarked()).toEqual(words), loadTime);
const nextFrame = () => new Promise((resolve) => requestAnimationFrame(resolve));

test("marks wrong words of the text and of its tables, and moves them with the text", async () => {
  const editor = await mount([
    line("A wrng word, ", "sty", "lled twice"),
    line(composite("\\table", { "0_0": "right", "0_1": "cels" })),
  ]);
  await expectMarked("wrng", "stylled", "cels");
  await userEvent.keyboard("I am ");
  await pressKey(editor, 13);
  // Enter splits the line in front of the wrong words. Their marks go until the next check, while
  // the one in the table is kept and moves down with it.
  await nextFrame();
  // Long before the checker is asked again.
  expect(readMarked()).toEqual(["cels"]);
  await expectMarked("wrng", "stylled", "cels");
  await userEvent.keyboard("So ");
  await nextFrame();
  // Typing in front of the words keeps their marks. A mark that had not moved by the three new
  // characters would lie under other letters and give another string.
  expect(readMarked()).toEqual(["wrng", "stylled", "cels"]);
});

test("suggests words for the one at the caret, and learns what is right", async () => {
  const onUserSettingsChange = vi.fn(async () => {});
  const table = composite("\\table", { "0_0": "", "0_1": "some cels" });
  const editor = await mount([line("wrng mispelled"), line(table)], { onUserSettingsChange });
  await expectMarked("wrng", "mispelled", "cels");
  const { spellCheckHandler: spelling } = editor.handlers;
  const suggestAt = (charIndex: number) => {
    batchedUpdates.in(() => editor.setSelected({ lineIndex: 0, charIndex }));
    return spelling?.handleRequestSpellCheckSuggestions();
  };
  // Position 4 is the end of "wrng" and gives nothing. Position 5 begins "mispelled", whose 9
  // letters reach to 14.
  expect(await suggestAt(4)).toBeNull();
  expect(await suggestAt(5)).toMatchObject({
    word: "mispelled",
    suggestions: expect.arrayContaining(["misspelled"]),
    selected: { lineIndex: 0, charIndex: 5 },
    extendedSelected: { lineIndex: 0, charIndex: 14 },
  });
  const inCell = (charIndex: number) => ({
    lineIndex: 1,
    charIndex: 0,
    key: "0_1",
    selected: { lineIndex: 0, charIndex },
  });
  // From inside the word, at 6, the range still covers all of "cels", from 5 to 9.
  batchedUpdates.in(() => editor.setSelected(inCell(6)));
  expect(await spelling?.handleRequestSpellCheckSuggestions()).toMatchObject({
    word: "cels",
    selected: inCell(5),
    extendedSelected: inCell(9),
  });

  // With false the word joins the list in the document's page settings, one word to a line behind
  // those already there. With true it goes to the host through onUserSettingsChange.
  batchedUpdates.in(() => spelling?.addIgnoreWord("wrng", false));
  await expectMarked("mispelled", "cels");
  expect(editor.getModel().pageSettings?.spellCheck?.ignoreWords).toBe("ok\neg\nwrng");
  spelling?.addIgnoreWord("cels", true);
  expect(onUserSettingsChange).toHaveBeenCalledWith({ type: "ignored-words", ignoreWords: "cels" });
});

test("a dictionary that can't be loaded is told to the document", async () => {
  const onSpellCheckLoadingEvent = vi.fn();
  const model = {
    ...modelFactory.createEditorWith([line("wrng")]),
    pageSettings: { spellCheck: { language: "../none" } },
  };
  await mount([], { model, onSpellCheckLoadingEvent });
  await vi.waitFor(() => {
    expect(onSpellCheckLoadingEvent).toHaveBeenLastCalledWith(
      "../none",
      expect.objectContaining({
        status: "error",
        errMsg: expect.stringContaining("Error on Loading Spell"),
      }),
    );
  }, loadTime);
  expect(readMarked()).toEqual([]);
});
