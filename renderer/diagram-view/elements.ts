// The element names that print and export find the layers of a diagram by.
import type { DetailedHTMLProps, HTMLAttributes } from "react";

type PlainElement = DetailedHTMLProps<HTMLAttributes<HTMLElement>, HTMLElement>;

declare module "react" {
  namespace JSX {
    interface IntrinsicElements {
      "math-diagram": PlainElement;
      "diagram-editors": PlainElement;
      "position-container": PlainElement;
      "dg-editor-container": PlainElement;
      coverlayer: PlainElement;
      "diagram-expander": PlainElement;
      "zoom-control": PlainElement;
      "diagram-bar-region": PlainElement;
      "diagram-bar": PlainElement;
    }
  }
}
