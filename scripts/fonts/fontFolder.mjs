// The built folder `fonts/`, and where its sources lie.
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { fontFileOf } from "./fontFile.mjs";

/** @import { FaceGlyphs, FaceMetrics } from "./fontFile.mjs" */

export const scriptFolder = dirname(fileURLToPath(import.meta.url));
const projectFolder = join(scriptFolder, "../..");
const fontFolder = join(projectFolder, "fonts");
/** Files that no npm package has stay here when `fonts/` is built anew. */
export const cacheFolder = join(projectFolder, ".cache/fonts");

/** @param {string} path within the installed packages */
export function packageFile(path) {
  return join(projectFolder, "node_modules", path);
}

/** @param {string} file @returns {string | undefined} */
export function readBuilt(file) {
  const path = join(fontFolder, file);
  return existsSync(path) ? readFileSync(path, "utf8") : undefined;
}

/** In one step, since a window may be reading the folder.
 * @param {string} file @param {string | Uint8Array} content */
export function writeBuilt(file, content) {
  const path = pathOf(file);
  writeFileSync(`${path}.new`, content);
  renameSync(`${path}.new`, path);
}

/** @param {string} file @param {string} name @param {FaceMetrics} metrics @param {FaceGlyphs} glyphs */
export function writeFont(file, name, metrics, glyphs) {
  writeBuilt(file, fontFileOf(name, metrics, glyphs));
}

/** @param {string} source @param {string} file */
export function copyFont(source, file) {
  writeBuilt(file, readFileSync(source));
}

/** @param {string} file */
function pathOf(file) {
  const path = join(fontFolder, file);
  mkdirSync(dirname(path), { recursive: true });
  return path;
}
