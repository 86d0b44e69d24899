/*
 * Rotates, skews, flips and refits the selected entities together with the frame around them.
 * frameSelection opens a selected group into its members, one of the transforms returns changed
 * entities with their new frame, and putBack writes these into the diagram, wrapped in the group
 * again. A label selected alone takes a separate way through placeSingleLabel, which the
 * transforms try first. Nothing is changed in place, so the same framed entities can be
 * transformed again from their starting state.
 */
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point, ShapeRect } from "../../model/records/types.ts";
import { rectTransforms } from "../paths/rectTransforms.ts";
import { anchorGeometry } from "../snapping/anchorGeometry.ts";
import type {
  DiagramBlock,
  DiagramEntity,
  GroupMember,
  LabelEditorModel,
  LabelRefMap,
} from "../types.ts";
import { entityClassifier } from "./entityClassifier.ts";
import {
  type EntityTransformResult,
  groupTransform,
  rotateEntities,
  scaleEntities,
  skewEntities,
  untransformedGroupRect,
} from "./entityTransforms.ts";
import { entityUpdater } from "./entityUpdater.ts";
import { labelEditorOps, withPlacement } from "./labelEditorOps.ts";
import type { SelectionCarrier } from "./SelectionCarrier.ts";

/** Entities and the frame they stand in. A group keeps its turned frame; others begin upright. */
export interface FramedEntities {
  readonly entities: readonly DiagramEntity[];
  readonly rotation: number;
  readonly skewX: number;
  readonly allEditors: DiagramBlock["elements"];
  readonly editorRef: LabelRefMap;
}

export interface TransformedEntities extends EntityTransformResult {
  /** The frame around them now. */
  readonly rect: ShapeRect;
}

export type RotateFlipRequest =
  | "clockwise"
  | "couter-clockwise"
  | "flip-horizontally"
  | "flip-vertically"
  | "flip-to-line-through-point"
  | "flip-to-point";

export function frameSelection(
  { elements }: DiagramBlock,
  carrier: SelectionCarrier,
  editorRef: LabelRefMap,
): FramedEntities {
  // Just a single selected group is opened. Several entities, even with groups among them, are
  // taken as they are, with rotation and skew 0.
  const entity = carrier.singleEntity();
  const group = entity && entityClassifier.isGroupedEntity(entity) ? entity : undefined;
  return {
    entities: group?.entities ?? carrier.getSelectedEntities(),
    rotation: group?.data?.rotation ?? 0,
    skewX: group?.data?.skewX ?? 0,
    allEditors: elements,
    editorRef,
  };
}

/** The diagram with what was transformed. A group keeps the frame that its members now stand in. */
export function putBack(
  diagram: DiagramBlock,
  carrier: SelectionCarrier,
  { entities, linkedEditors, rect: { rotation, skewX } }: TransformedEntities,
): DiagramBlock {
  // The carrier must still hold the selection that was framed: this decides anew whether the
  // entities are members of a group or stand by themselves.
  const selected = carrier.singleEntity();
  const group = selected && entityClassifier.isGroupedEntity(selected) ? selected : undefined;
  const changed: readonly DiagramEntity[] = group
    ? [{ ...group, entities: entities as readonly GroupMember[], data: { rotation, skewX } }]
    : entities;
  // Labels that the members link to are stored in the diagram's elements and not in the group, so
  // they are written in the same change.
  return entityUpdater.changeEntitiesInData(diagram, [...changed, ...linkedEditors]);
}

/**
 * The corners describe the box without its rotation and skew, which are given beside them. Code
 * that uses the rect has to apply both.
 */
export function getGroupBoxRect(framed: FramedEntities): ShapeRect {
  const { allEditors, editorRef, entities, rotation, skewX } = framed;
  const label = findSingleLabel(framed);
  if (label) return getLabelRect(label, editorRef);
  const box = untransformedGroupRect(rotation, skewX, entities, allEditors, editorRef);
  return { ...box, rotation, skewX };
}

/** Turned about the middle of the frame, or about a pivot. */
export function rotateFramed(
  framed: FramedEntities,
  angle: number,
  pivot?: Point,
): TransformedEntities {
  const rect = getGroupBoxRect(framed);
  const center = geometry.getCenterPoint(rect);
  // About a pivot the middle of the frame travels as well: (10, 0) turned by 180 degrees about (0,
  // 0) comes to (-10, 0). Without a pivot it stays where it is.
  const moved = pivot ? geometry.pointRotate(center, pivot, angle) : center;
  const turned = {
    ...rect,
    ...geometry.moveRectBy2Points(rect, center, moved),
    rotation: geometry.round2(geometry.addRotation360(framed.rotation, angle)),
  };
  // Undefined here means that the selection isn't a lone label, and the entities are rotated one
  // and all.
  const label = placeSingleLabel(framed, turned);
  return (
    label ?? {
      ...rotateEntities(framed.entities, pivot ?? center, angle, framed.allEditors),
      rect: turned,
    }
  );
}

/**
 * The skew replaces the old one and isn't added to it: 10 applied to a frame skewed by 10 leaves
 * 10.
 */
export function skewFramed(framed: FramedEntities, skewX: number): TransformedEntities {
  const rect = getGroupBoxRect(framed);
  const label = placeSingleLabel(framed, { ...rect, skewX });
  if (label) return label;
  const center = geometry.getCenterPoint(rect);
  // The old rotation and skew are taken out first and then applied with the new skew about the
  // same centre, so that the old skew doesn't remain in the members.
  const upright = unTransform(framed, center);
  const { rotation } = framed;
  return {
    ...groupTransform.transform(upright.entities, rotation, skewX, center, upright.allEditors),
    rect: { ...rect, skewX },
  };
}

/** From the frame they stand in into another, which may be turned, skewed or mirrored. */
export function fitIntoFrame(framed: FramedEntities, rect: ShapeRect): TransformedEntities {
  const label = placeSingleLabel(framed, rect);
  if (label) return label;
  const before = getGroupBoxRect(framed);
  // Scaling compares the corners of two frames, which are given without rotation and skew, so the
  // entities have to be brought upright first, about the centre of their old frame.
  const upright = unTransform(framed, geometry.getCenterPoint(before));
  const center = geometry.getCenterPoint(rect);
  const target = { rect, isFlipX: rect.flipX };
  // The order matters: scale while upright, then skew, then rotate, both about the centre of the
  // new frame. Each step is given the labels as the one before left them; with those of the start,
  // linked labels would lose the earlier steps.
  const scaled = scaleEntities(
    upright.entities,
    before,
    target,
    upright.allEditors,
    framed.editorRef,
  );
  const skewed = skewEntities(scaled.entities, center, rect.skewX ?? 0, scaled.allEditors);
  const turned = rotateEntities(skewed.entities, center, rect.rotation ?? 0, skewed.allEditors);
  return { ...turned, rect };
}

const unTransform = (framed: FramedEntities, center: Point): EntityTransformResult =>
  groupTransform.unTransform(
    framed.entities,
    framed.rotation,
    framed.skewX,
    center,
    framed.allEditors,
  );

/** Nothing when the request needs a pivot and there is none. */
export function transformByRequest(
  request: RotateFlipRequest,
  framed: FramedEntities,
  pivot: Point | undefined,
): TransformedEntities | undefined {
  // A flip changes just the frame; fitIntoFrame then carries the entities from the present frame
  // into the changed one.
  const flip = (change: (rect: ShapeRect) => ShapeRect) =>
    fitIntoFrame(framed, change(getGroupBoxRect(framed)));
  switch (request) {
    case "clockwise":
      return rotateFramed(framed, 90);
    case "couter-clockwise":
      return rotateFramed(framed, -90);
    case "flip-horizontally":
      return flip(rectTransforms.flipHorizontally);
    case "flip-vertically":
      return flip(rectTransforms.flipVertically);
    case "flip-to-line-through-point":
      // Without a pivot this yields undefined, and the caller gets no transformed entities.
      return pivot && flip((rect) => rectTransforms.flipToLineThroughPoint(rect, pivot));
    case "flip-to-point":
      return pivot && flip((rect) => rectTransforms.flipToPoint(rect, pivot));
  }
}

// A label alone has a frame of its own, which its element fills.

const findSingleLabel = ({ entities }: FramedEntities): LabelEditorModel | undefined => {
  const [entity] = entities;
  return entity && entities.length === 1 && entityClassifier.isDiagramEditor(entity)
    ? entity
    : undefined;
};

/**
 * A label without a size is as large as its rendered element, which is measured for the frame. If
 * it isn't rendered either, the frame shrinks to the point p.
 */
function getLabelRect(label: LabelEditorModel, editorRef: LabelRefMap): ShapeRect {
  const { data } = label.shape;
  const element = editorRef[label.id]?.editor?.parentElement;
  return data.size || !element
    ? labelEditorOps.convertToRectangleLikeData(data)
    : rectTransforms.buildTransformedRectForEditor(element, label);
}

/**
 * Returns undefined unless the selection is exactly one label, which tells the callers to go on
 * with their general way.
 */
function placeSingleLabel(
  framed: FramedEntities,
  rect: ShapeRect,
): TransformedEntities | undefined {
  const label = findSingleLabel(framed);
  if (!label) return undefined;
  const { anchor, data } = label.shape;
  const element = framed.editorRef[label.id]?.editor?.parentElement;
  const { flipX, rotation, skewX } = rect;
  const center = geometry.getCenterPoint(rect);
  const { offsetHeight = 0, offsetWidth = 0 } = element ?? {};
  // A label with a size takes that of the rect. One without stays without, and just its transform
  // and p change; p is computed from the anchor and the element's layout size, as it need not be
  // the middle.
  const placement = data.size
    ? labelEditorOps.convertFromRectangleLikeData(rect)
    : {
        ...data,
        flipX,
        rotation,
        skewX,
        p: anchorGeometry.getSamplePosition(anchor, offsetWidth, offsetHeight, rect, center),
      };
  const entities = [withPlacement(label, placement)];
  // The label is among the entities itself, so there are no linked ones to write.
  return { entities, linkedEditors: [], allEditors: framed.allEditors, rect };
}
