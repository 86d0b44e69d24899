// How the exporters that draw glyph outlines reach the page's font services: the page entry sets
// both once, before any export can run.
export interface FontCatalogue {
  isFontLoadable(name: string): boolean;
  isFontBold(name: string): boolean;
  isTextModeFontItalic(name: string): boolean;
}

export interface FontData {
  readonly fullName: string;
  readonly data: ArrayBuffer;
  readonly relativeUrl: string;
}

export interface FontDataLoader {
  /** Nothing for a face that can't be loaded. */
  loadFontDataIfRequire(
    name: string,
    isBold: boolean,
    isItalic: boolean,
  ): Promise<FontData | undefined> | undefined;
}

let fontsInfo: FontCatalogue | undefined;
let fontsDataLoader: FontDataLoader | undefined;

export const mathFontsDataHolder = {
  setFontsInfo(catalogue: FontCatalogue): void {
    fontsInfo = catalogue;
  },
  getFontsInfo: (): FontCatalogue | undefined => fontsInfo,
  setFontsDataLoader(loader: FontDataLoader): void {
    fontsDataLoader = loader;
  },
  getFontsDataLoader: (): FontDataLoader | undefined => fontsDataLoader,
};
