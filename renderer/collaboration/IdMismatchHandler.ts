import type { ConsistencyChecker, IdsMismatchInfo } from "./ConsistencyChecker.ts";
import { createColLogger } from "./colLogger.ts";
import { MessageIdSet, parseIdKey } from "./MessageIdSet.ts";
import { toSyncFrame } from "./SyncedMessageStreamWriter.ts";
import type { TimedReply } from "./serverCommands.ts";
import type { ServerLogRecord } from "./sessionTypes.ts";
import type { TimedCommandManager } from "./TimedCommandManager.ts";
import type { ChangeMessage, MessageId } from "./types.ts";

const mostCheckedIds = 200;
const mostResentMessages = 70;

interface MismatchTarget {
  readonly mySiteId: number;
  getTimedCommandManager(): TimedCommandManager;
  getConsistencyChecker(): ConsistencyChecker;
  retrieveLastMessagesWith(ids: readonly MessageId[]): readonly ChangeMessage[];
  serverLog(record: ServerLogRecord): void;
  requestReload(reason: string, details?: string): void;
}

/** Repairs a session in which client and server hold different changes, or ends it. */
export class IdMismatchHandler {
  readonly #logger = createColLogger("IdMismatchHandler");
  readonly #target: MismatchTarget;

  constructor(target: MismatchTarget) {
    this.#target = target;
  }

  handleIdsMismatched = (info: IdsMismatchInfo): void => {
    const { clientExtraIds, serverExtraIds } = info;
    this.#logger.warn("mismatched with server more: ", serverExtraIds.join(","));
    this.#logger.warn("mismatched with client more: ", clientExtraIds.join(","));
    if ((clientExtraIds.length === 0) === (serverExtraIds.length === 0)) this.#reload(info);
    else if (serverExtraIds.length > 0) this.#requestServerMessages(info);
    else this.#checkClientExtras(info);
  };

  #checkClientExtras(info: IdsMismatchInfo): void {
    const ids = info.clientExtraIds.map(parseIdKey);
    const isMine = ([siteId]: MessageId) => siteId === this.#target.mySiteId;
    const mine = ids.filter(isMine);
    const others = ids.filter((id) => !isMine(id));
    if (mine.length > 0) this.#checkMine(info, mine);
    if (others.length > 0) this.#checkOthers(info, others);
  }

  #checkMine(info: IdsMismatchInfo, msIdentifiers: readonly MessageId[]): void {
    if (msIdentifiers.length > mostCheckedIds) {
      this.#reload(info, "Request more than 200 messages");
      return;
    }
    this.#ask(info, { type: "c2s-check-server-ids-for-mine", msIdentifiers }, (reply) => {
      if (reply.type !== "s2c-server-ids-check-for-mine-result") return;
      const missing = reply.missingIds ?? [];
      this.#confirm(new MessageIdSet(missing).exclude(reply.msIdentifiers));
      if (missing.length > 0) this.#resend(info, missing);
    });
  }

  #resend(info: IdsMismatchInfo, msIdentifiers: readonly MessageId[]): void {
    const messages = this.#target.retrieveLastMessagesWith(msIdentifiers);
    if (msIdentifiers.length > mostResentMessages) {
      this.#reload(info, "Request more than 70 messages");
    } else if (messages.length < msIdentifiers.length) {
      this.#reload(info, "Not enough client messages to send");
    } else {
      const command = { type: "c2s-resend-missing-messages", msIdentifiers };
      const handleReply = (reply: TimedReply) => {
        if (reply.type !== "s2c-resend-missing-messages-response") return;
        if (reply.value === "ok") this.#confirm(reply.msIdentifiers);
        else this.#reload(info, "c2s-resend-missing-messages failed!");
      };
      this.#ask(info, command, handleReply, messages.map(toSyncFrame));
    }
  }

  #checkOthers(info: IdsMismatchInfo, msIdentifiers: readonly MessageId[]): void {
    this.#ask(info, { type: "c2s-check-server-ids", msIdentifiers }, (reply) => {
      if (reply.type !== "s2c-server-ids-check-result") return;
      if (reply.valid) this.#confirm(reply.msIdentifiers);
      else this.#reload(info, "c2s-check-server-ids not valid!");
    });
  }

  /** They then arrive like any others. */
  #requestServerMessages(info: IdsMismatchInfo): void {
    const msIdentifiers = info.serverExtraIds.map(parseIdKey);
    const logInfo = "For Consistency Checker";
    this.#ask(info, { type: "c2s-request-server-messages", msIdentifiers, logInfo }, (reply) => {
      if (reply.type !== "s2c-request-server-messages-response") return;
      if (reply.rsSentCount !== msIdentifiers.length) {
        this.#reload(info, "c2s-request-server-messages not enough server messages!");
      }
    });
  }

  #ask(
    info: IdsMismatchInfo,
    command: {
      readonly type: string;
      readonly msIdentifiers: readonly MessageId[];
      readonly logInfo?: string;
    },
    onReceived: (reply: TimedReply) => void,
    texts?: readonly string[],
  ): void {
    const handleTimeout = () => this.#reload(info, `${command.type} timed out!`);
    this.#target.getTimedCommandManager().add({ ...command }, onReceived, handleTimeout, texts);
  }

  #confirm(ids: readonly MessageId[]): void {
    const checker = this.#target.getConsistencyChecker();
    for (const [siteId, lamport] of ids) checker.addFromVerificationServerOk(siteId, lamport);
  }

  #reload(info: IdsMismatchInfo, data?: string): void {
    if (data) this.#target.serverLog({ type: "Debug", data });
    this.#target.requestReload("Ids Server/Client mismatched ", JSON.stringify(info));
  }
}
