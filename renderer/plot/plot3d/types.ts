// The records of a 3D function plot. They are stored with the plot's shape, and the plot worker gets
// them as they are. A field that is absent has the default that its reader gives it.

import type { ColorValue, EditorModel } from "../../model/records/types.ts";

export type Plot3dExpression =
  | SurfaceItem
  | ImplicitSurfaceItem
  | ParametricSurfaceItem
  | ParametricCurveItem
  | PointListItem
  | VectorItem
  | VectorFieldItem;

export type Plot3dExpressionKind = Plot3dExpression["type"];

interface Plot3dItem {
  /** The first expression. Its id also names the item in lists and error reports. */
  readonly model: EditorModel;
  /** Neither sampled nor drawn. */
  readonly hidden?: boolean | undefined;
}

interface ShadedItem extends Plot3dItem {
  readonly colorScale?: Plot3dColorScale | undefined;
  readonly opacity?: number | undefined;
  readonly lighting?: Plot3dLighting | undefined;
  /** The lines over the surface. Only the graph of a function takes "use-colorscale". */
  readonly solidTypeProps?:
    | { readonly showFrame?: boolean | undefined; readonly frameColor?: ColorValue | undefined }
    | undefined;
}

/** The graph z = f(x, y). */
export interface SurfaceItem extends ShadedItem {
  readonly type: "surface";
  readonly xRange: Plot3dRange;
  readonly yRange: Plot3dRange;
  readonly subType?: "solid" | "wireframe" | undefined;
  /** The colour bar. */
  readonly showscale?: boolean | undefined;
  /** "z": contour lines on the floor of the scene. */
  readonly contours?: "none" | "z" | undefined;
  readonly contoursSteps?: number | undefined;
}

/** Where f(x, y, z) = 0. */
export interface ImplicitSurfaceItem extends ShadedItem {
  readonly type: "implicit";
  readonly xRange: Plot3dRange;
  readonly yRange: Plot3dRange;
  readonly zRange: Plot3dRange;
}

/** x, y and z as functions of u and v. */
export interface ParametricSurfaceItem extends ShadedItem {
  readonly type: "parametric";
  readonly ymodel: EditorModel;
  readonly zmodel: EditorModel;
  readonly uRange: Plot3dRange;
  readonly vRange: Plot3dRange;
}

/** x, y and z as functions of u. */
export interface ParametricCurveItem extends Plot3dItem {
  readonly type: "parametric-curve";
  readonly ymodel: EditorModel;
  readonly zmodel: EditorModel;
  readonly uRange: Plot3dRange;
  readonly lineStyle?:
    | { readonly width?: number | undefined; readonly colorScale?: Plot3dColorScale | undefined }
    | undefined;
}

/** Its text is a list such as "3,3,3 4,4,4". */
export interface PointListItem extends Plot3dItem {
  readonly type: "point-list";
  readonly markerSymbol?: Plot3dMarker | undefined;
  /** Of a marker, or the width of the line. */
  readonly size?: number | undefined;
  readonly color?: ColorValue | undefined;
}

/** Its text is a tail and a head, such as "(1,1,1) (3,3,3)". */
export interface VectorItem extends Plot3dItem {
  readonly type: "vector";
  /** The radius of the shaft, in units of the scene. */
  readonly size?: number | undefined;
  readonly color?: ColorValue | undefined;
}

/** i, j and k as functions of x, y and z. */
export interface VectorFieldItem extends Plot3dItem {
  readonly type: "vector-field";
  readonly jmodel: EditorModel;
  readonly kmodel: EditorModel;
  readonly xRange: Plot3dRange;
  readonly yRange: Plot3dRange;
  readonly zRange: Plot3dRange;
  readonly colorScale?: Plot3dColorScale | undefined;
  readonly sizeRatio?: number | undefined;
}

export type Plot3dMarker =
  | "circle"
  | "circle-open"
  | "square"
  | "square-open"
  | "diamond"
  | "diamond-open"
  | "cross"
  | "x"
  | "line";

export interface Plot3dRange {
  readonly from: number;
  readonly to: number;
  /** How many samples, not how far apart. */
  readonly step: number;
}

export type Plot3dColorScale =
  Plot3dScaleName | { readonly type: "color"; readonly value: ColorValue };

export type Plot3dScaleName =
  | "Greys"
  | "YlGnBu"
  | "Greens"
  | "YlOrRd"
  | "Bluered"
  | "RdBu"
  | "Reds"
  | "Blues"
  | "Picnic"
  | "Rainbow"
  | "Portland"
  | "Jet"
  | "Hot"
  | "Blackbody"
  | "Earth"
  | "Electric"
  | "Viridis"
  | "Cividis";

export interface Plot3dLighting {
  readonly ambient?: number | undefined;
  readonly diffuse?: number | undefined;
  readonly specular?: number | undefined;
  readonly roughness?: number | undefined;
  readonly fresnel?: number | undefined;
}

export interface Plot3dAxes {
  readonly visible?: boolean | undefined;
  readonly x: Plot3dAxis;
  readonly y: Plot3dAxis;
  readonly z: Plot3dAxis;
}

export interface Plot3dAxis {
  readonly range: "auto" | { readonly from: number; readonly to: number };
  /** At most so many; 0 leaves it to the chart. */
  readonly nticks?: number | undefined;
  /** Null when the user chose to have none. */
  readonly backgroundcolor?: ColorValue | null | undefined;
  /** The axis title and the numbers. */
  readonly labels?: boolean | undefined;
}

/** An item that could not be computed. */
export interface Plot3dItemError {
  readonly modelId: string;
  readonly message: string;
}
