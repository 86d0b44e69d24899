/*
 * Makes three custom tags known to React's JSX types, so TSX can use them.
 */
import type { PlainElement } from "../ui/dom/elements.ts";

declare module "react" {
  namespace JSX {
    interface IntrinsicElements {
      "login-name": PlainElement;
      "user-popup": PlainElement;
      "share-dialog": PlainElement;
    }
  }
}
