import { toIdKey } from "./MessageIdSet.ts";
import type { MessageId } from "./types.ts";

/** Keys of the changes that only one side has. */
export interface IdsMismatchInfo {
  readonly clientExtraIds: readonly string[];
  readonly serverExtraIds: readonly string[];
}

/** A change may be on its way for this long before it counts as lost. */
const settleTime = 10_000;
/** By then a repair has succeeded or was given up. */
const repairTime = 90_000;
/** More than the server ever lists again. */
const retainedIds = 2000;

/** Compares the changes that this client has seen with those that the server holds. */
export class ConsistencyChecker {
  /** Called by `validateAndUpdateCurrentBuckets` for a difference. */
  lastOnIdsMismatched: ((info: IdsMismatchInfo) => void) | undefined;
  /** Each with the time at which it came; the oldest first. */
  readonly #client = new Map<string, number>();
  readonly #server = new Map<string, number>();
  /** What is being repaired, since when. */
  readonly #reported = new Map<string, number>();

  addClientMessageReceived(siteId: number, lamport: number): void {
    this.#remember(this.#client, toIdKey([siteId, lamport]));
  }

  /** The server sends in bulk only what it holds. */
  addByMessageBulk(siteId: number, lamport: number): void {
    this.addClientMessageReceived(siteId, lamport);
    this.addFromVerificationServerOk(siteId, lamport);
  }

  addFromVerificationServerOk(siteId: number, lamport: number): void {
    this.#remember(this.#server, toIdKey([siteId, lamport]));
  }

  existServerMessageId = (siteId: number, lamport: number): boolean =>
    this.#server.has(toIdKey([siteId, lamport]));

  /** Whether everything that the server holds has arrived here. */
  hasAllOfServer = (): boolean => [...this.#server.keys()].every((key) => this.#client.has(key));

  /**
   * Changes younger than the given time are left out. Only one side's surplus is reported at once:
   * each can be repaired, but both together read as a broken session.
   */
  validateAndUpdateCurrentBuckets(minimumAge = settleTime): void {
    const now = Date.now();
    for (const [key, time] of this.#reported) {
      if (now - time > repairTime) this.#reported.delete(key);
    }
    const findExtra = (own: ReadonlyMap<string, number>, other: ReadonlyMap<string, number>) =>
      [...own]
        .filter(([key, time]) => now - time >= minimumAge && !other.has(key))
        .map(([key]) => key)
        .filter((key) => !this.#reported.has(key));
    const serverExtraIds = findExtra(this.#server, this.#client);
    const clientExtraIds = serverExtraIds.length > 0 ? [] : findExtra(this.#client, this.#server);
    this.#forgetOldest();
    if (serverExtraIds.length + clientExtraIds.length === 0) return;
    for (const key of [...serverExtraIds, ...clientExtraIds]) this.#reported.set(key, now);
    this.lastOnIdsMismatched?.({ clientExtraIds, serverExtraIds });
  }

  /** On both sides, or what is left of one would count as missing on the other. */
  #forgetOldest(): void {
    let surplus = this.#client.size - retainedIds;
    for (const key of this.#client.keys()) {
      if (surplus <= 0) return;
      if (!this.#server.delete(key)) continue;
      this.#client.delete(key);
      surplus -= 1;
    }
  }

  /** The document that the session starts with holds these changes already. */
  addIncluded(ids: readonly MessageId[]): void {
    for (const [siteId, lamport] of ids) this.addByMessageBulk(siteId, lamport);
  }

  #remember(arrivals: Map<string, number>, key: string): void {
    if (!arrivals.has(key)) arrivals.set(key, Date.now());
  }
}
