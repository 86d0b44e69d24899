// Finds the font files that no npm package has: in the cache, among the fonts and the TeX
// installation of the system, or in Debian's packages, which need no root to download.
import { spawnSync } from "node:child_process";
import { copyFileSync, existsSync, mkdirSync, rmSync } from "node:fs";
import { basename, join } from "node:path";
import { createDownloadFolder, isDebian, unpackDebianPackage } from "../debianPackage.mjs";

/** @typedef {{ name: string, size: string, files: string[] }} DebianPackage */

/** @type {DebianPackage[]} */
const smallPackages = [
  { name: "fonts-oflb-asana-math", size: "0.2 MB", files: ["Asana-Math.otf"] },
  // Its copyright file has the text of the licence that all fonts of its makers have.
  { name: "fonts-lmodern", size: "4.5 MB", files: ["latinmodern-math.otf", "copyright"] },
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
  for (const debianPackage of [...smallPackages, ...(all ? [largePackage] : [])]) {
    const lacking = debianPackage.files.filter((file) => !existsSync(join(cache, file)));
    if (!lacking.length) continue;
    const found = copyInstalledFonts(debianPackage.name, lacking, cache);
    if (found < lacking.length && isDebian()) copyPackagedFonts(debianPackage, cache);
  }
}

/** @param {string} name of the package @param {string[]} files @param {string} cache */
function copyInstalledFonts(name, files, cache) {
  const copyright = `/usr/share/doc/${name}/copyright`;
  const listed = [
    ...linesOf("kpsewhich", files),
    ...linesOf("fc-list", ["--format", "%{file}\n"]),
    ...(existsSync(copyright) ? [copyright] : []),
  ];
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
function copyPackagedFonts({ name, size, files }, cache) {
  console.log(`Fetching fonts (${name}, ${size}) …`);
  const folder = createDownloadFolder(cache);
  try {
    const flatten = ["--wildcards", "--no-anchored", "--transform", "s#.*/##"];
    unpackDebianPackage(name, folder, [...flatten, ...files]);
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
  return (stdout ?? "").split(/\r?\n/).filter(Boolean);
}
