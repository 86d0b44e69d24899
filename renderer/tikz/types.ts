import type { Point } from "../model/records/types.ts";

/** What the user chooses for one picture. */
export interface TikzNodeSettings {
  /** As it looks on the canvas, or for a person to go on with. */
  readonly outputMode?: "canvas" | "editable" | undefined;
  /** Moves all texts, in pixels. */
  readonly nodeDelta?: Point | undefined;
  readonly nodeScale?: number | undefined;
  readonly nodeNames?: TikzNodeNames | undefined;
}

/** By the id of the label. */
export type TikzNodeNames = { readonly [labelId: string]: string | undefined };

/** What became of a diagram's parts in its picture. */
export interface TikzExportSummary {
  /** Written with TikZ's own path operations. */
  readonly nativeShapes: number;
  /** As they look on the canvas, although the picture is one to edit. */
  readonly pathShapes: number;
  readonly fixedFrames: number;
  readonly attachedConnections: number;
  readonly pathConnections: number;
  /** Connections whose tips are TikZ's own. */
  readonly nativeArrows: number;
  readonly plots: number;
  readonly images: number;
  readonly omitted: number;
  /** The files that the picture refers to. */
  readonly assets: readonly TikzArchiveAsset[];
  /** The labels, which the user may name. */
  readonly nodes: readonly TikzNode[];
}

export type TikzCounter = Exclude<keyof TikzExportSummary, "assets" | "nodes">;

export interface TikzArchiveAsset {
  readonly url: string | undefined;
  readonly filename: string;
}

export interface TikzNode {
  readonly id: string;
  readonly label: string;
  readonly automaticName: string;
}
