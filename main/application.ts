import { accessSync, constants, existsSync, mkdirSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { appConfig } from "./appConfig.ts";
import { type InstanceLock, takeInstanceLock } from "./instanceLock.ts";
import { keepPrivate } from "./keepPrivate.ts";
import { log } from "./log.ts";
import { SchemeRequestHandler } from "./schemeRequestHandler.ts";
import { openShell } from "./shell/openShell.ts";
import type { PageSettings } from "./shell/privateScheme.ts";
import type { Shell } from "./shell/types.ts";
import { type StoreService, startLocalService } from "./store/localService.ts";
import { checkForUpdates } from "./updateCheck.ts";

export interface ApplicationOptions {
  /** Without a visible window, for tests. */
  readonly headless?: boolean;
}

export interface Application {
  readonly shell: Shell;
  /** Resolves when everything is closed; "relaunch" asks the caller to start it anew. */
  readonly finished: Promise<"quit" | "relaunch">;
  /** Closes without asking the page. */
  stop(): Promise<void>;
}

/** When to ask for a newer version: the page listens by then, and the start has its peace. */
const updateCheckDelay = 15_000;

/** Nothing when the application runs already: its window was raised. */
export async function startApplication(
  options: ApplicationOptions = {},
): Promise<Application | undefined> {
  appConfig.init(findAppRoot());
  const lock = takeInstanceLock(appConfig.getUserDataPath());
  if (!lock) return undefined;
  try {
    return await createMainWindow(lock, options.headless ?? false);
  } catch (error) {
    log.error("The start failed: ", error);
    lock.release();
    throw error;
  }
}

async function createMainWindow(lock: InstanceLock, headless: boolean): Promise<Application> {
  log.info("userData:", appConfig.getUserDataPath());
  keepPrivate(appConfig.getUserDataPath());
  const dataFolder = appConfig.getDbFolder();
  log.info("db dir: ", dataFolder);
  prepareFolder(dataFolder);
  const backupFolder = appConfig.getBackupFolder();
  log.info("backup dir: ", backupFolder);
  log.info("current dir: ", process.cwd());
  prepareFolder(backupFolder);

  // The browser starts while the store opens. It asks for nothing before `loadPage`.
  const opening = openShell({
    headless,
    folder: join(appConfig.getUserDataPath(), "browser"),
    page: readPageSettings(),
    answer: (request) => handler.schemeRequest(request),
  });
  const store = openStore(dataFolder, backupFolder);
  const { shell, loadPage } = await opening.catch(async (error) => {
    await store.close();
    throw error;
  });

  let outcome: "quit" | "relaunch" = "quit";
  const relaunch = () => {
    outcome = "relaunch";
    void shell.window.destroy();
  };
  /** Starting the program again is all that is left to the user then. */
  async function endHangingPage() {
    if (await shell.window.answers()) return;
    log.error("The page hangs, the application starts anew");
    relaunch();
  }
  const handler = new SchemeRequestHandler({ shell, store, relaunch });
  lock.onSecondStart(() => {
    shell.window.raise().catch(log.warn);
    void endHangingPage();
  });
  loadPage();
  const updateCheck = setTimeout(() => tellOfUpdates(shell), updateCheckDelay);

  const finished = shell.window.closed.then(async () => {
    clearTimeout(updateCheck);
    await Promise.all([store.close(), shell.window.destroy()]);
    lock.release();
    log.info("closed: ", outcome);
    return outcome;
  });
  return {
    shell,
    finished,
    async stop() {
      await shell.window.destroy();
      await finished;
    },
  };
}

function readPageSettings(): PageSettings {
  const collaboration = readAddress("collaboration-address", "ws");
  const evaluation = readAddress("evaluation-address", "http");
  return {
    services: {
      ...(collaboration && { "collaboration-url": collaboration }),
      ...(evaluation && { "evaluation-api-url": evaluation }),
    },
    switches: appConfig.getSetting("cas-support") ? ["cas-support"] : [],
  };
}

function readAddress(
  setting: "collaboration-address" | "evaluation-address",
  protocol: "ws" | "http",
): URL | undefined {
  const text = appConfig.getSetting(setting);
  if (!text) return undefined;
  const address = URL.canParse(text) ? new URL(text) : undefined;
  if (address && [`${protocol}:`, `${protocol}s:`].includes(address.protocol)) return address;
  log.warn(`The ${setting} must begin with ${protocol}s:// or ${protocol}://`);
  return undefined;
}

function openStore(dataFolder: string, backupFolder: string): StoreService {
  const store = startLocalService({
    dataFolder,
    backupFolder,
    mayCreateStore: !appConfig.hasStore && existsSync(dataFolder),
    supportAddress: appConfig.getSetting("support-address") ?? "",
    appLogFolder: appConfig.getAppLogFolder(),
    serviceLogFolder: appConfig.getServiceLogFolder(),
    getLastBackupTime: () => appConfig.getLastBackupTime(),
    setBackupTimeNow: () => appConfig.setBackupTimeNow(),
  });
  // The window opens all the same: every request of its page then gets the reason.
  store.started.then(
    () => appConfig.rememberStore(),
    (error) => log.error("The document store did not start: ", error),
  );
  return store;
}

function prepareFolder(folder: string) {
  // A missing parent is a disk that isn't there, and its documents with it. The store tells of them.
  if (!existsSync(dirname(folder))) return;
  if (!existsSync(folder)) mkdirSync(folder);
  try {
    accessSync(folder, constants.W_OK);
  } catch {
    log.warn("This folder can't be written: ", folder);
  }
}

async function tellOfUpdates(shell: Shell) {
  const feed = appConfig.getSetting("update-feed");
  if (!feed) return;
  try {
    const update = await checkForUpdates(feed, appConfig.getVersion());
    if (!update) return;
    log.info("update: ", update);
    await shell.window.send("update", update);
  } catch (error) {
    log.verbose("No news of updates: ", error);
  }
}

// The same for the sources and for the build, which lie at different depths.
function findAppRoot(): string {
  let folder = dirname(fileURLToPath(import.meta.url));
  while (!existsSync(join(folder, "package.json"))) folder = dirname(folder);
  return folder;
}
