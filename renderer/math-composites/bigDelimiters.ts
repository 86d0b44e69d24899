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

/** By their names in LaTeX. Signs that say themselves on which side they stand have it with them. */
export const latexDelimiters: Readonly<
  Record<string, readonly [BigDelimiterShape, isClose?: boolean]>
> = {
  "(": ["parenthesis", false],
  ")": ["parenthesis", true],
  "[": ["bracket", false],
  "]": ["bracket", true],
  "\\lbrack": ["bracket", false],
  "\\rbrack": ["bracket", true],
  "\\{": ["brace", false],
  "\\}": ["brace", true],
  "\\lbrace": ["brace", false],
  "\\rbrace": ["brace", true],
  "<": ["angle", false],
  ">": ["angle", true],
  "\\langle": ["angle", false],
  "\\rangle": ["angle", true],
  "\\lceil": ["ceil", false],
  "\\rceil": ["ceil", true],
  "\\lfloor": ["floor", false],
  "\\rfloor": ["floor", true],
  "/": ["slash", false],
  "\\backslash": ["slash", true],
  "|": ["vert"],
  "\\vert": ["vert"],
  "\\lvert": ["vert", false],
  "\\rvert": ["vert", true],
  "\\|": ["Vert"],
  "\\Vert": ["Vert"],
  "\\lVert": ["Vert", false],
  "\\rVert": ["Vert", true],
  "\\uparrow": ["uparrow"],
  "\\Uparrow": ["Uparrow"],
  "\\downarrow": ["downarrow"],
  "\\Downarrow": ["Downarrow"],
  "\\updownarrow": ["updownarrow"],
  "\\Updownarrow": ["Updownarrow"],
};

/** Documents from elsewhere may have what LaTeX calls it, such as "langle". */
export const getShape = ({ bracketName }: BigDelimiterBlock): BigDelimiterShape =>
  Object.hasOwn(bigDelimiterShapes, bracketName)
    ? bracketName
    : (latexDelimiters[`\\${bracketName}`]?.[0] ?? "parenthesis");

export const getDelimiterName = (block: BigDelimiterBlock): DelimiterName =>
  `${block.isClose ? "close" : "open"}-${getShape(block)}`;
