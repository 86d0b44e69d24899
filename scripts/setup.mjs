// Brings a fresh clone to the point where the application builds and runs. Every step looks
// first whether its result is there, so calling it again costs a fraction of a second.
import { spawnSync } from "node:child_process";
import { copyFileSync, existsSync, readFileSync, realpathSync } from "node:fs";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { findBrowsers } from "../main/shell/findBrowser.mjs";
import { buildCitationStyles } from "./citationStyles.mjs";
import { buildDictionaries } from "./dictionaries.mjs";
import { buildPythonPackages } from "./pythonPackages.mjs";

export const projectFolder = dirname(dirname(fileURLToPath(import.meta.url)));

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
 * @param {string[]} args */
export function run(command, args) {
  const result = spawnSync(command, args, {
    cwd: projectFolder,
    stdio: "inherit",
    shell: process.platform === "win32",
    env: { DEBIAN_FRONTEND: "noninteractive", ...process.env },
  });
  if (result.status !== 0) throw new StepError([command, ...args].join(" "), result.status || 1);
}

/** Without `all`, what takes long and is not needed for the window to open is left for later.
 * @param {{ all: boolean }} options */
export async function setUp({ all }) {
  installSystemPackages();
  installPackages();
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

function installSystemPackages() {
  const missing = [
    ...(findBrowsers().length ? [] : ["chromium"]),
    // Browser tests run in it for half the work; it comes from the same source.
    ...(findBrowsers().length || !isDebian() ? [] : ["chromium-headless-shell"]),
    ...(process.platform !== "linux" || hasFonts() ? [] : ["fontconfig", "fonts-liberation"]),
    // The store's driver is compiled where no ready one can be fetched.
    ...(process.platform !== "linux" || canCompile() ? [] : ["python3", "make", "g++"]),
  ];
  if (missing.length === 0) return;
  if (isDebian() && process.getuid?.() === 0) {
    console.log(`Installing ${missing.join(", ")} …`);
    run("apt-get", ["update", "-q"]);
    run("apt-get", ["install", "-q", "-y", "--no-install-recommends", ...missing]);
    return;
  }
  const command = existsSync("/etc/debian_version")
    ? `sudo apt-get install ${missing.join(" ")}`
    : `install ${missing.join(", ").replace("chromium", "Chromium, Chrome or Edge")}`;
  console.log(`Something is missing on this machine. Please run:\n  ${command}`);
}

function isDebian() {
  const path = "/etc/os-release";
  return existsSync(path) && /^ID=debian$/m.test(readFileSync(path, "utf8"));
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

function installPackages() {
  if (!arePackagesInstalled()) {
    console.log("Installing the packages (a minute or two on a new machine) …");
    run("npm", ["ci", "--no-audit", "--no-fund"]);
  }
  // It was compiled for the Node that installed it, which may have changed since.
  if (!doesStoreDriverLoad()) run("npm", ["rebuild", "better-sqlite3"]);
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
  await setUp({ all: true });
}
