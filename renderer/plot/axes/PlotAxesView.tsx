/*
 * Draws the axes of a plot as SVG and sets the plot itself at the right depth among them. The axis
 * type picks one of three layouts, and each layout receives the same props and must render the
 * plot node itself. SVG paints in document order, so the order of the elements decides what covers
 * what: label grounds come before the plot, and labels after it unless the school arrangement says
 * otherwise. The framed layouts don't change the axes they receive but draw copies moved to an
 * edge, with ticks and range as before.
 */
import type { ReactNode } from "react";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import type { PlotInfo } from "../plotInfo.ts";
import type { MathPlotSettings } from "../worker/types.ts";
import { AxisTicks, TickLabelGround, TickLabels } from "./AxisMarks.tsx";
import type { AxisLine } from "./axisLine.ts";

interface PlotAxesViewProps {
  readonly x: AxisLine;
  readonly y: AxisLine;
  readonly info: PlotInfo;
  readonly settings: MathPlotSettings;
  /** The colour of the page. */
  readonly ground: string;
  /** What is plotted: it stands between the axes' parts. */
  readonly plot: ReactNode;
}

/** The axes in their style, and the plot among them. */
export function PlotAxesView(props: PlotAxesViewProps): ReactNode {
  switch (props.info.axes.axisType) {
    case "school":
      return <SchoolAxes {...props} />;
    case "scientific":
      return <ScientificAxes {...props} />;
    case "scientific-clean":
      return <ScientificCleanAxes {...props} />;
    default:
      return null;
  }
}

/** Through the origin, with arrows. */
function SchoolAxes({ ground, info, plot, settings, x, y }: PlotAxesViewProps): ReactNode {
  const { p1, p2 } = settings.view;
  // An axis nearer than 5 to an edge, or beyond it, is left out with its ticks and labels. With
  // edges at 0 and 300 an axis at 3 or 297 is dropped, and one at 5 or 295 is drawn.
  const isInside = (place: number, from: number, to: number) =>
    place >= from + 5 && place <= to - 5;
  // The x axis runs level, so its height decides whether it is in view; for the y axis it is the
  // distance from the left.
  const hasX = x.info.plotAxisShow && isInside(x.start.y, p1.y, p2.y);
  const hasY = y.info.plotAxisShow && isInside(y.start.x, p1.x, p2.x);
  const look = { arrowMode: info.arrowMode, side: "both", showAxisLine: true } as const;
  const ticks = (
    <>
      {hasX && <AxisTicks axis={x} {...look} leaveOutZero />}
      {hasY && <AxisTicks axis={y} {...look} leaveOutZero />}
    </>
  );
  const labels = (
    <>
      {hasX && <TickLabels axis={x} isCrossed />}
      {hasY && <TickLabels axis={y} isCrossed />}
    </>
  );
  // The last entry lies on top: "axis-label-plot" lets curves cross the numbers, "plot-axis-label"
  // keeps both ticks and numbers above the curves. A value that isn't a key here gives undefined,
  // which the optional reads below tolerate.
  const layers = {
    "axis-plot-label": [ticks, plot, labels],
    "plot-axis-label": [plot, ticks, labels],
    "axis-label-plot": [ticks, labels, plot],
  }[info.axes.axisArrangement];
  // The grounds stay outside the arrangement, because they would hide part of the plot if they
  // were painted after it.
  return (
    <>
      {hasX && <TickLabelGround axis={x} ground={ground} isCrossed />}
      {hasY && <TickLabelGround axis={y} ground={ground} isCrossed />}
      {layers?.[0]}
      {layers?.[1]}
      {layers?.[2]}
      <Frame settings={settings} />
    </>
  );
}

/** A frame with ticks on all sides. */
function ScientificAxes({ ground, plot, settings, x, y }: PlotAxesViewProps): ReactNode {
  const { p1, p2 } = settings.shapeView;
  const look = { arrowMode: "none" } as const;
  // Only the position across the axis changes, so values keep their places along it. With p1.x at
  // 0 the y axis stands at 15, and with p2.y at 300 the x axis stands at 285.
  const left = moveAxis(y, p1.x + 15);
  const bottom = moveAxis(x, p2.y - 15);
  // The second ticks at the top and at the right come from further copies of the same axes, so
  // they match the first ones. They get no labels.
  return (
    <>
      <Frame settings={settings} stroke="gray" />
      {x.info.plotAxisShow && <TickLabelGround axis={bottom} ground={ground} />}
      {y.info.plotAxisShow && <TickLabelGround axis={left} ground={ground} />}
      {plot}
      {x.info.plotAxisShow && (
        <>
          <AxisTicks axis={bottom} {...look} side="behind" />
          <AxisTicks axis={moveAxis(x, p1.y + 4)} {...look} side="before" />
        </>
      )}
      {y.info.plotAxisShow && (
        <>
          <AxisTicks axis={left} {...look} side="before" />
          <AxisTicks axis={moveAxis(y, p2.x - 9)} {...look} side="behind" />
        </>
      )}
      {x.info.plotAxisShow && <TickLabels axis={bottom} />}
      {y.info.plotAxisShow && <TickLabels axis={left} />}
    </>
  );
}

/** A frame with ticks at the left and at the bottom. */
function ScientificCleanAxes({ ground, plot, settings, x, y }: PlotAxesViewProps): ReactNode {
  const { p1, p2 } = settings.shapeView;
  // The frame has one colour for all four sides and takes it from the x axis. Colour and opacity
  // are split because they go into separate SVG attributes.
  const { color, opacity } = colorUtils.getHtmlColorWithOpacity(x.info.axisColor);
  // The axis line is asked for here, unlike in the layout with ticks on all sides.
  const look = { arrowMode: "none", showAxisLine: true } as const;
  const left = moveAxis(y, p1.x + 15);
  const bottom = moveAxis(x, p2.y - 15);
  return (
    <>
      <Frame settings={settings} stroke={color} opacity={opacity} />
      {x.info.plotAxisShow && <TickLabelGround axis={bottom} ground={ground} />}
      {y.info.plotAxisShow && <TickLabelGround axis={left} ground={ground} />}
      {plot}
      {x.info.plotAxisShow && <AxisTicks axis={bottom} {...look} side="behind" />}
      {y.info.plotAxisShow && <AxisTicks axis={left} {...look} side="before" />}
      {x.info.plotAxisShow && <TickLabels axis={bottom} />}
      {y.info.plotAxisShow && <TickLabels axis={left} />}
    </>
  );
}

/** To the edge of the plot. */
const moveAxis = (axis: AxisLine, across: number): AxisLine => ({
  ...axis,
  start: axis.isX ? { x: axis.start.x, y: across } : { x: across, y: axis.start.y },
});

/**
 * The rectangle lies 1 inside the view on each side: a view 300 wide gives a width of 298. Below 2
 * the width is held at 0, as SVG allows no negative one. The fill is transparent and not "none",
 * because an unfilled shape gets no pointer events inside its outline by default.
 */
interface FrameProps {
  readonly settings: MathPlotSettings;
  readonly stroke?: string | undefined;
  readonly opacity?: number;
}

/** Also what a press on the plot hits. */
const Frame = ({ opacity, settings: { view }, stroke = "none" }: FrameProps): ReactNode => (
  <rect
    className="real"
    x={view.p1.x + 1}
    y={view.p1.y + 1}
    width={Math.max(0, view.viewWidth - 2)}
    height={Math.max(0, view.viewHeight - 2)}
    fill="transparent"
    stroke={stroke}
    strokeOpacity={opacity}
  />
);
