// The element names that style sheets, the caret and the image export find these views by.
import type { PlainElement } from "../ui/dom/elements.ts";

/**
 * Merges these names into React's own JSX types and produces nothing at run time. The type import
 * above makes this a module; without it, the block would declare "react" anew instead of extending
 * it. A new custom tag needs its entry here to type-check.
 */
declare module "react" {
  namespace JSX {
    interface IntrinsicElements {
      inline: PlainElement;
      "middle-base": PlainElement;
      "sqrt-top": PlainElement;
      "sqrt-edit": PlainElement;
      "sqrt-symbol-line": PlainElement;
      add: PlainElement;
      "constant-text": PlainElement;
      "ct-index": PlainElement;
      "cancel-symbol": PlainElement;
      matrix: PlainElement;
      "main-setting": PlainElement;
      "border-design": PlainElement;
      "border-line": PlainElement;
      inner: PlainElement;
      "arrow-symbol": PlainElement;
      "line-border": PlainElement;
      "horizontal-brace": PlainElement;
      "arrow-like-simple": PlainElement;
      "big-delimiter": PlainElement;
    }
  }
}
