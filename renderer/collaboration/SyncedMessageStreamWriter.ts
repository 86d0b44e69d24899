import type { ConsistencyChecker } from "./ConsistencyChecker.ts";
import { createColLogger } from "./colLogger.ts";
import { colMessageCodec } from "./colMessageCodec.ts";
import { MessageIdSet } from "./MessageIdSet.ts";
import type { FrameSender } from "./TimedCommandManager.ts";
import type { ChangeMessage, CrdtMessage, MessageId } from "./types.ts";
import type { WsConnectionStatusChecker } from "./WsConnectionStatusChecker.ts";

const retainedChanges = 200;
const changesToTrim = 300;

interface WriterConnection extends FrameSender {
  getConnectionStatusChecker(): Pick<WsConnectionStatusChecker, "notifySent">;
}

/**
 * Sends this client's changes and carets. What is written while the connection is down waits, and
 * recent changes are kept, since a broken connection may have swallowed them.
 */
export class SyncedMessageStreamWriter {
  readonly #logger = createColLogger("SyncedMessageStreamWriter");
  readonly #ws: WriterConnection;
  readonly #checker: ConsistencyChecker;
  #messagesBuffer: CrdtMessage[] = [];
  #last2CrdtMessages: ChangeMessage[] = [];
  /** Sent or not. */
  #lastChangeMessages: ChangeMessage[] = [];

  constructor(ws: WriterConnection, checker: ConsistencyChecker) {
    this.#ws = ws;
    this.#checker = checker;
  }

  write(message: CrdtMessage): void {
    if (message.type === "crdt") {
      this.#lastChangeMessages.push(message);
      if (this.#lastChangeMessages.length >= changesToTrim) {
        this.#lastChangeMessages = this.#lastChangeMessages.slice(-retainedChanges);
      }
    }
    this.#messagesBuffer.push(message);
    this.#flush();
  }

  retrieveLastMessagesWith(ids: readonly MessageId[]): ChangeMessage[] {
    const wanted = new MessageIdSet(ids);
    return this.#lastChangeMessages.filter(({ siteId, lamport }) =>
      wanted.hasId([siteId, lamport]),
    );
  }

  /** Whether the server hasn't confirmed a change yet. */
  hasUnconfirmedChanges = (): boolean =>
    this.#lastChangeMessages.some(
      ({ siteId, lamport }) => !this.#checker.existServerMessageId(siteId, lamport),
    );

  /** After a reconnection. The last two changes may have been on their way when it broke. */
  resendLastMessageAsReconnect(): void {
    if (!this.#ws.isReadyToSend()) return;
    for (const message of this.#last2CrdtMessages) {
      const { siteId, lamport } = message;
      if (this.#checker.existServerMessageId(siteId, lamport)) {
        this.#logger.info("Not need to resent this message: ", siteId, lamport);
      } else this.#ws.send(toSyncFrame(message));
    }
    this.#flush();
  }

  #flush(): void {
    while (this.#messagesBuffer.length > 0 && this.#ws.isReadyToSend()) {
      this.#send(this.#messagesBuffer.shift() as CrdtMessage);
    }
  }

  #send(message: CrdtMessage): void {
    if (message.type === "crdt") {
      const { siteId, lamport } = message;
      this.#checker.addClientMessageReceived(siteId, lamport);
      this.#last2CrdtMessages = [...this.#last2CrdtMessages, message].slice(-2);
      this.#ws.getConnectionStatusChecker().notifySent(siteId, lamport);
    }
    this.#ws.send(toSyncFrame(message));
  }
}

export function toSyncFrame(message: CrdtMessage): string {
  const { siteId, type } = message;
  const header = type === "crdt" ? { type, lamport: message.lamport, siteId } : { type, siteId };
  return colMessageCodec.syncMessage(header, [JSON.stringify(message)]);
}
