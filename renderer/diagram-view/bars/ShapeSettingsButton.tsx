import type { ReactNode } from "react";
import type { Point } from "../../model/records/types.ts";
import { pressOrKey } from "../../ui/controls/pressOrKey.ts";

interface ShapeSettingsButtonProps {
  readonly title: string;
  /** Of the shape, where the button stands above it. */
  readonly corner: Point;
  readonly onPress: () => void;
}

/** Opens the dialog of a shape whose content has settings of its own, such as a chart. */
export function ShapeSettingsButton({
  title,
  corner,
  onPress,
}: ShapeSettingsButtonProps): ReactNode {
  return (
    <button
      type="button"
      className="no-print plot-settings-icon-wrapper"
      style={{ left: corner.x - 3, top: corner.y - 26 }}
      title={title}
      aria-label={title}
      {...pressOrKey(false, onPress)}
    >
      <svg viewBox="0 0 16 16" width="13" height="13" aria-hidden="true">
        <path d={cog} fillRule="evenodd" />
      </svg>
    </button>
  );
}

const cog =
  "M6.7 1h2.6l.4 2 1.2.5 1.7-1.2 1.9 1.9-1.2 1.7.5 1.2 2 .4v2.6l-2 .4-.5 1.2 1.2 1.7-1.9 1.9-1.7-1.2-1.2.5-.4 2H6.7l-.4-2-1.2-.5-1.7 1.2-1.9-1.9 1.2-1.7-.5-1.2-2-.4V7.5l2-.4.5-1.2-1.2-1.7 1.9-1.9 1.7 1.2L6.3 3zM8 5.7a2.8 2.8 0 1 0 0 5.6 2.8 2.8 0 0 0 0-5.6z";
