import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import type { Point } from "../../model/records/types.ts";
import { getLinePoints, moveLine } from "../paths/linePoints.ts";
import type {
  ArrowEntity,
  DiagramBlock,
  DiagramEntity,
  GroupEntity,
  GroupMember,
  MinMax,
  MoveOptions,
  PolygonEntity,
  ScreenRect,
  ShapeEntity,
} from "../types.ts";
import { compositeShapeRegistry } from "./compositeShapeRegistry.ts";
import { entityClassifier } from "./entityClassifier.ts";

type GeneralShape = Exclude<ShapeEntity, GroupEntity>;

/** Measures and moves lines, polygons, composite shapes and groups. */
export const entityAlignment = {
  /** Around lines, polygons and composite shapes; nothing when there are none. */
  getMinMaxBoundaryEntities(entities: readonly DiagramEntity[]): ScreenRect | undefined {
    const horizontal = entities.flatMap((entity) => getExtent(entity, "x") ?? []);
    const vertical = entities.flatMap((entity) => getExtent(entity, "y") ?? []);
    if (horizontal.length === 0) return undefined;
    return {
      left: Math.min(...horizontal.map(({ min }) => min)),
      top: Math.min(...vertical.map(({ min }) => min)),
      right: Math.max(...horizontal.map(({ max }) => max)),
      bottom: Math.max(...vertical.map(({ max }) => max)),
    };
  },

  moveShape<Shape extends GeneralShape>(
    entity: Shape,
    delta: Point,
    options: MoveOptions = {},
  ): Shape {
    if (entityClassifier.isCompositeShape(entity)) {
      const management = compositeShapeRegistry.getShapeManagement(entity);
      return management.move(entity, delta, options) as Shape;
    }
    return moveLine(entity as ArrowEntity | PolygonEntity, delta) as Shape;
  },

  moveGroup: (group: GroupEntity, delta: Point, options: MoveOptions = {}): GroupEntity => ({
    ...group,
    entities: group.entities.map(
      (member) => (entityAlignment.moveEntity(member, delta, options) as GroupMember) ?? member,
    ),
  }),

  /** Nothing for what doesn't move by itself, such as a connection. */
  moveEntity<Entity extends DiagramEntity>(
    entity: Entity,
    delta: Point,
    options: MoveOptions = {},
  ): Entity | undefined {
    if (entityClassifier.isGroupedEntity(entity)) {
      return entityAlignment.moveGroup(entity, delta, options) as Entity;
    }
    if (entityClassifier.isLinkedEntity(entity)) return entity;
    return entityClassifier.isGeneralShape(entity)
      ? entityAlignment.moveShape(entity, delta, options)
      : undefined;
  },

  moveShapes: (
    entities: readonly DiagramEntity[],
    delta: Point,
    snapGridOptions?: MoveOptions["snapGridOptions"],
  ): readonly ShapeEntity[] =>
    entities.flatMap(
      (entity) =>
        (entityAlignment.moveEntity(entity, delta, { snapGridOptions }) as ShapeEntity) ?? [],
    ),

  setShapesInData: (diagram: DiagramBlock, shapes: readonly ShapeEntity[]): DiagramBlock =>
    shapes.length > 0 && diagram.shapes
      ? immutableUpdate.setProp(
          diagram,
          "shapes",
          entityAlignment.replaceShapes(diagram.shapes, shapes),
        )
      : diagram,

  replaceShapes(
    shapes: readonly ShapeEntity[],
    replacements: readonly ShapeEntity[],
  ): readonly ShapeEntity[] {
    const byId = new Map(replacements.map((shape) => [shape.id, shape]));
    return shapes.map((shape) => byId.get(shape.id) ?? shape);
  },
};

/** Control points don't count. */
function getExtent(entity: DiagramEntity, axis: "x" | "y"): MinMax | undefined {
  if (!entityClassifier.isGeneralShape(entity)) return undefined;
  if (entityClassifier.isCompositeShape(entity)) {
    const management = compositeShapeRegistry.getShapeManagement(entity);
    return axis === "x" ? management.minMaxHorizontal(entity) : management.minMaxVertical(entity);
  }
  const places = getLinePoints(entity).map((point) => point[axis]);
  return { min: Math.min(...places), max: Math.max(...places) };
}
