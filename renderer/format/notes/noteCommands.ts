// What users do with notes, as edits of the document. Each is one undo step.
import { getController } from "../../editor-input/editorContainerController.ts";
import { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { idGenerator } from "../../model/records/idGenerator.ts";
import type { DocumentNote, EditorModel } from "../../model/records/types.ts";
import { annotationStyles } from "../../model/styles/annotationStyles.ts";
import { documentNotes } from "./documentNotes.ts";

export type NoteContent = Pick<DocumentNote, "text" | "backgroundColor" | "textColor">;

export const noteCommands = {
  /** The new note on what is selected; none when nothing is. */
  add(editor: MathEditor, content: NoteContent): DocumentNote | undefined {
    const model = editor.getModel();
    const id = `note${idGenerator.nextId()}`;
    const attached = attach(editor, model, id);
    if (attached === model) return undefined;
    const now = Date.now();
    const note = { id, ...content, createdAt: now, updatedAt: now };
    editor.commitAnnotationModel(documentNotes.withNote(attached, note));
    editor.handlers.selectionHandler?.goBehind();
    return note;
  },

  /** The note with its new content; none when that is the old one, or the note is gone. */
  write(editor: MathEditor, id: string, content: NoteContent): DocumentNote | undefined {
    const model = editor.getModel();
    const note = model.annotations?.[id];
    if (!note || note.deleted || hasContent(note, content)) return undefined;
    const written = { ...note, ...content, updatedAt: Date.now() };
    editor.commitAnnotationModel(documentNotes.withNote(model, written));
    return written;
  },

  remove(editor: MathEditor, id: string): void {
    const model = editor.getModel();
    const note = model.annotations?.[id];
    if (!note) return;
    const deleted = { ...note, deleted: true, updatedAt: Date.now() };
    const detached = documentNotes.detachNote(model, id);
    editor.commitAnnotationModel(documentNotes.withNote(detached, deleted));
  },

  /** False when nothing is selected: the note then stays where it was. */
  reattach(editor: MathEditor, id: string): boolean {
    const detached = documentNotes.detachNote(editor.getModel(), id);
    const attached = attach(editor, detached, id);
    if (attached === detached) return false;
    editor.commitAnnotationModel(attached);
    return true;
  },
};

export function hasContent(note: DocumentNote, content: NoteContent): boolean {
  return (
    note.text === content.text &&
    note.backgroundColor === content.backgroundColor &&
    note.textColor === content.textColor
  );
}

/** Hangs the note on the selection, or on the drawing at the caret; the same model without. */
function attach(editor: MathEditor, model: EditorModel, noteId: string): EditorModel {
  const current = editor.getContainerModel();
  if (!current.isInSelection()) {
    return documentNotes.attachNoteAtCursor(model, current.cursorSelected, noteId);
  }
  const context = new ContainerModel({ ...current.target, mainModel: model });
  const key = annotationStyles.annotationStyleKey(noteId);
  const data = getController(editor).setStyle(context, key, true).data as EditorModel | undefined;
  // A selection of line ends alone has nothing that could hold a note.
  return data?.lines && documentNotes.getAttachedNoteIds(data).has(noteId) ? data : model;
}
