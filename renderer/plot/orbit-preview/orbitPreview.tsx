import type { ReactNode } from "react";
import type { Point } from "../../model/types.ts";
import type { PoincareExpression } from "../types.ts";
import type { PlotScope } from "../worker/types.ts";

export interface OrbitPreviewInput {
  /** The point of the disc under the pointer. */
  readonly discPos: Point;
  readonly styleId: string;
  readonly pExpr: string;
  readonly qExpr: string;
  readonly variables: PlotScope;
  readonly discToView: (point: Point) => Point;
  readonly expression: PoincareExpression;
}

/** The orbit that a click at this point would add. */
export function compileAndRenderOrbitPreview(_input: OrbitPreviewInput): ReactNode {
  return null;
}
