import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditorModel, LineModel } from "../../model/records/types.ts";
import type { CharSlot } from "./charSlots.ts";
import { type CharUnit, isTextBlock, positionOfChar } from "./charUnits.ts";
import { siteOperationOfItem } from "./crdtIdentifiers.ts";
import { type PlacedDocument, toUnitIndex } from "./cursorReposition.ts";
import { type Followers, LineFollower } from "./followLines.ts";
import type { LostUnit } from "./lostText.ts";
import type { OldLine, OldUnit, Place } from "./movedLines.ts";
import { enterBlock, type PlacedEditor, type PlacedElement, rootOf } from "./placedEditor.ts";

// Who splits or joins lines deletes text and puts a copy of it elsewhere. What others wrote in that
// text at the same moment isn't in the copy: it is found here and goes along.

export interface FollowedText {
  readonly editor: EditorModel;
  /** @param place where the caret would stand if its text hadn't gone elsewhere */
  readonly moveCaret: (route: CursorRoute, place: CursorRoute, writer: number) => CursorRoute;
}

/** Nothing if all text stayed in its line. */
export function followText(
  before: PlacedDocument,
  after: PlacedDocument,
  followers: Followers,
): FollowedText | undefined {
  if (followers.lost.length === 0 && isOnlyText(before.editor.lines, after.editor.lines)) {
    return undefined;
  }
  const follower = new TextFollower(followers);
  const editor = follower.follow(rootOf(before), rootOf(after));
  if (!follower.hasMoved && editor === after.editor) return undefined;
  return {
    editor,
    moveCaret: (route, place, writer) => follower.moveCaret(route, place, before.editor, writer),
  };
}

/** What a change took from its place, with where its copies stand. */
export function findLostText(before: PlacedDocument, after: PlacedDocument): LostUnit[] {
  const none = () => false;
  const follower = new TextFollower({
    isUnseen: none,
    isKept: none,
    getLineId: ({ id }) => id,
    lost: [],
  });
  follower.follow(rootOf(before), rootOf(after));
  return follower.findLost();
}

/** The same for what a site has brought along: its own text was taken away before. */
export function findBroughtText(
  before: PlacedDocument,
  merged: PlacedDocument,
  after: PlacedDocument,
  { isKept }: Followers,
): LostUnit[] {
  const taken = findLostText(before, after).filter(({ position }) =>
    isKept(siteOperationOfItem(position), position),
  );
  const keyOf = ({ editorId, line, position }: LostUnit) => String([editorId, line, position]);
  const lost = new Map(findLostText(merged, after).map((unit) => [keyOf(unit), unit]));
  // What has given way to somebody else's copy isn't deleted: it stands there.
  for (const unit of taken) if (!lost.get(keyOf(unit))?.copy) lost.set(keyOf(unit), unit);
  return [...lost.values()];
}

class TextFollower {
  readonly #followers: Followers;
  /** The lines whose text went elsewhere, by their editor and index before. */
  readonly #moved = new Map<EditorModel, ReadonlyMap<number, OldLine>>();

  constructor(followers: Followers) {
    this.#followers = followers;
  }

  get hasMoved(): boolean {
    return this.#moved.size > 0;
  }

  /** The editor after the change, with what goes along. */
  follow(before: PlacedEditor, after: PlacedEditor): EditorModel {
    const { editor } = after;
    if (before.editor.lines === editor.lines) return editor;
    const follower = new LineFollower(before, after, this.#followers);
    const lines = follower.build(this.#followBlock);
    const moved = [...follower.olds].filter(([, line]) =>
      line.units.some((unit) => !isThere(unit, line)),
    );
    if (moved.length > 0) this.#moved.set(before.editor, new Map(moved));
    const isSame =
      lines.length === editor.lines.length && lines.every((line, at) => line === editor.lines[at]);
    return isSame ? editor : { ...editor, lines };
  }

  /** The block as it is now, or its copy, with what was written inside. */
  readonly #followBlock = (old: CharSlot, { char, unit }: CharSlot): CharUnit => {
    if (typeof unit === "string" || unit === old.unit || unit.type !== "composite") return unit;
    const before = new Map(elementsOf(old).map((element) => [element.editor.id, element]));
    const changed = elementsOf({ char, unit }).flatMap((element) => {
      const same = before.get(element.editor.id);
      const editor = same ? this.follow(same, element) : element.editor;
      return editor === element.editor ? [] : [[element.key, editor] as const];
    });
    if (changed.length === 0) return unit;
    return { ...unit, elements: { ...unit.elements, ...Object.fromEntries(changed) } };
  };

  findLost(): LostUnit[] {
    return [...this.#moved].flatMap(([{ id }, lines]) =>
      [...lines.values()].flatMap((line) =>
        line.units
          .filter((unit) => !isThere(unit, line))
          .map(({ place, position, slot }) => ({
            editorId: id,
            line: line.entry.pos,
            position,
            slot,
            copy: place?.line.entry && {
              line: place.line.entry.pos,
              position: positionOfChar(place.char),
            },
          })),
      ),
    );
  }

  moveCaret(
    route: CursorRoute,
    place: CursorRoute,
    editor: EditorModel,
    writer: number,
  ): CursorRoute {
    const { charIndex, key, lineIndex, selected } = route;
    const line = editor.lines[lineIndex];
    if (!line) return place;
    const block = modelQueries.blockFromIndex(line, charIndex)?.block;
    const inner =
      block?.type === "composite" && key !== undefined ? block.elements[key] : undefined;
    const moved = this.#moved.get(editor)?.get(lineIndex);
    const units = moved?.units ?? [];
    const chars = units.map(({ slot }) => slot.char);
    const index = moved ? toUnitIndex(line, chars, charIndex) : 0;
    const last = units[index - 1];
    // As for any caret: behind the letter that one wrote last, or else before the next one.
    const isWriting = !inner && !!last && siteOperationOfItem(last.position)[1] === writer;
    const beside = (isWriting ? last : units[index]) ?? units.at(-1);
    if (!moved || !beside || isThere(beside, moved)) {
      if (!inner || !selected || !place.selected) return place;
      return { ...place, selected: this.moveCaret(selected, place.selected, inner, writer) };
    }
    const at = units[index]?.place;
    if (at && inner && selected) {
      return {
        ...route,
        ...routeTo(at, 0),
        selected: this.moveCaret(selected, selected, inner, writer),
      };
    }
    const left = units.slice(0, index).findLast((unit) => unit.place);
    const right = units.slice(index).find((unit) => unit.place)?.place;
    if (left?.place && (isWriting || !right)) {
      return isThere(left, moved) ? place : routeTo(left.place, 1);
    }
    if (right) return routeTo(right, 0);
    return moved.now ? { lineIndex: moved.now.index, charIndex: 0 } : place;
  }
}

/** Mostly somebody types: no line and no block has come or gone then, and one line is another one. */
function isOnlyText(before: readonly LineModel[], after: readonly LineModel[]): boolean {
  if (before.length !== after.length) return false;
  const changed = before.flatMap((line, index) => {
    const now = after[index] as LineModel;
    return line === now ? [] : [[line, now] as const];
  });
  return (
    changed.length <= 1 &&
    changed.every(
      ([line, now]) => line.id === now.id && [...line.blocks, ...now.blocks].every(isTextBlock),
    )
  );
}

/** Whether it stands where it was. */
const isThere = ({ isMoved, place }: OldUnit, { hasStayed, now }: OldLine): boolean =>
  hasStayed && !isMoved && !!place && place.line === now;

/** Before the character, or behind it. */
function routeTo(place: Place, offset: 0 | 1): CursorRoute {
  const { index, line, places } = place.line;
  const before = places.slice(0, places.indexOf(place) + offset);
  const lengths = before.map(({ unit }) => (typeof unit === "string" ? unit.length : 1));
  const raw = lengths.reduce((sum, length) => sum + length, 0);
  return { lineIndex: index, charIndex: modelQueries.toCharIndex(line, raw) };
}

function elementsOf({ char, unit }: Pick<CharSlot, "char" | "unit">): PlacedElement[] {
  if (typeof unit === "string" || unit.type !== "composite") return [];
  const line = { id: "", blocks: [unit] };
  return Object.keys(unit.elements).flatMap((key) => enterBlock(line, 0, char, key) ?? []);
}
