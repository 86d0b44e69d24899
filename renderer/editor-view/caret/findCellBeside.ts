import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { editAreaDom } from "../editAreaDom.ts";

type Point = Pick<MouseEvent, "clientX" | "clientY">;

/**
 * A drag that goes past the end of a row would leave the grid and select all of it. As long as
 * nothing else stands there it goes on in the nearest cell. One past the end of a caption stays in that.
 *
 * @param start where the drag began
 * @param target what is under the pointer now
 */
export function findCellBeside(start: Element, target: Element, point: Point): Element | undefined {
  const area = editAreaDom.closestEditor(target);
  const caption = start.closest(".role-caption-container");
  if (caption) {
    const text = editAreaDom.closestEditor(start);
    const isBeside = area?.contains(caption) && distance(caption, point).y === 0;
    return isBeside && caption.contains(text ?? null) ? text : undefined;
  }
  for (const grid of listGridsAround(start)) {
    if (area && grid.contains(area)) return undefined;
    if (isOnlyContent(grid, area) && distance(grid, point).y === 0) return findCell(grid, point);
  }
  return undefined;
}

function listGridsAround(element: Element): readonly Element[] {
  const grid = element.closest(".role-tabular");
  return grid?.parentElement ? [grid, ...listGridsAround(grid.parentElement)] : [];
}

/** Whether the lines around the grid hold nothing else, up to the given area or else the root. */
function isOnlyContent(grid: Element, area: Element | undefined): boolean {
  const line = grid.parentElement && editAreaDom.closetEditLine(grid.parentElement);
  if (!line) return !area;
  if (editAreaDom.findBlocks(line).length > 1) return false;
  return editAreaDom.closestEditor(line) === area || isOnlyContent(line, area);
}

function findCell(grid: Element, point: Point): Element | undefined {
  const measured = editAreaDom
    .findEditors(grid)
    .filter((area) =>
      tabularKeys.isKeyInTabularFormat(editAreaDom.viewOf(area)?.getKeyName?.() ?? ""),
    )
    .map((cell) => ({ cell, gap: distance(cell, point) }));
  // The row at the pointer's height comes first.
  measured.sort((a, b) => a.gap.y - b.gap.y || a.gap.x - b.gap.x);
  return measured[0]?.cell;
}

function distance(element: Element, { clientX, clientY }: Point) {
  const { bottom, left, right, top } = element.getBoundingClientRect();
  return {
    x: Math.max(left - clientX, clientX - right, 0),
    y: Math.max(top - clientY, clientY - bottom, 0),
  };
}
