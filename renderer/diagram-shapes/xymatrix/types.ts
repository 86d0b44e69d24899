// A commutative diagram is one shape of a drawing: a grid of cells and the arrows between them. What
// stands in a cell or beside an arrow is a label of the drawing, which the shape owns and places.

import type { CompositeShapeEntity } from "../../diagram/types.ts";
import type { ShapeRect } from "../../model/records/types.ts";

export type XyMatrixShape = CompositeShapeEntity<XyMatrixData>;

/** Its box is always as large as the grid with its margins. */
export interface XyMatrixData extends ShapeRect {
  /** Row by row; the rows may differ in length. */
  readonly cells: readonly XyMatrixRow[];
  readonly arrows: readonly XyMatrixArrow[];
  readonly settings?: XyMatrixSpacing | undefined;
  /** The `\xymatrix` that draws the same in LaTeX. */
  readonly source?: string | undefined;
}

export type XyMatrixRow = readonly XyMatrixCell[];

export interface XyMatrixCell {
  /** Row and column, such as "0_1"; arrows name their cells by it. */
  readonly key: string;
  readonly editorId: string;
  readonly frame?: CellFrame | undefined;
}

export type CellFrame = "none" | "rectangle" | "double-rectangle" | "oval" | "dotted";

/** In pixels. */
export interface XyMatrixSpacing {
  /** The least distance between the middles of neighbouring rows. */
  readonly rowGapPx?: number | undefined;
  readonly colGapPx?: number | undefined;
  readonly paddingPx?: number | undefined;
}

export interface XyMatrixArrow {
  readonly id: string;
  readonly fromCellKey: string;
  /** The same cell: a loop. */
  readonly toCellKey: string;
  readonly style?: ArrowStyle | undefined;
  /** Sides are those of someone who walks along the arrow: "above" and "up" are to the left. */
  readonly slide?: ArrowSlide | undefined;
  readonly curve?: ArrowCurve | undefined;
  readonly labels?: readonly ArrowLabel[] | undefined;
  /** The only label of arrows that were saved before they could have several. */
  readonly labelEditorId?: string | undefined;
  readonly labelPosition?: LabelPosition | undefined;
  readonly loopStartDir?: LoopDirection | undefined;
  readonly loopEndDir?: LoopDirection | undefined;
  readonly hidden?: boolean | undefined;
}

export type ArrowStyle =
  | "normal"
  | "mono"
  | "epi"
  | "bijection"
  | "inclusion"
  | "inclusion-below"
  | "mapsto"
  | "equal"
  | "implies"
  | "iff"
  | "dashed"
  | "dotted"
  | "squiggly"
  | "both"
  | "line"
  | "dashed-line"
  | "dotted-line"
  | "corner"
  | "none";

export type ArrowSlide = "none" | "above" | "below";
export type ArrowCurve = "none" | "up" | "down" | "up-1pc" | "down-1pc" | "up-2pc" | "down-2pc";
export type LabelPosition = "above" | "below" | "middle";
export type LoopDirection = "u" | "ur" | "r" | "dr" | "d" | "dl" | "l" | "ul";

/** At most one for each position. */
export interface ArrowLabel {
  readonly position: LabelPosition;
  readonly editorId: string;
}

export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface XyMatrixLayout {
  /** The middles of the columns. */
  readonly x: readonly number[];
  /** The middles of the rows. */
  readonly y: readonly number[];
  readonly cellSizes: readonly (readonly Size[])[];
  readonly width: number;
  readonly height: number;
}
