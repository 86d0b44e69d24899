/*
 * Obtains the recognition program and starts it as a module worker. The settings give the base
 * address and the expected digest, the manifest names the script, and the script runs only when
 * its SHA-256 matches. The manifest is sought on the network first and the script in the cache
 * first, so a start without a connection works once both are stored. Whoever receives the worker
 * must terminate it, which also releases its object URL.
 */
import { recognitionSettings } from "./recognitionSettings.ts";
import type { RecognitionDependencies, StartedWorker } from "./types.ts";

interface RecognitionManifest {
  readonly version: 1;
  readonly worker: string;
  readonly sizes?: unknown;
}

const cacheName = "tolvane-equation-ocr-code-v1";

export const notSetUp = "Converting images to equations isn't set up on this machine.";

/**
 * Starts the program that reads equations. It is downloaded, and runs only when it is byte for byte
 * the one that the application's settings name, whether it came just now or lies in the cache.
 */
async function createRecognitionWorker(signal: AbortSignal): Promise<StartedWorker> {
  if (!("caches" in globalThis) || !("Worker" in globalThis)) {
    throw new Error(
      "Local equation recognition is unavailable in this browser. You can insert the image instead.",
    );
  }
  const settings = await recognitionSettings.load();
  if (!settings) throw new Error(notSetUp);
  const { baseUrl, workerDigest } = settings;
  const cache = await caches.open(cacheName);
  const manifest = await loadManifest(cache, new URL("manifest.json", baseUrl).href, signal);
  const address = new URL(manifest.worker, baseUrl).href;
  const script = await loadScript(cache, address, workerDigest, signal);
  // Cache reads and hashing don't take the signal, so a cancellation during them is noticed only
  // here.
  if (signal.aborted) throw createCancellation();
  return { worker: startWorker(script), baseUrl, assetSizes: manifest.sizes };
}

export const createCancellation = () => new DOMException("Cancelled", "AbortError");

/** One set for the page's life: running downloads are found by it. */
export const defaultRecognitionDependencies: RecognitionDependencies = {
  createWorker: createRecognitionWorker,
  // Tells only that the browser has the WebGPU interface; a usable adapter may still be missing.
  supportsGpu: () => "gpu" in navigator,
};

async function loadManifest(
  cache: Cache,
  address: string,
  signal: AbortSignal,
): Promise<RecognitionManifest> {
  try {
    // The mode "no-cache" makes the browser ask the server before it reuses its HTTP copy.
    const response = await fetch(address, { signal, cache: "no-cache" });
    if (!response.ok) throw new Error(`The manifest has status ${response.status}.`);
    // A body can be read only once, so the clone is parsed and the original is left for the cache.
    const manifest: unknown = await response.clone().json();
    if (!isManifest(manifest)) throw new Error("The manifest is of another version.");
    // Stored after the check, so an unsuitable answer can't replace a usable copy.
    await cache.put(address, response);
    return manifest;
  } catch (error) {
    // A cancellation must not go on with the stored copy. Other failures, a bad status or wrong
    // version included, do.
    if (signal.aborted) throw error;
  }
  const stored = await cache.match(address);
  if (!stored) {
    throw new Error(
      "Recognition files could not be loaded. Connect to the internet and try again.",
    );
  }
  const manifest: unknown = await stored.json().catch(() => undefined);
  if (isManifest(manifest)) return manifest;
  throw new Error("Recognition files need to be updated. Please reconnect and try again.");
}

/**
 * The pattern admits a bare file name with 16 lowercase hex digits, so a path such as
 * "../other.mjs" or a full address is refused.
 */
function isManifest(value: unknown): value is RecognitionManifest {
  const { version, worker } = (value ?? {}) as Partial<Record<keyof RecognitionManifest, unknown>>;
  return (
    version === 1 &&
    typeof worker === "string" &&
    /^recognition-worker-[0-9a-f]{16}\.mjs$/.test(worker)
  );
}

async function loadScript(
  cache: Cache,
  address: string,
  digest: string,
  signal: AbortSignal,
): Promise<ArrayBuffer> {
  const stored = await cache.match(address);
  if (stored) {
    const script = await stored.arrayBuffer();
    if ((await computeDigest(script)) === digest) return script;
    // A stored script with another digest, as after a change of settings, is dropped and fetched
    // anew.
    await cache.delete(address);
  }
  const response = await fetch(address, { signal });
  // A server may answer an address that it doesn't know with a page.
  if (!response.ok || response.headers.get("content-type")?.includes("text/html")) {
    throw new Error("Recognition files could not be loaded. Please try again later.");
  }
  // Cloned before the body is read; afterwards cloning would throw.
  const kept = response.clone();
  const script = await response.arrayBuffer();
  if ((await computeDigest(script)) !== digest) {
    throw new Error(
      "The recognition program is not the one that this application trusts, so it was not started.",
    );
  }
  await cache.put(address, kept);
  return script;
}

async function computeDigest(data: ArrayBuffer): Promise<string> {
  const bytes = new Uint8Array(await crypto.subtle.digest("SHA-256", data));
  // Padding keeps two digits per byte: 10 becomes "0a". The result is lowercase, and so must the
  // digest in the settings be.
  return [...bytes].map((byte) => byte.toString(16).padStart(2, "0")).join("");
}

function startWorker(script: ArrayBuffer): Worker {
  // The worker runs from the very bytes that were hashed; loading the address again could bring
  // others.
  const address = URL.createObjectURL(new Blob([script], { type: "text/javascript" }));
  const release = () => URL.revokeObjectURL(address);
  try {
    const worker = new Worker(address, { type: "module" });
    const terminate = worker.terminate.bind(worker);
    // Replaced on this one worker, so that callers release the URL without knowing of it. The
    // native method is bound because it needs its worker as receiver.
    worker.terminate = () => {
      terminate();
      release();
    };
    return worker;
  } catch (error) {
    release();
    throw error;
  }
}
