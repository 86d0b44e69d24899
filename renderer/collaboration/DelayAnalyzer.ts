import type { WsConnectionStatus } from "./sessionTypes.ts";

const mediumTime = 3000;

/** Tells from the two newest answers of the server whether the connection is slow. */
export class DelayAnalyzer {
  #older: number | undefined;
  #newer: number | undefined;

  /** Milliseconds. */
  add(delay: number): void {
    this.#older = this.#newer;
    this.#newer = delay;
  }

  inferStatus(): WsConnectionStatus {
    const [older, newer] = [this.#older, this.#newer];
    if (older === undefined || newer === undefined || newer < mediumTime) return "ok";
    return older > mediumTime || older + newer >= 2 * mediumTime ? "slow" : "ok";
  }
}
