import { geometry } from "../../model/geometry/geometry.ts";
import { shapeTransforms } from "../../model/geometry/shapeTransforms.ts";
import type { Box, Point, ShapeRect } from "../../model/records/types.ts";
import type { PathJson, PathPoint, PathSegment, SimplePath } from "../types.ts";
import { genericPaths } from "./genericPaths.ts";
import { paperPathTransforms } from "./paperPathTransforms.ts";
import { pathSegments } from "./pathSegments.ts";
import { pathVisitor } from "./pathVisitor.ts";

/** Edits vector paths point by point, and fits them into the boxes of shapes. */
export const paperPathOperations = {
  /** In fractions of the box; its handles become places of their own. */
  absolutePathToBox(path: PathJson, box: Box): PathJson {
    const { x, y } = box.p1;
    // A path without width lies on the left edge of its box.
    const [width, height] = [geometry.rectWidth(box) || 1, geometry.rectHeight(box) || 1];
    const toBox = (pair: PathPoint): PathPoint => [(pair[0] - x) / width, (pair[1] - y) / height];
    return mapPlaces(path, toBox, (handle, point) => {
      if (!handle || paperPathTransforms.isZeroSegmentPoint(handle)) return undefined;
      return toBox(pathSegments.segPointAdd(point, handle));
    });
  },

  /** The way back, to where the shape is drawn. */
  pathInBoxedToAbsolute(path: PathJson, rect: ShapeRect): PathJson {
    const { p1, rotation, skewX, flipX } = rect;
    const [width, height] = [geometry.rectWidth(rect), geometry.rectHeight(rect)];
    const center = geometry.getCenterPoint(rect);
    const draw = ([x, y]: PathPoint): PathPoint =>
      shapeTransforms.segmentPointTransformedFromDetails(center, rotation, skewX, flipX, [
        p1.x + x * width,
        p1.y + y * height,
      ]);
    return mapPlaces(
      path,
      draw,
      (handle, point) => handle && pathSegments.segPointSubstract(draw(handle), draw(point)),
    );
  },

  /** A new point on the outline where it is nearest to the given place; handles are relative. */
  splitAtPoint(path: PathJson, x: number, y: number): PathJson {
    const place = { x, y };
    const nearest = findNearest(
      pathVisitor
        .getSimplePaths(path)
        .flatMap((simple) =>
          genericPaths.pathToLines(simple).map((line, index) => ({ simple, line, index })),
        ),
      ({ line }) => geometry.distanceToGenericLine(line, place),
    );
    if (!nearest) return path;
    const { simple, line, index } = nearest;
    const pieces = splitLine(line, place);
    if (!pieces) return path;
    const [, { segments }] = genericPaths.fromGenericLines(pieces) as SimplePath;
    const changed = insertSegments(simple, index, segments);
    return pathVisitor.update(path, (other) => (other === simple ? changed : other));
  },

  /** Opened at one of its points, which is then there twice; the copy stands a little aside. */
  unclosePath: (path: PathJson, opened: SimplePath, index: number): PathJson =>
    pathVisitor.update(path, (simple) => {
      const [kind, attributes] = simple;
      if (simple !== opened || !attributes.closed || attributes.segments.length <= 2) return simple;
      const [first, ...rest] = paperPathOperations.shiftToIndex(attributes.segments, index);
      const start = pathSegments.setHandleIn(first as PathSegment, undefined);
      const copy = pathSegments.setHandleOut(first as PathSegment, undefined);
      const end = pathSegments.segmentAddDelta(pathSegments.setHandleIn(copy, undefined), 10, 10);
      return [kind, { ...attributes, segments: [start, ...rest, end], closed: false }];
    }),

  shiftToIndex: <Item>(items: readonly Item[], index: number): readonly Item[] =>
    index === 0 ? items : [...items.slice(index), ...items.slice(0, index)],

  changeSegmentPoint: (segment: PathSegment, point: PathPoint): PathSegment =>
    pathSegments.create(
      point,
      pathSegments.getHandleIn(segment),
      pathSegments.getHandleOut(segment),
    ),
};

function mapPlaces(
  path: PathJson,
  mapPoint: (point: PathPoint) => PathPoint,
  mapHandle: (handle: PathPoint | undefined, point: PathPoint) => PathPoint | undefined,
): PathJson {
  return paperPathTransforms.segmentTransform((segment) => {
    const point = pathSegments.getSegmentPoint(segment);
    return pathSegments.create(
      mapPoint(point),
      mapHandle(pathSegments.getHandleIn(segment), point),
      mapHandle(pathSegments.getHandleOut(segment), point),
    );
  }, path);
}

/** The first of equally near ones. */
function findNearest<Item>(
  items: readonly Item[],
  getDistance: (item: Item) => number,
): Item | undefined {
  let nearest: { item: Item; distance: number } | undefined;
  for (const item of items) {
    const distance = getDistance(item);
    if (!nearest || distance < nearest.distance) nearest = { item, distance };
  }
  return nearest?.item;
}

type Piece = ReturnType<typeof genericPaths.pathToLines>[number];

/** Nothing when the place is nearest to an end of a curve. */
function splitLine(line: Piece, place: Point): readonly Piece[] | undefined {
  if (!geometry.isCubicBezierData(line)) {
    return geometry.splitByNearestPointOnLine(place, line.p1, line.p2);
  }
  const { location } = geometry.nearestPointOnBezier(place, line);
  const rounded = geometry.round2(location);
  return rounded === 0 || rounded === 1 ? undefined : geometry.splitPath(line, location);
}

/** Puts the three segments of a split piece in the place of its two ends. */
function insertSegments(
  [kind, attributes]: SimplePath,
  index: number,
  [start, middle, end]: readonly PathSegment[],
): SimplePath {
  const { segments } = attributes;
  const isClosing = index === segments.length - 1;
  const endIndex = isClosing ? 0 : index + 1;
  const [before, after] = [segments[index], segments[endIndex]] as [PathSegment, PathSegment];
  const newStart = pathSegments.setHandleIn(start as PathSegment, pathSegments.getHandleIn(before));
  const newEnd = pathSegments.setHandleOut(end as PathSegment, pathSegments.getHandleOut(after));
  const changed = segments.flatMap((segment, at) => {
    if (at === index) return [newStart, middle as PathSegment];
    return [at === endIndex ? newEnd : segment];
  });
  return [kind, { ...attributes, segments: changed }];
}
