/*
 * Turns a matrix shape into plain lines, one list for the frames around its cells and one for the
 * arrows between them. The places of rows and columns come from a layout made with estimated
 * sizes. The sizes of the cells are then replaced by measured ones wherever a text can be
 * measured, and frames and arrows are both drawn from that mixed layout. An arrow gets its path,
 * style and labels from the neighbouring modules; only a label in the middle makes the line break
 * beneath it.
 */
import type { ArrowPathData } from "../../diagram/arrows/ArrowPath.tsx";
import type { ArrowLook } from "../../diagram/arrows/arrowInfo.ts";
import type {
  ArrowSettingValues,
  DiagramBlock,
  LabelEditorModel,
  ShaftType,
} from "../../diagram/types.ts";
import type { CubicBezierData, LineData, PathSegment } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Box, Point } from "../../model/records/types.ts";
import { getArrowPath, getPathMiddle } from "./arrowGeometry.ts";
import { getArrowLabels } from "./arrowLabels.ts";
import { getArrowStyle, tipScale } from "./arrowStyles.ts";
import type { Size, XyMatrixArrow, XyMatrixCell, XyMatrixLayout, XyMatrixShape } from "./types.ts";
import { addFrame, getCellCenter, getFrameSize, getLayout, isFramed } from "./xyMatrixLayout.ts";

/** The size of a label's text on the page; nothing when it isn't there. */
export type MeasureText = (editorId: string) => Size | undefined;

export interface XyMatrixDrawing {
  readonly frames: readonly DrawnFrame[];
  readonly arrows: readonly DrawnArrow[];
}

interface DrawnFrame {
  readonly key: string;
  readonly lines: readonly PathSegment[];
  readonly strokeType?: ShaftType;
}

type DrawnArrow = ArrowPathData & { readonly id: string; readonly look: ArrowLook };

/** What a commutative diagram shows besides its texts, on the page and in LaTeX. */
export function drawXyMatrix(
  shape: XyMatrixShape,
  elements: DiagramBlock["elements"],
  measure: MeasureText,
): XyMatrixDrawing {
  const { arrows, cells } = shape.data;
  const estimated = getLayout(shape, elements);
  // The grid stands as it was laid out, but lines end where the texts really do.
  const cellSizes = cells.map((row, y) =>
    row.map((cell, x) => {
      const text = measure(cell.editorId);
      // A cell that can't be measured keeps its estimate, so a drawing comes out before its texts
      // are on the page. The cast holds because `getLayout` maps over the same cells.
      return text ? addFrame(cell, leaveRoom(cell, text)) : (estimated.cellSizes[y]?.[x] as Size);
    }),
  );
  // Only the sizes change here. The middles of rows and columns stay, so measuring never shifts
  // the grid.
  const layout = { ...estimated, cellSizes };
  return {
    frames: cells.flatMap((row, y) =>
      row.flatMap((cell, x) => (isFramed(cell) ? drawFrame(cell, y, x, layout) : [])),
    ),
    arrows: arrows.flatMap((arrow) => drawArrow(shape, arrow, elements, layout, measure)),
  };
}

const doubleInset = 3;

/** For the inner line of a double frame, and for the corners that an oval cuts. */
function leaveRoom({ frame }: XyMatrixCell, { height, width }: Size): Size {
  // The result still goes through `addFrame`, which adds its own margin: a text of 40 by 20
  // becomes 46 by 26 here and 54 by 34 there.
  if (frame === "double-rectangle") {
    return { width: width + 2 * doubleInset, height: height + 2 * doubleInset };
  }
  return frame === "oval" ? { width: 1.2 * width, height: 1.2 * height } : { width, height };
}

function drawFrame(
  cell: XyMatrixCell,
  row: number,
  column: number,
  layout: XyMatrixLayout,
): readonly DrawnFrame[] {
  const { x, y } = getCellCenter(layout, row, column);
  const { height, width } = getFrameSize(layout.cellSizes[row]?.[column] as Size);
  const corners = (inset = 0): readonly [Point, Point] => {
    // The lower limit keeps the corners in order when the inset exceeds half the frame. A width of
    // 26 with an inset of 3 gives 10 to each side.
    const [right, down] = [Math.max(0.5, width / 2 - inset), Math.max(0.5, height / 2 - inset)];
    return [
      { x: x - right, y: y - down },
      { x: x + right, y: y + down },
    ];
  };
  const box = (inset?: number) => {
    const [p1, p2] = corners(inset);
    return geometry.pointsToLines(geometry.getPointsRect({ p1, p2 }));
  };
  const { frame, key } = cell;
  switch (frame) {
    case "oval":
      return [{ key, lines: geometry.ellipseToCubicBeziers(...corners()) }];
    case "double-rectangle":
      // Both outlines share one entry, so that the cell's key appears only once among the frames.
      return [{ key, lines: [...box(), ...box(doubleInset)] }];
    case "dotted":
      return [{ key, lines: box(), strokeType: { pattern: [1.5, 3] } }];
    default:
      return [{ key, lines: box() }];
  }
}

function drawArrow(
  { data }: XyMatrixShape,
  arrow: XyMatrixArrow,
  elements: DiagramBlock["elements"],
  layout: XyMatrixLayout,
  measure: MeasureText,
): readonly DrawnArrow[] {
  const path = getArrowPath(data, arrow, layout);
  // An arrow without a line gives nothing here, even if it has labels.
  if (!path || arrow.hidden || arrow.style === "none") return [];
  const { id } = arrow;
  if (arrow.style === "corner") {
    return [{ id, type: "straight", data: drawCorner(path), look: {} }];
  }
  const { head, headScale = tipScale, shaft, tail } = getArrowStyle(arrow);
  const label = getArrowLabels(arrow).find(({ position }) => position === "middle");
  // Without a label in the middle the settings stay undefined and the line isn't broken.
  const settings = label && getBreak(path, elements[label.editorId], measure(label.editorId));
  const look: ArrowLook = { head, headScale, shaft, tail, settings };
  return geometry.isCubicBezierData(path)
    ? [{ id, type: "cubic", data: [path], look }]
    : [{ id, type: "straight", data: [path.p1, path.p2], look }];
}

/** As much of the arrow as runs under the label, with a little air. */
function getBreak(
  path: LineData | CubicBezierData,
  label: Partial<LabelEditorModel> | undefined,
  text: Size | undefined,
): Partial<ArrowSettingValues> {
  const { direction, point } = getPathMiddle(path);
  const place = label?.shape?.data.p ?? point;
  const breakPositionPercentage = geometry.isCubicBezierData(path)
    ? geometry.nearestPointOnBezier(place, path).location
    : geometry.ratioAlongLine(place, path.p1, path.p2);
  if (!text) return { breakPositionPercentage, breakWidth: 24 };
  // The line leaves the text's box at whichever side it reaches first, hence the smaller length.
  // For a direction of (1, 0) the height is divided by zero and gives Infinity, so a text of 30 by
  // 20 covers 30 and the break is 38 wide.
  const covered = Math.min(text.width / Math.abs(direction.x), text.height / Math.abs(direction.y));
  return { breakPositionPercentage, breakWidth: Math.max(18, covered + 8) };
}

const cornerSide = 8;
const cornerGap = 3;

/** Beside the cell, with sides that run as those of the square do. */
function drawCorner({ p1, p2 }: Box): readonly Point[] {
  // Each sign points from the first end to the second; equal coordinates count as right or down.
  // From (0, 0) to (84, 84) the mark starts at (3, 3) and runs through (11, 3), (11, 11) and (3,
  // 11).
  const [right, down] = [p2.x < p1.x ? -1 : 1, p2.y < p1.y ? -1 : 1];
  const start = { x: p1.x + cornerGap * right, y: p1.y + cornerGap * down };
  const corner = { x: start.x + cornerSide * right, y: start.y + cornerSide * down };
  return [{ x: corner.x, y: start.y }, corner, { x: start.x, y: corner.y }];
}
