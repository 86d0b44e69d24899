import { type GenericLine, isLineData } from "../../model/geometry/genericLines.ts";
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

/** A line or shape, be it by itself or in a group. */
interface Part {
  readonly entity: GroupMember;
  /** The entity itself, or the group that it is in. */
  readonly selectable: ShapeEntity;
  readonly box: Box;
}

type Content = LabelEditorModel | GroupMember;

/** A shape that can be filled, be it filled or not. */
interface Holder extends Part {
  /** Labels and other entities. Labels stand in the innermost shape only. */
  readonly contents: readonly Content[];
  /** The labels about in its middle, when there is nothing else in the shape. Letters of a figure, and
   * what a frame holds beside other things, belong to no shape. */
  readonly texts: readonly LabelEditorModel[];
}

const tolerance = 0.01;

/** Whoever presses inside an outline means that shape, and what is written there belongs to it. */
export const shapeInteriors = {
  /** Where a shape has its text; nothing for one without an inside, such as a battery. */
  findMiddle(entity: DiagramEntity): Point | undefined {
    const [shape] = listClosedShapes([entity as ShapeEntity]);
    if (shape?.entity !== entity) return undefined;
    const middle = findTriangleMiddle(entity) ?? geometry.getCenterPoint(shape.box);
    return isInside(shape, middle) ? middle : undefined;
  },

  /** Whether letters inside name parts of a figure, as in geometry, instead of being the shape's text. */
  isFigure: (entity: DiagramEntity): boolean =>
    entityClassifier.isPrimitiveShape(entity) || findTriangleMiddle(entity) !== undefined,

  /** The middle, unless a label stands there, be it the text of the shape or not. */
  findFreeMiddle(diagram: DiagramBlock, shape: DiagramEntity): Point | undefined {
    const holder = listHolders(diagram).find(({ entity }) => entity === shape);
    const isTaken = holder?.contents.some((content) => isInMiddle(content, holder));
    return isTaken ? undefined : shapeInteriors.findMiddle(shape);
  },

  /** Of a shape without an inside the whole box counts. */
  findShapeAround: ({ shapes = [] }: DiagramBlock, point: Point): ShapeEntity | undefined =>
    findNearest(
      listClosedShapes(shapes).filter(
        (shape) =>
          isInside(shape, point) ||
          (isInBox(shape, point) && !isInside(shape, geometry.getCenterPoint(shape.box))),
      ),
      point,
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

  /** The texts of these shapes, which are moved, copied, removed and aligned with them. */
  findTexts: (diagram: DiagramBlock, shapeIds: ReadonlySet<string>): readonly LabelEditorModel[] =>
    listHolders(diagram).flatMap(({ selectable, texts }) =>
      shapeIds.has(selectable.id) ? texts : [],
    ),

  /** The shapes whose texts these are. */
  findShapeIds: (diagram: DiagramBlock, textIds: readonly string[]): readonly string[] =>
    listHolders(diagram).flatMap(({ selectable, texts }) =>
      texts.some(({ id }) => textIds.includes(id)) ? [selectable.id] : [],
    ),

  /** Whether the shape surrounds other things than its text. */
  isFrame: (diagram: DiagramBlock, { id }: DiagramEntity): boolean =>
    listHolders(diagram).some(
      ({ contents, selectable, texts }) => selectable.id === id && contents.length > texts.length,
    ),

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

  /** Connections to the only text of a shape end at the outline. */
  findOutlines: (diagram: DiagramBlock): LabelOutlines =>
    new Map(
      listHolders(diagram).flatMap((holder) => {
        const [text, ...others] = holder.texts;
        const isOnly = text && others.length === 0 && !text.shape.frameType;
        return isOnly ? [[text.id, getOutline(holder.entity)]] : [];
      }),
    ),

  /** The diagram after a change of its shapes. Texts that the change left alone keep their place in
   * the shape. */
  takeTextsAlong(before: DiagramBlock, after: DiagramBlock): DiagramBlock {
    const known = new Set(before.shapes);
    const changed = listParts(after.shapes?.filter((shape) => !known.has(shape)) ?? []);
    if (changed.length === 0) return after;
    const moved = listHolders(before).flatMap(({ box, entity, texts }) => {
      const target = changed.find((part) => part.entity.id === entity.id);
      return texts.flatMap((text) => {
        const way = target && findWay(box, target.box, text.shape.data.p);
        const isLeft = after.elements[text.id] === text;
        return way && isLeft ? [labelEditorOps.moveEditor(text, way)] : [];
      });
    });
    return labelEditorOps.setEditorsInData(after, moved);
  },
};

/** From a point of a box to the same place in the changed one, if that is another. */
function findWay(box: Box, changed: Box, { x, y }: Point): Point | undefined {
  const right = geometry.rectWidth(changed) / geometry.rectWidth(box);
  const down = geometry.rectHeight(changed) / geometry.rectHeight(box);
  const way = {
    x: changed.p1.x + (x - box.p1.x) * right - x,
    y: changed.p1.y + (y - box.p1.y) * down - y,
  };
  return Math.hypot(way.x, way.y) > tolerance ? way : undefined;
}

function listHolders({ elements, shapes = [] }: DiagramBlock): readonly Holder[] {
  const parts = listParts(shapes);
  const closed = parts.filter(isClosed);
  const labels = diagramEditorKeys
    .getDiagramEditors(elements)
    .filter(({ xyMatrixOwnerId }) => !xyMatrixOwnerId)
    .map((label) => ({ label, around: findInnermost(closed, label.shape.data.p) }))
    // Those of a group belong to no shape outside.
    .filter(
      ({ around, label }) =>
        !label.isInGroup || (around && entityClassifier.isGroupedEntity(around.selectable)),
    );
  return closed.map((shape) => {
    const contents = [
      ...labels.filter(({ around }) => around === shape).map(({ label }) => label),
      ...parts.filter((part) => liesIn(part, shape)).map(({ entity }) => entity),
    ];
    const texts = contents.filter((content) => isInMiddle(content, shape));
    return { ...shape, contents, texts: texts.length === contents.length ? texts : [] };
  });
}

function isInMiddle(content: Content, { box }: Part): content is LabelEditorModel {
  if (!entityClassifier.isDiagramEditor(content)) return false;
  const { x, y } = geometry.substractPoint(content.shape.data.p, geometry.getCenterPoint(box));
  return Math.abs(x) < geometry.rectWidth(box) / 3 && Math.abs(y) < geometry.rectHeight(box) / 3;
}

/** Whole, unlike an arrow that reaches into the shape. Members of the same group don't count. */
const liesIn = ({ box, selectable }: Part, shape: Part): boolean =>
  selectable !== shape.selectable &&
  isInBox(shape, box.p1) &&
  isInBox(shape, box.p2) &&
  getArea(box) < getArea(shape.box) &&
  isInside(shape, geometry.getCenterPoint(box));

const listParts = (shapes: readonly ShapeEntity[]): readonly Part[] =>
  shapes.flatMap((selectable) =>
    entityClassifier.listMembers([selectable]).flatMap((entity) => {
      const box = entityClassifier.isGeneralShape(entity) && entityBounds.get(entity, {});
      return box ? [{ entity, selectable, box }] : [];
    }),
  );

const listClosedShapes = (shapes: readonly ShapeEntity[]): readonly Part[] =>
  listParts(shapes).filter(isClosed);

const isClosed = ({ entity }: Part): boolean =>
  entityClassifier.isCompositeShape(entity)
    ? compositeShapeRegistry.getShapeManagement(entity).styleSupports(entity).includes("fillColor")
    : entityClassifier.isPrimitiveShape(entity);

function getPlainFill(entity: object | undefined): ColorValue | undefined {
  const fill = (entity as { readonly style?: EntityStyle } | undefined)?.style?.fillColor;
  const isPlain = Array.isArray(fill) || (typeof fill === "string" && fill !== "none");
  return isPlain ? (fill as ColorValue) : undefined;
}

const getOutline = (entity: DiagramEntity): readonly GenericLine[] =>
  shapeHitTests.getBreakDownInfo(entity)?.data ?? [];

/** Where its area has the middle: that of its box may lie on a side. */
function findTriangleMiddle(entity: DiagramEntity): Point | undefined {
  const outline = getOutline(entity);
  const [a, b, c] = outline.filter(isLineData);
  const isTriangle =
    a && b && c && outline.length === 3 && geometry.distance2Points(c.p2, a.p1) < tolerance;
  return isTriangle
    ? geometry.getMiddlePointLine(geometry.getCenterPoint(a), c.p1, 1 / 3)
    : undefined;
}

const findInnermost = (shapes: readonly Part[], point: Point): Part | undefined =>
  findNearest(
    shapes.filter((shape) => isInside(shape, point)),
    point,
  );

/** Of nested outlines the innermost, which nothing but its size tells. A copy that lies over its
 * original is as large. */
function findNearest(shapes: readonly Part[], point: Point): Part | undefined {
  const getDistance = ({ box }: Part) =>
    geometry.distance2Points(geometry.getCenterPoint(box), point);
  return shapes.toSorted(
    (a, b) => getArea(a.box) - getArea(b.box) || getDistance(a) - getDistance(b),
  )[0];
}

const getArea = (box: Box): number =>
  Math.round(geometry.rectWidth(box) * geometry.rectHeight(box));

const isInBox = ({ box: { p1, p2 } }: Part, { x, y }: Point): boolean =>
  x >= p1.x && x <= p2.x && y >= p1.y && y <= p2.y;

/** Whether there is an outline on all four sides. Crossings can't be counted: many shapes have lines
 * inside. */
function isInside(shape: Part, point: Point): boolean {
  if (!isInBox(shape, point)) return false;
  const { p1, p2 } = shape.box;
  const { x, y } = point;
  const outline = getOutline(shape.entity);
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
