import type { MessageId } from "../types.ts";
import type { RoleOf } from "./followText.ts";
import type { SiteOperation } from "./types.ts";

/** More can't be on its way at once. */
const mostUnseen = 200;

interface Sender {
  /** Its clock after its last change, at least. */
  clock: number;
  /** Changes of others that it may not have had then, the oldest first. */
  unseen: MessageId[];
}

/**
 * Infers from the clocks which changes somebody had not seen when they made their own. A clock goes
 * on by one for each change that is sent or comes in, so a clock that has gone on by three has seen
 * two of the changes that were on their way.
 */
export class SeenChanges {
  readonly #siteId: number;
  readonly #senders = new Map<number, Sender>();
  #recent: MessageId[] = [];

  constructor(siteId: number) {
    this.#siteId = siteId;
  }

  /** A change that is in the document now, in the order in which they come. */
  add([siteId, lamport]: MessageId): void {
    this.#recent = insertByTime(this.#recent, [siteId, lamport]);
    for (const [id, sender] of this.#senders) {
      if (id !== siteId) sender.unseen = insertByTime(sender.unseen, [siteId, lamport]);
    }
  }

  /** What the document holds for the change with this id, which is about to be merged. */
  rolesFor([siteId, lamport]: MessageId): RoleOf {
    const known = this.#senders.get(siteId);
    const sender = known ?? {
      clock: 0,
      unseen: this.#recent.filter(([id]) => id !== siteId),
    };
    let { clock } = sender;
    const seen = sender.unseen.findIndex(([, time]) => {
      clock = Math.max(clock, time) + 1;
      return clock > lamport;
    });
    const unseen = seen < 0 ? [] : sender.unseen.slice(seen);
    this.#senders.set(siteId, { clock: Math.max(sender.clock, lamport + 1), unseen });
    return (made: SiteOperation) => {
      const isUnseen = unseen.some(([id, time]) => time === made[0] && id === made[1]);
      if (!isUnseen) return "known";
      return made[1] === this.#siteId ? "kept" : "other";
    };
  }
}

const insertByTime = (ids: readonly MessageId[], id: MessageId): MessageId[] => {
  const place = ids.findLastIndex(([, time]) => time <= id[1]) + 1;
  return ids.toSpliced(place, 0, id).slice(-mostUnseen);
};
