import { colServerLogger } from "./colServerLogger.ts";
import { type ConnectionCloseInfo, closeCodes, type ServerLogRecord } from "./sessionTypes.ts";
import { statusCheckPrefix, type WsConnectionStatusChecker } from "./WsConnectionStatusChecker.ts";

/** Who wants to join what. */
export interface ConnectionTicket {
  readonly token: string;
  readonly docUniqId: string;
}

interface ConnectionHandlers {
  readonly onOpen?: () => void;
  /** Frames may be sent now. */
  readonly onReady?: () => void;
  readonly onMessage?: (frame: string) => void;
  readonly onRetryStart?: () => void;
  readonly onRetryEnd?: () => void;
  readonly onClose?: (info: ConnectionCloseInfo) => void;
}

// Texts beside the frames, all of them answered. The first one names the document and the token,
// which so stay out of every log of addresses; its answer is a key with which a broken connection
// is taken up again as the same participant.
const connectPrefix = "###connect:";
const readyPrefix = "###ready:";
const aliveCheck = `${statusCheckPrefix}alive`;

/** Milliseconds before each attempt to reconnect: about a minute in all. */
const retryDelays = [300, 1000, 2000, 4000, 8000, 10_000, 15_000, 20_000];
const connectTime = 10_000;
const aliveInterval = 10_000;
/** A network that went away tells nobody, so a silent server counts as gone. */
const longestSilence = 25_000;
/** The codes that a page may close a socket with start here. */
const ownCodes = 4000;

/** One participant's connection, which outlives broken sockets. */
export class TvWebSocketClss {
  readonly #address: string | undefined;
  readonly #ticket: ConnectionTicket;
  readonly #statusChecker: WsConnectionStatusChecker;
  #handlers: ConnectionHandlers = {};
  #socket: WebSocket | undefined;
  #isReady = false;
  #isClosed = false;
  #resumeKey: string | undefined;
  /** Attempts since the connection broke. */
  #retries = 0;
  #lastReceived = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #aliveTimer: ReturnType<typeof setInterval> | undefined;

  constructor(
    address: string | undefined,
    ticket: ConnectionTicket,
    statusChecker: WsConnectionStatusChecker,
  ) {
    this.#address = address;
    this.#ticket = ticket;
    this.#statusChecker = statusChecker;
  }

  getConnectionStatusChecker = (): WsConnectionStatusChecker => this.#statusChecker;

  /** Takes the place of what was set before: one state at a time hears the connection. */
  setEventHandlers(handlers: ConnectionHandlers): void {
    this.#handlers = handlers;
  }

  cleanAllEventHandlers(): void {
    this.#handlers = {};
  }

  start(): void {
    this.#statusChecker.start();
    this.#aliveTimer = setInterval(() => this.#checkAlive(), aliveInterval);
    // Whoever started it hears of a failure, too.
    this.#timer = setTimeout(() => this.#connect());
  }

  isReadyToSend = (): boolean => this.#isReady;

  send = (text: string): void => this.#socket?.send(text);

  logToServer(record: ServerLogRecord): void {
    if (this.#isReady) colServerLogger.send(this, record);
  }

  /** What was sent still arrives. With a code the handler of closing is called. */
  close(code?: number): void {
    this.#finish(code === undefined ? undefined : { reason: code });
  }

  #connect(): void {
    if (!this.#address) {
      this.#finish({ reasonMessage: "No collaboration service is set up." });
      return;
    }
    const socket = new WebSocket(this.#address);
    this.#socket = socket;
    this.#timer = setTimeout(() => this.#handleBroken(socket), connectTime);
    socket.onopen = () => {
      if (this.#resumeKey === undefined) this.#handlers.onOpen?.();
      socket.send(connectPrefix + JSON.stringify({ ...this.#ticket, resumeKey: this.#resumeKey }));
    };
    socket.onmessage = ({ data }) => {
      this.#lastReceived = Date.now();
      if (typeof data === "string") this.#receive(data);
    };
    socket.onclose = ({ code, reason }) => {
      if (code > ownCodes) this.#finish({ reason: code, reasonMessage: reason || undefined });
      else this.#handleBroken(socket);
    };
  }

  #receive(text: string): void {
    if (text.startsWith(readyPrefix)) this.#handleReady(text.slice(readyPrefix.length));
    else if (text === aliveCheck) return;
    else if (text.startsWith(statusCheckPrefix)) {
      this.#statusChecker.notifyServerReceived(text.slice(statusCheckPrefix.length));
    } else this.#handlers.onMessage?.(text);
  }

  #handleReady(resumeKey: string): void {
    clearTimeout(this.#timer);
    const isResumed = this.#resumeKey !== undefined;
    this.#resumeKey = resumeKey;
    this.#retries = 0;
    this.#isReady = true;
    if (isResumed) this.#handlers.onRetryEnd?.();
    else this.#handlers.onReady?.();
  }

  #handleBroken(socket: WebSocket): void {
    if (socket !== this.#socket || this.#isClosed) return;
    this.#leaveSocket();
    const delay = retryDelays[this.#retries];
    if (delay === undefined) {
      this.#finish({ retriedFailed: true });
      return;
    }
    if (this.#retries === 0) this.#handlers.onRetryStart?.();
    this.#retries += 1;
    this.#timer = setTimeout(() => this.#connect(), delay);
  }

  #checkAlive(): void {
    const socket = this.#socket;
    if (!this.#isReady || !socket) return;
    const silence = Date.now() - this.#lastReceived;
    if (silence > longestSilence) this.#handleBroken(socket);
    else if (silence >= aliveInterval) this.send(aliveCheck);
  }

  #leaveSocket(code?: number): void {
    clearTimeout(this.#timer);
    this.#isReady = false;
    const socket = this.#socket;
    this.#socket = undefined;
    if (!socket) return;
    socket.onopen = socket.onmessage = socket.onclose = null;
    socket.close(code);
  }

  #finish(info: ConnectionCloseInfo | undefined): void {
    if (this.#isClosed) return;
    this.#isClosed = true;
    clearInterval(this.#aliveTimer);
    this.#statusChecker.stop();
    // The code for a reload is none that a page may close a socket with.
    const { clientReload } = closeCodes;
    this.#leaveSocket(info?.reason === clientReload ? ownCodes + clientReload : undefined);
    if (info) queueMicrotask(() => this.#handlers.onClose?.(info));
  }
}
