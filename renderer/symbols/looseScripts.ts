import { blockKinds } from "../model/records/blockKinds.ts";
import { blockUtils } from "../model/records/blockUtils.ts";
import type { Block, CompositeBlock } from "../model/records/types.ts";
import { symbolRegistry } from "./symbolRegistry.ts";

/**
 * What becomes of a script behind an empty group, as in "{}_tp". Before a letter it belongs to that.
 * Behind one it stays its own, and so do the next indices of a tensor, and a power beside a sum;
 * numbers there are those of the next letter.
 */
export function placeLooseScript(
  script: CompositeBlock,
  before: Block | undefined,
  next: Block | undefined,
): CompositeBlock {
  if (!next || !isLetter(next)) return script;
  const isBehindLetter = blockKinds.isTextBlockModel(before) && /\p{L}$/u.test(before.text);
  const isBehindScript =
    blockUtils.isPowerIndex(before) ||
    (blockUtils.isIntegralLikeBlock(before) && blockUtils.isPower(script));
  const isOwn = isBehindLetter || (isBehindScript && !hasNumbers(script));
  return isOwn ? script : { ...script, text: "\\prescript" };
}

/** Also with an accent, or upright as the name of an element. */
const isLetter = (block: Block): boolean =>
  blockKinds.isTextBlockModel(block)
    ? /^\p{L}/u.test(block.text)
    : blockKinds.isTextSymbol(block) ||
      Boolean(symbolRegistry.getCustomSymbolComponent(block.text)?.isOverSymbol);

const hasNumbers = ({ elements }: CompositeBlock): boolean =>
  Object.values(elements)
    .flatMap((editor) => editor?.lines ?? [])
    .flatMap(({ blocks }) => blocks)
    .every((block) => blockKinds.isTextBlockModel(block) && /^\d+$/.test(block.text));
