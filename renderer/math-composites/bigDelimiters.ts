import type { CompositeBlock } from "../model/records/types.ts";
import type { DelimiterName } from "../symbols/glyphs/delimiterName.ts";

/** The shapes of the settings list with their labels. */
export const bigDelimiterShapes = {
  brace: "{ }",
  bracket: "[ ]",
  parenthesis: "( )",
  ceil: "⌈ ⌉",
  floor: "⌊ ⌋",
  vert: "| |",
  Vert: "‖ ‖",
  angle: "< >",
  uparrow: "↑ ↑",
  Uparrow: "⇑ ⇑",
  downarrow: "↓ ↓",
  Downarrow: "⇓ ⇓",
  updownarrow: "↕ ↕",
  Updownarrow: "⇕ ⇕",
  slash: "/ \\",
} as const;
export type BigDelimiterShape = keyof typeof bigDelimiterShapes;

/** Heights: in em in the editor, and as MathML has them. */
export const bigDelimiterSizes = {
  big: { heightEm: 1.5, mathml: "1.2em" },
  Big: { heightEm: 2.2, mathml: "1.623em" },
  bigg: { heightEm: 2.9, mathml: "2.047em" },
  Bigg: { heightEm: 3.6, mathml: "2.470em" },
} as const;

export interface BigDelimiterBlock extends CompositeBlock {
  readonly size: keyof typeof bigDelimiterSizes;
  readonly bracketName: BigDelimiterShape;
  readonly isClose: boolean;
}

export const getDelimiterName = ({ bracketName, isClose }: BigDelimiterBlock): DelimiterName =>
  `${isClose ? "close" : "open"}-${bracketName}`;
