interface WindowPoint {
  readonly left: number;
  readonly top: number;
}

/** What covers the label at a point of the window. A handle may lie over it. */
export const findLabelCover = ({ left, top }: WindowPoint): Element | undefined =>
  document.elementsFromPoint(left, top).find(({ localName }) => localName === "coverlayer");
