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
      "tag-ref-name": PlainElement & { "ref-tag-id"?: string | undefined };
      "theorem-name": PlainElement;
      "theorem-counting": PlainElement;
      "theorem-symbol": PlainElement;
      "theorem-management": PlainElement;
      "theorem-header": PlainElement;
      "theorem-content": PlainElement;
      "theorem-input": PlainElement;
      "theorem-input-options": PlainElement;
      "validation-error-message": PlainElement;
    }
  }
}
