import { blockUtils } from "../records/blockUtils.ts";
import { type GraphemeString, graphemeText } from "../records/graphemeText.ts";
import { assignIds } from "../records/idAssigner.ts";
import type { Block, CursorRoute, ShortcutMatch, TextBlock } from "../records/types.ts";
import type { InsertOptions } from "./blockInsertion.ts";
import { cursorPlacement } from "./cursorPlacement.ts";

// Typed shortcuts: a sequence such as "->" turns into a sign, or into a line of blocks.

export interface TextReplacement {
  /** They take the edited block's place; none when nothing is left of it. */
  readonly blocks: readonly Block[];
  readonly shouldNormalizeLine: boolean;
  /** The caret's move, from where it was before the edit. */
  readonly delta: Omit<CursorRoute, "lineIndex">;
  readonly extendedCharCount?: number | undefined;
}

export interface ComposedText extends TextReplacement {
  /** The input method must end its composition. */
  readonly stopComposition: boolean;
}

type Place = Pick<
  InsertOptions,
  "isTextMode" | "isCodeSection" | "isInsideTextSymbol" | "shortcutMatcher"
>;

/**
 * The replacement after `typed` went into a text block, if it ends a sequence.
 *
 * @param original the block's text before
 * @param offset where the typed text went in
 * @param block the block with the typed text
 */
export function handleReplaceTextEnd(
  typed: string,
  original: GraphemeString,
  offset: number,
  block: TextBlock,
  place: Place,
  previousBlocks: readonly Block[],
): TextReplacement | undefined {
  if (offset === 0 || typed.length > 5 || place.isCodeSection) return undefined;
  // Several characters at once are mostly a paste or a dictation.
  if (typed.length > 1 && original.length > 1) return undefined;
  const start = endsWithClosedBar(original.substring(0, offset), previousBlocks) ? offset - 1 : 0;
  const match = place.shortcutMatcher?.matchSequenceByInsertedOneChar(
    start > 0 ? graphemeText.getGraphemeStringUncached(original.substring(start)) : original,
    typed,
    offset - start,
  );
  const typedCount = graphemeText.length(typed);
  const end = offset + typedCount;
  return match && replaceSequence(match, block, end, typedCount, place, previousBlocks);
}

/** In "|x|->0" the arrow begins behind the bar, in "x|->0" with it. One before may be its other end. */
const endsWithClosedBar = (text: string, previousBlocks: readonly Block[]): boolean =>
  text.endsWith("|-") &&
  [...previousBlocks.map((block) => block.text), text].join("").split("|").length > 2;

/** The block after an input method has replaced `length` characters from `offset` on by `text`. */
export function replaceTextInBlockForComposition(
  offset: number,
  length: number,
  text: string,
  block: TextBlock,
  place: Place,
  previousBlocks: readonly Block[],
): ComposedText {
  graphemeText.throwInvalidInsertedStr(text);
  const { result, originalTextUniStr: original } = graphemeText.strPsliceWithOriginalUniStr(
    block,
    offset,
    length,
    text,
  );
  const changed = { ...block, text: result };
  const composed = graphemeText.getGraphemeString(changed);
  const end = composed.boundaryFrom(original.rawIndexAt(offset) + text.length);
  const unchanged = { shouldNormalizeLine: false, stopComposition: false };
  const moved = end - offset - length;
  if (!result) return { ...unchanged, blocks: [], delta: { charIndex: moved } };

  const match = place.isCodeSection
    ? undefined
    : place.shortcutMatcher?.matchSequence(
        graphemeText.getGraphemeStringUncached(original.substring(0, offset)),
        graphemeText.getGraphemeStringUncached(text),
        end - 1,
      );
  const replacement = match && replaceSequence(match, changed, end, moved, place, previousBlocks);
  return replacement
    ? { ...replacement, stopComposition: true }
    : { ...unchanged, blocks: [changed], delta: { charIndex: moved } };
}

/**
 * Puts the shortcut's content in place of its sequence, which ends at `end`.
 *
 * @param moved how far `end` lies behind the caret before the edit
 */
function replaceSequence(
  { data, replacementInfo }: ShortcutMatch,
  block: TextBlock,
  end: number,
  moved: number,
  { isTextMode, isInsideTextSymbol }: Place,
  previousBlocks: readonly Block[],
): TextReplacement | undefined {
  const { sequence, startAtLineOrWhiteSpace, staysInWords } = data.shortcut;
  const usesTextLine = isTextMode || isInsideTextSymbol;
  const offset = end - graphemeText.length(sequence);
  if (staysInWords && usesTextLine && /\p{L}/u.test(findWord(block, offset, previousBlocks)))
    return undefined;
  const before = findBefore(block, offset, previousBlocks.at(-1));
  if (startAtLineOrWhiteSpace && !/^[ (]?$/.test(before)) return undefined;
  const stored = usesTextLine ? data.textModeLine : data.mathModeLine;
  // The table of shortcuts is shared: each use gets blocks of its own.
  const line = stored && assignIds([stored])[0];
  const first = line?.blocks[0];
  if (!line || !first) return undefined;
  const isInWord = usesTextLine && letter.test(before) && letter.test(sequence.charAt(0));
  if (isInWord && !isSpelling(sequence, before, line.blocks)) return undefined;

  const start = end - replacementInfo.deletedCount;
  const caret = start - end + moved;
  const insertedCount = usesTextLine
    ? replacementInfo.textModeInsertedCount
    : replacementInfo.mathModeInsertedCount;
  const isPlainText = usesTextLine
    ? replacementInfo.singleTextModeTextOnly
    : replacementInfo.singleMathModeTextOnly;

  if (isPlainText) {
    graphemeText.throwInvalidInsertedStr(first.text);
    const text = graphemeText.strPslice(block, start, end - start, first.text);
    return {
      blocks: [{ ...block, text }],
      shouldNormalizeLine: false,
      delta: { charIndex: caret + insertedCount },
    };
  }

  const marked = cursorPlacement.processCursorReplacementBlocks(line.blocks);
  const inserted = marked.blocks.map((item) =>
    blockUtils.copyFormatByMode(item, block, isTextMode),
  );
  const rest = { ...block, text: graphemeText.strPslice(block, start, end - start, "") };
  const { charIndex = insertedCount, key, selected } = marked.delta ?? {};
  return {
    blocks: blockUtils.splitBlockAndInsertMultipleModels(rest, inserted, start),
    shouldNormalizeLine: true,
    delta: { charIndex: caret + charIndex, ...(key === undefined ? {} : { key, selected }) },
    extendedCharCount: marked.extendedCharCount,
  };
}

/** As "ae" for "ä" in "Kaese" and "sq" for "²" in "msq", while "inst" for "Institute" stands for no part
 * of "against", nor "eps" for "ε" for one of "steps". */
function isSpelling(sequence: string, before: string, blocks: readonly Block[]): boolean {
  const word = blocks
    .map((block) => (blockUtils.isTextBlock(block) ? block.text : notText))
    .join("");
  const isInPlace =
    !/[\p{L}\ufffc]/u.test(word) || scripts.some((script) => script.test(before + word));
  return isInPlace && word.length <= sequence.length;
}

const scripts = [/^\p{sc=Latin}+$/u, /^\p{sc=Greek}+$/u, /^\p{sc=Cyrillic}+$/u];

/** Of the scripts that have spaces between words. */
const letter = /^\p{Cased}/u;

/** What stands in front of the place without a blank, raised and lowered parts left out. */
function findWord(block: TextBlock, index: number, previousBlocks: readonly Block[]): string {
  const texts = previousBlocks.map((other) => (blockUtils.isTextBlock(other) ? other.text : ""));
  const before = texts.join("") + graphemeText.getGraphemeString(block).substring(0, index);
  return /\S*$/.exec(before)?.[0] ?? "";
}

/** The character in front of the place; nothing at the start of the line. */
function findBefore(block: TextBlock, index: number, previousBlock: Block | undefined): string {
  if (index > 0) return graphemeText.getGraphemeString(block).charAt(index - 1);
  if (!previousBlock) return "";
  const isBracket = previousBlock.type === "single" && previousBlock.text === "(";
  return isBracket || blockUtils.isTextBlock(previousBlock)
    ? previousBlock.text.slice(-1)
    : notText;
}

const notText = "\ufffc";
