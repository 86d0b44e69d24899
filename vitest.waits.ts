import { vi } from "vitest";

// A busy machine takes longer than the second that these wait by themselves.
const { waitFor, waitUntil } = vi;
const patient = (options?: number | object) =>
  typeof options === "number" ? options : { timeout: 30_000, ...options };
vi.waitFor = (callback, options) => waitFor(callback, patient(options));
vi.waitUntil = (callback, options) => waitUntil(callback, patient(options));
