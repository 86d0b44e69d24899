import { type ChildProcess, spawn } from "node:child_process";
import { readlinkSync, rmSync } from "node:fs";
import { hostname } from "node:os";
import { join } from "node:path";
import type { Readable, Writable } from "node:stream";
import { setTimeout as delay } from "node:timers/promises";
import { log } from "../log.ts";
import { DevtoolsPipe } from "./devtoolsPipe.ts";
import { findBrowser } from "./findBrowser.mjs";
import { pageAddress } from "./privateScheme.ts";

export interface BrowserOptions {
  readonly headless: boolean;
  /** The browser's own data: the page's storage, its caches. */
  readonly profileFolder: string;
  readonly proxyPort: number;
  /** Reached without the proxy, which is there for the page's own requests. */
  readonly directHosts: readonly string[];
}

export interface BrowserProcess {
  readonly pipe: DevtoolsPipe;
  readonly exited: Promise<void>;
}

/** Its message tells the user what to do; no stack helps. */
export class BrowserMissingError extends Error {}

const missingBrowser =
  "Tolvane Notebook shows its window with an installed browser of the Chromium family, and none " +
  "was found. Please install Chromium, Google Chrome or Microsoft Edge, or name the program in " +
  "the environment variable TOLVANE_BROWSER.";

const flags = [
  "--remote-debugging-pipe",
  "--enable-unsafe-extension-debugging",
  "--no-first-run",
  "--no-default-browser-check",
  "--disable-background-networking",
  "--disable-component-update",
  "--disable-sync",
  "--disable-quic",
  // Else timers stop and file pickers break off while another window covers this one.
  "--disable-backgrounding-occluded-windows",
  // Offers of the browser that have no place in an application: translating the page, and opening
  // it again after a crash.
  "--disable-features=Translate",
  "--hide-crash-restore-bubble",
  "--window-size=1024,768",
];

/** Opens the browser on the page. */
export async function startBrowser(options: BrowserOptions): Promise<BrowserProcess> {
  const program = findBrowser();
  if (!program) throw new BrowserMissingError(missingBrowser);
  // After the host was killed its browser needs a moment to notice. A new one would hand its
  // window over to it and end, so it is tried again.
  for (let attempt = 1; ; attempt++) {
    removeForeignProfileLock(options.profileFolder);
    const browser = await launch(program, options);
    if (browser) return browser;
    if (attempt === 20) {
      throw new Error(
        `${program} ended at once. If a policy of this machine bars remote debugging, the window can't be opened.`,
      );
    }
    log.warn("The browser ended at once, trying again");
    await delay(250);
  }
}

async function launch(
  program: string,
  options: BrowserOptions,
): Promise<BrowserProcess | undefined> {
  const isRoot = process.getuid?.() === 0;
  const child = spawn(
    program,
    [
      ...flags,
      ...(options.headless ? ["--headless"] : []),
      // The browser has no sandbox for root; the second flag hides the bar that says so.
      ...(isRoot ? ["--no-sandbox", "--test-type"] : []),
      `--user-data-dir=${options.profileFolder}`,
      `--proxy-server=http=127.0.0.1:${options.proxyPort}`,
      // Loopback names would pass the proxy by.
      `--proxy-bypass-list=${["<-loopback>", ...options.directHosts].join(";")}`,
      `--app=${pageAddress}`,
    ],
    { stdio: ["ignore", "ignore", "ignore", "pipe", "pipe"] },
  );
  const exited = whenExited(child);
  const pipe = new DevtoolsPipe(child.stdio[3] as Writable, child.stdio[4] as Readable);
  const answers = pipe.call("Browser.getVersion").then(
    (version) => {
      log.info("browser: ", version.product);
      return true;
    },
    () => false,
  );
  return (await Promise.race([answers, exited.then(() => false)])) ? { pipe, exited } : undefined;
}

function whenExited(child: ChildProcess): Promise<void> {
  return new Promise((resolve, reject) => {
    child.once("exit", () => resolve());
    child.once("error", (error: NodeJS.ErrnoException) =>
      reject(error.code === "ENOENT" ? new BrowserMissingError(missingBrowser) : error),
    );
  });
}

// The browser names its machine in the profile. On a machine that was renamed, or after a move of
// the folder, it would refuse to start; our own lock already says that nobody else is here.
function removeForeignProfileLock(profileFolder: string) {
  const lock = join(profileFolder, "SingletonLock");
  try {
    if (!readlinkSync(lock).startsWith(`${hostname()}-`)) rmSync(lock);
  } catch {
    // No lock, or none of this kind (Windows).
  }
}
