import type { DiagramBlock } from "../../diagram/types.ts";
import { getArrowLabels } from "./arrowLabels.ts";
import { estimateWidth } from "./estimatedText.ts";
import type { XyMatrixArrow, XyMatrixData, XyMatrixLayout } from "./types.ts";

type Elements = DiagramBlock["elements"];

const leastArrow = 24;
const labelAir = 12;
/** Letters beside an arrow are smaller than those in cells. */
const labelScale = 0.77;

/**
 * How far the middle of each column has to be from the one before it, so that there is an arrow
 * between two cells, and its labels touch neither of them.
 */
export function getLeastSteps(
  { arrows, cells }: XyMatrixData,
  elements: Elements,
  sizes: XyMatrixLayout["cellSizes"],
): readonly number[] {
  const nameWay = (...ends: readonly string[]) => ends.toSorted().join(" ");
  const rooms = new Map<string, number>();
  for (const arrow of arrows) {
    const way = nameWay(arrow.fromCellKey, arrow.toCellKey);
    rooms.set(way, Math.max(rooms.get(way) ?? 0, getLabelRoom(arrow, elements)));
  }
  const steps: number[] = [];
  for (const [y, row] of cells.entries()) {
    for (const [x, { key }] of row.entries()) {
      const room = rooms.get(nameWay(row[x - 1]?.key ?? "", key)) ?? 0;
      const widths = (sizes[y]?.[x - 1]?.width ?? 0) + (sizes[y]?.[x]?.width ?? 0);
      steps[x] = Math.max(steps[x] ?? 0, widths / 2 + Math.max(leastArrow, room));
    }
  }
  return steps;
}

function getLabelRoom(arrow: XyMatrixArrow, elements: Elements): number {
  if (arrow.hidden) return 0;
  const widths = getArrowLabels(arrow).map(
    ({ editorId, position }) =>
      labelScale * estimateWidth(elements[editorId]?.lines ?? []) +
      // It stands in the arrow, of which something is to be seen.
      (position === "middle" ? leastArrow : 0),
  );
  return labelAir + Math.max(0, ...widths);
}
