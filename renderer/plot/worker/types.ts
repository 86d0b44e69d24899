// What the page and the plot worker tell each other. Points are in the plot's own coordinates, with y
// up; only `MathPlotSettings` knows the drawing, whose y grows downwards.

import type { Box, Point } from "../../model/records/types.ts";
import type { Plot3dExpression } from "../plot3d/types.ts";
import type { PlotExpression } from "../types.ts";

export type PlotRequest =
  | { readonly requestType: "plot"; readonly expressions: readonly PlotRequestItem[] }
  | { readonly requestType: "plotly-3d-func"; readonly expressions: readonly Plot3dRequestItem[] };

/** One result for each item of the request, in its order. */
export type PlotResponse = Plot2dResponse | Plot3dResponse;

export interface Plot2dResponse {
  readonly responseType: "plot";
  readonly expressions: readonly PlotResult[];
}

export interface Plot3dResponse {
  readonly responseType: "plotly-3d-func";
  readonly expressions: readonly Plot3dResult[];
}

// In the plane

export interface PlotRequestItem {
  /** The formula of `model`, or its text where that is a list of points. */
  readonly expStr: string;
  /** That of `upperModel`, `jmodel` or `qmodel`. */
  readonly expStr2?: string | undefined;
  readonly expression: PlotExpression;
  readonly settings: MathPlotSettings;
  readonly variables: PlotScope;
}

export type PlotScope = { readonly [name: string]: number };

export type PlotResult = PlotRequestItem &
  (
    | { readonly type: "ok"; readonly regions: readonly PlotRegion[] }
    | { readonly type: "error"; readonly message: string }
  );

/**
 * What the regions are depends on the expression:
 * - curves, parametric and implicit curves: pieces of the line; a ring ends where it began. Where x
 *   is a function of y, the `x` of a point holds y, and its `y` holds x.
 * - bounded regions: closed outlines, with the same exchange.
 * - point lists and vectors: one region of all points.
 * - vector fields: the places, then the vector at each of them.
 * - phase portraits: see `PoincareDiscProcessor`.
 */
export type PlotRegion = readonly Point[];

/** Where the plot stands in the drawing, and which part of the plane it shows. */
export interface MathPlotSettings {
  readonly view: PlotView;
  /** The box of the whole shape, with room for the labels of some axis styles. */
  readonly shapeView: Box;
  /** Pixels per unit. */
  readonly domainToViewScale: Point;
  readonly domain: { readonly xDomain: PlotDomain; readonly yDomain: PlotDomain };
}

interface PlotView extends Box {
  readonly viewWidth: number;
  readonly viewHeight: number;
  /** The origin, in pixels from the left edge and from the bottom edge downwards. */
  readonly centerDelta: Point;
}

export interface PlotDomain {
  readonly from: number;
  readonly to: number;
}

// In space

export interface Plot3dRequestItem {
  readonly expStr: string;
  /** The formulas of `ymodel` and `zmodel`, or of `jmodel` and `kmodel`. */
  readonly expStr2?: string | undefined;
  readonly expStr3?: string | undefined;
  readonly expression: Plot3dExpression;
}

export type Plot3dResult = Pick<Plot3dRequestItem, "expStr" | "expression"> &
  (
    | { readonly type: "ok"; readonly resultdata?: Plot3dResultData | undefined }
    | { readonly type: "error"; readonly message: string }
  );

export type Plot3dResultData =
  | SurfaceSamples
  | ({ readonly type: "implicit" } & TriangleMesh)
  | ParametricSurfaceSamples
  | ({ readonly type: "parametric-curve" | "point-list" } & PointColumns)
  | { readonly type: "vector"; readonly p1: Point3d; readonly p2: Point3d }
  | VectorFieldSamples;

export interface Point3d extends Point {
  readonly z: number;
}

export interface PointColumns {
  readonly x: readonly number[];
  readonly y: readonly number[];
  readonly z: readonly number[];
}

/**
 * `i`, `j` and `k` hold the three vertices of each triangle. Some triangles are very small: the chart
 * shades them black unless the trace's `lighting` has a `facenormalsepsilon` of 0.
 */
export interface TriangleMesh extends PointColumns {
  readonly i: readonly number[];
  readonly j: readonly number[];
  readonly k: readonly number[];
}

export interface SurfaceSamples {
  readonly type: "surface";
  readonly x: readonly number[];
  readonly y: readonly number[];
  /** One row for each y, with the height at every x; NaN where there is none. */
  readonly z: readonly (readonly number[])[];
}

/** The vertices stand in rows of `uLength`, one row for each v; those without a place have NaN. */
export interface ParametricSurfaceSamples extends TriangleMesh {
  readonly type: "parametric";
  readonly uLength: number;
  readonly vLength: number;
}

/** `i`, `j` and `k` hold the vectors, x outermost and z innermost. */
export interface VectorFieldSamples {
  readonly type: "vector-field";
  readonly xrun: readonly number[];
  readonly yrun: readonly number[];
  readonly zrun: readonly number[];
  readonly i: readonly number[];
  readonly j: readonly number[];
  readonly k: readonly number[];
}
