import { flushSync } from "react-dom";

let running = false;

/**
 * Runs work whose state changes must be on the page when the call returns. Inner calls only run
 * their work: the outermost one draws everything once.
 */
export const batchedUpdates = {
  in<T>(work: () => T): T {
    if (running) return work();
    running = true;
    try {
      return flushSync(work);
    } finally {
      running = false;
    }
  },
};
