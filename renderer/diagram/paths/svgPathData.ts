import type { GenericLine, PathSegment } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import type { ArrowShaftInfo } from "../arrows/arrowShafts.ts";

const at = ({ x, y }: Point): string => `${geometry.round2(x)},${geometry.round2(y)}`;

/** Outlines as the data of an SVG path. */
export const svgPathData = {
  /** One path; a line that doesn't begin where the one before it ended starts a new part. */
  pathsD(lines: readonly GenericLine[]): string {
    let start: Point | undefined;
    let end: Point | undefined;
    let data = "";
    // A closed part gets a proper corner where it began.
    const close = () => {
      if (start && end && geometry.pointEquals(start, end)) data += " Z";
    };
    for (const segment of lines.flatMap(toSegments)) {
      if (!end || !geometry.pointEquals(end, segment.p1)) {
        close();
        start = segment.p1;
        data += ` M${at(start)}`;
      }
      data += getCommand(segment);
      end = segment.p2;
    }
    close();
    return data.trimStart();
  },

  getLineD: (points: readonly Point[]): string =>
    svgPathData.pathsD(geometry.pointsToLines(points)),

  pathsInfoD: ({ points, lines }: ArrowShaftInfo): string =>
    [points && svgPathData.getLineD(points), lines && svgPathData.pathsD(lines)]
      .filter(Boolean)
      .join(" "),
};

const toSegments = (line: GenericLine): readonly PathSegment[] =>
  geometry.isEllipseData(line) ? geometry.ellipseQuarters(line) : [line];

function getCommand(segment: PathSegment): string {
  if (geometry.isLineData(segment)) return ` L${at(segment.p2)}`;
  return geometry.isCubicBezierData(segment)
    ? ` C${at(segment.cp)} ${at(segment.cp2)} ${at(segment.p2)}`
    : ` Q${at(segment.cp)} ${at(segment.p2)}`;
}
