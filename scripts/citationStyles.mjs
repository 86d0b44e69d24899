// Lays out the published citation styles as `resources/csl-styles/`: the style files, and a catalogue
// of their titles. They come from Debian's package, which needs no root to download. Without them
// the application has its three built-in styles.
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { basename, join } from "node:path";
import { createDownloadFolder, isDebian, unpackDebianPackage } from "./debianPackage.mjs";

const resources = join(import.meta.dirname, "../resources");
const target = join(resources, "csl-styles");
const packageName = "citation-style-language-styles";
const stylesPath = "usr/share/citation-style-language/styles";
/** Names the authors of each style, too. */
const licensePath = `usr/share/doc/${packageName}/copyright`;

export function buildCitationStyles() {
  if (existsSync(join(target, "license.txt"))) return;
  mkdirSync(resources, { recursive: true });
  const folder = createDownloadFolder(resources);
  try {
    const root = findPackage(folder);
    if (!root) {
      if (existsSync(target)) return;
      console.log("The citation styles could not be had: only the built-in ones are there.");
      return;
    }
    const built = join(folder, "built");
    buildCatalogue(join(root, stylesPath), built);
    copyFileSync(join(root, licensePath), join(built, "license.txt"));
    // At once and whole, since a window may be reading it.
    if (existsSync(target)) renameSync(target, join(folder, "old"));
    renameSync(built, target);
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}

/** The folder in which the package's files have their paths.
 * @param {string} folder for a download @returns {string | undefined} */
function findPackage(folder) {
  const isIn = (/** @type {string} */ root) =>
    [stylesPath, licensePath].every((path) => existsSync(join(root, path)));
  if (isIn("/")) return "/";
  if (!isDebian()) return undefined;
  console.log("Fetching citation styles (2 MB) …");
  unpackDebianPackage(packageName, folder, [`./${stylesPath}`, `./${licensePath}`]);
  return isIn(folder) ? folder : undefined;
}

/** @param {string} source @param {string} built */
function buildCatalogue(source, built) {
  mkdirSync(join(built, "styles"), { recursive: true });
  // Those in "dependent" are journals that use the style of their publisher.
  const files = [source, join(source, "dependent")].flatMap((folder) =>
    readdirSync(folder).flatMap((name) => (name.endsWith(".csl") ? [join(folder, name)] : [])),
  );
  const styles = files.map((file) => {
    const key = basename(file, ".csl");
    copyFileSync(file, join(built, "styles", `${key}.csl`));
    const [, title = key] = /<title>([^<]*)</.exec(readFileSync(file, "utf8")) ?? [];
    return { key, title: decodeXml(title).trim() };
  });
  styles.sort((style, other) => style.title.localeCompare(other.title, "en"));
  const catalogue = styles.map(({ key, title }) => [`#${key}`, { t: title }]);
  writeFileSync(join(built, "csl-style-info.json"), JSON.stringify(Object.fromEntries(catalogue)));
}

/** @param {string} text */
function decodeXml(text) {
  /** @type {Record<string, string>} */
  const names = { amp: "&", lt: "<", gt: ">", quot: '"', apos: "'" };
  return text.replace(/&(?:#x([0-9a-f]+)|#(\d+)|(\w+));/gi, (entity, hex, decimal, name) => {
    if (name) return names[name] ?? entity;
    return String.fromCodePoint(hex ? Number.parseInt(hex, 16) : Number(decimal));
  });
}
