import { fitDrawing, releaseDrawing } from "../fitDrawing.ts";

/** Formulas and drawings don't wrap. One that is wider than its cell would run over the next one, so it
 * is drawn smaller, as it is printed, unless somebody works in it. */
export const fittedContents = {
  /** @param cells that were drawn anew, after `release` */
  fit(cells: readonly HTMLElement[]): void {
    const scales = cells
      .flatMap((cell) => [...cell.querySelectorAll<HTMLElement>(`${formula}:not(.selected)`)])
      .map((element) => [element.style, getRoom(element) / getNeed(element)] as const);
    for (const [style, scale] of scales) if (scale < 0.995) style.zoom = String(scale);
    const drawings = cells.flatMap((cell) => [...cell.querySelectorAll<HTMLElement>(drawing)]);
    for (const each of drawings) {
      if (!each.closest(".role-diagram-selected")) fitDrawing(each);
    }
  },

  /** For everybody who measures inside of them. */
  release(cell: HTMLElement): void {
    for (const { style } of cell.querySelectorAll<HTMLElement>(formula)) style.zoom = "";
    for (const each of cell.querySelectorAll<HTMLElement>(drawing)) releaseDrawing(each);
  },
};

const formula = ".role-mathmode-area";
const drawing = "math-diagram";

const getRect = (element: Element) => element.getBoundingClientRect();

/** One on a line of its own is as wide as that, and what it holds may be wider. */
const getNeed = (element: HTMLElement): number =>
  getRect(element).width * Math.max(1, element.scrollWidth / element.clientWidth);

/** Beside the mark of a list. */
function getRoom({ parentElement }: HTMLElement): number {
  const line = parentElement?.closest("line");
  if (!line || !parentElement) return Number.POSITIVE_INFINITY;
  const { right, width } = getRect(line);
  return Math.min(width, right - getRect(parentElement).left);
}
