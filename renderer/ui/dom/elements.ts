import type { DetailedHTMLProps, HTMLAttributes } from "react";

/** An element with a name of ours and the properties that every element has. */
export type PlainElement = DetailedHTMLProps<HTMLAttributes<HTMLElement>, HTMLElement>;

// The element names that the shared controls draw and that style sheets and queries rely on.
declare module "react" {
  namespace JSX {
    interface IntrinsicElements {
      "modal-dialog": PlainElement;
      "modal-container": PlainElement;
      "modal-header": PlainElement;
      "modal-content": PlainElement;
      "modal-footer": PlainElement;
      overlay: PlainElement;
      "confirm-dialog": PlainElement;
      "check-box-wrapper": PlainElement;
      "check-box-rect": PlainElement;
      "select-buttons": PlainElement;
      "expandable-component": PlainElement;
      "item-options": PlainElement;
      "item-option": PlainElement;
      "pair-option": PlainElement;
      "context-menu-container": PlainElement;
      "ct-item": PlainElement;
      "ct-icon": PlainElement;
      "ct-name": PlainElement;
      "ct-more": PlainElement;
      "ct-separator": PlainElement;
      "relative-separator": PlainElement;
      "numeric-slider": PlainElement;
      "numeric-icon": PlainElement;
      "numeric-unit": PlainElement;
      "color-select": PlainElement;
      "no-color-select": PlainElement;
      "movable-bar": PlainElement;
      thickness: PlainElement;
      "label-item-container": PlainElement;
      bar: PlainElement;
      item: PlainElement;
    }
  }
}
