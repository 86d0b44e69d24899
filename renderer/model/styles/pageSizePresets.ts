import type { LengthUnit, PageMargin, PageSize } from "../records/types.ts";
import { lengthUnits } from "./lengthUnits.ts";
import { pageSettingsDefaults } from "./pageSettingsDefaults.ts";

export interface PageSizeInfo {
  readonly width: number;
  readonly height: number;
  readonly unit: LengthUnit;
}

/** An item of a select box; `value` is its label. */
interface PageSizeItem {
  readonly key: string;
  readonly value: string;
  readonly pageSizeInfo: PageSizeInfo;
}

/** "none" leaves values outside the workable range as they are. */
export type ClampMode = "clamp" | "none";

const documentItems: readonly PageSizeItem[] = [
  createItem("letter", 'Letter (8.5" x 11")', 8.5, 11),
  createItem("tabloid", 'Tabloid (11" x 17")', 11, 17),
  createItem("legal", 'Legal (8.5" x 14")', 8.5, 14),
  createItem("a3", 'A3 (11.69" x 16.54")', 11.69, 16.54),
  createItem("a4", 'A4 (8.27" x 11.69")', 8.27, 11.69),
  createItem("a5", 'A5 (5.83" x 8.27")', 5.83, 8.27),
  createItem("b4", 'B4 (9.84" x 13.90")', 9.84, 13.9),
  createItem("b5", 'B5 (6.93" x 9.84")', 6.93, 9.84),
  createItem("custom", "Custom", 8.5, 11),
];

/** The last two take their size from the document. */
const printItems: readonly PageSizeItem[] = [
  ...documentItems,
  createItem("same-as-doc", "Same as Document", 8.27, 11.69),
  createItem("whole-doc", "Single Whole Document", 8.27, 11.69),
];

/** Named paper sizes, and the sizes and margins of a page in any unit. */
export const pageSizePresets = {
  getPageSizeInfoByKey: (key: string | undefined): PageSizeInfo | undefined =>
    printItems.find((item) => item.key === key)?.pageSizeInfo,
  getPredefinedSizeKeyBySize: ({ width, height, unit }: PageSizeInfo): string | undefined =>
    documentItems.find(
      ({ pageSizeInfo: size }) =>
        size.width === width && size.height === height && size.unit === unit,
    )?.key,
  getSelectBoxItemsForDocumentWidth: () => documentItems,
  getSelectBoxItemsForPrint: () => printItems,

  /** A preset overrides the width that is set. */
  widthFromKey(
    key: string | undefined,
    width: number,
    unit: LengthUnit | undefined,
    targetUnit: LengthUnit | undefined,
  ): number {
    const preset = findFixedSize(key);
    return preset
      ? lengthUnits.convert(preset.width, "inch", targetUnit)
      : lengthUnits.convert(width, unit, targetUnit);
  },
  heightFromKey(
    key: string | undefined,
    height: number | undefined,
    unit: LengthUnit | undefined,
    targetUnit: LengthUnit | undefined,
  ): number {
    const preset = findFixedSize(key);
    return preset
      ? lengthUnits.convert(preset.height, "inch", targetUnit)
      : lengthUnits.convert(height ?? defaultHeight, unit, targetUnit);
  },

  getMaringOrDefault: (margin: PageMargin | undefined): PageMargin =>
    margin ?? (pageSettingsDefaults.defaultPageSize.margin as PageMargin),
  getMaringOrDefaultInPixel(margin: PageMargin | undefined, mode: ClampMode = "clamp"): PageMargin {
    const { left, top, right, bottom, unit } = pageSizePresets.getMaringOrDefault(margin);
    const toPixel = (value: number) => {
      const pixels = lengthUnits.toPixel(value, unit);
      return mode === "none" ? pixels : pageSizePresets.clampMarginPixel(pixels);
    };
    return {
      left: toPixel(left),
      top: toPixel(top),
      right: toPixel(right),
      bottom: toPixel(bottom),
      unit: "px",
    };
  },

  /** The width, in pixels, that the margins leave to the content. */
  calculatePageWidthCoutingPadding(
    width: number,
    margin: PageMargin | undefined,
    mode: ClampMode = "clamp",
  ): number {
    const { left, right } = pageSizePresets.getMaringOrDefaultInPixel(margin, mode);
    const content = width - left - right;
    return mode === "none" ? content : pageSizePresets.clampPageDimensionPixel(content);
  },

  clampMarginPixel: (value: number): number => Math.min(Math.max(value, 0), maxMargin),
  clampPageDimensionPixel: (value: number): number =>
    Math.min(Math.max(value, minContent), maxContentWidth),
};

const defaultHeight = 1122;
const maxMargin = 1000;
const minContent = 50;
const maxContentWidth = 10_000;
const maxContentHeight = 100_000;

export const pageSizeValidator = {
  /** What is wrong with the size; nothing when a page of it can be used. */
  validate({ width, height, presetSize, sizeUnit, margin }: PageSize): readonly string[] {
    const messages: string[] = [];
    const { left, top, right, bottom } = pageSizePresets.getMaringOrDefaultInPixel(margin, "none");
    if (margin && [left, top, right, bottom].some((side) => side < 0 || side > maxMargin)) {
      messages.push(`Margin must be between 0 and ${maxMargin}px`);
    }
    // A width that is not set is no number, which no comparison finds wrong.
    const contentWidth =
      pageSizePresets.widthFromKey(presetSize, width ?? Number.NaN, sizeUnit, "px") - left - right;
    if (contentWidth < minContent || contentWidth > maxContentWidth) {
      messages.push(describeRange("Width", maxContentWidth));
    }
    const contentHeight =
      pageSizePresets.heightFromKey(presetSize, height, sizeUnit, "px") - top - bottom;
    if (contentHeight < minContent || contentHeight > maxContentHeight) {
      messages.push(describeRange("Height", maxContentHeight));
    }
    return messages;
  },
};

function describeRange(side: string, max: number): string {
  return `Content ${side} (Exclude Margins) must be between ${minContent}px and ${max}px`;
}

/** Custom sizes, and keys that no preset has, go by the numbers that are stored. */
function findFixedSize(key: string | undefined): PageSizeInfo | undefined {
  return key === "custom" ? undefined : pageSizePresets.getPageSizeInfoByKey(key);
}

function createItem(key: string, value: string, width: number, height: number): PageSizeItem {
  return { key, value, pageSizeInfo: { width, height, unit: "inch" } };
}
