import type { CaptionedBlock } from "../../model/records/captionRecords.ts";
import type { ColorValue } from "../../model/records/types.ts";

/** An `\image-container` on a line of its own, or an `\inline-image` in the text. */
export interface ImageBlock extends CaptionedBlock {
  /** Empty until a picture is stored for it. */
  readonly url?: string | undefined;
  /** The command of a picture that came in with LaTeX, without its file. It counts until there is one. */
  readonly latex?: string | undefined;
  /** Of the one on its own line. */
  readonly align?: ImageAlign | undefined;
  readonly scaleOption?: ScaleOption | undefined;
  readonly imageSize?: ImageSize | undefined;
  readonly border?: ImageBorder | undefined;
  readonly cornerRadius?: number | undefined;
  readonly accessibility?:
    | { readonly title?: string | undefined; readonly description?: string | undefined }
    | undefined;
}

type ImageAlign = "left" | "center" | "right";

/** The side that leads; the other one follows it by the picture's proportions, or goes its own way. */
export type ScaleOption = "width" | "height" | "both";

/** Pixels of the document. */
export interface ImageSize {
  readonly width: number;
  readonly height: number;
}

export interface ImageBorder {
  readonly color?: ColorValue | undefined;
  readonly thickness: number;
  readonly type: "none" | "solid" | "dotted" | "dashed";
}
