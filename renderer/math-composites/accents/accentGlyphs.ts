// The accents of the math fonts without glyph data: characters set over the value.

export interface AccentGlyph {
  readonly glyph: string;
  readonly className?: string;
  /** Between the accent's box and the value, in em: over low letters, and over others. */
  readonly margins: readonly [low: number, other: number];
  /** Stands over the tall stroke of letters like "b" and "d". */
  readonly followsLetter?: boolean;
}

/** In the fonts' glyph slots. */
const dot = "\u2412";

export const accentGlyphs: Readonly<Record<string, AccentGlyph>> = {
  "\\acute": { glyph: "´", className: "acute", margins: [-0.35, -0.15], followsLetter: true },
  "\\breve": { glyph: "˘", className: "breve", margins: [-0.4, -0.2], followsLetter: true },
  "\\check": { glyph: "ˇ", className: "check", margins: [-0.35, -0.15], followsLetter: true },
  "\\dot": { glyph: dot, className: "dot", margins: [-0.4, -0.2], followsLetter: true },
  "\\ddot": { glyph: dot.repeat(2), margins: [-0.4, -0.2] },
  "\\dddot": { glyph: dot.repeat(3), className: "dddot", margins: [-0.4, -0.2] },
  "\\ddddot": { glyph: dot.repeat(4), className: "ddddot", margins: [-0.4, -0.2] },
  "\\grave": { glyph: "ˋ", className: "grave", margins: [-0.35, -0.1], followsLetter: true },
  "\\ring": { glyph: "˚", className: "ring", margins: [-0.4, -0.2], followsLetter: true },
  "\\small-hat": {
    glyph: "ˆ",
    className: "small-hat",
    margins: [-0.3, -0.07],
    followsLetter: true,
  },
  "\\small-tilde": {
    glyph: "˜",
    className: "small-tilde",
    margins: [-0.35, -0.1],
    followsLetter: true,
  },
};
