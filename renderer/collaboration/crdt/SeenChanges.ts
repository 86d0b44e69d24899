import { idGenerator } from "../../model/records/idGenerator.ts";
import type { ChangeMessage, MessageId } from "../types.ts";
import { siteOperationOfItem } from "./crdtIdentifiers.ts";
import type { Followers } from "./followLines.ts";
import type { LostUnit } from "./lostText.ts";
import type { ItemPosition } from "./types.ts";

/** More can't be on its way at once. */
const mostUnseen = 200;
/** Who deletes more of a document at once doesn't move a line. */
const mostLost = 20_000;

interface Sender {
  /** Its clock after its last change, at least. */
  readonly clock: number;
  /** Changes of others that it may not have had then, the oldest first. */
  unseen: readonly MessageId[];
}

/**
 * Infers from the clocks which changes somebody had not seen when they made their own. A clock goes
 * on by one for each change that is sent or comes in, so a clock that has gone on by three has seen
 * two of the changes that were on their way.
 */
export class SeenChanges {
  readonly #siteId: number;
  readonly #senders = new Map<number, Sender>();
  #recent: readonly MessageId[] = [];
  /** What this site's own changes took from its place, by their time. */
  readonly #lost = new Map<number, readonly LostUnit[]>();

  constructor(siteId: number) {
    this.#siteId = siteId;
  }

  /** A change that is in the document now; of this site's own also what it took from its place. */
  add([siteId, lamport]: MessageId, lost: readonly LostUnit[] = []): void {
    this.#recent = insertByTime(this.#recent, [siteId, lamport]);
    for (const [id, sender] of this.#senders) {
      if (id !== siteId) sender.unseen = insertByTime(sender.unseen, [siteId, lamport]);
    }
    if (lost.length === 0 || lost.length > mostLost) return;
    this.#lost.set(lamport, lost);
    const [oldest = 0] = this.#lost.keys();
    if (this.#lost.size > mostUnseen) this.#lost.delete(oldest);
  }

  /** What doesn't belong to a change that is being merged. */
  followersOf({ lamport, operations, siteId }: ChangeMessage): Followers {
    const sender = this.#senders.get(siteId);
    const clock = sender?.clock ?? 0;
    const named = findNamed(operations);
    const waiting = (sender?.unseen ?? this.#recent).filter(([id]) => id !== siteId);
    const count = countSeen(waiting, clock, lamport);
    const unseen = waiting.filter(([id, sent], index) => {
      if (sent >= lamport) return true;
      // With several others it may have been any of theirs.
      const others = waiting.filter(([other, time]) => other !== id && time < lamport).length;
      const rank = waiting.slice(0, index).filter(([other]) => other === id).length;
      return others + rank >= count && (named.get(id) ?? 0) < sent;
    });
    this.#senders.set(siteId, { clock: Math.max(clock, lamport + 1), unseen });
    const isUnseen: Followers["isUnseen"] = ([sent, id]) =>
      unseen.some((each) => each[0] === id && each[1] === sent);
    return {
      isUnseen,
      isKept: (made) => made[1] === this.#siteId && isUnseen(made),
      // With the old one it would count as the same line if somebody brings that back.
      getLineId: () => idGenerator.nextId(),
      lost: unseen.flatMap(([id, sent]) => (id === this.#siteId && this.#lost.get(sent)) || []),
    };
  }
}

/** How many changes have brought the clock to where it was when the next one was made. */
function countSeen(waiting: readonly MessageId[], clock: number, lamport: number): number {
  let time = clock;
  const rest = waiting.findIndex(([, sent]) => {
    time = Math.max(time, sent) + 1;
    return time > lamport;
  });
  return rest < 0 ? waiting.length : rest;
}

/** The latest thing of each site that these operations change: who made them has seen it. */
function findNamed(operations: unknown, named = new Map<number, number>()): Map<number, number> {
  if (isPosition(operations)) {
    const [time, siteId] = siteOperationOfItem(operations);
    named.set(siteId, Math.max(time, named.get(siteId) ?? 0));
  } else if (typeof operations === "object" && operations) {
    for (const part of Object.values(operations)) findNamed(part, named);
  }
  return named;
}

const isPosition = (value: unknown): value is ItemPosition =>
  Array.isArray(value) && typeof value[0] === "number" && Array.isArray(value[1]);

const insertByTime = (ids: readonly MessageId[], id: MessageId): readonly MessageId[] => {
  const place = ids.findLastIndex(([, time]) => time <= id[1]) + 1;
  return ids.toSpliced(place, 0, id).slice(-mostUnseen);
};
