import { log } from "../log.ts";
import type { LocalService } from "../types.ts";
import { addArchiveRoutes } from "./archiveRoutes.ts";
import { type BackupAnalysis, type BackupOptions, BackupService } from "./backupService.ts";
import { newerStoreMessage } from "./databaseFile.ts";
import { clearUnfinishedMove, moveDataFolder } from "./dataFolderMove.ts";
import { LocalDb } from "./localDb.ts";
import { LocalRequestRouter } from "./localRequestRouter.ts";
import { MaintainService } from "./maintainService.ts";
import { toStoreError } from "./storeError.ts";
import { addStoreRoutes } from "./storeRoutes.ts";
import { addTreeRoutes } from "./treeRoutes.ts";

export interface LocalServiceOptions extends BackupOptions {
  /** Holds `database.sqlite`. */
  readonly dataFolder: string;
  /**
   * False once a store was there (a data folder was chosen, or a backup was written): then a
   * missing file is an error and no empty store takes its place.
   */
  readonly mayCreateStore: boolean;
  readonly supportAddress: string;
  readonly appLogFolder: string;
  readonly serviceLogFolder: string;
}

export interface StoreService extends LocalService {
  /** Settles with the start; rejects with the `CriticalError` that every request gets then. */
  readonly started: Promise<void>;
  /** What the backup folder holds; nothing before the first look, two seconds after the start. */
  getBackupInfo(): Promise<BackupAnalysis | undefined>;
  /**
   * Makes the folder hold the store: a store that is there already is taken as it is, else the
   * open one is copied. From then on nothing can be written here any more, so that no save is
   * lost between the copy and the relaunch that must follow. After a failure all is as before.
   */
  moveDataFolder(folder: string): Promise<void>;
}

/** Why no request can be answered: `send` rejects with it when the store could not start. */
class CriticalError extends Error {
  override readonly name = "Local Service could not start";
  readonly isCritical = true;
}

interface RunningStore {
  readonly db: LocalDb;
  readonly router: LocalRequestRouter;
  readonly maintainService: MaintainService;
  readonly backupService: BackupService;
}

/** How soon after a failure the store is tried again: a locked one holds the host up for a while. */
const retryInterval = 3000;

/** Opens the store and answers requests; those that come earlier wait for it. */
export function startLocalService(options: LocalServiceOptions): StoreService {
  let failedAt = 0;
  const open = () => {
    const opening = openStore(options);
    // Whoever sends a request hears of a failed start; nobody has to wait for it.
    opening.catch(() => {
      failedAt = Date.now();
    });
    return opening;
  };
  let running = open();
  const started = running.then(() => {});
  started.catch(() => {});

  /** Another program may have let go of the file meanwhile, or its disk may be there again. */
  async function getStore(): Promise<RunningStore> {
    const current = running;
    try {
      return await current;
    } catch (error) {
      if (running === current) {
        if (Date.now() - failedAt < retryInterval) throw error;
        running = open();
      }
      return running;
    }
  }

  return {
    started,
    send: async (request) => (await getStore()).router.messageRequest(request),

    getBackupInfo: () =>
      running.then(
        (store) => store.backupService.lastAnalyzeInfo,
        () => undefined,
      ),

    async moveDataFolder(folder) {
      await moveDataFolder((await getStore()).db, options.dataFolder, folder);
      options.setBackupTimeNow();
    },

    async close() {
      const store = await running.catch(() => undefined);
      if (!store) return;
      store.backupService.kill();
      store.maintainService.stop();
      await store.db.close().catch((error) => log.error("Error on closing DB: ", error));
    },
  };
}

async function openStore(options: LocalServiceOptions): Promise<RunningStore> {
  log.info("platform: ", process.platform);
  log.info("db location:", options.dataFolder);
  try {
    const db = LocalDb.open(options.dataFolder, options.mayCreateStore);
    clearUnfinishedMove(db);
    const router = new LocalRequestRouter(db);
    addStoreRoutes(router, db);
    addTreeRoutes(router, db, options.backupFolder);
    addArchiveRoutes(router, db);
    const maintainService = new MaintainService(db);
    maintainService.start();
    const backupService = new BackupService(options, (path) => db.backup(path));
    backupService.start();
    log.info("db initialized");
    return { db, router, maintainService, backupService };
  } catch (thrown) {
    const cause = toStoreError(thrown);
    log.error("error message: ", cause);
    throw new CriticalError(describeFailedStart(cause, options), { cause });
  }
}

function describeFailedStart({ message }: Error, options: LocalServiceOptions): string {
  const { dataFolder, supportAddress } = options;
  if (/SQLITE_(BUSY|LOCKED)/.test(message)) {
    return [
      "Another program is using your documents, perhaps on another computer. Please close it there and start again.",
      "Your documents are safe.",
      `Data Location: ${dataFolder}`,
    ].join("\n");
  }
  if (message === newerStoreMessage) {
    return [`${message}.`, "Nothing was changed.", `Data Location: ${dataFolder}`].join("\n");
  }
  if (message.includes("SQLITE_CANTOPEN")) {
    return [
      "Your documents are not where they were, or can't be opened there.",
      "If they are on a disk or a network drive that isn't connected, please connect it and start again.",
      "Nothing was changed.",
      `Data Location: ${dataFolder}`,
      `Details: ${message}`,
    ].join("\n");
  }
  if (message.includes("SQLITE") || message.includes("image is malformed")) {
    return [
      "SQLite Database (App Data) has been corrupted.",
      "It may due to SQLite Database has been placed in shared folder.",
      supportAddress
        ? `Please contact ${supportAddress} for support to restore data from backup file.`
        : describeRestoring(options.backupFolder),
      `Data Location: ${dataFolder}`,
      `Details: ${message}`,
    ].join(`\n${" ".repeat(16)}`);
  }
  return [
    "Tolvane App Internal Service was not started, please try to close and open app.",
    "There may be the case with Auto Update process is corrupted, please try to download Tolvane latest versions, and install again, it may fix this issue. ",
    ...(supportAddress
      ? [
          `If problem still persists, please contact ${supportAddress} for help.`,
          "Please attach log files in 2 folders in email: ",
        ]
      : ["If problem still persists, the log files in 2 folders tell more: "]),
    `App Log: ${options.appLogFolder}`,
    `Service Log: ${options.serviceLogFolder}`,
  ].join(`\n${" ".repeat(12)}`);
}

// Nothing is replaced: a journal left beside a backup would be played into it.
const describeRestoring = (backupFolder: string) =>
  `Backups are in ${backupFolder}. To use one, close the app, move all files that begin with ` +
  "database.sqlite out of the data location, and copy the newest backup there as database.sqlite.";
