/*
 * Draws a button with the current loop direction and, when expanded, a round chart of eight
 * directions about a cell. The same component serves both ends of a loop: end chooses the title
 * and whether the arrows point away from the cell or towards it. A chosen spot goes through the
 * inherited onItemSelect, and leaving the chart with the mouse closes it.
 */
import type { ReactNode } from "react";
import { svgPathData } from "../../diagram/paths/svgPathData.ts";
import { getLoopVector } from "../../diagram-shapes/xymatrix/arrowGeometry.ts";
import type { LoopDirection } from "../../diagram-shapes/xymatrix/types.ts";
import {
  ExpandableComponent,
  type ExpandableProps,
} from "../../ui/controls/ExpandableComponent.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { DirectionIcon, getHeadD } from "./xyMatrixIcons.tsx";

interface LoopDirectionPickerProps extends ExpandableProps<LoopDirection> {
  readonly end: "start" | "end";
  readonly direction: LoopDirection;
}

/**
 * Clockwise from the top, which is also the order in which the Tab key reaches the spots.
 */
const directions: readonly LoopDirection[] = ["u", "ur", "r", "dr", "d", "dl", "l", "ul"];
const titles = { start: "Loop out direction", end: "Loop in direction" };

/** Where a loop leaves its cell, or comes back to it. */
export class LoopDirectionPicker extends ExpandableComponent<LoopDirectionPickerProps> {
  override closedOnEscape = true;

  override getComponentClassName(): string {
    return "xymatrix-loop-picker";
  }

  /**
   * Each render of the parent is let through, so a new direction or end shows at once in the
   * button and in an open chart.
   */
  override shouldComponentUpdate(): boolean {
    return true;
  }

  override renderComponent(): ReactNode {
    const { direction, end } = this.props;
    return (
      <span className="xymatrix-plain-button" title={titles[end]}>
        <DirectionIcon direction={direction} isReversed={end === "end"} />
      </span>
    );
  }

  override renderExpandComponent(): ReactNode {
    const { direction, end } = this.props;
    return (
      <div
        ref={this.registerExpandContainer}
        className="xymatrix-loop-popup"
        style={this.getSuggestExpandStyle()}
        onMouseLeave={() => this.closeExpand()}
      >
        <svg width={116} height={116} viewBox="0 0 116 116" role="group" aria-label={titles[end]}>
          <circle className="xymatrix-loop-cell" cx={58} cy={58} r={22} />
          {directions.map((choice) => (
            <Spot
              key={choice}
              direction={choice}
              isInwards={end === "end"}
              isCurrent={choice === direction}
              onChoose={() => this.onItemSelect(choice)}
            />
          ))}
        </svg>
      </div>
    );
  }
}

interface SpotProps {
  readonly direction: LoopDirection;
  readonly isInwards: boolean;
  readonly isCurrent: boolean;
  readonly onChoose: () => void;
}

/**
 * One arrow of the chart with a round area to click. All distances are measured from the middle of
 * the chart at (58, 58).
 */
function Spot({ direction, isCurrent, isInwards, onChoose }: SpotProps): ReactNode {
  const away = getLoopVector(direction);
  // For a vector of (1, 0), at(24) is (82, 58), just outside the cell's circle of radius 22, and
  // at(45) is (103, 58).
  const at = (distance: number) => ({ x: 58 + distance * away.x, y: 58 + distance * away.y });
  // The line runs from its first point to its second, and the head sits on the second. An inward
  // arrow therefore swaps the points, and its head needs the opposite vector as well.
  const ends = isInwards ? ([at(45), at(24)] as const) : ([at(24), at(45)] as const);
  const way = isInwards ? { x: -away.x, y: -away.y } : away;
  const center = at(38);
  // An SVG group has no keyboard behaviour of its own, so focus, Enter and Space are provided here
  // to match the button role.
  return (
    <g
      role="button"
      tabIndex={0}
      aria-label={direction}
      aria-pressed={isCurrent}
      className={classNames("xymatrix-loop-spot", isCurrent && "selected")}
      onClick={onChoose}
      onKeyDown={({ key }) => (key === "Enter" || key === " ") && onChoose()}
    >
      <circle cx={center.x} cy={center.y} r={13} />
      <path d={svgPathData.getLineD(ends) + getHeadD(ends[1], way, 7, 4)} />
    </g>
  );
}
