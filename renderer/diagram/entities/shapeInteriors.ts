import type { GenericLine } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Box, ColorValue, Point } from "../../model/records/types.ts";
import { diagramEditorKeys } from "../diagramEditorKeys.ts";
import { shapeHitTests } from "../paths/shapeHitTests.ts";
import type {
  DiagramBlock,
  DiagramEntity,
  EntityStyle,
  GroupMember,
  LabelEditorModel,
  LabelOutlines,
  ShapeEntity,
} from "../types.ts";
import { compositeShapeRegistry } from "./compositeShapeRegistry.ts";
import { entityBounds } from "./entityBounds.ts";
import { entityClassifier } from "./entityClassifier.ts";
import { labelEditorOps } from "./labelEditorOps.ts";

/** A shape that can be filled, be it filled or not. Members of groups are found, too. */
interface ClosedShape {
  readonly entity: GroupMember;
  /** The entity itself, or the group that it is in. */
  readonly selectable: ShapeEntity;
  readonly box: Box;
}

const tolerance = 0.01;
/** How far from the middle of a shape a label still counts as its text. */
export const middleSize = 20;

/** Whoever presses inside an outline means that shape, and what is written there belongs to it. */
export const shapeInteriors = {
  /** Where a shape has its text; nothing for one without an inside, such as a battery. */
  findMiddle(entity: DiagramEntity): Point | undefined {
    const [shape] = listClosedShapes([entity as ShapeEntity]);
    const center = shape && geometry.getCenterPoint(shape.box);
    return center && shape.entity === entity && isInside(shape, center) ? center : undefined;
  },

  /** Of a shape without an inside the whole box counts. */
  findShapeAround: ({ shapes = [] }: DiagramBlock, point: Point): ShapeEntity | undefined =>
    findSmallest(
      listClosedShapes(shapes).filter(
        (shape) =>
          isInside(shape, point) ||
          (isInBox(shape, point) && !isInside(shape, geometry.getCenterPoint(shape.box))),
      ),
    )?.selectable,

  /** An outline that lies on the fill of another shape leaves its inside to that. */
  findPressedShape(
    { shapes = [], ...diagram }: DiagramBlock,
    pressed: DiagramEntity,
    point: Point,
  ): DiagramEntity {
    const above = shapes.slice(shapes.findIndex(({ id }) => id === pressed.id));
    const find = (among: readonly ShapeEntity[]) =>
      shapeInteriors.findShapeAround({ ...diagram, shapes: among }, point);
    return (find(above.slice(0, 1)) && find(above)) ?? pressed;
  },

  findLabel({ elements, shapes = [] }: DiagramBlock, shape: DiagramEntity) {
    const closed = listClosedShapes(shapes);
    return diagramEditorKeys
      .getDiagramEditors(elements)
      .find((label) => findHolder(closed, label)?.entity === shape);
  },

  /** With the labels that selected shapes hold: these are copied and removed as the shape's text. */
  withHeldLabels({ elements, shapes = [] }: DiagramBlock, ids: ReadonlySet<string>) {
    const closed = listClosedShapes(shapes);
    const held = diagramEditorKeys.getDiagramEditors(elements).filter((label) => {
      const holder = findHolder(closed, label);
      return holder !== undefined && ids.has(holder.selectable.id);
    });
    return new Set([...ids, ...held.map(({ id }) => id)]);
  },

  /** Labels without those that belong to a shape among the entities, which takes them along. */
  withoutHeldLabels(
    { elements, shapes = [] }: DiagramBlock,
    entities: readonly DiagramEntity[],
  ): readonly DiagramEntity[] {
    if (!entities.some(entityClassifier.isDiagramEditor)) return entities;
    const closed = listClosedShapes(shapes);
    const isHeld = (entity: DiagramEntity) => {
      const holder = findHolder(closed, elements[entity.id] as LabelEditorModel | undefined);
      return holder !== undefined && entities.includes(holder.selectable);
    };
    return entities.filter(
      (entity) => !entityClassifier.isDiagramEditor(entity) || !isHeld(entity),
    );
  },

  /** The plain colours that labels stand on, by their ids. */
  findGrounds({ elements, shapes = [] }: DiagramBlock): ReadonlyMap<string, ColorValue> {
    const filled = listClosedShapes(shapes).filter(({ entity }) => getPlainFill(entity));
    return new Map(
      diagramEditorKeys.getDiagramEditors(elements).flatMap((label) => {
        const below = findInnermost(filled, label.shape.data.p)?.entity;
        const ground = (label.shape.frameType && getPlainFill(label.shape)) || getPlainFill(below);
        return ground ? [[label.id, ground]] : [];
      }),
    );
  },

  /** For connections: the outlines around labels that are the only text of their shape, by id. */
  findOutlines({ elements, shapes = [] }: DiagramBlock): LabelOutlines {
    const closed = listClosedShapes(shapes);
    const held = diagramEditorKeys.getDiagramEditors(elements).flatMap((label) => {
      const holder = findHolder(closed, label);
      return holder ? [{ label, holder }] : [];
    });
    return new Map(
      held
        .filter(({ holder }) => held.filter((other) => other.holder === holder).length === 1)
        .filter(({ label }) => !label.shape.frameType)
        .map(({ holder, label }) => [label.id, getOutline(holder)]),
    );
  },

  /**
   * The diagram after a change of its shapes. Labels that the change left alone follow the shape
   * around them when it moves, as they would in a group; when it is resized, one in its middle stays
   * there.
   */
  takeLabelsAlong(before: DiagramBlock, after: DiagramBlock): DiagramBlock {
    const labels = diagramEditorKeys.getDiagramEditors(before.elements);
    const known = new Set(before.shapes);
    const changed = after.shapes?.filter((shape) => !known.has(shape)) ?? [];
    if (labels.length === 0 || changed.length === 0 || !before.shapes) return after;
    const closed = listClosedShapes(before.shapes);
    const boxes = new Map(listClosedShapes(changed).map(({ box, entity }) => [entity.id, box]));
    const moved = labels.flatMap((label) => {
      const holder = after.elements[label.id] === label ? findHolder(closed, label) : undefined;
      const box = holder && boxes.get(holder.entity.id);
      const way = box && findWay(holder, box, label.shape.data.p);
      return way && (way.x || way.y) ? [labelEditorOps.moveEditor(label, way)] : [];
    });
    return labelEditorOps.setEditorsInData(after, moved);
  },
};

/** From where it was in the shape to where it belongs in the changed one, if it has to go along. */
function findWay({ box, entity }: ClosedShape, changed: Box, label: Point): Point | undefined {
  const center = geometry.getCenterPoint(box);
  const way = geometry.substractPoint(geometry.getCenterPoint(changed), center);
  const corner = geometry.addPoint(box.p1, way);
  if (geometry.distance2Points(corner, changed.p1) < tolerance) return way;
  // A polygon is resized by its corners, which has nothing to do with its middle.
  const isInMiddle = geometry.distance2Points(center, label) < middleSize;
  return isInMiddle && entityClassifier.isCompositeShape(entity) ? way : undefined;
}

const listClosedShapes = (shapes: readonly ShapeEntity[]): readonly ClosedShape[] =>
  shapes.flatMap((selectable) =>
    listMembers(selectable)
      .filter(isClosed)
      .flatMap((entity) => {
        const box = entityBounds.get(entity, {});
        return box ? [{ entity, selectable, box }] : [];
      }),
  );

const isClosed = (entity: DiagramEntity): boolean =>
  entityClassifier.isCompositeShape(entity)
    ? compositeShapeRegistry.getShapeManagement(entity).styleSupports(entity).includes("fillColor")
    : entityClassifier.isPrimitiveShape(entity);

const listMembers = (entity: GroupMember): readonly GroupMember[] =>
  entityClassifier.isGroupedEntity(entity) ? entity.entities.flatMap(listMembers) : [entity];

/** The shape that the label is the text of: it stands about in its middle, and not beside a corner of
 * something else in there. Labels of groups and commutative diagrams belong to these. */
function findHolder(
  shapes: readonly ClosedShape[],
  label: LabelEditorModel | undefined,
): ClosedShape | undefined {
  if (!label || label.isInGroup || label.xyMatrixOwnerId) return undefined;
  const { p } = label.shape.data;
  const holder = findInnermost(shapes, p);
  if (!holder) return undefined;
  const center = geometry.getCenterPoint(holder.box);
  const isInMiddle =
    Math.abs(p.x - center.x) < Math.max(middleSize, geometry.rectWidth(holder.box) / 4) &&
    Math.abs(p.y - center.y) < Math.max(middleSize, geometry.rectHeight(holder.box) / 4);
  return isInMiddle ? holder : undefined;
}

function getPlainFill(entity: object | undefined): ColorValue | undefined {
  const fill = (entity as { readonly style?: EntityStyle } | undefined)?.style?.fillColor;
  const isPlain = Array.isArray(fill) || (typeof fill === "string" && fill !== "none");
  return isPlain ? (fill as ColorValue) : undefined;
}

const getOutline = ({ entity }: ClosedShape): readonly GenericLine[] =>
  shapeHitTests.getBreakDownInfo(entity)?.data ?? [];

const findInnermost = (shapes: readonly ClosedShape[], point: Point): ClosedShape | undefined =>
  findSmallest(shapes.filter((shape) => isInside(shape, point)));

/** Of nested outlines the innermost, which nothing but its size tells. */
const findSmallest = (shapes: readonly ClosedShape[]): ClosedShape | undefined =>
  shapes.reduce<ClosedShape | undefined>(
    (inner, shape) => (inner && getArea(inner) <= getArea(shape) ? inner : shape),
    undefined,
  );

const getArea = ({ box }: ClosedShape): number =>
  geometry.rectWidth(box) * geometry.rectHeight(box);

const isInBox = ({ box: { p1, p2 } }: ClosedShape, { x, y }: Point): boolean =>
  x > p1.x && x < p2.x && y > p1.y && y < p2.y;

/** Whether there is an outline on all four sides. Crossings can't be counted: many shapes have lines
 * inside. */
function isInside(shape: ClosedShape, point: Point): boolean {
  if (!isInBox(shape, point)) return false;
  const { p1, p2 } = shape.box;
  const { x, y } = point;
  const outline = getOutline(shape);
  const ends = [
    { x: p1.x - 1, y },
    { x: p2.x + 1, y },
    { x, y: p1.y - 1 },
    { x, y: p2.y + 1 },
  ];
  return ends.every(
    (end) =>
      shapeHitTests.getIntersectsFromPaths([{ p1: point, p2: end }], outline, true).length > 0,
  );
}
