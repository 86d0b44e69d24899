// Pictures of the page in an exported drawing. The file must not need the address of a picture, so it
// gets the picture itself.
import type { ZoomRect } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { type SvgElement, svgElement } from "./svgElement.ts";

/** How many pixels of the picture stand for one of the page. */
const imageScale = 2;

const drawingStart = "data:image/svg+xml,";

/** A chart of ours is a drawing itself, and stays one: not every program opens a drawing within a
 * drawing's picture. Any other drawing comes from somewhere and may hold scripts, which never run in a
 * picture. */
export async function copyImage(image: HTMLImageElement, base: ZoomRect): Promise<SvgElement[]> {
  if (!image.src) return [];
  const rect = zoomRectGeometry.getBCRectToRect(image, base);
  const { rHeight: height, rWidth: width } = zoomRectGeometry.getRectWidthHeight(rect);
  const place = { x: rect.left, y: rect.top, width, height };
  if (image.closest(".plotly-render-container") && image.src.startsWith(drawingStart)) {
    const text = decodeURIComponent(image.src.slice(drawingStart.length));
    const { documentElement } = new DOMParser().parseFromString(text, "image/svg+xml");
    const drawing = copyElement(documentElement);
    return [{ ...drawing, attributes: { ...drawing.attributes, ...place } }];
  }
  const address = await inlineImage(image.src, width, height);
  return address ? [svgElement("image", { ...place, "xlink:href": address })] : [];
}

function copyElement(element: Element): SvgElement {
  const attributes = Object.fromEntries(
    Array.from(element.attributes, ({ name, value }) => [name, value]),
  );
  const children = Array.from(element.childNodes).flatMap((child): (SvgElement | string)[] => {
    if (child instanceof Text) return [child.data];
    return child instanceof Element ? [copyElement(child)] : [];
  });
  return svgElement(element.nodeName, attributes, children);
}

/** An image that can't be read is left out. */
export async function inlineImage(
  address: string,
  width: number,
  height: number,
): Promise<string | undefined> {
  try {
    const response = await fetch(address);
    if (!response.ok) throw new Error(`The image could not be loaded: ${response.status}`);
    const blob = await response.blob();
    if (/xml/i.test(blob.type)) {
      return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(await blob.text())}`;
    }
    const canvas = document.createElement("canvas");
    canvas.width = width * imageScale;
    canvas.height = height * imageScale;
    const bitmap = await createImageBitmap(blob);
    canvas.getContext("2d")?.drawImage(bitmap, 0, 0, canvas.width, canvas.height);
    return canvas.toDataURL();
  } catch (error) {
    console.error("An image is missing in the exported picture", error);
    return undefined;
  }
}
