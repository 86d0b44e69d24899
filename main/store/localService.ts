import type { LocalService } from "../types.ts";
import type { BackupAnalysis } from "./backupService.ts";

export interface LocalServiceOptions {
  /** Holds `database.sqlite`. */
  readonly dataFolder: string;
  readonly backupFolder: string;
  /**
   * False once a store was there (a data folder was chosen, or a backup was written): then a
   * missing file is an error and no empty store takes its place.
   */
  readonly mayCreateStore: boolean;
  readonly supportAddress: string;
  readonly appLogFolder: string;
  readonly serviceLogFolder: string;
  readonly getLastBackupTime: () => Date | undefined;
  readonly setBackupTimeNow: () => void;
}

export interface StoreService extends LocalService {
  /** Settles with the start; rejects with the `CriticalError` that every request gets then. */
  readonly started: Promise<void>;
  /** What the backup folder holds; nothing before the first look, two seconds after the start. */
  getBackupInfo(): BackupAnalysis | undefined;
  /**
   * Makes the folder hold the store: a store that is there already is taken as it is, else the
   * open one is copied. From then on nothing can be written here any more, so that no save is
   * lost between the copy and the relaunch that must follow. After a failure all is as before.
   */
  moveDataFolder(folder: string): Promise<void>;
}

/** Why no request can be answered: `send` rejects with it when the store could not start. */
export class CriticalError extends Error {
  override readonly name = "Local Service could not start";
  readonly isCritical = true;
}

/** Opens the store and answers requests; those that come earlier wait for it. */
export function startLocalService(_options: LocalServiceOptions): StoreService {
  throw new Error("not yet");
}
