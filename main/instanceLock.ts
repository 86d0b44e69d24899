import { existsSync, type FSWatcher, rmSync, watch, writeFileSync } from "node:fs";
import { join } from "node:path";
import Database from "better-sqlite3";
import { log } from "./log.ts";

export interface InstanceLock {
  /** Calls back whenever somebody starts the application again. */
  onSecondStart(raiseWindow: () => void): void;
  release(): void;
}

/**
 * One running application per user: two hosts over one store, or two windows of one browser
 * profile, would write over each other. An exclusive lock on a small SQLite file says who is
 * first; the system drops it with the process, so a crash leaves nothing to clean up.
 * When another application has the lock it is asked to raise its window.
 */
export function takeInstanceLock(folder: string): InstanceLock | undefined {
  const request = join(folder, "raise-window");
  const database = new Database(join(folder, "instance.lock"), { timeout: 0 });
  try {
    // The lock needs no journal file, which a full disk would refuse.
    database.pragma("journal_mode = MEMORY");
    database.exec("BEGIN EXCLUSIVE");
  } catch (error) {
    database.close();
    if ((error as { code?: string }).code !== "SQLITE_BUSY") throw error;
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
      database.close();
    },
  };
}
