/*
 * Draws what the pointer shows over a Poincaré disc: the orbit through that point, its arrow and
 * the coordinates. Each call hands the formulas to a shared engine, asks it for the orbit, and
 * maps the points from the disc to the view while writing the SVG paths.
 */
import type { ReactNode } from "react";
import { phasePlane } from "../../../workers/plot/phasePlane.ts";
import type { Point } from "../../model/records/types.ts";
import { type FlowArrow, trajectoryArrowPlacement } from "../poincare/trajectoryArrowPlacement.ts";
import type { PoincareExpression } from "../types.ts";
import type { PlotRegion, PlotScope } from "../worker/types.ts";
import { OrbitPreviewEngine } from "./OrbitPreviewEngine.ts";

export interface OrbitPreviewInput {
  /** The point of the disc under the pointer. */
  readonly discPos: Point;
  readonly styleId: string;
  readonly pExpr: string;
  readonly qExpr: string;
  readonly variables: PlotScope;
  readonly discToView: (point: Point) => Point;
  readonly expression: PoincareExpression;
}

const color = "#2196f3";
const barbLength = 8;
const barbAngle = 0.4;

/**
 * Shared by all previews, so compiled formulas and computed orbits outlast a single render.
 * Formulas or variables that differ from the last ones empty its store.
 */
const engine = new OrbitPreviewEngine();

/** The orbit that a click at this point would add, and the point's coordinates. */
export function compileAndRenderOrbitPreview(input: OrbitPreviewInput): ReactNode {
  const { discPos, discToView, expression, pExpr, qExpr, styleId, variables } = input;
  // Must come before `computeOrbit`, which uses the field compiled last. With unchanged formulas
  // it returns at once, so calling it for each pointer position costs little.
  engine.compile(pExpr, qExpr, variables);
  const settings = phasePlane.readSettings(expression);
  // Both halves are empty near the rim and after a failure; their paths are then empty strings,
  // while the point and its coordinates are still drawn.
  const { forward, backward } = engine.computeOrbit(discPos, settings);
  const arrow = trajectoryArrowPlacement(forward, backward, settings.arrowStyle);
  const center = discToView({ x: 0, y: 0 });
  const pointer = discToView(discPos);
  // Ids hold for the whole page, so the style id keeps the clip path of one plot apart from that
  // of another.
  const clipId = `disc-clip-${styleId}`;
  return (
    <g pointerEvents="none">
      <clipPath id={clipId}>
        <circle cx={center.x} cy={center.y} r={discToView({ x: 1, y: 0 }).x - center.x} />
      </clipPath>
      <g fill="none" stroke={color} strokeWidth={2} opacity={0.8}>
        <g clipPath={`url(#${clipId})`}>
          <path d={writePath(forward, discToView)} />
          <path d={writePath(backward, discToView)} />
        </g>
        {arrow && <path d={writeArrow(arrow, discToView)} />}
      </g>
      <g fontFamily="monospace" fontSize={11} fill="#333">
        <rect
          {...{ x: 12, y: 12, width: 82, height: 34, rx: 3 }}
          fill="rgba(255, 255, 255, 0.95)"
          stroke={color}
        />
        <text x={18} y={27} xmlSpace="preserve">{`x: ${writeCoordinate(discPos.x)}`}</text>
        <text x={18} y={40} xmlSpace="preserve">{`y: ${writeCoordinate(discPos.y)}`}</text>
      </g>
      <circle cx={pointer.x} cy={pointer.y} r={4} fill={color} />
    </g>
  );
}

type ToView = OrbitPreviewInput["discToView"];

const writePoint = ({ x, y }: Point) => `${x.toFixed(2)},${y.toFixed(2)}`;

const writePath = (path: PlotRegion, discToView: ToView): string =>
  path
    .map((point, index) => `${index === 0 ? "M" : "L"}${writePoint(discToView(point))}`)
    .join(" ");

/** The disc's y axis points up, that of the view down. */
function writeArrow({ angle, point }: FlowArrow, discToView: ToView): string {
  const tip = discToView(point);
  const [left, right] = [barbAngle, -barbAngle].map((turn) => {
    // Negating the angle flips it to the view's downward y axis, and π turns it back along the
    // orbit. For an angle of 0 the barbs point to π ± 0.4, so they end about 7.4 to the left of
    // the tip and 3.1 above and below it.
    const direction = Math.PI - angle + turn;
    const x = tip.x + barbLength * Math.cos(direction);
    return writePoint({ x, y: tip.y + barbLength * Math.sin(direction) });
  });
  return `M${left} L${writePoint(tip)} L${right}`;
}

/** A blank in the place of the minus sign keeps the two lines aligned. */
const writeCoordinate = (value: number) => `${value < 0 ? "" : " "}${value.toFixed(3)}`;
