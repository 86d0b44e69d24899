import { DelayAnalyzer } from "./DelayAnalyzer.ts";
import { toIdKey } from "./MessageIdSet.ts";
import type { WsConnectionStatus } from "./sessionTypes.ts";

const checkIntervalTime = 3000;
const considerExpiredTime = 7000;
const idleTime = 5000;
export const statusCheckPrefix = "###wsStatusCheck:";

/** Measures how long the server takes to confirm what it was sent. */
export class WsConnectionStatusChecker {
  readonly #notify: (status: WsConnectionStatus) => void;
  readonly #sendCheck: (text: string) => void;
  readonly #delays = new DelayAnalyzer();
  /** What waits for its confirmation, and since when. */
  readonly #messageIds = new Map<string, number>();
  #lastCheckStatus: WsConnectionStatus = "ok";
  #lastAnyAction = Date.now();
  #timer: ReturnType<typeof setInterval> | undefined;

  constructor(notify: (status: WsConnectionStatus) => void, sendCheck: (text: string) => void) {
    this.#notify = notify;
    this.#sendCheck = sendCheck;
  }

  start(): void {
    this.stop();
    this.#timer = setInterval(() => this.#check(), checkIntervalTime);
  }

  stop(): void {
    clearInterval(this.#timer);
  }

  notifySent(siteId: number, lamport: number): void {
    this.#wait(toIdKey([siteId, lamport]));
  }

  /** @param key of a change, or the id of a status check */
  notifyServerReceived(key: string): void {
    const sentTime = this.#messageIds.get(key);
    this.#lastAnyAction = Date.now();
    if (sentTime === undefined) return;
    this.#delays.add(this.#lastAnyAction - sentTime);
    this.#messageIds.delete(key);
  }

  #wait(key: string): void {
    this.#lastAnyAction = Date.now();
    this.#messageIds.set(key, this.#lastAnyAction);
  }

  #check(): void {
    const now = Date.now();
    for (const [key, sentTime] of this.#messageIds) {
      if (now - sentTime <= considerExpiredTime) continue;
      this.#delays.add(considerExpiredTime);
      this.#messageIds.delete(key);
    }
    const status = this.#delays.inferStatus();
    if (status !== this.#lastCheckStatus) {
      this.#lastCheckStatus = status;
      this.#notify(status);
    }
    // Without other traffic nothing would tell that the connection is fast again.
    if (status === "slow" && now - this.#lastAnyAction > idleTime) {
      const id = `statusCheck${Math.random()}`;
      this.#wait(id);
      this.#sendCheck(statusCheckPrefix + id);
    }
  }
}
