// The squares that stand for elements in the pictures of palette and suggestion lists.
import type { CSSProperties, ReactElement } from "react";
import { classNames } from "../ui/classNames.ts";
import "./paletteSquares.css";

interface SquareProps {
  readonly className?: string;
  readonly style?: CSSProperties;
}

export function BigSquare({ className, style }: SquareProps): ReactElement {
  return <span className={classNames("common-big-square-icon", className)} style={style} />;
}

/** White when the element comes with the insertion, grey when it is only possible. */
export function SmallSquare({
  className,
  isExpanded = true,
  style,
}: SquareProps & { readonly isExpanded?: boolean | undefined }): ReactElement {
  return (
    <span
      className={classNames(
        "common-square-icon",
        isExpanded && "common-square-icon-expand",
        className,
      )}
      style={style}
    />
  );
}
