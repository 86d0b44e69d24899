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
  /** In the order of the text. */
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
  let free = railTop;
  const cards = findEntries(anchors, detached)
    .sort((a, b) => a.row - b.row)
    .map(({ id, anchor }): NotePlace => {
      const top = Math.max(anchor?.top ?? railTop, free);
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

interface NoteEntry {
  readonly id: string;
  readonly anchor?: NoteAnchor;
  readonly row: number;
}

/** On one line a note stays behind the one before it in the text, also where its content is higher. */
function findEntries(anchors: readonly NoteAnchor[], detached: readonly string[]): NoteEntry[] {
  const entries = new Map<string, NoteEntry>();
  let [row, lastTop] = [0, 0];
  for (const anchor of anchors) {
    const { height, id, top } = anchor;
    if (entries.has(id)) continue;
    row = top + height > lastTop ? Math.max(row, top) : top;
    lastTop = top;
    entries.set(id, { id, anchor, row });
  }
  for (const id of detached) if (!entries.has(id)) entries.set(id, { id, row: railTop });
  return [...entries.values()];
}
