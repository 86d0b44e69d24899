import type { TagInfo } from "./types.ts";

/** Whether a line or block shows an equation tag. */
export const tagInfoVisibility = {
  shouldShowTagInfo: (record: { readonly tagInfo?: TagInfo | undefined } | null | undefined) =>
    shouldShowTagInfoBy(record?.tagInfo),
  shouldShowTagInfoBy,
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
