/** A region is named by the circles it lies in: bit 0 for the first, bit 1 for the second … */
export type VennRegion = number;

export type VennPoint = readonly [x: number, y: number];

export const vennRadius = 62;

/** What lies outside all circles reaches to the frame. */
const frame: readonly VennPoint[] = [
  [28, 18],
  [292, 18],
  [292, 210],
  [28, 210],
  [28, 18],
];

/**
 * The outline of one region between circles as a single closed line. Loops inside others, as around
 * a hole, are joined by cuts without width, so that the region can be filled.
 */
export function vennRegionBoundary(
  centers: readonly VennPoint[],
  region: VennRegion,
): readonly VennPoint[] {
  const loops = joinArcs(centers.flatMap((_, circle) => getArcs(centers, circle, region)));
  const [outer = [], ...others] = region === 0 ? [frame, ...loops] : loops;
  const start = outer.slice(0, 1);
  return [...outer, ...others.flatMap((loop) => [...loop, ...start])];
}

/** The pieces of a circle that bound a region, with the region always on the same side. */
function getArcs(
  centers: readonly VennPoint[],
  circle: number,
  region: VennRegion,
): readonly (readonly VennPoint[])[] {
  const center = centers[circle] as VennPoint;
  const others = centers.flatMap((other, index) => (index === circle ? [] : [{ other, index }]));
  const at = (angle: number): VennPoint => [
    center[0] + vennRadius * Math.cos(angle),
    center[1] + vennRadius * Math.sin(angle),
  ];
  const crossings = others
    .flatMap(({ other }) => {
      const direction = Math.atan2(other[1] - center[1], other[0] - center[0]);
      const half = Math.acos(getDistance(center, other) / (2 * vennRadius));
      return [direction - half, direction + half];
    })
    .map((angle) => (angle + 2 * Math.PI) % (2 * Math.PI))
    .sort((a, b) => a - b);

  return crossings.flatMap((from, index) => {
    const to = crossings[index + 1] ?? (crossings[0] as number) + 2 * Math.PI;
    const middle = at((from + to) / 2);
    const isBoundary = others.every(
      ({ index, other }) => getDistance(middle, other) < vennRadius === isInside(region, index),
    );
    if (!isBoundary) return [];
    const count = Math.max(2, Math.ceil(12 * (to - from)));
    const arc = Array.from({ length: count + 1 }, (_, step) =>
      at(from + ((to - from) * step) / count),
    );
    return [isInside(region, circle) ? arc : arc.reverse()];
  });
}

export const isInside = (region: VennRegion, circle: number): boolean =>
  ((region >> circle) & 1) === 1;

function joinArcs(arcs: readonly (readonly VennPoint[])[]): readonly (readonly VennPoint[])[] {
  const rest = [...arcs];
  const loops: (readonly VennPoint[])[] = [];
  for (let loop = rest.shift(); loop; loop = rest.shift()) {
    while (!meets(loop.at(-1), loop[0])) {
      const end = loop.at(-1);
      const next = rest.findIndex((arc) => meets(arc[0], end));
      if (next < 0) throw new Error("Incomplete Venn region boundary");
      loop = [...loop, ...rest.splice(next, 1).flatMap((arc) => arc.slice(1))];
    }
    loops.push(loop);
  }
  return loops;
}

const getDistance = ([x0, y0]: VennPoint, [x1, y1]: VennPoint): number =>
  Math.hypot(x1 - x0, y1 - y0);

const meets = (a: VennPoint | undefined, b: VennPoint | undefined): boolean =>
  !!a && !!b && getDistance(a, b) < 1e-5;
