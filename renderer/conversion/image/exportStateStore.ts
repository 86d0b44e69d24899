/*
 * Keeps the last export options in a module variable and turns them into a request for an export.
 * Fonts, background and zoom container are read from the editor handler when the request is built,
 * so they aren't part of the stored state.
 */
import type { FixedContextHandler } from "../../editor-view/types.ts";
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
};

let cachedState: ImageExportState | undefined;

/** The options of the last export, for as long as the page is open. */
export const exportStateStore = {
  getInitState: (): ImageExportState => cachedState ?? defaults,
  // Replaces the whole state and keeps the object itself, so a later change to that object would
  // show up in getInitState.
  storeState(state: ImageExportState): void {
    cachedState = state;
  },

  stateToExport(
    state: ImageExportState,
    handler: FixedContextHandler,
    element: HTMLElement,
  ): ExportRequest {
    return {
      target: { type: "math-export", element },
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
      dzc: funcs.getDocZoomContainer(),
      rootUpdater: funcs.getBatchUpdater(),
    };
  },
};

function getType({ imageType, scale }: ImageExportState) {
  // Only PNG takes the scale: a state of PNG with scale 2 gives type "png" and scale 2, while SVG
  // and PDF give just their type.
  const types = {
    PNG: { type: "png", scale },
    SVG: { type: "svg" },
    PDF: { type: "pdf" },
  } as const satisfies Record<ImageExportState["imageType"], Partial<FileExportOptions>>;
  return types[imageType];
}
