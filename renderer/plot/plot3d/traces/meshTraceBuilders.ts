/*
 * Draws implicit and parametric surfaces as triangle meshes with optional lines on top. Both kinds
 * share the mesh and line helpers and differ in how they list the vertices of each line: around
 * each triangle, or along the parameter grid. Lines are lists of vertex indices, resolved against
 * the same coordinate columns as the mesh, so they lie exactly on it.
 */
import type { ChartTrace } from "../../charts/types.ts";
import type { ParametricSurfaceSamples, PointColumns, TriangleMesh } from "../../worker/types.ts";
import type { ImplicitSurfaceItem, ParametricSurfaceItem } from "../types.ts";
import { traceColors } from "./traceColors.ts";

type MeshItem = ImplicitSurfaceItem | ParametricSurfaceItem;

/** Every triangle is outlined. */
export const ImplicitSurfaceTraceBuilder = {
  build(item: ImplicitSurfaceItem, mesh: TriangleMesh): readonly ChartTrace[] {
    // A function, so that nothing is computed for a hidden frame. The first corner is repeated to
    // close the triangle.
    const outlines = () =>
      mesh.i.map((first, index) => [first, mesh.j[index], mesh.k[index], first] as number[]);
    return [
      buildMesh(item, mesh),
      ...(isFrameShown(item) ? [buildLines(item, mesh, outlines())] : []),
    ];
  },
};

/** Lines run along the surface where one of its two parameters stays the same. */
export const ParametricSurfaceTraceBuilder = {
  build(item: ParametricSurfaceItem, mesh: ParametricSurfaceSamples): readonly ChartTrace[] {
    const { uLength, vLength } = mesh;
    const surface = buildMesh(item, mesh);
    if (!isFrameShown(item)) return [surface];
    const count = (length: number) => Array.from({ length }, (_, index) => index);
    // Vertices are stored row by row, with u running fastest. For uLength 3 and vLength 2 these
    // lines are [0, 1, 2] and [3, 4, 5], and those along v are [0, 3], [1, 4] and [2, 5].
    const alongU = count(vLength).map((v) => count(uLength).map((u) => v * uLength + u));
    const alongV = count(uLength).map((u) => count(vLength).map((v) => v * uLength + u));
    return [surface, buildLines(item, mesh, alongU), buildLines(item, mesh, alongV)];
  },
};

const isFrameShown = ({ solidTypeProps }: MeshItem): boolean => solidTypeProps?.showFrame ?? true;

const buildMesh = (item: MeshItem, { i, j, k, x, y, z }: TriangleMesh): ChartTrace => ({
  type: "mesh3d",
  x,
  y,
  z,
  i,
  j,
  k,
  flatshading: true,
  intensity: z,
  showscale: false,
  hoverinfo: "x+y+z",
  colorscale: traceColors.resolveColorScale(item.colorScale),
  opacity: item.opacity ?? 1,
  lighting: item.lighting,
});

/** One trace for all lines, with a gap behind each. */
function buildLines(
  { solidTypeProps }: MeshItem,
  points: PointColumns,
  lines: readonly (readonly number[])[],
): ChartTrace {
  // NaN breaks the line, or the end of one would be joined to the start of the next. The three
  // columns get it at the same positions and so stay aligned.
  const pick = (column: readonly number[]) =>
    lines.flatMap((line) => [...line.map((vertex) => column[vertex]), Number.NaN]);
  return {
    type: "scatter3d",
    mode: "lines",
    x: pick(points.x),
    y: pick(points.y),
    z: pick(points.z),
    showlegend: false,
    hoverinfo: "none",
    line: { color: traceColors.getColor(solidTypeProps?.frameColor) },
  };
}
