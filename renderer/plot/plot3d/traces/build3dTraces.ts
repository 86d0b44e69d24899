/*
 * Collects the traces of all plotted items into one list for the chart. Results that failed or
 * carry no data are dropped, and the others go to the builder registered for the type of their
 * expression. One item may yield several traces or none, so the fallback scene is chosen by the
 * final list, not by the number of results.
 */
import type { ChartTrace } from "../../charts/types.ts";
import type { Plot3dResult, Plot3dResultData } from "../../worker/types.ts";
import type { Plot3dExpression } from "../types.ts";
import { ImplicitSurfaceTraceBuilder, ParametricSurfaceTraceBuilder } from "./meshTraceBuilders.ts";
import { ParametricCurveTraceBuilder, PointListTraceBuilder } from "./pointTraceBuilders.ts";
import { SurfaceTraceBuilder } from "./SurfaceTraceBuilder.ts";
import { Vector3dTraceBuilder, VectorField3dTraceBuilder } from "./vectorTraceBuilders.ts";

/**
 * Parameters of type never let builders with different item and sample types share one table; the
 * price is the casts where a builder is called.
 */
interface TraceBuilder {
  build(item: never, samples: never): readonly ChartTrace[];
}

/**
 * Keyed by every expression type, so a new kind doesn't compile until it has a builder here.
 */
const builders: { readonly [Kind in Plot3dExpression["type"]]: TraceBuilder } = {
  surface: SurfaceTraceBuilder,
  implicit: ImplicitSurfaceTraceBuilder,
  parametric: ParametricSurfaceTraceBuilder,
  "parametric-curve": ParametricCurveTraceBuilder,
  "point-list": PointListTraceBuilder,
  vector: Vector3dTraceBuilder,
  "vector-field": VectorField3dTraceBuilder,
};

/** What the worker has sampled, as the chart draws it. */
export function build3dTraces(results: readonly Plot3dResult[]): readonly ChartTrace[] {
  const traces = results.flatMap((result) =>
    result.type === "ok" && result.resultdata ? build(result.expression, result.resultdata) : [],
  );
  return traces.length > 0 ? traces : [emptyScene];
}

// The worker answers each kind with samples of that kind.
const build = (item: Plot3dExpression, samples: Plot3dResultData): readonly ChartTrace[] =>
  builders[item.type].build(item as never, samples as never);

/** An invisible surface, for without any trace there would be no axes. */
const emptyScene: ChartTrace = {
  type: "surface",
  x: [0, 10],
  y: [0, 10],
  z: [
    [0, 0],
    [0, 0],
  ],
  showscale: false,
  hoverinfo: "none",
  opacity: 0,
};
