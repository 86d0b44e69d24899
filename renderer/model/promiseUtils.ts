// Combinators for results that are either nothing (done at once) or a promise.

type Pending = Promise<unknown> | null | undefined | false;

export const promiseUtils = {
  voidAllOf: (...promises: readonly Pending[]) => promiseUtils.voidAllOfArr(promises),

  /** Nothing when no entry is a promise, so that synchronous callers need not wait. */
  voidAllOfArr(promises: readonly Pending[]): Promise<void> | undefined {
    const pending = promises.filter((promise) => !!promise);
    return pending.length > 0 ? Promise.all(pending).then(() => {}) : undefined;
  },

  executeAfter: <T>(promise: Pending, action: () => T): T | Promise<Awaited<T>> =>
    promise ? (promise.then(action) as Promise<Awaited<T>>) : action(),

  /** Nothing when the starter called `done` before it returned. */
  toPromiseOnRequire(starter: (done: () => void) => void): Promise<void> | undefined {
    let isDone = false;
    let resolve: (() => void) | undefined;
    starter(() => {
      isDone = true;
      resolve?.();
    });
    if (isDone) return undefined;
    return new Promise((resolvePromise) => {
      resolve = resolvePromise;
    });
  },

  /** `pm` resolves with the first element that the reference callback `hdl` receives. */
  buildHandleRefPromise<T>(): { pm: Promise<T>; hdl: (value: T | null) => void } {
    let resolve: (value: T) => void;
    const pm = new Promise<T>((resolvePromise) => {
      resolve = resolvePromise;
    });
    return {
      pm,
      hdl: (value) => {
        if (value) resolve(value);
      },
    };
  },

  /** Repeats an attempt while it gives a result; after `times` retries that result stands. */
  async retryUntilUndefined<T>(attempt: () => Promise<T>, times: number): Promise<T | undefined> {
    for (let retries = 0; ; retries++) {
      const result = await attempt();
      if (!result) return undefined;
      if (retries >= times) return result;
      console.log("retry, times: ", retries);
    }
  },
};
