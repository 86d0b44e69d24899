import type { FixedContextHandler } from "../editor-view/types.ts";
import type {
  CommonExportOptions,
  ExportRequest,
  FileExportOptions,
  ImageExportState,
} from "./types.ts";

const defaults: ImageExportState = {
  imageType: "SVG",
  scale: 2,
  padding: 2,
  transparent: false,
  vectorTextNoExtraBorder: false,
  vectorTextNoExtraBorderForPdf: true,
  noGrid: false,
};

let cachedState: ImageExportState | undefined;
let cachedStateForDiagram: ImageExportState | undefined;

/** The options of the last export of a formula and of a diagram, for as long as the page is open. */
export const exportStateStore = {
  getInitState: (isDiagram = false): ImageExportState =>
    (isDiagram ? cachedStateForDiagram : cachedState) ?? defaults,
  storeState(state: ImageExportState, isDiagram = false): void {
    if (isDiagram) cachedStateForDiagram = state;
    else cachedState = state;
  },

  stateToExport(
    state: ImageExportState,
    handler: FixedContextHandler,
    element: HTMLElement,
  ): ExportRequest {
    return {
      element,
      options: { ...exportStateStore.getCommonExportOptions(state, handler), ...getType(state) },
    };
  },

  getCommonExportOptions(
    state: ImageExportState,
    handler: FixedContextHandler,
  ): CommonExportOptions {
    const funcs = handler.getMtFuncs();
    return {
      baseFamily: funcs.getbaseMathModeFontFamily(),
      subMathFont: funcs.getSubMathFont(),
      padding: state.padding,
      transparent: state.transparent,
      bgColor: handler.getMainThemeColor(),
      vectorTextNoExtraBorder:
        state.imageType === "PDF"
          ? state.vectorTextNoExtraBorderForPdf
          : state.vectorTextNoExtraBorder,
      noGrid: state.noGrid,
      dzc: funcs.getDocZoomContainer(),
      rootUpdater: funcs.getBatchUpdater(),
    };
  },
};

function getType({ imageType, scale }: ImageExportState) {
  const types = {
    PNG: { type: "png", scale },
    SVG: { type: "svg" },
    PDF: { type: "pdf" },
  } as const satisfies Record<ImageExportState["imageType"], Partial<FileExportOptions>>;
  return types[imageType];
}
