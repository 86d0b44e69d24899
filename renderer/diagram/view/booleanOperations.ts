/*
 * Merges selected shapes by turning their outlines into path engine items and running one boolean
 * operation over them. combineShapes picks the operands and puts the result back into the diagram,
 * while operate folds them from the lowest upwards. A shape without an outline makes the whole
 * call throw, whereas an operation that leaves nothing gives undefined.
 */
import { pathDataShapeConversions } from "../../diagram-shapes/pathDataShapeConversions.ts";
import { geometry } from "../../model/geometry.ts";
import { idGenerator } from "../../model/idGenerator.ts";
import { compositeShapeRegistry } from "../compositeShapeRegistry.ts";
import { entityClassifier } from "../entityClassifier.ts";
import { entityIdRegenerator } from "../entityIdRegenerator.ts";
import { removeEntities } from "../entityRemoval.ts";
import { genericPaths } from "../genericPaths.ts";
import { loadPathEngine, type PathItem } from "../pathEngine.ts";
import type { DiagramBlock, EntityStyle, PathJson, ShapeEntity } from "../types.ts";

/**
 * The names are called as methods on the path items, so each has to match one there exactly.
 */
export type BooleanOperation = "unite" | "intersect" | "subtract" | "exclude" | "divide";

/** Lines, pictures and plots have no outline that could be combined. */
export class CombineUnsupportedError extends Error {}

interface Operand {
  readonly item: PathItem;
  readonly style: EntityStyle | undefined;
}

/** Replaces the selected shapes by one in the place of the lowest; nothing when nothing is left. */
export async function combineShapes(
  diagram: DiagramBlock,
  ids: ReadonlySet<string>,
  operation: BooleanOperation,
): Promise<
  { readonly diagram: DiagramBlock; readonly selectedIds: readonly string[] } | undefined
> {
  const shapes = diagram.shapes ?? [];
  // Filtering the diagram's list gives its order, not that of the selection. This decides the
  // outcome of subtract: the first in the list is the one that is cut.
  const operands = shapes.filter(({ id }) => ids.has(id));
  const [lowest] = operands;
  if (!lowest || operands.length < 2) throw new CombineUnsupportedError();
  const result = await operate(operands, operation);
  if (!result) return undefined;
  const rest = removeEntities(diagram, new Set(operands.map(({ id }) => id)));
  // Taken from the list before the removal, yet still right after it, since no operand stands
  // before the lowest. With A, B, C, D and B and D selected, A and C remain and the result goes in
  // at 1, between them.
  const position = shapes.indexOf(lowest);
  return {
    diagram: { ...rest, shapes: (rest.shapes ?? []).toSpliced(position, 0, result) },
    selectedIds: [result.id],
  };
}

async function operate(
  [lowest, ...others]: readonly ShapeEntity[],
  operation: BooleanOperation,
): Promise<ShapeEntity | undefined> {
  const { paperInstanceToData, toPaperPathInstance } = await loadPathEngine();
  // A group gives one operand for each member, with that member's own style.
  const read = (shape: ShapeEntity): readonly Operand[] =>
    listShapes(shape).map((member) => ({
      item: toPaperPathInstance(getOutline(member)),
      style: member.style,
    }));
  const results = others.reduce<readonly Operand[]>(
    (current, other) => {
      const [first, ...members] = read(other);
      if (!first) throw new CombineUnsupportedError();
      // Only the upper shape is merged into a single outline. The lower side stays a list, so its
      // parts keep their styles: subtracting a circle from a group of a red and a blue square cuts
      // both and leaves up to two items. The styles of the upper shapes are not carried over.
      const right = members.reduce((all, { item }) => all.unite(item) as PathItem, first.item);
      return current
        .map(({ item, style }) => ({ style, item: item[operation](right) as PathItem }))
        .filter(({ item }) => !item.isEmpty());
    },
    lowest ? read(lowest) : [],
  );
  const shapes = results.map(({ item, style }) =>
    pathDataShapeConversions.createShape(paperInstanceToData(item), style),
  );
  // Several parts are wrapped in a group with a new id, so the caller has a single entity to place
  // and select. With no parts this is undefined.
  return shapes.length > 1
    ? { id: idGenerator.nextDiagramGroupEntityId(), entities: shapes }
    : shapes[0];
}

/** A group takes part with everything that it holds. */
const listShapes = (shape: ShapeEntity): readonly ShapeEntity[] =>
  entityClassifier.isGroupedEntity(shape)
    ? entityIdRegenerator
        .destructAllLevelToShapes(shape)
        .shapes.filter((member) => !entityClassifier.isGroupedEntity(member))
    : [shape];

/**
 * Throws instead of skipping the shape, so the combination fails as a whole before anything is
 * removed from the diagram.
 */
function getOutline(shape: ShapeEntity): PathJson {
  const outline = entityClassifier.isCompositeShape(shape)
    ? compositeShapeRegistry.getShapeManagement(shape).getPaperPath?.(shape)
    : entityClassifier.isPrimitiveShape(shape)
      ? shape.type === "polygon"
        ? genericPaths.fromPoints(shape.data, true)
        : genericPaths.fromGenericLines(geometry.toAbsoluteControlPointCubics(shape.data), true)
      : undefined;
  if (!outline) throw new CombineUnsupportedError();
  return outline;
}
