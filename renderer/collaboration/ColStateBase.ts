import type { ConsistencyChecker } from "./ConsistencyChecker.ts";
import { type ColLogger, createColLogger } from "./colLogger.ts";
import { colMessageCodec, type ParsedFrame } from "./colMessageCodec.ts";
import {
  type ClientCommand,
  type ConnectionState,
  closeCodes,
  type StateEvent,
  type StateType,
} from "./sessionTypes.ts";
import type { TvWebSocketClss } from "./TvWebSocketClss.ts";

/** What a state may ask of who runs it. */
export interface StateOwner {
  next(from: ColStateBase, to: ColStateBase): void;
  raiseEvent(state: ColStateBase, event: StateEvent): void;
  getConsistencyChecker(): ConsistencyChecker;
}

/** One state of a session. From its start to its end it alone hears the connection. */
export abstract class ColStateBase {
  abstract readonly type: StateType;
  protected readonly ws: TvWebSocketClss;
  protected readonly logger: ColLogger;
  #manager: StateOwner | undefined;
  #isReloadRequested = false;

  constructor(ws: TvWebSocketClss) {
    this.ws = ws;
    this.logger = createColLogger(this.getName());
  }

  abstract getName(): string;
  protected onStart(): void {}
  protected onEnd(): void {}
  protected onWsReady(): void {}
  protected onRetryStart(): void {}
  protected onRetryEnd(): void {}
  protected onHandle(_command: ClientCommand): void {}
  protected abstract onWsMessage(frame: ParsedFrame): void;

  start(manager: StateOwner): void {
    this.logger.info("Start");
    this.#manager = manager;
    this.onStart();
    this.ws.setEventHandlers({
      onOpen: () => this.#raiseConnectionState({ type: "connected-state" }),
      onReady: () => this.onWsReady(),
      onRetryStart: () => {
        this.#raiseConnectionState({ type: "retrying-state" });
        this.onRetryStart();
      },
      onRetryEnd: () => {
        this.#raiseConnectionState({ type: "connected-state" });
        this.onRetryEnd();
      },
      onMessage: (text) => this.onWsMessage(colMessageCodec.parseMessage(text)),
      onClose: (info) => this.#raiseConnectionState({ type: "close-state", info }),
    });
  }

  end(): void {
    this.logger.info("End");
    this.ws.cleanAllEventHandlers();
    this.onEnd();
  }

  handle(command: ClientCommand): void {
    this.logger.info("handle command: ", command.type);
    this.onHandle(command);
  }

  /** The session can't go on: the user is told why, and the connection ends. */
  requestReload(reason: string, details = ""): void {
    if (this.#isReloadRequested) return;
    this.#isReloadRequested = true;
    this.logger.warn(reason);
    this.raiseEvent({ type: "session-status-change", sessionStatus: { type: "reload", reason } });
    this.ws.logToServer({ type: "CustomError", message: `${reason} ${details}` });
    this.ws.close(closeCodes.clientReload);
  }

  protected raiseEvent(event: StateEvent): void {
    this.manager.raiseEvent(this, event);
  }

  protected next(state: ColStateBase): void {
    this.manager.next(this, state);
  }

  protected get manager(): StateOwner {
    if (!this.#manager) throw new Error("The state has not started");
    return this.#manager;
  }

  #raiseConnectionState(state: ConnectionState): void {
    this.raiseEvent({ type: "connection-state-change", state });
  }
}
