import type { Block } from "../../renderer/model/records/types.ts";

/** Units and words, which are no variables: upright letters, or text within a formula. Nothing for other
 * blocks, and for text with a formula of its own. */
export function uprightText(block: Block): string | undefined {
  if (block.type === "composite" && block.text === "\\text") {
    const blocks = block.elements.textValue?.lines.flatMap((line) => line.blocks) ?? [];
    return blocks.some(({ type }) => type) ? undefined : blocks.map(({ text }) => text).join("");
  }
  return !block.type && block.style?.mathType === "\\mathrm" ? block.text : undefined;
}
