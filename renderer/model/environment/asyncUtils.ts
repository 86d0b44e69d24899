// Walks over lists of values or promises, and cancellation.

type Awaitable<T> = T | PromiseLike<T>;
type Items<T> = Awaitable<readonly Awaitable<T>[]>;
type Step<T, R> = (item: T, index: number, count: number) => Awaitable<R>;

export class AbortError extends Error {
  constructor() {
    super("Operation cancelled");
    this.name = "AbortError";
  }
}

export class CancellationToken {
  cancelled = false;
  private listeners: readonly (() => void)[] = [];
  private readonly controller = new AbortController();

  get signal(): AbortSignal {
    return this.controller.signal;
  }

  check(): void {
    if (this.cancelled) throw new AbortError();
  }

  /** Calls the listener at once when already cancelled. Returns what unregisters it. */
  onCancel(listener: () => void): () => void {
    if (this.cancelled) {
      listener();
      return () => {};
    }
    this.listeners = [...this.listeners, listener];
    return () => {
      this.listeners = this.listeners.filter((other) => other !== listener);
    };
  }

  cancel(): void {
    if (this.cancelled) return;
    this.cancelled = true;
    this.controller.abort();
    const { listeners } = this;
    this.listeners = [];
    for (const listener of listeners) listener();
  }

  /** Follows the promise, but fails with an `AbortError` as soon as the token is cancelled. */
  wait<T>(promise: Awaitable<T>): Promise<T> {
    return new Promise<T>((resolve, reject) => {
      const unregister = this.onCancel(() => reject(new AbortError()));
      Promise.resolve(promise).then(resolve, reject).finally(unregister);
    });
  }
}

export const asyncUtils = {
  /** Resolves with the items, each taken when the step before it is done. */
  async eachSeries<T>(items: Items<T>, step: Step<T, unknown>): Promise<T[]> {
    return asyncUtils.mapSeries(items, async (item, index, count) => {
      await step(item, index, count);
      return item;
    });
  },

  mapSeries: <T, R>(items: Items<T>, step: Step<T, R>): Promise<R[]> =>
    asyncUtils.mapWithConcurrency(items, step, { concurrency: 1 }),

  async mapWithConcurrency<T, R>(
    items: Items<T>,
    step: Step<T, R>,
    options: { concurrency?: number } = {},
  ): Promise<R[]> {
    const list = await items;
    const concurrency = Math.floor(options.concurrency ?? Number.POSITIVE_INFINITY);
    if (!(concurrency >= 1)) throw new Error("Concurrency must be at least one");
    // An item that fails before its turn is no unhandled rejection: its turn reports it.
    for (const item of list) Promise.resolve(item).catch(() => {});

    const results = new Array<R>(list.length);
    let next = 0;
    let failed = false;
    const work = async () => {
      while (!failed && next < list.length) {
        const index = next++;
        try {
          results[index] = await step((await list[index]) as T, index, list.length);
        } catch (error) {
          failed = true;
          throw error;
        }
      }
    };
    await Promise.all(Array.from({ length: Math.min(list.length, concurrency) }, work));
    return results;
  },

  delay: (milliseconds: number): Promise<void> =>
    new Promise((resolve) => setTimeout(resolve, milliseconds)),

  isAbortError: (error: unknown): boolean =>
    (error as { name?: unknown } | null | undefined)?.name === "AbortError",
};
