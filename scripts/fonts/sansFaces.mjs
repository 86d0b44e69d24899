// The family Sans: Arimo's letters, which are as wide as Arial's, over the symbols of Noto Sans
// Math, in fonts of 1000 units.
import { addedGlyphs } from "./addedGlyphs.mjs";
import { glyphOf, readFont } from "./fontFile.mjs";
import { packageFile } from "./fontFolder.mjs";
import { slotGlyphs } from "./glyphSlots.mjs";
import { mathSigns } from "./mathAlphabets.mjs";
import { transformed } from "./outlines.mjs";

/** @import { Font } from "opentype.js" */
/** @import { FaceGlyphs, FaceMetrics } from "./fontFile.mjs" */
/** @typedef {{ name: string, file: string, glyphs: FaceGlyphs, isBold?: boolean }} SansFace */

const textCharacters = [
  ...codes(0x20, 0x7e),
  ...codes(0xa0, 0x17f),
  ...codes(0x370, 0x3ff),
  ...codes(0x2010, 0x2026),
];
const slantedInMath = [...codes(0x41, 0x5a), ...codes(0x61, 0x7a), ...codes(0x3b1, 0x3c9)];

/** @returns {{ metrics: FaceMetrics, faces: SansFace[] }} */
export function sansFaces() {
  const arimo = (/** @type {string} */ style) =>
    readFont(packageFile(`@expo-google-fonts/arimo/${style}/Arimo_${style}.ttf`)).font;
  const symbols = readFont(
    packageFile("@expo-google-fonts/noto-sans-math/400Regular/NotoSansMath_400Regular.ttf"),
  );
  const [regular, italic] = [arimo("400Regular"), arimo("400Regular_Italic")];
  const metrics = { unitsPerEm: 1000, ascender: 905, descender: -212, names: symbols.font.names };

  /** @type {FaceGlyphs} */
  const whole = new Map();
  for (const code of Object.keys(symbols.font.tables.cmap.glyphIndexMap).map(Number)) {
    const glyph = code >= 0x20 && glyphOf(symbols.font, code);
    if (glyph) whole.set(code, glyph);
  }
  const added = addedGlyphs(symbols.font);
  const arimoLetters = lettersOf(regular, [...textCharacters, ...added.keys()]);
  for (const [code, glyph] of [...added, ...arimoLetters]) whole.set(code, glyph);

  return {
    metrics,
    faces: [
      { name: "Sans", file: "Sans-Math.otf", glyphs: whole },
      {
        name: "Sans-Math",
        file: "Sans-Math-mode.otf",
        glyphs: new Map([
          ...lettersOf(italic, slantedInMath),
          ...mathSigns(symbols.font),
          ...slotGlyphs(symbols, metrics),
        ]),
      },
      {
        name: "Sans-Mathit",
        file: "types-generated/Sans-mathit.otf",
        glyphs: lettersOf(italic, textCharacters),
      },
      {
        name: "Sans-Mathbf",
        file: "types-generated/Sans-mathbf.otf",
        glyphs: lettersOf(arimo("700Bold"), textCharacters),
        isBold: true,
      },
      {
        name: "Sans-Bold",
        file: "types-generated/Sans-bold.otf",
        glyphs: lettersOf(arimo("700Bold_Italic"), textCharacters),
        isBold: true,
      },
    ],
  };
}

/** @param {Font} font @param {number[]} characters @returns {FaceGlyphs} */
function lettersOf(font, characters) {
  const scale = 1000 / font.unitsPerEm;
  /** @type {FaceGlyphs} */
  const glyphs = new Map();
  for (const code of characters) {
    const glyph = glyphOf(font, code);
    if (!glyph) continue;
    glyphs.set(code, {
      path: transformed(glyph.path, { scaleX: scale, scaleY: scale }),
      advanceWidth: glyph.advanceWidth * scale,
    });
  }
  return glyphs;
}

/** @param {number} first @param {number} last */
function codes(first, last) {
  return Array.from({ length: last - first + 1 }, (_, index) => first + index);
}
