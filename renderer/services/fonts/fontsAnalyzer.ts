// Which font families a document uses.

import { mathFontTables } from "../../model/fonts/mathFontTables.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import type { EditorModel, PageSettings, TextFontKey } from "../../model/records/types.ts";
import { pageSettingsDefaults } from "../../model/styles/pageSettingsDefaults.ts";
import { fontsInfo } from "./fontsInfo.ts";

export interface FontsAnalysis {
  /** In the order found. */
  readonly foundFontFamilies: ReadonlySet<string>;
  /**
   * A family, not a key: "cmun-serif" in the settings comes out as "Computer Modern Serif".
   */
  readonly textModeDefaultFont: string;
  readonly mathModeFont: string;
}

/** Keys that aren't the name of their family. */
const fontKeyMap: ReadonlyMap<string, string> = new Map([
  ["cmun-serif", "Computer Modern Serif"],
  ["cmun-sans", "Computer Modern Sans"],
  ["cmun-typewriter", "Computer Modern Typewriter"],
  ["thickercm-serif", "Thicker Computer Modern Serif"],
]);

export const fontsAnalyzer = {
  analyze(root: EditorModel, pageSettings: PageSettings | undefined): FontsAnalysis {
    const settings = pageSettingsDefaults.getOrDefault(pageSettings);
    const textModeDefaultFont = familyOf(settings.fontName) || "helvet";
    const mathModeFont = familyOf(settings.mathFontName) || "Asana";
    // "Asana" is in the set whatever the settings say, and a set keeps it once if it is the math
    // font as well. These come first, before the fonts of the blocks.
    const foundFontFamilies = new Set([textModeDefaultFont, mathModeFont, "Asana"]);
    blockContents.visitBlocks(root, (block) => {
      // A code section brings this family with it, whether or not its style names a font.
      if (blockKinds.isCodeSection(block)) foundFontFamilies.add("Cousine");
      const fontName = block.style?.fontName;
      // Such a block adds nothing, since the default fonts are in the set already.
      if (fontName === undefined) return;
      // An empty name differs from an absent one: it gets this far and counts as the default text
      // font.
      foundFontFamilies.add(familyOf(fontName) || textModeDefaultFont);
    });
    return { foundFontFamilies, textModeDefaultFont, mathModeFont };
  },

  /** Neither shipped nor a system font that every machine has. */
  findUnknownFontFamilies: (families: readonly string[]): readonly string[] =>
    families.filter((family) => fontsInfo.parseFontInfo(family).fontMode === "not-found"),
};

function familyOf(key: TextFontKey): string {
  // An empty or absent key skips the lookup and comes back as it is, which lets the callers put
  // their own default after `||`.
  const name = key && mathFontTables.getFontNameOrLocalName(key);
  return fontKeyMap.get(name) ?? name;
}
