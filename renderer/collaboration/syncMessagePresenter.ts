/*
 * Merges three states of a session (document state, session status, connection) into one set of
 * lines with an icon and perhaps a reload reason. Each state has its own describing function that
 * gives a partial message, empty when that state doesn't hinder writing. The presenter joins the
 * parts in the order document, status, connection, and the worst of them decides the icon. A
 * closed connection takes a further step, which picks its text from the close details. Nothing is
 * remembered between calls, so the result depends on the given display alone.
 */
import {
  type ConnectionCloseInfo,
  type ConnectionState,
  closeCodes,
  type SessionStatus,
  type StateType,
} from "./sessionTypes.ts";

interface SessionDisplay {
  readonly sessionState: StateType;
  readonly connectionState: ConnectionState;
  readonly sessionStatus: SessionStatus;
  readonly modelLoaded: boolean;
  /** What the user did last didn't reach the server, and no longer can. */
  readonly hasUnsentChanges: boolean;
}

/** What keeps the user from writing. */
export interface StatusMessages {
  readonly messages: readonly string[];
  readonly icon: "loading" | "error";
  /** Some reasons end in a reload by itself. */
  readonly reloadReason?: string | undefined;
}

/** A part's say: its lines, and whether it is a failure or passes by itself. */
type Part = Partial<StatusMessages>;

const support =
  "If this keeps happening, send support this message and the time it occurred, including your timezone.";

const keptChanges =
  "Your last changes did not reach the others. Reload keeps them in a document of your own.";

/** Words for the state of a session; nothing while everybody can write. */
export const syncMessagePresenter = {
  // With "sync-initiating", an "ok" status and a closed connection, the parts carry the icons
  // "loading", none and "error". The result has the icon "error", the synchronizing line first,
  // then the closing text and the support line last.
  getMessages(display: SessionDisplay): StatusMessages | undefined {
    const parts = [
      describeState(display.sessionState),
      describeStatus(display.sessionStatus),
      describeConnection(display.connectionState),
    ];
    // The order of this list is the ranking: "loading" is looked for only when no part has
    // "error".
    const icon = (["error", "loading"] as const).find((kind) =>
      parts.some((part) => part.icon === kind),
    );
    // Only the three parts can block writing. A document that isn't loaded or changes that weren't
    // sent add a line to a message but don't cause one by themselves.
    if (!icon) return undefined;
    const messages = [
      ...(display.modelLoaded ? [] : ["Loading the document..."]),
      ...parts.flatMap((part) => part.messages ?? []),
      ...(display.hasUnsentChanges ? [keptChanges] : []),
    ];
    // Waiting passes without help, so neither the support line nor a reload reason goes with it.
    if (icon === "loading") return { messages, icon };
    // The last part wins: when both the session status and the connection ask for a reload, the
    // connection's reason is given. It stays undefined for errors that leave the reload to the
    // user.
    const reloadReason = parts.findLast((part) => part.reloadReason)?.reloadReason;
    return { messages: [...messages, support], icon, reloadReason };
  },
};

const busy = (message: string): Part => ({ icon: "loading", messages: [message] });

function describeState(state: StateType): Part {
  switch (state) {
    case "init":
      return busy("Starting collaboration...");
    case "sync-initiating":
      return busy("Synchronizing the document...");
    case "in-sync":
      return {};
  }
}

function describeStatus(status: SessionStatus): Part {
  switch (status.type) {
    case "ok":
      return {};
    case "restoring":
      return busy("Restoring collaboration. Editing will resume when synchronization finishes.");
    case "reload":
      return {
        icon: "error",
        messages: [
          "Editing is paused because the document could not stay synchronized. Reload to reconnect.",
          `Details: ${status.reason}`,
        ],
        reloadReason: `Session Status: Reload required [${status.reason}]`,
      };
  }
}

function describeConnection(state: ConnectionState): Part {
  switch (state.type) {
    case "connected-state":
      return {};
    case "connecting-state":
      return busy("Connecting to collaboration. Editing is paused until synchronization finishes.");
    case "init-state":
      return busy("Preparing the collaboration connection...");
    case "retrying-state":
      return busy(
        "The connection was lost. Editing is paused while we try to reconnect automatically.",
      );
    case "close-state":
      // `describeClose` gives no icon of its own, so each closing counts as an error.
      return { icon: "error", ...describeClose(state.info) };
  }
}

/**
 * `reloadRequired` has no entry because `describeClose` answers it before looking here. A code
 * without an entry, such as `clientReload`, gets one of the general texts.
 */
const closeMessages: Readonly<Record<number, string>> = {
  [closeCodes.collaborationEnded]:
    "The owner has ended collaboration for this document. Ask the owner to enable sharing again, then reload.",
  [closeCodes.accessChanged]:
    "Your access to this collaboration session has changed. Ask the owner to check your sharing access, then reload.",
  [closeCodes.changeNotSaved]:
    "Editing is paused because the server could not save a collaboration change. Recent changes may not have been saved. Try reloading; if this happens again, contact support.",
};

/**
 * The keys are compared with the whole reason text of the closing, so a change of one character
 * there leads to the general restart text with the details.
 */
const reloadMessages: Readonly<Record<string, string>> = {
  "Connection Token expired": "Your collaboration connection has expired. Reload to reconnect.",
  "Client state is too old!":
    "Editing is paused because this view is out of sync. Reload to load the latest shared document.",
  "Can not reacquire, siteid exists":
    "Your previous collaboration connection could not be resumed. Reload to start a new connection.",
  "No Active Session on Server":
    "The collaboration session is no longer active on the server. Reload to reconnect.",
  "Unable to transfer state data, please reload":
    "Editing is paused because the server could not synchronize the document. Recent changes may not have been saved. Select Reload to reconnect.",
};

/**
 * The order of the checks matters: a closing with `retriedFailed` and the reason 4002 tells of the
 * failed reconnection, not of the ended collaboration. The code is looked at only when neither
 * flag is set.
 */
function describeClose(info: ConnectionCloseInfo): Part {
  const { error, reason, reasonMessage = "", retriedFailed } = info;
  if (retriedFailed) {
    return {
      messages: [
        "Editing is paused because the connection was lost and automatic reconnection failed. Check your internet connection, then select Reload.",
      ],
    };
  }
  if (error) {
    return {
      messages: [
        "Editing is paused because a connection error interrupted collaboration. Check your internet connection, then select Reload.",
      ],
    };
  }
  if (reason === closeCodes.reloadRequired) {
    // The own-property check keeps a reason such as "constructor" from finding what every object
    // inherits. It makes `known` false for unknown texts, and the `||` below then takes the
    // general one.
    const known = Object.hasOwn(reloadMessages, reasonMessage) && reloadMessages[reasonMessage];
    const other =
      "Editing is paused because collaboration needs to restart. Select Reload to reconnect.";
    return {
      messages: [known || (reasonMessage ? `${other} Details: ${reasonMessage}` : other)],
      reloadReason: `Connection: Closed. [Reload required: ${reasonMessage}]`,
    };
  }
  // A code of 4003 finds its text here. An unlisted code, or none at all, falls through to the
  // reason text if there is one, and otherwise to the plain closing message.
  const message = reason === undefined ? undefined : closeMessages[reason];
  if (message) return { messages: [message] };
  if (reasonMessage) {
    return {
      messages: [
        "Editing is paused because the collaboration connection could not be established. Check your internet connection, then select Reload.",
        `Details: ${reasonMessage}`,
      ],
    };
  }
  return {
    messages: [
      "Editing is paused because the collaboration connection closed. Select Reload to reconnect.",
    ],
  };
}
