import type { PlainElement } from "../../ui/elements.ts";

declare module "react" {
  namespace JSX {
    interface IntrinsicElements {
      /** Stands for a delimiter that isn't seen. */
      empty: PlainElement;
    }
  }
}
