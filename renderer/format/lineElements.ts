import type { DetailedHTMLProps, HTMLAttributes } from "react";

type PlainElement = DetailedHTMLProps<HTMLAttributes<HTMLElement>, HTMLElement>;

// The element names of the toolbar's line and table settings.
declare module "react" {
  namespace JSX {
    interface IntrinsicElements {
      "line-setting": PlainElement;
      detail: PlainElement;
      "align-options": PlainElement;
      "indent-outdent-options": PlainElement;
    }
  }
}
