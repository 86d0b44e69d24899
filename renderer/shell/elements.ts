import type { PlainElement } from "../ui/dom/elements.ts";

// The element names of the workspace, by which print, export and tests find its parts.
declare module "react" {
  namespace JSX {
    interface IntrinsicElements {
      page: PlainElement;
      "container-layer": PlainElement;
      "content-area": PlainElement;
      "editor-container": PlainElement;
      "padding-element": PlainElement;
      "document-info-container": PlainElement;
      "document-info-bar": PlainElement;
      "resize-bar": PlainElement;
      "resizing-bar": PlainElement;
      "resizing-info": PlainElement;
      "warning-error-region": PlainElement;
      error: PlainElement;
      warning: PlainElement;
      info: PlainElement;
    }
  }
}
