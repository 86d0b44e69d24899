// Equations that share one number and are told apart by letters.
import { blockContents } from "../../model/records/blockContents.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { tagInfoVisibility } from "../../model/records/tagInfoVisibility.ts";
import type { LineModel, TagInfo } from "../../model/records/types.ts";

/**
 * Puts the automatically numbered equations among some lines into one group, marked by a new tag
 * id. A place without a tag, or with a tag of another type, keeps what it has.
 */
export const equationGroup = "subequations";

/** All that count become one group. */
export function groupEquations(lines: readonly LineModel[]): readonly LineModel[] {
  const group = idGenerator.nextTagId();
  const change = <T extends { readonly tagInfo?: TagInfo | undefined }>(place: T): T =>
    place.tagInfo?.type === "auto"
      ? tagInfoVisibility.setTagInfo(place, { ...place.tagInfo, group })
      : place;
  // A composite can have a tag besides those of its editors and their lines.
  return blockContents.mapBlocks({ lines }, (block) =>
    blockContents.map(block.type === "composite" ? change(block) : block, (editor) => ({
      ...change(editor),
      lines: editor.lines.map(change),
    })),
  ).lines;
}
