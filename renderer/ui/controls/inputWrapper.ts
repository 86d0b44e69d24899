import { type CSSProperties, cloneElement, type ReactElement } from "react";

type Styleable = ReactElement<{ style?: CSSProperties; className?: string }>;

export const inputWrapper = {
  /** The input in another style: its own style and class give way when one is given. */
  wrapInput(element: Styleable, style?: CSSProperties, className?: string): Styleable {
    return style || className ? cloneElement(element, { style, className }) : element;
  },
};
