// The pieces of composed stretchy symbols. The page puts a long arrow, a tall bar or a wide brace
// together from text: an end piece, a repeated one, another end piece. They stand at fixed
// character codes (U+23DC to U+243F) of every math-mode face. An arrow is cut at its shaft.
import opentype from "opentype.js";
import { glyphOf } from "./fontFile.mjs";
import {
  addRectangle,
  commandPoints,
  endPiece,
  shaftCut,
  shaftOf,
  shaftPiece,
  transformed,
} from "./outlines.mjs";

/** @import { Path } from "opentype.js" */
/** @import { BaseFont, FaceGlyph, FaceGlyphs } from "./fontFile.mjs" */

/** The repeated piece is long, so that most symbols need one and have no joint that could show.
 * `ComposedSymbol` counts on it. */
const repeatedLength = 20_000;
// The page clips every piece at a whole pixel: ink must reach that far beyond its box
const overlap = 100;

/** Left end, repeated piece, right end; 0 where a symbol shares or needs none.
 * @type {[string, number, number, number][]} */
const horizontalSlots = [
  ["←", 0x23ee, 0x23ed, 0],
  ["→", 0, 0x23ea, 0x23eb],
  ["⇐", 0x2424, 0x2426, 0],
  ["⇒", 0, 0, 0x2425],
  ["⇄", 0x2427, 0, 0x2428],
  ["⇆", 0x2429, 0x242b, 0x242a],
  ["=", 0, 0x242c, 0],
  ["↩", 0x242d, 0, 0x242e],
  ["↪", 0x242f, 0x2431, 0x2430],
  ["↦", 0x2432, 0x2434, 0x2433],
  ["↽", 0x2435, 0x2437, 0],
  ["⇁", 0, 0, 0x2436],
  ["↼", 0x2438, 0x243a, 0],
  ["⇀", 0, 0, 0x2439],
  ["⇋", 0x243b, 0x243f, 0x243c],
  ["⇌", 0x243d, 0, 0x243e],
];

/** Top end, repeated piece, bottom end, and the height of the box that shows the bottom end, in
 * thousandths of an em.
 * @type {[string, number, number, number, number][]} */
const verticalSlots = [
  ["‖", 0, 0x23f0, 0, 0],
  ["⌈", 0x23f2, 0x23f3, 0, 0],
  ["⌉", 0x23f4, 0x23f5, 0, 0],
  ["⌊", 0, 0x23f7, 0x23f6, 350],
  ["⌋", 0, 0x23f9, 0x23f8, 350],
  ["↑", 0x23fa, 0x23fb, 0, 0],
  ["↓", 0, 0x23fd, 0x23fc, 400],
  ["↕", 0x23fe, 0x2400, 0x23ff, 400],
  ["⇑", 0x2401, 0x2402, 0, 0],
  ["⇓", 0, 0x2404, 0x2403, 500],
];

/** Left end, repeated piece, point, right end, and the whole brace.
 * @type {[string, number, number, number, number, number][]} */
const braceSlots = [
  ["⏞", 0x23dc, 0x23df, 0x23dd, 0x23de, 0x23e5],
  ["⏟", 0x23e0, 0x23e3, 0x23e1, 0x23e2, 0x23e6],
];
// Widths of the boxes that show a brace's parts, in thousandths of an em
const bracePartWidths = [700, repeatedLength, 600, repeatedLength, 700];

const leastCurl = 190;
const [topMargin, bottomMargin, sideMargin] = [100, 60, 30];

/** @param {BaseFont} base a font of 1000 units with a MATH table
 * @param {{ ascender: number, descender: number }} metrics of the face that will hold the pieces
 * @returns {FaceGlyphs} */
export function slotGlyphs({ font, math }, { ascender, descender }) {
  // Vertical pieces fill a line box of 1.2 em, so they must know where its top lies
  const lineTop = 600 + (ascender + descender) / 2;
  const lineBottom = lineTop - 1200;
  /** @type {FaceGlyphs} */
  const slots = new Map();
  const put = (/** @type {number} */ code, /** @type {FaceGlyph} */ glyph) => {
    if (code) slots.set(code, glyph);
  };

  for (const [char, left, middle, right] of horizontalSlots) {
    const path = glyphOf(font, char)?.path;
    if (!path) continue;
    const { x1, x2 } = path.getBoundingBox();
    // End pieces keep little of the shaft, so that a short arrow has room for two of them
    const [shaftStart, shaftEnd] = shaftOf(path, 0);
    const stub = Math.min(40, (shaftEnd - shaftStart) / 2);
    const [leftCut, rightCut] = [shaftStart + stub, shaftEnd - stub];
    const leftWidth = Math.ceil(leftCut - x1);
    put(left, {
      path: endPiece(transformed(path, { dx: -x1 }), 0, leftCut - x1, -1, leftWidth + overlap),
      advanceWidth: leftWidth,
    });
    put(middle, {
      path: shaftPiece(path, 0, leftCut, -overlap, repeatedLength + overlap),
      advanceWidth: repeatedLength,
    });
    put(right, {
      path: endPiece(transformed(path, { dx: -rightCut }), 0, 0, 1, -overlap),
      advanceWidth: Math.ceil(x2 - rightCut),
    });
  }

  for (const [char, top, middle, bottom, bottomHeight] of verticalSlots) {
    const path = glyphOf(font, char)?.path;
    if (!path) continue;
    const { x1, x2, y1, y2 } = path.getBoundingBox();
    const cut = shaftCut(path, 1);
    const advanceWidth = x2 - x1 + 2 * sideMargin;
    const at = (/** @type {number} */ dy) => transformed(path, { dx: sideMargin - x1, dy });
    const topShift = lineTop - topMargin - y2;
    const bottomShift = lineTop - bottomHeight + bottomMargin - y1;
    put(top, { path: endPiece(at(topShift), 1, cut + topShift, 1, lineBottom), advanceWidth });
    put(middle, {
      path: shaftPiece(at(0), 1, cut, lineTop - repeatedLength - overlap, lineTop + overlap),
      advanceWidth,
    });
    put(bottom, {
      path: endPiece(at(bottomShift), 1, cut + bottomShift, -1, lineTop + overlap),
      advanceWidth,
    });
  }

  for (const [char, left, repeated, point, right, whole] of braceSlots) {
    const glyph = glyphOf(font, char);
    const parts = math?.horizontal.get(font.charToGlyphIndex(char))?.parts;
    if (!glyph || !parts) continue;
    const box = glyph.path.getBoundingBox();
    put(whole, {
      path: transformed(glyph.path, { dx: -box.x1, dy: lineTop - bottomMargin - box.y2 }),
      advanceWidth: box.x2 - box.x1,
    });
    const partPaths = parts.map((part) => font.glyphs.get(part.glyph).path);
    const bar = partPaths[1]?.getBoundingBox() ?? { y1: 0, y2: 0 };
    const paths = partPaths.map((path) => withTallCurls(path, bar.y1, bar.y2));
    const dy = lineTop - bottomMargin - Math.max(...paths.map((path) => path.getBoundingBox().y2));
    paths.forEach((path, index) => {
      const advanceWidth = bracePartWidths[index] ?? 0;
      put([left, repeated, point, 0, right][index] ?? 0, {
        path: transformed(fittedBracePart(path, advanceWidth, index > 0, index < 4), { dy }),
        advanceWidth,
      });
    });
  }

  const rule = new opentype.Path();
  const thickness = math?.constants.radicalRuleThickness ?? 50;
  addRectangle(rule, -overlap, 400, repeatedLength + overlap, 400 + thickness);
  put(0x23e8, { path: rule, advanceWidth: repeatedLength });

  const dot = glyphOf(font, "\u0307")?.path;
  if (dot) {
    const { x1, x2 } = dot.getBoundingBox();
    put(0x2412, {
      path: transformed(dot, { dx: sideMargin - x1 }),
      advanceWidth: x2 - x1 + 2 * sideMargin,
    });
  }
  return slots;
}

/** A part of a brace in a box of its own: the straight bar at a joined end gives way first, and only
 * then is the curl squeezed. Joined ends reach beyond the box.
 * @param {Path} path @param {number} width @param {boolean} joinsLeft @param {boolean} joinsRight */
function fittedBracePart(path, width, joinsLeft, joinsRight) {
  const { x1, x2 } = path.getBoundingBox();
  const isLeftEnd = (/** @type {number} */ x) => joinsLeft && x - x1 < 1;
  const isRightEnd = (/** @type {number} */ x) => joinsRight && x2 - x < 1;
  const curl = path.commands
    .flatMap(commandPoints)
    .map(([x]) => x)
    .filter((x) => !isLeftEnd(x) && !isRightEnd(x));
  const start = Math.min(...curl);
  const curlWidth = Math.max(...curl) - start;
  const scale = Math.min(1, width / curlWidth);
  const space = width - curlWidth * scale;
  const offset = joinsLeft && joinsRight ? space / 2 : joinsLeft ? space : 0;

  const result = transformed(path, {});
  for (const command of result.commands) {
    for (const key of /** @type {const} */ (["x", "x1", "x2"])) {
      const x = command[key];
      if (x === undefined) continue;
      if (isLeftEnd(x)) command[key] = -overlap;
      else if (isRightEnd(x)) command[key] = width + overlap;
      else command[key] = offset + (x - start) * scale;
    }
  }
  return result;
}

/** The parts are made narrower than the font has them; without more height their curls would look
 * flat.
 * @param {Path} path @param {number} barBottom @param {number} barTop */
function withTallCurls(path, barBottom, barTop) {
  const { y1, y2 } = path.getBoundingBox();
  const above = Math.max(1, leastCurl / (y2 - barTop));
  const below = Math.max(1, leastCurl / (barBottom - y1));
  const stretched = (/** @type {number} */ y) => {
    if (y > barTop) return barTop + (y - barTop) * above;
    return y < barBottom ? barBottom - (barBottom - y) * below : y;
  };
  const result = transformed(path, {});
  for (const command of result.commands) {
    for (const key of /** @type {const} */ (["y", "y1", "y2"])) {
      if (command[key] !== undefined) command[key] = stretched(command[key]);
    }
  }
  return result;
}
