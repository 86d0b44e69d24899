import { closeSync, fsyncSync, openSync, renameSync, rmSync, writeFileSync } from "node:fs";

/** Writes a whole file or leaves the old one: after a crash or on a full disk it is never half of the
 * new text. Others can't read it unless `mode` lets them. */
export function writeFileSafely(path: string, data: string | Uint8Array, mode = 0o600) {
  const temporary = `${path}.${process.pid}.tmp`;
  try {
    const file = openSync(temporary, "w", mode);
    try {
      writeFileSync(file, data);
      fsyncSync(file);
    } finally {
      closeSync(file);
    }
    renameSync(temporary, path);
  } catch (error) {
    rmSync(temporary, { force: true });
    throw error;
  }
}
