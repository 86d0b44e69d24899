import { idGenerator } from "../../model/records/idGenerator.ts";
import { toIdKey } from "../MessageIdSet.ts";
import type { ChangeMessage, CrdtMessage, MessageId } from "../types.ts";
import { siteOperationOfItem } from "./crdtIdentifiers.ts";
import type { Followers } from "./followLines.ts";
import type { LostUnit } from "./lostText.ts";
import type { ItemPosition } from "./types.ts";

/** More can't be on its way at once. */
const mostUnseen = 500;
/** Who deletes more of a document at once doesn't move a line. */
const mostLost = 20_000;

/** What a site had seen of the others' changes when its clock stood there. */
interface Sight {
  /** Unknown until the site's first change: 0. */
  readonly clock: number;
  /** All up to this place in the order of the service. */
  readonly place: number;
  /** But for these: they were lost on their way, and came again later. */
  readonly late: ReadonlySet<string>;
  /** The site may have seen more. */
  readonly isLeast: boolean;
}

/** Of a site whose document holds all up to this place; its clock has counted some of that, too. */
const startAt = (place: number): Sight => ({ clock: 0, place, late: new Set(), isLeast: true });

interface Change {
  readonly id: MessageId;
  /** What it took from its place, if it is this site's own. */
  readonly lost: readonly LostUnit[];
}

/** Where a change stands in the order in which the service passed them on; nothing if it hasn't. */
export type FindPlace = (id: MessageId) => number | undefined;

/**
 * Infers which changes somebody had not seen when they made their own. All get the changes in the
 * order of the service, so whoever has seen one has seen those before it. How many it were tells the
 * clock, which goes on with each of them. A change that was lost on its way comes out of order; a
 * later one that is named although the clock has no room for all before it gives that away.
 */
export class SeenChanges {
  readonly #siteId: number;
  readonly #findPlace: FindPlace;
  /** Of each site, the oldest first: a change may come late. */
  readonly #sights = new Map<number, readonly Sight[]>();
  #changes: readonly Change[] = [];

  constructor(siteId: number, findPlace: FindPlace) {
    this.#siteId = siteId;
    this.#findPlace = findPlace;
  }

  /** Somebody has got the document with all changes up to this place. */
  join(siteId: number, place: number): void {
    this.#sights.set(siteId, [startAt(place)]);
  }

  /**
   * What came since the last tick, as the service has passed it on: who answers one of these changes
   * has seen those before it, and not those behind it.
   */
  inOrder(messages: readonly CrdtMessage[]): readonly CrdtMessage[] {
    const changes = messages.filter((message) => message.type === "crdt");
    const placeOf = ({ lamport, siteId }: ChangeMessage) => this.#placeOf([siteId, lamport]);
    return [
      ...changes.sort((a, b) => placeOf(a) - placeOf(b)),
      ...messages.filter(({ type }) => type !== "crdt"),
    ];
  }

  /** A change that is in the document now; of this site's own also what it took from its place. */
  add(id: MessageId, lost: readonly LostUnit[] = []): void {
    this.#changes = [...this.#changes, { id, lost: lost.length > mostLost ? [] : lost }].slice(
      -mostUnseen,
    );
  }

  /**
   * What doesn't belong to a change that is being merged.
   *
   * @param caret where its sender was before
   */
  followersOf(message: ChangeMessage, caret: unknown): Followers {
    const { siteId } = message;
    const sight = this.#findSight(message, caret);
    const unseen = this.#changes.filter(({ id }) => id[0] !== siteId && !this.#isSeen(id, sight));
    const isUnseen: Followers["isUnseen"] = ([sent, id]) =>
      unseen.some((each) => each.id[0] === id && each.id[1] === sent);
    return {
      isUnseen,
      isKept: (made) => made[1] === this.#siteId && isUnseen(made),
      // With the old one it would count as the same line if somebody brings that back.
      getLineId: () => idGenerator.nextId(),
      lost: unseen.flatMap(({ lost }) => lost),
    };
  }

  /** Whatever this site has written. */
  get own(): Followers {
    return {
      isUnseen: () => false,
      isKept: ([, siteId]) => siteId === this.#siteId,
      getLineId: () => idGenerator.nextId(),
      lost: [],
    };
  }

  readonly #placeOf = (id: MessageId): number => this.#findPlace(id) ?? Number.POSITIVE_INFINITY;

  #findSight(message: ChangeMessage, caret: unknown): Sight {
    const { lamport, siteId } = message;
    const known = this.#sights.get(siteId) ?? [startAt(-1)];
    const last = known.findLast(({ clock }) => clock <= lamport) ?? startAt(-1);
    const end = this.#placeOf([siteId, lamport]);
    const waiting = this.#changes
      .map(({ id }) => ({ id, place: this.#placeOf(id) }))
      .filter(({ id, place }) => id[0] !== siteId && place < end && !this.#isSeen(id, last))
      .sort((a, b) => a.place - b.place);
    // What is named in the change was seen, and of the rest the oldest that the clock has counted.
    const named = findNamed(last.isLeast ? [message, caret] : message);
    const isSeen = ({ id }: { id: MessageId }, index: number, count: number) =>
      index < count || (named.get(id[0]) ?? 0) >= id[1];
    const clockWith = (count: number) =>
      waiting.reduce(
        (clock, each, index) =>
          isSeen(each, index, count) ? Math.max(clock, each.id[1]) + 1 : clock,
        last.clock || lamport,
      );
    let count = 0;
    while (count < waiting.length && clockWith(count + 1) <= lamport) count += 1;
    // Who names something later has seen more than was known.
    if (last.isLeast)
      count = waiting.findLastIndex((each, index) => isSeen(each, index, count)) + 1;
    const seen = waiting.filter((each, index) => isSeen(each, index, count));
    const place = Math.max(last.place, seen.at(-1)?.place ?? -1);
    const late = waiting.filter((each) => each.place < place && !seen.includes(each));
    const sight = {
      clock: lamport + 1,
      place,
      late: new Set(late.map(({ id }) => toIdKey(id))),
      isLeast: last.isLeast && seen.length < waiting.length,
    };
    const sights = [...known, sight].sort((a, b) => a.clock - b.clock).slice(-mostUnseen);
    this.#sights.set(siteId, sights);
    return sight;
  }

  #isSeen = (id: MessageId, { late, place }: Sight): boolean =>
    this.#placeOf(id) <= place && !late.has(toIdKey(id));
}

/** The latest thing of each site that a change or its caret names. */
function findNamed(part: unknown, named = new Map<number, number>()): Map<number, number> {
  if (isPosition(part)) {
    const [time, siteId] = siteOperationOfItem(part);
    named.set(siteId, Math.max(time, named.get(siteId) ?? 0));
  } else if (typeof part === "object" && part) {
    for (const each of Object.values(part)) findNamed(each, named);
  }
  return named;
}

const isPosition = (value: unknown): value is ItemPosition =>
  Array.isArray(value) && typeof value[0] === "number" && Array.isArray(value[1]);
