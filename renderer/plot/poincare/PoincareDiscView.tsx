/*
 * Draws a computed phase portrait as SVG: the rim, the trajectories with their arrows, the
 * equilibria and the arrows on the rim. The answer is one flat list of regions, which render takes
 * apart by position, so the offsets there and in renderTrajectory have to agree. Everything passes
 * through discToView on its way to the drawing, and viewToDisc leads back from the pointer. In the
 * settings the component also registers these functions under the id of the expression's model, so
 * that the click mode can draw an overlay with an orbit preview and turn presses into points of
 * the disc.
 */
import { Component, type CSSProperties, type ReactNode } from "react";
import type { ColorValue, Point } from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { plotDomainMapper } from "../plotDomainMapper.ts";
import { getStrokeStyle, type RegionRendererProps } from "../regionStyles.ts";
import type { PoincareExpression } from "../types.ts";
import type { PlotRegion } from "../worker/types.ts";
import { OrbitPreviewLoader } from "./OrbitPreviewLoader.tsx";
import type { PlotOverlay } from "./plotOverlayRegistry.ts";
import { poincareHoverStore } from "./poincareHoverStore.ts";
import { poincareModeManager } from "./poincareModeManager.ts";
import { type FlowArrow, trajectoryArrowPlacement } from "./trajectoryArrowPlacement.ts";

interface PoincareDiscViewProps extends RegionRendererProps {
  readonly currentExpression: PoincareExpression;
}

const colorSlots = 7;
/** Nearer to the rim a click would mean a point almost at infinity. */
const clickableRadius = 0.99;

/**
 * A phase portrait on the disc that stands for the whole plane. In the preview of the settings it
 * also offers itself to be clicked.
 */
export class PoincareDiscView extends Component<PoincareDiscViewProps> {
  /**
   * Set only in the settings' preview, so on unmounting it also tells whether there is anything to
   * undo.
   */
  private stopListening: (() => void) | undefined;

  override componentDidMount() {
    const { currentExpression, inSettingArea } = this.props;
    if (!inSettingArea) return;
    const { id } = currentExpression.model;
    poincareModeManager.registerDisplay(id, {
      viewToDisc: this.viewToDisc,
      renderOverlay: this.renderOverlayContent,
    });
    // The hovered row is in neither props nor state, so React has to be told to draw again.
    this.stopListening = poincareHoverStore.subscribe(id, () => this.forceUpdate());
  }

  override componentWillUnmount() {
    if (!this.stopListening) return;
    this.stopListening();
    // Takes the overlay away but leaves the mode on: the next registerDisplay with this id shows
    // it again.
    poincareModeManager.unregisterDisplay(this.props.currentExpression.model.id);
  }

  // The disc has radius 1 in the plot's own coordinates.
  private readonly discToView = (point: Point): Point =>
    plotDomainMapper.drawPoint(point, this.props.containerSettings);

  /**
   * Reverses discToView by measuring from the drawn origin, with y subtracted the other way round
   * since it grows downwards in the drawing. With the origin at 210,120 and a scale of 100, the
   * pixel 260,70 gives 0.5,0.5. It is handed out as a bare function, so it must stay an arrow
   * function to keep its this.
   */
  private readonly viewToDisc = ({ x, y }: Point): Point | undefined => {
    const origin = this.discToView({ x: 0, y: 0 });
    const { x: scaleX, y: scaleY } = this.props.containerSettings.domainToViewScale;
    const point = { x: (x - origin.x) / scaleX, y: (origin.y - y) / scaleY };
    return Math.hypot(point.x, point.y) < clickableRadius ? point : undefined;
  };

  override render(): ReactNode {
    const { currentExpression: expression, plotExpressionResponse } = this.props;
    const { showBoundary, showBoundaryEquilibria = true, showEquilibria = false } = expression;
    const { regions } = plotExpressionResponse;
    const hover = poincareHoverStore.getState(expression.model.id);
    const stroke = getStrokeStyle(expression);
    const mainColor = toRgb(getMainColor(expression));
    const boundaryColor = expression.boundaryColor ? toRgb(expression.boundaryColor) : mainColor;

    const hasEquilibria = showEquilibria || showBoundaryEquilibria;
    // The list holds one region that is not drawn here, four for each trajectory, two for the
    // equilibria if either kind is shown, and last the arrows of the rim. So 12 regions with
    // equilibria make (12 - 4) / 4 = 2 trajectories. An empty answer gives -1, which Array.from
    // treats as length 0.
    const trajectoryCount = Math.floor((regions.length - (hasEquilibria ? 4 : 2)) / 4);
    const afterTrajectories = 1 + 4 * trajectoryCount;
    // Both kinds have their place even if just one is shown. After two trajectories they are
    // regions 9 and 10.
    const [finite = [], boundary = []] = hasEquilibria ? regions.slice(afterTrajectories) : [];
    return (
      <g>
        {regions.length > 0 && showBoundary !== false && (
          <path
            d={`${this.getPath(rim)} Z`}
            style={{ fill: "none", stroke: boundaryColor, strokeWidth: stroke.strokeWidth ?? 2 }}
          />
        )}
        {Array.from({ length: trajectoryCount }, (_, index) =>
          this.renderTrajectory(index, {
            ...stroke,
            stroke: mainColor,
            strokeOpacity: undefined,
            fill: "none",
          }),
        )}
        {showEquilibria &&
          finite.map((point, index) => {
            // Colours and hovering go by slot, so the eighth equilibrium shares both with the
            // first.
            const slot = index % colorSlots;
            return this.renderEquilibrium(point, index, {
              color: toRgb(expression.equilibriaColors?.[slot] ?? [221, 0, 0]),
              isHovered: hover.hoveredEquilibriaIndex === slot,
            });
          })}
        {showBoundaryEquilibria &&
          boundary.map((point, index) => {
            const slot = index % colorSlots;
            return this.renderBoundaryEquilibrium(point, index, {
              color: expression.boundaryEquilibriaColors?.[slot] ?? [255, 153, 0],
              isHovered: hover.hoveredBoundaryEquilibriaIndex === slot,
            });
          })}
        {toArrows(regions.at(-1)).map((arrow, index) =>
          this.renderArrow(arrow, `boundary-${index}`, 14, {
            ...stroke,
            stroke: boundaryColor,
            strokeOpacity: undefined,
          }),
        )}
      </g>
    );
  }

  private getPath(points: PlotRegion): string {
    return points
      .map((point, index) => {
        const { x, y } = this.discToView(point);
        return `${index === 0 ? "M" : "L"}${x.toFixed(2)},${y.toFixed(2)}`;
      })
      .join(" ");
  }

  private renderTrajectory(index: number, stroke: CSSProperties): ReactNode {
    const { currentExpression: expression, plotExpressionResponse } = this.props;
    const { arrowStyle = "mid", model, trajectories } = expression;
    const trajectory = trajectories?.[index];
    if (trajectory?.visible === false) return null;
    // Hidden trajectories keep their four regions, so the index counts them too: index 2 starts at
    // region 9.
    const first = 1 + 4 * index;
    const [forward = [], backward = [], , arrows] = plotExpressionResponse.regions.slice(
      first,
      first + 4,
    );
    const isHovered = poincareHoverStore.getState(model.id).hoveredTrajectoryIndex === index;
    const style = {
      ...stroke,
      ...(trajectory?.color && { stroke: toRgb(trajectory.color) }),
      ...(isHovered && { strokeWidth: Number(stroke.strokeWidth ?? 2) + 2 }),
    };
    // The arrow is placed on the drawn paths; if they are too short for that, the first arrow of
    // the answer stands in. "none" has to be caught first, since the placement gives undefined for
    // it as well and the answer's arrow would then appear.
    const arrow =
      arrowStyle === "none"
        ? undefined
        : (trajectoryArrowPlacement(forward, backward, arrowStyle) ?? toArrows(arrows)[0]);
    return (
      <g key={`trajectory-${index}`}>
        {[forward, backward].map((path, part) =>
          path.length > 1 ? (
            <path key={part === 0 ? "forward" : "backward"} d={this.getPath(path)} style={style} />
          ) : null,
        )}
        {arrow && this.renderArrow(arrow, "arrow", 12, style)}
      </g>
    );
  }

  private renderArrow(
    { angle, point }: FlowArrow,
    key: string,
    length: number,
    style: CSSProperties,
  ): ReactNode {
    // A NaN or an infinite number would end up in the path text and spoil it.
    if (![angle, point.x, point.y].every(Number.isFinite)) return null;
    const tip = this.discToView(point);
    // The drawing's y grows downwards, so its angles turn the other way.
    const barb = (spread: number) => {
      // Points back from the tip against the flow. For a flow to the right, angle 0, and length
      // 12, the barbs end about 11.05 left of the tip and 4.67 above and below it.
      const direction = Math.PI - angle + spread;
      const x = tip.x + length * Math.cos(direction);
      return `${x.toFixed(2)},${(tip.y + length * Math.sin(direction)).toFixed(2)}`;
    };
    const d = `M${barb(0.4)} L${tip.x.toFixed(2)},${tip.y.toFixed(2)} L${barb(-0.4)}`;
    return <path key={key} d={d} style={{ ...style, strokeDasharray: undefined, fill: "none" }} />;
  }

  private renderEquilibrium(
    point: Point,
    index: number,
    { color, isHovered }: { readonly color: string; readonly isHovered: boolean },
  ): ReactNode {
    const { x, y } = this.discToView(point);
    return (
      <g key={`equilibrium-${index}`}>
        <circle cx={x} cy={y} r={6} fill="none" stroke={color} strokeWidth={isHovered ? 4 : 2} />
        <circle cx={x} cy={y} r={2} fill={color} stroke="none" />
      </g>
    );
  }

  private renderBoundaryEquilibrium(
    point: Point,
    index: number,
    { color, isHovered }: { readonly color: ColorValue; readonly isHovered: boolean },
  ): ReactNode {
    // A diamond 10 wide and 10 high, which sets these points apart from the circles of the finite
    // ones.
    const { x, y } = this.discToView(point);
    return (
      <path
        key={`boundary-equilibrium-${index}`}
        d={`M${x},${y - 5} L${x + 5},${y} L${x},${y + 5} L${x - 5},${y} Z`}
        fill={toRgb(color)}
        stroke={toRgb(color, 0.78)}
        strokeWidth={isHovered ? 3.5 : 1.5}
      />
    );
  }

  private readonly renderOverlayContent: PlotOverlay["render"] = ({ mousePos }) => {
    const { currentExpression, plotExpressionResponse: answer, styleId } = this.props;
    const center = this.discToView({ x: 0, y: 0 });
    // One point gives both radii: its x lies on the right edge of the disc and its y on the top
    // edge. They differ when the axes have different scales.
    const edge = this.discToView({ x: 1, y: 1 });
    // Undefined while the pointer is elsewhere or too near the rim; then no orbit is previewed.
    const discPos = mousePos && this.viewToDisc(mousePos);
    return (
      <g key="poincare-overlay" pointerEvents="none">
        <ellipse
          cx={center.x}
          cy={center.y}
          rx={Math.abs(edge.x - center.x)}
          ry={Math.abs(edge.y - center.y)}
          fill="rgba(33, 150, 243, 0.08)"
          stroke="#2196f3"
          strokeWidth={2}
          strokeDasharray="5,5"
        />
        {discPos && (
          <OrbitPreviewLoader
            discPos={discPos}
            styleId={styleId}
            pExpr={answer.expStr}
            qExpr={answer.expStr2 ?? ""}
            variables={answer.variables}
            discToView={this.discToView}
            expression={currentExpression}
          />
        )}
      </g>
    );
  };
}

/**
 * 100 steps need 101 points, as the last one meets the first again.
 */
const rim: PlotRegion = Array.from({ length: 101 }, (_, step) => {
  const angle = (2 * Math.PI * step) / 100;
  return { x: Math.cos(angle), y: Math.sin(angle) };
});

/** Arrows come as pairs: their point, and their angle in place of an x. */
const toArrows = (region: PlotRegion = []): readonly FlowArrow[] =>
  region.flatMap((point, index) => {
    // Five points make two arrows: the fifth has no partner to give an angle and is dropped.
    const angle = region[index + 1]?.x;
    return index % 2 === 0 && angle !== undefined ? [{ point, angle }] : [];
  });

/**
 * Green stands in where the style has no stroke colour.
 */
export const getMainColor = ({ style }: PoincareExpression): ColorValue =>
  colorUtils.colorToArr(style?.strokeColor ?? colorUtils.greenArr, colorUtils.greenArr);

/** Without its opacity: lines of one portrait cross all the time. */
function toRgb(color: ColorValue, factor = 1): string {
  const [red, green, blue] = colorUtils.colorToArr(color, colorUtils.greenArr);
  // Rounds down to whole parts: a factor of 0.78 turns 255,153,0 into 198,119,0.
  return `rgb(${[red, green, blue].map((part) => Math.floor(part * factor)).join(",")})`;
}
