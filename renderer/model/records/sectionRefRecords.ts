import type { CompositeBlock } from "./types.ts";

export interface SectionRefBlock extends CompositeBlock {
  readonly refSettings?:
    | {
        readonly sectionLineId?: string | undefined;
        /** Its placeholders are those of `sectionRefTemplate`. */
        readonly display?: string | undefined;
      }
    | undefined;
}

/** What the text of a reference may have in place of the section's number and title. */
export const sectionRefTemplate = {
  // biome-ignore-start lint/suspicious/noTemplateCurlyInString: the user types them like this
  prefix: "${prefix}",
  text: "${text}",
  default: "Section ${prefix}",
  // biome-ignore-end lint/suspicious/noTemplateCurlyInString: the user types them like this
};
