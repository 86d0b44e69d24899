// The squares that stand for elements in the pictures of palette and suggestion lists.
import type { CSSProperties, ReactElement } from "react";
import { classNames } from "../ui/dom/classNames.ts";
import "./paletteSquares.css";

interface SquareProps {
  readonly className?: string;
  readonly style?: CSSProperties;
}

export function BigSquare({ className, style }: SquareProps): ReactElement {
  return <span className={classNames("common-big-square-icon", className)} style={style} />;
}

/** Grey for an element that can be had but does not come with the insertion. */
export function SmallSquare({
  className,
  isHidden,
  style,
}: SquareProps & { readonly isHidden?: boolean | undefined }): ReactElement {
  return (
    <span
      className={classNames(
        "common-square-icon",
        !isHidden && "common-square-icon-expand",
        className,
      )}
      style={style}
    />
  );
}
