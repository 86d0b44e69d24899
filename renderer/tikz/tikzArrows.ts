/*
 * Writes a line with its tips as separate TikZ commands. The geometry of shaft and tips comes from
 * the arrow builders of the diagram; here it is only put into TikZ syntax and given its style.
 * Straight and curved lines differ in how their path is built and then share one writer.
 */
import {
  type ArrowInfo,
  type ArrowLook,
  buildBezierArrowInfo,
  buildStraightArrowInfo,
} from "../diagram/arrows/arrowInfo.ts";
import type { ArrowTipInfo } from "../diagram/arrows/arrowTips.ts";
import type { EntityStyle } from "../diagram/types.ts";
import type { CubicBezierData } from "../model/geometry/genericLines.ts";
import { rounding } from "../model/geometry/rounding.ts";
import type { Point } from "../model/records/types.ts";
import { arcTikz, circleTikz, pathsTikz, pointD, pointsTikz } from "./tikzPaths.ts";
import { drawWithD, type TikzPathInfo } from "./tikzStyles.ts";

interface TikzArrow {
  readonly look: ArrowLook;
  readonly style: EntityStyle;
  readonly name: string;
}

export const getStraightArrow = (points: readonly Point[], arrow: TikzArrow) =>
  writeArrow(pointsTikz(points), buildStraightArrowInfo(points, withThickness(arrow)), arrow);

/** For a chain of curves with absolute control points. */
export const getBezierArrow = (cubics: readonly CubicBezierData[], arrow: TikzArrow) =>
  writeArrow(pathsTikz(cubics), buildBezierArrowInfo(cubics, withThickness(arrow)), arrow);

/**
 * The width of the shown style takes precedence, so that the tips are built for the line that is
 * really drawn.
 */
const withThickness = ({ look, style }: TikzArrow): ArrowLook => ({
  ...look,
  thickness: style.thickness,
});

/** The inside of the bare line, the shaft and the tips, as they lie upon each other. */
function writeArrow(
  plainPath: string,
  { bpHeadInfo = [], headInfo, middleInfo = [], pathsInfo, tailInfo }: ArrowInfo,
  { look, name, style }: TikzArrow,
): readonly TikzPathInfo[] {
  // The fill is split off because the shaft may be an open or altered path. The plain line is
  // filled first, without a stroke, and the shaft is drawn over it.
  const { fillColor, ...lineStyle } = style;
  const { lines = [], points = [] } = pathsInfo;
  const shaft = pointsTikz(points) + pathsTikz(lines);
  const tips = [tailInfo, headInfo, ...middleInfo, ...bpHeadInfo];
  return [
    ...(fillColor && fillColor !== "none"
      ? [drawWithD(plainPath, { fillColor, strokeColor: "none" }, name)]
      : []),
    ...(shaft ? [drawWithD(shaft, { ...lineStyle, strokeType: look.shaft }, name)] : []),
    ...tips.flatMap((tip) => (tip ? [fromHeadInfo(tip, style, name)] : [])),
  ];
}

/** In the colour and width of its line. */
function fromHeadInfo(
  { arc, circle, fill, lines = [], p, points = [], rotation, stroke }: ArrowTipInfo,
  { strokeColor = "#000", thickness }: EntityStyle,
  name: string,
): TikzPathInfo {
  // The points of a tip are relative to its own origin. TikZ applies the options in order, so the
  // tip turns about `p` and not about the origin of the picture.
  const place = `[shift={${pointD(p)}},rotate=${rounding.round2(rotation)}]`;
  const outline = [
    pointsTikz(points),
    pathsTikz(lines),
    circle && circleTikz(circle),
    arc && arcTikz(arc),
  ];
  // Only an explicit `false` removes the outline; a tip that doesn't mention `stroke` gets one.
  const style: EntityStyle = {
    strokeColor: stroke === false ? "none" : strokeColor,
    fillColor: fill ? strokeColor : undefined,
    thickness,
    lineCap: "round",
    lineJoin: "round",
  };
  return drawWithD(`${place} ${outline.filter(Boolean).join(" ")}`, style, name);
}
