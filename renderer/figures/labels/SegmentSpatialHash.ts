import type { Box } from "../../model/records/types.ts";
import { type LabelBox, segmentMeetsBox } from "./labelBoxes.ts";

const cellSize = 64;
const maxCellsOfSegment = 64;
const maxCellsOfQuery = 256;

/** The lines of a drawing by the squares they touch, to find the few that are near a label. */
export class SegmentSpatialHash {
  private readonly segments: readonly Box[];
  private readonly cells = new Map<string, Box[]>();
  /** Every query looks at these; they would fill too many cells. */
  private readonly long: Box[] = [];

  constructor(segments: readonly Box[]) {
    this.segments = segments;
    for (const segment of segments) {
      const { p1, p2 } = segment;
      const [x, y] = [Math.min(p1.x, p2.x), Math.min(p1.y, p2.y)];
      const box = { x, y, width: Math.abs(p2.x - p1.x), height: Math.abs(p2.y - p1.y) };
      const keys = getCellKeys(box, maxCellsOfSegment);
      if (!keys) this.long.push(segment);
      for (const key of keys ?? []) {
        const cell = this.cells.get(key);
        if (cell) cell.push(segment);
        else this.cells.set(key, [segment]);
      }
    }
  }

  countMeeting(box: LabelBox): number {
    const keys = getCellKeys(box, maxCellsOfQuery);
    const near = keys
      ? new Set([...this.long, ...keys.flatMap((key) => this.cells.get(key) ?? [])])
      : this.segments;
    let count = 0;
    for (const segment of near) if (segmentMeetsBox(segment, box)) count += 1;
    return count;
  }
}

/** Nothing when the box covers more cells than that. */
function getCellKeys(
  { height, width, x, y }: LabelBox,
  max: number,
): readonly string[] | undefined {
  const [left, top] = [Math.floor(x / cellSize), Math.floor(y / cellSize)];
  const columns = Math.floor((x + width) / cellSize) - left + 1;
  const rows = Math.floor((y + height) / cellSize) - top + 1;
  if (!(columns * rows <= max)) return undefined;
  const keys: string[] = [];
  for (let column = 0; column < columns; column++) {
    for (let row = 0; row < rows; row++) keys.push(`${left + column},${top + row}`);
  }
  return keys;
}
