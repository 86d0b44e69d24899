// Equations that share one number and are told apart by letters.
import { countTemplate } from "../../model/numbering/countTemplate.ts";
import { findNumberedParts } from "../../model/numbering/numberedParts.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { tagInfoVisibility } from "../../model/records/tagInfoVisibility.ts";
import type { LineModel, TagInfo } from "../../model/records/types.ts";

export const equationGroup = "subequations";

/** All show the next number with a letter behind it. Only the last one takes it from those that follow. */
export function addLetters(lines: readonly LineModel[]): readonly LineModel[] {
  const counted = lines
    .flatMap(findNumberedParts)
    .flatMap((part) => (part.kind === "equation" && part.rule.type === "auto" ? [part.rule] : []));
  const tags = new Map(
    counted.map((tag, index): [TagInfo, TagInfo] => {
      const type = index === counted.length - 1 ? "custom-in" : "custom";
      const tagName = countTemplate.placeholder + String.fromCharCode(97 + index);
      return [tag, { ...tag, type, tagName }];
    }),
  );
  const change = <T extends { readonly tagInfo?: TagInfo | undefined }>(place: T): T => {
    const tag = place.tagInfo && tags.get(place.tagInfo);
    return tag ? tagInfoVisibility.setTagInfo(place, tag) : place;
  };
  return blockContents.mapBlocks({ lines }, (block) =>
    blockContents.map(block.type === "composite" ? change(block) : block, (editor) => ({
      ...change(editor),
      lines: editor.lines.map(change),
    })),
  ).lines;
}
