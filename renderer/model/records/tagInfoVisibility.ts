import { blockKinds } from "./blockKinds.ts";
import type { CompositeBlock, TagInfo } from "./types.ts";

/** Whether a line or block shows an equation tag. */
export const tagInfoVisibility = {
  shouldShowTagInfo: (record: { readonly tagInfo?: TagInfo | undefined } | null | undefined) =>
    shouldShowTagInfoBy(record?.tagInfo),
  shouldShowTagInfoBy,
  /** Whether the cells of a displayed grid have tags there: aligned equations end in every second
   * column. */
  isTaggedColumn: (grid: CompositeBlock, column: number): boolean =>
    blockKinds.isGather(grid) || column % 2 === 1 || column === (grid.column ?? 0) - 1,
  /** The record with another tag; one without a tag has no such key. */
  setTagInfo<T extends { readonly tagInfo?: TagInfo | undefined }>(
    record: T,
    tagInfo: TagInfo | undefined,
  ): T {
    const { tagInfo: _previous, ...rest } = record;
    return (tagInfo ? { ...rest, tagInfo } : rest) as T;
  },
};

function shouldShowTagInfoBy(tagInfo: TagInfo | null | undefined): boolean {
  return !!tagInfo?.type && tagInfo.type !== "none";
}
