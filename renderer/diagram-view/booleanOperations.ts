/*
 * Combines selected shapes into one by handing their outlines to a path engine that is loaded on
 * demand. The shapes are taken from the lowest up: the lowest gives the starting pieces and the
 * styles, and each further shape is applied to all pieces left so far. What remains is turned back
 * into path shapes, which take the place of the operands in the diagram. An operand without an
 * outline ends the whole request with CombineUnsupportedError before the diagram is touched.
 */
import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import { entityClassifier } from "../diagram/entities/entityClassifier.ts";
import { entityIdRegenerator } from "../diagram/entities/entityIdRegenerator.ts";
import { removeEntities } from "../diagram/entities/entityRemoval.ts";
import { freeLabels } from "../diagram/entities/grouping.ts";
import { linkedEntities } from "../diagram/entities/linkedEntities.ts";
import { genericPaths } from "../diagram/paths/genericPaths.ts";
import { loadPathEngine, type PathItem } from "../diagram/paths/pathEngine.ts";
import { pathVisitor } from "../diagram/paths/pathVisitor.ts";
import type {
  BooleanOperation,
  DiagramBlock,
  EntityStyle,
  PathJson,
  ShapeEntity,
} from "../diagram/types.ts";
import { pathDataShapeConversions } from "../diagram-shapes/pathDataShapeConversions.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { idGenerator } from "../model/records/idGenerator.ts";

/** Lines, pictures and plots have no outline that could be combined. */
export class CombineUnsupportedError extends Error {}

/**
 * One shape of the lowest operand on its way through the operations. It starts with a single
 * piece.
 */
interface Operand {
  /** More than one after a division. */
  readonly pieces: readonly PathItem[];
  /**
   * Comes from the lowest operand and is kept to the end; the styles of the shapes above it are
   * not used.
   */
  readonly style: EntityStyle | undefined;
}

/**
 * Replaces the selected shapes by one in the place of the lowest; nothing when nothing is left. The
 * labels of their groups stay.
 */
export async function combineShapes(
  diagram: DiagramBlock,
  ids: ReadonlySet<string>,
  operation: BooleanOperation,
): Promise<
  { readonly diagram: DiagramBlock; readonly selectedIds: readonly string[] } | undefined
> {
  const shapes = diagram.shapes ?? [];
  const operands = shapes.filter(({ id }) => ids.has(id));
  const [lowest] = operands;
  // Only ids found among the diagram's shapes count, so one shape selected together with a label
  // or a connection is a single operand and ends here.
  if (!lowest || operands.length < 2) throw new CombineUnsupportedError();
  const result = await operate(operands, operation);
  if (!result) return undefined;
  // The linked entities are looked up from the operands themselves, which still hold them although
  // the diagram passed on has already lost these shapes.
  const { dg: rest } = freeLabels(
    removeEntities(diagram, new Set(operands.map(({ id }) => id))),
    linkedEntities.findAllLinkedEntities(operands),
  );
  // No operand lies before the lowest, so its old index still fits after the removal. With shapes
  // a, b, c, d and b and d selected, a and c remain, and the result goes in at 1: a, result, c.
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
  // The diagram may change while this waits, so the caller has to check that before it uses the
  // result.
  const { paperInstanceToData, toPaperPathInstance } = await loadPathEngine();
  const read = (shape: ShapeEntity): PathItem => toPaperPathInstance(getOutline(shape));
  const results = others.reduce<readonly Operand[]>(
    (current, other) => {
      const [first, ...members] = listShapes(other).map(read);
      if (!first) throw new CombineUnsupportedError();
      // A group above the lowest acts as one area. Intersecting with two separate members in turn
      // would leave nothing, while intersecting with their union keeps what lies in either.
      const right = members.reduce((all, item) => all.unite(item) as PathItem, first);
      // Empty pieces go at once, and an operand that has lost all its pieces goes with them. If
      // that happens to every operand, no shape is made in the end.
      return current
        .map(({ pieces, style }) => ({
          style,
          pieces: pieces
            .flatMap((piece) => apply(piece, operation, right))
            .filter((piece) => !piece.isEmpty()),
        }))
        .filter(({ pieces }) => pieces.length > 0);
    },
    lowest
      ? listShapes(lowest).map((shape) => ({ pieces: [read(shape)], style: shape.style }))
      : [],
  );
  const shapes = results.map(({ pieces, style }) =>
    pathDataShapeConversions.createShape(joinPaths(pieces.map(paperInstanceToData)), style),
  );
  // Several shapes come out only if the lowest operand was a group with several shapes, and they
  // are grouped again under a new id. With none left, shapes[0] is undefined, which the caller
  // passes on as no result.
  return shapes.length > 1
    ? { id: idGenerator.nextDiagramGroupEntityId(), entities: shapes }
    : shapes[0];
}

/** Pieces are divided one by one: in a single path the engine would lose the border between them. */
const apply = (
  piece: PathItem,
  operation: BooleanOperation,
  right: PathItem,
): readonly PathItem[] =>
  (operation === "divide"
    ? [piece.subtract(right), piece.intersect(right)]
    : [piece[operation](right)]) as PathItem[];

/**
 * Leaves a single path as it is. Several are broken down to their simple paths first, so a piece
 * that is itself compound, such as one with a hole, adds its parts to the same list of children
 * and isn't nested.
 */
function joinPaths(paths: readonly PathJson[]): PathJson {
  const [only, ...others] = paths;
  return only && others.length === 0
    ? only
    : ["CompoundPath", { applyMatrix: true, children: paths.flatMap(pathVisitor.getSimplePaths) }];
}

/** A group takes part with everything that it holds. */
const listShapes = (shape: ShapeEntity): readonly ShapeEntity[] =>
  entityClassifier.isGroupedEntity(shape)
    ? entityIdRegenerator
        .destructAllLevelToShapes(shape)
        .shapes.filter((member) => !entityClassifier.isGroupedEntity(member))
    : [shape];

function getOutline(shape: ShapeEntity): PathJson {
  // A composite shape may lack getPaperPath, and a shape that is neither composite nor primitive
  // has no case here. Both end up undefined and are refused below.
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
