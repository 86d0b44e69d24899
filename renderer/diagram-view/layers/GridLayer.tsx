/*
 * Draws the grid of a diagram with repeating SVG patterns: thin lines for the cells and, with
 * gridBold, stronger ones for groups of cells. It is drawn again only when the settings object,
 * the selection or the dark mode changes, so moving shapes costs nothing here.
 */
import { memo, type ReactNode, useId } from "react";
import { entitySettings } from "../../diagram/entities/entitySettings.ts";
import type { DiagramBlock } from "../../diagram/types.ts";
import { classNames } from "../../ui/dom/classNames.ts";

interface GridLayerProps {
  readonly data: DiagramBlock;
  readonly selected: boolean;
  readonly isDarkMode: boolean;
}

/**
 * Settings are compared by identity, so a change has to come as a new object. Whatever else the
 * grid comes to read must be added to the comparison.
 */
export const GridLayer = memo(
  function GridLayer({ data, isDarkMode, selected }: GridLayerProps): ReactNode {
    // Pattern ids are looked up in the whole page, so two diagrams with equal ids would share one
    // pattern.
    const id = useId();
    const setting = <Key extends Parameters<typeof entitySettings.getSettings>[1]>(key: Key) =>
      entitySettings.getSettings(data, key);
    const isForEditing = setting("onlyShowGridOnEditing");
    if (!setting("grid") || (isForEditing && !selected)) return null;
    const size = Number(setting("gridSize"));
    // With a gridSize of 20 and the default of 5, bold lines are 100 apart.
    const every = data.settings?.gridBoldEvery ?? 5;
    return (
      // On a dark page light lines would stand out more than the drawing.
      <svg
        className={classNames("grid-layer", Boolean(isForEditing) && "no-print")}
        aria-hidden="true"
        opacity={isDarkMode ? 0.3 : undefined}
      >
        <Lines id={`${id}cell`} size={size} color="lightgray" width={0.5} />
        {data.settings?.gridBold && (
          <Lines id={`${id}bold`} size={size * every} color="gray" width={1} />
        )}
      </svg>
    );
  },
  (previous, next) =>
    previous.data.settings === next.data.settings &&
    previous.selected === next.selected &&
    previous.isDarkMode === next.isDarkMode,
);

interface LinesProps {
  /** Unique in the page. */
  readonly id: string;
  readonly size: number;
  readonly color: string;
  readonly width: number;
}

/**
 * A tile draws just its top and left edges, as its neighbours bring the others. The outline of the
 * rectangle closes the grid at the right and bottom; lines of width 1 go without it.
 */
const Lines = ({ color, id, size, width }: LinesProps): ReactNode => (
  <>
    <defs>
      <pattern id={id} width={size} height={size} patternUnits="userSpaceOnUse">
        <path d={`M ${size} 0 L 0 0 0 ${size}`} fill="none" stroke={color} strokeWidth={width} />
      </pattern>
    </defs>
    <rect
      width="100%"
      height="100%"
      fill={`url(#${id})`}
      stroke={color}
      strokeWidth={width === 1 ? 0 : width}
    />
  </>
);
