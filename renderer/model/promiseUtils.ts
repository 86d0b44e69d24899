export const promiseUtils = {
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
