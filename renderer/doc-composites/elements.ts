// The element names that style sheets, print and export find these views by.
import type { PlainElement } from "../ui/dom/elements.ts";

/**
 * Adds to React's own JSX types, for type checking only; nothing is registered in the browser. The
 * import above makes this a module, without which the block would declare `react` anew instead of
 * extending it. A new custom tag needs an entry here before a view can use it in JSX.
 */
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
      // Images and their handles
      "image-viewer": PlainElement;
      "image-container": PlainElement;
      detail: PlainElement;
      /**
       * Four corners and four middles of the sides, without a name for the centre.
       */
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
