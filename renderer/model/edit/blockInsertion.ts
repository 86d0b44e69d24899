import { blockUtils } from "../records/blockUtils.ts";
import { graphemeText } from "../records/graphemeText.ts";
import { assignIds } from "../records/idAssigner.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type {
  Block,
  BlockRange,
  CursorRoute,
  EditNotes,
  LineModel,
  ListDefaultsProvider,
  ShortcutMatcher,
  TextBlock,
} from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";
import { joinBlocksAndNormalizeStyleForLine } from "./blockJoining.ts";
import { mergeScript } from "./powerIndexMerger.ts";
import { handleReplaceTextEnd } from "./textPatternHandler.ts";

/** What an insertion needs to know of the place it happens in. */
export interface InsertOptions {
  readonly isTextMode: boolean;
  /** A dash and a blank become a bullet. */
  readonly startsLists?: boolean | undefined;
  readonly isCodeSection?: boolean | undefined;
  readonly isInsideTextSymbol?: boolean | undefined;
  readonly shortcutMatcher?: ShortcutMatcher | undefined;
  readonly liDefaultsProvider?: ListDefaultsProvider | undefined;
}

export interface InsertedLineResult {
  readonly line: LineModel;
  /** Absent when the caret goes behind the inserted block. */
  readonly selected?: Omit<CursorRoute, "lineIndex"> | undefined;
  readonly notes?: EditNotes | undefined;
}

/** A block at the caret, with its range. */
interface Target extends BlockRange {
  /** Where in the text the caret stands: 0 for the left edge. */
  readonly offset: number;
  /** The block itself as the model for what is put there. */
  readonly reference: Block;
}

/** Puts one typed or chosen block into a line. */
export function insertModelAt(
  line: LineModel,
  index: number,
  block: Block,
  options: InsertOptions,
): InsertedLineResult {
  if (blockUtils.isTextBlock(block)) graphemeText.throwInvalidInsertedStr(block.text);
  return (
    startList(line, index, block, options) ??
    continueSign(line, index, block, options) ??
    insertBlock(line, index, block, options)
  );
}

function insertBlock(
  line: LineModel,
  index: number,
  block: Block,
  options: InsertOptions,
): InsertedLineResult {
  const target = findTarget(line, index, block, options.isTextMode);
  if (!target) return { line: { ...line, blocks: [...line.blocks, block] } };
  if (blockUtils.isTextBlock(target.block)) {
    return blockUtils.isTextBlock(block)
      ? insertTextIntoText(line, block, { ...target, block: target.block }, options)
      : replaceTarget(
          line,
          target,
          splitTarget(block, { ...target, block: target.block }, options),
        );
  }
  return insertBesideBlock(line, index, block, target, options);
}

/** "- " at the start of a root line makes it an item of the user's unordered list. */
function startList(
  line: LineModel,
  index: number,
  block: Block,
  { startsLists, liDefaultsProvider }: InsertOptions,
): InsertedLineResult | undefined {
  const [only, ...others] = line.blocks;
  const isDash = others.length === 0 && blockUtils.isTextBlock(only) && only.text === "-";
  const isSpace = blockUtils.isTextBlock(block) && block.text === " ";
  if (!startsLists || index !== 1 || !isDash || !isSpace || line.style?.listType) return undefined;
  const type = liDefaultsProvider?.getUnOrderDefaults() ?? "unorder";
  return {
    line: blockStyles.setListType({ ...line, blocks: [] }, type, true),
    selected: { charIndex: 0 },
    notes: { isReplaced: true },
  };
}

/** In a formula "<-" is a block when ">" comes. Sequences name it by its command. */
function continueSign(
  line: LineModel,
  index: number,
  typed: Block,
  { isTextMode, shortcutMatcher }: InsertOptions,
): InsertedLineResult | undefined {
  const before = index > 0 ? modelQueries.blockFromIndex(line, index - 1) : undefined;
  if (!before || isTextMode || !blockUtils.isTextBlock(typed)) return undefined;
  const { block: sign, blockIndex } = before;
  if (sign.type !== "composite" || Object.keys(sign.elements).length > 0) return undefined;
  const command = graphemeText.getGraphemeStringUncached(sign.text);
  const match = shortcutMatcher?.matchSequenceByInsertedOneChar(
    command,
    typed.text,
    command.length,
  );
  const stored = match?.data.mathModeLine;
  if (!stored || match.data.shortcut.sequence !== sign.text + typed.text) return undefined;
  const blocks = (assignIds([stored])[0] as LineModel).blocks.map((block) =>
    blockUtils.copyFormatByMode(block, sign, isTextMode),
  );
  const changed = {
    ...line,
    blocks: immutableUpdate.spliceInsArr(line.blocks, blockIndex, 1, blocks),
  };
  return {
    line: joinBlocksAndNormalizeStyleForLine(changed),
    selected: { charIndex: index - 1 + match.replacementInfo.mathModeInsertedCount },
    notes: { isReplaced: true },
  };
}

/**
 * The block that takes the insertion. At a boundary text joins the text on its left, else the text
 * on its right; another block goes behind a block of its kind on the left, else before the block on
 * the right.
 */
export function findTarget(
  line: LineModel,
  index: number,
  inserted: Block,
  isTextMode: boolean,
): Target | undefined {
  const isText = blockUtils.isTextBlock(inserted);
  return modelQueries.blockEach(line, (block, blockIndex, startIndex, endIndex, previous) => {
    if (index < startIndex || index > endIndex + 1) return undefined;
    const next = line.blocks[blockIndex + 1];
    const isBehind = index === endIndex + 1 && index !== startIndex;
    if (isBehind && next) {
      const leavesToNext = isText
        ? !blockUtils.isTextBlock(block) && blockUtils.isTextBlock(next)
        : blockUtils.isTextBlock(block);
      if (leavesToNext) return undefined;
    }
    const isAtEdge = index === startIndex || isBehind;
    const goesOn = isTextMode && isBehind && isSameWord(block, inserted);
    return {
      block,
      blockIndex,
      startIndex,
      endIndex,
      offset: index - startIndex,
      reference: isAtEdge
        ? blockUtils.formatAtEdge(block, isBehind ? next : previous, goesOn)
        : block,
    };
  });
}

const isSameWord = (before: Block, typed: Block): boolean =>
  blockUtils.isTextBlock(before) &&
  blockUtils.isTextBlock(typed) &&
  /[\p{L}\p{M}]$/u.test(before.text.slice(-2)) &&
  /^[\p{L}\p{M}]/u.test(typed.text);

/** A text beside a composite becomes a block of its own; a script may join its neighbour. */
function insertBesideBlock(
  line: LineModel,
  index: number,
  block: Block,
  target: Target,
  { isTextMode }: InsertOptions,
): InsertedLineResult {
  const blockIndex = target.blockIndex + (target.offset > 0 ? 1 : 0);
  const merged = mergeScript(line.blocks, block, blockIndex, index);
  if (merged) return { line: { ...line, blocks: merged.blocks }, selected: merged.selected };
  const formatted = blockUtils.copyFormatByMode(block, target.reference, isTextMode);
  return { line: { ...line, blocks: immutableUpdate.insert(line.blocks, blockIndex, formatted) } };
}

function insertTextIntoText(
  line: LineModel,
  block: TextBlock,
  target: Target & { readonly block: TextBlock },
  options: InsertOptions,
): InsertedLineResult {
  const { block: edited, offset, startIndex } = target;
  // Upright letters that were chosen at the caret come with each letter.
  const style = { ...target.reference.style, ...block.style };
  if (!blockUtils.are2TextBlockSameFormat({ ...block, style }, edited)) {
    const { line: changed } = replaceTarget(line, target, splitTarget(block, target, options));
    return { line: joinBlocksAndNormalizeStyleForLine(changed) };
  }

  const { result, originalTextUniStr: original } = graphemeText.strPsliceWithOriginalUniStr(
    edited,
    offset,
    0,
    block.text,
  );
  const changed = { ...edited, text: result };
  // A combining mark joins its neighbour and adds no character of its own.
  const added = graphemeText.lengthByCache(changed) - original.length;
  if (added < graphemeText.length(block.text)) return replaceTarget(line, target, [changed]);

  const replacement = handleReplaceTextEnd(
    block.text,
    original,
    offset,
    changed,
    options,
    line.blocks.slice(0, target.blockIndex),
  );
  if (!replacement) return replaceTarget(line, target, [changed]);
  const { delta, extendedCharCount, shouldNormalizeLine, blocks } = replacement;
  const { line: replaced } = replaceTarget(line, target, blocks);
  return {
    line: shouldNormalizeLine ? joinBlocksAndNormalizeStyleForLine(replaced) : replaced,
    selected: { ...delta, charIndex: startIndex + offset + delta.charIndex },
    notes: { extendedCharCount, isReplaced: true },
  };
}

function splitTarget(
  block: Block,
  target: Target & { readonly block: TextBlock },
  { isTextMode }: InsertOptions,
): Block[] {
  const formatted = blockUtils.copyFormatByMode(block, target.reference, isTextMode);
  return blockUtils.splitBlockAndInsertMultipleModels(target.block, [formatted], target.offset);
}

function replaceTarget(
  line: LineModel,
  { blockIndex }: Target,
  blocks: readonly Block[],
): InsertedLineResult {
  return {
    line: { ...line, blocks: immutableUpdate.spliceInsArr(line.blocks, blockIndex, 1, blocks) },
  };
}
