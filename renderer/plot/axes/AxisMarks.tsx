import type { ReactNode } from "react";
import type { Point } from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import type { PlotArrowMode } from "../types.ts";
import { type AxisLine, getMinorPlaces, getPlace, toPoint } from "./axisLine.ts";

interface AxisTicksProps {
  readonly axis: AxisLine;
  readonly arrowMode: PlotArrowMode;
  readonly showAxisLine?: boolean;
  readonly leaveOutZero?: boolean;
  /** Which side of the axis the ticks stand on: left or above, right or below. */
  readonly side: "before" | "behind" | "both";
}

/** No minor tick comes nearer to an arrow. */
const roomForArrow = 15;

/** An axis with its ticks and arrows. */
export function AxisTicks(props: AxisTicksProps): ReactNode {
  const { arrowMode, axis, leaveOutZero, side } = props;
  const { info, isX, length, range } = axis;
  const { color, opacity } = colorUtils.getHtmlColorWithOpacity(info.axisColor);
  const arrow = getArrowSize(info.axisThickness);
  const hasArrow = { high: arrowMode !== "none", low: arrowMode === "both" };
  const perPixel = (range.to - range.from) / length;
  const room = roomForArrow * perPixel;

  const marks = (places: readonly number[], size: number) =>
    places
      .map((place) => {
        const from = toPoint(axis, place, side === "behind" ? 0 : -size);
        const to = toPoint(axis, place, side === "before" ? 0 : size);
        return `M${from.x},${from.y}L${to.x},${to.y}`;
      })
      .join("");
  // A tick across an arrow would spoil it.
  const isFree = (value: number) =>
    !(hasArrow.high && range.to - value < arrow.length * perPixel) &&
    !(hasArrow.low && value - range.from < arrow.length * perPixel);
  const major = axis.ticks.filter(
    ({ isZero, value }) => !(leaveOutZero && isZero) && isFree(value),
  );
  const half = Math.floor(info.axisThickness / 2);
  const line = {
    strokeWidth: info.axisThickness,
    fill: "none",
    shapeRendering: axis.shapeRendering,
  };
  return (
    <g className={isX ? "test-xti" : "test-yti"} stroke={color} strokeOpacity={opacity}>
      {props.showAxisLine && <path d={getLinePath(axis, hasArrow, arrow.lineDelta)} {...line} />}
      {info.minorTickShow && (
        <path
          {...line}
          d={marks(
            getMinorPlaces(
              axis,
              range.from + (hasArrow.low ? room : 0),
              range.to - (hasArrow.high ? room : 0),
            ),
            2 + half,
          )}
          strokeWidth={info.minorTickThickness ?? info.axisThickness}
        />
      )}
      <path
        {...line}
        d={marks(
          major.map(({ value }) => getPlace(axis, value)),
          4 + half,
        )}
        strokeWidth={info.majorTickThickness ?? info.axisThickness}
      />
      <path
        d={getArrowPaths(axis, hasArrow, arrow)}
        fill={color}
        fillOpacity={opacity}
        stroke="none"
      />
    </g>
  );
}

interface ArrowEnds {
  /** At the end where the values are highest, and at the other. */
  readonly high: boolean;
  readonly low: boolean;
}

interface ArrowSize {
  readonly length: number;
  readonly breadth: number;
  /** By how much the line ends before the tip. */
  readonly lineDelta: number;
}

function getArrowSize(thickness: number): ArrowSize {
  const length = 7 + Math.floor(1.6 * thickness);
  const lineDelta = Math.round(thickness / 2) + 0.5 + (thickness + thickness / 2 + 1);
  return { length, breadth: 0.9 * length, lineDelta };
}

/** The places of both ends, and the direction along the axis in which the values grow. */
function getEnds({ isX, length, start }: AxisLine) {
  return isX
    ? { high: start.x + length, low: start.x, direction: 1 }
    : { high: start.y, low: start.y + length, direction: -1 };
}

function getLinePath(axis: AxisLine, hasArrow: ArrowEnds, lineDelta: number): string {
  const { direction, high, low } = getEnds(axis);
  const from = toPoint(axis, low + (hasArrow.low ? direction * lineDelta : 0), 0);
  const to = toPoint(axis, high - (hasArrow.high ? direction * lineDelta : 0), 0);
  return `M${from.x},${from.y}L${to.x},${to.y}`;
}

function getArrowPaths(axis: AxisLine, hasArrow: ArrowEnds, size: ArrowSize): string {
  const { direction, high, low } = getEnds(axis);
  const draw = (end: number, outwards: number) => {
    // The tip lies inside of the plot.
    const tip = end - outwards;
    const base = tip - outwards * size.length;
    const corners: readonly Point[] = [
      toPoint(axis, base, -size.breadth / 2),
      toPoint(axis, tip, 0),
      toPoint(axis, base, size.breadth / 2),
    ];
    return `M${corners.map(({ x, y }) => `${x},${y}`).join(" L")} Z`;
  };
  return `${hasArrow.high ? draw(high, direction) : ""}${hasArrow.low ? draw(low, -direction) : ""}`;
}

interface TickLabelsProps {
  readonly axis: AxisLine;
  /** The axes cross here: zero stands once, beside both of them. */
  readonly isCrossed?: boolean;
}

/** The numbers at the major ticks. */
export function TickLabels({ axis, isCrossed }: TickLabelsProps): ReactNode {
  const { info, isX } = axis;
  const { color, opacity } = colorUtils.getHtmlColorWithOpacity(info.majorTextColor);
  const look = { fill: color, fillOpacity: opacity, stroke: "none" };
  return (
    <g className={isX ? "test-xtl" : "test-ytl"} {...look}>
      {drawLabels(axis, isCrossed)}
    </g>
  );
}

/** Keeps the grid away from the numbers. It lies below the curves, which nothing may interrupt. */
export const TickLabelGround = ({
  axis,
  ground,
  isCrossed,
}: TickLabelsProps & { readonly ground: string }): ReactNode => (
  <g stroke={ground} strokeWidth={2.5} strokeOpacity={0.8} strokeLinejoin="round">
    {drawLabels(axis, isCrossed)}
  </g>
);

const drawLabels = (axis: AxisLine, isCrossed: boolean | undefined): ReactNode =>
  axis.info.plotAxisNumering && (
    <g
      fontSize={axis.info.majorTextFontSize}
      fontWeight="normal"
      fontFamily='"Open Sans", verdana, arial, sans-serif'
      textAnchor={axis.isX ? "middle" : "end"}
    >
      {getLabels(axis, isCrossed).map(({ label, x, y }) => (
        <text key={`${x} ${y}`} x={x} y={y}>
          {label}
        </text>
      ))}
    </g>
  );

interface Label extends Point {
  readonly label: string;
}

function getLabels(axis: AxisLine, isCrossed = false): readonly Label[] {
  const { info, isX, range, start, ticks } = axis;
  const half = Math.floor(info.axisThickness / 2);
  const size = info.majorTextFontSize;
  // From the top and from the middle of a digit to the line it stands on. Many programs that open an
  // exported picture know no other line.
  const [top, middle] = [0.73 * size, 0.36 * size];
  const labels = ticks.map(({ label, value }) => {
    const place = getPlace(axis, value);
    // The digits stand under the tick, not the sign.
    const signShift = label.startsWith("-") ? (0.57 * size) / 2 : 0;
    return isX
      ? { label, x: place - signShift, y: start.y + 7 + half + top }
      : { label, x: start.x - 8 - half, y: place + middle };
  });
  if (!isCrossed) return labels;
  const others = labels.filter((_label, index) => !ticks[index]?.isZero);
  const hasOrigin = isX && range.from < 0 && range.to > 0;
  return hasOrigin
    ? [...others, { label: "0", x: getPlace(axis, 0) - 8 - half, y: start.y + 5 + half + top }]
    : others;
}
