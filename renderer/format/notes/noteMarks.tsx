import type { NotePlace, NoteRect } from "./notesLayout.ts";

/** Marks the noted content of drawings; text has its mark from the style sheet. */
export function NoteHighlights({ rects }: { readonly rects: readonly NoteRect[] }) {
  return rects.map(({ id, left, top, width, height }) => (
    <div
      key={`${id} ${left} ${top}`}
      className="note-highlight"
      data-note-highlight={id}
      style={{ left, top, width, height }}
    />
  ));
}

interface NoteConnectorProps {
  readonly place: NotePlace;
  readonly railLeft: number;
}

/** From the right end of the content to the upper part of its card. */
export function NoteConnector({ place, railLeft }: NoteConnectorProps) {
  const { anchor } = place;
  if (!anchor || anchor.approximate) return null;
  const isLow = anchor.height <= 36;
  const y = anchor.top + (isLow ? anchor.height + 3 : Math.min(20, anchor.height / 2));
  const right = anchor.left + anchor.width;
  return (
    <path
      data-note-connector={place.id}
      d={`M${right} ${y}H${railLeft - 8}V${place.top + 20}H${railLeft}`}
    />
  );
}
