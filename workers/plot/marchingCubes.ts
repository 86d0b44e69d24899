import type { Point3d, TriangleMesh } from "../../renderer/plot/worker/types.ts";
import { findRoot } from "./findRoot.ts";

type Triple = readonly [number, number, number];
type Pair = readonly [number, number];

const corners: readonly Triple[] = [
  [0, 0, 0],
  [1, 0, 0],
  [1, 1, 0],
  [0, 1, 0],
  [0, 0, 1],
  [1, 0, 1],
  [1, 1, 1],
  [0, 1, 1],
];

/** Each runs along its axis, so that all cells around an edge find the same place on it. */
const edges: readonly Pair[] = [
  ...([0, 4].flatMap((first) => [
    [first, first + 1],
    [first + 1, first + 2],
    [first + 3, first + 2],
    [first, first + 3],
  ]) as Pair[]),
  ...([0, 1, 2, 3].map((corner) => [corner, corner + 4]) as Pair[]),
];

/** The corners of each side, counter-clockwise as seen from outside. */
const sides: readonly (readonly [number, number, number, number])[] = [
  [0, 3, 2, 1],
  [4, 5, 6, 7],
  [0, 1, 5, 4],
  [1, 2, 6, 5],
  [2, 3, 7, 6],
  [3, 0, 4, 7],
];

/** By the corners that lie inside, as bits: which edges the triangles of the surface stand on. */
const triangleTable = Array.from({ length: 256 }, (_, mask) => findTriangles(mask));

/**
 * The surface where a function of space is zero, in the box between two points: where the corners of
 * a cell of the grid differ in sign, triangles part them.
 */
export function marchingCubes(
  [nx, ny, nz]: Triple,
  compute: (x: number, y: number, z: number) => number,
  from: Point3d,
  to: Point3d,
): TriangleMesh {
  const mesh = { x: [], y: [], z: [], i: [], j: [], k: [] } as Record<keyof TriangleMesh, number[]>;
  const step = {
    x: (to.x - from.x) / (nx - 1),
    y: (to.y - from.y) / (ny - 1),
    z: (to.z - from.z) / (nz - 1),
  };
  const values = new Float64Array(nx * ny * nz);
  let index = 0;
  for (let z = 0; z < nz; z++) {
    for (let y = 0; y < ny; y++) {
      for (let x = 0; x < nx; x++) {
        values[index++] = compute(from.x + x * step.x, from.y + y * step.y, from.z + z * step.z);
      }
    }
  }
  const offsets = corners.map(([x, y, z]) => x + nx * (y + ny * z));
  const cell = new Float64Array(8);

  /** None where the function jumps over zero, at a pole or a step. */
  const addVertex = (edge: number, x: number, y: number, z: number): number | undefined => {
    const [a, b] = edges[edge] as Pair;
    const [start, end] = [corners[a] as Triple, corners[b] as Triple];
    const getPoint = (part: number): Triple => {
      const place = (axis: 0 | 1 | 2) => start[axis] + (end[axis] - start[axis]) * part;
      return [
        from.x + (x + place(0)) * step.x,
        from.y + (y + place(1)) * step.y,
        from.z + (z + place(2)) * step.z,
      ];
    };
    const root = findRoot(
      (part) => compute(...getPoint(part)),
      0,
      1,
      cell[a] as number,
      cell[b] as number,
    );
    if (root === undefined) return undefined;
    const point = getPoint(root);
    mesh.x.push(point[0]);
    mesh.y.push(point[1]);
    return mesh.z.push(point[2]) - 1;
  };

  for (let z = 0; z + 1 < nz; z++) {
    for (let y = 0; y + 1 < ny; y++) {
      for (let x = 0; x + 1 < nx; x++) {
        const first = x + nx * (y + ny * z);
        let mask = 0;
        for (let corner = 0; corner < 8; corner++) {
          const value = values[first + (offsets[corner] as number)] as number;
          cell[corner] = value;
          if (value > 0) mask |= 1 << corner;
        }
        const triangles = triangleTable[mask] as readonly Triple[];
        // Where the function ends the surface does, too.
        if (triangles.length === 0 || !cell.every(Number.isFinite)) continue;
        const vertices = new Map<number, number | undefined>();
        for (const edge of triangles.flat()) {
          if (!vertices.has(edge)) vertices.set(edge, addVertex(edge, x, y, z));
        }
        for (const triangle of triangles) {
          const [a, b, c] = triangle.map((edge) => vertices.get(edge));
          if (a === undefined || b === undefined || c === undefined) continue;
          mesh.i.push(a);
          mesh.j.push(b);
          mesh.k.push(c);
        }
      }
    }
  }
  return mesh;
}

/**
 * On every side of the cell the surface leaves a line around each row of inner corners. The lines of
 * all sides join to rings, which are cut into triangles. The cell next door sees the same corners on
 * the side they share, and so the same lines: the surface has no holes.
 */
function findTriangles(mask: number): readonly Triple[] {
  const isInside = (corner: number) => (mask & (1 << corner)) !== 0;
  const next = new Map<number, number>();
  for (const side of sides) {
    for (let start = 0; start < 4; start++) {
      const at = (index: number) => side[index % 4] as number;
      if (isInside(at(start)) || !isInside(at(start + 1))) continue;
      let end = start + 1;
      while (isInside(at(end + 1))) end++;
      next.set(findEdge(at(end), at(end + 1)), findEdge(at(start), at(start + 1)));
    }
  }
  const triangles: Triple[] = [];
  for (const first of [...next.keys()]) {
    const ring: number[] = [];
    let edge = first;
    for (let following = next.get(edge); following !== undefined; following = next.get(edge)) {
      ring.push(edge);
      next.delete(edge);
      edge = following;
    }
    for (let index = 1; index + 1 < ring.length; index++) {
      triangles.push([ring[0] as number, ring[index] as number, ring[index + 1] as number]);
    }
  }
  return triangles;
}

function findEdge(a: number, b: number): number {
  return edges.findIndex(([from, to]) => (from === a && to === b) || (from === b && to === a));
}
