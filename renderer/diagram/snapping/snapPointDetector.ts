/*
 * Collects the points that entities offer for snapping and finds the closest pair between them and
 * the moving points. An entity's type decides whether its points come from its management, its
 * members, its vertices or a list of its own. Points of the other entities go through a small
 * cache shared by all callers, while the moving entity's own are computed afresh. A pair counts
 * only within the threshold, and the result carries the offset that closes the gap.
 */
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import { compositeShapeRegistry } from "../entities/compositeShapeRegistry.ts";
import { entityClassifier } from "../entities/entityClassifier.ts";
import { getLinePoints } from "../paths/linePoints.ts";
import type { DiagramEntity, LabelEditorModel, LabelRefMap } from "../types.ts";
import { editorFrameSnapShapes } from "./editorFrameSnapShapes.ts";

export interface SnapResult {
  readonly inputPoint: Point;
  readonly snapPoint: Point;
  readonly distance: number;
  readonly delta: Point;
}

type Entities = readonly DiagramEntity[];

/**
 * Edges of this length or shorter offer no middle, since it would crowd their ends.
 */
const shortestSegmentWithMiddle = 20;
/**
 * The limit itself still counts as near.
 */
const defaultThreshold = 2;

// A drag asks for the points of the same entities at every move of the pointer. Records never
// change, so the same object has the same points.
const cacheSize = 3;
/**
 * Entries are matched by identity and kept in the order they were added. An entity or array
 * changed in place would still get its old points.
 */
const cache: { readonly key: object; readonly points: readonly Point[] }[] = [];

/** Finds the pair of a moving point and a point of other entities that are nearest to each other. */
export const snapPointDetector = {
  detect: (
    entity: DiagramEntity,
    others: Entities,
    extraPoints: readonly Point[] = [],
    threshold?: number,
  ): SnapResult | undefined =>
    snapPointDetector.detectPoints(
      snapPointDetector.getSnapablePointsEntity(entity),
      others,
      extraPoints,
      threshold,
    ),

  detectPoint: (
    point: Point,
    others: Entities,
    extraPoints: readonly Point[] = [],
    threshold?: number,
  ): SnapResult | undefined =>
    snapPointDetector.detectPoints([point], others, extraPoints, threshold),

  detectPoints(
    points: readonly Point[],
    others: Entities,
    extraPoints: readonly Point[] = [],
    threshold?: number,
  ): SnapResult | undefined {
    const known = snapPointDetector.getSnapablePoints(others);
    // Extra points are joined after the lookup, so they never enter the cache.
    const candidates = extraPoints.length > 0 ? [...known, ...extraPoints] : known;
    return findNearestPair(points, candidates, threshold);
  },

  detectPointFromSnapablePoints: (
    point: Point,
    candidates: readonly Point[],
    threshold?: number,
  ): SnapResult | undefined => findNearestPair([point], candidates, threshold),

  getSnapablePoints(entities: Entities | null | undefined): readonly Point[] {
    const [first, ...rest] = entities ?? [];
    if (!entities || !first) return [];
    // A lone entity is its own key, so a new array around it still finds the entry. Several
    // entities are found again only through the same array.
    const key = rest.length > 0 ? entities : first;
    const known = cache.find((entry) => entry.key === key);
    if (known) return known.points;
    const points = entities.flatMap((entity) => snapPointDetector.getSnapablePointsEntity(entity));
    // Drops the entry added first. A hit doesn't renew an entry's place.
    if (cache.length === cacheSize) cache.shift();
    cache.push({ key, points });
    return points;
  },

  getSnapablePointsFromShapesInfo: ({
    shapes,
    frameInfo,
    editors,
  }: {
    readonly shapes: Entities;
    readonly frameInfo: { readonly refMap: LabelRefMap };
    readonly editors: readonly LabelEditorModel[];
  }): readonly Point[] => [
    ...snapPointDetector.getSnapablePoints(shapes),
    ...editorFrameSnapShapes
      .getTemporaryShapes(frameInfo, editors)
      .flatMap(({ snapPoints }) => snapPoints ?? []),
  ],

  /** Without the vertex that is being dragged, and the middles that move with it. */
  getSnapablePointsEntity(entity: DiagramEntity, dragged?: number): readonly Point[] {
    if (entityClassifier.isTemporaryEntity(entity)) return entity.snapPoints ?? [];
    if (entityClassifier.isCompositeShape(entity)) {
      return compositeShapeRegistry.getShapeManagement(entity).getSnapablePoints(entity);
    }
    if (entityClassifier.isGroupedEntity(entity)) {
      // The dragged index isn't passed on, because it refers to a vertex of the entity itself and
      // not to one of a member.
      return entity.entities.flatMap((member) => snapPointDetector.getSnapablePointsEntity(member));
    }
    if (!entityClassifier.isLineOrPolygon(entity)) return [];
    switch (entity.type) {
      // Lines without a type are open, and only polygons get the edge from the last vertex back to
      // the first.
      case undefined:
      case "polygon":
        return getVerticesAndMiddles(entity.data, entity.type === "polygon", dragged);
      case "cubic":
        return getLinePoints(entity).filter((_, index) => index !== dragged);
      case "polygon-curve":
        // In these points the index after the last vertex belongs to the first one again. With
        // four vertices, dragging vertex 0 leaves out both 0 and 4, or the curve would snap to its
        // own moving point.
        return getLinePoints(entity).filter(
          (_, index) => index !== dragged && !(dragged === 0 && index === entity.data.length),
        );
      default:
        return [];
    }
  },
};

function getVerticesAndMiddles(
  points: readonly Point[],
  closed: boolean,
  dragged: number | undefined,
): readonly Point[] {
  const edges = geometry.pointsToLines(points, closed);
  // Edge i starts at vertex i, so a vertex moves its own edge and the one before it. Dragging
  // vertex 0 of a closed shape with four vertices excludes edges 0 and 3. On an open line the
  // second index is -1, which matches no edge.
  const moving =
    dragged === undefined
      ? []
      : [dragged, closed ? geometry.previousIndexLoop(dragged, points.length) : dragged - 1];
  return [
    ...points.filter((_, index) => index !== dragged),
    ...edges
      .filter(
        ({ p1, p2 }, index) =>
          !moving.includes(index) && geometry.distance2Points(p1, p2) > shortestSegmentWithMiddle,
      )
      .map((edge) => geometry.getCenterPoint(edge)),
  ];
}

/** The first of equally near pairs. */
function findNearestPair(
  points: readonly Point[],
  candidates: readonly Point[],
  threshold = defaultThreshold,
): SnapResult | undefined {
  let nearest: Omit<SnapResult, "delta"> | undefined;
  for (const inputPoint of points) {
    for (const snapPoint of candidates) {
      const distance = geometry.distance2Points(inputPoint, snapPoint);
      // The strict comparison keeps the first pair on a tie, so earlier moving points and then
      // earlier candidates win.
      if (distance <= threshold && (!nearest || distance < nearest.distance)) {
        nearest = { inputPoint, snapPoint, distance };
      }
    }
  }
  // Stays undefined when no pair is near enough. Otherwise the offset leads from the moving point
  // to the fixed one.
  return (
    nearest && {
      ...nearest,
      delta: geometry.substractPoint(nearest.snapPoint, nearest.inputPoint),
    }
  );
}
