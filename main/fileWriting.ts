import {
  closeSync,
  existsSync,
  fsyncSync,
  openSync,
  realpathSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { dirname, join } from "node:path";

/** Writes a whole file or leaves the old one: after a crash or on a full disk it is never half of the
 * new text. Others can't read it unless `mode` lets them. */
export function writeFileSafely(path: string, data: string | Uint8Array, mode = 0o600) {
  // A link stays one.
  const target = existsSync(path) ? realpathSync(path) : path;
  // The file's own name may have no room for more letters.
  const temporary = join(dirname(target), `.tolvane-${process.pid}.tmp`);
  try {
    const file = openSync(temporary, "w", mode);
    try {
      writeFileSync(file, data);
      fsyncSync(file);
    } finally {
      closeSync(file);
    }
    renameSync(temporary, target);
  } catch (error) {
    rmSync(temporary, { force: true });
    throw error;
  }
}
