import type { CubicBezierData, LineData, PathSegment } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import type {
  ArrowCurve,
  ArrowSlide,
  LoopDirection,
  XyMatrixArrow,
  XyMatrixCell,
  XyMatrixData,
  XyMatrixLayout,
} from "./types.ts";
import { curveBulges, getCellCenter, getFrameSize, isFramed } from "./xyMatrixLayout.ts";

/** Between what a cell holds and the arrows at it. */
const gap = 5;
const slideDistance = 5;
const loopReach = 44;

const curveSides: Readonly<Record<ArrowCurve, number>> = {
  none: 0,
  up: 1,
  down: -1,
  "up-1pc": 1,
  "down-1pc": -1,
  "up-2pc": 1,
  "down-2pc": -1,
};
const slideSides: Readonly<Record<ArrowSlide, number>> = { none: 0, above: 1, below: -1 };

/** Clockwise on the screen, from the right */
const loopAngles: Readonly<Record<LoopDirection, number>> = {
  r: 0,
  dr: 45,
  d: 90,
  dl: 135,
  l: 180,
  ul: 225,
  u: 270,
  ur: 315,
};

/** From cell to cell; nothing when one of them is missing. */
export function getArrowPath(
  { cells }: XyMatrixData,
  arrow: XyMatrixArrow,
  layout: XyMatrixLayout,
): LineData | CubicBezierData | undefined {
  const from = findOutline(cells, arrow.fromCellKey, layout);
  const to = findOutline(cells, arrow.toCellKey, layout);
  if (!from || !to) return undefined;
  if (arrow.fromCellKey === arrow.toCellKey) return getLoop(arrow, from);

  const way = geometry.substractPoint(to.center, from.center);
  const aside = scale(getLeftOf(way), slideDistance * (slideSides[arrow.slide ?? "none"] ?? 0));
  const [start, end] = [from, to].map(({ center }) => geometry.addPoint(center, aside)) as [
    Point,
    Point,
  ];
  const { curve = "none" } = arrow;
  // The middle of such a cubic lies three quarters as far out as its control points.
  const push = ((curveSides[curve] ?? 0) * (curveBulges[curve] ?? 0)) / 0.75;
  const third = scale(way, 1 / 3);
  const bend = scale(getLeftOf(way), push);
  const p1 = leave(from, start, geometry.addPoint(third, bend));
  const p2 = leave(to, end, geometry.substractPoint(bend, third));
  return push ? bendLine({ p1, p2 }, push) : { p1, p2 };
}

/** Where labels go: the middle of the path, and the direction in which it runs there. */
export function getPathMiddle(path: PathSegment): {
  readonly point: Point;
  readonly direction: Point;
} {
  const chord = geometry.substractPoint(path.p2, path.p1);
  if (!geometry.isCubicBezierData(path)) {
    return { point: geometry.getCenterPoint(path.p1, path.p2), direction: toUnit(chord) };
  }
  const inner = geometry.substractPoint(path.cp2, path.cp);
  return {
    point: geometry.pointAtRatioCubic(path, 0.5),
    direction: toUnit(geometry.addPoint(chord, inner)),
  };
}

/** The unit vector to the left of someone who walks that way; up for an arrow to the right. */
export function getLeftOf(way: Point): Point {
  const { x, y } = toUnit(way);
  return { x: y, y: -x };
}

export const getLoopVector = (direction: LoopDirection): Point =>
  toVector(loopAngles[direction] ?? loopAngles.u);

function bendLine({ p1, p2 }: LineData, push: number): CubicBezierData {
  const way = geometry.substractPoint(p2, p1);
  const bend = scale(getLeftOf(way), push);
  const at = (ratio: number) => geometry.addPoint(p1, geometry.addPoint(scale(way, ratio), bend));
  return { p1, cp: at(1 / 3), cp2: at(2 / 3), p2 };
}

/**
 * Leaves the cell in one direction and comes back from another. The two are spread around their
 * middle: close ones would close the loop, and opposite ones would lead it through the cell.
 */
function getLoop(
  { loopEndDir = "ur", loopStartDir = "ul" }: XyMatrixArrow,
  cell: CellOutline,
): CubicBezierData {
  const start = loopAngles[loopStartDir] ?? loopAngles.ul;
  const end = loopAngles[loopEndDir] ?? loopAngles.ur;
  const turn = 180 - ((start - end + 540) % 360);
  const outward = start + turn / 2;
  const half = Math.max(22, Math.abs(turn) / 2) * (turn < 0 ? -1 : 1);
  const tangent = Math.abs(half) > 45 ? Math.sign(half) * (67 - Math.abs(half) / 2) : half;
  // The ends stand closer together than they point, so that they clear the corners of a frame.
  const [p1, p2] = [outward - 0.75 * half, outward + 0.75 * half].map((angle) =>
    leave(cell, cell.center, toVector(angle)),
  ) as [Point, Point];
  const reach = (from: Point, angle: number) =>
    geometry.addPoint(from, scale(toVector(angle), loopReach));
  return { p1, cp: reach(p1, outward - tangent), cp2: reach(p2, outward + tangent), p2 };
}

// Cells

interface CellOutline {
  readonly center: Point;
  readonly halfWidth: number;
  readonly halfHeight: number;
  readonly gap: number;
  readonly isOval: boolean;
}

function findOutline(
  cells: XyMatrixData["cells"],
  key: string,
  layout: XyMatrixLayout,
): CellOutline | undefined {
  for (const [row, line] of cells.entries()) {
    const column = line.findIndex((cell) => cell.key === key);
    if (column >= 0) return getOutline(line[column] as XyMatrixCell, row, column, layout);
  }
  return undefined;
}

function getOutline(
  cell: XyMatrixCell,
  row: number,
  column: number,
  layout: XyMatrixLayout,
): CellOutline {
  const size = layout.cellSizes[row]?.[column] ?? { width: 20, height: 20 };
  const { height, width } = isFramed(cell) ? getFrameSize(size) : size;
  return {
    center: getCellCenter(layout, row, column),
    halfWidth: width / 2,
    halfHeight: height / 2,
    gap: isFramed(cell) ? 0 : gap,
    isOval: cell.frame === "oval",
  };
}

/** The first point on the way out that has the gap to the cell, so that it is the same on all sides. */
function leave(cell: CellOutline, start: Point, direction: Point): Point {
  const unit = toUnit(direction);
  const at = (distance: number) => geometry.addPoint(start, scale(unit, distance));
  let [inside, outside] = [0, cell.halfWidth + cell.halfHeight + 2 * cell.gap + slideDistance];
  for (let step = 0; step < 16; step++) {
    const middle = (inside + outside) / 2;
    if (isOutside(cell, at(middle))) outside = middle;
    else inside = middle;
  }
  return at(outside);
}

function isOutside({ center, gap, halfHeight, halfWidth, isOval }: CellOutline, point: Point) {
  const [x, y] = [Math.abs(point.x - center.x), Math.abs(point.y - center.y)];
  return isOval
    ? Math.hypot(x / halfWidth, y / halfHeight) > 1
    : Math.hypot(Math.max(0, x - halfWidth), Math.max(0, y - halfHeight)) > gap;
}

// Vectors

const scale = ({ x, y }: Point, factor: number): Point => ({ x: x * factor, y: y * factor });
const toVector = (degrees: number): Point => {
  const angle = geometry.toRadians(degrees);
  return { x: Math.cos(angle), y: Math.sin(angle) };
};

function toUnit(vector: Point): Point {
  const length = geometry.distanceFromVector(vector);
  return length ? scale(vector, 1 / length) : { x: 1, y: 0 };
}
