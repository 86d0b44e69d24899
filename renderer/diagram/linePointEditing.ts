/*
 * Edits one point of a line or polygon and returns a changed copy. Two forms of data run through
 * both methods: plain points for polylines and polygons, and chains of curves with relative
 * handles for the other types. After a change to curves the handles are smoothed again, unless the
 * entity has isControlPointBreak set.
 */
import type { RelativeCubic } from "../model/controlPoints.ts";
import { geometry } from "../model/geometry.ts";
import type { Point } from "../model/types.ts";
import { entityClassifier } from "./entityClassifier.ts";
import { entitySettings } from "./entitySettings.ts";
import type { DiagramEntity } from "./types.ts";

/** Moves and removes single points of lines and polygons; the very entity when nothing changes. */
export const linePointEditing = {
  /** To the point, or without one by the delta. */
  moveMainControlPoint<Entity extends DiagramEntity>(
    entity: Entity,
    index: number,
    point: Point | null | undefined,
    delta: Point,
  ): Entity {
    if (!entityClassifier.isLineOrPolygon(entity)) return entity;
    if (!entity.type || entity.type === "polygon") {
      const vertex = entity.data[index];
      if (!vertex) return entity;
      const moved = point ?? geometry.addPoint(vertex, delta);
      return { ...entity, data: entity.data.map((other, at) => (at === index ? moved : other)) };
    }
    // A chain has one joint more than it has curves. With three curves, joints 0 to 2 are the
    // starts of the curves, and 3 finds no curve and falls back to the end of the last.
    const joint = entity.data[index]?.p1 ?? entity.data.at(-1)?.p2;
    if (!joint) return entity;
    const closed = entity.type === "polygon-curve";
    const moved = point ?? geometry.addPoint(joint, delta);
    const cubics = geometry.moveCubicBeizerPoint(entity.data, index, moved, closed);
    return { ...entity, data: isSmooth(entity) ? geometry.smoothBeziers(cubics, closed) : cubics };
  },

  removeControlPoint<Entity extends DiagramEntity>(
    entity: Entity,
    { index }: { readonly index: number },
  ): Entity {
    if (!entityClassifier.isLineOrPolygon(entity)) return entity;
    const { type } = entity;
    if (entity.data.length <= fewest[type ?? "polyline"]) return entity;
    if (!type || type === "polygon") {
      return { ...entity, data: geometry.removePointFromPoints(entity.data as Point[], index) };
    }
    const closed = type === "polygon-curve";
    const cubics = removeJoint(entity.data as readonly RelativeCubic[], index, closed);
    return { ...entity, data: isSmooth(entity) ? geometry.smoothBeziers(cubics, closed) : cubics };
  },
};

/**
 * The smallest size that may remain: counted in points for polyline and polygon, in curves for the
 * others. A polygon of 3 points stays whole, one of 4 can lose one.
 */
const fewest = { polyline: 2, polygon: 3, cubic: 1, quadratic: 1, "polygon-curve": 2 };

const isSmooth = (entity: DiagramEntity): boolean =>
  !entitySettings.getSettings(entity, "isControlPointBreak");

/** The two curves that meet there become one. */
function removeJoint(
  cubics: readonly RelativeCubic[],
  index: number,
  closed: boolean,
): readonly RelativeCubic[] {
  // The first joint of an open chain has no curve before it, so its curve simply goes; likewise
  // the last curve when the index is past the end.
  if (!closed && index === 0) return cubics.slice(1);
  const next = cubics[index];
  if (!next) return cubics.slice(0, -1);
  // Removing joint 2 of four curves stretches curve 1 to the end of curve 2 and drops curve 2. In
  // a closed chain the curve before joint 0 is the last one.
  const before = geometry.previousIndexLoop(index, cubics.length);
  return cubics
    .map((cubic, at) => (at === before ? { ...cubic, p2: next.p2 } : cubic))
    .filter((cubic) => cubic !== next);
}
