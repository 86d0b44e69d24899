import type { MathTagsSettings, TagInfo } from "../records/types.ts";
import { countTemplate } from "./countTemplate.ts";
import type { GetPrefix, SectionPrefixLevel } from "./sectionPrefix.ts";

const levels: Readonly<Record<string, SectionPrefixLevel | undefined>> = {
  section1: 1,
  section2: 2,
  section3: 3,
};

/** Equations that share a number and are told apart by letters. */
export interface EquationGroup {
  readonly number: string;
  readonly size: number;
  /** Of the tag that has taken the number. */
  readonly firstId: string | undefined;
}

/** Counts the equations with a tag, through the document or anew in each section. */
export class EquationCounter {
  private readonly level: SectionPrefixLevel | undefined;
  private prefix = "";
  private following = 1;
  readonly groups = new Map<string, EquationGroup>();

  constructor({ autoNumberingType = "normal" }: MathTagsSettings) {
    this.level = levels[autoNumberingType];
  }

  /** What the next tag shows. */
  next(tag: TagInfo, getPrefix: GetPrefix): string {
    const { group, type } = tag;
    if (!group || type !== "auto") return `(${this.count(tag, getPrefix)})`;
    const { firstId, number, size } = this.groups.get(group) ?? {
      number: this.count(tag, getPrefix),
      size: 0,
      firstId: tag.tagId,
    };
    this.groups.set(group, { number, size: size + 1, firstId });
    return `(${number}${String.fromCharCode(97 + size)})`;
  }

  private count({ resetNumber = 1, tagName = "", type }: TagInfo, getPrefix: GetPrefix): string {
    const prefix = this.level ? getPrefix(this.level) : "";
    if (prefix !== this.prefix) this.following = 1;
    this.prefix = prefix;
    const shown = type === "reset" ? resetNumber : this.following;
    // The number that a custom tag shows can be left to the equation behind it.
    if (type === "auto" || type === "reset" || type === "custom-in") this.following = shown + 1;
    const count = `${prefix}${shown}`;
    const isPlain = type === "auto" || type === "reset";
    return isPlain ? count : countTemplate.resolve(tagName, count);
  }
}
