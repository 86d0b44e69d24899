// Takes files out of packages of Debian without installing these, which needs no root.
import { spawnSync } from "node:child_process";
import { existsSync, mkdtempSync, readdirSync, rmSync, statSync } from "node:fs";
import { join } from "node:path";

export const isDebian = () => existsSync("/etc/debian_version");

/** A set-up that was stopped leaves its download behind. A young one may belong to another set-up.
 * @param {string} parent */
export function createDownloadFolder(parent) {
  for (const name of readdirSync(parent)) {
    const path = join(parent, name);
    const isOld = Date.now() - statSync(path).mtimeMs > 3_600_000;
    if (name.startsWith("download-") && isOld) rmSync(path, { recursive: true, force: true });
  }
  return mkdtempSync(join(parent, "download-"));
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
