// The glyph data of an OpenType family (`MathFontSource`): what its stretchy symbols, accents and
// big operators are drawn from.
import { slantedWidth } from "./mathAlphabets.mjs";
import { commandPoints, shaftCut } from "./outlines.mjs";

/** @import { Path } from "opentype.js" */
/** @import { ArrowOutline, GlyphBounds, MathFontSource, SourceGlyph, StretchEntry } from "../../renderer/model/fonts/mathFontRecord.ts" */
/** @import { BaseFont } from "./fontFile.mjs" */
/** @import { Construction, Part } from "./mathTable.mjs" */

const verticalArrows = "↑↓↕⇑⇓⇕";
const horizontalArrows = "←→↔⇐⇒⇔↼↽⇀⇁⇋⇌⇄⇆↦↩↪↞↠";
const vertical = `()[]{}|‖⌊⌋⌈⌉⟨⟩/\\√∫∬∭∮∯∰∑∏∐⋃⋂⋁⋀⨀⨁⨂⨄⨆${verticalArrows}`;
const horizontal = `⏞⏟⏜⏝=\u0302\u0303${horizontalArrows}`;
const accents = "\u0300\u0301\u0302\u0303\u0306\u0307\u0308\u030a\u030c\u20db\u20dc";
const integrals = {
  "\\int": "∫",
  "\\iint": "∬",
  "\\iiint": "∭",
  "\\oint": "∮",
  "\\oiint": "∯",
  "\\oiiint": "∰",
};

/** @param {BaseFont} base @returns {MathFontSource} */
export function glyphData({ font, math }) {
  if (!math) throw new Error("The font has no MATH table");
  /** @type {Record<string, SourceGlyph>} */
  const glyphs = {};
  /** Keeps the glyph and gives its name. @param {number} index */
  const use = (index) => {
    const name = font.glyphs.get(index).name ?? `glyph${index}`;
    glyphs[name] ??= sourceGlyph(index);
    return name;
  };
  const present = (/** @type {string} */ chars) =>
    [...new Set(chars)].filter((char) => font.charToGlyphIndex(char) > 0);

  return {
    unitsPerEm: font.unitsPerEm,
    ...math.constants,
    symbols: Object.fromEntries(
      present(vertical + horizontal + accents).map((char) => [
        char,
        use(font.charToGlyphIndex(char)),
      ]),
    ),
    vertical: stretchEntries(vertical, math.vertical),
    horizontal: stretchEntries(horizontal, math.horizontal),
    integrals: Object.fromEntries(
      Object.entries(integrals)
        .filter(([, char]) => font.charToGlyphIndex(char) > 0)
        .map(([command, char]) => [command, sourceGlyph(font.charToGlyphIndex(char))]),
    ),
    arrows: Object.fromEntries(
      present(horizontalArrows + verticalArrows).map((char) => [char, arrowOutline(char)]),
    ),
    accentBaseHeights: Object.fromEntries(
      slantedLetters().map(({ letter, glyph }) => [letter, glyph.path.getBoundingBox().y2]),
    ),
    accentShifts: Object.fromEntries(
      slantedLetters().map(({ letter, index, glyph }) => {
        const middle = slantedWidth(glyph) / 2;
        return [letter, (math.accentPositions.get(index) ?? middle) - middle];
      }),
    ),
    glyphs,
  };

  /** @param {number} index @returns {SourceGlyph} */
  function sourceGlyph(index) {
    const { path, advanceWidth } = font.glyphs.get(index);
    const italicCorrection = math?.italics.get(index);
    return {
      bounds: boundsOf(path),
      width: advanceWidth,
      path: svgPath(path),
      ...(italicCorrection && { italicCorrection }),
    };
  }

  /** @param {string} chars @param {Map<number, Construction>} table
   * @returns {Record<string, StretchEntry>} */
  function stretchEntries(chars, table) {
    /** @type {Record<string, StretchEntry>} */
    const entries = {};
    // Some connectors are shorter than the font's own minimum overlap, and no assembly would pass
    const least = math?.constants.minConnectorOverlap ?? 0;
    for (const char of present(chars)) {
      const construction = table.get(font.charToGlyphIndex(char));
      if (!construction) continue;
      const { variants, parts } = construction;
      entries[char] = {
        variants: variants.map((variant) => ({ ...variant, glyph: use(variant.glyph) })),
        ...(parts && {
          parts: parts.map((part) => ({
            ...part,
            ...extentOf(part, table === math?.horizontal),
            glyph: use(part.glyph),
            start: Math.max(part.start, least),
            end: Math.max(part.end, least),
          })),
        }),
      };
    }
    return entries;
  }

  /** Where the part begins on its glyph, and how long it is. The ink says so, as some fonts' tables
   * are wrong; only a horizontal part may count its side bearings.
   * @param {Part} part @param {boolean} isHorizontal */
  function extentOf({ glyph, advance }, isHorizontal) {
    const { path, advanceWidth } = font.glyphs.get(glyph);
    if (isHorizontal && Math.abs(advanceWidth - advance) < 3) return { advance, origin: 0 };
    const { x1, y1, x2, y2 } = path.getBoundingBox();
    return isHorizontal
      ? { advance: rounded(x2 - x1), origin: rounded(x1) }
      : { advance: rounded(y2 - y1), origin: rounded(y1) };
  }

  /** @param {string} char @returns {ArrowOutline} */
  function arrowOutline(char) {
    const { path, name } = font.glyphs.get(font.charToGlyphIndex(char));
    const axis = verticalArrows.includes(char) ? 1 : 0;
    return {
      axis,
      bounds: boundsOf(path),
      cut: shaftCut(path, axis),
      commands: path.commands.map((command) => ({
        op: command.type,
        points: commandPoints(command),
      })),
      glyph: name ?? char,
    };
  }

  /** Accents stand over the slanted letters of ordinary math. */
  function slantedLetters() {
    return [..."ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"].map((letter, place) => {
      const slanted = String.fromCodePoint(letter === "h" ? 0x210e : 0x1d434 + place);
      const index = font.charToGlyphIndex(slanted) || font.charToGlyphIndex(letter);
      return { letter, index, glyph: font.glyphs.get(index) };
    });
  }
}

/** @param {Path} path @returns {GlyphBounds} */
function boundsOf(path) {
  const { x1, y1, x2, y2 } = path.getBoundingBox();
  return [rounded(x1), rounded(y1), rounded(x2), rounded(y2)];
}

/** @param {Path} path */
function svgPath(path) {
  return path.commands
    .map((command) => command.type + commandPoints(command).flat().map(rounded).join(" "))
    .join("");
}

/** @param {number} value */
function rounded(value) {
  return Math.round(value * 10) / 10;
}
