import type { ConsistencyChecker } from "./ConsistencyChecker.ts";
import { createColLogger } from "./colLogger.ts";
import { colMessageCodec } from "./colMessageCodec.ts";
import { readChangeId, readSyncMessage } from "./serverCommands.ts";
import type { CrdtMessage } from "./types.ts";

/** Keeps what the others send until the next tick merges it. */
export class SyncedMessageStreamReader {
  readonly #logger = createColLogger("SyncedMessageStreamReader");
  readonly #checker: ConsistencyChecker;
  #queue: CrdtMessage[] = [];

  constructor(checker: ConsistencyChecker) {
    this.#checker = checker;
  }

  push(header: unknown, bodyText: string | undefined): void {
    this.#accept(header, bodyText);
    const id = readChangeId(header);
    if (id) this.#checker.addClientMessageReceived(...id);
  }

  /** Messages that the server held back: for a participant who is new or was away. */
  pushBulk(frames: readonly (string | undefined)[]): void {
    this.#logger.info("push bulk messages: ", frames.length);
    for (const frame of frames) {
      const parsed = colMessageCodec.parseMessage(frame ?? "");
      if (parsed.type !== "002") continue;
      this.#accept(parsed.header, parsed.rawTexts[0]);
      const id = readChangeId(parsed.header);
      if (id) this.#checker.addByMessageBulk(...id);
    }
  }

  /**
   * Everything: the changes in an order that is the same for all participants, then the carets that
   * no later change of their site has moved on. Carets have no time to be sorted by.
   */
  consume(): readonly CrdtMessage[] {
    const queue = this.#queue;
    this.#queue = [];
    const newest = new Map(queue.map((message) => [message.siteId, message]));
    const changes = queue.filter((message) => message.type === "crdt");
    const carets = [...newest.values()].filter(({ type }) => type === "cursor-crdt");
    return [
      ...changes.sort((a, b) => a.lamport - b.lamport || a.siteId - b.siteId),
      ...carets.sort((a, b) => a.siteId - b.siteId),
    ];
  }

  /**
   * What can't be taken is dropped by everybody alike, and counts as a change of nothing: a
   * repetition would be no better, and the service asks for documents with all its changes.
   */
  #accept(header: unknown, bodyText = ""): void {
    try {
      this.#queue.push(readSyncMessage(header, bodyText));
    } catch (error) {
      this.#logger.warn("Message dropped: ", header, error);
      const [siteId, lamport] = readChangeId(header) ?? [];
      if (siteId === undefined || lamport === undefined) return;
      this.#queue.push({ type: "crdt", siteId, lamport, operations: {} });
    }
  }
}
