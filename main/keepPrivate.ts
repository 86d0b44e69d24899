import { chmodSync, statSync } from "node:fs";
import { log } from "./log.ts";

/** Takes a file or folder away from the other users of the machine; its owner's rights stay. */
export function keepPrivate(path: string) {
  try {
    const { mode } = statSync(path);
    if (mode & 0o077) chmodSync(path, mode & 0o700);
  } catch (error) {
    log.warn("Others may be able to read this: ", path, error);
  }
}
