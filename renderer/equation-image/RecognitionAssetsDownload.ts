/*
 * Prefetches the recognition files through a worker and publishes the progress to listeners. An
 * instance starts on construction, turns worker messages into state records and ends once, by
 * success, error or timeout. Ending stops the worker, publishes the last state and then settles
 * the promise. Callers share an instance per dependencies object while it is downloading.
 */
import { defaultRecognitionDependencies } from "./createRecognitionWorker.ts";
import { downloadTooSlow, toError } from "./EquationRecognitionClient.ts";
import type {
  RecognitionDependencies,
  RecognitionRequest,
  RecognitionWorkerMessage,
} from "./types.ts";

export interface RecognitionDownloadState {
  readonly status: "downloading" | "ready" | "error";
  readonly message: string;
  /** From 0 to 1. Neither this nor the bytes ever go back. */
  readonly progress?: number | undefined;
  readonly loadedBytes?: number | undefined;
  readonly totalBytes?: number | undefined;
}

type Listener = (state: RecognitionDownloadState) => void;

/**
 * Covers the whole download, including the wait for the worker; progress doesn't extend it.
 */
const timeLimit = 180_000;

/** Has a worker fetch its files ahead of the first recognition, and tells how far it is. */
export class RecognitionAssetsDownload {
  /**
   * Records are replaced and not modified, so comparing references is enough to detect a change.
   */
  private current: RecognitionDownloadState = { status: "downloading", message: "Downloading…" };
  private readonly listeners = new Set<Listener>();
  private readonly controller = new AbortController();
  private readonly timer: ReturnType<typeof setTimeout>;
  private worker: Worker | undefined;
  private finished = false;
  /**
   * Must stand before the promise below: its executor runs at once and replaces these
   * placeholders. In the opposite order this initializer would overwrite the real functions.
   */
  private settle = { resolve: () => {}, reject: (_error: Error) => {} };
  readonly ready = new Promise<void>((resolve, reject) => {
    this.settle = { resolve, reject };
  });

  constructor(dependencies: RecognitionDependencies = defaultRecognitionDependencies) {
    // Nobody may be waiting when it fails.
    this.ready.catch(() => {});
    this.timer = setTimeout(() => this.finish(new Error(downloadTooSlow)), timeLimit);
    this.start(dependencies).catch((error) => this.finish(toError(error)));
  }

  get state(): RecognitionDownloadState {
    return this.current;
  }

  /**
   * The listener is called with the current state before this returns, so a late subscriber also
   * learns the outcome. The returned function removes it.
   */
  subscribe(listener: Listener): () => void {
    this.listeners.add(listener);
    listener(this.current);
    return () => void this.listeners.delete(listener);
  }

  private async start(dependencies: RecognitionDependencies): Promise<void> {
    const { assetSizes, baseUrl, worker } = await dependencies.createWorker(this.controller.signal);
    // The time limit may have passed while the worker was being made, and the cleanup then had no
    // worker to end.
    if (this.finished) {
      worker.terminate();
      return;
    }
    this.worker = worker;
    worker.onmessage = ({ data }: MessageEvent<RecognitionWorkerMessage>) => {
      // An instance sends a single request, so its id can be fixed.
      if (!this.finished && data?.id === 1) this.handleMessage(data);
    };
    worker.onerror = (event) => {
      event.preventDefault();
      this.finish(new Error("Recognition files could not be prepared. Try recognition again."));
    };
    const request: RecognitionRequest = {
      id: 1,
      type: "prefetch",
      mode: dependencies.supportsGpu() ? "webgpu-fp32" : "cpu-fp32",
      baseUrl,
      prepareCpuFallback: true,
      ...(assetSizes !== undefined && { assetSizes }),
    };
    worker.postMessage(request);
  }

  private handleMessage(data: RecognitionWorkerMessage): void {
    if (data.type === "prefetched") this.finish();
    else if (data.type === "error") {
      // Here an empty message also gives way to the general text.
      this.finish(new Error(data.message || "Recognition files could not be downloaded."));
    } else if (data.type === "progress" && Number.isFinite(data.downloadProgress)) {
      const next = advance(this.current, data);
      // Listeners aren't called for a message that adds nothing.
      if (next !== this.current) this.change(next);
    }
  }

  private change(state: RecognitionDownloadState): void {
    this.current = state;
    for (const listener of this.listeners) listener(state);
  }

  private finish(error?: Error): void {
    // The first ending wins. Aborting below, for example, can make the start reject and lead here
    // again.
    if (this.finished) return;
    this.finished = true;
    clearTimeout(this.timer);
    this.worker?.terminate();
    if (!error) {
      // The state changes before the promise resolves, so whoever awaits it finds the status
      // ready.
      this.change({
        status: "ready",
        message: "Equation recognition files are ready for offline use.",
      });
      this.settle.resolve();
      return;
    }
    this.controller.abort();
    // Listeners get a general text, while the promise is rejected with the specific error.
    this.change({ status: "error", message: "Download failed. Try recognition again." });
    this.settle.reject(error);
  }
}

/**
 * Ended downloads stay here until the next request for the same dependencies replaces them, so a
 * failure can be tried again.
 */
const recognitionDownloads = new Map<RecognitionDependencies, RecognitionAssetsDownload>();

/** The one under way, else a new one. */
export function getRecognitionDownload(
  dependencies: RecognitionDependencies = defaultRecognitionDependencies,
): RecognitionAssetsDownload {
  const known = recognitionDownloads.get(dependencies);
  if (known?.state.status === "downloading") return known;
  const download = new RecognitionAssetsDownload(dependencies);
  recognitionDownloads.set(dependencies, download);
  return download;
}

/** The same record when the message says nothing new. */
function advance(
  state: RecognitionDownloadState,
  message: RecognitionWorkerMessage,
): RecognitionDownloadState {
  // Cut to the range from 0 to 1: 1.7 becomes 1 and -0.2 becomes 0.
  const told = Math.max(0, Math.min(message.downloadProgress ?? 0, 1));
  const progress = Math.max(state.progress ?? 0, told);
  const totalBytes = isCount(message.totalBytes, 1) ? message.totalBytes : state.totalBytes;
  const loaded = isCount(message.loadedBytes, 0) ? message.loadedBytes : undefined;
  // Stays undefined until a count has been told, so that no "0.0 MB" is invented. After that the
  // larger count is kept, up to the total: 12,345,678 followed by 5 stays 12,345,678.
  const loadedBytes =
    loaded === undefined && state.loadedBytes === undefined
      ? undefined
      : Math.min(
          totalBytes ?? Number.POSITIVE_INFINITY,
          Math.max(state.loadedBytes ?? 0, loaded ?? 0),
        );
  const isSame =
    progress === state.progress &&
    totalBytes === state.totalBytes &&
    loadedBytes === state.loadedBytes;
  return isSame ? state : { ...state, progress, loadedBytes, totalBytes };
}

/**
 * Number.isFinite doesn't convert, so numeric strings, NaN and missing values are refused.
 */
const isCount = (value: unknown, least: number): value is number =>
  Number.isFinite(value) && (value as number) >= least;
