/*
 * Runs computer algebra in a worker and turns its messages into promises. init() or the first run
 * after a stop leads to start(), which creates the worker, sends the context once the worker is
 * ready and resolves when the context is accepted. Runs and raw code then wait in two queues that
 * handleAnswer() empties from the front. stop() is the common end for failures and interruptions:
 * it resets the state and answers everybody who waits, so that the next call can start afresh.
 */
import type {
  CasBlocks,
  CasContext,
  CasRawResult,
  CasRequest,
  CasWorkerAnswer,
  CasWorkerRequest,
} from "./types.ts";

type ProgressCallback = (loaded: number, total: number) => void;
type WorkerPort = Pick<Worker, "postMessage" | "terminate" | "onmessage" | "onerror">;

interface PendingRun {
  readonly resolve: (blocks: CasBlocks) => void;
  readonly reject: (error: Error) => void;
}

/** Asks the computer algebra worker. Its answers carry no id but keep the order of the questions, so
 * whoever has waited longest gets the next one. */
export class CasEngineClient {
  /** Gets the generated program and what it printed, of every run. */
  onRunLog: ((log: string) => void) | undefined;

  private readonly createWorker: () => WorkerPort;
  private worker: WorkerPort | undefined;
  /**
   * Kept when the worker stops, since a run restarts it without being given a context.
   */
  private context: CasContext | undefined;
  private initPromise: Promise<void> | undefined;
  private initialized = false;
  /**
   * Survives a stop, so earlier callers hear about the next start as well. As a set it calls the
   * same function once, however often it was passed.
   */
  private readonly progressCallbacks = new Set<ProgressCallback>();
  private lastProgress: readonly [loaded: number, total: number] = [0, 2];
  private pendingRuns: PendingRun[] = [];
  private pendingRawRuns: ((result: CasRawResult) => void)[] = [];

  constructor(createWorker: () => WorkerPort) {
    this.createWorker = createWorker;
  }

  get isInitialized(): boolean {
    return this.initialized;
  }

  /** Starts the worker at the first call; later ones share that start and its context. */
  init(context: CasContext, onProgress: ProgressCallback): Promise<void> {
    this.addProgressCallback(onProgress);
    if (this.initialized) this.notifyProgress(2, 2);
    // Ignored while a start is under way or done; a different context takes effect only after a
    // stop.
    if (!this.initPromise) this.context = context;
    return this.start(context);
  }

  /** Fails with a message for the user. */
  async run(action: CasRequest): Promise<CasBlocks> {
    const worker = await this.getWorker();
    return new Promise((resolve, reject) => {
      // Queueing and posting must stay together without an await between them, or the queue could
      // get out of step with the order of the messages.
      this.pendingRuns.push({ resolve, reject });
      worker.postMessage({ type: "run-request", action } satisfies CasWorkerRequest);
    });
  }

  /** Never fails: Python's complaints are its answer, too. */
  async runRawCode(code: string, dump: boolean): Promise<CasRawResult> {
    try {
      const worker = await this.getWorker();
      return await new Promise((resolve) => {
        this.pendingRawRuns.push(resolve);
        worker.postMessage({ type: "run-raw-request", code, dump } satisfies CasWorkerRequest);
      });
    } catch (error) {
      // A failed start takes the same shape as the answer that stop() gives to waiting raw runs.
      return [(error as Error).message, undefined];
    }
  }

  /** Python can't be interrupted, so it ends, and whoever waits fails with the message. */
  interrupt(message: string): void {
    // A start still under way isn't interrupted.
    if (this.initialized) this.stop(new Error(message));
  }

  /** After Python has died, the next run starts it anew. */
  private async getWorker(): Promise<WorkerPort> {
    // Without an earlier init() there is no context, and the check below throws.
    if (this.context) await this.start(this.context);
    if (!this.worker) throw new Error(startFailure);
    return this.worker;
  }

  private start(context: CasContext): Promise<void> {
    // Calls during or after a start share this promise. stop() clears it, which is what lets a
    // later call create a new worker.
    this.initPromise ??= new Promise((resolve, reject) => {
      const worker = this.createWorker();
      this.worker = worker;
      // After the start has succeeded, reject() has no effect any more, but stop() still fails the
      // waiting runs.
      const fail = (error: Error) => {
        this.stop(error);
        reject(error);
      };
      worker.onmessage = ({ data }: MessageEvent<CasWorkerAnswer>) => {
        if (data.type === "init-done-response") {
          worker.postMessage({ type: "set-ctx-request", ctx: context } satisfies CasWorkerRequest);
        } else if (data.type === "init-error-response") {
          fail(new Error(data.message || startFailure));
        } else if (data.type === "init-ctx-done-response") {
          this.initialized = true;
          // Reports the last known total as reached: after [1, 2] the callbacks get (2, 2).
          this.notifyProgress(this.lastProgress[1], this.lastProgress[1]);
          resolve();
        } else this.handleAnswer(data);
      };
      worker.onerror = (event) => {
        console.error(event);
        fail(new Error(startFailure));
      };
    });
    return this.initPromise;
  }

  private handleAnswer(answer: CasWorkerAnswer) {
    switch (answer.type) {
      case "init-progress-response":
        this.notifyProgress(answer.loaded, answer.total);
        break;
      case "run-log-response":
        this.onRunLog?.(answer.log);
        break;
      case "run-response":
        this.pendingRuns.shift()?.resolve(answer.blocks);
        break;
      case "run-response-error":
        this.pendingRuns.shift()?.reject(new Error(answer.message || "CAS operation failed"));
        break;
      case "run-raw-command-response":
        this.pendingRawRuns.shift()?.(answer.message);
        break;
    }
  }

  private stop(error: Error) {
    this.worker?.terminate();
    this.worker = undefined;
    this.initPromise = undefined;
    this.initialized = false;
    this.lastProgress = [0, 2];
    // splice(0) empties the queue as well, so no old entry can take an answer from the next
    // worker.
    for (const { reject } of this.pendingRuns.splice(0)) reject(error);
    for (const resolve of this.pendingRawRuns.splice(0)) resolve([error.message, undefined]);
  }

  private addProgressCallback(onProgress: ProgressCallback) {
    this.progressCallbacks.add(onProgress);
    onProgress(...this.lastProgress);
  }

  private notifyProgress(loaded: number, total: number) {
    this.lastProgress = [loaded, total];
    for (const onProgress of this.progressCallbacks) onProgress(loaded, total);
  }
}

/**
 * Read only when a method runs, by which time the module has been evaluated, so it may stand below
 * the class.
 */
const startFailure = "Could not initialize CAS worker";

/** The page's one engine. */
export const casEngine = new CasEngineClient(
  () =>
    new Worker(new URL("../../workers/cas-sympy-module-worker.ts", import.meta.url), {
      type: "module",
    }),
);
