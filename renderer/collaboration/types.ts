// The records of a collaboration session that several of its parts and the editor know.

import type {
  CursorRoute,
  EditorModel,
  PageSettings,
  TheoremInfo,
} from "../model/records/types.ts";
import type { CrdtCursor, CrdtRoot, RootOperations } from "./crdt/types.ts";

/** Site id and lamport time: no two changes of a session have the same. */
export type MessageId = readonly [siteId: number, lamport: number];

/** What participants send each other. */
export type CrdtMessage = ChangeMessage | CursorMessage;

export interface ChangeMessage extends MessageCursors {
  readonly type: "crdt";
  readonly siteId: number;
  readonly lamport: number;
  readonly operations: RootOperations;
  /** The newest changes of others that its sender knew. */
  readonly seen?: readonly MessageId[] | null | undefined;
}

interface CursorMessage extends MessageCursors {
  readonly type: "cursor-crdt";
  readonly siteId: number;
}

interface MessageCursors {
  readonly cursor?: CrdtCursor | null | undefined;
  /** The other end of the sender's selection. */
  readonly extendedCursor?: CrdtCursor | null | undefined;
}

/** The document as a session knows it; who joins gets it from another participant. */
export interface ColDataState {
  readonly type: "in-sync";
  readonly model: EditorModel;
  readonly crdt?: CrdtRoot | undefined;
  /** The changes that are in it. */
  readonly messageIds: readonly MessageId[];
  readonly dataOwner: { readonly rd: string; readonly siteId: number };
}

/** A `ColDataState` as three JSON texts. */
export interface ColDocData {
  readonly model: string;
  readonly crdt?: string | undefined;
  readonly meta: string;
}

/** A participant. */
export interface Party {
  readonly siteId: number;
  readonly displayName: string;
  readonly anonymous: boolean;
}

export interface Parties {
  readonly others: readonly Party[];
  readonly self: Party | undefined;
}

/** The two ends of a selection; only `selected` for a caret. */
export interface SelectionRoutes {
  readonly selected?: CursorRoute | null | undefined;
  readonly extendedSelected?: CursorRoute | null | undefined;
}

export interface RemoteCursor extends SelectionRoutes {
  readonly siteId: number;
}

/** What the editor has to show after a tick. */
export type ColCommand =
  | {
      readonly type: "set-model";
      readonly model: EditorModel;
      /** Absent when the local selection stays as it is. */
      readonly selection?: SelectionRoutes | undefined;
    }
  | { readonly type: "set-page-settings"; readonly pageSettings: PageSettings | undefined }
  | { readonly type: "set-theorem-info"; readonly theorem: TheoremInfo | undefined }
  | { readonly type: "set-remote-cursors"; readonly cursors: readonly RemoteCursor[] };

export interface TickResult {
  readonly commands: readonly ColCommand[];
  readonly parties: Parties;
  readonly dataChanged: boolean;
}
