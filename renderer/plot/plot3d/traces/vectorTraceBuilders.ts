/*
 * Builds the traces for a single arrow and for a field of cones. The arrow is assembled from cone
 * meshes that stand on the y axis, are turned towards the head point and then moved into place,
 * all merged into one mesh. Both builders add invisible marks around what they draw, which even
 * out the automatic axis ranges.
 */
import type { ChartTrace } from "../../charts/types.ts";
import type { Point3d, VectorFieldSamples } from "../../worker/types.ts";
import type { VectorFieldItem, VectorItem } from "../types.ts";
import { createTruncatedConeVertices } from "./coneMesh.ts";
import { Quaternion } from "./Quaternion.ts";
import { traceColors } from "./traceColors.ts";

/**
 * Has to be the axis that createTruncatedConeVertices builds along, as turns are measured from it.
 */
const up: Point3d = { x: 0, y: 1, z: 0 };

/** An arrow, which charts don't have: a tube with a cone whose middle stands on the head point. */
export const Vector3dTraceBuilder = {
  build(
    item: VectorItem,
    { p1, p2 }: { readonly p1: Point3d; readonly p2: Point3d },
  ): readonly ChartTrace[] {
    const way = { x: p2.x - p1.x, y: p2.y - p1.y, z: p2.z - p1.z };
    const length = Math.hypot(way.x, way.y, way.z);
    // Without any length this is the identity, and a head pointing up is all that is drawn.
    const turn = Quaternion.fromBetweenVectors(up, way);
    const radius = item.size ?? 1;
    const headRadius = 2.5 * radius;
    const headLength = 2.5 * headRadius;
    const head = { bottomRadius: headRadius, topRadius: 0, height: headLength, hasFloor: true };
    const shaft = { bottomRadius: radius, topRadius: radius, height: length, hasFloor: false };
    // Half of the head reaches back from p2, so a shaft no longer than that would be hidden inside
    // it. With size 1 the head is 6.25 long, and the shaft appears above a length of 3.125.
    const parts = [
      { cone: head, center: p2 },
      ...(length > headLength / 2 ? [{ cone: shaft, center: getMiddle(p1, p2) }] : []),
    ];
    const vertices: Point3d[] = [];
    const triangles: (readonly number[])[] = [];
    for (const { center, cone } of parts) {
      const mesh = createTruncatedConeVertices(cone);
      // Corners count from zero within each mesh, so they are shifted by the vertices already
      // there. Read before the loop below adds more: the head has 36 vertices, and the shaft's
      // corners begin at 36.
      const first = vertices.length;
      triangles.push(...mesh.triangles.map((corners) => corners.map((corner) => first + corner)));
      for (const vertex of mesh.vertices) {
        // Turning comes before moving, because the turn is about the origin, where the middle of
        // the cone still is.
        const { x, y, z } = turn.rotateVector(vertex);
        vertices.push({ x: center.x + x, y: center.y + y, z: center.z + z });
      }
    }
    const arrow: ChartTrace = {
      type: "mesh3d",
      ...toColumns(vertices),
      i: triangles.map(([corner]) => corner),
      j: triangles.map(([, corner]) => corner),
      k: triangles.map(([, , corner]) => corner),
      showscale: false,
      hoverinfo: "none",
      color: traceColors.getColor(item.color),
    };
    return [arrow, getBoundingMarks(p1, p2)];
  },
};

/** Cones at the points of a grid. */
export const VectorField3dTraceBuilder = {
  build(item: VectorFieldItem, samples: VectorFieldSamples): readonly ChartTrace[] {
    const { xrun, yrun, zrun } = samples;
    // z runs fastest and x slowest. The samples i, j and k are matched to the places by index
    // alone, so they must come in this same order.
    const places = xrun.flatMap((x) => yrun.flatMap((y) => zrun.map((z) => ({ x, y, z }))));
    // Opposite corners of the grid when the runs are sorted; both are undefined if any run is
    // empty.
    const [first, last] = [places[0], places.at(-1)];
    if (!first || !last) return [];
    const cones: ChartTrace = {
      type: "cone",
      ...toColumns(places),
      u: samples.i,
      v: samples.j,
      w: samples.k,
      showscale: false,
      hoverinfo: "none",
      colorscale: traceColors.resolveColorScale(item.colorScale),
      sizeref: item.sizeRatio ?? 0.5,
      sizemode: "scaled",
    };
    return [cones, getBoundingMarks(first, last)];
  },
};

/**
 * Invisible points on the corners of a cube around both points. With them the automatic ranges of the
 * three axes are equally long, and arrows aren't drawn out of shape.
 */
function getBoundingMarks(a: Point3d, b: Point3d): ChartTrace {
  const middle = getMiddle(a, b);
  // Half the longest extent. Measuring a is enough, as b is equally far from the middle. From (0,
  // 0, 0) to (0, 8, 0) it is 4, and the cube spans -4 to 4 in x and z, and 0 to 8 in y.
  const reach = Math.max(
    ...(["x", "y", "z"] as const).map((axis) => Math.abs(a[axis] - middle[axis])),
  );
  const sides = [-reach, reach];
  const corners = sides.flatMap((x) =>
    sides.flatMap((y) => sides.map((z) => ({ x: middle.x + x, y: middle.y + y, z: middle.z + z }))),
  );
  return {
    type: "scatter3d",
    mode: "markers",
    ...toColumns(corners),
    marker: { color: "transparent" },
    hoverinfo: "none",
    showlegend: false,
  };
}

const getMiddle = (a: Point3d, b: Point3d): Point3d => ({
  x: (a.x + b.x) / 2,
  y: (a.y + b.y) / 2,
  z: (a.z + b.z) / 2,
});

const toColumns = (points: readonly Point3d[]) => ({
  x: points.map(({ x }) => x),
  y: points.map(({ y }) => y),
  z: points.map(({ z }) => z),
});
