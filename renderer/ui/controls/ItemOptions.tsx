import type { CSSProperties, ReactNode } from "react";
import "../dom/elements.ts";
import "./ExpandableComponent.css";

interface ItemOptionsProps {
  children?: ReactNode;
  style?: CSSProperties;
  /** Receives the element, as a rule `registerExpandContainer` of the popup's control. */
  onHtmlRef?: (element: HTMLElement | null) => void;
}

/** The usual outer element of a popup. */
export function ItemOptions({ children, style, onHtmlRef }: ItemOptionsProps) {
  return (
    <item-options ref={onHtmlRef} style={style}>
      {children}
    </item-options>
  );
}
