/*
 * Loads the fonts that an analysis of the document found and returns their families once loading
 * has succeeded. A caller can pass its own analysis to skip the default one.
 */
import { logService } from "../../model/environment/logService.ts";
import type { EditorModel, PageSettings } from "../../model/records/types.ts";
import { fontCssLoader } from "./fontCssLoader.ts";
import { type FontsAnalysis, fontsAnalyzer } from "./fontsAnalyzer.ts";

export const documentFontsLoader = {
  /** Loads what the document needs to be laid out, and gives its font families. */
  async fetch(
    root: EditorModel & { readonly pageSettings?: PageSettings | undefined },
    analysis: FontsAnalysis = fontsAnalyzer.analyze(root, root.pageSettings),
  ): Promise<readonly string[]> {
    const families = [...analysis.foundFontFamilies];
    logService.info(`fonts of the document: ${families.join(", ")}`);
    try {
      await fontCssLoader.loadFonts(analysis);
    } catch (error) {
      logService.error(error);
      // A plain object in the form of a managed error, with a message fit for the user; the cause
      // itself goes only to the log.
      throw {
        isManaged: true,
        status: 500,
        message: "Problem on Loading Fonts, you may need to refresh the page",
      };
    }
    return families;
  },
};
