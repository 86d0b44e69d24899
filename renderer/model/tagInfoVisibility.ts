import type { TagInfo } from "./types.ts";

/** Whether a line or block shows an equation tag. */
export const tagInfoVisibility = {
  shouldShowTagInfo: (record: { readonly tagInfo?: TagInfo | undefined } | null | undefined) =>
    shouldShowTagInfoBy(record?.tagInfo),
  shouldShowTagInfoBy,
};

function shouldShowTagInfoBy(tagInfo: TagInfo | null | undefined): boolean {
  return !!tagInfo?.type && tagInfo.type !== "none";
}
