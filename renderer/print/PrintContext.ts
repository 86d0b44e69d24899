import type {
  HeaderFooterRegion,
  PageMargin,
  PageOrientation,
  PageSize,
  PrintedPageSize,
} from "../model/records/types.ts";
import { pageSizePresets } from "../model/styles/pageSizePresets.ts";
import type { HeaderFooterElements, PageMargins, PageSide } from "./types.ts";

export interface Size {
  readonly width: number;
  readonly height: number;
}

interface PageSizes {
  readonly page: Size;
  readonly content: Size;
}

export type PrintCssParams =
  | {
      readonly type: "preset";
      readonly orientation: PageOrientation;
      readonly presetSize: string;
    }
  | { readonly type: "absolute"; readonly widthPixel: number; readonly heightPixel: number };

type SideHeights = Readonly<Record<PageSide, number>>;

/** One print request's settings in pixels. */
export class PrintContext {
  readonly printInfo: PrintedPageSize;
  /** The same with margins in which headers and footers of these heights can be read. */
  readonly withRoomFor: (heights: SideHeights) => PrintContext;
  private readonly presetSize: string;
  private readonly orientation: PageOrientation;
  private readonly margin: PageMargin;
  /** Turned when the settings say so. */
  private readonly sizes: PageSizes;

  /** @param documentHeight as the document is drawn, for a single page that holds all of it */
  constructor(
    printInfo: PrintedPageSize,
    documentSize: PageSize,
    documentHeight: number,
    heights: SideHeights = { header: 0, footer: 0 },
  ) {
    const isWhole = printInfo.presetSize === "whole-doc";
    const size = isWhole || printInfo.presetSize === "same-as-doc" ? documentSize : printInfo;
    this.printInfo = printInfo;
    this.withRoomFor = (found) => new PrintContext(printInfo, documentSize, documentHeight, found);
    // A page as tall as the document is no paper size, whatever paper the document is made for.
    this.presetSize = (!isWhole && size.presetSize) || "custom";
    this.orientation = (!isWhole && printInfo.orientation) || "portrait";
    const { width, height } = getPageSize(size);
    const isTurned = this.presetSize !== "custom" && this.orientation === "landscape";
    const page = isTurned ? { width: height, height: width } : { width, height };
    const margin = pageSizePresets.getMaringOrDefaultInPixel(size.margin);
    const most = isWhole ? Number.POSITIVE_INFINITY : page.height / 3;
    const top = growMargin(margin.top, heights.header, most);
    const bottom = growMargin(margin.bottom, heights.footer, most);
    this.margin = { ...margin, top, bottom };
    this.sizes = this.measure(
      isWhole ? { width, height: documentHeight + top + bottom + 2 } : page,
    );
  }

  private measure({ width, height }: Size): PageSizes {
    const { left, top, right, bottom } = this.margin;
    const { clampPageDimensionPixel: clamp } = pageSizePresets;
    return {
      page: { width: clamp(width), height: clamp(height) },
      content: { width: clamp(width - left - right), height: clamp(height - top - bottom) },
    };
  }

  getPageCountShift = (): number => this.printInfo.pageCountingShift ?? 0;
  marginPixel = (): PageMargin => this.margin;
  pageSizePixel = (): Size => this.sizes.page;
  contentSizePixel = (): Size => this.sizes.content;

  /** The region of a page, which counts from 0 whatever number it shows. Later ones go first. */
  findExpectedKey(pageIndex: number): RegionKey | "none" {
    const { headerFooterModel, moreHdFtRegions = [] } = this.printInfo;
    const index = moreHdFtRegions.findLastIndex((region) => isInRange(pageIndex, region));
    if (index >= 0) return index;
    return isInRange(pageIndex, headerFooterModel) ? "main" : "none";
  }

  findHeaderFooter(pageIndex: number, elements: HeaderFooterElements): PageMargins | undefined {
    const key = this.findExpectedKey(pageIndex);
    if (key === "none") return undefined;
    return key === "main" ? elements.main : elements.others[key];
  }

  toCssPrintParams(): PrintCssParams {
    const { orientation, presetSize } = this;
    if (presetSize !== "custom") return { type: "preset", orientation, presetSize };
    const { width, height } = this.sizes.page;
    return { type: "absolute", widthPixel: width, heightPixel: height };
  }
}

/** What is a little taller than its margin gets smaller, as long as it reads well. */
function growMargin(margin: number, height: number, most: number): number {
  const isReadable = Math.max(0, margin - edgeRoom) >= height * 0.8;
  return isReadable ? margin : Math.max(margin, Math.min(height + 2 * edgeRoom, most));
}

/** Between a header and the edge of the paper, and between it and the text. */
export const edgeRoom = 10;

/** The main region, or the index of a further one. */
export type RegionKey = "main" | number;

const unset = { width: 700, height: 1122 };

function getPageSize({ presetSize, sizeUnit, width, height }: PageSize): Size {
  return {
    width: pageSizePresets.widthFromKey(
      presetSize,
      width || unset.width,
      width ? sizeUnit : "px",
      "px",
    ),
    height: pageSizePresets.heightFromKey(
      presetSize,
      height || unset.height,
      height ? sizeUnit : "px",
      "px",
    ),
  };
}

function isInRange(pageIndex: number, { pageStart, pageEnd }: HeaderFooterRegion): boolean {
  const page = pageIndex + 1;
  return (pageStart || 1) <= page && page <= (pageEnd || Number.POSITIVE_INFINITY);
}
