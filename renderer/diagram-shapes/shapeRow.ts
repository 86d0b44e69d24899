import type { ComponentType } from "react";
import type { EntityStyle, ShapeSettingsProps } from "../diagram/types.ts";
import type { Point } from "../model/records/types.ts";
import type { BoxFrame } from "./boxFrame.ts";
import type { Corner, ShapePart } from "./outlinePen.ts";

type Outline = ShapePart | readonly ShapePart[];
type Settings = { readonly [key: string]: unknown };

/** A type of shape that is told by its outline alone; `OutlineShapeManagement` does the rest. */
export interface ShapeRow<Parameters extends object = object> {
  readonly type: string;
  /** Of a new shape; 70 × 40 when absent. */
  readonly size?: readonly [width: number, height: number];
  /** Parameters of the shape's data with their defaults. Only what the user changed is stored. */
  readonly defaults?: Parameters;
  /** Parts from the lowest to the topmost, in the box before it is skewed and turned. */
  outline(box: BoxFrame, parameters: Parameters, settings: Settings): Outline;
  /** Where it is resized: at its corners and sides when absent. */
  readonly offers?: "corners" | "sides";
  /** Small squares that change a parameter each. */
  handles?(box: BoxFrame, parameters: Parameters): readonly ParameterHandle[];

  /**
   * What takes part when paths are united or subtracted: the first part when absent, all parts, a
   * silhouette of its own, or nothing.
   */
  readonly combines?:
    | "all"
    | "never"
    | ((box: BoxFrame, parameters: Parameters, settings: Settings) => ShapePart);
  /** What hits and crossings see when it isn't what is drawn. */
  breakdown?(box: BoxFrame): ShapePart;
  /** The points that attract others: the ends of its lines and the centre when absent. */
  readonly snaps?: "ends" | ((box: BoxFrame, parameters: Parameters) => readonly Corner[]);
  /** One more, which turns with the shape but is neither skewed nor mirrored. */
  turnedSnap?(box: BoxFrame): Corner;
  /** The bounds of the turned box when absent. */
  readonly bounds?: "outline" | "outline when turned";
  /** Whether its box and the ellipse inside show while it is selected. */
  readonly hasGuides?: boolean;
  readonly styles?: readonly string[];
  /** The text under its icon in palettes. */
  readonly caption?: string;
  /** Parameters that show what is special about it in a small picture. */
  readonly iconData?: Partial<Parameters>;
  readonly panel?: ComponentType<ShapeSettingsProps>;
  /** Of types that stay square: what they become when they are scaled unevenly. */
  readonly squareUntil?: string;
  /** The style of a new shape. */
  readonly newStyle?: EntityStyle;
}

/** Slides from where its parameter is 0 to where it is 1, or is dragged freely. */
export type ParameterHandle = SlidingHandle | FreeHandle;

export interface SlidingHandle {
  readonly parameter: string;
  readonly from: Corner;
  readonly to: Corner;
  /** The greatest value; 1 when absent. */
  readonly max?: number | undefined;
  /** The value at `to`, for parameters in percent. */
  readonly unit?: number | undefined;
  /** The value it is drawn at when that isn't the parameter's own. */
  readonly shown?: number | undefined;
}

export interface FreeHandle {
  readonly key?: string;
  readonly at: Point;
  /** The parameters after it was dragged to a point of the box. */
  drag(point: Point): { readonly [parameter: string]: unknown };
}

/** Lets each row name its parameters once. */
export const defineShape = <Parameters extends object>(row: ShapeRow<Parameters>): ShapeRow =>
  row as unknown as ShapeRow;
