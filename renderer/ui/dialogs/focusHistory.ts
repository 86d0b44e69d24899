/** What had the focus, each element once and the newest last. */
let visited: readonly HTMLElement[] = [];

// Captured, since many controls keep their focus events to themselves. Node has no page to listen to.
globalThis.addEventListener?.(
  "focusin",
  ({ target }) => {
    const older = visited.filter((element) => element !== target && element.isConnected);
    visited = [...older, target as HTMLElement];
  },
  true,
);

export const focusHistory = {
  findNewest: (isWanted: (element: HTMLElement) => boolean): HTMLElement | undefined =>
    visited.findLast((element) => element.isConnected && isWanted(element)),

  /** From where the focus came into the element. */
  findBefore: (element: Element): HTMLElement | undefined =>
    focusHistory.findNewest((other) => !element.contains(other)),
};
