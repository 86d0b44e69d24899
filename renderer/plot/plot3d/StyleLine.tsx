/*
 * Puts a label in front of its children in one line of style settings.
 */
import type { ReactNode } from "react";

interface StyleLineProps {
  readonly label: string;
  readonly children: ReactNode;
}

export const StyleLine = ({ children, label }: StyleLineProps): ReactNode => (
  <div className="plot3d-style-line">
    <span>{label}</span>
    {children}
  </div>
);
