/*
 * Gathers the edits of the caret and the selection into one object, taking most of them from
 * neighbouring modules. The functions written out here mostly hand a callback to
 * editorVisitor.handleEditor, which supplies the context of the edited text, and a callback that
 * returns undefined makes no edit. Two functions only read, giving lines for the selection or for
 * a diagram, while the composition edit swaps part of one text block and moves the caret along.
 */
import { logService } from "../environment/logService.ts";
import { blockKinds } from "../records/blockKinds.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelNeighbours } from "../records/modelNeighbours.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type { EditingContext, EditResult, LineModel, SelectionContext } from "../records/types.ts";
import { insertTabForCodeSection } from "./codeSectionIndentation.ts";
import { editorVisitor } from "./editorVisitor.ts";
import { leaveRemoved, removeCurrent, removeCurrentForDelete } from "./elementRemoval.ts";
import { getInsertOptions, insertInput } from "./inputInsertion.ts";
import { insertLineBelow, insertNewLine } from "./lineBreaking.ts";
import { insertAround, insertLines, replaceLines, withTyped } from "./lineInsertion.ts";
import { lineOps } from "./lineOps.ts";

/**
 * The edits of the caret and the selection. Each takes the editor's state and gives the new root
 * with the new routes, or nothing when the edit changes nothing.
 */
export const insertRemoveOps = {
  insertInput,
  insertLines,
  insertAround,
  replaceLines,
  insertNewLine,
  insertLineBelow,
  insertTabForCodeSection,
  replaceTextForComposition,

  removeCurrent,
  removeCurrentForDelete,
  removeSelection: (state: SelectionContext): EditResult | undefined =>
    editorVisitor.handleEditor(state, leaveRemoved),

  getSelectionData,
  extractDiagramSelected,
};

/**
 * Runs the visitor only to look at what a removal would take out. The callback stores removedLines
 * and returns undefined, so no new root comes of it. The result stays an empty list if no lines
 * are reported.
 */
function getSelectionData(state: SelectionContext): readonly LineModel[] {
  let lines: readonly LineModel[] = [];
  editorVisitor.handleEditor(
    state,
    ({ removedLines }) => {
      lines = removedLines ?? [];
      return undefined;
    },
    false,
    true,
  );
  return lines;
}

/** The selected diagram, or one made of its selected entities. */
function extractDiagramSelected(state: EditingContext): readonly LineModel[] {
  const diagram = state.selectedBlockModel;
  if (!blockKinds.isDiagramBlock(diagram)) return [];
  // Missing and empty ids are treated alike: the whole diagram is taken, not a diagram without
  // entities.
  const ids = state.leafCursorSelected?.controlSelectedInfo?.selectedIds;
  const selected = ids?.length
    ? modelNeighbours.extractSelectedEntities(diagram, new Set(ids))
    : diagram;
  return [modelFactory.createLineFromBlock(selected)];
}

/**
 * Replaces the text that an input method is composing.
 *
 * @param start where the composed text begins in the line
 * @param length of the composed text so far
 */
function replaceTextForComposition(
  text: string,
  start: number,
  length: number,
  state: EditingContext,
): EditResult | undefined {
  const edit = editorVisitor.handleEditor(state, (context) => {
    const { lineIndex, charIndex } = context.editorSelected;
    const line = context.editorModel.lines[lineIndex] as LineModel;
    // The block is looked up by the start of the composed text, not by the caret, which may
    // already stand further on.
    const found = modelQueries.blockFromIndex(line, start);
    if (!found) {
      logService.warn("Composition wrong: replace Text To Line with Block null");
      return undefined;
    }
    const { block, blockIndex, startIndex } = found;
    if (block.type) {
      logService.warn("Composition wrong: replace Text for Block which is composite");
      return undefined;
    }
    // The offset passed on counts from the block, not the line: with start 7 in a block that
    // begins at 5, it is 2. The blocks before it go along as well.
    const { blocks, delta, shouldNormalizeLine, stopComposition } =
      lineOps.replaceTextInBlockForComposition(
        start - startIndex,
        length,
        text,
        block,
        getInsertOptions(state),
        line.blocks.slice(0, blockIndex),
      );
    // One block may become several, so the new ones are spliced in at its index. If none is left,
    // removeBlock takes the block out instead.
    const replaced =
      blocks.length > 0
        ? { ...line, blocks: line.blocks.toSpliced(blockIndex, 1, ...blocks) }
        : lineOps.removeBlock(line, blockIndex);
    // The spread comes first so that the absolute position wins over the relative one: a caret at
    // 5 with a delta of 1 ends at 6, not at 1.
    return editorVisitor.updateLineToVisitResult(
      context,
      shouldNormalizeLine ? lineOps.joinBlocksAndNormalizeStyleForLine(replaced) : replaced,
      { ...delta, lineIndex, charIndex: charIndex + delta.charIndex },
      { stopComposition, isReplaced: stopComposition },
    );
  });
  // The callback repeats the same replacement with the same start and length on the state without
  // shortcuts. It runs only if withTyped calls it.
  return withTyped(edit, () =>
    replaceTextForComposition(text, start, length, state.withoutShortcuts()),
  );
}
