import type { CaptionedBlock } from "../records/captionRecords.ts";
import type { BlockStyle, ColorValue, TabularBlock } from "../records/types.ts";

/** A `\table` as documents store it. Widths and heights are pixels of the unzoomed document. */
export interface TableBlock extends TabularBlock, Pick<CaptionedBlock, "capPos" | "cpi"> {
  /** Set by dragging the outer edges; without it the table is as wide as its line. */
  readonly style?: (BlockStyle & { readonly left?: number; readonly width?: number }) | undefined;
}

/** The `style` of a cell. `border` says which sides are drawn, `borders` only how. */
export interface TableCellStyle {
  /** 1 left, 2 top, 4 right, 8 bottom; all four when absent. */
  readonly border?: number | null | undefined;
  readonly borders?: CellBorders | undefined;
  /** In em. */
  readonly padding?: number | undefined;
  readonly backgroundColor?: ColorValue | null | undefined;
  readonly "v-align"?: "top" | "middle" | "bottom" | undefined;
}

export type CellSide = "left" | "top" | "right" | "bottom";

export type CellBorders = { readonly [side in CellSide]?: BorderStyle | undefined };

export interface BorderStyle {
  readonly borderColor?: ColorValue | undefined;
  readonly borderType?: "solid" | "dotted" | "dashed" | undefined;
  /** In pixels. */
  readonly thickness?: number | undefined;
}

/** In em. */
export const defaultCellPadding = 0.5;
