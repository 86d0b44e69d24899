import type { PlainElement } from "../../ui/dom/elements.ts";

declare module "react" {
  namespace JSX {
    interface IntrinsicElements {
      /** Stands for a delimiter that isn't seen. */
      empty: PlainElement;
    }
  }
}
