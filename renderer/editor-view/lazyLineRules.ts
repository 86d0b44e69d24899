import type { LineModel } from "../model/types.ts";

/** Lines that cost less than the placeholder that would stand for them. */
export const lazyLineRules = {
  shouldAlwaysShownOn1Line({ blocks }: LineModel): boolean {
    const [block] = blocks;
    if (!block) return true;
    return blocks.length === 1 && block.type === undefined && block.text.length < 4;
  },
};
