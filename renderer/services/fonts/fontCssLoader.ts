// Loads font faces and waits until they render: a page laid out before that would be measured wrong.
// None is loaded ahead: each that comes has the browser lay out all that is open anew.

import { logService } from "../../model/environment/logService.ts";
import { staticAssets } from "../../model/environment/staticAssets.ts";
import { getMathFontFamily } from "../../model/fonts/mathFontFamilies.ts";
import type { MathFontSource } from "../../model/fonts/mathFontRecord.ts";
import { setMathFontSource } from "../../model/fonts/openTypeMathFonts.ts";
import { missingFontFamilies } from "./fontAvailability.ts";
import type { FontsAnalysis } from "./fontsAnalyzer.ts";
import { type FontParsedInfo, fontsInfo } from "./fontsInfo.ts";

const loadFontTimeout = 15_000;
/** Without U and V, which some calligraphic faces lack. */
const mathCalCharToTest = "ABCDEFGHIJKLMNOPQRSTXYZW";

const loadedSet = new Set(["Asana"]);
const familyCss = new Map<string, Promise<void>>();
const loadingFamilies = new Map<string, Promise<void>>();

export const fontCssLoader = {
  loadFonts: (analysis: FontsAnalysis): Promise<void> =>
    fontCssLoader.loadFontsCssWith([...analysis.foundFontFamilies]),
  async loadFontsCssWith(families: readonly string[]): Promise<void> {
    await Promise.all(families.map(fontCssLoader.loadFontFullName));
  },

  /** All faces of the family that the name belongs to. */
  async loadFontFullName(name: string): Promise<void> {
    const [family, faces] = fontsInfo.fetchFontInfoOfFamily(name);
    if (loadedSet.has(family)) return;
    const pending = loadingFamilies.get(family) ?? loadFamily(family, faces);
    loadingFamilies.set(family, pending);
    try {
      await pending;
    } catch (error) {
      // The system always has a font to show in its place.
      if (!fontsInfo.isSystemFont(name)) throw error;
      logService.warn(error);
    } finally {
      loadingFamilies.delete(family);
    }
  },
};

async function loadFamily(family: string, faces: readonly FontParsedInfo[]): Promise<void> {
  if (!fontsInfo.isFontLoadable(family)) {
    loadedSet.add(family);
    return;
  }
  if ((await missingFontFamilies()).has(family)) {
    logService.warn(`${displayName(family)} is not on this machine, another font stands in for it`);
    return;
  }
  await loadAssets(family);
  await Promise.all(faces.map(loadFace));
  loadedSet.add(family);
}

/** The style sheet and the glyph data of a family that has a folder of its own. */
function loadAssets(family: string): Promise<void> | undefined {
  const sheet = fontsInfo.getFontStylesheetUrl(family);
  const glyphData = fontsInfo.getGlyphDataUrl(family);
  if (!sheet || !glyphData) return undefined;
  const known = familyCss.get(family);
  if (known) return known;
  const load = Promise.all([
    loadStylesheet(family, staticAssets.resolveStaticAssetPath(sheet)),
    loadGlyphData(family, staticAssets.resolveStaticAssetPath(glyphData)),
  ]).then(() => {});
  familyCss.set(family, load);
  load.catch(() => familyCss.delete(family));
  return load;
}

function loadStylesheet(family: string, address: string): Promise<void> {
  const link = document.createElement("link");
  link.rel = "stylesheet";
  link.href = address;
  return new Promise((resolve, reject) => {
    link.onload = () => resolve();
    link.onerror = () => {
      link.remove();
      reject(new Error(`Could not load ${displayName(family)} stylesheet`));
    };
    document.head.append(link);
  });
}

async function loadGlyphData(family: string, address: string): Promise<void> {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`Could not load ${displayName(family)} glyphs`);
  setMathFontSource(family, (await response.json()) as MathFontSource);
}

async function loadFace(face: FontParsedInfo): Promise<void> {
  if (face.fontMode !== "text-mode" && face.fontMode !== "math-mode") return;
  const isText = face.fontMode === "text-mode";
  const name = isText ? face.baseFontFamily : face.fullFontName;
  const weight = isText && face.bold ? "bold" : "normal";
  const style = isText && face.italic ? "italic" : "normal";
  const text = !isText && face.postfix === "Mathcal" ? mathCalCharToTest : undefined;

  const load = async () => {
    const declared = await document.fonts.load(`${style} ${weight} 16px "${name}"`, text);
    if (declared.length) return;
    // The family came to this machine after the page had read the style sheet
    const fullName = isText
      ? fontsInfo.constructFullFontName(name, { bold: face.bold, italic: face.italic })
      : name;
    const address = staticAssets.resolveStaticAssetPath(fontsInfo.getFontUrl(fullName) ?? "");
    document.fonts.add(await new FontFace(name, `url("${address}")`, { weight, style }).load());
  };
  await withTimeout(load(), `${name} did not load in time`);
}

function withTimeout(work: Promise<void>, message: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(message)), loadFontTimeout);
    work.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

function displayName(family: string): string {
  return getMathFontFamily(family).displayName ?? family;
}
