import { logService } from "./logService.ts";

/** A message to the worker. */
export interface WorkerRpcRequest<Payload> {
  readonly id: string;
  readonly data: Payload;
}

/** A message from the worker: the answer to the request of that id, or news for everybody under the
 * id "all". */
export interface WorkerRpcAnswer<Answer> {
  readonly id: string;
  readonly data?: Answer;
  readonly errorMsg?: string | undefined;
}

/** "running": a newer payload took the place of one that was still waiting; whoever asked for that
 * one gets the answer. */
export type WorkerRpcResult<Answer> =
  | { readonly status: "result"; readonly data: Answer }
  | { readonly status: "running"; readonly data: null };

export interface WorkerRpcListeners<Answer> {
  onUnresolvedIdMsg?(data: Answer): void;
  onAllMsg?(data: Answer): void;
  onWorkerError?(): void;
}

type WorkerPort = Pick<Worker, "postMessage" | "terminate" | "onmessage" | "onerror">;

interface Call<Payload, Answer> {
  payload: Payload;
  readonly timeLimit: number | undefined;
  readonly resolve: (result: WorkerRpcResult<Answer>) => void;
  readonly reject: (reason: Error) => void;
  timer?: ReturnType<typeof setTimeout> | undefined;
}

const startDelay = 2000;

/**
 * Asks one background worker. Callers name what they ask for by an id of their own, such as one
 * plot. For each id one request runs and at most one waits, so that a burst of requests costs two
 * runs: the first and the newest.
 */
export class WorkerRpcClient<Payload, Answer> {
  private readonly createWorker: () => WorkerPort;
  private readonly listeners: WorkerRpcListeners<Answer>;
  private readonly running = new Map<string, Call<Payload, Answer>>();
  private readonly waiting = new Map<string, Call<Payload, Answer>>();
  /** How many answers are still to come that nobody waits for; later requests may reuse the id. */
  private readonly abandoned = new Map<string, number>();
  private readonly delayedStart: ReturnType<typeof setTimeout>;
  private worker: WorkerPort | undefined;
  private hasFailed = false;

  constructor(createWorker: () => WorkerPort, listeners: WorkerRpcListeners<Answer> = {}) {
    this.createWorker = createWorker;
    this.listeners = listeners;
    this.delayedStart = setTimeout(() => this.initWorker(), startDelay);
  }

  /** With a time limit in milliseconds, a request that takes longer fails and the worker is
   * started anew. */
  request(payload: Payload, id: string, timeLimit?: number): Promise<WorkerRpcResult<Answer>> {
    return new Promise((resolve, reject) => {
      this.initWorker();
      const waiting = this.waiting.get(id);
      if (this.hasFailed) {
        reject(new Error("Worker unable to load"));
      } else if (waiting) {
        waiting.payload = payload;
        resolve({ status: "running", data: null });
      } else {
        this.waiting.set(id, { payload, timeLimit, resolve, reject });
        if (!this.running.has(id)) this.runWaiting(id);
      }
    });
  }

  requestAndIgnore(payload: Payload): void {
    this.initWorker();
    this.worker?.postMessage({ id: `rdi-${Math.random()}`, data: payload });
  }

  /** Forgets every request; their promises stay open. */
  clearAllCall(): void {
    for (const [id, call] of this.running) {
      clearTimeout(call.timer);
      this.abandoned.set(id, (this.abandoned.get(id) ?? 0) + 1);
    }
    this.running.clear();
    this.waiting.clear();
  }

  /** The client is of no use afterwards. */
  terminate(): void {
    this.stop(new Error("Worker terminated"));
  }

  private initWorker(): void {
    if (this.worker || this.hasFailed) return;
    try {
      const worker = this.createWorker();
      worker.onmessage = ({ data }) => this.resolve(data);
      worker.onerror = (event) => this.fail(event);
      this.worker = worker;
    } catch (error) {
      this.fail(error);
    }
  }

  private resolve({ id, data, errorMsg }: WorkerRpcAnswer<Answer>): void {
    if (id === "all") {
      this.listeners.onAllMsg?.(data as Answer);
      return;
    }
    const abandoned = this.abandoned.get(id) ?? 0;
    const call = abandoned > 0 ? undefined : this.running.get(id);
    if (abandoned > 0) this.abandoned.set(id, abandoned - 1);
    if (!call) {
      if (!errorMsg) this.listeners.onUnresolvedIdMsg?.(data as Answer);
      return;
    }
    if (errorMsg) call.reject(new Error(errorMsg));
    else call.resolve({ status: "result", data: data as Answer });
    this.finish(id, call);
  }

  private finish(id: string, call: Call<Payload, Answer>): void {
    clearTimeout(call.timer);
    this.running.delete(id);
    this.runWaiting(id);
  }

  private runWaiting(id: string): void {
    const call = this.waiting.get(id);
    if (!call) return;
    this.waiting.delete(id);
    this.running.set(id, call);
    this.post(id, call);
  }

  private post(id: string, call: Call<Payload, Answer>): void {
    clearTimeout(call.timer);
    if (call.timeLimit !== undefined) {
      call.timer = setTimeout(() => this.restartWithout(id, call), call.timeLimit);
    }
    try {
      this.worker?.postMessage({ id, data: call.payload } satisfies WorkerRpcRequest<Payload>);
    } catch (error) {
      // A payload that cannot be sent, such as one with a function in it.
      call.reject(error as Error);
      this.finish(id, call);
    }
  }

  /** Only a new worker ends a run that takes too long; the other requests start again in it. */
  private restartWithout(id: string, call: Call<Payload, Answer>): void {
    this.worker?.terminate();
    this.worker = undefined;
    this.abandoned.clear();
    this.initWorker();
    for (const [otherId, other] of [...this.running]) if (other !== call) this.post(otherId, other);
    call.reject(new Error("Worker timed out"));
    this.finish(id, call);
  }

  private fail(reason: unknown): void {
    logService.error(reason);
    this.stop(new Error("Worker unable to load"));
    this.listeners.onWorkerError?.();
  }

  private stop(reason: Error): void {
    this.hasFailed = true;
    clearTimeout(this.delayedStart);
    this.worker?.terminate();
    const calls = [...this.running.values(), ...this.waiting.values()];
    this.running.clear();
    this.waiting.clear();
    for (const call of calls) {
      clearTimeout(call.timer);
      call.reject(reason);
    }
  }
}
