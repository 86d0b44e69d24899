/*
 * Draws one arrow as a stack of SVG elements inside a group that takes the mouse and touch events.
 * Quadratic curves become cubic ones first, so that only points and cubics have to be handled from
 * there on. The arrowInfo builders work out the shaft and the tips, and the style of the line is
 * then applied to both. Each tip is drawn in coordinates of its own and moved into place by a
 * transform.
 */
import type { CSSProperties, MouseEvent, ReactNode, TouchEvent } from "react";
import type { CubicBezierData, QuadraticBezierData } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { TransformChain } from "../../model/geometry/TransformChain.ts";
import type { Point } from "../../model/records/types.ts";
import { type ArrowLook, buildBezierArrowInfo, buildStraightArrowInfo } from "./arrowInfo.ts";
import type { ArrowTipInfo } from "./arrowTips.ts";
import { ControlPointGuides } from "./ControlPointGuides.tsx";
import "../entities/entities.css";
import { entityStyles } from "../entities/entityStyles.tsx";
import { selectionHighlight } from "../entities/selectionHighlight.ts";
import { svgPathData } from "../paths/svgPathData.ts";
import type { HtmlStyleInfo, SelectionFlags } from "../types.ts";

/**
 * Straight data is one list of vertices for the whole line; the two other kinds hold one entry for
 * each curve.
 */
export type ArrowPathData =
  | { readonly type: "straight"; readonly data: readonly Point[] }
  | { readonly type: "quadratic"; readonly data: readonly QuadraticBezierData[] }
  | { readonly type: "cubic"; readonly data: readonly CubicBezierData[] };

interface ArrowPathLook extends Omit<ArrowLook, "angleBy">, SelectionFlags {
  /** The entity's `angleBy`. */
  readonly headAngleByDistance?: number | undefined;
  readonly htmlStyleInfo: HtmlStyleInfo;
  readonly className?: string | undefined;
  readonly noControlPointGuideLine?: boolean | undefined;
  readonly onMouseDown?: ((event: MouseEvent | TouchEvent) => void) | undefined;
  readonly onDoubleClick?: ((event: MouseEvent) => void) | undefined;
}

export type ArrowPathProps = ArrowPathData & ArrowPathLook;

/** Draws a line or an arrow, and around it the invisible stroke that a pointer can hit. */
export function ArrowPath(props: ArrowPathProps): ReactNode {
  const { thickness = 1, shaft, onMouseDown, htmlStyleInfo } = props;
  // The builders read the distance as angleBy, so it gets that name back here.
  const look: ArrowLook = { ...props, angleBy: props.headAngleByDistance };
  const cubics = toCubics(props);
  const points = props.type === "straight" ? props.data : [];
  const info = cubics ? buildBezierArrowInfo(cubics, look) : buildStraightArrowInfo(points, look);

  const { style, defs } = htmlStyleInfo;
  // Follows the whole course of the line, without waves, gaps or room for the tips, so the pointer
  // can hit it and the fill can cover it from end to end.
  const plainPath = cubics ? svgPathData.pathsD(cubics) : svgPathData.getLineD(points);
  // An end without a tip stays in the list as null, so the middle tips begin at index 2 whether or
  // not the line has a head and a tail. The index is their key.
  const tips = [
    info.tailInfo,
    info.headInfo,
    ...(info.middleInfo ?? []),
    ...(info.bpHeadInfo ?? []),
  ];
  return (
    <g
      className={props.className}
      onMouseDown={onMouseDown}
      onTouchStart={onMouseDown}
      onDoubleClick={props.onDoubleClick}
    >
      {defs}
      {props.isSelected && cubics && !props.noControlPointGuideLine && (
        <ControlPointGuides cubics={cubics} />
      )}
      <path
        className="transparent no-print"
        d={plainPath}
        style={selectionHighlight.getSelectionStyle(props, thickness)}
      />
      {/* A wave or a double line would fill only what lies between its own strokes. */}
      {entityStyles.hasFillColor(style) && (
        <path d={plainPath} style={{ ...style, stroke: "none" }} />
      )}
      <path
        className="real"
        d={svgPathData.pathsInfoD(info.pathsInfo)}
        style={{
          ...style,
          fill: "none",
          strokeDasharray: entityStyles.getStrokeDasharrayFromStrokeType(shaft, thickness),
        }}
      />
      {tips.map(
        (tip, index) =>
          // biome-ignore lint/suspicious/noArrayIndexKey: tips have a place and nothing else
          tip && <ArrowTip key={index} tip={tip} style={style} />,
      )}
    </g>
  );
}

/**
 * Undefined for a straight line, which is what sends ArrowPath to its branch for points. Type and
 * data are destructured together in the parameter, so that testing the one narrows the other.
 */
function toCubics({ type, data }: ArrowPathData): readonly CubicBezierData[] | undefined {
  if (type === "straight") return undefined;
  return type === "cubic" ? data : data.map(geometry.quadraticToCubic);
}

/** In the colour and width of its line. */
export function ArrowTip({
  tip,
  style,
}: {
  readonly tip: ArrowTipInfo;
  readonly style: CSSProperties;
}): ReactNode {
  const { p, rotation, points, lines, circle, arc } = tip;
  // The fill of the line plays no part in a tip: a filled tip takes the colour and opacity of the
  // stroke.
  const { stroke, strokeOpacity, strokeWidth = 1 } = style;
  // Only an explicit false removes the outline; a tip that says nothing about it has one.
  const hasStroke = tip.stroke !== false;
  return (
    <g
      transform={new TransformChain().translate(p.x, p.y).rotate(rotation).toSVG()}
      style={{
        stroke: hasStroke ? stroke : "none",
        strokeOpacity: hasStroke ? strokeOpacity : undefined,
        strokeWidth,
        strokeLinecap: "round",
        strokeLinejoin: "round",
        fill: tip.fill ? stroke : "none",
        fillOpacity: tip.fill ? strokeOpacity : undefined,
      }}
    >
      {points && <path d={svgPathData.getLineD(points)} />}
      {lines && <path d={svgPathData.pathsD(lines)} />}
      {circle && <circle cx={circle.cp.x} cy={circle.cp.y} r={circle.r} />}
      {arc && (
        <path
          d={`M${arc.p1.x},${arc.p1.y} A ${arc.rx},${arc.ry} ${arc.xRotation} 0,0 ${arc.p2.x},${arc.p2.y}`}
        />
      )}
    </g>
  );
}
