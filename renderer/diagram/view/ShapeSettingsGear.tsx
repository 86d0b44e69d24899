/*
 * Places a small button near the shape's first point and passes the start of a mouse press or a
 * touch to the same handler.
 */
import type { MouseEvent, ReactNode, TouchEvent } from "react";
import { Icon } from "../../ui/icons.tsx";
import type { CompositeShapeEntity } from "../types.ts";

interface ShapeSettingsGearProps {
  readonly shape: CompositeShapeEntity;
  readonly onPress: (event: MouseEvent | TouchEvent) => void;
}

/** Above a selected plot or chart: opens the settings of what it shows. */
export const ShapeSettingsGear = ({ onPress, shape }: ShapeSettingsGearProps): ReactNode => {
  // The button's place is derived from this point on each render: at x 100 and y 200 it gets left
  // 97 and top 174.
  const { x, y } = shape.data.p1;
  return (
    <button
      type="button"
      className="no-print plot-settings-icon-wrapper"
      title="Settings"
      aria-label="Settings"
      style={{ left: x - 3, top: y - 26 }}
      onMouseDown={onPress}
      onTouchStart={onPress}
    >
      <Icon name="settings" size={14} />
    </button>
  );
};
