/** What had the focus, each element once and the newest last. Of those that are gone only the last. */
let visited: readonly HTMLElement[] = [];

// Captured, since many controls keep their focus events to themselves. Node has no page to listen to.
globalThis.addEventListener?.(
  "focusin",
  ({ target }) => {
    const last = visited.at(-1);
    const older = visited.filter(
      (element) => element !== target && (element.isConnected || element === last),
    );
    visited = [...older, target as HTMLElement];
  },
  true,
);

export const focusHistory = {
  findNewest: (isWanted: (element: HTMLElement) => boolean): HTMLElement | undefined =>
    visited.findLast((element) => element.isConnected && isWanted(element)),

  /** From where the focus came into the element, unless that is gone. */
  findBefore(element: Element): HTMLElement | undefined {
    const before = visited.findLast((other) => !element.contains(other));
    return before?.isConnected ? before : undefined;
  },
};
