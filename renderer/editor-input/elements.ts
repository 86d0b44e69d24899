// The element names of what the input side draws over the page.
import type { PlainElement } from "../ui/dom/elements.ts";

type InputElementName =
  | "selection-wrapper"
  | "selection"
  // The matches of a search
  | "region-highlight-container"
  | "rhc-all"
  | "rh-rect"
  | "rh-selected-rect"
  // What the next Backspace or Delete removes
  | "remove-confirm-container"
  | "confirm"
  | "row-column-indicator"
  // The context menu
  | "ct-menus"
  | "ct-hint"
  // Touch support
  | "selection-mark"
  | "exact-mark"
  | "arrows-key-support"
  | "copy-paste-key-support";

type InputElements = {
  [Name in InputElementName]: PlainElement;
};

declare module "react" {
  namespace JSX {
    interface IntrinsicElements extends InputElements {}
  }
}
