/*
 * Turns the sampled regions of one plot expression into SVG, choosing the drawing by the
 * expression's type. Domain coordinates pass through plotDomainMapper with the container's
 * settings, and the styles come from regionStyles. Curves, bands and fields each end up as a path,
 * while single points and vectors become separate elements. An inequality needs two paths, a
 * closed one for the fill and an open one for the curve. Nothing is kept between calls, so the
 * output depends on the props alone.
 */
import type { CSSProperties, ReactNode } from "react";
import { ArrowPath } from "../diagram/arrows/ArrowPath.tsx";
import { geometry } from "../model/geometry/geometry.ts";
import type { Point } from "../model/records/types.ts";
import { plotDomainMapper } from "./plotDomainMapper.ts";
import { PoincareDiscView } from "./poincare/PoincareDiscView.tsx";
import { pointMarkerDrawer } from "./pointMarkerDrawer.tsx";
import { getFillStyle, getStrokeStyle, type RegionRendererProps } from "./regionStyles.ts";
import type { CurveExpression, PlotExpression, VectorExpression } from "./types.ts";
import type { MathPlotSettings, PlotDomain, PlotRegion } from "./worker/types.ts";

/** Draws what the worker has found of an expression. */
export function renderRegions(props: RegionRendererProps): ReactNode {
  const { expression, regions } = props.plotExpressionResponse;
  const settings = props.containerSettings;
  const key = expression.model.id;
  switch (expression.type) {
    // An expression without a type is a plain curve. A missing comparison counts as "=", so it
    // gives a line, and any other comparison gives an area.
    case undefined: {
      const { comparison = "=", switchXToY } = expression;
      if (comparison === "=") {
        return <Line key={key} {...{ expression, regions, settings, isByY: switchXToY }} />;
      }
      return <InequalityArea key={key} {...{ expression, regions, settings }} />;
    }
    case "parametric":
    case "implicit":
      return <Line key={key} {...{ expression, regions, settings }} />;
    // The region is closed here, unlike that of a line, because the band between its bounds has to
    // be filled.
    case "bounded-inequality":
      return (
        <path
          key={key}
          d={getPath(regions, settings, expression.switchXToY, true)}
          style={getBandStyle(expression)}
        />
      );
    // The same samples are either joined to one polyline or drawn as separate markers, depending
    // on pType alone.
    case "point-list":
      return expression.style?.pType === "line" ? (
        <path
          key={key}
          d={plotDomainMapper.polylineToSvg(regions, settings)}
          style={{ ...getStrokeStyle(expression), fill: "none" }}
        />
      ) : (
        <Points key={key} {...{ expression, regions, settings }} />
      );
    case "vector":
      return <Vectors key={key} {...{ expression, regions, settings }} />;
    case "vector-field":
      return (
        <path
          key={key}
          d={getFieldPath(regions, settings)}
          style={{ ...getStrokeStyle(expression), fill: "none" }}
        />
      );
    case "poincare-disc":
      return <PoincareDiscView key={key} {...props} currentExpression={expression} />;
    default:
      return null;
  }
}

/**
 * The generic parameter lets a renderer ask for a narrower expression when it reads fields that
 * others lack, as InequalityArea does with comparison.
 */
interface Sampled<Expression extends PlotExpression = PlotExpression> {
  readonly expression: Expression;
  readonly regions: readonly PlotRegion[];
  readonly settings: MathPlotSettings;
}

const getPath = (
  regions: readonly PlotRegion[],
  settings: MathPlotSettings,
  isByY: boolean | undefined,
  isClosed = false,
): string =>
  isByY
    ? plotDomainMapper.regionToSvgByY(regions, settings, isClosed)
    : plotDomainMapper.regionToSvg(regions, settings, isClosed);

/**
 * An SVG path is filled black unless told otherwise, hence the explicit "none" for an open curve.
 */
const Line = ({
  expression,
  isByY,
  regions,
  settings,
}: Sampled & { readonly isByY?: boolean | undefined }): ReactNode => (
  <path
    d={getPath(regions, settings, isByY)}
    style={{ ...getStrokeStyle(expression), fill: "none" }}
  />
);

/** The outline of a band is never dashed: it would be at its cut ends, too. */
function getBandStyle(expression: PlotExpression): CSSProperties {
  // The properties are picked one by one, so a new style property reaches a band only when it is
  // added here.
  const { fill, fillOpacity, stroke, strokeOpacity, strokeWidth } = getFillStyle(expression);
  return { fill, fillOpacity, stroke, strokeOpacity, strokeWidth };
}

// Inequalities

function InequalityArea({ expression, regions, settings }: Sampled<CurveExpression>): ReactNode {
  const { comparison, switchXToY } = expression;
  // The range is taken from the axis that shows the curve's value. In a switched expression a
  // sample's y lies on the x axis, so closeRegion still works on y but is given the x domain.
  const { xDomain, yDomain } = settings.domain;
  const close =
    comparison === ">" || comparison === "≥" ? closePointForGreater : closePointForLesser;
  // The closed copies serve the fill only. The outline is drawn from the original regions, or the
  // added edges would be stroked too.
  const closed = regions.map((region) => close(region, switchXToY ? xDomain : yDomain));
  const style = getFillStyle(expression);
  return (
    <g>
      <path
        d={getPath(closed, settings, switchXToY, true)}
        style={{ fill: style.fill, fillOpacity: style.fillOpacity, stroke: "none" }}
      />
      <path d={getPath(regions, settings, switchXToY)} style={{ ...style, fill: "none" }} />
    </g>
  );
}

/** The area above a curve ends beyond the visible range. */
const closePointForGreater = (region: PlotRegion, range: PlotDomain): PlotRegion =>
  closeRegion(region, (first, last) => Math.max(first, last, range.to) + 1);

/**
 * With end values 2 and 3 and a range from -5 the edge lies at -6: one unit beyond the lowest of
 * the three, so the fill's border stays out of sight.
 */
const closePointForLesser = (region: PlotRegion, range: PlotDomain): PlotRegion =>
  closeRegion(region, (first, last) => Math.min(first, last, range.from) - 1);

function closeRegion(
  region: PlotRegion,
  getEdge: (first: number, last: number) => number,
): PlotRegion {
  // One point is put before the first sample and one after the last, both at the edge's height.
  // The samples (0, 1) and (2, 3) with the edge 11 become (0, 11), (0, 1), (2, 3), (2, 11), and
  // closing the path then runs along the edge.
  const [first] = region;
  const last = region.at(-1);
  // A single sample encloses no area, and an empty region has no ends to extend; both are returned
  // as they are.
  if (!first || !last || region.length < 2) return region;
  const y = getEdge(first.y, last.y);
  return [{ x: first.x, y }, ...region, { x: last.x, y }];
}

// Points and vectors

function Points({ expression, regions, settings }: Sampled): ReactNode {
  const style = getFillStyle(expression);
  // The markers come from the first region only; without one the group stays empty.
  const { pSize = 6, pType = "o" } = expression.style ?? {};
  return (
    <g>
      {regions[0]?.map((point, index) =>
        pointMarkerDrawer.draw(
          plotDomainMapper.drawPoint(point, settings),
          pSize,
          pType,
          String(index),
          style,
        ),
      )}
    </g>
  );
}

function Vectors({ expression, regions, settings }: Sampled<VectorExpression>): ReactNode {
  // The first region is a flat list in which two neighbouring points make one vector: points 0 and
  // 1, then 2 and 3.
  const points = regions[0]?.map((point) => plotDomainMapper.drawVertex(point, settings)) ?? [];
  const { head = "no", style, tail = "no" } = expression;
  const htmlStyleInfo = { style: getStrokeStyle(expression) };
  return (
    <g>
      {points.map((to, index) => {
        const from = points[index - 1];
        // Even indexes are starting points and draw nothing themselves. Four points give arrows at
        // the indexes 1 and 3, and a start left without an end is skipped.
        if (index % 2 === 0 || !from) return null;
        return (
          <ArrowPath
            // biome-ignore lint/suspicious/noArrayIndexKey: vectors have a place and nothing else
            key={index}
            type="straight"
            data={[from, to]}
            head={head}
            tail={tail}
            shaft={style?.strokeType ?? "-"}
            thickness={style?.thickness ?? 1}
            className="vector-plot"
            htmlStyleInfo={htmlStyleInfo}
          />
        );
      })}
    </g>
  );
}

/**
 * Measured in view units, so heads keep their size when the plot is zoomed.
 */
const barbLength = 6;
const barbAngle = 35;

/** All arrows of a field in one path: there may be thousands. */
function getFieldPath(
  [places, vectors]: readonly PlotRegion[],
  settings: MathPlotSettings,
): string {
  // The first region holds the places and the second the vectors, matched by index. The two scales
  // may differ, so each component is stretched by its own axis.
  const { x: scaleX, y: scaleY } = settings.domainToViewScale;
  const write = ({ x, y }: Point) => `${x.toFixed(2)},${y.toFixed(2)}`;
  const arrows = places?.map((place, index) => {
    const vector = vectors?.[index];
    if (!vector) return "";
    const base = plotDomainMapper.drawPoint(place, settings);
    // SVG's y axis points down, so the vector's y is subtracted. From the base (100, 100) the
    // vector (1, 2) at a scale of 20 leads to (120, 60).
    const tip = { x: base.x + vector.x * scaleX, y: base.y - vector.y * scaleY };
    const angle = geometry.angleFrom2Points360P(base, tip);
    // Where there is next to no flow, a full head would show one.
    const length = Math.min(barbLength, geometry.distance2Points(base, tip));
    // This point lies on the shaft of an arrow that points right. Turning it about the tip by the
    // arrow's own angle, plus and minus barbAngle, gives the ends of the two barbs.
    const behind = { x: tip.x - length, y: tip.y };
    const [left, right] = [angle + barbAngle, angle - barbAngle].map((turn) =>
      write(geometry.pointRotate(behind, tip, turn)),
    );
    // The shaft comes first, then the head as one stroke from barb to tip to barb, which gives the
    // tip a proper line join.
    return `M${write(base)} L${write(tip)} M${right}  L${write(tip)} L${left}`;
  });
  return arrows?.join(" ") ?? "";
}
