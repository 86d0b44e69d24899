/*
 * Ties each arrow style to the line look that draws it and to the text that names it in LaTeX.
 * Both stand in one row of a table, so the drawing and the source of an arrow come from the same
 * entry. Callers hand an arrow to `getArrowStyle` and get its row back, whatever its style says.
 */
import type { LineLook } from "../../diagram/types.ts";
import type { ArrowStyle, XyMatrixArrow } from "./types.ts";

/**
 * Parts that a row leaves out stay undefined: `line` names neither tail, shaft nor head.
 */
export interface ArrowStyleRow extends Pick<LineLook, "tail" | "shaft" | "head" | "headScale"> {
  readonly label: string;
  /** Between "@{" and "}" in the LaTeX source; without it the arrow is LaTeX's own. */
  readonly source?: string;
}

/** Arrow tips as small as those of printed mathematics. */
export const tipScale = 0.7;

/** The arrows of category theory, as the diagram editor draws them and as `\xymatrix` names them. */
export const arrowStyles: Readonly<Record<ArrowStyle, ArrowStyleRow>> = {
  normal: { label: "Arrow", head: "2>" },
  mono: { label: "Monomorphism", tail: "2>", head: "2>", source: ">->" },
  epi: { label: "Epimorphism", head: "2>>", source: "->>" },
  bijection: { label: "Mono and epi", tail: "2>", head: "2>>", source: ">->>" },
  inclusion: { label: "Inclusion", tail: "hook-up-(", head: "2>", source: "^{(}->" },
  "inclusion-below": {
    label: "Inclusion, hook below",
    tail: "hook-down-(",
    head: "2>",
    source: "_{(}->",
  },
  mapsto: { label: "Maps to", tail: "|", head: "2>", source: "|->" },
  equal: { label: "Equality", shaft: "2-", source: "=" },
  implies: { label: "Double arrow", shaft: "2-", head: "2>", headScale: 0.9, source: "=>" },
  iff: {
    label: "Double arrow, both ways",
    shaft: "2-",
    tail: "2<",
    head: "2>",
    headScale: 0.9,
    source: "<=>",
  },
  dashed: { label: "Dashed arrow", shaft: "--", head: "2>", source: "-->" },
  dotted: { label: "Dotted arrow", shaft: ".", head: "2>", source: ".>" },
  squiggly: { label: "Wavy arrow", shaft: "~", head: "2>", source: "~>" },
  both: { label: "Arrow, both ways", tail: "2<", head: "2>", source: "<->" },
  line: { label: "Line", source: "-" },
  "dashed-line": { label: "Dashed line", shaft: "--", source: "--" },
  "dotted-line": { label: "Dotted line", shaft: ".", source: "." },
  corner: { label: "Pullback corner", source: "" },
  none: { label: "Label only", source: "" },
};

/**
 * An arrow without a style counts as `normal`, and so does one whose stored style has no row.
 * `Object.hasOwn` also turns away names that every object inherits, such as "toString", which a
 * plain lookup would answer with a function.
 */
export const getArrowStyle = ({ style = "normal" }: Pick<XyMatrixArrow, "style">): ArrowStyleRow =>
  Object.hasOwn(arrowStyles, style) ? arrowStyles[style] : arrowStyles.normal;
