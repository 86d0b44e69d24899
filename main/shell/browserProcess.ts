import { type ChildProcess, spawn, spawnSync } from "node:child_process";
import { existsSync, readlinkSync, rmSync } from "node:fs";
import { hostname } from "node:os";
import { join } from "node:path";
import type { Readable, Writable } from "node:stream";
import { setTimeout as delay } from "node:timers/promises";
import { log } from "../log.ts";
import { browserFolder } from "./browserFolder.ts";
import { DevtoolsPipe } from "./devtoolsPipe.ts";
import { findBrowsers } from "./findBrowser.mjs";
import { hostPattern, type PrivateScheme, pageAddress } from "./privateScheme.ts";

export interface BrowserOptions {
  readonly headless: boolean;
  /** For the browser's own data: the page's storage, its caches. */
  readonly folder: string;
  /** The browser's proxy, which knows whether the page was asked for. */
  readonly scheme: PrivateScheme;
  readonly proxyPort: number;
  /** Reached without the proxy, which is there for the page's own requests. */
  readonly directHosts: readonly string[];
}

export interface BrowserProcess {
  readonly pipe: DevtoolsPipe;
  readonly exited: Promise<void>;
  /** Where it can write. */
  readonly folder: string;
  /** The window's page, and the session that steers it. */
  readonly targetId: string;
  readonly sessionId: string;
}

/** Its message tells the user what to do; no stack helps. */
export class BrowserMissingError extends Error {}

/** Why a program can't show the window; another one may. */
class UnfitBrowserError extends Error {}

const advice =
  "Please install Chromium, Google Chrome or Microsoft Edge, or name another program of this family " +
  "in the environment variable TOLVANE_BROWSER.";

/** How long a program may take to answer, in milliseconds: one that never does should soon make way
 * for the next, but the last one may just be slow on a busy machine. */
const longestSilence = { first: 15_000, last: 60_000 };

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
  // No password is kept, so nobody has to unlock the desktop's keyring for it.
  "--password-store=basic",
  "--use-mock-keychain",
  "--window-size=1024,768",
];

/** Opens the first installed browser that can show the page. */
export async function startBrowser(options: BrowserOptions): Promise<BrowserProcess> {
  const programs = findBrowsers();
  const reasons: string[] = [];
  for (const [index, program] of programs.entries()) {
    try {
      return await startProgram(program, options, index === programs.length - 1);
    } catch (error) {
      if (!(error instanceof UnfitBrowserError)) throw error;
      log.warn("Browser: ", program, error.message);
      reasons.push(`${program}: ${error.message}`);
    }
  }
  if (!reasons.length) {
    throw new BrowserMissingError(
      `Tolvane Notebook shows its window with an installed browser, and none was found. ${advice}`,
    );
  }
  throw new BrowserMissingError(
    `No installed browser can show the window of Tolvane Notebook.\n${reasons.join("\n")}\nA policy ` +
      `of this machine may bar it, the disk may be full, or there is no display. ${advice}`,
  );
}

async function startProgram(
  program: string,
  options: BrowserOptions,
  isLast: boolean,
): Promise<BrowserProcess> {
  const folder = browserFolder(program, options.folder);
  const profile = join(folder, "profile");
  // After the host was killed its browser needs a moment to notice. A new one would hand its
  // window over to it and end, so it is tried again.
  for (let attempt = 1; ; attempt++) {
    removeForeignProfileLock(profile);
    const wasInUse = isProfileInUse(profile);
    const browser = await launch(program, folder, options, isLast);
    if (browser) return browser;
    if (!wasInUse || attempt === 20) throw new UnfitBrowserError("It ended at once.");
    log.warn("The browser ended at once, trying again");
    await delay(250);
  }
}

/** Nothing when the program ended at once. */
async function launch(
  program: string,
  folder: string,
  options: BrowserOptions,
  isLast: boolean,
): Promise<BrowserProcess | undefined> {
  const { directHosts, headless, proxyPort, scheme } = options;
  const isRoot = process.getuid?.() === 0;
  const child = spawn(
    program,
    [
      ...flags,
      ...(headless ? ["--headless"] : []),
      // The browser has no sandbox for root.
      ...(isRoot ? ["--no-sandbox"] : []),
      // A proxy that a policy sets wins over ours, but is never asked for names of the machine itself.
      ...(scheme.isPassedBy
        ? [`--host-resolver-rules=MAP ${hostPattern} 127.0.0.1:${proxyPort}`]
        : []),
      // Hides the bar that tells of the two flags above.
      ...(isRoot || scheme.isPassedBy ? ["--test-type"] : []),
      `--user-data-dir=${join(folder, "profile")}`,
      // Else it may lie in the user's common folder for caches, under a name that windows with other
      // data have too. Browsers that write to one cache hand out files that are cut off.
      `--disk-cache-dir=${join(folder, "cache")}`,
      `--proxy-server=http=127.0.0.1:${proxyPort}`,
      // Loopback names would pass the proxy by.
      `--proxy-bypass-list=${["<-loopback>", ...directHosts].join(";")}`,
      `--app=${pageAddress}`,
    ],
    {
      stdio: ["ignore", "ignore", "ignore", "pipe", "pipe"],
      env: { ...process.env, ...localeFor(folder) },
    },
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
  const ended = exited.then(() => false);
  const silence = delay(longestSilence[isLast ? "last" : "first"], "silent", { ref: false });
  const answer = await Promise.race([answers, ended, silence]);
  if (answer === "silent") {
    child.kill();
    throw new UnfitBrowserError("It doesn't answer.");
  }
  if (!answer) return undefined;
  try {
    const page = await attachToPage(pipe);
    if (scheme.isPassedBy || (await isPageAskedFor(pipe, page.sessionId, scheme))) {
      return { pipe, exited, folder, ...page };
    }
  } catch (error) {
    child.kill();
    throw new UnfitBrowserError((error as Error).message);
  }
  log.warn("A policy of this machine sets another proxy, which is passed by");
  scheme.isPassedBy = true;
  await pipe.call("Browser.close").catch(() => {});
  await exited;
  return launch(program, folder, options, isLast);
}

/** The browser keeps nothing of the page in a folder with an "ü" when it runs in no UTF-8 locale: none
 * is set, or the one that is set isn't installed. */
function localeFor(folder: string): NodeJS.ProcessEnv {
  if (process.platform !== "linux" || /^[ -~]*$/.test(folder)) return {};
  const { stdout } = spawnSync("locale", ["charmap"], { encoding: "utf8" });
  if (stdout?.trim() === "UTF-8") return {};
  const { LANG, LANGUAGE, LC_ALL, LC_MESSAGES } = process.env;
  // The language of its texts stays.
  return { LC_ALL: "C.UTF-8", LANGUAGE: LANGUAGE || LC_ALL || LC_MESSAGES || LANG };
}

async function attachToPage(pipe: DevtoolsPipe) {
  await pipe.call("Target.setDiscoverTargets", { discover: true });
  const targetId = await findPage(pipe);
  const attached = await pipe.call("Target.attachToTarget", { targetId, flatten: true });
  return { targetId, sessionId: attached.sessionId as string };
}

async function findPage(pipe: DevtoolsPipe): Promise<string> {
  for (let attempt = 0; attempt < 500; attempt++) {
    const { targetInfos } = await pipe.call("Target.getTargets");
    const targets = targetInfos as { type: string; targetId: string }[];
    const page = targets.find(({ type }) => type === "page");
    if (page) return page.targetId;
    await delay(20);
  }
  throw new Error("It has opened no window.");
}

/** False when the browser looked for the page elsewhere. */
async function isPageAskedFor(pipe: DevtoolsPipe, sessionId: string, scheme: PrivateScheme) {
  const end = Date.now() + longestSilence.first;
  while (!scheme.isAsked) {
    if (Date.now() > end) return false;
    const { frameTree } = await pipe.call("Page.getFrameTree", {}, sessionId);
    if ((frameTree as { frame: { unreachableUrl?: string } }).frame.unreachableUrl) return false;
    await delay(10);
  }
  return true;
}

function whenExited(child: ChildProcess): Promise<void> {
  return new Promise((resolve, reject) => {
    child.once("exit", () => resolve());
    child.once("error", (error) =>
      reject(new UnfitBrowserError(`It can't be started (${error.message}).`)),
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

/** By a browser that still runs. */
function isProfileInUse(profileFolder: string): boolean {
  // On Windows a file that goes with the browser.
  if (existsSync(join(profileFolder, "lockfile"))) return true;
  try {
    const [, processId] = /-(\d+)$/.exec(readlinkSync(join(profileFolder, "SingletonLock"))) ?? [];
    return process.kill(Number(processId), 0);
  } catch {
    return false;
  }
}
