/*
 * Uploads a picture and builds an image shape that holds the resulting url. The upload comes
 * first, so when it fails no shape is created. With a drop point the shape is then centred there;
 * otherwise it stays where createShape put it.
 */
import { geometry } from "../../model/geometry.ts";
import { uploadService } from "../../services/uploadService.ts";
import { compositeShapeRegistry } from "../compositeShapeRegistry.ts";
import type { CompositeShapeEntity, ShapeCreationInfo } from "../types.ts";

interface WindowPoint {
  readonly left: number;
  readonly top: number;
}

/** A dropped or pasted picture, which the host keeps, with its middle where it was dropped. */
export async function createImageShape(
  file: File,
  info: ShapeCreationInfo,
  dropped: WindowPoint | undefined,
): Promise<CompositeShapeEntity> {
  const url = await uploadService.requestFileUploadFromService(undefined, file);
  const management = compositeShapeRegistry.getCompositeShapeManagementFromType("image");
  const shape = management.createShape(info);
  const box = dropped ? centerOn(shape, info, dropped) : {};
  return { ...shape, data: { ...shape.data, ...box, url } } as CompositeShapeEntity;
}

function centerOn(
  { data }: CompositeShapeEntity,
  { diagramRect, dzc: { zoomRatio } }: ShapeCreationInfo,
  { left, top }: WindowPoint,
) {
  // Turns window coordinates into diagram ones: with left 500, a diagram starting at 100 and a
  // zoom ratio of 2, x is 200.
  const dropped = {
    x: (left - diagramRect.left) / zoomRatio,
    y: (top - diagramRect.top) / zoomRatio,
  };
  const corner = { x: diagramRect.width / zoomRatio, y: diagramRect.height / zoomRatio };
  // Limits the middle of the picture, not its edges, so one dropped near the border can still
  // reach beyond it.
  const inside = geometry.clampPoint(dropped, { x: 0, y: 0 }, corner);
  return geometry.moveRectBy2Points(data, geometry.getCenterPoint(data), inside);
}
