import { blockKinds } from "../records/blockKinds.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type { Block, EditorModel, LineModel, TabularBlock } from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";
import { emptyLineFormat } from "../styles/emptyLineFormat.ts";
import type { StyleAction } from "../styles/styleActions.ts";
import { tableBehaviors } from "../tables/tableBehaviors.ts";
import { tableOps } from "../tables/tableOps.ts";
import { tabularKeys } from "../tables/tabularKeys.ts";
import {
  canJoin,
  joinBlockLists,
  joinBlocksAndNormalizeStyleForLine,
  keepNumber,
} from "./blockJoining.ts";
import { splitBlocksAt } from "./lineOps.ts";
import { listStart } from "./listStart.ts";
import type { SelectionRange } from "./SelectionRange.ts";

type Lines = readonly LineModel[];

/**
 * Reads, removes and styles what a selection covers, in the lines of the editor that holds both of
 * its ends.
 */
export const selectionOps = {
  getSelectionData,
  removeSelection,
  actionOnStyleForSelection,
};

/** The selected content: lines, or one line with a smaller table when cells are selected. */
function getSelectionData(lines: Lines, range: SelectionRange): Lines {
  if (range.isTabularRoute()) {
    const { table } = findTable(lines, range);
    const cells = extractCells(table, range.getTabularSelectedKeys());
    return [modelFactory.createLineFromBlock(cells)];
  }
  const { fromLineIndex, toLineIndex, fromCharIndex, toCharIndex } = range;
  const first = lines[fromLineIndex] as LineModel;
  if (fromLineIndex === toLineIndex) {
    return [getSelectionDataInLine(first, fromCharIndex, toCharIndex)];
  }
  const last = lines[toLineIndex] as LineModel;
  // Whole lines keep their ids, so that references follow a section that is moved. A line that is
  // cut stays in the document, hence a new id for its part.
  return [
    fromCharIndex <= 0
      ? first
      : { ...first, id: newLineId(), blocks: splitBlocksAt(first, fromCharIndex)[1] },
    ...lines.slice(fromLineIndex + 1, toLineIndex),
    // Where whole lines are selected up to the start of the next one, that isn't meant: what it is
    // would come along as an empty heading or item.
    fromCharIndex <= 0 && toCharIndex <= 0 && last.blocks.length > 0
      ? modelFactory.createEmptyLine()
      : { ...last, id: newLineId(), blocks: splitBlocksAt(last, toCharIndex)[0] },
  ];
}

/** A whole line comes as it is; a part of one keeps its alignment and direction only. */
function getSelectionDataInLine(line: LineModel, from: number, to: number): LineModel {
  if (from === to) return modelFactory.createEmptyLine();
  if (from <= 0 && to >= modelQueries.getTotalChar(line.blocks)) return line;
  const [head] = splitBlocksAt(line, to);
  const part = modelFactory.createLineFromBlocks(splitBlocksAt({ ...line, blocks: head }, from)[1]);
  const { align, textDirection } = line.style ?? {};
  if (!align && !textDirection) return part;
  return { ...part, style: { ...(align && { align }), ...(textDirection && { textDirection }) } };
}

function newLineId(): string {
  return modelFactory.createEmptyLine().id;
}

/** The smallest table that holds the cells; positions between them are empty. */
function extractCells(table: TabularBlock, keys: readonly string[]): TabularBlock {
  const selected = new Set(keys);
  const range = tabularKeys.getMinMaxTabularKeyIndex(keys);
  const cells = tabularKeys.getKeysOfRange(range).map((key): [string, EditorModel] => {
    const { row, column } = tabularKeys.getTabularCellIndexFromKey(key);
    const cell = selected.has(key) ? table.elements[key] : undefined;
    return [
      tabularKeys.getKeyFromRowCol(row - range.minRow, column - range.minCol),
      cell ?? modelFactory.createEmptyEditor(),
    ];
  });
  const extracted = {
    ...table,
    row: range.maxRow - range.minRow + 1,
    column: range.maxCol - range.minCol + 1,
    elements: Object.fromEntries(cells),
  };
  return tableBehaviors.normalizeTabular(tableBehaviors.handleExtractTabular(extracted, range));
}

/** Selected cells are emptied; other content goes, and what is left of its lines is one line. */
function removeSelection(lines: Lines, range: SelectionRange): Lines {
  if (range.isTabularRoute()) {
    return replaceTable(lines, range, (table) =>
      tableOps.clearCells(table, range.getTabularSelectedKeys()),
    );
  }
  const { fromLineIndex, toLineIndex, fromCharIndex, toCharIndex } = range;
  const first = lines[fromLineIndex] as LineModel;
  const last = lines[toLineIndex] as LineModel;
  const [head] = splitBlocksAt(first, fromCharIndex);
  const [, tail] = splitBlocksAt(last, toCharIndex);
  const count = toLineIndex - fromLineIndex + 1;
  if (count > 1 && !canJoin(head, tail)) {
    const ends = [
      { ...first, blocks: head },
      { ...last, blocks: tail },
    ];
    return immutableUpdate.spliceInsArr(lines, fromLineIndex, count, ends);
  }
  // Of two lines the one that keeps content stays, with its list type and alignment. What belonged to
  // an item takes its place.
  const isRestOfItem = blockStyles.isItem(first) && last.style?.listTypeSkip;
  const remaining = isRestOfItem ? { ...last, style: first.style } : last;
  const kept = head.length === 0 ? remaining : first;
  // Of several whole lines an empty one is left: it is new, as the ids went with the others. It is a
  // heading or an item only where both ends were.
  const isNew = fromLineIndex < toLineIndex && head.length === 0 && tail.length === 0;
  const isMixed = String(first.style?.listType) !== String(last.style?.listType);
  const rest = isNew && isMixed ? blockStyles.setListType(kept, undefined, true) : kept;
  const joined = {
    ...rest,
    ...(isNew && { id: newLineId() }),
    blocks: joinBlockLists(head, tail),
  };
  const left = immutableUpdate.splice(
    lines,
    fromLineIndex,
    count,
    tail.length > 0 ? keepNumber(joined, last) : joined,
  );
  return listStart.keep(left, lines, fromLineIndex);
}

/** Cuts texts at both ends of the selection, so that it consists of whole blocks. */
function splitBySelection(lines: Lines, range: SelectionRange): Lines {
  if (range.isCurrentLevelSameRoute()) return lines;
  const { fromLineIndex, toLineIndex, fromCharIndex, toCharIndex } = range;
  return splitLine(splitLine(lines, fromLineIndex, fromCharIndex), toLineIndex, toCharIndex);
}

function splitLine(lines: Lines, lineIndex: number, charIndex: number): Lines {
  const line = lines[lineIndex] as LineModel;
  const [head, tail] = splitBlocksAt(line, charIndex);
  return head.length + tail.length === line.blocks.length
    ? lines
    : immutableUpdate.setIndex(lines, lineIndex, { ...line, blocks: [...head, ...tail] });
}

function actionOnStyleForSelection(
  lines: Lines,
  selection: SelectionRange,
  action: StyleAction,
  isTextMode: boolean,
): Lines {
  const range = selection.withoutOuterBreaks(lines);
  if (selection.isCurrentLevelSameRoute()) return lines;
  if (range.isTabularRoute()) return actionOnStyleForCells(lines, range, action, isTextMode);
  return splitBySelection(lines, range).map((line, lineIndex) =>
    lineIndex < range.fromLineIndex || lineIndex > range.toLineIndex
      ? line
      : actionOnStyleForLine(line, lineIndex, range, action, isTextMode),
  );
}

function actionOnStyleForLine(
  line: LineModel,
  lineIndex: number,
  range: SelectionRange,
  action: StyleAction,
  isTextMode: boolean,
): LineModel {
  const isFirst = lineIndex === range.fromLineIndex;
  const isLast = lineIndex === range.toLineIndex;
  const blockIndexAt = (charIndex: number) =>
    modelQueries.blockIndexFromCharIndex(line, charIndex) ?? line.blocks.length;
  const from = isFirst ? blockIndexAt(range.fromCharIndex) : 0;
  const to = isLast ? blockIndexAt(range.toCharIndex) : line.blocks.length;
  const others = new Set([...line.blocks.slice(0, from), ...line.blocks.slice(to)]);
  const styled = joinBlocksAndNormalizeStyleForLine(
    emptyLineFormat.restyle(line, (block) =>
      others.has(block) ? block : restyle(block, action, isTextMode),
    ),
  );

  // A bullet belongs to a selection that covers its line, or that goes on from line to line.
  const startsAtBullet = !isFirst || range.fromCharIndex === 0;
  const isBulletSelected = startsAtBullet && (!isFirst || !isLast || to === line.blocks.length);
  return line.style?.listType && isBulletSelected ? action.modifyPrefix(styled) : styled;
}

function actionOnStyleForCells(
  lines: Lines,
  range: SelectionRange,
  action: StyleAction,
  isTextMode: boolean,
): Lines {
  return replaceTable(lines, range, (table) =>
    tableOps.modifyEditors(table, range.getTabularSelectedKeys(), (cell) => ({
      ...cell,
      lines: cell.lines.map((line) =>
        emptyLineFormat.restyle(line, (block) => restyle(block, action, isTextMode)),
      ),
    })),
  );
}

/** In text, a formula is styled as a whole; a footnote mark and its like are styled as letters. */
function restyle(block: Block, action: StyleAction, isTextMode: boolean): Block {
  return isTextMode &&
    block.type === "composite" &&
    !blockKinds.isRootCompositeBlockAsTextBlockProperty(block)
    ? action.modifyRootStyleForMath(block)
    : action.modifyStyle(block);
}

function replaceTable(
  lines: Lines,
  range: SelectionRange,
  change: (table: TabularBlock) => TabularBlock,
): Lines {
  const { table, blockIndex } = findTable(lines, range);
  const path = [range.fromLineIndex, "blocks", blockIndex];
  return immutableUpdate.setFromProps(lines, path, change(table));
}

/** A selection of cells always starts at their table. */
function findTable(lines: Lines, range: SelectionRange) {
  const line = lines[range.fromLineIndex] as LineModel;
  const found = modelQueries.blockFromIndex(line, range.fromCharIndex);
  return { table: found?.block as TabularBlock, blockIndex: found?.blockIndex as number };
}
