import type { MathTagsSettings, TagInfo } from "../records/types.ts";
import { countTemplate } from "./countTemplate.ts";
import type { GetPrefix, SectionPrefixLevel } from "./sectionPrefix.ts";

const levels: Readonly<Record<string, SectionPrefixLevel | undefined>> = {
  section1: 1,
  section2: 2,
  section3: 3,
};

/** Counts the equations with a tag, through the document or anew in each section. */
export class EquationCounter {
  private readonly level: SectionPrefixLevel | undefined;
  private prefix = "";
  private following = 1;

  constructor({ autoNumberingType = "normal" }: MathTagsSettings) {
    this.level = levels[autoNumberingType];
  }

  /** What the next tag shows. */
  next({ resetNumber = 1, tagName = "", type }: TagInfo, getPrefix: GetPrefix): string {
    const prefix = this.level ? getPrefix(this.level) : "";
    if (prefix !== this.prefix) this.following = 1;
    this.prefix = prefix;
    const shown = type === "reset" ? resetNumber : this.following;
    // The number that a custom tag shows can be left to the equation behind it.
    if (type === "auto" || type === "reset" || type === "custom-in") this.following = shown + 1;
    const count = `${prefix}${shown}`;
    const isPlain = type === "auto" || type === "reset";
    return `(${isPlain ? count : countTemplate.resolve(tagName, count)})`;
  }
}
