import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditorModel, LineModel } from "../../model/records/types.ts";
import { positionOfChar } from "./charUnits.ts";
import { isSamePosition, positionComparator } from "./crdtIdentifiers.ts";
import { charsOf, enterBlock, linesOf, type PlacedEditor, rootOf } from "./placedEditor.ts";
import { findPlace } from "./positionSearch.ts";
import type { CellPosition, CharInfo, CrdtCursor, CrdtItem, CrdtRoot } from "./types.ts";

/** A document, and the places of everything in it. */
export interface PlacedDocument {
  readonly editor: EditorModel;
  readonly crdt: CrdtRoot | undefined;
}

/** Carets that stay at their text, whatever others write around it. */
export const cursorReposition = {
  getCursorCrdt(
    route: CursorRoute | null | undefined,
    document: PlacedDocument,
  ): CrdtCursor | undefined {
    return route ? detectCursor(route, rootOf(document)) : undefined;
  },

  /** Always a place that exists: where the text was, if it is gone. */
  toCursorSelected(
    cursor: CrdtCursor | null | undefined,
    document: PlacedDocument,
  ): CursorRoute | undefined {
    return cursor ? mergeCursor(cursor, rootOf(document)) : undefined;
  },

  /**
   * Carries a selection from one state of the document to another.
   *
   * @param writer whose caret stays behind the letter that they have written last
   */
  reposition(
    route: CursorRoute | null | undefined,
    before: PlacedDocument,
    after: PlacedDocument,
    writer?: number,
  ): CursorRoute | undefined {
    const cursor = route ? detectCursor(route, rootOf(before), writer) : undefined;
    return cursorReposition.toCursorSelected(cursor, after);
  },
};

function detectCursor(route: CursorRoute, place: PlacedEditor, writer?: number): CrdtCursor {
  const { controlled, listTypeSelect, controlSelectedInfo, key, selected } = route;
  const extras = { controlled, listTypeSelect, controlSelectedInfo };
  const { lines } = place.editor;
  // Two people may have deleted all lines together; a new one comes with the repair.
  if (lines.length === 0) return { lineIndex: [0, [0, 0]] };
  const lineIndex = Math.min(route.lineIndex, lines.length - 1);
  const line = lines[lineIndex] as LineModel;
  const entry = linesOf(place)[lineIndex] as CrdtItem;
  const chars = charsOf(line, entry);
  const index = toUnitIndex(line, chars, route.charIndex);
  const char = chars[index];
  const last = chars[index - 1];
  const isPlain = Object.keys(withoutAbsent(route)).length === 2;
  const isWriting = isPlain && last && last[1].at(-1) === writer;
  if (!char || isWriting) {
    return last
      ? { lineIndex: entry.pos, charIndex: positionOfChar(last), anchorRight: true, ...extras }
      : { lineIndex: entry.pos, charIndex: [0, [0, 0]], ...extras };
  }
  const cells = route.keys?.flatMap(
    (each) => enterBlock(line, route.charIndex, char, each)?.cell ?? [],
  );
  const cursor = {
    lineIndex: entry.pos,
    charIndex: positionOfChar(char),
    ...extras,
    ...(cells && { keys: cells }),
  };
  const inner = key !== undefined && selected && enterBlock(line, route.charIndex, char, key);
  return inner
    ? { ...cursor, key: inner.cell ?? key, selected: detectCursor(selected, inner, writer) }
    : cursor;
}

function mergeCursor(cursor: CrdtCursor, place: PlacedEditor): CursorRoute {
  const { controlled, listTypeSelect, controlSelectedInfo } = cursor;
  const entries = linesOf(place);
  const found = findPlace(entries, cursor.lineIndex, ({ pos }) => pos);
  const entry = entries[found];
  if (!entry || positionComparator(entry.pos, cursor.lineIndex) !== 0) {
    return { lineIndex: Math.max(0, Math.min(found, entries.length - 1)), charIndex: 0 };
  }
  const line = place.editor.lines[found] as LineModel;
  const at = cursor.charIndex;
  const chars = charsOf(line, entry);
  const unit = at ? findPlace(chars, at, positionOfChar) : 0;
  const char = chars[unit];
  const isThere = char && at && positionComparator(positionOfChar(char), at) === 0;
  const charIndex = toCharIndex(line, chars, isThere && cursor.anchorRight ? unit + 1 : unit);
  if (!isThere || cursor.anchorRight) return { lineIndex: found, charIndex };
  const keys = cursor.keys?.flatMap((each) => {
    const cell = enterBlock(line, charIndex, char, each);
    return cell?.cell && isSameCell(cell.cell, each) ? cell.key : [];
  });
  const extras = withoutAbsent({
    controlled,
    listTypeSelect,
    controlSelectedInfo,
    keys: keys?.length ? keys : undefined,
  });
  const route = { lineIndex: found, charIndex, ...extras };
  const { key, selected } = cursor;
  const inner = key && selected ? enterBlock(line, charIndex, char, key) : undefined;
  return inner && selected
    ? { ...route, key: inner.key, selected: mergeCursor(selected, inner) }
    : route;
}

const isSameCell = (a: CellPosition, b: CellPosition): boolean =>
  isSamePosition(a.row, b.row) && isSamePosition(a.column, b.column);

// Characters of several people may join to one, so what is shared is counted in units of the text.

export function toUnitIndex(
  line: LineModel,
  chars: readonly CharInfo[],
  charIndex: number,
): number {
  let rest = modelQueries.toRawIndex(line, charIndex);
  const index = chars.findIndex((char) => {
    rest -= char[2] ?? 1;
    return rest < 0;
  });
  return index < 0 ? chars.length : index;
}

function toCharIndex(line: LineModel, chars: readonly CharInfo[], unitIndex: number): number {
  const raw = chars.slice(0, unitIndex).reduce((sum, char) => sum + (char[2] ?? 1), 0);
  return modelQueries.toCharIndex(line, raw);
}

function withoutAbsent<T extends object>(record: T): T {
  const entries = Object.entries(record).filter(([, value]) => value !== undefined);
  return Object.fromEntries(entries) as T;
}
