import type { BibDb, BibItem } from "../model/records/citationRecords.ts";
import { bibDocumentHelper } from "./bibDocumentHelper.ts";

/**
 * What somebody changed since `opened` goes into the database as it is now: others may have saved
 * theirs while the manager was open.
 */
export const bibMerger = {
  mergeDb: (opened: BibDb, edited: BibDb, now: BibDb): BibDb => ({
    ...bibMerger.mergeFields(opened, edited, now),
    items: mergeItems(opened.items, edited.items, now.items),
  }),

  mergeFields<R extends object>(opened: R, edited: R, now: R): R {
    const changed = Object.entries(edited).filter(
      ([name, value]) => value !== opened[name as keyof R],
    );
    return { ...now, ...Object.fromEntries(changed) };
  },
};

function mergeItems(
  opened: readonly BibItem[],
  edited: readonly BibItem[],
  now: readonly BibItem[],
): readonly BibItem[] {
  const before = new Map(opened.map((item) => [item.id, item]));
  const current = new Map(now.map((item) => [item.id, item]));
  const editedIds = new Set(edited.map(({ id }) => id));
  const theirs = now.filter(({ id }) => !before.has(id) && !editedIds.has(id));
  const keys = new Set(theirs.map(bibDocumentHelper.getCitationKey));
  const mine = edited.flatMap((item) => {
    // Untouched here: as the others left it, or gone with them.
    if (before.get(item.id) === item) return current.get(item.id) ?? [];
    return bibDocumentHelper.withFreeKey(item, bibDocumentHelper.getCitationKey(item), keys);
  });
  return [...mine, ...theirs];
}
