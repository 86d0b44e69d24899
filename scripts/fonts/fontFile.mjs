// Reads font files and writes derived ones.
import { readFileSync } from "node:fs";
import opentype from "opentype.js";
import { readMathTable } from "./mathTable.mjs";

/** @import { Font, Path } from "opentype.js" */
/** @import { MathTable } from "./mathTable.mjs" */
/** @typedef {{ font: Font, math?: MathTable }} BaseFont */
/** What a face shows for one character.
 * @typedef {{ path: Path, advanceWidth: number }} FaceGlyph */
/** By character code.
 * @typedef {Map<number, FaceGlyph>} FaceGlyphs */
/** @typedef {{ unitsPerEm: number, ascender: number, descender: number, names?: Font["names"] }} FaceMetrics */

/** @param {string} path @returns {BaseFont} */
export function readFont(path) {
  const bytes = readFileSync(path);
  const copy = bytes.buffer.slice(bytes.byteOffset, bytes.byteOffset + bytes.byteLength);
  return { font: opentype.parse(/** @type {ArrayBuffer} */ (copy)), math: readMathTable(bytes) };
}

/** The character's glyph, when the font has one.
 * @param {Font} font @param {string | number} char @returns {FaceGlyph | undefined} */
export function glyphOf(font, char) {
  const text = typeof char === "number" ? String.fromCodePoint(char) : char;
  const index = font.charToGlyphIndex(text);
  return index ? font.glyphs.get(index) : undefined;
}

/** The bytes of a new font. Derived fonts keep the copyright and the licence of their base, whose
 * reserved names they must not bear.
 * @param {string} name
 * @param {FaceMetrics} metrics
 * @param {FaceGlyphs} glyphs */
export function fontFileOf(name, metrics, glyphs) {
  const names = metrics.names?.windows ?? metrics.names?.macintosh ?? {};
  const missing = { name: ".notdef", unicode: 0, advanceWidth: 500, path: new opentype.Path() };
  const font = new opentype.Font({
    familyName: `Tolvane ${name}`,
    styleName: "Regular",
    unitsPerEm: metrics.unitsPerEm,
    ascender: metrics.ascender,
    descender: metrics.descender,
    copyright: names.copyright?.en,
    license: names.license?.en,
    createdTimestamp: 1,
    glyphs: [
      new opentype.Glyph(missing),
      ...[...glyphs]
        .sort(([a], [b]) => a - b)
        .map(
          ([unicode, { path, advanceWidth }]) =>
            new opentype.Glyph({
              name: `u${unicode.toString(16).toUpperCase().padStart(4, "0")}`,
              unicode,
              advanceWidth: Math.round(advanceWidth),
              path,
            }),
        ),
    ],
  });
  return withStoppedClock(() => Buffer.from(font.toArrayBuffer()));
}

/** The writer stamps the present time into the file; the same input must give the same file.
 * @template T @param {() => T} write */
function withStoppedClock(write) {
  const { getTime } = Date.prototype;
  Date.prototype.getTime = () => 0;
  try {
    return write();
  } finally {
    Date.prototype.getTime = getTime;
  }
}
