/*
 * Measures any entity as an upright box, choosing the way by its kind. Lines, polygons and
 * composite shapes are measured from their own data, labels from their rendered element, and links
 * through the label they refer to. Connections are measured from their calculated path, and groups
 * from the boxes of their members, which leads back to the same method.
 */
import { geometry } from "../../model/geometry/geometry.ts";
import type { Box } from "../../model/records/types.ts";
import { connectionPathService } from "../arrows/connectionPathService.ts";
import { editorFrameSnapShapes } from "../snapping/editorFrameSnapShapes.ts";
import type {
  ArrowEntity,
  BoundsContext,
  ConnectionEntity,
  DiagramEntity,
  LabelEditorModel,
  PolygonEntity,
} from "../types.ts";
import { compositeShapeRegistry } from "./compositeShapeRegistry.ts";
import { entityClassifier } from "./entityClassifier.ts";
import { linkedEntities } from "./linkedEntities.ts";

const zeroBox: Box = { p1: { x: 0, y: 0 }, p2: { x: 0, y: 0 } };

/** Upright boxes around entities. Labels and connections are measured on the page, where a label
 * that isn't rendered is an empty box at the origin. */
export const entityBounds = {
  get(entity: DiagramEntity | null | undefined, context: BoundsContext): Box | undefined {
    if (!entity) return undefined;
    if (entityClassifier.isLineOrPolygon(entity)) return getLineBox(entity);
    if (entityClassifier.isCompositeShape(entity)) {
      return compositeShapeRegistry.getShapeManagement(entity).getBoundingRect(entity);
    }
    if (entityClassifier.isGroupedEntity(entity)) {
      return entityBounds.getFromEntities(entity.entities, context);
    }
    // The kinds above don't need the page for themselves; those below do.
    if (!context.editorRef) return zeroBox;
    if (entityClassifier.isDiagramEditor(entity)) {
      return entityBounds.handleForText(entity, context.editorRef);
    }
    if (entityClassifier.isConnection(entity)) return getConnectionBox(entity, context);
    if (entityClassifier.isLinkedEntity(entity)) {
      // A link whose label isn't found has no box at all, so it doesn't count in the box of its
      // group.
      const label = linkedEntities.findOriginalEntityFromLink(entity, context.editors);
      return label && entityBounds.handleForText(label, context.editorRef);
    }
    return undefined;
  },

  /** Around all that have a box. */
  getFromEntities(entities: readonly DiagramEntity[], context: BoundsContext): Box {
    // Entities without a box are left out. If none has one, the result is still a box, so callers
    // needn't check for undefined.
    const boxes = entities.flatMap((entity) => entityBounds.get(entity, context) ?? []);
    return boxes.length > 0 ? geometry.expandByMaxRectangles(boxes) : zeroBox;
  },

  handleForText(label: LabelEditorModel, editorRef: BoundsContext["editorRef"]): Box {
    const element = editorRef?.[label.id]?.editor?.parentElement;
    if (!element || !label.shape) return zeroBox;
    return editorFrameSnapShapes.findBoundingRect(
      editorFrameSnapShapes.getTextRectInfo(element, label),
    );
  },
};

// What the hand drew has hundreds of curves.
const curveBoxes = new WeakMap<object, Box>();

function getLineBox(entity: ArrowEntity | PolygonEntity): Box {
  // Straight sides stay within their corner points, so the points are enough. Curves can reach
  // beyond theirs and need the costlier way below.
  if (!entity.type || entity.type === "polygon") {
    return geometry.getBoundingRectFromPoints(entity.data);
  }
  // Kept by the identity of the data, so a changed curve must come with a new data object;
  // changing it in place would give the old box. The weak map lets a box go together with its
  // data.
  const known = curveBoxes.get(entity.data);
  const box = known ?? geometry.beziersBbox(geometry.toAbsoluteControlPointCubics(entity.data));
  if (!known) curveBoxes.set(entity.data, box);
  return box;
}

function getConnectionBox(connection: ConnectionEntity, context: BoundsContext): Box {
  const labels = connectionPathService.getIdRectMap([connection], context);
  const path = connectionPathService.getCalculatedPosition(connection, labels);
  if (path) return geometry.genericLinesBbox([path]);
  // Without a path, the connection counts as a single point in the middle between its two labels:
  // with labels at (0, 0) and (10, 4) both corners are (5, 2). If either place is unknown, it is
  // the empty box at the origin.
  const [from, to] = [connection.fromEditorId, connection.toEditorId].map(
    (id) => context.editors?.[id]?.shape?.data.p,
  );
  if (!from || !to) return zeroBox;
  const middle = geometry.getCenterPoint(from, to);
  return { p1: middle, p2: middle };
}
