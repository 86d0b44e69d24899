// The bytes of font files, for the exporters that draw text as outlines. Each family is fetched
// once.
import { logService } from "../../model/environment/logService.ts";
import { staticAssets } from "../../model/environment/staticAssets.ts";
import type { FontData, FontDataLoader } from "../../model/fonts/mathFontsDataHolder.ts";
import { missingFontFamilies } from "./fontAvailability.ts";
import { fontsInfo } from "./fontsInfo.ts";

interface LoadedFamily {
  readonly baseFamilyName: string;
  /** By face name. */
  readonly fonts: ReadonlyMap<string, FontData>;
}

/**
 * Holds families with at least one face, so an empty result is never kept.
 */
const loadedMap = new Map<string, LoadedFamily>();
/**
 * Requests under way, shared by callers that ask for the same family before its files have come.
 */
const loadingMap = new Map<string, Promise<LoadedFamily>>();

export const fontsDataLoader = {
  loadFontDataIfRequire(name: string, isBold: boolean, isItalic: boolean) {
    // System names such as "helvet" end here too, as they aren't shipped under that name. The
    // answer is a plain undefined, so a caller can tell without waiting.
    if (!fontsInfo.isFontLoadable(name)) return undefined;
    return findFace(name, isBold, isItalic);
  },
  async loadFontsDataFromFamilyNames(
    names: readonly string[],
  ): Promise<ReadonlyMap<string, FontData>> {
    // Names that can't be loaded are left out silently, but one family that fails rejects the
    // whole call.
    const families = await Promise.all(names.filter(fontsInfo.isFontLoadable).map(loadFamily));
    return new Map(families.flatMap(({ fonts }) => [...fonts]));
  },
} satisfies FontDataLoader & Record<string, unknown>;

async function findFace(
  name: string,
  bold: boolean,
  italic: boolean,
): Promise<FontData | undefined> {
  const { fonts } = await loadFamily(name);
  // "Arial" with both flags looks up "Arial-Bold-Italic". A math name is looked up unchanged,
  // whatever the flags.
  return fonts.get(fontsInfo.constructFullFontName(name, { bold, italic }));
}

async function loadFamily(name: string): Promise<LoadedFamily> {
  // Both maps are keyed by the family, so "arial" and "Arial-Bold" share the entry of "Arial".
  const [family] = fontsInfo.fetchFontInfoOfFamily(name);
  const known = loadedMap.get(family);
  if (known) return known;
  // Nothing is awaited between this lookup and the `set` below, so two callers can't both start a
  // fetch.
  let loading = loadingMap.get(family);
  if (!loading) {
    logService.info("fonts data no cache hit");
    loading = fetchFamily(family);
    loadingMap.set(family, loading);
  }
  try {
    const loaded = await loading;
    // A family that the set-up is still fetching is asked for again
    if (loaded.fonts.size) loadedMap.set(family, loaded);
    return loaded;
  } finally {
    // Runs after a failure as well, so the next call fetches again instead of meeting the same
    // rejected promise.
    loadingMap.delete(family);
  }
}

async function fetchFamily(family: string): Promise<LoadedFamily> {
  if ((await missingFontFamilies()).has(family)) {
    return { baseFamilyName: family, fonts: new Map() };
  }
  // One face that can't be fetched rejects the family, so no partly filled family is kept.
  const fonts = await Promise.all(
    fontsInfo.getFontFullNameList(family).map(async (fullName) => {
      const relativeUrl = fontsInfo.getFontUrl(fullName) ?? "";
      const response = await fetch(staticAssets.resolveStaticAssetPath(relativeUrl));
      if (!response.ok) throw new Error(`Could not load the font ${fullName}`);
      return { fullName, data: await response.arrayBuffer(), relativeUrl };
    }),
  );
  return {
    baseFamilyName: family,
    fonts: new Map(fonts.map((font) => [font.fullName, font])),
  };
}
