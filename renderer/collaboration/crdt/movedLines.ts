import type { LineModel } from "../../model/types.ts";
import { buildBlocks } from "./blocksMs.ts";
import { type CharSlot, readSlots } from "./charSlots.ts";
import { positionOfChar } from "./charUnits.ts";
import { isSamePosition, positionComparator, siteOperationOfItem } from "./crdtIdentifiers.ts";
import { lcsDiff } from "./lcsDiff.ts";
import { fieldOf, nodeOf } from "./placedEditor.ts";
import { findIndexBy } from "./positionSearch.ts";
import type { CrdtItem, ItemPosition } from "./types.ts";

/** A character or block where it stands now. */
export interface Place extends CharSlot {
  line: NewLine;
}

/** A line after a change, to which text can be added. */
export class NewLine {
  readonly entry: CrdtItem | undefined;
  /** In its editor. */
  index = 0;
  #line: LineModel;
  #places: Place[] | undefined;
  #isChanged = false;

  constructor(line: LineModel, entry?: CrdtItem) {
    this.#line = line;
    this.entry = entry;
  }

  get places(): readonly Place[] {
    return this.#read();
  }

  insert(slot: CharSlot, index: number): Place {
    const place = { ...slot, line: this };
    this.#read().splice(index, 0, place);
    this.#isChanged = true;
    return place;
  }

  remove(place: Place): void {
    this.#read().splice(this.#read().indexOf(place), 1);
    this.#isChanged = true;
  }

  /** Gives the same character or block another style or inside. */
  replace(place: Place, { unit, styles }: Pick<CharSlot, "unit" | "styles">): Place {
    if (unit === place.unit && styles === place.styles) return place;
    this.#isChanged = true;
    return Object.assign(place, { unit, styles });
  }

  get line(): LineModel {
    if (this.#isChanged) {
      this.#line = { ...this.#line, blocks: buildBlocks(this.#read(), this.#line.blocks) };
      this.#isChanged = false;
    }
    return this.#line;
  }

  #read(): Place[] {
    this.#places ??= this.entry
      ? readLine(this.#line, this.entry).map((slot) => ({ ...slot, line: this }))
      : [];
    return this.#places;
  }
}

/** A character or block before the change. */
export interface OldUnit {
  readonly position: ItemPosition;
  /** Absent if it had been deleted here, and the change deletes it once more. */
  readonly slot?: CharSlot;
  place?: Place | undefined;
}

export interface OldLine {
  readonly line: LineModel;
  readonly units: readonly OldUnit[];
  /** The same line, if it is still there. */
  readonly now: NewLine | undefined;
  /** It stands where it was, and so does its text unless that was deleted. */
  readonly hasStayed: boolean;
}

const readLine = ({ blocks }: LineModel, { pos, vl }: CrdtItem): CharSlot[] =>
  readSlots(blocks, nodeOf("blocks", fieldOf(vl, "blocks"))?.[1], siteOperationOfItem(pos)).flat();

/** The units of a line, with what stayed in its place. */
export function readOldLine(line: LineModel, entry: CrdtItem, now: NewLine | undefined): OldLine {
  const hasStayed = isSamePosition(entry.pos, now?.entry?.pos);
  const units = readLine(line, entry).map((slot): OldUnit => {
    const position = positionOfChar(slot.char);
    const index = hasStayed && now ? findIndexBy(now.places, position, positionOfPlace) : -1;
    return { position, slot, place: now?.places[index] };
  });
  if (!hasStayed) return { line, units, now, hasStayed };
  const known = new Set(waitingDeletions(entry));
  const deleted = waitingDeletions(now?.entry).filter((each) => !known.has(each));
  for (const [lamport, identifiers] of deleted) units.push({ position: [lamport, identifiers] });
  if (deleted.length > 0) units.sort((a, b) => positionComparator(a.position, b.position));
  return { line, units, now, hasStayed };
}

const positionOfPlace = ({ char }: Place): ItemPosition => positionOfChar(char);

const waitingDeletions = (entry: CrdtItem | undefined) =>
  nodeOf("blocks", fieldOf(entry?.vl, "blocks"))?.[2]?.tu?.del ?? [];

/** Longer texts are only compared where they are the same: anything else would take seconds. */
const longestCompared = 4000;

/** Finds the copies of what has gone. Text that was deleted, and other text written, isn't one. */
export function matchCopies(gone: readonly OldUnit[], fresh: readonly Place[]): void {
  if (gone.length === 0 || fresh.length === 0) return;
  const isCopy = (unit: OldUnit | undefined, place: Place | undefined) => {
    const [a, b] = [unit?.slot?.unit, place?.unit];
    return (
      a === undefined ||
      a === b ||
      (typeof a === "object" && typeof b === "object" && a.id === b.id)
    );
  };
  if (gone.length === fresh.length && gone.every((unit, index) => isCopy(unit, fresh[index]))) {
    gone.forEach((unit, index) => {
      unit.place = fresh[index];
    });
    return;
  }
  const units = gone.filter(({ slot }) => slot);
  if (units.length + fresh.length > longestCompared) return;
  const matches = lcsDiff(units.length, fresh.length, (a, b) => isCopy(units[a], fresh[b]));
  const found = matches.filter((match) => match >= 0).length;
  if (2 * found < Math.min(units.length, fresh.length)) return;
  matches.forEach((match, index) => {
    const unit = units[match];
    if (unit) unit.place = fresh[index];
  });
}
