export interface WindowPoint {
  readonly left: number;
  readonly top: number;
}

/** What covers the label at a point of the window. A handle may lie over it. */
export const findLabelCover = ({ left, top }: WindowPoint): Element | undefined =>
  document.elementsFromPoint(left, top).find(({ localName }) => localName === "coverlayer");

/** For a double click that a handle has taken, or two taps, which are none for the browser. */
export function openLabelAt({ left: clientX, top: clientY }: WindowPoint): void {
  const cover = findLabelCover({ left: clientX, top: clientY });
  cover?.dispatchEvent(new MouseEvent("dblclick", { clientX, clientY, bubbles: true }));
}
