import { existsSync, type FSWatcher, rmSync, watch, writeFileSync } from "node:fs";
import { join } from "node:path";
import { lockFile } from "./fileLock.ts";
import { log } from "./log.ts";

export interface InstanceLock {
  /** Calls back whenever somebody starts the application again. */
  onSecondStart(raiseWindow: () => void): void;
  release(): void;
}

/**
 * One running application per user: two windows of one browser profile would write over each other.
 * When another application has the lock it is asked to raise its window.
 */
export function takeInstanceLock(folder: string): InstanceLock | undefined {
  const request = join(folder, "raise-window");
  const lock = lockFile(join(folder, "instance.lock"));
  if (!lock) {
    writeFileSync(request, "");
    return undefined;
  }
  rmSync(request, { force: true });
  let watcher: FSWatcher | undefined;
  return {
    onSecondStart(raiseWindow) {
      try {
        watcher = watch(folder, () => {
          if (!existsSync(request)) return;
          rmSync(request, { force: true });
          raiseWindow();
        });
      } catch (error) {
        log.warn("A second start won't raise the window: ", error);
      }
    },
    release() {
      watcher?.close();
      lock.release();
    },
  };
}
