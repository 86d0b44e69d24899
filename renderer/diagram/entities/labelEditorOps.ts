/*
 * Works on the labels of a diagram, which stand in its elements map under their ids, and returns
 * new objects instead of changing those given. A label is stored as a point p with an optional
 * size and transform, while the code for rectangles wants two corners, so two converters go
 * between these forms and take p as the middle of the box. Moved labels pass through withPlacement
 * and are merged into a copy of the map. The functions for the rotation handle and for hit testing
 * read the rendered elements instead.
 */
import type { DocZoomContainer } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import type { Point, ShapeRect } from "../../model/records/types.ts";
import { controlMetrics } from "../arrows/controlMetrics.ts";
import { diagramEditorKeys } from "../diagramEditorKeys.ts";
import { anchorGeometry } from "../snapping/anchorGeometry.ts";
import type {
  DiagramBlock,
  DiagramEntity,
  LabelEditorModel,
  LabelPlacement,
  LabelRefMap,
  RotationPoints,
  TemporaryShape,
  ZoomInfo,
} from "../types.ts";
import { entityClassifier } from "./entityClassifier.ts";

type Elements = DiagramBlock["elements"];
type LabelElement = Pick<HTMLElement, "offsetWidth" | "offsetHeight">;

/** Moves labels, and shows those with a fixed size as boxes that the rectangle's code transforms. */
export const labelEditorOps = {
  moveEditor: (label: LabelEditorModel, delta: Point): LabelEditorModel =>
    withPlacement(label, {
      ...label.shape.data,
      p: geometry.addPoint(label.shape.data.p, delta),
    }),

  // Entities that aren't labels are left out of the result, so a mixed selection may be passed.
  moveEditors: (entities: readonly DiagramEntity[], delta: Point): readonly LabelEditorModel[] =>
    entities
      .filter(entityClassifier.isDiagramEditor)
      .map((label) => labelEditorOps.moveEditor(label, delta)),

  setEditorsInData: (diagram: DiagramBlock, labels: readonly LabelEditorModel[]): DiagramBlock =>
    immutableUpdate.setProp(
      diagram,
      "elements",
      labelEditorOps.changeEditorsInMap(diagram.elements, labels),
    ),

  // Without labels the same map comes back, which keeps its identity. Otherwise a label replaces
  // the entry with its id, or is added if there is none.
  changeEditorsInMap: (elements: Elements, labels: readonly LabelEditorModel[]): Elements =>
    labels.length > 0
      ? { ...elements, ...Object.fromEntries(labels.map((label) => [label.id, label])) }
      : elements,

  // A size of 100 by 40 around p (70, 40) gives the corners (20, 20) and (120, 60). Without a size
  // both corners fall on p.
  convertToRectangleLikeData({ p, size, rotation, skewX, flipX }: LabelPlacement): ShapeRect {
    const [right, down] = [(size?.width ?? 0) / 2, (size?.height ?? 0) / 2];
    return {
      p1: { x: p.x - right, y: p.y - down },
      p2: { x: p.x + right, y: p.y + down },
      flipX,
      rotation,
      skewX,
    };
  },

  convertFromRectangleLikeData: (box: ShapeRect): LabelPlacement => ({
    p: geometry.getCenterPoint(box),
    size: geometry.rectWidthHeight(box),
    flipX: box.flipX,
    rotation: box.rotation,
    skewX: box.skewX,
  }),

  getRotationPoints(
    label: LabelEditorModel,
    element: LabelElement,
    { zoomRatio }: ZoomInfo,
  ): RotationPoints {
    const cp = anchorGeometry.calculateCenterPoint(label, element);
    // The control distance is divided by the zoom ratio, as the rest is in units of the diagram:
    // at a ratio of 2, a height of 40 and a distance of 30 give 20 + 15 = 35.
    const distance = element.offsetHeight / 2 + controlMetrics.rotateControlDistance() / zoomRatio;
    const above = { x: cp.x, y: cp.y - distance };
    // The handle is placed straight above the centre first and then turned with the label, so the
    // distance holds at any angle.
    return { p: geometry.pointRotate(above, cp, label.shape.data.rotation ?? 0), cp };
  },

  /** The sides of each rendered label and its diagonals, so that a small rectangle inside hits it. */
  createEditorRectShapesTemporary(
    elements: Elements,
    refMap: LabelRefMap,
    baseElement: Element,
    zoom: DocZoomContainer,
  ): readonly TemporaryShape[] {
    const base = zoomRectGeometry.getBCRect(baseElement, zoom);
    return diagramEditorKeys.getDiagramEditorKeys(elements).flatMap((realId) => {
      const element = refMap[realId]?.editor;
      // A label that isn't rendered has no box to measure and can't be hit.
      if (!element) return [];
      const { left, top, right, bottom } = zoomRectGeometry.getBCRectToRect(element, base);
      const [a, b, c, d] = [
        { x: left, y: top },
        { x: right, y: top },
        { x: right, y: bottom },
        { x: left, y: bottom },
      ] as const;
      const diagonals = [
        { p1: a, p2: c },
        { p1: d, p2: b },
      ];
      const data = [...geometry.pointsToLines([a, b, c, d], true), ...diagonals];
      // The shape has a temporary id of its own; realId leads back to the label.
      return [{ id: idGenerator.nextTemporaryEntity(), breakDownInfo: { data }, realId }];
    });
  },
};

export const withPlacement = (label: LabelEditorModel, data: LabelPlacement): LabelEditorModel => ({
  ...label,
  shape: { ...label.shape, data },
});
