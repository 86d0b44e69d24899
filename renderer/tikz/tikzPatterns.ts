import type { FillPattern } from "../diagram/types.ts";
import { rounding } from "../model/geometry/rounding.ts";
import { colorUtils } from "../model/styles/colorUtils.ts";
import { toOptions, toPoints, toTikzColor } from "./tikzOptions.ts";

/** In fractions of a square tile, y upwards. Neighbouring tiles complete what lies on an edge. */
type Mark = readonly [x1: number, y1: number, x2: number, y2: number];

const upright: Mark = [0.5, 0, 0.5, 1];
const level: Mark = [0, 0.5, 1, 0.5];
const rising: Mark = [0, 0, 1, 1];
const falling: Mark = [0, 1, 1, 0];

const marksByKind: Readonly<Record<string, readonly Mark[]>> = {
  VerticalLinesPattern: [upright],
  HorizontalLinesPattern: [level],
  GridPattern: [upright, level],
  NorthEastLinesPattern: [rising],
  NorthWestLinesPattern: [falling],
  CrossHatchPattern: [rising, falling],
  BrickPattern: [[0, 0, 1, 0], level, [0.5, 0.5, 0.5, 1], [0, 0, 0, 0.5]],
  DotsPattern: [],
};

/** The measures of a pattern are options of each fill, so that they can be changed there. */
const patternKeys = `\\tikzset{
pattern size/.store in=\\tvSize,
pattern size = 5pt,
pattern thickness/.store in=\\tvThickness,
pattern thickness = 0.3pt,
pattern radius/.store in=\\tvRadius,
pattern radius = 1pt}`;

interface TikzPattern {
  readonly options: string;
  readonly defs: readonly string[];
}

/** Nothing for a pattern that this version doesn't know. */
export function writePattern(pattern: FillPattern): TikzPattern {
  const { color = "#000", name: kind, radius = 1, size = 8, thickness = 1 } = pattern;
  const marks = Object.hasOwn(marksByKind, kind) ? marksByKind[kind] : undefined;
  if (!marks) return { options: "", defs: [] };
  const [, , , alpha = 1] = colorUtils.colorToArr(color, colorUtils.blackArr);
  // All drawings of a document share it, and LaTeX takes each declaration once only
  const patternName = `tolvane-${kind}${alpha === 1 ? "" : `-${rounding.round2(alpha)}`}`;
  const options = toOptions(
    `pattern=${patternName}`,
    `pattern size=${toPoints(size)}`,
    `pattern thickness=${toPoints(thickness)}`,
    `pattern radius=${toPoints(radius)}`,
    `pattern color=${toTikzColor(color)}`,
  );
  const point = (x: number, y: number) => `\\pgfpoint{${x}*\\tvSize}{${y}*\\tvSize}`;
  const lines = marks.map(
    ([x1, y1, x2, y2]) => `\\pgfpathmoveto{${point(x1, y1)}}\\pgfpathlineto{${point(x2, y2)}}`,
  );
  const dot = `\\pgfpathcircle{${point(0.5, 0.5)}}{\\tvRadius}`;
  // Some viewers draw the pattern with the outline's dashes, or without the opacity of the fill.
  const opacity = alpha === 1 ? "" : `\\pgfsetstrokeopacity{${rounding.round2(alpha)}}`;
  const declaration = `\\ifcsname pgf@pattern@name@${patternName}\\endcsname\\else
\\pgfdeclarepatternformonly[\\tvSize,\\tvThickness,\\tvRadius]{${patternName}}
{\\pgfpoint{-\\tvThickness}{-\\tvThickness}}
{\\pgfpoint{\\tvSize+\\tvThickness}{\\tvSize+\\tvThickness}}
{${point(1, 1)}}
{\\pgfsetdash{}{0pt}${opacity}\\pgfsetlinewidth{\\tvThickness}${lines.join("") || dot}\\pgfusepath{stroke}}
\\fi`;
  return { options, defs: [patternKeys, declaration] };
}
