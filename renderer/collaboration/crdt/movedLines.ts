import type { LineModel } from "../../model/records/types.ts";
import { buildBlocks } from "./blocksMs.ts";
import { type CharSlot, readSlots } from "./charSlots.ts";
import { type CharUnit, positionOfChar } from "./charUnits.ts";
import { isSamePosition, siteOperationOfItem } from "./crdtIdentifiers.ts";
import { markOrigin } from "./entityItems.ts";
import { lcsDiff } from "./lcsDiff.ts";
import { fieldOf, nodeOf } from "./placedEditor.ts";
import { findIndexBy } from "./positionSearch.ts";
import { isInWord, withoutRetypedWords } from "./retypedWords.ts";
import type { CrdtItem, ItemPosition } from "./types.ts";

/** A character or block where it stands now. */
export interface Place extends CharSlot {
  readonly line: NewLine;
}

/** A line after a change, whose text can be corrected. */
export class NewLine {
  /** Absent for a line that nobody knows yet. */
  readonly entry: CrdtItem | undefined;
  /** In its editor. */
  index: number;
  /** It held a copy of text that stands elsewhere, too. */
  hasGivenWay = false;
  readonly #origin: LineModel;
  #line: LineModel;
  #places: Place[] | undefined;
  #isChanged = false;

  constructor(line: LineModel, entry?: CrdtItem, index = 0) {
    this.#origin = line;
    this.#line = line;
    this.entry = entry;
    this.index = index;
  }

  get line(): LineModel {
    if (this.#isChanged) {
      const blocks = buildBlocks(this.#read(), this.#line.blocks);
      this.#line = markOrigin({ ...this.#line, blocks }, this.#origin);
      this.#isChanged = false;
    }
    return this.#line;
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
    const index = this.#read().indexOf(place);
    if (index < 0) return;
    this.#read().splice(index, 1);
    this.#isChanged = true;
  }

  /** Gives the same character or block another style or inside. */
  change(place: Place, { unit, styles }: Pick<CharSlot, "unit" | "styles">): void {
    if (unit === place.unit && styles === place.styles) return;
    Object.assign(place, { unit, styles });
    this.#isChanged = true;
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
  readonly line: ItemPosition;
  readonly position: ItemPosition;
  readonly slot: CharSlot;
  place?: Place | undefined;
  /** It need not be kept: it is gone here, or has given way to a copy of the same text. */
  isCopied?: boolean;
  /** It was put into its place anew. */
  isMoved?: boolean;
  /** What stood there twice has gone here, and the text around it may have stayed. */
  isTwin?: boolean;
  /** It has gone, and this site has already given up its own copy for it. */
  isLast?: boolean;
}

export interface OldLine {
  readonly line: LineModel;
  readonly entry: CrdtItem;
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
  const places = hasStayed && now ? now.places : [];
  const units = readLine(line, entry).map((slot): OldUnit => {
    const position = positionOfChar(slot.char);
    const index = findIndexBy(places, position, ({ char }) => positionOfChar(char));
    return { line: entry.pos, position, slot, place: places[index] };
  });
  return { line, entry, units, now, hasStayed };
}

/** The same letter, or the same block whatever is in it now. */
export const isSameUnit = (a: CharUnit, b: CharUnit): boolean =>
  a === b || (typeof a === "object" && typeof b === "object" && a.id === b.id);

/** Longer texts are only compared where they are the same: anything else would take seconds. */
const longestCompared = 4000;

/** Finds the copies of what has gone. Other text in the place of what was deleted isn't one. */
export function matchCopies(
  gone: readonly OldUnit[],
  fresh: readonly Place[],
  isPossible: (unit: OldUnit, place: Place) => boolean = () => true,
): void {
  if (gone.length === 0 || fresh.length === 0) return;
  const isCopy = (index: number, at: number) => {
    const [unit, place] = [gone[index] as OldUnit, fresh[at] as Place];
    return isSameUnit(unit.slot.unit, place.unit) && isPossible(unit, place);
  };
  const isSame = gone.length === fresh.length && gone.every((_, index) => isCopy(index, index));
  if (!isSame && gone.length + fresh.length > longestCompared) return;
  const [old, now] = [gone.map(({ slot }) => slot.unit), fresh.map(({ unit }) => unit)];
  const alike = lcsDiff(gone.length, fresh.length, isCopy);
  // A single word may be another one, which was put in the place of the old.
  const matches = now.every(isInWord) ? withoutRetypedWords(alike, old, now) : alike;
  const found = matches.filter((match) => match >= 0).length;
  if (2 * found < Math.min(gone.length, fresh.length)) return;
  matches.forEach((match, index) => {
    const unit = gone[match];
    if (unit) unit.place = fresh[index];
  });
}
