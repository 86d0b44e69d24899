// Sets up what the window needs, builds when something changed, opens the window, and fetches the
// rest behind it.
import { spawn } from "node:child_process";
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { uptime } from "node:os";
import { dirname, join } from "node:path";
import { setTimeout as delay } from "node:timers/promises";
import { orExit, projectFolder, run, setUp } from "./setup.mjs";

const sources = [
  ...["renderer", "main", "workers", "chart-editor", "migrations", "public"],
  ...["index.html", "package-lock.json", "vite.config.ts", "vite.main.config.ts"],
];

await orExit(prepare());

// Node asks the internet past a proxy unless it is told.
const hasProxy = Object.keys(process.env).some((name) => /^(https?|all)_proxy$/i.test(name));
const env = { ...(hasProxy && { NODE_USE_ENV_PROXY: "1" }), ...process.env };
/** @param {string} file @param {boolean} [detached] */
const runBeside = (file, detached) =>
  spawn(process.execPath, [file], { cwd: projectFolder, stdio: "inherit", env, detached });
const application = runBeside("dist/main/index.js");
// With what it runs it is a group that can be ended: a large download would go on alone.
const isGroup = process.platform !== "win32";
const rest = runBeside("scripts/setup.mjs", isGroup);
application.on("exit", (exitCode) => process.exit(exitCode ?? 1));
process.on("exit", endRest);
// Ctrl+C and a closed terminal reach the application, too. It saves first.
for (const signal of ["SIGINT", "SIGHUP"]) process.on(signal, () => {});
const endApplication = () => application.killed || application.kill();
process.on("SIGTERM", endApplication);
// npm runs this in a shell, which keeps a SIGTERM to itself and leaves us behind.
if (process.env.npm_lifecycle_event) {
  const { ppid } = process;
  setInterval(() => process.ppid === ppid || endApplication(), 1000).unref();
}

/** What isn't fetched by then comes with the next start. */
function endRest() {
  if (!rest.pid || rest.exitCode !== null || rest.signalCode) return;
  try {
    process.kill(isGroup ? -rest.pid : rest.pid);
  } catch {
    // It ended together with the application, and Node hasn't told yet.
  }
}

async function prepare() {
  const endTurn = await takeTurn();
  try {
    await setUp({ all: false });
    if (isBuilt()) return;
    console.log("Building the application …");
    await run("npm", ["run", "--silent", "build"]);
  } finally {
    endTurn();
  }
}

/** Two starts that install and build at once would spoil each other's files. */
async function takeTurn() {
  const lock = join(projectFolder, ".cache/start.lock");
  for (let hasTold = false; ; hasTold = true) {
    try {
      mkdirSync(dirname(lock), { recursive: true });
      writeFileSync(lock, String(process.pid), { flag: "wx" });
      return () => rmSync(lock, { force: true });
    } catch (error) {
      // In a folder that can't be written nothing is built either.
      if (/** @type {NodeJS.ErrnoException} */ (error).code !== "EEXIST") return () => {};
    }
    if (!isHeld(lock)) {
      rmSync(lock, { force: true });
      continue;
    }
    if (!hasTold) console.log("Another start is preparing the application, waiting for it …");
    await delay(300);
  }
}

/** By a start that still runs; after a restart of the machine its number may be another program's.
 * @param {string} lock */
function isHeld(lock) {
  try {
    const isSinceBoot = statSync(lock).mtimeMs > Date.now() - uptime() * 1000;
    return isSinceBoot && process.kill(Number(readFileSync(lock, "utf8")), 0);
  } catch {
    return false;
  }
}

function isBuilt() {
  const result = join(projectFolder, "dist/main/index.js");
  if (!existsSync(result)) return false;
  const time = statSync(result).mtimeMs;
  return sources.every((source) => newestTime(join(projectFolder, source)) < time);
}

/** Of a file or of everything in a folder; a folder's own time tells of removed files.
 * @param {string} path @returns {number} */
function newestTime(path) {
  const stats = statSync(path, { throwIfNoEntry: false });
  if (!stats?.isDirectory()) return stats?.mtimeMs ?? 0;
  return Math.max(stats.mtimeMs, ...readdirSync(path).map((name) => newestTime(join(path, name))));
}
