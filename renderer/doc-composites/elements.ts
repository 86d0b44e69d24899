// The element names that style sheets, print and export find these views by.
import type { DetailedHTMLProps, HTMLAttributes } from "react";

type PlainElement = DetailedHTMLProps<HTMLAttributes<HTMLElement>, HTMLElement>;

declare module "react" {
  namespace JSX {
    interface IntrinsicElements {
      matrix: PlainElement;
      "table-resize": PlainElement;
      "toc-wrapper": PlainElement;
      "toc-setting-icons": PlainElement;
      "toc-refresh": PlainElement;
    }
  }
}
