/*
 * Finds where the rows and columns of a matrix stand and how large the whole is. The estimated
 * text of each cell, with room for its frame, gives its size; the largest in a row or column sets
 * that track, and `placeTracks` puts the middles one after another. `fitBox` then brings the
 * shape's corners in line with the result. The helpers for frames also serve the drawing, so that
 * measured texts get the same margin as estimated ones.
 */
import type { DiagramBlock } from "../../diagram/types.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import { getLeastSteps } from "./columnSteps.ts";
import { estimateText } from "./estimatedText.ts";
import type {
  ArrowCurve,
  Size,
  XyMatrixArrow,
  XyMatrixCell,
  XyMatrixData,
  XyMatrixLayout,
  XyMatrixShape,
  XyMatrixSpacing,
} from "./types.ts";

type Elements = DiagramBlock["elements"];

const defaults: Required<XyMatrixSpacing> = { rowGapPx: 84, colGapPx: 84, paddingPx: 32 };
const fallbackSize: Size = { width: 20, height: 20 };
const leastSize: Size = { width: 24, height: 22 };
/** Between two cells there is always room for an arrow with a label. */
const arrowRoom = 58;
const frameMargin = 8;
const slideMargin = 8;

/** How far the middle of a bent arrow lies beside its chord; the margins grow with it. */
export const curveBulges: Readonly<Record<ArrowCurve, number>> = {
  none: 0,
  up: 12,
  down: 12,
  "up-1pc": 22,
  "down-1pc": 22,
  "up-2pc": 42,
  "down-2pc": 42,
};

/** Places the grid by what its cells hold. */
export function getLayout({ data }: XyMatrixShape, elements: Elements): XyMatrixLayout {
  const { cells, settings } = data;
  const { colGapPx, paddingPx, rowGapPx } = { ...defaults, ...withoutEmpty(settings) };
  const cellSizes = cells.map((row) =>
    row.map((cell) => {
      const editor = elements[cell.editorId];
      // A cell whose editor is missing gets the fallback size, without a margin for its frame.
      return editor ? addFrame(cell, estimateText(editor)) : fallbackSize;
    }),
  );
  const leastSteps = getLeastSteps(data, elements, cellSizes);
  const columns = Math.max(1, ...cells.map((row) => row.length));
  // A short row counts as 0 in the columns it lacks, and an empty column is still 24 wide.
  const widths = Array.from({ length: columns }, (_, column) =>
    Math.max(leastSize.width, ...cellSizes.map((row) => row[column]?.width ?? 0)),
  );
  const heights = Array.from({ length: Math.max(1, cells.length) }, (_, row) =>
    Math.max(leastSize.height, ...(cellSizes[row] ?? []).map(({ height }) => height)),
  );
  // The padding that was set can be raised by bent or shifted arrows, but never lowered.
  const padding = Math.max(paddingPx, getCurvePadding(data.arrows));
  const origin = geometry.normalizePointTupple(data).p1;
  const [x, width] = placeTracks(origin.x, widths, colGapPx, padding, leastSteps);
  const [y, height] = placeTracks(origin.y, heights, rowGapPx, padding);
  return { x, y, cellSizes, width, height };
}

/**
 * A row or column outside the grid gives 0 for that coordinate.
 */
export const getCellCenter = ({ x, y }: XyMatrixLayout, row: number, column: number): Point => ({
  x: x[column] ?? 0,
  y: y[row] ?? 0,
});

/** Around the measured or estimated content of a framed cell. */
export const getFrameSize = ({ height, width }: Size): Size => ({
  width: Math.max(26, width),
  height: Math.max(22, height),
});

export const isFramed = ({ frame = "none" }: XyMatrixCell): boolean => frame !== "none";

/** A framed cell takes more room than what it holds. */
export const addFrame = (cell: XyMatrixCell, { height, width }: Size): Size =>
  isFramed(cell)
    ? {
        width: Math.max(leastSize.width, width + frameMargin),
        height: Math.max(leastSize.height, height + frameMargin),
      }
    : { width, height };

/** The shape with its box around the grid; the same when it already is. */
export function fitBox(shape: XyMatrixShape, { height, width }: XyMatrixLayout): XyMatrixShape {
  const { p1, p2 } = shape.data;
  // Less than half a pixel of difference doesn't count, so small deviations in a sum don't lead to
  // a new shape. If `p2` lies left of or above `p1`, the test fails and the corners are put in
  // order.
  const isFitting = Math.abs(p2.x - p1.x - width) < 0.5 && Math.abs(p2.y - p1.y - height) < 0.5;
  if (isFitting) return shape;
  const corner = geometry.normalizePointTupple(shape.data).p1;
  const data: XyMatrixData = {
    ...shape.data,
    p1: corner,
    p2: { x: corner.x + width, y: corner.y + height },
  };
  return { ...shape, data };
}

/**
 * An undefined value would overwrite the default in the spread: with `{ rowGapPx: undefined }` the
 * gap has to stay 84.
 */
const withoutEmpty = (settings: XyMatrixSpacing | undefined): Partial<Required<XyMatrixSpacing>> =>
  Object.fromEntries(Object.entries(settings ?? {}).filter(([, value]) => value !== undefined));

/** The middles of rows or columns, and the length of the whole. */
function placeTracks(
  start: number,
  sizes: readonly number[],
  gap: number,
  padding: number,
  leastSteps: readonly number[] = [],
): readonly [middles: readonly number[], length: number] {
  // The outermost cell lies half beyond its middle, so a wide one can need more than the padding.
  const margin = (size = fallbackSize.width) => Math.max(padding, size / 2);
  let middle = start + margin(sizes[0]);
  const middles = sizes.map((size, index) => {
    const previous = sizes[index - 1];
    if (previous !== undefined) {
      // The largest demand wins. Sizes of 60 and 40 need 50 + 58 = 108, more than a gap of 84;
      // from 0 with a padding of 32 the middles are 32 and 140, and the length is 172.
      middle += Math.max(gap, (previous + size) / 2 + arrowRoom, leastSteps[index] ?? 0);
    }
    return middle;
  });
  return [middles, middle + margin(sizes.at(-1)) - start];
}

/**
 * The arrow that reaches furthest decides. One with the curve "up-1pc" and a slide needs 8 + 22 +
 * 8 = 38, which exceeds the default padding of 32.
 */
const getCurvePadding = (arrows: readonly XyMatrixArrow[]): number =>
  arrows.length === 0
    ? 0
    : 8 +
      Math.max(
        ...arrows.map(
          ({ curve = "none", slide = "none" }) =>
            (curveBulges[curve] ?? 0) + (slide === "none" ? 0 : slideMargin),
        ),
      );
