interface Checkable {
  readonly checked: boolean;
}

/**
 * Moves the checked items one place up or down, as one block: those that stood apart join the first
 * one, or the last. Nothing changes when that one has no place to go to.
 */
export function moveChecked<T extends Checkable>(
  items: readonly T[],
  direction: "up" | "down",
): readonly T[] {
  const checked = items.filter((item) => item.checked);
  const others = items.filter((item) => !item.checked);
  const isUp = direction === "up";
  const edge = isUp
    ? items.findIndex((item) => item.checked)
    : items.findLastIndex((item) => item.checked);
  if (edge < 0 || edge === (isUp ? 0 : items.length - 1)) return items;
  const start = isUp ? edge - 1 : edge + 2 - checked.length;
  return [...others.slice(0, start), ...checked, ...others.slice(start)];
}
