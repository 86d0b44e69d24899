import type { LineModel } from "../../model/records/types.ts";
import { type CharSlot, type CharStyles, isSameValue } from "./charSlots.ts";
import { type CharUnit, isBlockChar, positionOfChar } from "./charUnits.ts";
import {
  compareSiteOperation,
  isSamePosition,
  positionComparator,
  siteOperationOfItem,
} from "./crdtIdentifiers.ts";
import { findStretches } from "./lineStretches.ts";
import { findLostAgain, type LostUnit, type UnitPlace } from "./lostText.ts";
import { isMadeBy } from "./madeBy.ts";
import {
  isSameUnit,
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

/** Which text goes along with a change, told by who wrote it and when. */
export interface Followers {
  /** Whoever made the change could not know it. */
  readonly isUnseen: (made: SiteOperation) => boolean;
  /** It stays, whatever happens to the text around it, and it is for this site to see to that. */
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
  /** What the change has put into the lines that is no copy of anything. */
  #fresh: ReadonlySet<Place> = new Set();
  /** Blocks whose inside was corrected: nothing is known of its places any more. */
  readonly #corrected = new Set<Place>();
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
    // What both have taken from its place may have got a copy from each.
    const again = findLostAgain(followers.lost, before, after).map((own) => {
      const unit: OldUnit = { ...own, isCopied: true };
      return { own, unit };
    });
    this.#findCopies(again.map(({ unit }) => unit));
    for (const { own, unit } of again) if (unit.place) this.#settleTwice(unit.place, own);
    // Of two copies that were there before, the other one may have moved on.
    for (const own of followers.lost) {
      const twin = own.twin && this.#findUnit(own.twin);
      if (twin?.place && hasMoved(twin)) this.#settleTwice(twin.place, own);
    }
    // Each has taken away their own copy, as the other one was to stay.
    for (const { copy } of followers.lost) {
      const unit = copy && this.#findUnit(copy);
      if (unit && !unit.place) unit.isLast = true;
    }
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

  /** @param again what had left its place before, and may have been copied from there all the same */
  #findCopies(again: readonly OldUnit[]): void {
    const { lines } = this.#before.editor;
    const isUnseen = ({ pos }: CrdtItem) => this.#followers.isUnseen(siteOperationOfItem(pos));
    const stretches = findStretches(
      lines,
      this.#lines.map(({ line }) => line),
      (index) => isUnseen(this.#entries[index] as CrdtItem),
    );
    const allGone = new Set(again);
    const allFresh: Place[] = [];
    for (const { old, now } of stretches) {
      const news = now.map((index) => this.#lines[index] as NewLine);
      const isSame = (index: number, at: number) =>
        lines[index] === news[at]?.line &&
        isSamePosition(this.#entries[index]?.pos, news[at]?.entry?.pos);
      if (old.length === now.length && old.every(isSame)) continue;
      const units = old.flatMap((index) => this.#read(index).units);
      const stayed = new Set(units.map(({ place }) => place));
      const fresh = news.flatMap(({ places }) => places).filter((place) => !stayed.has(place));
      const gone = units.filter(({ place }) => !place);
      const left = again.filter(({ line }) => old.includes(this.#findLineBefore(line)));
      this.#matchGone([...gone, ...left], fresh);
      for (const unit of gone) allGone.add(unit);
      // Not spread: a long text that is pasted has more letters than a call takes arguments.
      for (const place of fresh) allFresh.push(place);
    }
    // What goes along with text that was moved can go from any line to any other.
    this.#matchGone([...allGone], allFresh);
    // Of a line that was moved or split twice one copy goes again, and somebody may be writing in it.
    for (const { hasStayed, now, units } of this.olds.values()) {
      if (!hasStayed && now && this.#hasStood(now)) this.#matchGone(units, now.places);
    }
    for (const unit of allGone) {
      if (unit.place) continue;
      unit.place = this.#findBlock(unit.slot.unit);
      unit.isTwin = !!unit.place;
    }
    const copied = new Set([...allGone].map(({ place }) => place));
    this.#fresh = new Set(allFresh.filter((place) => !copied.has(place)));
  }

  #hasStood = ({ entry }: NewLine): boolean =>
    !!entry && findIndexBy(this.#entries, entry.pos, ({ pos }) => pos) >= 0;

  #findBlock(unit: CharUnit): Place | undefined {
    if (typeof unit === "string") return undefined;
    const line = this.#lines.find((each) => each.line.blocks.some(({ id }) => id === unit.id));
    return line?.places.find((place) => isSameUnit(place.unit, unit));
  }

  #matchGone(gone: readonly OldUnit[], fresh: readonly Place[]): void {
    const isKnown = ({ isCopied, position }: OldUnit) =>
      isCopied || this.#roleOf(position) === "known";
    const findLeft = () => {
      const copied = new Set(gone.map(({ place }) => place));
      return fresh.filter((place) => !copied.has(place));
    };
    const missing = gone.filter(({ place }) => !place).sort(inOrder);
    matchCopies(missing.filter(isKnown), findLeft());
    matchCopies(
      missing.filter((unit) => !isKnown(unit)),
      findLeft(),
      // An undo brings back text that is older than what others wrote since.
      ({ position }, { char }) =>
        char[0] > position[0] ||
        // It came with the block around it, and may be far older.
        compareSiteOperation(siteOperationOfItem(position), this.#before.parent) === 0 ||
        this.#roleOf(positionOfChar(char)) !== "known",
    );
  }

  /** The change brings a copy of something that this site has deleted or moved itself. */
  #settleTwice(place: Place, own: LostUnit): void {
    own.twin = place.line.entry && {
      line: place.line.entry.pos,
      position: positionOfChar(place.char),
    };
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
    const unit = this.#findUnit(copy);
    if (unit) return unit;
    const next = this.#followers.lost.find((each) => isSamePlace(each, copy));
    return next && this.#findCopy(next);
  }

  #findUnit({ line, position }: UnitPlace): OldUnit | undefined {
    const index = findIndexBy(this.#entries, line, ({ pos }) => pos);
    const units = index < 0 ? [] : this.#read(index).units;
    return units[findIndexBy(units, position, (unit) => unit.position)];
  }

  #correctCopies({ hasStayed, now, units }: OldLine, followBlock: FollowBlock): void {
    for (const { place, slot } of units) {
      if (!place || this.#corrected.has(place)) continue;
      const isThere = hasStayed && place.line === now;
      const unit = followBlock(slot, place);
      if (unit !== place.unit) this.#corrected.add(place);
      place.line.change(place, {
        unit,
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
   * What was written beside the change stands behind what it stood behind before, or before what
   * came next. Gives a line of its own if nothing of that is left.
   */
  #bringAlong({ hasStayed, line, now, units }: OldLine): NewLine | undefined {
    let left: OldUnit | undefined;
    let written: OldUnit[] = [];
    for (const unit of units) {
      const hasCopy = unit.place && hasMoved(unit);
      if (!hasCopy && this.#roleOfUnit(unit) === "kept") written.push(unit);
      else if (unit.place) {
        this.#putBeside(written, left, unit);
        written = [];
        left = unit;
      }
    }
    if (left) this.#putBeside(written, left);
    if (written.every(({ place }) => place)) return undefined;
    const rest = new NewLine({ ...line, id: this.#followers.getLineId(line), blocks: [] });
    const home = hasStayed && now ? now : rest;
    for (const [index, unit] of written.entries()) {
      if (!unit.place) putUnit(unit, home, index);
    }
    return home === rest ? rest : undefined;
  }

  /** @param left what it was written behind; if there is nothing, it was written before `right` */
  #putBeside(written: readonly OldUnit[], left: OldUnit | undefined, right?: OldUnit): void {
    const [first] = written;
    const beside = left ?? right;
    const place = beside?.place;
    const isBeside = written.every((unit) => unit.place?.line === place?.line);
    if (!first || !place || (!hasMoved(beside) && isBeside)) return;
    if (beside.isTwin && written.every((unit) => unit.place)) return;
    // The first part of a line that one has split oneself stays a line.
    if (!left && first.place && written.some(isAsOldAsLine)) return;
    const { line } = place;
    for (const unit of written) unit.place?.line.remove(unit.place);
    let index = line.places.indexOf(place) + (left ? 1 : -written.length);
    if (!this.#isThere(written, line, index)) {
      index = left ? this.#findEndOfWord(left, place) : index + written.length;
    }
    for (const [at, unit] of written.entries()) {
      const isThere = this.#isThere(written.slice(at), line, index);
      if (isThere) Object.assign(unit, { place: line.places[index], isMoved: true });
      else putUnit(unit, line, index);
      index += 1;
    }
  }

  /** An undo may have brought back the line that it was written in. */
  #isThere(written: readonly OldUnit[], { places }: NewLine, index: number): boolean {
    const isSame = ({ slot }: OldUnit, at: number) => {
      const next = places[index + at];
      return !!next && this.#fresh.has(next) && isSameUnit(next.unit, slot.unit);
    };
    const [first] = written as [OldUnit];
    // A single letter of somebody else may be the same by chance.
    const isBySame = places[index]?.char[1].at(-1) === first.position[1].at(-1);
    return isBySame ? isSame(first, 0) : written.length > 1 && written.every(isSame);
  }

  /** Who moves a word while writing it has the rest of it in the copy. */
  #findEndOfWord({ position }: OldUnit, { char, line }: Place): number {
    const made = siteOperationOfItem(positionOfChar(char));
    let index = line.places.findIndex((place) => place.char === char) + 1;
    if (siteOperationOfItem(position)[1] !== made[1]) return index;
    const isRest = (place: Place | undefined) =>
      place &&
      this.#fresh.has(place) &&
      compareSiteOperation(siteOperationOfItem(positionOfChar(place.char)), made) === 0;
    while (isRest(line.places[index])) index += 1;
    return index;
  }

  /** "other" is for somebody else to look after. */
  #roleOf(position: ItemPosition): "known" | "kept" | "other" {
    const made = siteOperationOfItem(position);
    if (this.#followers.isKept(made, position)) return "kept";
    return this.#followers.isUnseen(made) ? "other" : "known";
  }

  #roleOfUnit({ isCopied, isLast, place, position, slot }: OldUnit): "known" | "kept" | "other" {
    if (isLast) return "kept";
    const role = isCopied ? "known" : this.#roleOf(position);
    // A block that went although somebody has just written in it.
    const isLost = role !== "kept" && !place && isBlockChar(slot.char);
    return isLost && isMadeBy(slot.char[3], this.#followers.isKept) ? "kept" : role;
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
    for (const { copy, twin } of this.#followers.lost) {
      if (!twin || !copy || !isSamePosition(copy.line, entry.pos)) continue;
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

const hasMoved = ({ isMoved, place, position }: OldUnit): boolean =>
  !!isMoved || !isSamePosition(place && positionOfChar(place.char), position);

const isAsOldAsLine = ({ line, position }: OldUnit): boolean =>
  compareSiteOperation(siteOperationOfItem(line), siteOperationOfItem(position)) === 0;

const inOrder = (a: OldUnit, b: OldUnit): number =>
  positionComparator(a.line, b.line) || positionComparator(a.position, b.position);

const isSamePlace = (a: UnitPlace, b: UnitPlace): boolean =>
  isSamePosition(a.line, b.line) && isSamePosition(a.position, b.position);

/**
 * Each site takes away its own copy, so that one is left. Of a line that was split twice the last
 * part stays, or the middle would come behind the end; in one line the comparison of text takes the
 * first for the old one. Of a line that was moved twice the later copy stays, as after a repair.
 */
function givesWay(own: Place, other: Place): boolean {
  const [a, b] = [own.line, other.line];
  if (a === b) return a.places.indexOf(own) > b.places.indexOf(other);
  if (a.line.id !== b.line.id || !a.entry || !b.entry) return a.index < b.index;
  const [mine, theirs] = [a.entry.pos, b.entry.pos].map(siteOperationOfItem);
  return compareSiteOperation(mine as SiteOperation, theirs as SiteOperation) < 0;
}
