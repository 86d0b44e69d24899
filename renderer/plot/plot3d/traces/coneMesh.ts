import type { Point3d } from "../../worker/types.ts";

/** A cone without its tip, or a tube, that stands on the y axis with its middle at the origin. */
interface TruncatedCone {
  readonly bottomRadius: number;
  readonly topRadius: number;
  readonly height: number;
  /** Whether the bottom is closed. */
  readonly hasFloor: boolean;
}

interface ConeMesh {
  readonly vertices: readonly Point3d[];
  readonly triangles: readonly (readonly [number, number, number])[];
}

const sides = 8;

/** Each ring of vertices ends where it begins, so that a side is the same step everywhere. */
export function createTruncatedConeVertices(cone: TruncatedCone): ConeMesh {
  const { bottomRadius, hasFloor, height, topRadius } = cone;
  const bottom = { y: -height / 2, radius: bottomRadius };
  const rings = [
    // The floor has an edge of its own: a shared one would be shaded as if it were round.
    ...(hasFloor ? [{ ...bottom, radius: 0 }, bottom] : []),
    bottom,
    { y: height / 2, radius: topRadius },
  ];
  const vertices = rings.flatMap(({ radius, y }) =>
    Array.from({ length: sides + 1 }, (_, side) => {
      const angle = (side * 2 * Math.PI) / sides;
      return { x: Math.sin(angle) * radius, y, z: Math.cos(angle) * radius };
    }),
  );
  const triangles = rings.slice(1).flatMap((_, ring) =>
    Array.from({ length: sides }, (__, side) => {
      const low = ring * (sides + 1) + side;
      const high = low + sides + 1;
      return [
        [low, low + 1, high + 1],
        [low, high + 1, high],
      ] as const;
    }).flat(),
  );
  return { vertices, triangles };
}
