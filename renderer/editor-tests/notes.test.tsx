/*
 * Tests notes on a document from the first word to undo, cut and paste. A test selects text, opens
 * a card through the notes handler and types into it. It then compares two readings of the model:
 * the texts of the live notes, and the pieces of text that carry one. The two can part, as a note
 * outlives the text it hangs on. Keys go wherever the focus is, so the helpers wait for the card's
 * field or for the editor before the next step.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { documentNotes } from "../format/notes/documentNotes.ts";
import type { LineModel } from "../model/records/types.ts";
import { formatHandlers } from "../toolbar/formatHandlers.ts";
import { waitingChanges } from "../ui/dialogs/waitingChanges.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import "../ui/theme.css";
import { line, mountLines, pressKey, readText, unmountEditor } from "./mountedEditor.tsx";

// Runs after the registration in the mounting helper, because imports are evaluated first.
registerEditorHandlers(formatHandlers);
beforeEach(() => page.viewport(1000, 700));
afterEach(unmountEditor);

const mount = (...lines: readonly LineModel[]) => mountLines(lines, { primary: true });
const find = (selector: string) => document.querySelector<HTMLElement>(selector);
const cardField = () => find("[data-note-card] textarea");

async function select(editor: MathEditor, from: number, to: number, lineIndex = 0) {
  // Equal ends give no anchor, which leaves a caret without a selection.
  const anchor = from === to ? undefined : { lineIndex, charIndex: from };
  batchedUpdates.in(() => editor.setSelection(anchor, { lineIndex, charIndex: to }));
  await editor.rootBatchUpdater.waitFree();
}

async function addNote(editor: MathEditor, text: string) {
  batchedUpdates.in(() => editor.handlers.documentNotesHandler?.addDocumentNote());
  // The field must have the focus before anything is typed, or the keys would go into the
  // document.
  await vi.waitUntil(() => cardField() && document.activeElement === cardField());
  if (text) await userEvent.keyboard(text);
}

const press = async (editor: MathEditor, title: string) => {
  await userEvent.click(find(`[title='${title}']`) as HTMLElement);
  await editor.rootBatchUpdater.waitFree();
};

const undo = (editor: MathEditor) => pressKey(editor, 90, { ctrlKey: true });

/**
 * Live notes only: a deleted one no longer counts, whatever the annotations still hold.
 */
const readNotes = (editor: MathEditor) =>
  documentNotes.getLiveNotes(editor.getModel().annotations).map(({ text }) => text);

/** The texts with a note on them. */
const readNoted = (editor: MathEditor) =>
  editor
    .getModel()
    .lines.flatMap(({ blocks }) => blocks)
    .filter((block) => documentNotes.getBlockNoteIds(block).length > 0)
    .map(({ text }) => text);

test("a note is one undo step, its text another, and its removal a third", async () => {
  const editor = await mount(line("one two three"));
  await select(editor, 4, 7);
  await addNote(editor, "why?");
  await press(editor, "Save note");
  expect(cardField()).toBeNull();
  expect([readNotes(editor), readNoted(editor)]).toEqual([["why?"], ["two"]]);
  await vi.waitUntil(() => find("[aria-label='Open note 1']"));
  await userEvent.click(find("[aria-label='Open note 1']") as HTMLElement);
  await vi.waitUntil(() => document.activeElement === cardField());
  await press(editor, "Delete note");
  expect([readNotes(editor), readNoted(editor)]).toEqual([[], []]);

  await undo(editor);
  expect([readNotes(editor), readNoted(editor)]).toEqual([["why?"], ["two"]]);
  await undo(editor);
  // The second undo takes back the text alone. The note stays on "two" with nothing written in it,
  // and the third undo removes it.
  expect([readNotes(editor), readNoted(editor)]).toEqual([[""], ["two"]]);
  await undo(editor);
  expect([readNotes(editor), readNoted(editor)]).toEqual([[], []]);
  expect(readText(editor.getModel())).toBe("one two three");
});

test("what was written stays, also when the card is left by Escape or for the text", async () => {
  const editor = await mount(line("one two three"));
  await select(editor, 0, 3);
  // Called with false while words wait in an open card, and with true once they are in the model.
  const follower = vi.fn();
  waitingChanges.follow(follower);
  await addNote(editor, "first");
  // What is kept over a crash has it, too.
  expect(follower).toHaveBeenLastCalledWith(false);
  // Here the card is still open; addTo gives a model that has its words as well.
  const { annotations } = await waitingChanges.addTo(editor.getModel());
  expect(documentNotes.getLiveNotes(annotations)).toMatchObject([{ text: "first" }]);
  await userEvent.keyboard("{Escape}");
  expect(readNotes(editor)).toEqual(["first"]);
  expect(follower).toHaveBeenLastCalledWith(true);
  expect(document.activeElement).toBe(editor.getHiddenInput());
  // Goes to the editor, where the caret stands behind "one": the word is no longer selected and
  // isn't replaced.
  await userEvent.keyboard("!");
  await editor.rootBatchUpdater.waitFree();
  expect(readText(editor.getModel())).toBe("one! two three");
  // The added "!" has moved "two" from 4 to 5.
  await select(editor, 5, 8);
  await addNote(editor, "second");
  // Leaves the card without Escape. The next line doesn't wait, so the text has to be in the model
  // as soon as the focus moves.
  editor.requestFocusWithoutScroll();
  expect(readNotes(editor)).toEqual(["first", "second"]);
});

test("a word that is typed over a noted one has its note", async () => {
  const editor = await mount(line("one two three"));
  await select(editor, 4, 7);
  await addNote(editor, "why?{Escape}");
  await select(editor, 4, 7);
  await userEvent.keyboard("four or five");
  await editor.rootBatchUpdater.waitFree();
  expect(readText(editor.getModel())).toBe("one four or five three");
  // Only the first word typed takes over the note; what follows the blank has none.
  expect(readNoted(editor)).toEqual(["four"]);
});

test("a note goes on with its text when that is edited, cut and pasted; a copy has none", async () => {
  const editor = await mount(line("one two three"), line("end"));
  await select(editor, 4, 7);
  await addNote(editor, "why?{Escape}");
  // A caret between "t" and "w", so the letter falls inside the noted word and gets its note.
  await select(editor, 5, 5);
  await userEvent.keyboard("x");
  await editor.rootBatchUpdater.waitFree();
  expect(readNoted(editor)).toEqual(["txwo"]);
  await select(editor, 4, 8);
  await userEvent.keyboard("{Control>}x{/Control}");
  await editor.rootBatchUpdater.waitFree();
  expect(readNoted(editor)).toEqual([]);
  // The first paste brings the note back with the cut text. The second adds the same text again,
  // but the list still has one entry, as a note hangs in one place only.
  for (const text of ["one three\nendtxwo", "one three\nendtxwotxwo"]) {
    // 99 lies far behind the last character; the caret ends up at the end of the line both times.
    await select(editor, 99, 99, 1);
    await userEvent.keyboard("{Control>}v{/Control}");
    await editor.rootBatchUpdater.waitFree();
    expect([readText(editor.getModel()), readNoted(editor)]).toEqual([text, ["txwo"]]);
  }
});

test("a note whose text is gone can be hung on other text", async () => {
  const editor = await mount(line("one two three"));
  await select(editor, 0, 3);
  await addNote(editor, "why?");
  await select(editor, 0, 3);
  batchedUpdates.in(() => editor.handleDelete());
  await vi.waitUntil(() => document.body.textContent?.includes("Attachment removed."));
  // With "one" deleted only a caret is left, so the first press asks for a selection and attaches
  // nothing.
  await press(editor, "Reattach to selection");
  expect(document.body.textContent).toContain("Select the new text or drawing target first.");
  // The text is now " two three", where "two" runs from 1 to 4.
  await select(editor, 1, 4);
  await press(editor, "Reattach to selection");
  expect(readNoted(editor)).toEqual(["two"]);
  await vi.waitUntil(() => !document.body.textContent?.includes("Attachment removed."));
});

test("with the caret alone nothing is added", async () => {
  const editor = await mount(line("one"));
  const before = editor.getModel();
  const showMessage = vi.spyOn(editor, "showMessage");
  batchedUpdates.in(() => editor.handlers.documentNotesHandler?.addDocumentNote());
  expect(showMessage.mock.lastCall?.[0]).toMatch(/^Select text, a drawing/);
  // The same object, not just an equal one: no change was made at all, and so there is no undo
  // step either.
  expect(editor.getModel()).toBe(before);
});
