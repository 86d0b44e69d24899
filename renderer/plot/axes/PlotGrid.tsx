/*
 * Draws the grid of a plot as SVG paths, one group for each axis whose grid is shown. The places
 * come from the same axis objects as the ticks, so lines and ticks meet. An x axis gives upright
 * lines over the height of the box, a y axis level ones over its width.
 */
import type { ReactNode } from "react";
import type { Box } from "../../model/records/types.ts";
import { type AxisLine, getMinorPlaces, getPlace } from "./axisLine.ts";

interface PlotGridProps {
  readonly x: AxisLine;
  readonly y: AxisLine;
  readonly box: Box;
  readonly isDark: boolean;
}

/** The lines behind a plot at the ticks of its axes. */
export const PlotGrid = (props: PlotGridProps): ReactNode => (
  <>
    {props.x.info.plotGridShow && <GridLines {...props} axis={props.x} />}
    {props.y.info.plotGridShow && <GridLines {...props} axis={props.y} />}
  </>
);

const colors = {
  light: { major: "#c3c3c3", minor: "#e4e4e4" },
  dark: { major: "#4d4d4d", minor: "#333333" },
};

function GridLines({
  axis,
  box: { p1, p2 },
  isDark,
}: PlotGridProps & { readonly axis: AxisLine }): ReactNode {
  const { info, isX, range } = axis;
  // All lines go into one path. For an x axis, a place of 40 in a box from 0 to 200 gives
  // "M40,0V200".
  const toPath = (places: readonly number[]) =>
    places
      .map((place) => (isX ? `M${place},${p1.y}V${p2.y}` : `M${p1.x},${place}H${p2.x}`))
      .join("");
  const { major, minor } = isDark ? colors.dark : colors.light;
  // Without a thickness of their own, major lines are 1 wide beside minor ones of 0.5, and 0.5
  // when they stand alone.
  return (
    <g className={isX ? "test-xgi" : "test-ygi"} fill="none" shapeRendering={axis.shapeRendering}>
      {info.minorGridShow && (
        <path
          d={toPath(getMinorPlaces(axis, range.from, range.to))}
          stroke={minor}
          strokeWidth={info.minorTickThickness ?? 0.5}
        />
      )}
      <path
        d={toPath(axis.ticks.map(({ value }) => getPlace(axis, value)))}
        stroke={major}
        strokeWidth={info.majorTickThickness ?? (info.minorGridShow ? 1 : 0.5)}
      />
    </g>
  );
}
