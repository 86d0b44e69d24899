import { ColHdl } from "./ColHdl.ts";
import { ColStateBase } from "./ColStateBase.ts";
import { CrdtLogHdl } from "./CrdtLogHdl.ts";
import { colDocDataConverter } from "./colDocDataConverter.ts";
import { colMessageCodec, type ParsedFrame } from "./colMessageCodec.ts";
import { PartyHandler } from "./crdt/PartyHandler.ts";
import { IdMismatchHandler } from "./IdMismatchHandler.ts";
import { toIdKey } from "./MessageIdSet.ts";
import type { SyncedMessageStreamReader } from "./SyncedMessageStreamReader.ts";
import { SyncedMessageStreamWriter } from "./SyncedMessageStreamWriter.ts";
import { type PartyCommand, readServerCommand, type ServerCommand } from "./serverCommands.ts";
import type { ClientCommand, ServerLogRecord, TickController } from "./sessionTypes.ts";
import { TimedCommandManager } from "./TimedCommandManager.ts";
import type { TvWebSocketClss } from "./TvWebSocketClss.ts";
import type { ColDataState, MessageId, Party } from "./types.ts";

interface InSyncStateParams {
  readonly siteId: number;
  readonly lamport: number;
  readonly colDataState: ColDataState;
  readonly parties: readonly Party[];
  readonly msStreamReader: SyncedMessageStreamReader;
  readonly colController: TickController;
}

const compareInterval = 5000;
const confirmInterval = 100;
/** The user waits for the answer: a tab closes, or a document opens in its place. */
const longestConfirmation = 5000;

/** The session proper: changes go out and come in with each tick of the editor. */
export class InSyncState extends ColStateBase {
  readonly type = "in-sync";
  readonly #params: InSyncStateParams;
  readonly #commandBuffer: readonly PartyCommand[];
  readonly #timedCommands = new TimedCommandManager(this.ws);
  #parts: SessionParts | undefined;
  #compareTimer: ReturnType<typeof setInterval> | undefined;
  /** Since a reconnection, until everything that was missed has arrived. */
  #isRestoring = false;

  constructor(
    ws: TvWebSocketClss,
    commandBuffer: readonly PartyCommand[],
    params: InSyncStateParams,
  ) {
    super(ws);
    this.#commandBuffer = commandBuffer;
    this.#params = params;
  }

  getName(): string {
    return "InSyncState";
  }

  protected override onStart(): void {
    const { colController, colDataState, lamport, msStreamReader, parties, siteId } = this.#params;
    const checker = this.getConsistencyChecker();
    checker.addIncluded(colDataState.messageIds);
    checker.lastOnIdsMismatched = new IdMismatchHandler(this).handleIdsMismatched;
    const partyHandler = new PartyHandler(siteId, parties, (others, self) =>
      this.raiseEvent({ type: "parties-change", parties: others, self }),
    );
    const writer = new SyncedMessageStreamWriter(this.ws, checker);
    const colHdl = new ColHdl({
      siteId,
      lamport,
      colDataState,
      partyHandler,
      syncedMessageReader: msStreamReader,
      syncedMessageWriter: writer,
      crdtLogHdl: new CrdtLogHdl(this.ws),
    });
    this.#parts = { colHdl, partyHandler, writer };
    for (const command of this.#commandBuffer) this.#handleCommand(command);
    this.#timedCommands.start();
    this.#compareTimer = setInterval(() => this.#compareIds(), compareInterval);
    colController.setColHdl(colHdl);
    colController.start();
  }

  protected override onEnd(): void {
    clearInterval(this.#compareTimer);
    this.#timedCommands.stop();
    this.#params.colController.stop();
    this.#parts?.colHdl.cleanResources();
  }

  // For the handler of mismatches

  get mySiteId(): number {
    return this.#params.siteId;
  }
  getTimedCommandManager = (): TimedCommandManager => this.#timedCommands;
  getConsistencyChecker = () => this.manager.getConsistencyChecker();
  serverLog = (record: ServerLogRecord): void => this.ws.logToServer(record);
  retrieveLastMessagesWith = (ids: readonly MessageId[]) =>
    this.#parts?.writer.retrieveLastMessagesWith(ids) ?? [];

  gatherLastCrdtInfoToLog = (): object | undefined => this.#parts?.colHdl.gatherLastCrdtInfoToLog();

  /** Whether the server lacks something that the user did. */
  hasUnconfirmedChanges = (): boolean => this.#parts?.writer.hasUnconfirmedChanges() ?? false;

  protected override onRetryEnd(): void {
    this.#parts?.writer.resendLastMessageAsReconnect();
    this.#timedCommands.flush();
  }

  protected override onWsMessage(frame: ParsedFrame): void {
    const { msStreamReader } = this.#params;
    if (frame.type === "002") msStreamReader.push(frame.header, frame.rawTexts[0]);
    else if (frame.type === "003") msStreamReader.pushBulk(frame.messages);
    else if (frame.type === "001") {
      const command = readServerCommand(frame.command);
      if (command) this.#handleCommand(command);
    }
    this.#checkRestored();
  }

  #handleCommand(command: ServerCommand): void {
    const partyHandler = this.#parts?.partyHandler;
    switch (command.type) {
      case "s2c-party-added":
        partyHandler?.setParty(command.party);
        break;
      case "s2c-party-removed":
        partyHandler?.removeParty(command.siteId);
        break;
      case "s2c-party-name-change":
        partyHandler?.changeName(command.siteId, command.displayName);
        break;
      case "s2c-sent-messages-received":
        this.#confirm(command.msIdentifiers);
        break;
      case "s2c-resync-start":
        this.#confirm(command.msIdentifiers);
        this.#isRestoring = !this.getConsistencyChecker().hasAllOfServer();
        if (this.#isRestoring) {
          this.raiseEvent({ type: "session-status-change", sessionStatus: { type: "restoring" } });
        }
        // All that the server meant to send has come before this.
        this.getConsistencyChecker().validateAndUpdateCurrentBuckets(0);
        break;
      case "s2c-request-save":
        void this.#sendDocument(command.msgId, command.msIdentifiers);
        break;
      case "s2c-sync-start":
        break;
      default:
        this.#timedCommands.received(command);
    }
  }

  #confirm(ids: readonly MessageId[]): void {
    const statusChecker = this.ws.getConnectionStatusChecker();
    for (const id of ids) {
      this.getConsistencyChecker().addFromVerificationServerOk(...id);
      if (id[0] === this.mySiteId) statusChecker.notifyServerReceived(toIdKey(id));
    }
  }

  #compareIds(): void {
    if (this.ws.isReadyToSend()) this.getConsistencyChecker().validateAndUpdateCurrentBuckets();
  }

  #checkRestored(): void {
    if (!this.#isRestoring || !this.getConsistencyChecker().hasAllOfServer()) return;
    this.#isRestoring = false;
    this.raiseEvent({ type: "session-status-change", sessionStatus: { type: "ok" } });
  }

  async #sendDocument(msgId: string, ids: readonly MessageId[]): Promise<void> {
    const state = await this.#parts?.colHdl.validateAndGetDocDCrdt(ids);
    if (!state || !this.ws.isReadyToSend()) return;
    const type = "c2s-request-save-response";
    if ("missingIds" in state) {
      const { missingIds } = state;
      this.ws.send(colMessageCodec.command({ type, msgId, status: "ids-mismatched", missingIds }));
      return;
    }
    const { crdt, meta, model } = colDocDataConverter.toDocData(state);
    this.ws.send(colMessageCodec.command({ type, msgId, status: "ok" }, [model, crdt, meta]));
  }

  protected override onHandle(command: ClientCommand): void {
    if (command.type !== "c2c-request-save-doc-model") return;
    const { token } = command;
    const latest = Date.now() + longestConfirmation;
    const answer = () => {
      const isWaiting = this.hasUnconfirmedChanges();
      if (isWaiting && Date.now() < latest) setTimeout(answer, confirmInterval);
      else this.raiseEvent({ type: "save-response", status: isWaiting ? "failed" : "ok", token });
    };
    answer();
  }
}

interface SessionParts {
  readonly colHdl: ColHdl;
  readonly partyHandler: PartyHandler;
  readonly writer: SyncedMessageStreamWriter;
}
