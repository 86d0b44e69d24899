import type { DocumentNote } from "../../model/records/types.ts";

interface NotePreviewProps {
  readonly note: DocumentNote;
  readonly number: number;
  /** The text that the card's height was measured with; nothing before the first time. */
  readonly measuredText: string | undefined;
  readonly onOpen: () => void;
}

/**
 * A closed note. A changed text is first drawn unseen and measured, and then takes the place of the
 * old one together with the new heights, so that no card jumps.
 */
export function NotePreview({ note, number, measuredText, onOpen }: NotePreviewProps) {
  const isMeasured = measuredText === note.text;
  const style = { backgroundColor: note.backgroundColor, color: note.textColor };
  return (
    <>
      {measuredText !== undefined && (
        <button
          type="button"
          className="note-preview"
          style={style}
          aria-label={`Open note ${number}`}
          data-note-preview-measure={isMeasured ? note.id : undefined}
          onClick={onOpen}
        >
          <NoteText text={measuredText} />
        </button>
      )}
      {!isMeasured && (
        <div
          className="note-preview note-preview-unseen"
          aria-hidden
          data-note-preview-measure={note.id}
        >
          <NoteText text={note.text} />
        </div>
      )}
    </>
  );
}

function NoteText({ text }: { readonly text: string }) {
  return text ? text : <span className="note-placeholder">Add a note…</span>;
}
