/*
 * Rotates, skews and scales lists of entities. The three functions each supply callbacks for the
 * kinds of entities, and a shared walk applies them, going down into groups. Labels that a group
 * merely links to are found separately, changed by the same callback and put into the map of
 * labels that is returned. Callers that chain steps must pass this map on, or the later step
 * starts from the old labels. A group's skew is put on before its rotation, and taking them off
 * runs the other way round.
 */
import { geometry } from "../../model/geometry/geometry.ts";
import { pointScaling } from "../../model/geometry/pointScaling.ts";
import { skewGeometry } from "../../model/geometry/skewGeometry.ts";
import type { Box, Point } from "../../model/records/types.ts";
import { mapAllPoints } from "../paths/linePoints.ts";
import { rectTransforms } from "../paths/rectTransforms.ts";
import { anchorGeometry } from "../snapping/anchorGeometry.ts";
import type {
  CompositeShapeEntity,
  ConnectionEntity,
  DiagramBlock,
  DiagramEntity,
  GroupEntity,
  GroupMember,
  LabelEditorModel,
  LabelRefMap,
} from "../types.ts";
import { compositeShapeRegistry } from "./compositeShapeRegistry.ts";
import { entityBounds } from "./entityBounds.ts";
import { entityClassifier } from "./entityClassifier.ts";
import { labelEditorOps, withPlacement } from "./labelEditorOps.ts";
import { linkedEntities } from "./linkedEntities.ts";

type Entities = readonly DiagramEntity[];
type Elements = DiagramBlock["elements"];

/** Entities that were transformed together, and the labels that followed their groups. */
export interface EntityTransformResult {
  readonly entities: Entities;
  readonly linkedEditors: readonly LabelEditorModel[];
  /**
   * The map with the linked labels replaced, or the null or undefined that was passed in.
   */
  readonly allEditors: Elements | null | undefined;
}

export interface ScaleTarget {
  readonly rect: Box;
  readonly isFlipX?: boolean | undefined;
}

/** How each kind of entity takes part; without a function it stays as it is. */
interface Transform {
  /** For every point of lines and polygons. */
  readonly point: (point: Point) => Point;
  readonly composite: (shape: CompositeShapeEntity) => CompositeShapeEntity;
  readonly label: (label: LabelEditorModel) => LabelEditorModel;
  /**
   * Gets the group with its members already transformed.
   */
  readonly group?: (group: GroupEntity) => GroupEntity;
  /**
   * Left out for turning and skewing: a connection is tied to its labels by id, and its bend is
   * relative to the line between them.
   */
  readonly connection?: (connection: ConnectionEntity) => ConnectionEntity;
}

export function rotateEntities(
  entities: Entities,
  center: Point,
  angle: number,
  allEditors?: Elements | null,
): EntityTransformResult {
  const point = geometry.rotatorAround(center, angle);
  return transformEntities(entities, allEditors, {
    point,
    composite: (shape) => managementOf(shape).rotateAround(shape, angle, center),
    label: (label) => {
      const { p, rotation } = label.shape.data;
      // The label moves around the centre and also turns by the same angle; 300 and 90 degrees
      // make 30.
      return withPlacement(label, {
        ...label.shape.data,
        p: point(p),
        rotation: geometry.round2(geometry.addRotation360(rotation, angle)),
      });
    },
    // The members have turned already. The group adds up the angle as well, from which its upright
    // frame can be worked out later; without data it counts from 0.
    group: (group) => ({
      ...group,
      data: { ...group.data, rotation: geometry.addRotation360(group.data?.rotation, angle) },
    }),
  });
}

/** Sideways by the height above the centre. A label as large as its text moves but stays upright. */
export function skewEntities(
  entities: Entities,
  center: Point,
  angle: number,
  allEditors?: Elements | null,
): EntityTransformResult {
  const point = (place: Point) => skewGeometry.pointSkewed(center, angle, place);
  return transformEntities(entities, allEditors, {
    point,
    composite: (shape) => managementOf(shape).skewXAtCenter(shape, angle, center),
    label: (label) => {
      const { data } = label.shape;
      return data.size
        ? asBox(label, (box) => rectTransforms.skewXAtCenter(box, angle, center))
        : withPlacement(label, { ...data, p: point(data.p) });
    },
  });
}

/** From one box into another. Text keeps its size, so a label only follows its centre. */
export function scaleEntities(
  entities: Entities,
  source: Box,
  { rect, isFlipX = false }: ScaleTarget,
  allEditors?: Elements | null,
  editorRefMap?: LabelRefMap | null,
): EntityTransformResult {
  const point = (place: Point) => pointScaling.scalePoint(place, source, rect, isFlipX);
  return transformEntities(entities, allEditors, {
    point,
    composite: (shape) => managementOf(shape).scale(shape, source, rect, isFlipX),
    label: (label) =>
      label.shape.data.size
        ? asBox(label, (box) => rectTransforms.scaleFromTo(box, source, rect, isFlipX))
        : followCenter(label, point, isFlipX, editorRefMap),
    // Reads the label positions from the map as it was passed in, because the factor needs the
    // line before scaling.
    connection: (connection) => scaleBend(connection, source, { rect, isFlipX }, allEditors),
  });
}

/** The rotation and the skew of a group, put on and taken off its members. */
export const groupTransform = {
  transform(
    entities: Entities,
    rotation: number,
    skewX: number,
    center: Point,
    allEditors?: Elements | null,
  ): EntityTransformResult {
    // The rotation starts from the skewed labels, so its linkedEditors carry both changes.
    const skewed = skewEntities(entities, center, skewX, allEditors);
    return rotateEntities(skewed.entities, center, rotation, skewed.allEditors);
  },

  unTransform(
    entities: Entities,
    rotation: number,
    skewX: number,
    center: Point,
    allEditors?: Elements | null,
  ): EntityTransformResult {
    // Turning and skewing can't be swapped, so what was put on last comes off first.
    const upright = rotateEntities(entities, center, -rotation, allEditors);
    return skewEntities(upright.entities, center, -skewX, upright.allEditors);
  },
};

/** The box that the entities fill in the frame of their group, placed where it is on the canvas. */
export function untransformedGroupRect(
  rotation: number,
  skewX: number,
  entities: Entities,
  allEditors?: Elements | null,
  editorRef?: LabelRefMap | null,
): Box {
  // Measures with the labels of the same step, since links point to labels that have moved too.
  const getBox = (result: Pick<EntityTransformResult, "entities" | "allEditors">) =>
    entityBounds.getFromEntities(result.entities, {
      editorRef,
      editors: result.allEditors ?? undefined,
    });
  if (!rotation && !skewX) return getBox({ entities, allEditors });
  // The centre that the members were turned about isn't known here, so they are turned back around
  // the origin. That makes them upright, but in another place.
  const origin = { x: 0, y: 0 };
  const upright = rotateEntities(entities, origin, -rotation, allEditors);
  // The skew has to come off about the middle, because a different height would shift the members
  // sideways and the frame with them.
  const skewCenter = geometry.getCenterPoint(getBox(upright));
  const box = getBox(skewEntities(upright.entities, skewCenter, -skewX, upright.allEditors));
  const center = geometry.getCenterPoint(box);
  // Turning the box's centre forward again finds its place on the canvas. Members turned by 90
  // degrees about (20,10) lie around (10,-20) after turning back, and that point turned by 90 is
  // (20,10).
  return geometry.moveRectBy2Points(box, center, geometry.pointRotate(center, origin, rotation));
}

const managementOf = (shape: CompositeShapeEntity) =>
  compositeShapeRegistry.getShapeManagement(shape);

function transformEntities(
  entities: Entities,
  allEditors: Elements | null | undefined,
  transform: Transform,
): EntityTransformResult {
  // Groups hold links instead of labels, so the walk over the entities doesn't reach these labels
  // and they are handled here.
  const linkedEditors = linkedEntities
    .findAllOriginalEditors(entities, allEditors)
    .map(transform.label);
  return {
    entities: entities.map((entity) => transformEntity(entity, transform)),
    linkedEditors,
    allEditors: allEditors && labelEditorOps.changeEditorsInMap(allEditors, linkedEditors),
  };
}

function transformEntity(entity: DiagramEntity, transform: Transform): DiagramEntity {
  if (!entity) return entity;
  if (entityClassifier.isLineOrPolygon(entity)) return mapAllPoints(entity, transform.point);
  if (entityClassifier.isCompositeShape(entity)) return transform.composite(entity);
  if (entityClassifier.isDiagramEditor(entity)) return transform.label(entity);
  if (entityClassifier.isConnection(entity)) return transform.connection?.(entity) ?? entity;
  if (!entityClassifier.isGroupedEntity(entity)) return entity;
  // Nested groups are worked through from the inside out. A link among the members comes back
  // unchanged, as its label is transformed apart from this walk.
  const members = entity.entities.map((member) => transformEntity(member, transform));
  const group = { ...entity, entities: members as readonly GroupMember[] };
  return transform.group?.(group) ?? group;
}

/** A label with a fixed size changes as a rectangle does. */
function asBox(
  label: LabelEditorModel,
  change: (box: ReturnType<typeof labelEditorOps.convertToRectangleLikeData>) => typeof box,
): LabelEditorModel {
  const box = change(labelEditorOps.convertToRectangleLikeData(label.shape.data));
  return withPlacement(label, labelEditorOps.convertFromRectangleLikeData(box));
}

function followCenter(
  label: LabelEditorModel,
  scale: (point: Point) => Point,
  isFlipX: boolean,
  editorRefMap: LabelRefMap | null | undefined,
): LabelEditorModel {
  const { anchor, data } = label.shape;
  const element = editorRefMap?.[label.id]?.editor?.parentElement;
  // Without a size to measure, its anchor point is the best there is.
  if (!element) return withPlacement(label, { ...data, p: scale(data.p) });
  // Scaling the centre instead of the anchor point keeps text of unchanged size in the middle of
  // its new room. When the width doubles from 0, a label from 0 to 20 has its centre move from 10
  // to 20 and so starts at 10, not at 0.
  const center = scale(anchorGeometry.calculateCenterPoint(label, element));
  // Mirroring twice removes flipX again, and a skew changes its sign. The new rotation is read
  // from a rectangle built for the measured element and mirrored in the same way.
  const turned = isFlipX
    ? {
        flipX: data.flipX ? undefined : true,
        skewX: data.skewX && -data.skewX,
        rotation: rectTransforms.flipHorizontally(
          rectTransforms.buildTransformedRectForEditor(element, label),
        ).rotation,
      }
    : {};
  const { offsetWidth, offsetHeight } = element;
  const placement = { ...data, ...turned };
  // Works back from the centre to the anchor point, so it needs the placement with the new flip,
  // skew and rotation, not the old one.
  const p = anchorGeometry.getSamplePosition(anchor, offsetWidth, offsetHeight, placement, center);
  return withPlacement(label, { ...placement, p });
}

/**
 * A connection's bend is a distance from the straight line between its labels. It grows as much as
 * that distance does: by the change of the area beside the line over that of the line's length.
 */
function scaleBend(
  connection: ConnectionEntity,
  source: Box,
  target: ScaleTarget,
  allEditors: Elements | null | undefined,
): ConnectionEntity {
  const [from, to] = [connection.fromEditorId, connection.toEditorId].map(
    (id) => allEditors?.[id]?.shape?.data.p,
  );
  const { data, type } = connection;
  // Without a type or data there is no bend to scale, and without both label positions the factor
  // can't be found.
  if (!type || !data || !from || !to) return connection;
  const factor = getBendFactor(from, to, source, target);
  // Just the distance changes; the ratio along the line stays the same. A missing control point
  // stays missing.
  const scale = <Stored extends { readonly dh: number } | undefined>(stored: Stored): Stored =>
    stored && { ...stored, dh: stored.dh * factor };
  return { ...connection, data: { ...data, cp: scale(data.cp), cp2: scale(data.cp2) } };
}

function getBendFactor(from: Point, to: Point, source: Box, { rect, isFlipX }: ScaleTarget) {
  const [width, height] = [geometry.rectWidth(source), geometry.rectHeight(source)];
  // A box without width or height can't give a ratio, so that direction counts as unchanged.
  const growX = width ? geometry.rectWidth(rect) / width : 1;
  const growY = height ? geometry.rectHeight(rect) / height : 1;
  const way = geometry.substractPoint(to, from);
  const length = Math.hypot(way.x, way.y);
  const scaledLength = Math.hypot(way.x * growX, way.y * growY);
  // Doubling the width alone gives 2 × 1 × 10 / 20 = 1 for a level line of length 10, whose bend
  // is vertical, and 2 × 1 × 10 / 10 = 2 for an upright one. Labels in the same place, or pushed
  // together by the scaling, leave no usable length, so the growth in height stands in.
  const factor = length && scaledLength ? (growX * growY * length) / scaledLength : growY;
  // A mirror image bends to the other side.
  return isFlipX ? -factor : factor;
}
