// The style faces: fonts whose plain letters show one of Unicode's mathematical alphabets, so that
// a document keeps plain letters and a font-family value does the rest.
import { glyphOf } from "./fontFile.mjs";
import { transformed } from "./outlines.mjs";

/** @import { Font } from "opentype.js" */
/** @import { FaceGlyph, FaceGlyphs } from "./fontFile.mjs" */
/** @typedef {{ letters: number, digits?: number, greek?: number }} Alphabet */
/** @typedef {keyof typeof alphabets} MathStyle */

// Where each alphabet begins: capital A, digit 0, capital Alpha
const alphabets = {
  Mathbf: { letters: 0x1d400, digits: 0x1d7ce, greek: 0x1d6a8 },
  Mathit: { letters: 0x1d434, greek: 0x1d6e2 },
  Bold: { letters: 0x1d468, digits: 0x1d7ce, greek: 0x1d71c },
  Mathscr: { letters: 0x1d49c },
  Mathcal: { letters: 0x1d49c },
  Mathfrak: { letters: 0x1d504 },
  Mathbb: { letters: 0x1d538, digits: 0x1d7d8 },
  Mathsf: { letters: 0x1d5a0, digits: 0x1d7e2 },
  Mathtt: { letters: 0x1d670, digits: 0x1d7f6 },
  Mathrm: undefined,
};
export const mathStyles = /** @type {MathStyle[]} */ (Object.keys(alphabets));

// Letters that Unicode had before it got the alphabets: their places there are empty
const lettersElsewhere = new Map([
  [0x1d455, 0x210e],
  [0x1d49d, 0x212c],
  [0x1d4a0, 0x2130],
  [0x1d4a1, 0x2131],
  [0x1d4a3, 0x210b],
  [0x1d4a4, 0x2110],
  [0x1d4a7, 0x2112],
  [0x1d4a8, 0x2133],
  [0x1d4ad, 0x211b],
  [0x1d4ba, 0x212f],
  [0x1d4bc, 0x210a],
  [0x1d4c4, 0x2134],
  [0x1d506, 0x212d],
  [0x1d50b, 0x210c],
  [0x1d50c, 0x2111],
  [0x1d515, 0x211c],
  [0x1d51d, 0x2128],
  [0x1d53a, 0x2102],
  [0x1d53f, 0x210d],
  [0x1d545, 0x2115],
  [0x1d547, 0x2119],
  [0x1d548, 0x211a],
  [0x1d549, 0x211d],
  [0x1d551, 0x2124],
]);

// A Greek alphabet holds Α to Ω (with ϴ between Ρ and Σ), ∇, α to ω, and these
const greekCapitals = "ΑΒΓΔΕΖΗΘΙΚΛΜΝΞΟΠΡϴΣΤΥΦΧΨΩ∇";
const greekSmall = "αβγδεζηθικλμνξοπρςστυφχψω∂ϵϑϰϕϱϖ";

/** What a style face shows. A letter that the alphabet lacks stays upright: without it the font
 * behind the face would show an italic one. `feature` names the font's own alternates, where they
 * are what the style asks for.
 * @param {Font} font @param {MathStyle} style @param {string} [feature]
 * @returns {FaceGlyphs} */
export function styleGlyphs(font, style, feature) {
  const alternates = new Map(
    feature
      ? (font.tables.gsub?.scripts ?? [])
          .flatMap(({ tag }) => font.substitution.getFeature(feature, tag) ?? [])
          .map(({ sub, by }) => [sub, Array.isArray(by) ? by[0] : by])
      : [],
  );
  const glyphs = new Map();
  for (const [plain = 0, styled = 0] of characters(style)) {
    const index =
      font.charToGlyphIndex(String.fromCodePoint(styled)) ||
      font.charToGlyphIndex(String.fromCodePoint(plain));
    if (index) glyphs.set(plain, font.glyphs.get(alternates.get(index) ?? index));
  }
  if (style === "Bold") giveRoom(glyphs);
  return glyphs;
}

/** Slanted letters become as wide as their ink, or a V runs into the bracket behind it. The page draws
 * an index back (`indexOverlap`).
 * @param {FaceGlyphs} glyphs */
function giveRoom(glyphs) {
  for (const [code, glyph] of glyphs) {
    glyphs.set(code, { path: glyph.path, advanceWidth: slantedWidth(glyph) });
  }
}

/** @param {FaceGlyph} glyph */
export function slantedWidth({ path, advanceWidth }) {
  return Math.max(advanceWidth, path.getBoundingBox().x2);
}

/** The slanted letters and small Greek of ordinary math; capital Greek stays upright.
 * @param {Font} font @returns {FaceGlyphs} */
export function ordinaryMathGlyphs(font) {
  const glyphs = styleGlyphs(font, "Mathit");
  giveRoom(glyphs);
  for (const capital of greekCapitals) glyphs.delete(codeOf(capital));
  for (const [code, glyph] of mathSigns(font)) glyphs.set(code, glyph);
  const dotless = /** @type {const} */ ([
    ["ı", 0x1d6a4],
    ["ȷ", 0x1d6a5],
  ]);
  for (const [plain, styled] of dotless) {
    const glyph = glyphOf(font, styled);
    if (glyph) glyphs.set(codeOf(plain), glyph);
  }
  return glyphs;
}

/** A typed hyphen is a minus in mathematics, and an apostrophe a prime. Primes that the font means
 * to be set as superscripts are raised here.
 * @param {Font} font @returns {FaceGlyphs} */
export function mathSigns(font) {
  const signs = ["-−", "'′", "′′", "″″", "‴‴", "⁗⁗"];
  /** @type {FaceGlyphs} */
  const glyphs = new Map();
  for (const [typed = "", shown = ""] of signs) {
    const glyph = glyphOf(font, shown);
    if (!glyph) continue;
    if (typed === "-") {
      glyphs.set(codeOf(typed), glyph);
      continue;
    }
    const isLow = glyph.path.getBoundingBox().y1 < 0.2 * font.unitsPerEm;
    const path = isLow ? superscript(glyph.path, font.unitsPerEm) : glyph.path;
    // Without the room behind it, or the two primes of f'' stand apart.
    glyphs.set(codeOf(typed), { path, advanceWidth: path.getBoundingBox().x2 });
  }
  return glyphs;
}

/** @param {FaceGlyph["path"]} path @param {number} em */
function superscript(path, em) {
  const scale = 0.7;
  return transformed(path, { scaleX: scale, scaleY: scale, dy: 0.4 * em });
}

/** Pairs of a plain character and the one whose glyph it gets.
 * @param {MathStyle} style */
function characters(style) {
  /** @type {[number, number][]} */
  const pairs = [[0x20, 0x20]];
  const alphabet = /** @type {Alphabet | undefined} */ (alphabets[style]);
  if (!alphabet) {
    for (let code = 0x21; code < 0x7f; code++) pairs.push([code, code === 0x2d ? 0x2212 : code]);
    return pairs;
  }
  const { letters, digits, greek } = alphabet;
  for (let index = 0; index < 26; index++) {
    pairs.push([0x41 + index, letters + index], [0x61 + index, letters + 26 + index]);
  }
  if (digits) for (let index = 0; index < 10; index++) pairs.push([0x30 + index, digits + index]);
  if (greek) {
    const plain = [...greekCapitals, ...greekSmall];
    plain.forEach((char, index) => {
      pairs.push([codeOf(char), greek + index]);
    });
  }
  return pairs.map(([plain, styled]) => [plain, lettersElsewhere.get(styled) ?? styled]);
}

/** @param {string} char */
function codeOf(char) {
  return /** @type {number} */ (char.codePointAt(0));
}
