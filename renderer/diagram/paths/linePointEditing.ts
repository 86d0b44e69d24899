/*
 * Adds, moves and removes points of lines, polygons and curves without mutating the given entity.
 * Polylines and polygons hold plain vertices and are edited by index; curves hold a chain of
 * cubics, where an index names the joint at which that cubic starts, and the index after the last
 * one names the end of an open chain. After points of a curve have changed, its joints are
 * smoothed again unless the entity is set to keep them sharp.
 */
import type { RelativeCubic } from "../../model/geometry/controlPoints.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import type { Point } from "../../model/records/types.ts";
import { entityClassifier } from "../entities/entityClassifier.ts";
import { entitySettings } from "../entities/entitySettings.ts";
import type { ArrowEntity, DiagramEntity, PolygonEntity, PolylineEntity } from "../types.ts";

/** Changes the points of lines and polygons; the very entity when nothing changes. */
export const linePointEditing = {
  /** Behind the point at the index, or behind the last one. Added again, points go on in a row. */
  addPoint<Entity extends DiagramEntity>(
    entity: Entity,
    index: number | undefined,
    offset: Point,
  ): Entity {
    if (!entityClassifier.isLineOrPolygon(entity) || entity.type === "quadratic") return entity;
    if (!entity.type || entity.type === "polygon") {
      let at = Math.min(index ?? Infinity, entity.data.length - 1);
      let point = geometry.addPoint(entity.data[at] as Point, offset);
      // The default is read anew at each call, so the check follows `at` as the loop moves it.
      // With points at 0, 5 and 90 on one axis and an offset of 5, adding behind index 0 finds 5
      // taken, tries 10 and inserts it behind index 1.
      const isTaken = (next = entity.data[at + 1]) => next?.x === point.x && next.y === point.y;
      for (; isTaken(); at++) point = geometry.addPoint(point, offset);
      return { ...entity, data: entity.data.toSpliced(at + 1, 0, point) };
    }
    const closed = entity.type === "polygon-curve";
    const cubics = addJoint(entity.data, index, closed, offset);
    return { ...entity, data: isSmooth(entity) ? geometry.smoothBeziers(cubics, closed) : cubics };
  },

  /** In a zigzag that begins at the point; a polyline alone has several at once. */
  addPoints(line: PolylineEntity, index: number | undefined, count: number): PolylineEntity {
    // Many points stand closer together, within 10 to 50: 4 points step by 25, 20 points by 10 and
    // a single one by 50.
    const step = Math.max(10, Math.min(50, Math.round(100 / count)));
    return Array.from({ length: count }).reduce<PolylineEntity>(
      (longer, _, added) =>
        linePointEditing.addPoint(longer, index === undefined ? undefined : index + added, {
          x: step,
          y: added % 2 ? 50 : -50,
        }),
      line,
    );
  },

  /** Evenly on the side that ends at the point, or on the first one. */
  addPointsInside(line: PolylineEntity, index: number | undefined, count: number): PolylineEntity {
    const end = findSideEnd(line, index);
    return { ...line, data: line.data.toSpliced(end, 0, ...divideSide(line, end, count)) };
  },

  /** Cuts the same side into lines of their own; what is left before and behind it stays whole. */
  splitStraightLineInside(
    line: PolylineEntity,
    index: number | undefined,
    count: number,
  ): readonly PolylineEntity[] {
    const end = findSideEnd(line, index);
    const cuts = [
      ...line.data.slice(end - 1, end),
      ...divideSide(line, end, count),
      ...line.data.slice(end, end + 1),
    ];
    // For A, B, C, D with index 2 and count 1 the cuts are B, M, C, which gives the pieces B-M and
    // M-C between A-B and C-D. A rest of a single point, as A alone with index 1, is no line and
    // is filtered out.
    const pieces = geometry.pointsToLines(cuts, false).map(({ p1, p2 }) => [p1, p2]);
    return [line.data.slice(0, end), ...pieces, line.data.slice(end)]
      .filter((data) => data.length > 1)
      .map((data) => ({ ...line, id: idGenerator.nextDiagramArrowId(), data }));
  },

  /** Joints become smooth again at once. */
  setSharpJoints<Entity extends DiagramEntity>(
    entity: Entity,
    isControlPointBreak: boolean,
  ): Entity {
    if (!entityClassifier.isLineOrPolygon(entity)) return entity;
    const changed = entitySettings.setSetting(entity, "isControlPointBreak", isControlPointBreak);
    if (isControlPointBreak || !changed.type || changed.type === "polygon") return changed;
    const data = geometry.smoothBeziers(changed.data, changed.type === "polygon-curve");
    return { ...changed, data };
  },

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
    // An index past the last curve has no start of its own and means the end of the chain.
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
    if (!linePointEditing.canRemovePoint(entity)) return entity;
    if (!type || type === "polygon") {
      return { ...entity, data: geometry.removePointFromPoints(entity.data as Point[], index) };
    }
    const closed = type === "polygon-curve";
    const cubics = removeJoint(entity.data as readonly RelativeCubic[], index, closed);
    return { ...entity, data: isSmooth(entity) ? geometry.smoothBeziers(cubics, closed) : cubics };
  },

  // Counts vertices for the straight kinds but curves for the others, so an open curve may shrink
  // to one cubic, which still has two ends.
  canRemovePoint: ({ data, type }: ArrowEntity | PolygonEntity): boolean =>
    data.length > fewest[type ?? "polyline"],
};

const fewest = { polyline: 2, polygon: 3, cubic: 1, quadratic: 1, "polygon-curve": 2 };

const isSmooth = (entity: DiagramEntity): boolean =>
  !entitySettings.getSettings(entity, "isControlPointBreak");

/** An open chain grows at its end; elsewhere the curve behind the joint becomes two. */
function addJoint(
  cubics: readonly RelativeCubic[],
  index: number | undefined,
  closed: boolean,
  offset: Point,
): readonly RelativeCubic[] {
  // Without an index a closed curve splits its last cubic, while an open one points past its end
  // and so misses in the lookup below.
  const at = index ?? (closed ? cubics.length - 1 : cubics.length);
  const cubic = cubics[at];
  if (cubic) {
    // Splitting needs control points as places, but they are stored as offsets from the ends, so
    // the halves are turned back.
    const halves = geometry.splitPath(geometry.toAbsoluteControlPointCubic(cubic), 0.5);
    return cubics.toSpliced(at, 1, ...halves.map(geometry.toRelativeControlPointCubic));
  }
  const end = cubics.at(-1)?.p2;
  if (!end) return cubics;
  const p2 = geometry.addPoint(end, offset);
  return [...cubics, { p1: end, p2, cp: { dx: 25, dy: -25 }, cp2: { dx: -25, dy: 25 } }];
}

/**
 * Clamped so that a side lies before it: index 0 or none gives 1, and with three points 7 gives 2.
 * A single point also gives 1, for which divideSide finds no side and returns nothing.
 */
const findSideEnd = ({ data }: PolylineEntity, index = 0): number =>
  Math.max(1, Math.min(index, data.length - 1));

/** The points between the equal parts of the side before the point. */
function divideSide({ data }: PolylineEntity, end: number, count: number): readonly Point[] {
  const [from, to] = [data[end - 1], data[end]];
  if (!from || !to) return [];
  return Array.from({ length: count }, (_, index) =>
    geometry.getMiddlePointLine(from, to, (index + 1) / (count + 1)),
  );
}

/** The two curves that meet there become one. */
function removeJoint(
  cubics: readonly RelativeCubic[],
  index: number,
  closed: boolean,
): readonly RelativeCubic[] {
  // The start of an open chain has no curve before it to merge with, so its first curve goes.
  if (!closed && index === 0) return cubics.slice(1);
  const next = cubics[index];
  if (!next) return cubics.slice(0, -1);
  // For joint 0 of a closed curve this is the last one. Of 0→10, 10→20, 20→0 it leaves 10→20 and
  // 20→10; the widened curve keeps its own handle offsets.
  const before = geometry.previousIndexLoop(index, cubics.length);
  return cubics
    .map((cubic, at) => (at === before ? { ...cubic, p2: next.p2 } : cubic))
    .filter((cubic) => cubic !== next);
}
