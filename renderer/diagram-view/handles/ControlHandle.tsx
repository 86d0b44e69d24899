/*
 * Draws an SVG circle that starts a drag by mouse or touch. Its default radius and base style
 * depend on the zoom, to balance the scaling of the drawing around it.
 */
import type { CSSProperties, MouseEvent, ReactNode, TouchEvent } from "react";
import { controlPointOptions } from "../../diagram/arrows/controlPointOptions.ts";
import type { Point } from "../../model/records/types.ts";
import { classNames } from "../../ui/dom/classNames.ts";

export type HandlePress = (event: MouseEvent | TouchEvent) => void;

interface ControlHandleProps {
  readonly at: Point;
  readonly zoomRatio: number;
  /**
   * Used as given, without adaption to the zoom. The default is reduced by 1 / zoomRatio, so by
   * 0.5 units at a ratio of 2, which is one pixel on the screen.
   */
  readonly radius?: number | undefined;
  readonly className?: string | undefined;
  /**
   * Spread after the base style, so its values win.
   */
  readonly style?: CSSProperties | undefined;
  readonly onPress: HandlePress;
}

/** A round handle with a fixed size on the screen. */
export const ControlHandle = (props: ControlHandleProps): ReactNode => {
  const { at, className, onPress, radius, style, zoomRatio } = props;
  return (
    <circle
      className={classNames("control-handle", className)}
      cx={at.x}
      cy={at.y}
      r={radius ?? controlPointOptions.getCpRadius(zoomRatio) - 1 / zoomRatio}
      style={{ ...controlPointOptions.baseStyle(zoomRatio), ...style }}
      onMouseDown={onPress}
      onTouchStart={onPress}
    />
  );
};
