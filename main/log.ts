// The host's one log file. Lines are written at once, so that the last ones before a crash are
// there; what documents hold and the window's secret never get in.
import { appendFileSync, mkdirSync, renameSync, statSync } from "node:fs";
import { dirname } from "node:path";
import { inspect } from "node:util";

type Level = "info" | "verbose" | "warn" | "error";

const largestFile = 5_000_000;

let filePath: string | undefined;

export const log = {
  info: (...parts: unknown[]) => write("info", parts),
  verbose: (...parts: unknown[]) => write("verbose", parts),
  warn: (...parts: unknown[]) => write("warn", parts),
  error: (...parts: unknown[]) => write("error", parts),
};

/** Until a file is open (in unit tests, for one) lines go nowhere. */
export function openLogFile(path: string) {
  mkdirSync(dirname(path), { recursive: true });
  if ((statSync(path, { throwIfNoEntry: false })?.size ?? 0) > largestFile) {
    renameSync(path, `${path}.old`);
  }
  filePath = path;
}

function write(level: Level, parts: unknown[]) {
  if (!filePath) return;
  const text = parts.map((part) => (typeof part === "string" ? part : inspect(part))).join(" ");
  try {
    appendFileSync(filePath, `${new Date().toISOString()} ${level} ${text}\n`);
  } catch {
    // A full disk must not stop the work that is being logged.
  }
}
