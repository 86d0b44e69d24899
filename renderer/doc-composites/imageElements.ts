// The element names that style sheets, print and export find these views by.
import type { DetailedHTMLProps, HTMLAttributes } from "react";

type PlainElement = DetailedHTMLProps<HTMLAttributes<HTMLElement>, HTMLElement>;

declare module "react" {
  namespace JSX {
    interface IntrinsicElements {
      "image-viewer": PlainElement;
      "image-container": PlainElement;
      detail: PlainElement;
      topleft: PlainElement;
      topmiddle: PlainElement;
      topright: PlainElement;
      leftmiddle: PlainElement;
      rightmiddle: PlainElement;
      bottomleft: PlainElement;
      bottommiddle: PlainElement;
      bottomright: PlainElement;
    }
  }
}
