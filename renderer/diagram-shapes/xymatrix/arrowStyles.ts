import type { LineLook } from "../../diagram/types.ts";
import type { ArrowStyle, XyMatrixArrow } from "./types.ts";

export interface ArrowStyleRow extends Pick<LineLook, "tail" | "shaft" | "head"> {
  readonly label: string;
  /** Between "@{" and "}" in the LaTeX source; without it the arrow is LaTeX's own. */
  readonly source?: string;
}

/** The arrows of category theory, as the diagram editor draws them and as `\xymatrix` names them. */
export const arrowStyles: Readonly<Record<ArrowStyle, ArrowStyleRow>> = {
  normal: { label: "Arrow", head: ">" },
  mono: { label: "Monomorphism", tail: ">", head: ">", source: ">->" },
  epi: { label: "Epimorphism", head: ">>", source: "->>" },
  bijection: { label: "Mono and epi", tail: ">", head: ">>", source: ">->>" },
  inclusion: { label: "Inclusion", tail: "hook-up-(", head: ">", source: "^{(}->" },
  "inclusion-below": {
    label: "Inclusion, hook below",
    tail: "hook-down-(",
    head: ">",
    source: "_{(}->",
  },
  mapsto: { label: "Maps to", tail: "|", head: ">", source: "|->" },
  equal: { label: "Equality", shaft: "2-", source: "=" },
  implies: { label: "Double arrow", shaft: "2-", head: "2>", source: "=>" },
  iff: { label: "Double arrow, both ways", shaft: "2-", tail: "2<", head: "2>", source: "<=>" },
  dashed: { label: "Dashed arrow", shaft: "--", head: ">", source: "-->" },
  dotted: { label: "Dotted arrow", shaft: ".", head: ">", source: ".>" },
  squiggly: { label: "Wavy arrow", shaft: "~", head: ">", source: "~>" },
  both: { label: "Arrow, both ways", tail: "<", head: ">", source: "<->" },
  line: { label: "Line", source: "-" },
  "dashed-line": { label: "Dashed line", shaft: "--", source: "--" },
  "dotted-line": { label: "Dotted line", shaft: ".", source: "." },
  corner: { label: "Pullback corner", source: "" },
  none: { label: "Label only", source: "" },
};

export const getArrowStyle = ({ style = "normal" }: Pick<XyMatrixArrow, "style">): ArrowStyleRow =>
  Object.hasOwn(arrowStyles, style) ? arrowStyles[style] : arrowStyles.normal;
