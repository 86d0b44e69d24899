import type { BlockStyle } from "../records/types.ts";

const supportedStyleNames: readonly (keyof BlockStyle)[] = [
  "color",
  "textDecoration",
  "fontName",
  "fontSize",
  "isBold",
  "isItalic",
];

export const listBulletService = {
  /** What of a text's style a bullet can carry. */
  getSupportedStyleNames: () => supportedStyleNames,
};
