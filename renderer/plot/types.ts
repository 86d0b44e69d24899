// The record of a function plot, which a diagram keeps as one of its shapes. It stores what the user
// chose; whoever reads an absent field takes its default. `entitySettings.getPlotSettings` has those
// of the axes.

import type { ArrowTipName, CompositeShapeEntity, ShaftType } from "../diagram/types.ts";
import type { ColorValue, EditorModel, ShapeRect } from "../model/records/types.ts";

export interface FunctionPlotShape extends CompositeShapeEntity<ShapeRect> {
  readonly type: "plot";
  readonly settings?: PlotOrigin | undefined;
  readonly axes?: PlotAxes | undefined;
  /** Later ones are drawn over earlier ones. */
  readonly functions?: readonly PlotExpression[] | undefined;
  readonly variables?: readonly PlotVariable[] | undefined;
}

/** Pixels from the box's left edge to the right, and from its bottom edge downwards. */
interface PlotOrigin {
  readonly centerXDelta?: number | undefined;
  readonly centerYDelta?: number | undefined;
  readonly [key: string]: unknown;
}

// Axes

export type PlotAxisType = "school" | "scientific" | "scientific-clean";
/** The order from bottom to top. */
type PlotAxisArrangement = "axis-plot-label" | "axis-label-plot" | "plot-axis-label";
export type PlotArrowMode = "positive" | "both" | "none";
export type PlotUnitType = "radix10" | "pi";

export interface PlotAxes {
  readonly settings?: Partial<PlotAxesSettingValues> | undefined;
  readonly xAxis?: PlotAxisSettings | undefined;
  readonly yAxis?: PlotAxisSettings | undefined;
}

export interface PlotAxesSettingValues {
  readonly axisType: PlotAxisType;
  readonly axisArrangement: PlotAxisArrangement;
  readonly arrowMode: PlotArrowMode;
}

export interface PlotAxisSettings {
  readonly settings?: Partial<PlotAxisSettingValues> | undefined;
}

export interface PlotAxisSettingValues {
  /** Pixels per unit. */
  readonly scale: number;
  readonly plotAxisShow: boolean;
  readonly plotAxisNumering: boolean;
  readonly plotGridShow: boolean;
  readonly majorSteps: number | "auto";
  /** Minor ticks between two major ones. */
  readonly minorStep: number;
  readonly minorTickShow: boolean;
  readonly minorGridShow: boolean;
  readonly unitType: PlotUnitType;
  readonly majorTextColor: ColorValue;
  readonly majorTextFontSize: number;
  readonly axisColor: ColorValue;
  readonly axisThickness: number;
  /** As thick as the axis when absent. */
  readonly majorTickThickness: number | undefined;
  readonly minorTickThickness: number | undefined;
}

// Variables

export interface PlotVariable {
  readonly type: string;
  /** One character. */
  readonly name: string;
  readonly value: number;
  readonly step?: number | undefined;
}

// Expressions

/** An end that is absent is the edge of the visible range. */
export interface PlotRange {
  readonly lo?: number | undefined;
  readonly hi?: number | undefined;
}

export interface PlotExpressionStyle {
  readonly thickness?: number | undefined;
  readonly strokeColor?: ColorValue | undefined;
  readonly fillColor?: ColorValue | undefined;
  readonly strokeType?: ShaftType | undefined;
  readonly pType?: PlotMarkerType | undefined;
  readonly pSize?: number | undefined;
}

/** "line" joins the points instead of marking them. */
export type PlotMarkerType = "o" | "r" | "x" | "+" | "-" | "|" | "line";

/** What every item of a plot has, also those of plots in space. */
export interface PlotItem {
  /** Its id is the item's identity, unique in the page. */
  readonly model: EditorModel;
  readonly hidden?: boolean | undefined;
}

interface ExpressionBase extends PlotItem {
  readonly style?: PlotExpressionStyle | undefined;
}

export type PlotComparison = "=" | "<" | ">" | "≤" | "≥";

/** y(x), or x(y) when switched; with an inequality the area beside the curve. */
export interface CurveExpression extends ExpressionBase {
  readonly type?: undefined;
  readonly comparison?: PlotComparison | undefined;
  readonly switchXToY?: boolean | undefined;
  readonly range?: PlotRange | undefined;
}

/** The area between two curves, where the first is below. */
export interface BoundedExpression extends ExpressionBase {
  readonly type: "bounded-inequality";
  readonly upperModel: EditorModel;
  readonly switchXToY?: boolean | undefined;
  readonly range?: PlotRange | undefined;
}

export interface ParametricExpression extends ExpressionBase {
  readonly type: "parametric";
  readonly t1?: number | undefined;
  readonly t2?: number | undefined;
}

interface ImplicitExpression extends ExpressionBase {
  readonly type: "implicit";
}

export interface PointListExpression extends ExpressionBase {
  readonly type: "point-list";
}

export interface VectorExpression extends ExpressionBase {
  readonly type: "vector";
  readonly head?: ArrowTipName | undefined;
  readonly tail?: ArrowTipName | undefined;
}

export interface VectorFieldExpression extends ExpressionBase {
  readonly type: "vector-field";
  readonly jmodel: EditorModel;
  readonly xstep?: number | undefined;
  readonly ystep?: number | undefined;
  readonly xrange?: PlotRange | undefined;
  readonly yrange?: PlotRange | undefined;
  readonly scale?: number | undefined;
}

/** The phase portrait of dx/dt = `model`, dy/dt = `qmodel`, with the whole plane in a disc. */
export interface PoincareExpression extends ExpressionBase {
  readonly type: "poincare-disc";
  readonly qmodel: EditorModel;
  readonly stepSize?: number | undefined;
  readonly maxSteps?: number | undefined;
  readonly showEquilibria?: boolean | undefined;
  readonly showBoundaryEquilibria?: boolean | undefined;
  readonly showBoundary?: boolean | undefined;
  readonly boundaryColor?: ColorValue | undefined;
  readonly arrowStyle?: TrajectoryArrowStyle | undefined;
  readonly trajectories?: readonly PlotTrajectory[] | undefined;
  /** By index modulo 7. */
  readonly equilibriaColors?: readonly ColorValue[] | undefined;
  readonly boundaryEquilibriaColors?: readonly ColorValue[] | undefined;
}

export type TrajectoryArrowStyle = "mid" | "end" | "none";

/** A point of the disc, from which a trajectory runs both ways. */
export interface PlotTrajectory {
  readonly x0: number;
  readonly y0: number;
  /** Unless it is exactly false. */
  readonly visible?: boolean | undefined;
  readonly color?: ColorValue | undefined;
}

export type PlotExpression =
  | CurveExpression
  | BoundedExpression
  | ParametricExpression
  | ImplicitExpression
  | PointListExpression
  | VectorExpression
  | VectorFieldExpression
  | PoincareExpression;

/** What the user chooses from when adding; the first three are stored as curves. */
export type PlotExpressionKind =
  | "regular"
  | "inequality"
  | "xtermy"
  | "bounded-inequality"
  | "parametric"
  | "implicit"
  | "point-list"
  | "vector"
  | "vector-field"
  | "poincare-disc";

/** Why an item can't be drawn. */
export interface PlotError {
  readonly modelId: string;
  readonly message: string;
}
