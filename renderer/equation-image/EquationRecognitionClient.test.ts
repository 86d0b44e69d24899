/*
 * Runs the recognition client and the asset download against an in-memory worker and a fake clock,
 * so that fallbacks and time limits can be tested without waiting. Each test gets its own
 * dependencies object, whose factory records the workers it makes. A test then plays the worker's
 * part by answering the last request, and checks the outcome, the status texts or the download
 * state. The factory resolves asynchronously, so a test has to let pending promises run before it
 * can answer.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { EquationRecognitionClient } from "./EquationRecognitionClient.ts";
import { getRecognitionDownload } from "./RecognitionAssetsDownload.ts";
import { describeDownload } from "./RecognitionDownloadProgress.tsx";
import type { RecognitionDependencies, RecognitionWorkerMessage } from "./types.ts";

class FakeWorker {
  onmessage: (event: { data: unknown }) => void = () => {};
  request = { id: 0, mode: "" };
  isTerminated = false;
  postMessage = (request: FakeWorker["request"]) => {
    this.request = request;
  };
  terminate = () => {
    this.isTerminated = true;
  };
  /**
   * The answer carries the id of the last request unless the data brings its own, which lets a
   * test imitate a message from an earlier attempt.
   */
  answer(data: Partial<RecognitionWorkerMessage>) {
    this.onmessage({ data: { id: this.request.id, ...data } });
  }
}

let workers: FakeWorker[];
let dependencies: RecognitionDependencies;
const image = new Blob(["image"], { type: "image/png" });
/**
 * Advancing by 0 ms runs pending promise callbacks, so the code under test gets past its awaits
 * and posts its request.
 */
const settled = () => vi.advanceTimersByTimeAsync(0);
const lastWorker = () => workers.at(-1) as FakeWorker;

beforeEach(() => {
  vi.useFakeTimers();
  workers = [];
  // A fresh object also separates the tests from each other, because running downloads are looked
  // up by this object.
  dependencies = {
    supportsGpu: () => true,
    createWorker: async () => {
      const worker = new FakeWorker();
      workers.push(worker);
      return { worker: worker as unknown as Worker, baseUrl: "http://files/" };
    },
  };
});
afterEach(() => void vi.useRealTimers());

async function start() {
  const statuses: string[] = [];
  const client = new EquationRecognitionClient((text) => statuses.push(text), dependencies);
  // A rejection becomes its message, so tests can compare a plain string and a failure that comes
  // early counts as handled.
  const outcome = client.recognize(image).catch((error: Error) => error.message);
  await settled();
  return { client, outcome, statuses };
}

test("a GPU that fails is followed by one attempt on the CPU", async () => {
  const { outcome, statuses } = await start();
  lastWorker().answer({ type: "error", kind: "engine" });
  await settled();
  expect(workers.map(({ isTerminated }) => isTerminated)).toEqual([true, false]);
  expect(lastWorker().request.mode).toBe("cpu-fp32");
  expect(statuses.at(-1)).toBe("GPU acceleration is unavailable. Recognizing with the CPU…");
  // The second attempt has id 2, so this result with id 1 must be dropped even though it comes
  // through the current worker.
  lastWorker().answer({ id: 1, type: "result", latex: "of the first attempt" });
  lastWorker().answer({ type: "result", latex: "x", complete: true });
  expect(await outcome).toMatchObject({ latex: "x", backend: "CPU", usedCpuFallback: true });
});

test("an engine that fails on the CPU too ends the request", async () => {
  const { outcome } = await start();
  lastWorker().answer({ type: "error", kind: "engine" });
  await settled();
  lastWorker().answer({ type: "error", kind: "engine" });
  expect(await outcome).toMatch(/^Equation recognition could not run/);
  expect(lastWorker().isTerminated).toBe(true);
});

test("each phase has its time, which more of the same doesn't prolong", async () => {
  const { outcome } = await start();
  // The asset phase has 180 seconds from the start: 100 + 79 leaves one, and the progress message
  // in between must not restart it.
  await vi.advanceTimersByTimeAsync(100_000);
  lastWorker().answer({ type: "progress", phase: "assets", message: "Caching model" });
  await vi.advanceTimersByTimeAsync(79_000);
  expect(lastWorker().isTerminated).toBe(false);
  await vi.advanceTimersByTimeAsync(1_000);
  expect(await outcome).toMatch(/^Recognition files took too long to download/);

  await start();
  // Without a phase the message counts as inference, which has 90 seconds; on the GPU, running out
  // of them leads to the CPU.
  lastWorker().answer({ type: "progress", message: "Running" });
  await vi.advanceTimersByTimeAsync(90_000);
  expect(lastWorker().request.mode).toBe("cpu-fp32");
});

test("a client reads one image, and only some kinds", async () => {
  const { client, outcome } = await start();
  await expect(client.recognize(image)).rejects.toThrow("Start a new recognition request.");
  client.cancel();
  expect(await outcome).toBe("Cancelled");
  await expect(client.recognize(image)).rejects.toThrow("Start a new recognition request.");
  const other = new EquationRecognitionClient(() => {}, dependencies);
  const gif = new Blob([""], { type: "image/gif" });
  await expect(other.recognize(gif)).rejects.toThrow(/^Use a cropped PNG/);
});

test("the progress of a download never goes back", async () => {
  const download = getRecognitionDownload(dependencies);
  expect(getRecognitionDownload(dependencies)).toBe(download);
  const listener = vi.fn();
  download.subscribe(listener);
  await settled();
  const tell = (downloadProgress: number, loadedBytes?: number, totalBytes?: number) =>
    lastWorker().answer({ type: "progress", downloadProgress, loadedBytes, totalBytes });
  tell(0.5);
  expect(describeDownload(download.state)).toBe("Downloading… 50%");
  // The lower 0.2707 can't pull the progress back from 0.5, but the byte counts are new and are
  // taken over.
  tell(0.2707, 12_345_678, 45_600_000);
  expect(describeDownload(download.state)).toBe("Downloading 12.3 MB / 45.6 MB (50%)");
  const calls = listener.mock.calls.length;
  tell(0.1, 5, 45_600_000);
  expect(listener).toHaveBeenCalledTimes(calls);
  // Both values overshoot: 1.7 is cut to 1, and 99,000,000 bytes to the total told earlier.
  tell(1.7, 99_000_000);
  expect(download.state).toMatchObject({ progress: 1, loadedBytes: 45_600_000 });
  lastWorker().answer({ type: "prefetched" });
  await download.ready;
  expect(download.state.status).toBe("ready");
  expect(getRecognitionDownload(dependencies)).not.toBe(download);
});
