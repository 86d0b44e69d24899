import { blockKinds } from "../model/records/blockKinds.ts";
import { blockUtils } from "../model/records/blockUtils.ts";
import type { Block, CompositeBlock } from "../model/records/types.ts";
import { symbolRegistry } from "./symbolRegistry.ts";

/**
 * What becomes of a script behind an empty group, as in "{}_tp". Before a letter it belongs to that,
 * unless it can be one of what stands before: the power of a number, a bracket or a sum, any script of a
 * letter, and that of a tensor, as in "T^1{}_1T". Behind a script of the same kind, numbers are those of
 * the next letter. A degree sign is that of a unit.
 */
export function placeLooseScript(
  script: CompositeBlock,
  before: Block | undefined,
  next: Block | undefined,
): CompositeBlock {
  // Also before the name of an element, which is upright.
  const isBeforeLetter =
    next && (isText(next, /^\p{L}/u) || isAccented(next) || blockKinds.isTextSymbol(next));
  const isDegree = holdsOnly(script, /^∘$/);
  return !isBeforeLetter || isDegree || (before && isOfBlock(script, before))
    ? script
    : { ...script, text: "\\prescript" };
}

function isOfBlock(script: CompositeBlock, before: Block): boolean {
  const hasNumbers = holdsOnly(script, /^\d+$/);
  if (blockUtils.isPowerIndex(before)) {
    const isOther =
      (blockUtils.isIndex(script) && blockUtils.isPower(before)) ||
      (blockUtils.isPower(script) && blockUtils.isIndex(before));
    return isOther || !hasNumbers;
  }
  if (isText(before, /\p{L}$/u) || isAccented(before)) return true;
  if (!blockUtils.isPower(script)) return false;
  const isBehindSum = blockUtils.isIntegralLikeBlock(before) && !hasNumbers;
  return isBehindSum || isText(before, /\d$/) || blockUtils.isCloseBlock(before);
}

const isText = (block: Block, pattern: RegExp): boolean =>
  blockKinds.isTextBlockModel(block) && pattern.test(block.text);

const isAccented = (block: Block): boolean =>
  Boolean(symbolRegistry.getCustomSymbolComponent(block.text)?.isOverSymbol);

const holdsOnly = ({ elements }: CompositeBlock, text: RegExp): boolean =>
  Object.values(elements)
    .flatMap((editor) => editor?.lines ?? [])
    .flatMap(({ blocks }) => blocks)
    .every((block) => isText(block, text));
