/*
 * Turns one image into LaTeX with a worker, trying the CPU once when the GPU fails or takes too
 * long. A request starts an attempt, which obtains a worker, posts the image and then waits for
 * messages, an error or its deadline. Callbacks are tied to their attempt, so those of a replaced
 * or finished one have no effect. Success, failure and cancelling all end in the same cleanup,
 * after which the client can't be used again.
 */
import { createCancellation, defaultRecognitionDependencies } from "./createRecognitionWorker.ts";
import type {
  RecognitionDependencies,
  RecognitionRequest,
  RecognitionResult,
  RecognitionWorkerMessage,
} from "./types.ts";

/** One run of the worker: on the GPU, or on the CPU, or there after the GPU had failed. */
interface Attempt {
  /**
   * A fallback attempt also runs on the CPU, so a failure there isn't retried.
   */
  readonly isCpu: boolean;
  readonly isFallback: boolean;
  phase?: string;
}

/**
 * An image of exactly 10,485,760 bytes is still accepted.
 */
export const largestRecognizable = 10 * 1024 * 1024;
const assetsLimit = 180_000;
const phaseLimit = 90_000;
const imageTypes = ["image/png", "image/jpeg", "image/webp"];

export const isRecognizable = ({ type }: Blob): boolean => imageTypes.includes(type);

/** Reads one image. A new image takes a new client. */
export class EquationRecognitionClient {
  /**
   * Shared by both attempts. It is aborted only when the client fails or is cancelled, when no
   * further attempt can follow.
   */
  private readonly controller = new AbortController();
  private readonly dependencies: RecognitionDependencies;
  private readonly progress: (text: string) => void;
  private image: Blob | undefined;
  private attempt: Attempt | undefined;
  private worker: Worker | undefined;
  private deadline: ReturnType<typeof setTimeout> | undefined;
  private requestId = 0;
  private finished = false;
  private settle:
    | { resolve(result: RecognitionResult): void; reject(error: unknown): void }
    | undefined;

  constructor(
    progress: (text: string) => void,
    dependencies: RecognitionDependencies = defaultRecognitionDependencies,
  ) {
    this.progress = progress;
    this.dependencies = dependencies;
  }

  async recognize(image: Blob): Promise<RecognitionResult> {
    // A pending request has its settle functions, and an ended one is marked finished; both refuse
    // a second call. An image refused below sets neither, so the client remains usable.
    if (this.finished || this.settle) throw new Error("Start a new recognition request.");
    if (!isRecognizable(image) || image.size > largestRecognizable) {
      throw new Error("Use a cropped PNG, JPEG or WebP image smaller than 10 MB.");
    }
    this.image = image;
    return new Promise((resolve, reject) => {
      this.settle = { resolve, reject };
      this.start({ isCpu: !this.dependencies.supportsGpu(), isFallback: false });
    });
  }

  /**
   * Has no effect once the request has ended. Called before any request, it uses the client up.
   */
  cancel(): void {
    if (!this.finished) this.fail(createCancellation());
  }

  private fail(error: unknown): void {
    // Must be read before the cleanup, which clears the field; otherwise the caller's promise
    // would stay pending.
    const { settle } = this;
    this.finish();
    // Also ends a download that is still under way.
    this.controller.abort();
    settle?.reject(error);
  }

  private finish(): void {
    this.finished = true;
    clearTimeout(this.deadline);
    this.worker?.terminate();
    this.worker = undefined;
    this.settle = undefined;
  }

  /**
   * Attempts are compared by identity, which works because each start receives a new object.
   */
  private isCurrent = (attempt: Attempt): boolean => !this.finished && this.attempt === attempt;

  private async start(attempt: Attempt): Promise<void> {
    const id = ++this.requestId;
    this.worker?.terminate();
    this.worker = undefined;
    this.attempt = attempt;
    this.progress(getFirstStatus(attempt));
    this.enterPhase(attempt, "assets");
    try {
      const { baseUrl, worker } = await this.dependencies.createWorker(this.controller.signal);
      // The request may have been cancelled or timed out during the wait. The cleanup couldn't
      // reach this worker yet, so it has to be ended here.
      if (!this.isCurrent(attempt)) {
        worker.terminate();
        return;
      }
      this.worker = worker;
      worker.onmessage = ({ data }: MessageEvent<RecognitionWorkerMessage>) => {
        if (this.isCurrent(attempt) && data?.id === id) this.handleMessage(attempt, data);
      };
      worker.onerror = (event) => {
        // Keeps the browser from also reporting the error as uncaught, since it is handled as an
        // engine failure.
        event.preventDefault();
        this.handleError(attempt, "engine");
      };
      const request: RecognitionRequest = {
        id,
        type: "recognize",
        mode: attempt.isCpu ? "cpu-fp32" : "webgpu-fp32",
        blob: this.image as Blob,
        baseUrl,
        prepareCpuFallback: true,
      };
      worker.postMessage(request);
    } catch (error) {
      // A failure to obtain the worker ends the request without a CPU attempt. After a
      // cancellation the promise is already rejected, so the error is dropped.
      if (this.isCurrent(attempt)) this.fail(toError(error));
    }
  }

  private handleMessage(attempt: Attempt, data: RecognitionWorkerMessage): void {
    const { kind, message = "", phase = "inference", type } = data;
    if (type === "progress") {
      this.enterPhase(attempt, phase);
      this.progress(getStatus(message));
    } else if (type === "error") {
      this.handleError(attempt, kind, message);
    } else if (type === "result") {
      const { settle } = this;
      this.finish();
      settle?.resolve({
        latex: String(data.latex ?? ""),
        complete: data.complete === true,
        warning: data.warning,
        recognitionMs: data.recognitionMs,
        backend: attempt.isCpu ? "CPU" : "GPU",
        usedCpuFallback: attempt.isFallback,
      });
    }
  }

  /**
   * Only engine failures lead to the CPU. Any other kind ends the request with the worker's own
   * message, on the GPU too.
   */
  private handleError(attempt: Attempt, kind: string | undefined, message = ""): void {
    if (!this.isCurrent(attempt)) return;
    if (kind !== "engine") this.fail(new Error(message));
    else if (!attempt.isCpu) this.start({ isCpu: true, isFallback: true });
    else {
      this.fail(
        new Error(
          "Equation recognition could not run in this browser. Try again or insert the image instead.",
        ),
      );
    }
  }

  /** Each phase has its own time; more of the same gets none on top. */
  private enterPhase(attempt: Attempt, phase: string): void {
    // Only the latest phase is compared: more asset messages at 100 seconds leave the deadline at
    // 180, while a return to assets after inference starts a new 180 seconds.
    if (phase === attempt.phase) return;
    attempt.phase = phase;
    clearTimeout(this.deadline);
    this.deadline = setTimeout(
      () => this.isCurrent(attempt) && this.handleTimeout(attempt),
      phase === "assets" ? assetsLimit : phaseLimit,
    );
  }

  /**
   * A slow download ends the request in either mode; a slow later phase on the GPU still gets its
   * CPU attempt.
   */
  private handleTimeout(attempt: Attempt): void {
    if (attempt.phase === "assets") this.fail(new Error(downloadTooSlow));
    else if (!attempt.isCpu) this.start({ isCpu: true, isFallback: true });
    else {
      this.fail(
        new Error("Recognition took too long. Try a smaller image or insert it as an image."),
      );
    }
  }
}

export const downloadTooSlow =
  "Recognition files took too long to download. Reconnect and try again.";

export const toError = (error: unknown): Error =>
  error instanceof Error ? error : new Error(String(error));

function getFirstStatus({ isCpu, isFallback }: Attempt): string {
  if (isFallback) return "GPU acceleration is unavailable. Recognizing with the CPU…";
  return isCpu ? "Recognizing on this device…" : "Preparing recognition on this device…";
}

/**
 * The worker's messages are matched by their beginning: "Caching model" reports a download, while
 * an empty or unknown text reports recognition.
 */
function getStatus(message: string): string {
  if (message.startsWith("Caching ")) return "Downloading recognition files for offline use…";
  return message.startsWith("Creating ") ? "Preparing recognition…" : "Recognizing equation…";
}
