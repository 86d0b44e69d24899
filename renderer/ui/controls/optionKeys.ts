import type { KeyboardEvent } from "react";
import { getElementRect } from "../dom/elementGeometry.ts";

/**
 * Moves the focus among the choices of a popup: along their order with Left and Right, to the next
 * row with Up and Down. From elsewhere it enters at the selected one. False when there is no way.
 */
export function focusOptionByKey(popup: Element | null, key: string): boolean {
  const options = [...(popup?.querySelectorAll<HTMLElement>("item-option, [role=menuitem]") ?? [])];
  const current = options.find((option) => option === document.activeElement);
  const target = current
    ? findNeighbour(options, current, key)
    : (options.find((option) => option.classList.contains("selected")) ?? options[0]);
  if (!target) return false;
  target.tabIndex = -1;
  target.focus();
  return true;
}

/** For a menu of pictures, of which Tab reaches the first: arrows lead to the others. */
export function walkPalette(event: KeyboardEvent<HTMLElement>): void {
  if (!event.key.startsWith("Arrow")) return;
  event.preventDefault();
  event.stopPropagation();
  focusOptionByKey(event.currentTarget, event.key);
}

function findNeighbour(options: HTMLElement[], current: HTMLElement, key: string) {
  const index = options.indexOf(current);
  if (key === "ArrowRight") return options[index + 1];
  if (key === "ArrowLeft") return options[index - 1];
  const from = getElementRect(current);
  const side = key === "ArrowDown" ? 1 : -1;
  const distances = options.map((option) => {
    const rect = getElementRect(option);
    const rows = (rect.top - from.top) * side;
    return rows > 0 ? rows * 1000 + Math.abs(rect.left - from.left) : Number.POSITIVE_INFINITY;
  });
  const nearest = Math.min(...distances);
  return Number.isFinite(nearest) ? options[distances.indexOf(nearest)] : undefined;
}
