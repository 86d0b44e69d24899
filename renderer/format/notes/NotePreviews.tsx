/*
 * Draws the closed notes at the places worked out for them, and one connector for each place.
 * Places and notes are matched by id, because the places cover just a part of the notes and
 * needn't be in the same order. Positions arrive in the coordinates of the layer and are made
 * relative to the rail.
 */
import type { DocumentNote } from "../../model/records/types.ts";
import { NotePreview } from "./NotePreview.tsx";
import { NoteConnector } from "./noteMarks.tsx";
import type { NotePlace, NotesLayout } from "./notesLayout.ts";

interface NotePreviewsProps {
  readonly notes: readonly DocumentNote[];
  readonly rail: NotesLayout["rail"];
  /** Of the notes near the window. */
  readonly places: readonly NotePlace[];
  /** The note whose card is shown in place of its preview. */
  readonly openId: string | undefined;
  readonly getMeasuredText: (id: string) => string | undefined;
  readonly onOpen: (note: DocumentNote) => void;
}

/** The column of closed notes, with the lines to what they belong to. */
export function NotePreviews(props: NotePreviewsProps) {
  const { notes, rail, places, openId, getMeasuredText, onOpen } = props;
  // Positions in the full list, so a note keeps its number while others are scrolled out of view:
  // the one at index 2 is announced as note 3.
  const numbers = new Map(notes.map(({ id }, index) => [id, index]));
  return (
    <>
      <svg className="note-connectors" aria-hidden>
        {places.map((place) => (
          <NoteConnector key={place.id} place={place} railLeft={rail.left} />
        ))}
      </svg>
      <section
        className="note-rail"
        aria-label="right document notes"
        data-note-rail="right"
        style={{ left: rail.left, top: rail.top, width: rail.width + 12, height: rail.height }}
      >
        {places.map(({ id, top, height }) => {
          // An id without a note gives -1, where the array holds nothing, and the place is skipped
          // below.
          const index = numbers.get(id) ?? -1;
          const note = notes[index];
          // The open note loses its preview but keeps its connector, which is drawn above from all
          // places.
          if (!note || id === openId) return null;
          return (
            <div
              key={id}
              className="note-place"
              data-note-position-id={id}
              data-note-side="right"
              style={{ top: top - rail.top, width: rail.width, height }}
            >
              <NotePreview
                note={note}
                number={index + 1}
                measuredText={getMeasuredText(id)}
                onOpen={() => onOpen(note)}
              />
            </div>
          );
        })}
      </section>
    </>
  );
}
