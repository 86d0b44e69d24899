import type { BlockStyle, CaptionKindSettings, PageSettings } from "./types.ts";

const captionLists = {
  image: "imageCaptions",
  table: "tableCaptions",
  diagram: "diagramCaptions",
} as const;

/** The document's settings for the captions of images, tables and diagrams. */
export const captionModels = {
  /** Of the word and number before a caption whose kind has no style. */
  defaultPsStyle: { isBold: true } as BlockStyle,

  captionModelFromType: (
    settings: PageSettings,
    kind: keyof typeof captionLists,
  ): CaptionKindSettings | undefined => settings[captionLists[kind]]?.[0],
};
