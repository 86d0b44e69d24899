// Element names of the composed symbols, which style sheets and the image export rely on.
import type { PlainElement } from "../../ui/dom/elements.ts";

declare module "react" {
  namespace JSX {
    interface IntrinsicElements {
      "hcomposed-symbol": PlainElement;
      "vcomposed-symbol": PlainElement;
      start: PlainElement;
      middle: PlainElement;
      "middle-center": PlainElement;
      end: PlainElement;
      fixed: PlainElement;
      inside: PlainElement;
      "brace-top-wrapper": PlainElement;
      first: PlainElement;
      last: PlainElement;
      "middle-wrapper": PlainElement;
      "middle-inside": PlainElement;
    }
  }
}
