import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import type { ArrowEntity, PolygonEntity } from "../types.ts";

type Line = ArrowEntity | PolygonEntity;

/** The vertices of a line or polygon, or the joints of a curve from its start to its end. */
export function getLinePoints(line: Line): readonly Point[] {
  if (!line.type || line.type === "polygon") return line.data;
  return [...line.data.map(({ p1 }) => p1), ...line.data.slice(-1).map(({ p2 }) => p2)];
}

/** Of a point that is there still. A closed curve ends with its first one. */
export function clampPointIndex(line: Line, index: number): number {
  const count = getLinePoints(line).length - (line.type === "polygon-curve" ? 1 : 0);
  return Math.max(0, Math.min(index, count - 1));
}

/** The line with every point moved, control points too. */
export function mapAllPoints<Entity extends Line>(
  entity: Entity,
  move: (point: Point) => Point,
): Entity {
  const line: Line = entity;
  const data =
    !line.type || line.type === "polygon"
      ? line.data.map(move)
      : geometry
          .toAbsoluteControlPointCubics(line.data)
          .map((cubic) =>
            geometry.toRelativeControlPointCubic(geometry.mapLinePoints(cubic, move)),
          );
  return { ...entity, data };
}

/** Control points are kept by their distance from the ends, so these alone move. */
export function moveLine<Entity extends Line>(entity: Entity, delta: Point): Entity {
  const line: Line = entity;
  const move = (point: Point) => geometry.addPoint(point, delta);
  const data =
    !line.type || line.type === "polygon"
      ? line.data.map(move)
      : line.data.map((cubic) => ({ ...cubic, p1: move(cubic.p1), p2: move(cubic.p2) }));
  return { ...entity, data };
}
