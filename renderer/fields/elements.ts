import type { PlainElement } from "../ui/dom/elements.ts";

// The element names of the toolbar, by which style sheets, print and tests find its parts.
declare module "react" {
  namespace JSX {
    interface IntrinsicElements {
      "tool-bar": PlainElement;
      "too-bar-container": PlainElement;
      "tool-bar-item": PlainElement;
      "tool-bar-item-separator": PlainElement;
      "separate-hbar": PlainElement;
      "disabled-layer": PlainElement;
      "list-items-options": PlainElement;
      "selection-settings": PlainElement;
      "styled-select": PlainElement;
      "font-select": PlainElement;
      // Line and table settings
      "line-setting": PlainElement;
      detail: PlainElement;
      "align-options": PlainElement;
      "indent-outdent-options": PlainElement;
    }
  }
}
