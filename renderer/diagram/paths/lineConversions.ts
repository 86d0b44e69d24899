import { geometry } from "../../model/geometry/geometry.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import type { Point } from "../../model/records/types.ts";
import { entityBounds } from "../entities/entityBounds.ts";
import { entityClassifier } from "../entities/entityClassifier.ts";
import { entitySettings } from "../entities/entitySettings.ts";
import type {
  ArrowEntity,
  CompositeShapeEntity,
  DiagramEntity,
  EntityStyle,
  PolygonEntity,
  PropertyGroup,
} from "../types.ts";

type Line = ArrowEntity | PolygonEntity;

/** Whether the ends of a line have a side between them, or a polygon one that can go. */
export function canToggleClosed({ data, type }: Line): boolean {
  if (!type) return data.length > 2;
  return type === "cubic" ? data.length > 1 : type !== "quadratic";
}

/** A line becomes a polygon through the same points, and a polygon a line without its last side. */
export function toggleClosed(line: Line): Line {
  const style: EntityStyle = { ...line.style, strokeType: "-" };
  const settings = {
    isControlPointBreak: Boolean(entitySettings.getSettings(line, "isControlPointBreak")),
  };
  const polygon = { id: idGenerator.nextDiagramShapeId(), style };
  const plainLine = {
    id: idGenerator.nextDiagramArrowId(),
    style,
    head: "no",
    tail: "no",
    shaft: "-",
    mVer: 1,
  } as const;
  switch (line.type) {
    case undefined:
      return { ...polygon, type: "polygon", data: line.data };
    case "polygon":
      return { ...plainLine, data: line.data };
    case "polygon-curve":
      return { ...plainLine, type: "cubic", data: line.data.slice(0, -1), settings };
    case "quadratic":
      return line;
    case "cubic": {
      const [first, last] = [line.data[0], line.data.at(-1)];
      if (!first || !last) return line;
      const handle = { dx: 10, dy: 10 };
      const data = [...line.data, { p1: last.p2, p2: first.p1, cp: handle, cp2: handle }];
      const joints = settings.isControlPointBreak ? data : geometry.smoothBeziers(data, true);
      return { ...polygon, type: "polygon-curve", data: joints, settings };
    }
  }
}

/** The line in a shape that `wrapInBox` has made. A polygon in a box is like any other shape. */
export function getBoxedLine(entity: DiagramEntity): ArrowEntity | undefined {
  if (!entityClassifier.isCompositeShape(entity) || entity.type !== "line-box") return undefined;
  const { innerShape } = entity.data as { readonly innerShape?: Line };
  return innerShape && entityClassifier.isShapeArrow(innerShape) ? innerShape : undefined;
}

/** With these fields of its line changed, or of a group of them. */
export function changeBoxedLine<Entity extends DiagramEntity>(
  entity: Entity,
  group: PropertyGroup | undefined,
  values: object,
): Entity {
  const line = getBoxedLine(entity);
  if (!line) return entity;
  const innerShape = { ...line, ...(group ? { [group]: { ...line[group], ...values } } : values) };
  return { ...entity, data: { ...(entity as { readonly data?: object }).data, innerShape } };
}

/** A shape of the library that stretches and turns the line with its box. */
export function wrapInBox(line: Line): CompositeShapeEntity | undefined {
  const box = line.type === "quadratic" ? undefined : entityBounds.get(line, {});
  if (!box) return undefined;
  const { p1, p2 } = box;
  const [width, height] = [Math.max(1, p2.x - p1.x), Math.max(1, p2.y - p1.y)];
  const place = ({ x, y }: Point): Point => ({ x: (x - p1.x) / width, y: (y - p1.y) / height });
  const data =
    !line.type || line.type === "polygon"
      ? line.data.map(place)
      : geometry
          .toAbsoluteControlPointCubics(line.data)
          .map((cubic) => geometry.mapLinePoints(cubic, place));
  const { boxShadow, fillColor, fillRule, strokeColor, strokeType, thickness } = line.style ?? {};
  const isPolygon = line.type === "polygon" || line.type === "polygon-curve";
  return {
    id: idGenerator.nextDiagramCompositeShapeId(),
    type: "line-box",
    data: {
      p1,
      p2: { x: p1.x + width, y: p1.y + height },
      innerShape: { ...line, data },
    } as CompositeShapeEntity["data"],
    style: {
      strokeColor,
      fillColor,
      fillRule,
      thickness,
      ...(isPolygon && { strokeType }),
      ...(line.type === "polygon" && { boxShadow }),
    },
  };
}
