// Letters as lines of a pen, from Debian's package hershey-fonts-data: the script capitals, and second
// ways to draw the Greek letters.
// The Hershey Fonts were originally created by Dr. A. V. Hershey while working at the U. S. National
// Bureau of Standards. The format of the font data was originally created by James Hurt, Cognition,
// Inc., 900 Technology Park Drive, Billerica, MA 01821.
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { unpackDebianPackage } from "../debianPackage.mjs";

/** @import { Drawing } from "./penStrokes.mjs" */

const greekLetters =
  "alpha beta gamma delta varepsilon zeta eta vartheta iota kappa lambda mu nu xi omicron pi rho " +
  "sigma tau upsilon varphi chi psi omega";
const capitalLetters =
  "A B Gamma Delta E Z H Theta I K Lambda M N Xi O Pi P Sigma T Upsilon Phi X Psi Omega";

/** The drawings by their LaTeX name. */
export function readHershey() {
  const folder = mkdtempSync(join(tmpdir(), "hershey-"));
  try {
    unpackDebianPackage("hershey-fonts-data", folder, ["./usr/share/hershey-fonts"]);
    return readFonts(join(folder, "usr/share/hershey-fonts"));
  } finally {
    rmSync(folder, { recursive: true });
  }
}

/** @param {string} folder @returns {Map<string, Drawing>} */
function readFonts(folder) {
  /** @type {Map<string, Drawing>} */
  const drawings = new Map();
  const script = readFont(join(folder, "scripts.jhf"));
  for (let i = 0; i < 26; i++) {
    const letter = String.fromCharCode(65 + i);
    drawings.set(`\\mathcal{${letter}}`, /** @type {Drawing} */ (script[33 + i]));
  }
  const greek = readFont(join(folder, "greeks.jhf"));
  for (const [offset, names] of /** @type {[number, string][]} */ ([
    [33, capitalLetters],
    [65, greekLetters],
  ])) {
    names.split(" ").forEach((name, i) => {
      if (name.length > 1) drawings.set(`\\${name}`, /** @type {Drawing} */ (greek[offset + i]));
    });
  }
  return drawings;
}

/** A glyph is a line: five characters of number, three of length, then pairs of characters whose
 * distance from "R" is a coordinate; " R" lifts the pen.
 * @param {string} path @returns {Drawing[]} */
function readFont(path) {
  const glyphs = [];
  for (const line of readFileSync(path, "latin1").split(/\r?\n/)) {
    const pairs = line.slice(10).match(/../g) ?? [];
    const strokes = pairs.join("").length ? splitStrokes(pairs) : [];
    glyphs.push(strokes);
  }
  return glyphs;
}

/** @param {string[]} pairs @returns {Drawing} */
function splitStrokes(pairs) {
  /** @type {Drawing} */
  const strokes = [[]];
  for (const pair of pairs) {
    if (pair === " R") strokes.push([]);
    else strokes.at(-1)?.push({ x: toField(pair, 0), y: toField(pair, 1) });
  }
  return strokes.filter(({ length }) => length > 1);
}

/** The fonts' capitals are 21 units high, our field is 9. @param {string} pair @param {number} index */
const toField = (pair, index) => ((pair.charCodeAt(index) - 82) * 9) / 21 + 4.5;
