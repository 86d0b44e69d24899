// Deferred work on the page's single thread. React renders all state changes of one callback
// together, so no runner needs a batch of its own.

/** Deferred work that is asked for again and again; its policy decides which request runs. */
export interface LaterRunObject {
  later(callback: () => void, delay?: number): void;
  cancel(): void;
  /** Whether a request is pending. */
  delayExists(): boolean;
}

const littleWhile = 100;

export const scheduler = {
  next: runAfter,
  waitABit: (callback: () => void) => runAfter(callback, 10),
  waitALitteWhile: (callback: () => void) => runAfter(callback, littleWhile),
  nextMicro: <T>(callback: () => T | PromiseLike<T>): Promise<T> =>
    Promise.resolve().then(callback),

  /** "latest" runs the last request once no other came for the delay; "first-request" runs the
   * first one after the delay and drops those that come meanwhile. */
  createLaterRunObject(
    policy: "latest" | "first-request",
    delay: number | "a-little-while",
  ): LaterRunObject {
    const milliseconds = delay === "a-little-while" ? littleWhile : delay;
    switch (policy) {
      case "latest":
        return createLatestRunner(milliseconds);
      case "first-request":
        return createFirstRequestRunner(milliseconds);
      default:
        throw new Error("Not supported");
    }
  },

  /** Runs the newest request of a synchronous stretch, right after that stretch. */
  createPromiseLaterRubObject(): LaterRunObject {
    let generation = 0;
    let pending = false;
    return {
      later(callback) {
        const requested = ++generation;
        pending = true;
        queueMicrotask(() => {
          if (generation !== requested) return;
          pending = false;
          callback();
        });
      },
      cancel() {
        generation++;
        pending = false;
      },
      delayExists: () => pending,
    };
  },
};

function runAfter(callback: () => void, delay = 0): void {
  setTimeout(callback, delay);
}

function createLatestRunner(ownDelay: number): LaterRunObject {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const cancel = () => {
    clearTimeout(timer);
    timer = undefined;
  };
  return {
    later(callback, delay = ownDelay) {
      cancel();
      timer = setTimeout(() => {
        timer = undefined;
        callback();
      }, delay);
    },
    cancel,
    delayExists: () => timer !== undefined,
  };
}

function createFirstRequestRunner(ownDelay: number): LaterRunObject {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return {
    later(callback, delay = ownDelay) {
      if (timer !== undefined) return;
      timer = setTimeout(() => {
        // Requests made by the callback itself are dropped as well, so the runner is free only
        // after it, and also when it throws.
        try {
          callback();
        } finally {
          timer = undefined;
        }
      }, delay);
    },
    cancel() {
      clearTimeout(timer);
      timer = undefined;
    },
    delayExists: () => timer !== undefined,
  };
}
