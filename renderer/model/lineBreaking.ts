/*
 * Enter has three outcomes, tried in order: a new row in a math grid, the removal of a lone
 * checkbox, or a split of the line. The row changes a block of the editor around the cell, so it
 * is handed back as an uplevelHandler; the other two change lines of the editor at hand. The split
 * comes last and takes whatever the checkbox case turns down with undefined.
 */
import type { ContainerModel } from "../editor-view/types.ts";
import { blockKinds } from "./blockKinds.ts";
import { editorVisitor } from "./editorVisitor.ts";
import { lineOps } from "./lineOps.ts";
import { modelNeighbours } from "./modelNeighbours.ts";
import { tableOps } from "./tableOps.ts";
import { tabularKeys } from "./tabularKeys.ts";
import type {
  EditResult,
  LineModel,
  TabularBlock,
  UplevelRequest,
  VisitContext,
  VisitResult,
} from "./types.ts";

const maxRows = 100;

/** Enter. In a cell of a math grid it adds a row, unless `splitsOnly`. */
export function insertNewLine(state: ContainerModel, splitsOnly = false): EditResult | undefined {
  return editorVisitor.handleEditor(state, (context): VisitResult => {
    const { compositeParent, compositeKey = "" } = context;
    const isGrid =
      blockKinds.isTabularNotBinomAndTableAndLatexTable(compositeParent) &&
      tabularKeys.isKeyInTabularFormat(compositeKey);
    // Returns even when the grid is full, so Enter there doesn't fall through to a line break in
    // the cell.
    if (isGrid && !splitsOnly) return addRowBelow(compositeParent as TabularBlock, compositeKey);
    return endChecklist(context) ?? breakLine(context);
  });
}

function addRowBelow(grid: TabularBlock, key: string): UplevelRequest | undefined {
  if (grid.row >= maxRows) return undefined;
  return {
    uplevelHandler({ editorModel, editorSelected, childSelectedBlock, childSelectedBlockIndex }) {
      // This selection belongs to the editor that holds the grid, so lineIndex is the line of the
      // grid, not one in the cell.
      const { lineIndex } = editorSelected;
      // Not `grid`: a selection inside it may have been removed since.
      const table = tableOps.insertNewRowBelow(childSelectedBlock as TabularBlock, key);
      return {
        editorModel: lineOps.replaceBlockInEditor(
          editorModel,
          table,
          lineIndex,
          childSelectedBlockIndex,
        ),
        editorSelected: {
          ...editorSelected,
          key: tabularKeys.nextRowFormKey(key),
          selected: { lineIndex: 0, charIndex: 0 },
        },
        customData: { isOneLineChanged: true },
      };
    },
  };
}

/** Enter behind a checkbox without text takes the checkbox away. */
function endChecklist(context: VisitContext): EditResult | undefined {
  const { lineIndex, charIndex } = context.editorSelected;
  const line = context.editorModel.lines[lineIndex] as LineModel;
  const isBareItem = line.blocks.length === 1 && blockKinds.isCheckbox(line.blocks[0]);
  // Position 1 is right behind the checkbox, which takes one place; with the caret at 0 the line
  // is split instead.
  if (!isBareItem || charIndex !== 1) return undefined;
  return editorVisitor.updateLineToVisitResult(
    context,
    { ...line, blocks: [] },
    { lineIndex, charIndex: 0 },
    { isOneLineChanged: true },
  );
}

function breakLine(context: VisitContext): EditResult {
  const { lineIndex, charIndex } = context.editorSelected;
  const line = context.editorModel.lines[lineIndex] as LineModel;
  const [before, after] = lineOps.splitLineAt(line, charIndex);
  // More than one block means that something stands between checkbox and caret. With a checkbox
  // and "ab", a caret at 2 gives a next line of checkbox and "b", caret at 1. A caret at 1 leaves
  // the checkbox alone in front, and "ab" moves down without one.
  const goesOnWithChecklist = before.blocks.length > 1 && blockKinds.isCheckbox(before.blocks[0]);
  const next = goesOnWithChecklist
    ? { ...after, blocks: [modelNeighbours.getModelByName("\\checkbox"), ...after.blocks] }
    : after;
  return editorVisitor.updateLinesToVisitResult(
    context,
    [before, next],
    { lineIndex: lineIndex + 1, charIndex: goesOnWithChecklist ? 1 : 0 },
    { isOneLineChanged: !!context.compositeParent },
  );
}
