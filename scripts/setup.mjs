// Brings a fresh clone to the point where the application builds and runs. Every step looks
// first whether its result is there, so calling it again costs a fraction of a second.
import { spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import {
  closeSync,
  copyFileSync,
  existsSync,
  mkdirSync,
  openSync,
  readFileSync,
  realpathSync,
} from "node:fs";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { findBrowsers } from "../main/shell/findBrowser.mjs";
import { buildCitationStyles } from "./citationStyles.mjs";
import { buildDictionaries } from "./dictionaries.mjs";
import { buildPythonPackages } from "./pythonPackages.mjs";

export const projectFolder = dirname(dirname(fileURLToPath(import.meta.url)));

/** What the tools of the set-up say; people read one line for each step. */
const logFile = join(projectFolder, ".cache/setup.log");

const endSignals = ["SIGINT", "SIGTERM", "SIGHUP"];

/** A step that failed; its own output has said why. */
export class StepError extends Error {
  /** @param {string} step @param {number} exitCode */
  constructor(step, exitCode) {
    super(`"${step}" failed.`);
    this.exitCode = exitCode;
  }
}

/** Runs a command in the project folder and shows its output; throws when it fails.
 * @param {string} command
 * @param {string[]} args
 * @param {import("node:child_process").StdioOptions} [stdio] */
export async function run(command, args, stdio = "inherit") {
  // Without a shell between, which Windows needs for npm's own command.
  const npm = command === "npm" ? process.env.npm_execpath : undefined;
  const child = spawn(npm ? process.execPath : command, npm ? [npm, ...args] : args, {
    cwd: projectFolder,
    stdio,
    shell: process.platform === "win32" && command === "npm" && !npm,
    env: { DEBIAN_FRONTEND: "noninteractive", ...nodeHeaders(), ...process.env },
  });
  // Others end with Ctrl+C by themselves. npm would go on installing, beside the next start.
  const stop = () => {
    if (command === "npm") child.kill("SIGKILL");
    process.exit(1);
  };
  for (const signal of endSignals) process.once(signal, stop);
  const [exitCode] = await once(child, "exit").catch(() => [1]);
  for (const signal of endSignals) process.off(signal, stop);
  if (exitCode !== 0) throw new StepError([command, ...args].join(" "), exitCode || 1);
}

/** Most installations of Node bring the headers that the store's driver is compiled with. Its own
 * tool would fetch them from a server that not every network lets through. */
function nodeHeaders() {
  const folder = dirname(dirname(process.execPath));
  const hasHeaders = existsSync(join(folder, "include/node/node.h"));
  return hasHeaders ? { npm_config_nodedir: folder } : {};
}

/** The same with its output in the log, which a failure names.
 * @param {string} command @param {string[]} args */
async function runQuietly(command, args) {
  mkdirSync(dirname(logFile), { recursive: true });
  const log = openSync(logFile, "a");
  try {
    await run(command, args, ["ignore", log, log]);
  } catch (error) {
    if (error instanceof StepError) error.message += ` ${logFile} says why.`;
    throw error;
  } finally {
    closeSync(log);
  }
}

/** A failed step has said why: no stack of ours helps.
 * @template Result @param {Promise<Result>} work @returns {Promise<Result>} */
export function orExit(work) {
  return work.catch((error) => {
    if (!(error instanceof StepError)) throw error;
    console.error(error.message);
    process.exit(error.exitCode);
  });
}

/** Without `all`, what takes long and is not needed for the window to open is left for later.
 * @param {{ all: boolean }} options */
export async function setUp({ all }) {
  await installSystemPackages();
  await installPackages();
  const { buildFonts } = await import("./fonts/build.mjs");
  buildFonts({ all });
  buildDictionaries();
  // The page asks for the weights of the handwriting recogniser where all such data lies.
  copyFileSync(
    join(projectFolder, "scripts/handwriting/weights.txt"),
    join(projectFolder, "dynamic-resources/data1"),
  );
  const { buildCharacterNames } = await import("./characterNames.mjs");
  await buildCharacterNames();
  if (!all) return;
  buildCitationStyles();
  await buildPythonPackages();
}

async function installSystemPackages() {
  const hasBrowser = findBrowsers().length > 0;
  const packages = [
    ...(process.platform !== "linux" || hasFonts() ? [] : ["fontconfig", "fonts-liberation"]),
    // The store's driver is compiled where no ready one can be fetched.
    ...(process.platform !== "linux" || canCompile() ? [] : ["python3", "make", "g++"]),
  ];
  if (hasBrowser && packages.length === 0) return;
  const { ID: system = "", ID_LIKE: family = "" } = readSystemNames();
  if (system === "debian" && process.getuid?.() === 0) {
    // Browser tests run in the headless shell for half the work.
    const browsers = hasBrowser ? [] : ["chromium", "chromium-headless-shell"];
    await installDebianPackages([...browsers, ...packages]);
    return;
  }
  const hasApt = `${system} ${family}`.includes("debian");
  const steps = packages.length
    ? [`${hasApt ? "sudo apt-get " : ""}install ${packages.join(" ")}`]
    : [];
  if (!hasBrowser) {
    // Ubuntu's package of the browser only leads to the snap.
    if (system === "ubuntu") steps.unshift("sudo snap install chromium, or install Google Chrome");
    else if (hasApt) steps.unshift("sudo apt-get install chromium");
    else steps.unshift("install Chromium, Google Chrome or Microsoft Edge");
  }
  console.log(`Something is missing on this machine. Please:\n  ${steps.join("\n  ")}`);
}

/** @param {string[]} packages */
async function installDebianPackages(packages) {
  console.log(`Installing ${packages.join(", ")} …`);
  try {
    await runQuietly("apt-get", ["update", "-q"]);
    await runQuietly("apt-get", ["install", "-q", "-y", "--no-install-recommends", ...packages]);
  } catch (error) {
    if (!(error instanceof StepError)) throw error;
    // The window may open all the same.
    console.log(error.message);
  }
}

/** How a Linux names itself. @returns {Record<string, string>} */
function readSystemNames() {
  const path = "/etc/os-release";
  const lines = existsSync(path) ? readFileSync(path, "utf8").split("\n") : [];
  return Object.fromEntries(
    lines
      .map((line) => line.split("="))
      .map(([name = "", value = ""]) => [name, value.replaceAll('"', "")]),
  );
}

function hasFonts() {
  return Boolean(spawnSync("fc-list", [":lang=en"], { encoding: "utf8" }).stdout?.trim());
}

function canCompile() {
  return (
    existsSync(join(projectFolder, "node_modules/better-sqlite3/build")) ||
    ["python3", "make", "g++"].every((tool) => !spawnSync(tool, ["--version"]).error)
  );
}

async function installPackages() {
  if (!arePackagesInstalled()) {
    console.log("Installing the packages (600 MB, a minute or two) …");
    await runQuietly("npm", ["ci", "--no-audit", "--no-fund"]);
  }
  // It was compiled for the Node that installed it, which may have changed since.
  if (!doesStoreDriverLoad()) await runQuietly("npm", ["rebuild", "better-sqlite3"]);
}

function arePackagesInstalled() {
  const installed = readLockedVersions("node_modules/.package-lock.json");
  const wanted = readLockedVersions("package-lock.json");
  return [...wanted].every(
    ([name, { version, optional }]) =>
      // Of the optional ones only those for this kind of machine are there.
      installed.get(name)?.version === version || (optional && !installed.has(name)),
  );
}

/** @param {string} path @returns {Map<string, { version: string, optional?: boolean }>} */
function readLockedVersions(path) {
  const file = join(projectFolder, path);
  if (!existsSync(file)) return new Map();
  const { packages } = JSON.parse(readFileSync(file, "utf8"));
  return new Map(Object.entries(packages).filter(([name]) => name !== ""));
}

function doesStoreDriverLoad() {
  try {
    const Database = createRequire(import.meta.url)("better-sqlite3");
    new Database(":memory:").close();
    return true;
  } catch {
    return false;
  }
}

if (process.argv[1] && realpathSync(process.argv[1]) === fileURLToPath(import.meta.url)) {
  await orExit(setUp({ all: true }));
}
