// Builds the folder `fonts/`: every font face that the page knows, the style sheets that declare
// them, and the glyph data of the OpenType families. Nothing of it is committed, since the fonts
// are other people's work; they come from npm packages, from the system or from Debian.
import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { fontFamilies } from "./families.mjs";
import { cacheFolder, readBuilt, scriptFolder, writeBuilt } from "./fontFolder.mjs";
import { fetchFontFiles } from "./fontSources.mjs";
import { writeLicenses } from "./licenses.mjs";

/** @import { Face } from "./families.mjs" */
/** @import { FaceGlyphs, FaceMetrics } from "./fontFile.mjs" */

/** What is built. The page reads `missing` to leave these families out of its font lists; `lacking`
 * are all that another start should look for, also those that have a stand-in meanwhile.
 * @typedef {{ version: string, missing: string[], lacking: string[] }} Summary */

/** Builds what isn't there yet. Without `all` only the small packages are fetched, so that the
 * window can open; the large one serves Fira, Libertinus and the two thicker families.
 * @param {{ all: boolean }} options
 * @returns {{ missing: string[] }} the families that can't be had on this machine */
export function buildFonts({ all }) {
  /** @type {Summary | undefined} */
  const built = JSON.parse(readBuilt("families.json") ?? "null") ?? undefined;
  const version = buildVersion();
  const isCurrent = built?.version === version;
  if (isCurrent && (!all || !built.lacking.length)) return built;

  fetchFontFiles(cacheFolder, { all });
  const lacking = fontFamilies.filter(({ sources }) => !sources.every((file) => existsSync(file)));
  if (isCurrent && lacking.length === built.lacking.length) return built;
  const missing = lacking.filter(({ hasStandIn }) => !hasStandIn);

  let imports = "";
  let shared = "";
  for (const family of fontFamilies) {
    if (missing.includes(family)) continue;
    const { directory, build } = family;
    const faces = build();
    if (directory) {
      writeBuilt(`${directory}/fonts.css`, styleSheet(faces, `${directory}/`));
      imports += `@import url("${directory}/fonts.css");\n`;
    } else shared += styleSheet(faces, "");
  }
  writeBuilt("fonts.css", imports + shared);
  writeLicenses();

  /** @type {Summary} */
  const summary = {
    version,
    missing: missing.map(({ name }) => name),
    lacking: lacking.map(({ name }) => name),
  };
  writeBuilt("families.json", JSON.stringify(summary));
  if (all && lacking.length) {
    const names = summary.lacking.join(", ");
    console.log(`These fonts can't be had on this machine, others stand in for them: ${names}`);
  }
  return summary;
}

/** Bold faces are declared bold, or the browser would thicken them again.
 * @param {Face[]} faces @param {string} folder of the sheet, to which its addresses relate */
function styleSheet(faces, folder) {
  return faces
    .map(({ family, file, localName, isBold, isItalic, metrics, range }) =>
      [
        "@font-face {",
        `  font-family: "${family}";`,
        `  src: ${localName ? `local("${localName}"), ` : ""}url("${file.slice(folder.length)}");`,
        ...(isBold ? ["  font-weight: bold;"] : []),
        ...(isItalic ? ["  font-style: italic;"] : []),
        ...(metrics ? lineBoxRules(metrics) : []),
        ...(range ? [`  unicode-range: ${unicodeRange(range)};`] : []),
        "}\n",
      ].join("\n"),
    )
    .join("");
}

/** @param {FaceMetrics} metrics */
function lineBoxRules({ ascender, descender, unitsPerEm }) {
  const percent = (/** @type {number} */ length) => `${(100 * length) / unitsPerEm}%`;
  return [
    `  ascent-override: ${percent(ascender)};`,
    `  descent-override: ${percent(-descender)};`,
  ];
}

/** @param {FaceGlyphs} glyphs */
function unicodeRange(glyphs) {
  return [...glyphs.keys()].map((code) => `U+${code.toString(16)}`).join(", ");
}

/** Changes with every script here, so that a newer build replaces what an older one made. */
function buildVersion() {
  const hash = createHash("sha256");
  for (const file of readdirSync(scriptFolder).sort()) {
    hash.update(readFileSync(join(scriptFolder, file)));
  }
  return hash.digest("hex").slice(0, 16);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  buildFonts({ all: process.argv.includes("--all") });
}
