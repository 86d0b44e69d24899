import type { ServerLogRecord } from "./sessionTypes.ts";

/** Sends the whole CRDT to the server's log now and then: it is large, so once in 100 to 200 changes. */
export class CrdtLogHdl {
  readonly #ws: { logToServer(record: ServerLogRecord): void };
  readonly #threshold = Math.round(100 + Math.random() * 100);
  #changes = 0;

  constructor(ws: { logToServer(record: ServerLogRecord): void }) {
    this.#ws = ws;
  }

  notifyModelChange(provide: () => unknown): void {
    this.#changes += 1;
    if (this.#changes < this.#threshold) return;
    this.#changes = 0;
    this.#ws.logToServer({ type: "CRDT", data: JSON.stringify(provide()) ?? "" });
  }
}
