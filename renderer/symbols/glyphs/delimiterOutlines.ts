// The parentheses, brackets and braces of the families without glyph data. End pieces keep their
// shape, and a straight bar between them takes up the height. Outlines are in units of 1/1000 em.
import { SvgPathCache } from "./SvgPathCache.ts";
import { SvgPathFragments } from "./SvgPathFragments.ts";

interface DelimiterOutline {
  /** Drawn from the top downward; the bottom piece is its mirror image. */
  readonly topPt: SvgPathFragments;
  /** The point of a brace. */
  readonly middlePt?: SvgPathFragments;
  readonly topBracketHeight: number;
  readonly middleBracketHeight?: number;
  readonly topBracketWidth?: number;
  /** Left edge and width of the bar that joins the pieces. */
  readonly lineX: number;
  readonly lineSize: number;
  /** The horizontal scale is divided by it. */
  readonly scaleXRatio: number;
}

type OutlinedShape = "parenthesis" | "bracket" | "brace";
type OutlineSet = Readonly<Record<OutlinedShape, DelimiterOutline>>;

const unitsPerEm = 1000;
const strokeScaleY = 1 / 1.5;

/** The path of a delimiter for a height and a font size in pixels. It is one path, since between two
 * a seam would show wherever they don't meet on a whole pixel. */
export function stretchedDelimiterPath(
  mathFamily: string,
  shape: OutlinedShape,
  side: "left" | "right",
  height: number,
  fontSize: number,
): string {
  const setName = outlineSetName(mathFamily);
  const cacheName = `${setName} ${shape} ${side}`;
  const cache = caches.get(cacheName) ?? new SvgPathCache<string>();
  caches.set(cacheName, cache);
  const known = cache.get(height, fontSize);
  if (known) return known;
  const path = buildPath[shape](outlineSets[setName][shape], side, height, fontSize);
  cache.set(height, fontSize, path);
  return path;
}

const caches = new Map<string, SvgPathCache<string>>();

function outlineSetName(mathFamily: string): keyof typeof outlineSets {
  if (mathFamily === "Sans") return "sans";
  return mathFamily === "LatinModern" || mathFamily === "ThickerLm" ? "latinModern" : "default";
}

const buildPath = {
  parenthesis: stretchedParenthesisPath,
  bracket: stretchedBracketPath,
  brace: stretchedBracePath,
};

type Side = "left" | "right";

/** A height under this is squeezed into the two end pieces. */
function fittedScaleY(natural: number, available: number, pieceHeight: number): number {
  return Math.min(natural, available / pieceHeight);
}

function stretchedParenthesisPath(
  outline: DelimiterOutline,
  side: Side,
  height: number,
  fontSize: number,
): string {
  const { topPt, topBracketHeight, topBracketWidth = 0, scaleXRatio } = outline;
  const margin = fontSize / 10;
  const available = height - 2 * margin;
  const unit = fontSize / unitsPerEm;
  const sx = unit / scaleXRatio;
  const sy = fittedScaleY(unit * strokeScaleY, available, 2 * topBracketHeight);
  const place = mirroring(side, (topBracketWidth + 70) * sx);

  const piece = topPt.scale(sx, sy);
  const top = place(piece, margin).curveScaleX(0.9, 1);
  const bottom = place(piece.flipY(), height - margin).curveScaleX(0.9, 1);
  const length = Math.max(available / sy - 2 * topBracketHeight, 0);
  const joint = place(bar(outline, length).scale(sx, sy), topBracketHeight * sy + margin);
  return closed(top, joint, bottom);
}

function stretchedBracketPath(
  outline: DelimiterOutline,
  side: Side,
  height: number,
  fontSize: number,
): string {
  const { topPt, topBracketHeight } = outline;
  const margin = fontSize / 10;
  const available = height - 2 * margin;
  const sx = fontSize / unitsPerEm;
  const sy = fittedScaleY(sx, available, 2 * topBracketHeight);
  const place = mirroring(side, fontSize / 2.25);

  const piece = topPt.scale(sx, sy);
  // A box too short for two whole corners has no room for a bar
  const length = sy < sx ? 0 : Math.max(available / sy - 2 * topBracketHeight, 0);
  const joint = place(bar(outline, length).scale(sx, sy), topBracketHeight * sy + margin);
  return closed(place(piece, margin), joint, place(piece.flipY(), height - margin));
}

function stretchedBracePath(
  outline: DelimiterOutline,
  side: Side,
  height: number,
  fontSize: number,
): string {
  const { topPt, middlePt = new SvgPathFragments(), topBracketHeight, scaleXRatio } = outline;
  const middleHeight = outline.middleBracketHeight ?? 0;
  const pieces = 2 * topBracketHeight + middleHeight;
  const margin = fontSize / 10;
  const available = height - 2 * margin;
  const unit = fontSize / unitsPerEm;
  const sx = unit / scaleXRatio;
  const sy = fittedScaleY(unit * strokeScaleY, available, pieces);
  const place = mirroring(side, fontSize / 2);

  const piece = topPt.scale(sx, sy);
  const middleTop = height / 2 - (middleHeight * sy) / 2;
  const joint = bar(outline, Math.max((available / sy - pieces) / 2, 0)).scale(sx, sy);
  return closed(
    place(piece, margin),
    place(joint, margin + topBracketHeight * sy),
    place(middlePt.scale(sx, sy), middleTop),
    place(joint, height / 2 + (middleHeight * sy) / 2),
    place(piece.flipY(), height - margin),
  );
}

/** Moves a piece to its height; on the right side also over to the mirrored place. */
function mirroring(side: Side, width: number) {
  return (piece: SvgPathFragments, y: number) =>
    side === "left" ? piece.shift(0, y) : piece.shift(-width, y).flipX();
}

function bar({ lineX, lineSize }: DelimiterOutline, length: number): SvgPathFragments {
  return new SvgPathFragments([`M ${lineX},0`, `v ${length}`, `h ${lineSize}`, `v ${-length}`]);
}

function closed(...pieces: readonly SvgPathFragments[]): string {
  return pieces.map((piece) => `${piece.path()} z`).join("");
}

const parenthesisPathData: DelimiterOutline = {
  topPt: new SvgPathFragments([
    "M 406,0",
    "c 0 -5 -3 -7 -6 -7",
    "c -2 0 -4 1 -6 2",
    "c -183 118 -334 329 -334 829",
    "v 53",
    "h 99",
    "v -53",
    "c 0 -285 46 -620 238 -799",
    "c 8.80746 -8.21112 9 -17 9 -25",
  ]),
  topBracketHeight: 877,
  topBracketWidth: 449,
  lineX: 93,
  lineSize: 99,
  scaleXRatio: 1.1,
};

const outlineSets = {
  default: {
    parenthesis: parenthesisPathData,
    bracket: bracketOutline(66, 44),
    brace: braceOutline(76, 26),
  },
  latinModern: {
    parenthesis: parenthesisOutline(66, 20),
    bracket: bracketOutline(44, 44),
    brace: braceOutline(54, 22),
  },
  sans: {
    parenthesis: parenthesisOutline(88, 84),
    bracket: bracketOutline(80, 70),
    brace: braceOutline(74, 72),
  },
} satisfies Record<string, OutlineSet>;

/** A stroke that is `stem` wide at the bar and thins to `tip` at the end. */
function parenthesisOutline(stem: number, tip: number): DelimiterOutline {
  // Curves are drawn at 0.9 of their width, so they start that much farther out
  const [tipX, barX] = [390, 100];
  const outward = (tipX - barX) / 0.9;
  const inward = (tipX - barX - stem) / 0.9;
  return {
    topPt: new SvgPathFragments([
      `M ${tipX},0`,
      `c ${-0.55 * outward} 190 ${-outward} 440 ${-outward} 800`,
      "v 40",
      `h ${stem}`,
      "v -40",
      `c 0 -340 ${0.42 * inward} ${-590 + tip / 2} ${inward} ${-800 + tip}`,
    ]),
    topBracketHeight: 840,
    topBracketWidth: 420,
    lineX: barX,
    lineSize: stem,
    scaleXRatio: 1.1,
  };
}

function bracketOutline(stem: number, arm: number): DelimiterOutline {
  const [left, right, height] = [130, 370, 200];
  return {
    topPt: new SvgPathFragments([
      `M ${right},0`,
      `h ${left - right}`,
      `v ${height}`,
      `h ${stem}`,
      `v ${arm - height}`,
      `h ${right - left - stem}`,
    ]),
    topBracketHeight: height,
    lineX: left,
    lineSize: stem,
    scaleXRatio: 1,
  };
}

function braceOutline(stem: number, tip: number): DelimiterOutline {
  const [endX, pointX] = [430, 50];
  const left = 240 - stem / 2;
  const [toEnd, toPoint] = [endX - left, left - pointX];
  return {
    topPt: new SvgPathFragments([
      `M ${endX},0`,
      `c ${-0.65 * toEnd} 20 ${-toEnd} 110 ${-toEnd} 280`,
      "v 70",
      `h ${stem}`,
      "v -70",
      `c 0 -130 ${0.3 * (toEnd - stem)} ${tip - 225} ${toEnd - stem} ${tip - 280}`,
    ]),
    middlePt: new SvgPathFragments([
      `M ${left},0`,
      "v 50",
      `c 0 140 ${-0.35 * toPoint} 215 ${-toPoint} ${250 - tip / 2}`,
      `v ${tip}`,
      `c ${0.65 * toPoint} ${35 - tip / 2} ${toPoint} 110 ${toPoint} ${250 - tip / 2}`,
      "v 50",
      `h ${stem}`,
      "v -50",
      `c 0 -140 ${-0.4 * (toPoint + stem)} -215 ${-0.75 * (toPoint + stem)} -250`,
      `c ${0.35 * (toPoint + stem)} -35 ${0.75 * (toPoint + stem)} -110 ${0.75 * (toPoint + stem)} -250`,
      "v -50",
    ]),
    topBracketHeight: 350,
    middleBracketHeight: 600,
    lineX: left,
    lineSize: stem,
    scaleXRatio: 1,
  };
}
