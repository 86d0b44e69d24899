/*
 * Decides what Enter does at the caret: add a grid row, begin a line below a block, end a
 * checklist, or split the line. `insertNewLine` tries these in that order within one editor visit,
 * and the first that applies gives the result. For a grid the visit answers with a request instead
 * of an edited model, because the row belongs to the block around the cell.
 */
import { blockKinds } from "../records/blockKinds.ts";
import { blockUtils } from "../records/blockUtils.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelNeighbours } from "../records/modelNeighbours.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type {
  Block,
  EditingContext,
  EditResult,
  LineModel,
  SelectionContext,
  TabularBlock,
  UplevelRequest,
  VisitContext,
  VisitResult,
} from "../records/types.ts";
import { tableOps } from "../tables/tableOps.ts";
import { tabularKeys } from "../tables/tabularKeys.ts";
import { joinBlocks } from "./blockJoining.ts";
import { editorVisitor } from "./editorVisitor.ts";
import { withoutHeading } from "./lawfulLines.ts";
import { lineOps } from "./lineOps.ts";
import { beginLineBelow, isBehindBlock } from "./writingLine.ts";

const maxRows = 100;

/** Enter. In a cell of a math grid it adds a row, unless `splitsOnly`. */
export function insertNewLine(state: EditingContext, splitsOnly = false): EditResult | undefined {
  return editorVisitor.handleEditor(state, (context): VisitResult => {
    const { compositeParent, compositeKey = "" } = context;
    const isGrid =
      blockKinds.isTabularNotBinomAndTableAndLatexTable(compositeParent) &&
      tabularKeys.isKeyInTabularFormat(compositeKey);
    if (isGrid && !splitsOnly) return addRowBelow(compositeParent as TabularBlock, compositeKey);
    const { editorModel, editorSelected } = context;
    const { lineIndex, charIndex } = editorSelected;
    const line = editorModel.lines[lineIndex];
    if (line && isBehindBlock(line, charIndex)) return beginLineBelow(editorModel, lineIndex);
    // Without `endChecklist` the split would keep the bare checkbox and only open an empty line
    // below it.
    return endChecklist(context) ?? breakLine(context, splitsOnly);
  });
}

function addRowBelow(grid: TabularBlock, key: string): UplevelRequest | undefined {
  // `insertNewLine` returns this undefined as it is, so Enter in a full grid doesn't fall back to
  // splitting the line in the cell. With 99 rows one more is still added.
  if (grid.row >= maxRows) return undefined;
  return {
    uplevelHandler({ editorModel, editorSelected, childSelectedBlock, childSelectedBlockIndex }) {
      // This is the line that holds the grid, not the one in the cell: the handler works on the
      // editor one level up.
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
  if (!isBareItem || charIndex !== 1) return undefined;
  return editorVisitor.updateLineToVisitResult(
    context,
    { ...line, blocks: [] },
    { lineIndex, charIndex: 0 },
    { isOneLineChanged: true },
  );
}

function breakLine(context: VisitContext, splitsOnly: boolean): EditResult {
  const { lineIndex, charIndex } = context.editorSelected;
  const line = context.editorModel.lines[lineIndex] as LineModel;
  // At position 0 of a line with content, `before` is a new empty line and `after` the old one
  // with its id. Further in, `before` keeps the id and `after` is new.
  const [before, after] = lineOps.splitLineAt(line, charIndex);
  const begin = getNextLineBegin(context, before, after);
  // Behind a heading people write text.
  const rest = after.blocks.length === 0 && !splitsOnly ? withoutHeading(after) : after;
  const next =
    begin.length > 0 ? joinBlocks({ ...rest, blocks: [...begin, ...rest.blocks] }) : rest;
  // The caret goes behind what was put in front: at 4 after an indent of four spaces, at 0 when
  // there is none.
  return editorVisitor.updateLinesToVisitResult(
    context,
    [before, next],
    { lineIndex: lineIndex + 1, charIndex: modelQueries.getTotalChar(begin) },
    { isOneLineChanged: !!context.compositeParent },
  );
}

/** To the line below a block that fills its own; in a list the next item. */
export function insertLineBelow(state: SelectionContext): EditResult | undefined {
  return editorVisitor.handleEditor(state, ({ editorModel, editorSelected }) =>
    beginLineBelow(editorModel, editorSelected.lineIndex),
  );
}

/** A checklist goes on with another checkbox, and code as far in as the line before. */
function getNextLineBegin(
  { compositeParent }: VisitContext,
  { blocks }: LineModel,
  after: LineModel,
): Block[] {
  const [first] = blocks;
  // Both halves count, so a checkbox whose text lies wholly behind the caret still goes on (1 + 1
  // blocks), while a bare one doesn't.
  if (blocks.length + after.blocks.length > 1 && blockKinds.isCheckbox(first)) {
    return [modelNeighbours.getModelByName("\\checkbox")];
  }
  if (!blockKinds.isCodeSection(compositeParent) || !blockUtils.isTextBlock(first)) return [];
  // Only the text in front of the caret is read. Behind two of four leading spaces this finds two,
  // and the other two are already in `after`, so the new line has four again.
  const [indent = ""] = /^[ \t]*/.exec(first.text) ?? [];
  return indent ? [modelFactory.createTextBlock(indent)] : [];
}
