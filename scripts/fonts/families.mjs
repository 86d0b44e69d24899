// Every font family that the page knows: what it is made from, and its faces.
import { existsSync } from "node:fs";
import { join } from "node:path";
import { addedGlyphs, standInGlyphs } from "./addedGlyphs.mjs";
import { readFont } from "./fontFile.mjs";
import { cacheFolder, copyFont, packageFile, writeBuilt, writeFont } from "./fontFolder.mjs";
import { glyphData } from "./glyphData.mjs";
import { slotGlyphs } from "./glyphSlots.mjs";
import { mathStyles, ordinaryMathGlyphs, styleGlyphs } from "./mathAlphabets.mjs";
import { sansFaces } from "./sansFaces.mjs";

/** @import { BaseFont, FaceGlyphs, FaceMetrics } from "./fontFile.mjs" */
/** @import { MathStyle } from "./mathAlphabets.mjs" */

/** A face as the style sheet declares it; `range` limits it to its own characters, `metrics` stand in
 * place of the file's own. A font of the machine with the `localName` comes before the file.
 * @typedef {{ family: string, file: string, localName?: string, isBold?: boolean, isItalic?: boolean, range?: FaceGlyphs, metrics?: FaceMetrics }} Face */

/** `build` writes the files. A family with a `directory` has a style sheet of its own there. One with
 * a stand-in is built even when its sources are missing.
 * @typedef {{ name: string, sources: string[], directory?: string, hasStandIn?: boolean, build: () => Face[] }} Family */

/** The font's own alternate letters for a style, by OpenType feature, where two styles share one
 * alphabet of Unicode.
 * @typedef {Partial<Record<MathStyle, string>>} StyleFeatures */

const stixTwoFile = packageFile(
  "@expo-google-fonts/stix-two-math/400Regular/STIXTwoMath_400Regular.ttf",
);
const sansOwnStyles = ["Mathit", "Mathbf", "Bold"];

/** @type {Family[]} */
export const fontFamilies = [
  standardFamily("Arial", "Arimo"),
  standardFamily("Times New Roman", "Tinos"),
  standardFamily("Courier New", "Cousine"),
  // Code is set in it on every machine.
  standardFamily("Cousine", "Cousine"),
  legacyFamily("Asana", "Asana-Math.otf", "Asana", { Mathcal: "salt" }),
  legacyFamily("LatinModern", "latinmodern-math.otf", "latinmodern", {}),
  legacyFamily("ThickerLm", "NewCMMath-Book.otf", "thickerlm", { Mathscr: "ss01" }),
  { name: "Sans", sources: [], build: buildSans },
  openTypeFamily("Fira", "fira", join(cacheFolder, "FiraMath-Regular.otf"), {}, [
    "Mathcal",
    "Mathscr",
    "Mathfrak",
  ]),
  openTypeFamily("StixTwo", "stix-two", stixTwoFile, { Mathscr: "ss01" }),
  openTypeFamily("Libertinus", "libertinus", join(cacheFolder, "LibertinusMath-Regular.otf"), {}),
  computerModern("Computer Modern Serif", "Serif", "serif", ["rm", "bx", "ti", "bi"]),
  computerModern("Computer Modern Sans", "Sans", "sans-serif", ["ss", "sx", "si", "so"]),
  computerModern("Computer Modern Typewriter", "Typewriter", "typewriter-text", [
    "tt",
    "tb",
    "it",
    "tx",
  ]),
  textFamily(
    "Thicker Computer Modern Serif",
    "computer-modern/BookSerif",
    ["Book", "Bold", "BookItalic", "BoldItalic"].map((style) => ({
      name: `NewCM10-${style}`,
      source: join(cacheFolder, `NewCM10-${style}.otf`),
    })),
  ),
  {
    name: "FontAwesome",
    sources: [packageFile("font-awesome/fonts/fontawesome-webfont.woff2")],
    build() {
      const file = "fontawesome-webfont.woff2";
      copyFont(packageFile(`font-awesome/fonts/${file}`), file);
      return [{ family: "FontAwesome", file }];
    },
  },
];

/** @param {string} name @param {string} sourceFile @param {string} prefix of its file names
 * @param {StyleFeatures} features @returns {Family} */
function legacyFamily(name, sourceFile, prefix, features) {
  const ownSource = join(cacheFolder, sourceFile);
  const isDefault = name === "Asana";
  return {
    name,
    sources: [ownSource],
    // Every formula relies on the default font, so another one takes its name where it can't be had
    hasStandIn: isDefault,
    build() {
      const source = existsSync(ownSource) ? ownSource : stixTwoFile;
      return buildMathFaces({
        name,
        source,
        base: readFont(source),
        baseFile: isDefault ? "Asana-Math.otf" : `${prefix}-math.otf`,
        modeFile: `${prefix}-math-mode.otf`,
        styleFile: (style) => `types-generated/${prefix}-${style.toLowerCase()}.otf`,
        styles: mathStyles,
        features,
      });
    },
  };
}

/** @param {string} name @param {string} directory @param {string} source
 * @param {StyleFeatures} features @param {MathStyle[]} [lacking] @returns {Family} */
function openTypeFamily(name, directory, source, features, lacking = []) {
  return {
    name,
    directory,
    sources: [source],
    build() {
      const base = readFont(source);
      writeBuilt(`${directory}/glyphs.json`, JSON.stringify(glyphData(base)));
      return buildMathFaces({
        name,
        source,
        base,
        baseFile: `${directory}/${name}.otf`,
        modeFile: `${directory}/${name}-Math.otf`,
        styleFile: (style) => `${directory}/${name}-${style}.otf`,
        styles: mathStyles.filter((style) => !lacking.includes(style)),
        features,
      });
    },
  };
}

/** @param {object} options
 * @param {string} options.name
 * @param {string} options.source
 * @param {BaseFont} options.base
 * @param {string} options.baseFile
 * @param {string} options.modeFile
 * @param {(style: MathStyle) => string} options.styleFile
 * @param {MathStyle[]} options.styles
 * @param {StyleFeatures} options.features
 * @returns {Face[]} */
function buildMathFaces(options) {
  const { name, source, base, baseFile, modeFile, styleFile, styles, features } = options;
  const { font } = base;
  // Asana's own line reaches as far down as up, so its letters would stand above the middle of
  // every line and its scripts too low.
  const metrics = name === "Asana" ? { ...font, ascender: 900, descender: -250 } : font;
  // Asana stands behind every other family, and nothing behind Asana
  const added = addedGlyphs(font, name === "Asana" ? readFont(stixTwoFile).font : undefined);
  const addedFile = baseFile.replace(".otf", "-added.otf");

  if (name === "Asana" && source === stixTwoFile) {
    writeFont(baseFile, name, metrics, standInGlyphs(font));
  } else copyFont(source, baseFile);
  writeFont(addedFile, `${name} Added`, metrics, added);
  const mathGlyphs = [...added, ...ordinaryMathGlyphs(font), ...slotGlyphs(base, metrics)];
  writeFont(modeFile, `${name} Math`, metrics, new Map(mathGlyphs));
  for (const style of styles) {
    writeFont(
      styleFile(style),
      `${name} ${style}`,
      metrics,
      styleGlyphs(font, style, features[style]),
    );
  }
  return [
    { family: name, file: baseFile, ...(metrics !== font && { metrics }) },
    { family: name, file: addedFile, range: added },
    { family: `${name}-Math`, file: modeFile },
    ...styles.map((style) => ({
      family: `${name}-${style}`,
      file: styleFile(style),
      isBold: style === "Mathbf" || style === "Bold",
    })),
  ];
}

/** @returns {Face[]} */
function buildSans() {
  const { metrics, faces } = sansFaces();
  for (const { name, file, glyphs } of faces) writeFont(file, name, metrics, glyphs);
  return [
    ...faces.map(({ name, file, isBold }) => ({ family: name, file, isBold })),
    // No sans font has the other alphabets: they are Asana's
    ...mathStyles
      .filter((style) => !sansOwnStyles.includes(style))
      .map((style) => ({
        family: `Sans-${style}`,
        file: `types-generated/Asana-${style.toLowerCase()}.otf`,
      })),
  ];
}

/** A family that documents rely on and many machines lack: a free font with letters of the same
 * widths takes its name there, so that lines and pages break alike.
 * @param {string} name @param {string} substitute @returns {Family} */
function standardFamily(name, substitute) {
  const styles = ["400Regular", "700Bold", "400Regular_Italic", "700Bold_Italic"];
  const endings = ["", " Bold", " Italic", " Bold Italic"];
  return textFamily(
    name,
    "standard",
    styles.map((style, index) => ({
      name: `${substitute}_${style}`,
      ...(name !== substitute && { localName: name + endings[index] }),
      source: packageFile(
        `@expo-google-fonts/${substitute.toLowerCase()}/${style}/${substitute}_${style}.ttf`,
      ),
    })),
  );
}

/** @param {string} name @param {string} directory @param {string} source @param {string[]} files
 * @returns {Family} */
function computerModern(name, directory, source, files) {
  const styles = ["500-roman", "700-roman", "500-italic", "700-italic"];
  return textFamily(
    name,
    `computer-modern/${directory}`,
    files.map((file, index) => ({
      name: `cmun${file}`,
      source: packageFile(`computer-modern/fonts/cmu-${source}-${styles[index]}.ttf`),
    })),
  );
}

/** @param {string} name @param {string} directory
 * @param {{ name: string, source: string, localName?: string }[]} files regular, bold, italic, bold italic
 * @returns {Family} */
function textFamily(name, directory, files) {
  return {
    name,
    sources: files.map(({ source }) => source),
    build: () =>
      files.flatMap(({ name: fileName, source, localName }, index) => {
        const path = `others-text-mode/${directory}/${fileName}`;
        const style = { family: name, isBold: index % 2 === 1, isItalic: index > 1 };
        const { font } = readFont(source);
        const added = addedGlyphs(font);
        copyFont(source, `${path}.otf`);
        const face = { ...style, file: `${path}.otf`, ...(localName && { localName }) };
        if (!added.size) return [face];
        writeFont(`${path}-added.otf`, `${name} Added`, font, added);
        return [face, { ...style, file: `${path}-added.otf`, range: added }];
      }),
  };
}
