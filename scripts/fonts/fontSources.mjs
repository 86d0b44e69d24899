// Finds the font files that no npm package has: in the cache, among the fonts and the TeX
// installation of the system, or in Debian's packages, which need no root to download.
import { spawnSync } from "node:child_process";
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  rmSync,
  statSync,
} from "node:fs";
import { basename, join } from "node:path";

/** @typedef {{ name: string, size: string, files: string[] }} DebianPackage */

/** @type {DebianPackage[]} */
const smallPackages = [
  { name: "fonts-oflb-asana-math", size: "0.2 MB", files: ["Asana-Math.otf"] },
  { name: "fonts-lmodern", size: "4.5 MB", files: ["latinmodern-math.otf"] },
];
/** @type {DebianPackage} */
const largePackage = {
  name: "texlive-fonts-extra",
  size: "510 MB, once",
  files: [
    "FiraMath-Regular.otf",
    "LibertinusMath-Regular.otf",
    "NewCMMath-Book.otf",
    "NewCM10-Book.otf",
    "NewCM10-Bold.otf",
    "NewCM10-BookItalic.otf",
    "NewCM10-BoldItalic.otf",
  ],
};

/** Fills the cache; what can't be had is simply not there afterwards.
 * @param {string} cache folder
 * @param {{ all: boolean }} options */
export function fetchFontFiles(cache, { all }) {
  mkdirSync(cache, { recursive: true });
  removeOldDownloads(cache);
  for (const debianPackage of [...smallPackages, ...(all ? [largePackage] : [])]) {
    const lacking = debianPackage.files.filter((file) => !existsSync(join(cache, file)));
    if (!lacking.length) continue;
    const found = copyInstalledFonts(lacking, cache);
    if (found < lacking.length) unpackDebianPackage(debianPackage, cache);
  }
}

/** A set-up that was stopped leaves its download behind. A young one may belong to another set-up.
 * @param {string} cache */
function removeOldDownloads(cache) {
  for (const name of readdirSync(cache)) {
    const path = join(cache, name);
    const isOld = Date.now() - statSync(path).mtimeMs > 3_600_000;
    if (name.startsWith("download-") && isOld) rmSync(path, { recursive: true, force: true });
  }
}

/** @param {string[]} files @param {string} cache */
function copyInstalledFonts(files, cache) {
  const listed = [...linesOf("kpsewhich", files), ...linesOf("fc-list", ["--format", "%{file}\n"])];
  let found = 0;
  for (const file of files) {
    const installed = listed.find((path) => basename(path) === file);
    if (!installed) continue;
    copyFileSync(installed, join(cache, file));
    found++;
  }
  return found;
}

/** @param {DebianPackage} debianPackage @param {string} cache */
function unpackDebianPackage({ name, size, files }, cache) {
  if (!existsSync("/etc/debian_version")) return;
  console.log(`Fetching fonts (${name}, ${size}) …`);
  const folder = mkdtempSync(join(cache, "download-"));
  try {
    const download = () =>
      spawnSync("apt-get", ["download", "-q", name], { cwd: folder, stdio: "ignore" }).status === 0;
    if (!download() && process.getuid?.() === 0) {
      // A fresh machine has no package lists yet
      spawnSync("apt-get", ["update", "-q"], { stdio: "ignore" });
      download();
    }
    const archive = readdirSync(folder).find((file) => file.endsWith(".deb"));
    if (!archive) return;
    // tar reports the files that it didn't find, which the caller sees by itself
    spawnSync(
      "sh",
      [
        "-c",
        'archive=$1; shift; dpkg-deb --fsys-tarfile "$archive" | ' +
          "tar -x --wildcards --no-anchored --transform 's#.*/##' \"$@\"",
        "sh",
        archive,
        ...files,
      ],
      { cwd: folder, stdio: "ignore" },
    );
    for (const file of files) {
      if (existsSync(join(folder, file))) copyFileSync(join(folder, file), join(cache, file));
    }
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}

/** What a command prints, by lines; nothing when it isn't there.
 * @param {string} command @param {string[]} args */
function linesOf(command, args) {
  const { stdout } = spawnSync(command, args, { encoding: "utf8", maxBuffer: 1 << 26 });
  return (stdout ?? "").split("\n").filter(Boolean);
}
