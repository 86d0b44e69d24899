// Where the cards stand, in document pixels from the editor's corner.

export interface NoteRect {
  readonly id: string;
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

/** The content that a note belongs to. */
export interface NoteAnchor extends NoteRect {
  /** The content isn't drawn now; this is the line that it stands in. */
  readonly approximate?: boolean | undefined;
}

export interface NotePlace {
  readonly id: string;
  readonly top: number;
  readonly height: number;
  readonly anchor?: NoteAnchor | undefined;
}

export interface NotesLayout {
  readonly rail: {
    readonly left: number;
    readonly width: number;
    readonly top: number;
    readonly height: number;
  };
  readonly cards: readonly NotePlace[];
}

interface NotesToPlace {
  readonly documentWidth: number;
  readonly anchors: readonly NoteAnchor[];
  /** Notes without content; they stand at the top. */
  readonly detached: readonly string[];
  readonly getHeight: (id: string) => number | undefined;
  /** The rail reaches down to here, however few cards it has. */
  readonly minimumBottom: number;
}

const railTop = 8;
const railWidth = 256;
const railGap = 16;
const smallestRail = 100;
const unknownHeight = 40;
const cardGap = 12;

/** Each card beside its content, or below the card before it when that reaches so far. */
export function packNotes({
  documentWidth,
  anchors,
  detached,
  getHeight,
  minimumBottom,
}: NotesToPlace): NotesLayout {
  const entries = new Map<string, NoteAnchor | undefined>();
  for (const anchor of anchors) if (!entries.has(anchor.id)) entries.set(anchor.id, anchor);
  for (const id of detached) if (!entries.has(id)) entries.set(id, undefined);

  let free = railTop;
  const cards = [...entries]
    .map(([id, anchor]) => ({ id, anchor, top: anchor?.top ?? railTop }))
    .sort((a, b) => a.top - b.top || a.id.localeCompare(b.id))
    .map(({ id, anchor, top: wanted }): NotePlace => {
      const top = Math.max(wanted, free);
      const height = getHeight(id) ?? unknownHeight;
      free = top + height + cardGap;
      return { id, top, height, anchor };
    });
  const bottom = Math.max(railTop + smallestRail, free, minimumBottom);
  return {
    rail: {
      left: documentWidth + railGap,
      width: railWidth,
      top: railTop,
      height: bottom - railTop,
    },
    cards,
  };
}
