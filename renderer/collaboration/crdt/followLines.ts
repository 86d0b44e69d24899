import type { LineModel } from "../../model/records/types.ts";
import { type CharSlot, type CharStyles, isSameValue } from "./charSlots.ts";
import { type CharUnit, isBlockChar, type NonTextBlock, positionOfChar } from "./charUnits.ts";
import { isSamePosition, positionComparator, siteOperationOfItem } from "./crdtIdentifiers.ts";
import { findStretches } from "./lineStretches.ts";
import { findLostAgain, type LostUnit, type UnitPlace } from "./lostText.ts";
import { isMadeBy } from "./madeBy.ts";
import {
  matchCopies,
  NewLine,
  type OldLine,
  type OldUnit,
  type Place,
  readOldLine,
} from "./movedLines.ts";
import { linesOf, type PlacedEditor } from "./placedEditor.ts";
import { findIndexBy, findPlace } from "./positionSearch.ts";
import type { CrdtItem, ItemPosition, SiteOperation } from "./types.ts";

/** What of the document a change could not know, by who made it and when. */
export interface Followers {
  readonly isUnseen: (made: SiteOperation) => boolean;
  /** It is to be kept, whatever happens to the text around it, and nobody else does that. */
  readonly isKept: (made: SiteOperation, position?: ItemPosition) => boolean;
  /** For what is left of a line that went. */
  readonly getLineId: (line: LineModel) => string;
  /** What this site has deleted or moved itself. */
  readonly lost: readonly LostUnit[];
}

/** Corrects the inside of a block, or of its copy, by what was written in it. */
type FollowBlock = (old: CharSlot, now: CharSlot) => CharUnit;

/** The lines of one editor before and after a change, and where their text went. */
export class LineFollower {
  /** The lines that the change has touched, by their old index. */
  readonly olds = new Map<number, OldLine>();
  readonly #before: PlacedEditor;
  readonly #entries: readonly CrdtItem[];
  readonly #lines: readonly NewLine[];
  readonly #followers: Followers;

  constructor(before: PlacedEditor, after: PlacedEditor, followers: Followers) {
    this.#before = before;
    this.#followers = followers;
    this.#entries = linesOf(before);
    const entries = linesOf(after);
    this.#lines = after.editor.lines.map((line, index) => new NewLine(line, entries[index], index));
    const lost = findLostAgain(followers.lost, before, after);
    const twice = this.#findCopies(lost);
    for (const [unit, own] of twice) this.#settleTwice(unit, own);
  }

  /** The lines as they are now, with what goes along. */
  build(followBlock: FollowBlock): LineModel[] {
    const added = new Map<NewLine | undefined, NewLine[]>();
    for (const [, old] of [...this.olds].sort(([a], [b]) => a - b)) {
      this.#correctCopies(old, followBlock);
      const rest = this.#bringAlong(old);
      if (!rest) continue;
      // The line went with all that stood around what was written.
      const before = this.#lines[this.#findPlace(old.entry.pos) - 1];
      added.set(before, [...(added.get(before) ?? []), rest]);
    }
    const all = [...(added.get(undefined) ?? [])];
    for (const line of this.#lines) all.push(line, ...(added.get(line) ?? []));
    // The same split was made twice.
    const left = all.filter(({ hasGivenWay, places }) => !hasGivenWay || places.length > 0);
    return left.map((line, index) => {
      line.index = index;
      return line.line;
    });
  }

  /** Gives what had left its place before, and has been copied from there all the same. */
  #findCopies(lost: readonly LostUnit[]): ReadonlyMap<OldUnit, LostUnit> {
    const { lines } = this.#before.editor;
    const isUnseen = ({ pos }: CrdtItem) => this.#followers.isUnseen(siteOperationOfItem(pos));
    const again = new Map(lost.map((own): [OldUnit, LostUnit] => [{ ...own }, own]));
    const stretches = findStretches(
      lines,
      this.#lines.map(({ line }) => line),
      (index) => isUnseen(this.#entries[index] as CrdtItem),
    );
    for (const { old, now } of stretches) {
      const news = now.map((index) => this.#lines[index] as NewLine);
      const isSame = (index: number, at: number) => lines[index] === news[at]?.line;
      if (old.length === now.length && old.every(isSame)) continue;
      const units = old.flatMap((index) => this.#read(index).units);
      const stayed = new Set(units.map(({ place }) => place));
      const fresh = news.flatMap(({ places }) => places).filter((place) => !stayed.has(place));
      if (fresh.length === 0) continue;
      const left = [...again.keys()].filter(({ line }) => old.includes(this.#findLineBefore(line)));
      const gone = units.filter(({ place }) => !place);
      const isKnown = ({ position }: OldUnit) => this.#roleOf(position) === "known";
      matchCopies([...gone.filter(isKnown), ...left].sort(inOrder), fresh);
      // What is taken for unseen may have been seen after all, and is in the copy.
      const copied = new Set([...gone, ...left].map(({ place }) => place));
      matchCopies(
        gone.filter((unit) => !isKnown(unit)),
        fresh.filter((place) => !copied.has(place)),
        // An undo brings back text that is older than what others wrote since.
        ({ position }, { char }) =>
          char[0] > position[0] || this.#roleOf(positionOfChar(char)) !== "known",
      );
    }
    return again;
  }

  /** The change brings a copy of something that this site has deleted or moved itself. */
  #settleTwice({ place }: OldUnit, own: LostUnit): void {
    if (!place) return;
    own.isTwice = true;
    const copy = this.#findCopy(own);
    if (copy === "deleted") place.line.remove(place);
    if (!copy || copy === "deleted" || (copy.place && !givesWay(copy.place, place))) return;
    if (copy.place) {
      copy.place.line.remove(copy.place);
      copy.place.line.hasGivenWay = true;
    }
    Object.assign(copy, { place, isCopied: true });
  }

  /** Where something stood before the change that was moved, maybe several times. */
  #findCopy({ copy }: LostUnit): OldUnit | "deleted" | undefined {
    if (!copy) return "deleted";
    const index = findIndexBy(this.#entries, copy.line, ({ pos }) => pos);
    const units = index < 0 ? [] : this.#read(index).units;
    const unit = units[findIndexBy(units, copy.position, ({ position }) => position)];
    if (unit) return unit;
    const next = this.#followers.lost.find((each) => isSamePlace(each, copy));
    return next && this.#findCopy(next);
  }

  #correctCopies({ hasStayed, now, units }: OldLine, followBlock: FollowBlock): void {
    for (const { place, slot } of units) {
      if (!place) continue;
      const isThere = hasStayed && place.line === now;
      place.line.change(place, {
        unit: followBlock(slot, place),
        styles: isThere ? place.styles : this.#followStyles(slot.styles, place.styles),
      });
    }
  }

  #followStyles(old: CharStyles, now: CharStyles): CharStyles {
    const kept = Object.entries(old).filter(
      ([key, { si, vl }]) => this.#followers.isKept(si) && !isSameValue(vl, now[key]?.vl),
    );
    return kept.length > 0 ? { ...now, ...Object.fromEntries(kept) } : now;
  }

  /**
   * What was written beside the change stands behind what it stood behind before. Gives a line of
   * its own if nothing of that is left.
   */
  #bringAlong({ hasStayed, line, now, units }: OldLine): NewLine | undefined {
    let left: Place | undefined;
    let waiting: OldUnit[] = [];
    for (const unit of units) {
      const role = this.#roleOfUnit(unit);
      if (role === "kept") {
        if (left && left.line !== unit.place?.line) {
          unit.place?.line.remove(unit.place);
          putUnit(unit, left.line, left.line.places.indexOf(left) + 1);
        }
        if (!unit.place) waiting.push(unit);
        left = unit.place;
      } else if (role === "known" && unit.place) {
        left = unit.place;
        for (const each of waiting) putUnit(each, left.line, left.line.places.indexOf(left));
        waiting = [];
      }
    }
    if (waiting.length === 0) return undefined;
    const rest = new NewLine({ ...line, id: this.#followers.getLineId(line), blocks: [] });
    const home = hasStayed && now ? now : rest;
    for (const [index, unit] of waiting.entries()) putUnit(unit, home, index);
    return home === rest ? rest : undefined;
  }

  /** "other" is for somebody else to look after. */
  #roleOf(position: ItemPosition): "known" | "kept" | "other" {
    const made = siteOperationOfItem(position);
    if (this.#followers.isKept(made, position)) return "kept";
    return this.#followers.isUnseen(made) ? "other" : "known";
  }

  #roleOfUnit({ isCopied, place, position, slot }: OldUnit): "known" | "kept" | "other" {
    const role = isCopied ? "known" : this.#roleOf(position);
    // A block that went although somebody has just written in it.
    const isLost = role === "known" && !place && isBlockChar(slot.char);
    if (!isLost || !isMadeBy(slot.char[3], this.#followers.isKept)) return role;
    const { id } = slot.unit as NonTextBlock;
    const isElsewhere = this.#lines.some(({ line }) =>
      line.blocks.some((block) => block.id === id),
    );
    return isElsewhere ? role : "kept";
  }

  #read(index: number): OldLine {
    const known = this.olds.get(index);
    if (known) return known;
    const line = this.#before.editor.lines[index] as LineModel;
    const entry = this.#entries[index] as CrdtItem;
    // An id may be there twice for a moment, when two people bring back the same line.
    const same = this.#lines[this.#findPlace(entry.pos)];
    const now = isSamePosition(same?.entry?.pos, entry.pos)
      ? same
      : this.#lines.find((each) => each.line.id === line.id);
    const old = readOldLine(line, entry, now);
    for (const { copy, isTwice } of this.#followers.lost) {
      if (!isTwice || !copy || !isSamePosition(copy.line, entry.pos)) continue;
      const unit = old.units[findIndexBy(old.units, copy.position, ({ position }) => position)];
      if (unit) unit.isCopied = true;
    }
    this.olds.set(index, old);
    return old;
  }

  #findPlace = (position: ItemPosition): number =>
    findPlace(this.#lines, position, ({ entry }) => (entry as CrdtItem).pos);

  /** The old line itself, or if it was gone the one that stood before it. */
  #findLineBefore(line: ItemPosition): number {
    const place = findPlace(this.#entries, line, ({ pos }) => pos);
    return isSamePosition(this.#entries[place]?.pos, line) ? place : Math.max(0, place - 1);
  }
}

function putUnit(unit: OldUnit, line: NewLine, index: number): void {
  unit.place = line.insert(unit.place ?? unit.slot, index);
  unit.isMoved = true;
}

const inOrder = (a: OldUnit, b: OldUnit): number =>
  positionComparator(a.line, b.line) || positionComparator(a.position, b.position);

const isSamePlace = (a: UnitPlace, b: UnitPlace): boolean =>
  isSamePosition(a.line, b.line) && isSamePosition(a.position, b.position);

/**
 * Each site takes away its own copy, so that one is left. Of a line that was split twice the last
 * part stays, or the middle would come behind the end; in one line the comparison of text takes the
 * first for the old one.
 */
function givesWay(own: Place, other: Place): boolean {
  if (own.line !== other.line) return own.line.index < other.line.index;
  return own.line.places.indexOf(own) > other.line.places.indexOf(other);
}
