/*
 * Supplies fallback margins, paper size and header and footer content for printing, and adapts
 * styles and page settings to headers and footers. The defaults are built once, when the module
 * loads, so their readers share one object, while newRegion makes new arrays at each call.
 */
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type {
  HeaderFooterRegion,
  PageMargin,
  PageOrientation,
  PageSettings,
} from "../model/records/types.ts";
import type { PageSizeInfo } from "../model/styles/pageSizePresets.ts";

/** How documents kept their print settings before these became part of the page settings. */
interface PrintInfo {
  readonly marginInfo: PageMargin;
  readonly pageSizeInfo: PageSizeInfo & { readonly orientation: PageOrientation };
  readonly headerFooterModel: HeaderFooterRegion;
}

/**
 * One inch off each side of 8.5 by 11 leaves 6.5 by 9 inches for content.
 */
const defaultPrintInfo: PrintInfo = {
  marginInfo: { left: 1, top: 1, right: 1, bottom: 1, unit: "inch" },
  pageSizeInfo: {
    ...(appEnvironment.isTestEnv() ? { width: 8.27, height: 11.69 } : { width: 8.5, height: 11 }),
    unit: "inch",
    orientation: "portrait",
  },
  headerFooterModel: newRegion(),
};

export const printInfoDefaults = {
  defaultPrintInfo,
  newRegion,
  mathtypeStyleForHeaderFooter: {
    flexGrow: 1,
    padding: 0,
    marginTop: 0,
    minHeight: 96,
    width: "100%",
  },
  /** Headers and footers have no room for space between paragraphs. */
  extractPageSettingsForHeaderFooter: ({ paragraph: _, ...settings }: PageSettings): PageSettings =>
    settings,
};

/**
 * Function declarations are hoisted, so defaultPrintInfo can call this further up during module
 * loading.
 */
function newRegion(): HeaderFooterRegion {
  return { header: [modelFactory.createEmptyLine()], footer: [modelFactory.createEmptyLine()] };
}
