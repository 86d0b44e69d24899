export interface WindowPoint {
  readonly left: number;
  readonly top: number;
}

/**
 * What covers the label at a point of the window. A handle may lie over it, and below a dialog there
 * may be other diagrams.
 */
export const findLabelCover = (canvas: Element | null, { left, top }: WindowPoint) =>
  document
    .elementsFromPoint(left, top)
    .find((element) => element.localName === "coverlayer" && canvas?.contains(element));

/** For a double click that a handle has taken, or two taps, which are none for the browser. */
export function openLabelAt(canvas: Element | null, point: WindowPoint): void {
  const place = { clientX: point.left, clientY: point.top, bubbles: true };
  findLabelCover(canvas, point)?.dispatchEvent(new MouseEvent("dblclick", place));
}
