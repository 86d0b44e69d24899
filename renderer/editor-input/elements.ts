// The element names of what the input side draws over the page.
import type { DetailedHTMLProps, HTMLAttributes } from "react";

type InputElementName = "selection-wrapper" | "selection";

type InputElements = {
  [Name in InputElementName]: DetailedHTMLProps<HTMLAttributes<HTMLElement>, HTMLElement>;
};

declare module "react" {
  namespace JSX {
    interface IntrinsicElements extends InputElements {}
  }
}
