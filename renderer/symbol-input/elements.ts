/*
 * Lets TSX use the tags ac-main and items-bar with ordinary HTML attributes.
 */
import type { DetailedHTMLProps } from "react";

declare module "react" {
  namespace JSX {
    interface IntrinsicElements {
      "ac-main": DetailedHTMLProps<HTMLAttributes<HTMLElement>, HTMLElement>;
      "items-bar": DetailedHTMLProps<HTMLAttributes<HTMLElement>, HTMLElement>;
    }
  }
}
