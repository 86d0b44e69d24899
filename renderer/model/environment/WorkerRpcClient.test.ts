/*
 * Runs the client against a worker made by hand, which records what it is sent and replies only
 * when a test says so. Each request goes from the client into the worker's record, and each reply
 * comes back through the handler that the client has set, so a test decides the order of both.
 * Fake timers take the place of waiting for time limits and the delayed start. The list of workers
 * shows how often the client has made one; it and the listeners are shared by the tests and
 * cleared before each.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { WorkerRpcClient } from "./WorkerRpcClient.ts";

interface Message {
  readonly id: string;
  readonly data: string;
}

class FakeWorker {
  readonly posted: Message[] = [];
  onmessage: ((event: MessageEvent) => void) | null = null;
  onerror: ((event: ErrorEvent) => void) | null = null;
  /**
   * Throws before it records, so a payload that can't be sent leaves no trace in `posted`.
   */
  postMessage = (message: Message) => {
    if (typeof message.data !== "string") throw new Error("could not be cloned");
    this.posted.push(message);
  };
  terminate = vi.fn();

  /**
   * Runs the client's handler at once: when it returns, the next waiting request has already been
   * posted, and `asked` can be checked without an await.
   */
  answer(id: string, data?: string, errorMsg?: string): void {
    this.onmessage?.({ data: { id, data, errorMsg } } as MessageEvent);
  }
  /** What it was asked, in order. */
  get asked(): string[] {
    return this.posted.map(({ data }) => data);
  }
}

let workers: FakeWorker[];
const listeners = { onAllMsg: vi.fn(), onUnresolvedIdMsg: vi.fn(), onWorkerError: vi.fn() };

function createClient() {
  // Called only at the first request or after the start delay, so `worker()` is undefined before
  // that.
  return new WorkerRpcClient<string, string>(() => {
    const worker = new FakeWorker();
    workers.push(worker);
    return worker;
  }, listeners);
}

/** The first worker, and the one after a restart. */
const worker = (index = 0) => workers[index] as FakeWorker;

// The fake timers must be there before a client is created, as its constructor already sets one.
beforeEach(() => {
  workers = [];
  vi.useFakeTimers();
  vi.clearAllMocks();
  vi.spyOn(console, "log").mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test("a burst for one id costs two runs, and other ids go on beside it", async () => {
  const client = createClient();
  const first = client.request("1", "plot");
  const second = client.request("2", "plot");
  // Takes the place of "2", which waits behind "1", and so settles before there is any answer. The
  // promise of "2" stays and later gets the answer to "3"; "2" itself is never posted.
  expect(await client.request("3", "plot")).toEqual({ status: "running", data: null });
  client.request("other", "other");
  expect(worker().asked).toEqual(["1", "other"]);

  worker().answer("plot", "one");
  expect(await first).toEqual({ status: "result", data: "one" });
  expect(worker().asked).toEqual(["1", "other", "3"]);
  worker().answer("plot", "three");
  expect(await second).toEqual({ status: "result", data: "three" });
});

test("an error answer and a payload that cannot be sent fail one request and free the id", async () => {
  const client = createClient();
  const failed = client.request("1", "plot");
  worker().answer("plot", undefined, "division by zero");
  await expect(failed).rejects.toThrow("division by zero");
  // The failed post frees the id as the error answer did, or else "2" would wait and `asked` would
  // end with "1".
  await expect(client.request((() => {}) as never, "plot")).rejects.toThrow("cloned");
  client.request("2", "plot");
  expect(worker().asked).toEqual(["1", "2"]);
});

test("news and answers that nobody waits for go to the listeners", async () => {
  const client = createClient();
  client.request("old", "plot");
  // The promise of "old" stays open, so nothing may await it. Its answer is still counted as due:
  // the first one for "plot" goes to the listener, and only the second to "new".
  client.clearAllCall();
  const current = client.request("new", "plot");
  worker().answer("all", "loaded");
  worker().answer("plot", "old answer");
  worker().answer("plot", "new answer");
  expect(listeners.onAllMsg).toHaveBeenCalledWith("loaded");
  expect(listeners.onUnresolvedIdMsg).toHaveBeenCalledWith("old answer");
  expect(await current).toEqual({ status: "result", data: "new answer" });
});

test("a request that takes too long fails alone; the others start again in a new worker", async () => {
  const client = createClient();
  const slow = client.request("slow", "plot", 1000);
  const next = client.request("next", "plot");
  const other = client.request("other", "other");
  vi.advanceTimersByTime(1000);
  await expect(slow).rejects.toThrow("timed out");
  expect(worker().terminate).toHaveBeenCalled();
  // "other" was running and is posted again first; "next" only waited behind "slow" and follows
  // once that has failed.
  expect(worker(1).asked).toEqual(["other", "next"]);
  worker(1).answer("other", "b");
  worker(1).answer("plot", "a");
  expect([(await next).data, (await other).data]).toEqual(["a", "b"]);
});

test("a dead worker fails all that is asked of it, now and later", async () => {
  const client = createClient();
  const pending = [
    client.request("1", "plot"),
    client.request("2", "plot"),
    client.request("3", "other"),
  ];
  worker().onerror?.({} as ErrorEvent);
  // "1" and "3" were running and "2" waited; "4" is refused without a new worker or a second call
  // of the listener.
  const results = await Promise.allSettled([...pending, client.request("4", "plot")]);
  expect(results.map(({ status }) => status)).toEqual(Array(4).fill("rejected"));
  expect(listeners.onWorkerError).toHaveBeenCalledOnce();
  expect(workers).toHaveLength(1);
});

test("the worker starts by itself after a while", () => {
  createClient();
  expect(workers).toHaveLength(0);
  // Exactly the client's start delay, with no request made.
  vi.advanceTimersByTime(2000);
  expect(workers).toHaveLength(1);
});
