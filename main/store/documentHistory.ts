const hour = 3_600_000;
const day = 24 * hour;

// Every save of the last hour can be had back, then fewer and fewer.
const keptVersions = [
  { youngerThan: hour, onePer: 0 },
  { youngerThan: day, onePer: hour / 6 },
  { youngerThan: 30 * day, onePer: day },
  { youngerThan: Number.POSITIVE_INFINITY, onePer: 30 * day },
];

/** Of each document, whatever their dates: a clock that was wrong for a while must not cost them. */
const keptNewest = 20;

export interface SnapshotDate {
  readonly id: string;
  readonly documentId: string;
  readonly updatedDate: number;
}

/** The snapshots to drop. Of each span of time the newest stays; they must come newest first. */
export function findOldSnapshots(snapshots: readonly SnapshotDate[], now: number): string[] {
  const seen = new Set<string>();
  const counts = new Map<string, number>();
  return snapshots
    .filter(({ documentId, updatedDate }) => {
      const newer = counts.get(documentId) ?? 0;
      counts.set(documentId, newer + 1);
      if (newer < keptNewest) return false;
      const span = keptVersions.find(({ youngerThan }) => now - updatedDate < youngerThan);
      if (!span?.onePer) return false;
      const key = `${documentId} ${span.onePer} ${Math.floor(updatedDate / span.onePer)}`;
      if (seen.has(key)) return true;
      seen.add(key);
      return false;
    })
    .map(({ id }) => id);
}
