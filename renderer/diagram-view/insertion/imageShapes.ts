/*
 * Makes image shapes from a file or an address. A file is uploaded first, and its address then
 * goes the same way as a given one: the picture is loaded for its proportions and the shape is
 * created to match. A failed upload rejects and is left to the caller, while a picture that can't
 * be decoded still gives a shape.
 */
import { compositeShapeRegistry } from "../../diagram/entities/compositeShapeRegistry.ts";
import type { WindowPoint } from "../../diagram/entities/labelCovers.ts";
import type { CompositeShapeEntity, ShapeCreationInfo } from "../../diagram/types.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { imageUrlResolver } from "../../services/imageUrlResolver.ts";
import { uploadService } from "../../services/uploadService.ts";

/** A dropped or pasted picture, which the host keeps, with its middle where it was dropped. */
export async function uploadImageShape(
  file: File,
  info: ShapeCreationInfo,
  dropped: WindowPoint | undefined,
): Promise<CompositeShapeEntity> {
  const url = await uploadService.requestFileUploadFromService(undefined, file);
  const shape = await createImageShape(url, info);
  return dropped ? { ...shape, data: { ...shape.data, ...centerOn(shape, info, dropped) } } : shape;
}

/** In the picture's own proportions, if it can be shown. */
export async function createImageShape(
  url: string,
  info: ShapeCreationInfo,
): Promise<CompositeShapeEntity> {
  const management = compositeShapeRegistry.getCompositeShapeManagementFromType("image");
  // A shape of default size is made just to learn the largest width and height.
  const { width, height } = geometry.rectWidthHeight(
    (management.createShape(info) as CompositeShapeEntity).data,
  );
  const picture = new Image();
  picture.src = imageUrlResolver.getComponentUrlToRawUrl(url) ?? "";
  // The natural size is known only after loading. A failure is swallowed and leaves it at 0.
  await picture.decode().catch(() => {});
  const { naturalHeight = 0, naturalWidth = 0 } = picture;
  // A picture of 400 by 400 in a frame of 200 by 100 gets the scale 0.25 and becomes 100 by 100.
  // With a natural size of 0 the division isn't finite, and the default size stays.
  const scale = Math.min(width / naturalWidth, height / naturalHeight);
  const size = Number.isFinite(scale)
    ? { shapeWidth: scale * naturalWidth, shapeHeight: scale * naturalHeight }
    : {};
  const shape = management.createShape({ ...info, ...size }) as CompositeShapeEntity;
  return { ...shape, data: { ...shape.data, url } as CompositeShapeEntity["data"] };
}

function centerOn(
  { data }: CompositeShapeEntity,
  { diagramRect, dzc: { zoomRatio } }: ShapeCreationInfo,
  { left, top }: WindowPoint,
) {
  // From window to diagram coordinates: at zoom 2, a drop 200 pixels right of the diagram's edge
  // has x 100.
  const dropped = {
    x: (left - diagramRect.left) / zoomRatio,
    y: (top - diagramRect.top) / zoomRatio,
  };
  const corner = { x: diagramRect.width / zoomRatio, y: diagramRect.height / zoomRatio };
  // Keeps the middle of the picture on the diagram, though its edges may reach beyond.
  const inside = geometry.clampPoint(dropped, { x: 0, y: 0 }, corner);
  return geometry.moveRectBy2Points(data, geometry.getCenterPoint(data), inside);
}
