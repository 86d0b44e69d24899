// Brings a fresh clone to the point where the application builds and runs. Every step looks
// first whether its result is there, so calling it again costs a fraction of a second.
import { spawnSync } from "node:child_process";
import { existsSync, statSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";

export const projectFolder = dirname(dirname(fileURLToPath(import.meta.url)));

const browserPaths = [
  process.env.TOLVANE_BROWSER,
  "/usr/bin/chromium",
  "/usr/bin/chromium-browser",
  "/usr/bin/google-chrome",
  "/usr/bin/microsoft-edge",
];

/** Runs a command in the project folder and shows its output; throws when it fails.
 * @param {string} command
 * @param {string[]} args */
export function run(command, args) {
  const result = spawnSync(command, args, {
    cwd: projectFolder,
    stdio: "inherit",
    shell: process.platform === "win32",
  });
  if (result.status !== 0) throw new Error(`${command} ${args.join(" ")} failed`);
}

export function setUp() {
  installPackages();
  installBrowser();
}

function installPackages() {
  const installed = join(projectFolder, "node_modules/.package-lock.json");
  const wanted = join(projectFolder, "package-lock.json");
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync(wanted).mtimeMs) return;
  console.log("Installing the packages (about a minute on a new machine) …");
  run("npm", ["ci", "--no-audit", "--no-fund"]);
}

function installBrowser() {
  if (browserPaths.some((path) => path && existsSync(path))) return;
  const isDebian = existsSync("/etc/debian_version");
  if (isDebian && process.getuid?.() === 0) {
    console.log("Installing Chromium …");
    run("apt-get", ["update", "-q"]);
    run("apt-get", ["install", "-q", "-y", "chromium", "chromium-headless-shell"]);
    return;
  }
  const name = isDebian ? "sudo apt-get install chromium" : "install Chromium, Chrome or Edge";
  console.log(`No Chromium-family browser was found, which shows the window. Please: ${name}`);
}
