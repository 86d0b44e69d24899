import type { BlockStyle, CompositeBlock } from "./types.ts";

export type CaptionKind = "image" | "diagram" | "table";

/** What one caption does otherwise than the captions of its kind. */
export interface CaptionInfo {
  readonly textStyle?: BlockStyle | undefined;
  /** Without it the kind's word and the number. */
  readonly display?: "auto" | CaptionDisplay | undefined;
  /** The caption takes this number, and the ones behind it count on. */
  readonly resetAtNumber?: number | undefined;
}

export interface CaptionDisplay {
  /** "custom-ignore" shows the next number and leaves it to the next caption. */
  readonly type: "custom-increase" | "custom-ignore";
  /** "${count}" in it stands for the number. */
  readonly template: string;
}

/** What a caption, and each reference to it, shows. It is never stored. */
export type CaptionResolution =
  | { readonly type: "auto"; readonly prefix: string; readonly count: string }
  | { readonly type: "custom"; readonly prefixResolved: string }
  | { readonly type: "missing" };

export type CaptionPosition = "above" | "below";

/** A block that can have a caption, which is its element "caption". */
export interface CaptionedBlock extends CompositeBlock {
  readonly capPos?: CaptionPosition | undefined;
  readonly cpi?: CaptionInfo | undefined;
}
