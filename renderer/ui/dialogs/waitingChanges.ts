const owners = new Set<object>();

/** Work in a window over a document which that doesn't have yet. Quitting asks because of it. */
export const waitingChanges = {
  set(owner: object, waits: boolean): void {
    if (waits) owners.add(owner);
    else owners.delete(owner);
  },
  any: (): boolean => owners.size > 0,
};
