/*
 * Drives the engine with fake workers whose answers the tests send by hand. setUp() collects each
 * worker that the engine creates, so a test can count the starts, read what was posted and speak
 * as the latest worker. The tests cover a shared start, the matching of answers to questions, and
 * the replacement of a worker that has failed.
 */
import { expect, test, vi } from "vitest";
import { CasEngineClient } from "./casEngine.ts";
import type { CasContext, CasRequest, CasWorkerAnswer, CasWorkerRequest } from "./types.ts";

const context: CasContext = { constantTextFuncs: ["sin"], symbolLatexNames: {} };
/**
 * Both answers are needed for a start: the first makes the engine send its context, the second
 * completes it.
 */
const ready: readonly CasWorkerAnswer[] = [
  { type: "init-done-response" },
  { type: "init-ctx-done-response" },
];

/** A worker that says what the test lets it say. */
class FakeWorker {
  onmessage: Worker["onmessage"] = null;
  onerror: Worker["onerror"] = null;
  readonly sent: CasWorkerRequest[] = [];
  readonly terminate = vi.fn();

  postMessage(message: CasWorkerRequest) {
    this.sent.push(message);
  }

  /**
   * Calls the handler synchronously, so the engine has dealt with each answer before the next one
   * is sent.
   */
  say(...answers: readonly CasWorkerAnswer[]) {
    for (const data of answers) {
      this.onmessage?.call(this as never, { data } as MessageEvent<CasWorkerAnswer>);
    }
  }
}

function setUp() {
  const workers: FakeWorker[] = [];
  const engine = new CasEngineClient(() => {
    workers.push(new FakeWorker());
    return workers.at(-1) as FakeWorker;
  });
  return { engine, workers, latest: () => workers.at(-1) as FakeWorker };
}

const request = (text: string): CasRequest => ({ type: "factor", expr: [{ id: "t", text }] });

test("one start serves everybody who asks for it", async () => {
  const { engine, workers, latest } = setUp();
  const [first, second] = [vi.fn(), vi.fn()];
  const starts = [engine.init(context, first), engine.init(context, first)];
  latest().say({ type: "init-progress-response", loaded: 1, total: 2 });
  starts.push(engine.init({ ...context, constantTextFuncs: [] }, second));
  // A late caller hears at once how far the start has come.
  expect(second.mock.calls).toEqual([[1, 2]]);
  latest().say(...ready);
  await Promise.all(starts);
  expect(engine.isInitialized).toBe(true);
  expect(workers).toHaveLength(1);
  // The context of the third call differs, but the start under way keeps the one it began with.
  expect(latest().sent).toEqual([{ type: "set-ctx-request", ctx: context }]);
  // Two registrations replay [0, 2] twice, yet the later steps arrive once each, because the
  // callbacks are held in a set.
  expect(first.mock.calls).toEqual([
    [0, 2],
    [0, 2],
    [1, 2],
    [2, 2],
  ]);
});

test("each caller gets the answer to its own question", async () => {
  const { engine, latest } = setUp();
  const start = engine.init(context, () => {});
  latest().say(...ready);
  await start;
  const answers = Promise.allSettled([
    engine.run(request("a")),
    engine.runRawCode("1", false),
    engine.run(request("b")),
    engine.run(request("c")),
  ]);
  // The context and four questions make five messages. They are posted only after an await inside
  // the engine, hence the waiting.
  await vi.waitFor(() => expect(latest().sent).toHaveLength(5));
  // The raw answer comes third though its question was second: runs and raw code wait in separate
  // queues. The error goes to "b", and the last answer finds nobody waiting and is dropped.
  latest().say(
    { type: "run-response", blocks: [{ id: "a", text: "A" }] },
    { type: "run-response-error", message: "" },
    { type: "run-raw-command-response", message: ["1", undefined] },
    { type: "run-response", blocks: [] },
    { type: "run-response", blocks: [{ id: "z", text: "asked by nobody" }] },
  );
  expect(await answers).toMatchObject([
    { value: [{ text: "A" }] },
    { value: ["1", undefined] },
    { reason: new Error("CAS operation failed") },
    { value: [] },
  ]);
});

test("a worker that fails or dies is replaced by the next one who needs it", async () => {
  const { engine, workers, latest } = setUp();
  const failed = engine.init(context, () => {});
  latest().say({ type: "init-error-response", message: "No SymPy" });
  await expect(failed).rejects.toThrow("No SymPy");

  const start = engine.init(context, () => {});
  latest().say(...ready);
  await start;
  const lost = engine.run(request("a"));
  await vi.waitFor(() => expect(latest().sent).toHaveLength(2));
  // After a completed start the same message no longer concerns init(), but it fails the run that
  // is waiting.
  latest().say({ type: "init-error-response", message: "Python has stopped" });
  await expect(lost).rejects.toThrow("Python has stopped");
  expect(engine.isInitialized).toBe(false);

  // No init() here: the engine starts a third worker with the context it remembers.
  const result = engine.run(request("b"));
  latest().say(...ready);
  await vi.waitFor(() => expect(latest().sent).toHaveLength(2));
  latest().say({ type: "run-response", blocks: [] });
  expect(await result).toEqual([]);
  expect(workers).toHaveLength(3);
  expect(workers[1]?.terminate).toHaveBeenCalled();
});
