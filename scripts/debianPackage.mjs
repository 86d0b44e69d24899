// Takes files out of packages of Debian without installing these, which needs no root.
import { spawnSync } from "node:child_process";
import { existsSync, mkdtempSync, readdirSync, rmSync } from "node:fs";
import { join } from "node:path";

export const isDebian = () => existsSync("/etc/debian_version");

/** Named by its process: a set-up that was stopped leaves its download behind, which goes here.
 * @param {string} parent */
export function createDownloadFolder(parent) {
  for (const name of readdirSync(parent)) {
    const [, processId] = /^download-(\w+)/.exec(name) ?? [];
    if (!processId || isRunning(Number(processId))) continue;
    rmSync(join(parent, name), { recursive: true, force: true });
  }
  return mkdtempSync(join(parent, `download-${process.pid}-`));
}

/** @param {number} processId */
function isRunning(processId) {
  try {
    return process.kill(processId, 0);
  } catch {
    return false;
  }
}

/**
 * What can't be had is simply not there afterwards.
 * @param {string} name of the package
 * @param {string} folder to download and unpack into
 * @param {readonly string[]} tarArguments what to unpack, and how
 */
export function unpackDebianPackage(name, folder, tarArguments) {
  const download = () =>
    spawnSync("apt-get", ["download", "-q", name], { cwd: folder, stdio: "ignore" }).status === 0;
  if (!download() && process.getuid?.() === 0) {
    // A fresh machine has no package lists yet
    spawnSync("apt-get", ["update", "-q"], { stdio: "ignore" });
    download();
  }
  const archive = readdirSync(folder).find((file) => file.startsWith(`${name}_`));
  if (!archive) return;
  const script = 'archive=$1; shift; dpkg-deb --fsys-tarfile "$archive" | tar -x "$@"';
  spawnSync("sh", ["-c", script, "sh", archive, ...tarArguments], { cwd: folder, stdio: "ignore" });
}
