// Documents store only the settings that were ever set; readers take the merged record.
import { getMathFontFamily } from "../fonts/mathFontFamilies.ts";
import type { CaptionKindSettings, PageSettings, PageSize } from "../records/types.ts";
import { paragraphSpacing } from "./paragraphSpacing.ts";

const defaultPageSize: PageSize = {
  width: undefined,
  height: 1122,
  presetSize: undefined,
  sizeUnit: "px",
  margin: { left: 20, top: 15, right: 20, bottom: 20 },
};

/** In the order in which the merged record lists its fields. */
const defaults: MergedPageSettings = {
  worksheetLabels: undefined,
  fontName: "helvet",
  fontSize: 15,
  mathFontSize: 17,
  spellCheck: {},
  imageCaptions: createCaptions("Figure"),
  tableCaptions: createCaptions("Table"),
  diagramCaptions: createCaptions("Drawing"),
  mathFontName: "Asana",
  subMathFontName: "\\mathnormal",
  codeSectionFontSize: 15,
  isDarkMode: false,
  bracketSettings: {},
  compatibility: {},
  pageSection: {},
  textLineHeight: 1.4,
  mathLineHeight: 1.2,
  disableDelayRendering: false,
  disableDelayInDiagram: false,
  pageSize: defaultPageSize,
  printedPageSize: undefined,
  paragraph: paragraphSpacing.defaultParagraph,
  cites: { recentCslStyles: [] },
  mathTagRefs: { blockStyle: { color: "green" } },
  mathTags: {},
};

/** Every setting that has a default is there. */
export type MergedPageSettings = PageSettings & {
  readonly [K in Exclude<keyof PageSettings, "worksheetLabels" | "printedPageSize">]-?: NonNullable<
    PageSettings[K]
  >;
};

export const pageSettingsDefaults = {
  default: defaults,
  defaultPageSize,

  /** A new record at every call, so keep one merged copy per document. Nested records replace
   * the default whole; their readers fill what is missing. */
  getOrDefault(settings: PageSettings | null | undefined): MergedPageSettings {
    if (!settings) return defaults;
    const merged: Record<string, unknown> = {};
    for (const [key, value] of Object.entries(defaults)) {
      // 0, false and the empty text count as unset; an empty list or record as set.
      merged[key] = settings[key as keyof PageSettings] || value;
    }
    // An unknown family gives the record of another one.
    const family = getMathFontFamily(merged.mathFontName as string);
    if (family.id !== merged.mathFontName) merged.mathFontName = defaults.mathFontName;
    return merged as unknown as MergedPageSettings;
  },
};

function createCaptions(name: string): readonly CaptionKindSettings[] {
  return [{ id: "1", name, numeringType: "default" }];
}
