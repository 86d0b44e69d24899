// What the parts of a running session tell each other, the editor and the status display.

import type { EditorModel, PageSettings, TheoremInfo } from "../model/records/types.ts";
import type { ColDataState, Parties, RemoteCursor, SelectionRoutes, TickResult } from "./types.ts";

/** Why a connection is over for good. */
export interface ConnectionCloseInfo {
  /** Automatic reconnection gave up. */
  readonly retriedFailed?: boolean | undefined;
  readonly error?: boolean | undefined;
  /** See `closeCodes`. */
  readonly reason?: number | undefined;
  readonly reasonMessage?: string | undefined;
}

/** The codes with which a session ends; others are a broken connection. */
export const closeCodes = {
  reloadRequired: 4001,
  collaborationEnded: 4002,
  accessChanged: 4003,
  changeNotSaved: 4004,
  /** This client gives up, because only a reload helps. */
  clientReload: 100,
} as const;

export type ConnectionState =
  | { readonly type: "init-state" | "connecting-state" | "retrying-state" | "connected-state" }
  | { readonly type: "close-state"; readonly info: ConnectionCloseInfo };

export type SessionStatus =
  { readonly type: "ok" | "restoring" } | { readonly type: "reload"; readonly reason: string };

export type StateType = "init" | "sync-initiating" | "in-sync";

/** Whether the server takes long to answer. */
export type WsConnectionStatus = "ok" | "slow";

export type StateEvent =
  | { readonly type: "state-change"; readonly stateType: StateType }
  | { readonly type: "session-status-change"; readonly sessionStatus: SessionStatus }
  | { readonly type: "connection-state-change"; readonly state: ConnectionState }
  | { readonly type: "save-response"; readonly status: "ok" | "failed"; readonly token: string }
  | { readonly type: "data-state-received"; readonly data: ColDataState }
  | {
      readonly type: "require-current-model" | "require-col-controller" | "require-raw-model-json";
    }
  | {
      readonly type: "parties-change";
      readonly parties: Parties["others"];
      readonly self: Parties["self"];
    }
  | { readonly type: "ws-connection-status-change"; readonly status: WsConnectionStatus };

/** The text that the tab was opened with, for a comparison with the server's. */
export type RawModelJsonAnswer =
  { readonly status: "empty" } | { readonly status: "exists"; readonly json: string };

/** What the page tells the current state; it never travels. */
export type ClientCommand =
  | { readonly type: "c2c-set-col-controller"; readonly controller: TickController }
  | { readonly type: "c2c-set-current-model"; readonly model: EditorModel }
  | { readonly type: "c2c-set-raw-model-json"; readonly rawModelJson: RawModelJsonAnswer }
  | { readonly type: "c2c-request-save-doc-model"; readonly token: string };

/** The editor's side of a session, which asks the tick handler again and again. */
export interface TickController {
  setColHdl(handler: TickHandler): void;
  start(): void;
  stop(): void;
}

export interface TickRequest extends SelectionRoutes {
  readonly requestType: "normal" | "undo" | "redo";
  readonly model: EditorModel;
  /** Sites whose carets have to be placed again. */
  readonly cursorRepositionSiteIds: Iterable<number>;
}

export interface TickHandler {
  handleTick(request: TickRequest): TickResult;
  limitUndoCurrent(): void;
  releaseLimitUndoCurrent(): void;
}

/** What the editor reports to the session. */
export type ColEvent =
  | { readonly type: "undo" | "redo" | "limit-undo-current" | "release-limit-undo-current" }
  | { readonly type: "remote-cursor-reposition"; readonly siteIds: readonly number[] };

/** What one tick changes in the editor. */
export interface EditorUpdate {
  readonly model?: EditorModel | undefined;
  readonly selection?: SelectionRoutes | undefined;
  readonly pageSettings?: PageSettings | undefined;
  readonly theoremInfo?: TheoremInfo | undefined;
  readonly remoteCursors?:
    | { readonly otherParties: Parties["others"]; readonly cursors: readonly RemoteCursor[] }
    | undefined;
}

export type ServerLogRecord =
  | { readonly type: "CRDT" | "Debug"; readonly data: string }
  | { readonly type: "CustomError"; readonly message: string }
  | { readonly type: "InternalError"; readonly e: unknown };
