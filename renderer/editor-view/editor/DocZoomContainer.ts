// The zoom of one editor. Every rectangle measured for the editor holds its container, so a change
// of the ratio is one write here.
import { editAreaDom } from "../editAreaDom.ts";
import type { DocZoomContainer as ZoomContainer } from "../types.ts";

export class DocZoomContainer implements ZoomContainer {
  zoomRatio = 1;
  readonly followers = new Set<() => void>();
  /** The `math-type` element; set when the editor mounts. */
  mtElement: HTMLElement | null = null;

  getMtLefTop(): { left: number; top: number } {
    const { left, top } = editAreaDom.getElementRect(this.mtElement as HTMLElement);
    return { left, top };
  }
}

/** For content measured in plain client pixels. */
export class FixedDocZoomContainer implements ZoomContainer {
  readonly zoomRatio = 1;
  readonly pos = { left: 0, top: 0 };
  mtElement: HTMLElement | null;

  constructor(element: HTMLElement | null) {
    this.mtElement = element;
  }

  getMtLefTop(): { left: number; top: number } {
    return this.pos;
  }
}
