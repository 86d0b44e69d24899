/*
 * Puts lines at the caret or in place of the selection, be they pasted, typed or built around what
 * was selected. The exported functions first pick the target: a diagram, the cells of a table or a
 * line of text. Text goes through `insertLinesToLine`, which has `lineOps.insertLinesAt` merge the
 * lines with the one at the caret, works out the new caret from the old line, and adjusts list
 * starts last, on the finished model.
 */
import { blockKinds } from "../records/blockKinds.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelNeighbours } from "../records/modelNeighbours.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type {
  Block,
  ClipboardEnvelope,
  CompositeBlock,
  CursorRoute,
  EditingContext,
  EditResult,
  LineModel,
  SelectionContext,
  TabularBlock,
  VisitContext,
} from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";
import { tableOps } from "../tables/tableOps.ts";
import { tabularKeys } from "../tables/tabularKeys.ts";
import { canJoin, joinBlockLists } from "./blockJoining.ts";
import type { MarkedLines } from "./cursorPlacement.ts";
import { editorVisitor } from "./editorVisitor.ts";
import { keepNotes } from "./keptNotes.ts";
import { type CopiedAs, lineOps, type PlaceOfNew, splitBlocksAt } from "./lineOps.ts";
import { listStart } from "./listStart.ts";
import { insertOnOwnLine } from "./ownLine.ts";
import { goBelowBlock } from "./writingLine.ts";
import { printPunctuation } from "./writtenPunctuation.ts";

const { mapItems, merge } = immutableUpdate;

type Lines = readonly LineModel[];

/** Where the caret goes: behind the content, or to a place inside it. */
type Caret = "behind" | CursorRoute;

/** Puts lines in place of the selection, or at the caret. */
export function insertLines(
  lines: Lines,
  state: EditingContext,
  envelope?: ClipboardEnvelope,
): EditResult | undefined {
  if (state.isDiagramSelected) return mergeIntoDiagram(lines, state, envelope);
  if (envelope && takesCells(state, envelope)) {
    const cells = lines[0]?.blocks[0];
    // Copied cells without a first block give no edit. If the first block isn't tabular, the lines
    // go in as ordinary content below.
    if (!cells) return undefined;
    if (blockKinds.isTabularCompositeBlock(cells)) {
      return replaceCells(cells as CompositeBlock as TabularBlock, state, envelope);
    }
  }
  const fitting = state.isAtSubSuperScript() ? joinLines(lines) : lines;
  const isTextMode = state.isTextModeSelected();
  // Content without an envelope and plain text count as new, so they may take the chosen style and
  // the format of what they replace. A copy with formats of its own passes undefined, and
  // `insertLinesToLine` then hands on neither.
  const asNew = !envelope || envelope.isPureText ? { chosen: state.chosenStyle } : undefined;
  return editorVisitor.handleEditor(state, (context) =>
    insertLinesToLine(context, fitting, isTextMode, "behind", asNew, envelope),
  );
}

export function replaceLines(
  state: SelectionContext,
  isTextMode: boolean,
  lines: Lines,
): EditResult | undefined {
  // The empty object still marks the lines as new. Unlike undefined, it lets the format of the
  // removed block count, but there is no chosen style.
  return editorVisitor.handleEditor(state, (context) =>
    insertLinesToLine(context, lines, isTextMode, "behind", {}),
  );
}

/**
 * Inserts what `enclose` makes of the selected lines, and puts the caret where its marker was. There
 * are no lines when nothing but empty ones is selected. When it makes nothing, the selection stays.
 */
export function insertAround(
  state: EditingContext,
  enclose: (selected: Lines) => MarkedLines | undefined,
): EditResult | undefined {
  // No selected lines are handed over for a diagram, so `enclose` works as if nothing had content.
  if (state.isDiagramSelected) return mergeIntoDiagram(enclose([])?.lines ?? [], state, undefined);
  // Carries the count out of the callback to the step behind the visit. It stays undefined when
  // nothing was enclosed.
  let selectedCharCount: number | undefined;
  const result = editorVisitor.encloseSelection(state, (context) => {
    const { removedLines = [] } = context;
    const hasContent = removedLines.some(({ blocks }) => blocks.length > 0);
    const enclosed = enclose(hasContent ? removedLines : []);
    if (!enclosed) return undefined;
    const { lines, delta, extendedCharCount } = enclosed;
    selectedCharCount = extendedCharCount;
    const fitting = state.isAtSubSuperScript() ? joinLines(lines) : lines;
    // A `delta` with a key points inside a composite block. If that block is all there is, it goes
    // in through `insertOnOwnLine`, and the ordinary merge below is skipped.
    const block = delta?.key === undefined ? undefined : findOnlyBlock(lines);
    if (block) return insertOnOwnLine(context, block, delta);
    // What is still there keeps its notes and its format itself.
    const place = delta ? { ...context, removedLines: undefined } : context;
    // Enclosed content was in the document before and isn't new. Only what is made around nothing
    // takes the chosen style.
    const asNew = hasContent ? undefined : { chosen: state.chosenStyle };
    const edit = insertLinesToLine(
      place,
      fitting,
      state.isTextModeSelected(),
      delta ?? "behind",
      asNew,
    );
    return edit && printPunctuation(edit, place.editorSelected, state);
  });
  const edit = result && selectBehindCaret(result, selectedCharCount);
  // `enclose` can run twice for one edit, the second time on a state without shortcuts, so it
  // mustn't depend on being called once.
  return withTyped(edit, () => insertAround(state.withoutShortcuts(), enclose));
}

/** The one that fills its line and comes with nothing else; an empty line may end it. */
function findOnlyBlock([first, ...others]: Lines): Block | undefined {
  const isOnly = !first?.style && others.every(({ blocks }) => blocks.length === 0);
  return isOnly && modelQueries.isSingeLineBlockInLine(first) ? first?.blocks[0] : undefined;
}

/** A styled marker leaves a character behind the caret that comes out selected. */
export function selectBehindCaret(result: EditResult, count: number | undefined): EditResult {
  if (!count || result.editorExtendedSelected) return result;
  // The caret may lie inside nested blocks, so only the innermost position is moved. At 3 with a
  // count of 1, the characters from 3 to 4 come out selected.
  const { charIndex } = modelQueries.findLeafSelected(result.editorSelected);
  const end = { charIndex: charIndex + count };
  return {
    ...result,
    editorExtendedSelected: modelQueries.changeLeafSelected(result.editorSelected, end),
  };
}

/** Where typed signs have become others, undo wants to know the edit without that. */
export function withTyped(
  edit: EditResult | undefined,
  insertAsTyped: () => EditResult | undefined,
): EditResult | undefined {
  // The second insertion is made only for an edit marked `isReplaced`. If it gives nothing, the
  // edit stays without `asTyped`.
  const asTyped = edit?.customData?.isReplaced ? insertAsTyped() : undefined;
  return edit && asTyped ? { ...edit, customData: { ...edit.customData, asTyped } } : edit;
}

/** Raised text has one line only. */
function joinLines(lines: Lines): Lines {
  // Empty lines drop out and a space goes between the others: "a", an empty line and "b" become "a
  // b", in the line of "a" with its id and style.
  const [first, ...others] = lines.filter(({ blocks }) => blocks.length > 0);
  // Of nothing but empty lines the first remains. An empty list stays empty, for which
  // `insertLinesToLine` gives no edit.
  if (!first) return lines.slice(0, 1);
  const join = (blocks: readonly Block[], line: LineModel) =>
    joinBlockLists(joinBlockLists(blocks, [modelFactory.createTextBlock(" ")]), line.blocks);
  return [{ ...first, blocks: others.reduce(join, first.blocks) }];
}

function mergeIntoDiagram(
  lines: Lines,
  state: EditingContext,
  envelope: ClipboardEnvelope | undefined,
): EditResult | undefined {
  return editorVisitor.handleEditor(
    state,
    ({ editorModel, editorSelected }) => {
      const { lineIndex, charIndex } = editorSelected;
      const line = editorModel.lines[lineIndex];
      const found = line && modelQueries.blockFromIndex(line, charIndex);
      if (!blockKinds.isDiagramBlock(found?.block)) return undefined;
      const merged = modelNeighbours.mergeLines(lines, found.block, editorSelected, {
        retainShapesInHeight: !!envelope,
        docWidth: state.docWidth,
        dgInstance: envelope?.dgInstance,
        originalPastedLines: envelope?.lines,
      });
      // Getting the same object back counts as no change, so no edit is made.
      if (merged.block === found.block) return undefined;
      return {
        editorModel: lineOps.replaceBlockInEditor(
          editorModel,
          merged.block,
          lineIndex,
          found.blockIndex,
        ),
        editorSelected: merged.selected,
      };
    },
    false,
  );
}

/** Copied cells go over others, those of a text also over those of a formula. A binomial and a
 * piecewise plot keep their shape. */
export function takesCells(state: EditingContext, envelope: ClipboardEnvelope): boolean {
  // Cells of a formula don't go over those of a text. When this is false, `insertLines` puts the
  // copy in as ordinary content.
  return (
    envelope.isTabularCellsSelected &&
    (envelope.isTextMode || !state.isTextModeSelected()) &&
    (state.isAtTabularCell() || state.isTabularCellsSelected()) &&
    !state.findBinomSelected() &&
    !state.isPlotCasesSelected()
  );
}

function replaceCells(
  cells: TabularBlock,
  state: EditingContext,
  { keepsCellFormat, ownIds }: ClipboardEnvelope,
): EditResult | undefined {
  return editorVisitor.travelForTabular(
    state,
    ({ keys, editor, selected: { lineIndex, charIndex }, block, blockIndex }) => {
      // Only the top left corner of the selection is passed on, not its size. With rows 1 to 2 and
      // columns 2 to 3 selected, the copy is placed from row 1, column 2, and the caret goes to
      // the start of that cell.
      const { minRow, minCol } = tabularKeys.getMinMaxTabularKeyIndex(keys);
      const key = tabularKeys.getKeyFromRowCol(minRow, minCol);
      const table = tableOps.replaceAtKey(block, key, cells, keepsCellFormat, ownIds);
      return {
        editorModel: lineOps.replaceBlockInEditor(editor, table, lineIndex, blockIndex),
        editorSelected: { lineIndex, charIndex, key, selected: { lineIndex: 0, charIndex: 0 } },
      };
    },
  );
}

function insertLinesToLine(
  place: VisitContext,
  given: Lines,
  isTextMode: boolean,
  caret: Caret,
  asNew: Pick<PlaceOfNew, "chosen"> | undefined,
  copiedAs?: CopiedAs,
): EditResult | undefined {
  const lines = mapItems(given, (line) =>
    merge(line, { blocks: mapItems(line.blocks, (block) => keepNotes(block, place)) }),
  );
  // The empty line below is for words. Lines that begin with a break lead below the block themselves.
  const isBlock = modelQueries.isFirstLineWithSingleBlockLine(lines);
  const hasBreak = lines.length > 1 && lines[0]?.blocks.length === 0;
  // `goBelowBlock` may move the place, so from here on the line, the caret and the model are read
  // from `context`, not from `place`.
  const context = isBlock || hasBreak ? place : goBelowBlock(place, lines[0]?.blocks ?? []);
  const { lineIndex, charIndex } = context.editorSelected;
  const line = context.editorModel.lines[lineIndex];
  if (!line || lines.length === 0) return undefined;
  // This comes before the merge, so that lines which end up on their own below the first have the
  // alignment as well.
  const fitting = context.compositeKey === "caption" ? alignLike(line, lines) : lines;
  // The result replaces the whole of `line`, with the words in front of the caret and behind it
  // included.
  const inserted = lineOps.insertLinesAt(
    line,
    charIndex,
    fitting,
    isTextMode,
    asNew && { ...asNew, removed: context.firstRemoved },
    copiedAs,
  );
  // Both ways measure on the old `line`: `findEnd` what was behind the caret, `findMarker` what
  // was in front. The line index that they give counts from the first inserted line.
  const selected =
    caret === "behind"
      ? findEnd(line, charIndex, inserted)
      : findMarker(line, charIndex, lines, caret);
  const result = editorVisitor.updateLinesToVisitResult(context, inserted, {
    ...selected,
    lineIndex: lineIndex + selected.lineIndex,
  });
  // Takes the lines from before and after the edit and the stretch that is new. `lines[0]` exists
  // here, since an empty list has returned above.
  const joined = listStart.join(
    result.editorModel.lines,
    context.editorModel.lines,
    lineIndex,
    inserted.length,
    lines[0] as LineModel,
  );
  return { ...result, editorModel: { ...result.editorModel, lines: joined } };
}

/** The lines of a caption stand below each other, at the side that it has. */
const alignLike = ({ style }: LineModel, lines: Lines): Lines =>
  mapItems(lines, (line) => blockStyles.setLineStyle(line, "align", style?.align));

/** Behind the inserted content, which is where what was behind the caret begins. */
function findEnd(line: LineModel, charIndex: number, inserted: Lines): CursorRoute {
  // Counting from the end needs no knowledge of how the lines were joined. With "xy" put into
  // "abcd" behind "ab", 2 remain behind the caret, and 6 - 2 = 4 is the place behind "abxy".
  const rest = toRawLength(line) - modelQueries.toRawIndex(line, charIndex);
  const last = inserted.at(-1) as LineModel;
  return {
    lineIndex: inserted.length - 1,
    charIndex: modelQueries.caretBehindRaw(last, toRawLength(last) - rest),
  };
}

/**
 * An infinite position stands for the end of the line, whatever its length.
 */
const toRawLength = (line: LineModel) => modelQueries.toRawIndex(line, Number.POSITIVE_INFINITY);

function findMarker(line: LineModel, charIndex: number, [first]: Lines, marker: CursorRoute) {
  const [head] = splitBlocksAt(line, charIndex);
  // The same test as in `joinHead` of `lineOps`, and it has to stay in step with it: words that
  // can't join the first line keep their own, and the content begins one line lower.
  const startsBelow = !canJoin(head, first?.blocks ?? []);
  // With the caret at 3 and a marker at 2 in the first line, the result is 5 when the words join,
  // or 2 one line lower when they don't. A marker in a later line keeps its position, as no words
  // stand in front there.
  return {
    ...marker,
    lineIndex: marker.lineIndex + (startsBelow ? 1 : 0),
    charIndex: marker.charIndex + (startsBelow || marker.lineIndex > 0 ? 0 : charIndex),
  };
}
