/*
 * Turns typed text or a chosen block into an edit at the caret or over the selection. insertInput
 * picks the walk: input that can take the selection in goes through
 * editorVisitor.encloseSelection, the rest through handleEditor. Both end in a visit that either
 * sets a bracket pair around the removed lines or calls insertInputToLine. There the block is
 * filled and styled, put into the line, and the caret is worked out from the finished line.
 */
import { blockKinds } from "../records/blockKinds.ts";
import { blockUtils } from "../records/blockUtils.ts";
import { idGenerator } from "../records/idGenerator.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelNeighbours } from "../records/modelNeighbours.ts";
import { modelQueries } from "../records/modelQueries.ts";
import { modelSerializer } from "../records/modelSerializer.ts";
import { placeRules } from "../records/placeRules.ts";
import type {
  Block,
  CursorRoute,
  EditingContext,
  EditResult,
  LineModel,
  ShortcutMatcher,
  VisitContext,
} from "../records/types.ts";
import type { InsertOptions } from "./blockInsertion.ts";
import { editorVisitor } from "./editorVisitor.ts";
import { fillElement } from "./enclosing.ts";
import { keepNotes } from "./keptNotes.ts";
import { selectBehindCaret, withTyped } from "./lineInsertion.ts";
import { lineOps, splitBlocksAt } from "./lineOps.ts";
import { insertOnOwnLine } from "./ownLine.ts";
import { turnToTyped } from "./rtlDetector.ts";
import { typedFormat } from "./typedFormat.ts";
import { goBelowBlock } from "./writingLine.ts";
import { printPunctuation } from "./writtenPunctuation.ts";

type Input = string | Block;

/** What the symbol that was chosen asks of its place. */
interface InsertInfo {
  /**
   * Puts the caret at the inserted block with `controlled` set, instead of behind or inside it.
   */
  readonly selectControlled?: boolean | undefined;
}

/** Types a text, or puts in a block; a selection goes, or into the block. */
export function insertInput(
  typed: Input,
  state: EditingContext,
  info?: InsertInfo,
): EditResult | undefined {
  // `typed` itself stays as it was, because the repetition at the end starts from it again.
  const input = state.extendedCursorSelected ? openHiddenElements(typed) : typed;
  const brackets = getBracketAroundPair(input, state);
  // Both kinds of input need the removed lines as content, and both may find that these can't
  // stand there.
  const wantsRemovedLines = !!brackets || blockUtils.isCompositeBlockWithNestedEditor(input);
  // Each of several cells gets one of its own.
  const takeInput = () =>
    typeof input !== "string" && state.isTabularCellsSelected()
      ? (modelSerializer.cloneLine(modelFactory.createLineFromBlock(input)).blocks[0] as Block)
      : input;
  // A bracket for which no lines were removed is inserted like any other input.
  const visit = (context: VisitContext): EditResult | undefined =>
    brackets && context.removedLines && context.removedLines.length > 0
      ? insertPairsTo(context, brackets, context.removedLines)
      : insertInputToLine(context, takeInput(), state, info);
  const result = wantsRemovedLines
    ? editorVisitor.encloseSelection(state, visit)
    : editorVisitor.handleEditor(state, visit);
  const edit = result && selectBehindCaret(result, result.customData?.extendedCharCount);
  // The repetition starts from the original input and state, only with the shortcuts off.
  return withTyped(edit, () => insertInput(typed, state.withoutShortcuts()));
}

/** Limits and labels that show only when asked for: one of them takes the selection. */
function openHiddenElements(input: Input): Input {
  if (typeof input === "string" || input.type !== "composite") return input;
  const meta = modelNeighbours.getMetaDataByName(input.text);
  // Blocks that already show elements keep them. The others get an empty editor for each element
  // in their metadata, as there would be nowhere to put the selection otherwise.
  if (!meta?.keyInsertOnSelection || Object.keys(input.elements).length > 0) return input;
  const keys = Object.keys(meta.elements);
  const elements = keys.map((key) => [key, modelFactory.createEmptyEditor()]);
  return { ...input, elements: Object.fromEntries(elements) };
}

/**
 * Looked up by what was typed. A closing bracket is no key here, so typing one over a selection
 * replaces it.
 */
const bracketPairs: Readonly<Record<string, readonly [open: string, close: string]>> = {
  "|": ["\\left|", "\\right|"],
  "(": ["(", ")"],
  "[": ["[", "]"],
  "{": ["{", "}"],
  "<": ["\\left\\angle", "\\right\\angle"],
};

/** A bracket that is typed over a selection in math goes around it, but replaces words there. */
function getBracketAroundPair(input: Input, state: EditingContext) {
  if (!state.extendedCursorSelected || placeRules.placeKind(state) !== "math") return undefined;
  if (typeof input === "string") return bracketPairs[input];
  return input.type === "single" ? bracketPairs[input.text] : undefined;
}

/**
 * Writes the removed lines back with a bracket at each end. With `ab` removed between x and y, the
 * line becomes `x(ab)y`.
 */
function insertPairsTo(
  context: VisitContext,
  [open, close]: readonly [string, string],
  removed: readonly LineModel[],
): EditResult {
  const { lineIndex, charIndex } = context.editorSelected;
  const line = context.editorModel.lines[lineIndex] as LineModel;
  const [head, tail] = splitBlocksAt(line, charIndex);
  // A bracket takes its format from the block that it touches inside the pair, and stays plain
  // where that line is empty.
  const bracket = (command: string, neighbour: Block | undefined) => {
    const block = modelFactory.createSingleBlock(command);
    return neighbour ? blockUtils.copyFormatByMode(block, neighbour, false) : block;
  };
  const last = removed.length - 1;
  // The first line gets what stood before the caret, the last one what stood behind it. For a
  // single line both are true, so it gets everything.
  const lines = removed.map(({ blocks, ...rest }, index) => ({
    // The line that the selection came from stays in the document with its id.
    ...(index === 0 ? line : { ...rest, id: idGenerator.nextId() }),
    blocks: [
      ...(index === 0 ? [...head, bracket(open, blocks[0])] : []),
      ...blocks,
      ...(index === last ? [bracket(close, blocks.at(-1)), ...tail] : []),
    ],
  }));
  const end = modelQueries.getTotalChar(lines[last]?.blocks ?? []);
  // The caret stands behind the closing bracket: in `x(ab)y` the line counts 6 and the tail 1,
  // which gives 5. With three removed lines it is two lines further down.
  return editorVisitor.updateLinesToVisitResult(context, lines, {
    lineIndex: lineIndex + last,
    charIndex: end - modelQueries.getTotalChar(tail),
  });
}

/**
 * Prepares the block, puts it into the caret's line and finds the new caret. The steps build on
 * each other, so their order matters.
 */
function insertInputToLine(
  place: VisitContext,
  input: Input,
  state: EditingContext,
  info: InsertInfo | undefined,
): EditResult | undefined {
  const isTextMode = state.isTextModeSelected();
  const given =
    typeof input === "string"
      ? modelFactory.createTextBlock(input)
      : assignRemovedLine(input, place.removedLines, state);
  // The selection can't stand in this block. Giving nothing lets encloseSelection keep it and tell
  // the user.
  if (!given) return undefined;
  // Text takes over the removed style in any mode, other blocks only where they are part of a
  // text.
  const isStyled = blockUtils.isTextBlock(given) || (isTextMode && blockKinds.isPartOfText(given));
  const styled = isStyled ? formatLikeRemoved(given, place, isTextMode) : given;
  const block = blockUtils.isTextBlock(styled) ? keepNotes(styled, place) : styled;
  // A block that fills its line takes another way, and none of the steps below apply to it.
  if (blockKinds.isSingeLineBlock(block)) {
    const controlled = { lineIndex: 0, charIndex: 0, controlled: true };
    return insertOnOwnLine(place, block, info?.selectControlled ? controlled : undefined);
  }

  // From here on `context` counts and not `place`, as the caret may have moved to another line.
  const context = goBelowBlock(place, [block]);
  // The blank after a displayed formula parts no words: they begin a line.
  if (input === " " && context !== place) return context;
  const { lineIndex, charIndex } = context.editorSelected;
  const line = context.editorModel.lines[lineIndex] as LineModel;
  const options = getInsertOptions(state);
  const inserted = lineOps.insertModelAt(line, charIndex, block, options);
  // The chosen symbol's wish comes first, then the caret that the insertion itself reports, and
  // only then the place behind the block.
  const selected = info?.selectControlled
    ? { lineIndex, charIndex, controlled: true }
    : inserted.selected
      ? { lineIndex, ...inserted.selected }
      : findCaretBehind(block, context, inserted.line);
  const edit = editorVisitor.updateLineToVisitResult(
    context,
    isTextMode && !state.disableAutoAlignRTL
      ? handleRTLAutoDetect(block, inserted.line, state)
      : inserted.line,
    selected,
    inserted.notes,
  );
  // Gets the caret from before the insertion, while the edit already holds the one after it.
  return printPunctuation(edit, context.editorSelected, state);
}

function formatLikeRemoved(
  block: Block,
  { editorModel, editorSelected: { lineIndex, charIndex }, firstRemoved }: VisitContext,
  isTextMode: boolean,
): Block {
  const line = editorModel.lines[lineIndex] as LineModel;
  const style = firstRemoved && typedFormat.insteadOf(firstRemoved, line, charIndex, isTextMode);
  // A style that the block brings along wins over the one taken from the removed content.
  return style ? { ...block, style: { ...style, ...block.style } } : block;
}

function findCaretBehind(block: Block, context: VisitContext, line: LineModel): CursorRoute {
  const { lineIndex, charIndex } = context.editorSelected;
  if (!blockUtils.isTextBlock(block)) {
    return modelQueries.buildSelectedForInsertedNewModel(block, { lineIndex, charIndex });
  }
  // Counts in the line as it was before the insertion: from raw index 4 a word of 3 letters ends
  // at 7. That index is then turned into a caret position in the new line, where blocks may have
  // been joined or parted.
  const before = context.editorModel.lines[lineIndex] as LineModel;
  const end = modelQueries.toRawIndex(before, charIndex) + block.text.length;
  return { lineIndex, charIndex: modelQueries.caretBehindRaw(line, end) };
}

/** The removed selection goes into the part of the composite that is meant for it. */
function assignRemovedLine(
  block: Block,
  removedLines: readonly LineModel[] | undefined,
  state: EditingContext,
): Block | undefined {
  // A selection of nothing but a line break has lines without blocks, and the block then goes in
  // unfilled.
  const hasContent = removedLines?.some((line) => line.blocks.length > 0);
  if (!removedLines || !hasContent || !blockUtils.isCompositeBlockWithNestedEditor(block)) {
    return block;
  }
  const meta = modelNeighbours.getMetaDataByName(block.text);
  // A grid takes the content in its first cell. Other blocks use the element named in their
  // metadata, or else their first one.
  const key = blockKinds.isTabularCompositeBlock(block)
    ? "0_0"
    : (meta?.keyInsertOnSelection ?? Object.keys(block.elements)[0]);
  return meta?.noInnerInsert || key === undefined
    ? block
    : fillElement(block, key, removedLines, state);
}

function handleRTLAutoDetect(block: Block, line: LineModel, state: EditingContext): LineModel {
  if (!blockUtils.isTextBlock(block)) return line;
  // Without a joint selection the index is -1, which finds no line.
  const rootLine = state.model.lines[state.getJointSelected()?.lineIndex ?? -1];
  // On a root line, `line` is itself the root line, so no second one is passed.
  return turnToTyped(line, block.text, state.isRootLineSelected() ? undefined : rootLine);
}

/**
 * Shared by all calls and kept once it is made.
 */
let zSpecMathcher: ShortcutMatcher | undefined;

/** A Z notation box has shortcuts of its own, made on first use. */
export function getInsertOptions(state: EditingContext): InsertOptions {
  // Outside such a box the matcher is neither made nor used, even if it exists already.
  if (state.insideZSpec()) zSpecMathcher ??= modelNeighbours.createZSpecMatcher();
  const shortcutMatcher = state.insideZSpec() ? zSpecMathcher : state.shortcutMatcher;
  // `keepsTyped` turns off both the shortcuts and the start of lists, so that the input stays as
  // it was typed. Lists also start only on a root line.
  return {
    isTextMode: state.isTextModeSelected(),
    startsLists: state.isRootLineSelected() && !state.keepsTyped,
    isCodeSection: state.insideCodeSection(),
    isInsideTextSymbol: state.isInsideTextSymbol(),
    shortcutMatcher: state.keepsTyped ? undefined : shortcutMatcher,
    liDefaultsProvider: state.liDefaultsProvider,
  };
}
