import { randomUUID } from "node:crypto";
import {
  accessSync,
  closeSync,
  constants,
  existsSync,
  fsyncSync,
  openSync,
  realpathSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { dirname, join } from "node:path";
import { RequestError } from "./protocolResponse.ts";

/** Where a file is written until it is whole, and where it then goes. */
export function findPlaces(path: string): { readonly target: string; readonly temporary: string } {
  // A link stays one.
  const target = existsSync(path) ? realpathSync(path) : path;
  const folder = dirname(target);
  try {
    accessSync(folder, constants.W_OK);
  } catch {
    throw new RequestError(`Nothing can be written to ${folder}. Please choose another folder`);
  }
  // The file's own name may have no room for more letters.
  return { target, temporary: join(folder, `.tolvane-${randomUUID()}.tmp`) };
}

/** Writes a whole file or leaves the old one: after a crash or on a full disk it is never half of the
 * new text. Others can't read it unless `mode` lets them. */
export function writeFileSafely(path: string, data: string | Uint8Array, mode = 0o600) {
  const { target, temporary } = findPlaces(path);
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
