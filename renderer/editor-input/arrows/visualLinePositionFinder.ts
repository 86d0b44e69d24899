// The caret position that is drawn next to the current one on the left or on the right. In mixed
// text that may be any position of the line, so that all are tried, the likeliest first.
import {
  type CharTuple,
  type WalkDirection,
  walkAround,
} from "../../editor-view/caret/charPositionSearch.ts";
import { closestVLineResolver } from "../../editor-view/caret/closestVLineResolver.ts";
import {
  horizontalCursorInference,
  type VLineExtended,
} from "../../editor-view/caret/horizontalCursorInference.ts";
import {
  lineDirectionSides,
  type Side,
  type VLine,
} from "../../editor-view/caret/lineDirectionSides.ts";
import {
  type IVLine,
  type VCursor,
  visualCursorBuilder,
} from "../../editor-view/caret/visualCursorBuilder.ts";
import type { VisualLine } from "../../editor-view/caret/visualLineExtractor.ts";
import type { ZoomPos, ZoomRect } from "../../editor-view/types.ts";
import type { LineLayout } from "./lineLayout.ts";

type Rows = readonly VisualLine[];

const { inferVLineExtended, matchWithExtendedVLine, matchWithExtendedVLinesWithRect } =
  horizontalCursorInference;
const { positionOposite, vlineFromRect } = lineDirectionSides;

/**
 * A candidate is accepted when it touches the current caret across one character, or when it is
 * drawn where the caret is predicted to land. Either way it must also lie ahead. If no candidate
 * passes, the nearest place ahead is taken.
 */
export const visualLinePositionFinder = {
  /** Nothing when the line has no further place on that side. */
  findByDirection(
    layout: LineLayout,
    start: number,
    direction: WalkDirection,
    side: Side,
    pos: ZoomPos,
  ): number | undefined {
    const { rows } = layout;
    const current = layout.positionAt(start).ivline;
    // Everything is compared by drawn lines and not by index, because neighbouring indexes can be
    // far apart where text directions meet.
    const currentLines = extractVLineExtended(rows, current, pos);
    const predictedLines = predictNextPosition(layout, current, side, pos);
    const isPredicted = (vline: VLine) =>
      predictedLines.some((line) => matchWithExtendedVLine(rows, vline, line));

    const isNext = (index: number): boolean => {
      const { ivline, tuple } = layout.positionAt(index);
      const match = findMatch(rows, tuple, currentLines);
      // Moving right, the character must lie to the right of the caret and touch it with its left
      // edge: that is the character to be crossed.
      if (match?.rectSide === side && match.vlineSide === positionOposite(side)) {
        const isPlain = ivline.type !== "change-direction" && ivline.type !== "left-overlaped";
        // A position between two directions can be drawn at two places. It counts only if its main
        // cursor belongs to the crossed character; otherwise the prediction below decides.
        if (isPlain || ivline.vcursor.attachedRect === match.rect) return true;
      }
      const { vcursor } = ivline;
      if (ivline.type !== "line-wrap" || vcursor.edgeWrapVLine) return isPredicted(vcursor.vline);
      // A wrap without an edge line has one place at the end of a row and one at the start of
      // another, so the one closer to the point stands for it.
      return isPredicted(closerOf(vcursor, ivline.altVCursor, pos, rows).vline);
    };
    const isAhead = createAheadTest(layout, start, side, pos);
    // A line of 5 characters has 6 caret positions, 0 to 5, hence the + 1.
    for (const index of walkAround(layout.chars.total + 1, start, direction)) {
      if (index !== start && isNext(index) && isAhead(index)) return index;
    }
    return findNearestAhead(layout, start, side, pos);
  },
};

interface DrawnPlace {
  readonly row: number;
  readonly left: number;
}

/**
 * The row number and x at which a position is drawn, with positions that have two places resolved
 * by the point. Row numbers index the layout's rows, so they can be compared with each other.
 */
function findPlace({ rows, positionAt }: LineLayout, index: number, pos: ZoomPos): DrawnPlace {
  const { vline } = closestVLineResolver.resolveMainPlace(positionAt(index).ivline, pos, rows);
  const row = horizontalCursorInference.findWLine(rows, vline);
  return { row: rows.indexOf(row as VisualLine), left: vline.left };
}

/** Whether the caret really gets on: without that, mixed text that wraps could hold it in a circle
 * of positions. */
function createAheadTest(layout: LineLayout, start: number, side: Side, pos: ZoomPos) {
  const current = findPlace(layout, start, pos);
  const rowStep = side === lineDirectionSides.lineDirToSide(layout.chars.lineDir) ? -1 : 1;
  const sign = side === "right" ? 1 : -1;
  return (index: number): boolean => {
    const { left, row } = findPlace(layout, index, pos);
    // Within a row the caret must move by more than 0.5, so that rounding does not pass for
    // progress: going left from 100, 99.7 is refused and 99 accepted. In another row x says
    // nothing, and only the order of the rows counts.
    return row === current.row
      ? (left - current.left) * sign > 0.5
      : (row - current.row) * rowStep > 0;
  };
}

/** The first place ahead, found by comparing all of them. */
function findNearestAhead(
  layout: LineLayout,
  start: number,
  side: Side,
  pos: ZoomPos,
): number | undefined {
  const isAhead = createAheadTest(layout, start, side, pos);
  const currentRow = findPlace(layout, start, pos).row;
  let nearest: (DrawnPlace & { readonly index: number }) | undefined;
  for (let index = 0; index <= layout.chars.total; index++) {
    if (!isAhead(index)) continue;
    const place = findPlace(layout, index, pos);
    const rows = Math.abs(place.row - currentRow);
    const nearestRows = nearest ? Math.abs(nearest.row - currentRow) : Number.POSITIVE_INFINITY;
    // The nearer row wins, and within a row the place met first on the way. Moving right from 100
    // with places at 130 and 110, the smaller x, 110, is kept; moving left, the larger one.
    const isBefore = nearest && (side === "right") === place.left < nearest.left;
    if (rows < nearestRows || (rows === nearestRows && isBefore)) nearest = { ...place, index };
  }
  return nearest?.index;
}

interface Match {
  readonly rect: ZoomRect;
  /** The edge of the rectangle that stands at the caret. */
  readonly vlineSide: Side;
  /** The side of the caret on which the rectangle lies. */
  readonly rectSide: Side;
}

/** A character beside the position that touches the current caret. */
function findMatch(
  rows: Rows,
  tuple: CharTuple,
  currentLines: readonly VLineExtended[],
): Match | undefined {
  // The first rectangle that touches wins, so the order in which getRects lists them matters.
  for (const rect of getRects(tuple)) {
    const found = matchWithExtendedVLinesWithRect(rows, rect, currentLines);
    if (found) return { rect, vlineSide: found[0], rectSide: found[2] };
  }
  return undefined;
}

function getRects(tuple: CharTuple): readonly ZoomRect[] {
  switch (tuple.type) {
    case "empty-line":
    case "out-of-range":
      return [];
    case "begin-line":
    case "end-line":
      // At either end of a line there is a character on one side only, and just the last of its
      // rectangles is tested.
      return tuple.iRange.rects.slice(-1);
    default:
      // Between two characters, either of them may be the one that is crossed.
      return [tuple.firstIRange.rects[0], tuple.secondIRange.rects[0]];
  }
}

function extractVLineExtended(rows: Rows, ivline: IVLine, pos: ZoomPos): VLineExtended[] {
  // A cursor at a wrap may carry a second line at the edge of the other row; both count as the
  // current caret.
  return findCurrentCursors(rows, ivline, pos).flatMap(({ edgeWrapVLine, vline }) =>
    [vline, edgeWrapVLine].flatMap((line) => (line ? [inferVLineExtended(rows, line)] : [])),
  );
}

function findCurrentCursors(rows: Rows, ivline: IVLine, pos: ZoomPos): readonly VCursor[] {
  const { vcursor } = ivline;
  const altVCursor = "altVCursor" in ivline ? ivline.altVCursor : undefined;
  if (!altVCursor || ivline.type === "left-overlaped") return [vcursor];
  return ivline.type === "line-wrap" && !vcursor.edgeWrapVLine
    ? [closerOf(vcursor, altVCursor, pos, rows)]
    : [vcursor, altVCursor];
}

/** Where the caret will stand if the character on that side is crossed. */
function predictNextPosition(
  { chars, rows }: LineLayout,
  ivline: IVLine,
  side: Side,
  pos: ZoomPos,
): VLineExtended[] {
  // Without a character to cross there is no prediction, and only the touch test or the search by
  // distance can find a place.
  const rect = findCrossedRect(ivline, side, pos, rows);
  if (!rect) return [];
  // Crossing ends at the far edge: a rectangle from 10 to 18 crossed to the right puts the caret
  // at 18. If that edge faces another row, the place there is predicted too.
  const vline = vlineFromRect(rect, side);
  const facing = visualCursorBuilder.findEdgeVLine(rows, chars.lineDir, vline);
  return [vline, ...(facing ? [facing] : [])].map((line) => inferVLineExtended(rows, line));
}

function findCrossedRect(
  ivline: IVLine,
  side: Side,
  pos: ZoomPos,
  rows: Rows,
): ZoomRect | undefined {
  const { vcursor } = ivline;
  if (ivline.type === "line-wrap" && !vcursor.edgeWrapVLine) {
    const closer = closerOf(vcursor, ivline.altVCursor, pos, rows);
    // The caret already stands on the edge of its character that faces the side of travel, so that
    // character is not in the way.
    return closer.vlineSide === side ? undefined : closer.attachedRect;
  }
  // A caret on the left edge of its character crosses it when moving right. If it is on the far
  // edge already, the character of the alternative cursor is crossed, if there is one.
  if (vcursor.vlineSide !== side) return vcursor.attachedRect;
  return "altVCursor" in ivline ? ivline.altVCursor?.attachedRect : undefined;
}

function closerOf(a: VCursor, b: VCursor, pos: ZoomPos, rows: Rows): VCursor {
  const { resolveClosestVLineFrom2VLines } = closestVLineResolver;
  // Compared by identity: this relies on the resolver handing back one of the two objects it was
  // given.
  return resolveClosestVLineFrom2VLines(a.vline, b.vline, pos, rows) === a.vline ? a : b;
}
