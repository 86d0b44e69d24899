/*
 * Gives a function plot its box in the diagram and adapts it when that box changes. How a plot is
 * created and drawn comes from the content passed to the constructor; this class adds placement,
 * transform and selection. A new rectangle moves the origin but leaves the scales of the axes,
 * whereas scaling changes both by the same ratio. The drawing is memoized, so the methods here
 * keep objects identical where nothing in the picture has changed.
 */
import { type ComponentType, memo, type ReactNode, type SyntheticEvent } from "react";
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import { selectionHighlight } from "../diagram/entities/selectionHighlight.ts";
import { tempStyleIds } from "../diagram/entities/tempStyleIds.ts";
import { shapePlacement } from "../diagram/shapePlacement.ts";
import type { CompositeShapeEntity, ShapeCreationInfo, ShapeViewProps } from "../diagram/types.ts";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { TransformChain } from "../model/geometry/TransformChain.ts";
import type { Box, ShapeRect } from "../model/records/types.ts";
import { chartIcons } from "./chartIcons.ts";
import { RectShapeManagement } from "./RectShapeManagement.ts";
import { ShapeGroup } from "./ShapeView.tsx";
import type { PlotContent, PlotViewProps } from "./shapeContents.ts";
import { drawIcon } from "./shapeIcon.tsx";

/** The box of a function plot, which is never drawn mirrored. */
export class PlotManagement extends RectShapeManagement {
  private readonly content: PlotContent;
  private readonly Content: ComponentType<PlotViewProps>;
  /**
   * Made once in the constructor, because React takes another function for another component and
   * would mount the plot anew.
   */
  private readonly View: ComponentType<ShapeViewProps>;

  constructor(content: PlotContent) {
    super();
    this.content = content;
    this.Content = memo(content.View, isSamePlot);
    this.View = (props) => this.render(props);
  }

  getType(): string {
    return "plot";
  }

  getComponent() {
    return this.View;
  }

  override getIcon() {
    return drawIcon("plot", <path d={chartIcons.function} />, "plot");
  }

  override styleSupports(): readonly string[] {
    return ["rotation", "skewX"];
  }

  override getSettingDefaultValue(key: string): unknown {
    // Agrees with the fallback of 0 that withRect and scale use for a missing origin.
    return key === "centerXDelta" || key === "centerYDelta" ? 0 : undefined;
  }

  override createShape(info: ShapeCreationInfo): CompositeShapeEntity {
    // A diagram 600 wide leaves 540, which is cut to 430, with the origin at 200. One only 80 wide
    // leaves 20, which is raised to 100, with the origin at 50. The y of -100 is half the height
    // of 200, negative because centerYDelta counts downwards below zero.
    const { left, right, top } = shapePlacement.extractBoundary(info);
    // The diagram may be narrow, as in a table's cell.
    const width = Math.max(100, Math.min(430, right - left - 40));
    const p1 = { x: left + 20, y: top + 20 };
    const box = { p1, p2: { x: p1.x + width, y: p1.y + 200 } };
    const origin = { x: Math.min(200, width / 2), y: -100 };
    return this.content.createFunctionPlot(super.createShape(info), box, origin);
  }

  /** An origin in the picture keeps its place there: a smaller one would lose its axes. */
  protected override withRect(shape: CompositeShapeEntity, rect: ShapeRect): Plot {
    const resized: Plot = super.withRect(shape, rect);
    const before = geometry.rectWidthHeight(shape.data);
    const { height, width } = geometry.rectWidthHeight(rect);
    const { centerXDelta = 0, centerYDelta = 0 } = resized.settings ?? {};
    // Returning early keeps the settings object when the box only moves. A fresh one with equal
    // values would look like a change to isSamePlot and draw the plot again.
    if (before.width === width && before.height === height) return resized;
    // The vertical distance is negated for moveOrigin, which expects it positive inside the box,
    // and then negated back: -100 at a height of 200 becomes -200 at 400.
    const settings = {
      ...resized.settings,
      centerXDelta: moveOrigin(centerXDelta, before.width, width),
      centerYDelta: -moveOrigin(-centerYDelta, before.height, height),
    };
    return { ...resized, settings } as Plot;
  }

  /** Together with others it shrinks as a picture: the letters in it stay at what they name. */
  override scale(plot: Plot, from: Box, to: Box, isFlipX?: boolean): Plot {
    const scaled: Plot = super.scale(plot, from, to, isFlipX);
    const before = geometry.rectWidthHeight(plot.data);
    const after = geometry.rectWidthHeight(scaled.data);
    // Both ratios come from the boxes before and after, not from `from` and `to`, so they fit what
    // the base class made of this shape.
    const right = after.width / before.width;
    const down = after.height / before.height;
    // Taken from the plot as it was, not from the scaled one, so that an origin which the base
    // class may already have moved isn't moved twice.
    const { centerXDelta = 0, centerYDelta = 0 } = plot.settings ?? {};
    // At half the width, centerXDelta goes from 100 to 50 and the scale of the x axis is halved
    // with it. The origin is multiplied even when it lies outside the box, unlike in withRect.
    return {
      ...scaled,
      settings: {
        ...plot.settings,
        centerXDelta: centerXDelta * right,
        centerYDelta: centerYDelta * down,
      },
      axes: {
        ...plot.axes,
        xAxis: scaleAxis(plot.axes?.xAxis, right),
        yAxis: scaleAxis(plot.axes?.yAxis, down),
      },
    };
  }

  private render(props: ShapeViewProps): ReactNode {
    const { shape, subSelection } = props;
    const { p1, rotation, skewX } = shape.data;
    const { height, width } = geometry.rectWidthHeight(shape.data);
    // The content is drawn from 0, 0, so the origin of the chain is half the size, and the place
    // of the box comes in through translate.
    const transform = new TransformChain({ x: width / 2, y: height / 2 })
      .translate(p1.x, p1.y)
      .rotate(rotation)
      .skew(skewX)
      .toSVG();
    // Without a context the plot is drawn with the normal style and as on a light page.
    const context = props.fixedContextHandler as FixedContextHandler | undefined;
    const isFullView = context?.getMtFuncs().getOneMode() === "diagram";
    const styleId = tempStyleIds.retrieve(shape, isFullView ? "dg-full-view" : "normal");
    // A press edits the plot then, instead of selecting and dragging the shape.
    const keep = (event: SyntheticEvent) => {
      // Otherwise the press goes on to the surrounding group.
      if (subSelection?.type === "plot") event.stopPropagation();
    };
    return (
      <ShapeGroup view={props}>
        <g transform={transform} onMouseDown={keep} onTouchStart={keep}>
          <rect
            className="transparent no-print"
            x={1}
            y={1}
            width={Math.max(0, width - 2)}
            height={Math.max(0, height - 2)}
            style={selectionHighlight.getSelectionStyle(props, shape)}
          />
          {appEnvironment.graphingDisabled() ? (
            <GraphingDisabled x={width / 2} y={height / 2} />
          ) : (
            <this.Content
              shape={shape}
              width={width}
              height={height}
              styleId={styleId}
              isDark={context?.isDarkMode() ?? false}
              isTurned={Boolean(rotation || skewX)}
            />
          )}
        </g>
      </ShapeGroup>
    );
  }
}

/**
 * Only a distance strictly inside the old size moves: from 200 to 300, 100 becomes 150, while -20,
 * 0 and 250 stay.
 */
const moveOrigin = (distance: number, before: number, after: number): number =>
  distance > 0 && distance < before ? (distance * after) / before : distance;

/**
 * The scale is asked of entitySettings, as the axis itself may be absent. The result is stored on
 * the axis, next to its other settings.
 */
function scaleAxis(axis: Axis | undefined, ratio: number): Axis {
  const scale = Number(entitySettings.getPlotSettings(axis, "scale")) * ratio;
  return { ...axis, settings: { ...axis?.settings, scale } };
}

export const GraphingDisabled = ({ x, y }: { readonly x: number; readonly y: number }) => (
  <text x={x} y={y} textAnchor="middle" fill="black">
    Graphing Disabled
  </text>
);

/**
 * Compared by identity. Whatever else a plot's drawing comes to depend on has to be added here, or
 * a change of it won't show.
 */
const contentKeys = ["axes", "functions", "settings", "variables", "style"] as const;

/** Its curves are computed, so a plot that only moves or turns isn't drawn anew. */
function isSamePlot(before: PlotViewProps, after: PlotViewProps): boolean {
  // The box's place and angle are left out, since the group around the content applies them. A
  // turn from 10 to 20 degrees keeps isTurned and draws nothing anew; one from 0 to 10 does.
  const [previous, next] = [before.shape, after.shape] as readonly [Plot, Plot];
  return (
    before.width === after.width &&
    before.height === after.height &&
    before.isDark === after.isDark &&
    before.isTurned === after.isTurned &&
    contentKeys.every((key) => previous[key] === next[key])
  );
}

/**
 * Everything is optional, so readers need a fallback for each field.
 */
interface Plot extends CompositeShapeEntity {
  readonly axes?: { readonly xAxis?: Axis; readonly yAxis?: Axis };
  readonly functions?: unknown;
  readonly variables?: unknown;
  readonly settings?: { readonly centerXDelta?: number; readonly centerYDelta?: number };
}

interface Axis {
  readonly settings?: { readonly [key: string]: unknown };
}
