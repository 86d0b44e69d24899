// Characters that people type in formulas and that most of the fonts lack. They are made from the
// family's own letters, or taken from a font that has them. The base files stay as they are (saving
// them again would drop kerning and the MATH table), so these glyphs come in a file beside them,
// which the style sheet declares for just these characters.
import { glyphOf } from "./fontFile.mjs";
import { transformed } from "./outlines.mjs";

/** @import { Font } from "opentype.js" */
/** @import { FaceGlyph, FaceGlyphs } from "./fontFile.mjs" */

const subscripts = {
  ᵢ: "i",
  ᵣ: "r",
  ᵤ: "u",
  ᵧ: "γ",
  ₕ: "h",
  ₗ: "l",
  ₘ: "m",
  ₙ: "n",
  ₚ: "p",
  ₛ: "s",
  ₜ: "t",
  ⱼ: "j",
};
const scriptScale = 0.65;
const symbols = "□■△◇◆⌘▽▷◁▲▼▶◀◯ϵ⟮⟯⎰⎱";

/** @param {Font} font @param {Font} [symbolFont] gives the geometric symbols that are lacking
 * @returns {FaceGlyphs} */
export function addedGlyphs(font, symbolFont) {
  /** @type {FaceGlyphs} */
  const added = new Map();
  const em = font.unitsPerEm;
  const capitalHeight = heightOf(glyphOf(font, "H")) ?? 0.7 * em;
  /** @param {string} char @param {FaceGlyph | undefined} model @param {number} [scale] @param {number} [dy] */
  const add = (char, model, scale = 1, dy = 0) => {
    if (!model || glyphOf(font, char)) return;
    added.set(char.codePointAt(0) ?? 0, changed(model, scale, dy));
  };

  for (const [char, letter] of Object.entries(subscripts)) {
    add(char, glyphOf(font, letter), scriptScale, -0.14 * em);
  }
  add("ᵀ", glyphOf(font, "T"), scriptScale, capitalHeight * (1 - scriptScale) + 0.03 * em);
  add("☉", glyphOf(font, "⊙"));
  const ring = glyphOf(font, "∘") ?? glyphOf(font, "o");
  if (ring) {
    const { y1, y2 } = ring.path.getBoundingBox();
    const scale = (0.3 * em) / (y2 - y1);
    add("°", ring, scale, capitalHeight - y2 * scale);
  }
  for (const char of symbolFont ? symbols : "") {
    add(char, symbolFont && glyphOf(symbolFont, char));
  }

  // Some fonts hang the root from the baseline, as TeX wants it; as text it belongs on the line
  const root = glyphOf(font, "√");
  const rootTop = heightOf(root) ?? em;
  if (root && rootTop < 0.3 * em) added.set(0x221a, changed(root, 1, 0.8 * em - rootTop));

  // Asana's centred dots lie on the baseline like the others
  const dots = glyphOf(font, "⋯");
  const rise = (middleOf(glyphOf(font, "⋅")) ?? 0) - (middleOf(dots) ?? 0);
  if (dots && rise > 0.1 * em) added.set(0x22ef, changed(dots, 1, rise));
  return added;
}

/** A font that stands in for Asana, with big operators as high as Asana's own: the places of their
 * limits are set for these.
 * @param {Font} font @returns {FaceGlyphs} */
export function standInGlyphs(font) {
  const [bottom, top] = [-0.31 * font.unitsPerEm, 0.62 * font.unitsPerEm];
  /** @type {FaceGlyphs} */
  const glyphs = new Map();
  for (const code of Object.keys(font.tables.cmap.glyphIndexMap).map(Number)) {
    const glyph = glyphOf(font, code);
    if (glyph) glyphs.set(code, glyph);
  }
  for (const char of "∑∏∐⋃⋂⋁⋀⨀⨁⨂⨄⨆") {
    const glyph = glyphOf(font, char);
    if (!glyph) continue;
    const { y1, y2 } = glyph.path.getBoundingBox();
    const scale = (top - bottom) / (y2 - y1);
    glyphs.set(char.codePointAt(0) ?? 0, changed(glyph, scale, top - y2 * scale));
  }
  return glyphs;
}

/** @param {FaceGlyph | undefined} glyph */
function heightOf(glyph) {
  return glyph?.path.getBoundingBox().y2;
}

/** @param {FaceGlyph | undefined} glyph */
function middleOf(glyph) {
  const box = glyph?.path.getBoundingBox();
  return box && (box.y1 + box.y2) / 2;
}

/** @param {FaceGlyph} glyph @param {number} scale @param {number} dy @returns {FaceGlyph} */
function changed({ path, advanceWidth }, scale, dy) {
  return {
    path: transformed(path, { scaleX: scale, scaleY: scale, dy }),
    advanceWidth: advanceWidth * scale,
  };
}
