import type { ColStateBase, StateOwner } from "./ColStateBase.ts";
import { ConsistencyChecker } from "./ConsistencyChecker.ts";
import { createColLogger } from "./colLogger.ts";
import { InitState } from "./InitState.ts";
import { InSyncState } from "./InSyncState.ts";
import { SyncedMessageStreamReader } from "./SyncedMessageStreamReader.ts";
import { type ClientCommand, closeCodes, type StateEvent } from "./sessionTypes.ts";
import { type ConnectionTicket, TvWebSocketClss } from "./TvWebSocketClss.ts";
import { WsConnectionStatusChecker } from "./WsConnectionStatusChecker.ts";

/** Owns a session's connection and its current state. */
export class StateManager implements StateOwner {
  readonly #logger = createColLogger("State Manager");
  readonly #onEvent: (event: StateEvent) => void;
  readonly #consistencyChecker = new ConsistencyChecker();
  readonly #ws: TvWebSocketClss;
  #current: ColStateBase;

  /** @param address of the collaboration service, when there is one */
  constructor(
    address: string | undefined,
    ticket: ConnectionTicket,
    onEvent: (event: StateEvent) => void,
  ) {
    this.#onEvent = onEvent;
    const statusChecker = new WsConnectionStatusChecker(
      (status) => {
        if (status === "slow") this.#ws.logToServer({ type: "Debug", data: "Slow Connection" });
        onEvent({ type: "ws-connection-status-change", status });
      },
      (text) => {
        if (this.#ws.isReadyToSend()) this.#ws.send(text);
      },
    );
    this.#ws = new TvWebSocketClss(address, ticket, statusChecker);
    const reader = new SyncedMessageStreamReader(this.#consistencyChecker);
    this.#current = new InitState(this.#ws, reader);
  }

  start(): void {
    this.#ws.start();
    this.#current.start(this);
  }

  getConsistencyChecker = (): ConsistencyChecker => this.#consistencyChecker;

  next(from: ColStateBase, to: ColStateBase): void {
    this.#logger.info("Handle state change: ", from.getName(), " -> ", to.getName());
    if (from !== this.#current) {
      this.#logger.warn("state is not in active is trying to update next state");
      return;
    }
    from.end();
    this.#current = to;
    this.#onEvent({ type: "state-change", stateType: to.type });
    to.start(this);
  }

  raiseEvent(state: ColStateBase, event: StateEvent): void {
    if (state === this.#current) this.#onEvent(event);
    else this.#logger.warn("state is not in active is trying raise event", event.type);
  }

  handle(command: ClientCommand): void {
    this.#current.handle(command);
  }

  hasUnconfirmedChanges = (): boolean =>
    this.#current instanceof InSyncState && this.#current.hasUnconfirmedChanges();

  /** The editor has failed, and with it the session; the user is asked to reload. */
  reloadPage(reason: string, error: unknown): void {
    this.#onEvent({ type: "session-status-change", sessionStatus: { type: "reload", reason } });
    this.#ws.logToServer({ type: "InternalError", e: error });
    if (this.#current instanceof InSyncState) {
      const data = JSON.stringify(this.#current.gatherLastCrdtInfoToLog()) ?? "";
      this.#ws.logToServer({ type: "Debug", data });
    }
    this.#ws.close(closeCodes.clientReload);
  }

  end(): void {
    this.#current.end();
    this.#ws.close();
  }
}
