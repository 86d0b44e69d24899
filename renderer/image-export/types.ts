import type { BatchUpdater, DocZoomContainer } from "../editor-view/types.ts";
import type { MathFontFamilyId } from "../model/records/types.ts";

/** What the user chooses in the export dialog. */
export interface ImageExportState {
  readonly imageType: "SVG" | "PNG" | "PDF";
  /** Of a PNG: its pixels for one of the page. */
  readonly scale: number;
  /** In pixels of the page. */
  readonly padding: number;
  readonly transparent: boolean;
  /** Letters are as thin as their outlines; on the screen they look a little thicker. */
  readonly vectorTextNoExtraBorder: boolean;
  readonly vectorTextNoExtraBorderForPdf: boolean;
  /** Leaves out the grid of a diagram. */
  readonly noGrid: boolean;
}

export interface CommonExportOptions {
  readonly baseFamily: MathFontFamilyId;
  readonly subMathFont: string;
  readonly padding: number;
  readonly transparent: boolean;
  readonly bgColor: string;
  readonly vectorTextNoExtraBorder: boolean;
  readonly noGrid: boolean;
  readonly dzc: DocZoomContainer;
  readonly rootUpdater: BatchUpdater;
  /** For previews: a larger area gives a note in place of the picture. */
  readonly throwIfLinesMoreThan?: number;
}

export type FileExportOptions = CommonExportOptions &
  ({ readonly type: "png"; readonly scale: number } | { readonly type: "svg" | "pdf" });

export interface ExportRequest {
  /** The drawn math area, or the `math-diagram` element of a diagram. */
  readonly element: HTMLElement;
  readonly options: FileExportOptions;
}

/** Width and height are those of the content, in pixels of the page. */
export interface ExportResult<Data = Blob> {
  readonly width: number;
  readonly height: number;
  readonly data: Data;
}

/** One math area with options, all of the document, or a copy without any question. */
export type ImageExportRequestType = "single" | "all" | "clipboard" | "svg-to-clipboard";
