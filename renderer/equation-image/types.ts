// What the page and the recognition worker say to each other. The worker is a program that is
// downloaded, so what it sends is checked where it arrives.

type RecognitionMode = "webgpu-fp32" | "cpu-fp32";

/** One for each started worker. */
export type RecognitionRequest = {
  readonly id: number;
  readonly mode: RecognitionMode;
  /** Where the worker finds its own files. */
  readonly baseUrl: string;
  readonly prepareCpuFallback: true;
} & (
  | { readonly type: "recognize"; readonly blob: Blob }
  | { readonly type: "prefetch"; readonly assetSizes?: unknown }
);

export interface RecognitionWorkerMessage {
  readonly id: number;
  readonly type: "progress" | "error" | "result" | "prefetched";
  readonly message?: string;
  /** Of a progress: "assets" while files are fetched. */
  readonly phase?: string;
  readonly downloadProgress?: number;
  readonly loadedBytes?: number;
  readonly totalBytes?: number;
  /** Of an error: "engine" when the processor that was to compute can't. */
  readonly kind?: string;
  readonly latex?: string;
  readonly complete?: boolean;
  readonly warning?: string;
  readonly recognitionMs?: number;
}

export interface StartedWorker {
  readonly worker: Worker;
  readonly baseUrl: string;
  /** Of the manifest, for the worker; the page doesn't read them. */
  readonly assetSizes?: unknown;
}

/** What every recognition and download runs with. */
export interface RecognitionDependencies {
  createWorker(signal: AbortSignal): Promise<StartedWorker>;
  supportsGpu(): boolean;
}

export interface RecognitionResult {
  readonly latex: string;
  /** False when only a part of the equation could be read. */
  readonly complete: boolean;
  readonly warning?: string | undefined;
  readonly recognitionMs?: number | undefined;
  readonly backend: "GPU" | "CPU";
  readonly usedCpuFallback: boolean;
}

/** The part of an image that is looked at, as a rectangle that may be slanted and turned. */
export interface CropEdits {
  /** Clockwise, in degrees. */
  readonly rotation: number;
  /** How far the sides lean, in degrees. */
  readonly skew?: number | undefined;
  /** In fractions of the image, before it is slanted and turned. */
  readonly crop: {
    readonly x: number;
    readonly y: number;
    readonly width: number;
    readonly height: number;
  };
}
