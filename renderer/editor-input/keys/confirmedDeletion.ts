/*
 * Turns a marked route into a new model together with the caret that fits it. `removeAt` goes down
 * the route level by level, `removeTarget` removes at the last one, and on the way back each
 * parent takes in its changed child while the caret's route is rebuilt beside it. A route that
 * leads to no composite yields an empty result.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import { lineOps } from "../../model/edit/lineOps.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { remainderKeys } from "../../model/records/remainderKeys.ts";
import type {
  BlockRange,
  CompositeBlock,
  CursorRoute,
  EditorModel,
  ElementMap,
  TabularBlock,
} from "../../model/records/types.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { environmentSteps } from "./environmentSteps.ts";
import { keyHandledResults } from "./keyHandledResults.ts";
import { longDivisionEnter } from "./longDivisionEnter.ts";

interface Removal {
  readonly editor: EditorModel;
  readonly selected: CursorRoute;
}

/** What is left of a composite, and the element that takes the caret. */
interface Remainder {
  readonly block: CompositeBlock;
  readonly key?: string | undefined;
}

/**
 * Removes what a first Backspace or Delete has marked: a composite, one of its elements, a row or a
 * column. The route leads to the composite; its last level names the element.
 */
export const confirmedDeletion = {
  handleDeleteFromConfirmInfo(
    cm: ContainerModel,
    pending: CursorRoute,
    isBackspace: boolean,
  ): KeyHandledResult {
    const removal = removeAt(cm.model, pending, cm.cursorSelected);
    if (!removal) return keyHandledResults.emptyResult();
    const { editor, selected } = removal;
    // Read from the old route, yet still right in the new model: the row above lies before the
    // removed one, so its number doesn't change. When no end is found there, the caret from the
    // removal is used.
    const above = isBackspace ? findRowAbove(pending) : undefined;
    const place = cm.withCaret(selected, editor);
    const end = above === undefined ? undefined : environmentSteps.findRowEnd(place, above);
    return {
      ...keyHandledResults.fromDataOrCursorSelectedInfoChanged(
        { model: editor, selected: end ?? selected },
        { clearHiddenIputText: true },
      ),
      isOneLineChanged: true,
    };
  },
  removeAt,
};

/** Backspace from the start of a row leads there, as in text. */
function findRowAbove(pending: CursorRoute): number | undefined {
  const { columnDeleteSelected, key = "" } = modelQueries.findLeafSelected(pending);
  if (columnDeleteSelected || !tabularKeys.isKeyInTabularFormat(key)) return undefined;
  const { column, row } = tabularKeys.getTabularCellIndexFromKey(key);
  // Only the first column counts as the start of a row: a mark at row 2, column 0 gives row 1. Row
  // 0 has none above it.
  return column === 0 && row > 0 ? row - 1 : undefined;
}

function removeAt(
  editor: EditorModel,
  route: CursorRoute,
  caret?: CursorRoute,
): Removal | undefined {
  const { lineIndex, charIndex, key = "", selected } = route;
  const line = editor.lines[lineIndex];
  const found = line && modelQueries.blockFromIndex(line, charIndex);
  if (found?.block.type !== "composite") return undefined;
  // `caret` is taken down level by level with the route, so both line numbers belong to the same
  // depth here. A caret that goes deeper itself, or stands in the block's own line, leaves the
  // line in place.
  if (!selected && caret && !caret.selected && caret.lineIndex !== lineIndex) {
    return removeLine(editor, lineIndex, caret);
  }
  if (!selected) return removeTarget(editor, route, { ...found, block: found.block });

  const child = found.block.elements[key];
  const inner = child && removeAt(child, selected, caret?.selected);
  // A failure further down gives up the whole removal, so no parent is rebuilt around a missing
  // child.
  if (!inner) return undefined;
  const path = ["lines", lineIndex, "blocks", found.blockIndex, "elements", key];
  return {
    editor: immutableUpdate.setFromProps(editor, path, inner.editor),
    selected: { lineIndex, charIndex, key, selected: inner.selected },
  };
}

/** From the words above or below the block its whole line goes, and the caret stays with them. */
function removeLine(editor: EditorModel, lineIndex: number, caret: CursorRoute): Removal {
  const isAbove = lineIndex < caret.lineIndex;
  return {
    editor: { ...editor, lines: immutableUpdate.remove(editor.lines, lineIndex) },
    selected: { ...caret, lineIndex: caret.lineIndex - (isAbove ? 1 : 0) },
  };
}

function removeTarget(
  editor: EditorModel,
  route: CursorRoute,
  { block, blockIndex }: BlockRange & { readonly block: CompositeBlock },
): Removal {
  const { lineIndex, charIndex } = route;
  const rest = removeElements(block, route);
  // With nothing left of the composite, the caret stands at the index where it began.
  if (!rest) {
    return {
      editor: lineOps.removeCompositeBlockInEditor(editor, lineIndex, blockIndex),
      selected: { lineIndex, charIndex },
    };
  }
  const { key } = rest;
  return {
    editor: lineOps.replaceBlockInEditor(editor, rest.block, lineIndex, blockIndex),
    // A sign without its limits is left behind it, where a typed "_" brings them back.
    selected:
      key === undefined
        ? { lineIndex, charIndex: charIndex + 1 }
        : { lineIndex, charIndex, key, selected: { lineIndex: 0, charIndex: 0 } },
  };
}

/** Nothing when the whole composite goes. */
function removeElements(block: CompositeBlock, route: CursorRoute): Remainder | undefined {
  const { key, keys, columnDeleteSelected } = route;
  if (key !== undefined && blockKinds.isTabularCompositeBlock(block)) {
    return removeCells(block as CompositeBlock as TabularBlock, key, Boolean(columnDeleteSelected));
  }
  // `keys` marks several elements at once and goes before `key`. With neither, the mark means the
  // whole composite.
  const removed = keys ?? (key === undefined ? [] : [key]);
  const [first] = removed;
  // A script with a single element left would become an empty shell, so it goes altogether. One
  // with both a power and an index loses only what is marked.
  const isWholeScript = blockUtils.isPowerIndex(block) && getKeys(block.elements).length <= 1;
  if (first === undefined || isWholeScript) return undefined;

  const elements = Object.fromEntries(
    Object.entries(block.elements).filter(([name]) => !removed.includes(name)),
  );
  // Remainders are numbered by their keys, so a gap can't simply stay as with other elements. The
  // next key is looked up among the moved elements, not the old ones.
  if (blockKinds.isLongDivision(block) && remainderKeys.isRemainderKey(first)) {
    const index = remainderKeys.parseRemainderIndex(first);
    const moved = longDivisionEnter.normalizeElementsAndShiftSpaceLeft(elements, index);
    return {
      block: { ...block, elements: moved },
      key: longDivisionEnter.findNextKey(first, moved),
    };
  }
  // The first element left takes the caret. When there is none, `key` is undefined and
  // `removeTarget` puts the caret behind the block.
  return { block: { ...block, elements }, key: getKeys(elements)[0] };
}

/** The last row or column stays, emptied. Once it is empty the whole composite goes. */
function removeCells(table: TabularBlock, key: string, isColumn: boolean): Remainder | undefined {
  const isLast = (isColumn ? table.column : table.row) <= 1;
  // Elements that aren't cells count as empty here, so they don't keep an otherwise empty table
  // alive.
  const isEmpty = ([name, cell]: [string, EditorModel | undefined]) =>
    !cell || !tabularKeys.isKeyInTabularFormat(name) || modelQueries.isEditorEmpty(cell);
  // In a table of one row and three columns, a row removal first clears all three cells; only the
  // next one removes the table.
  if (isLast && Object.entries(table.elements).every(isEmpty)) return undefined;
  const remove = isColumn ? tableOps.removeColumns : tableOps.removeRows;
  const rest = isLast
    ? tableOps.clearCells(table, tabularKeys.getAllValidTabularKeys(table))
    : remove(table, [key]);
  // The key dates from before the removal and may point past the edge. With row 2 of three rows
  // removed, two are left and the caret goes to row 1; with row 0 removed it stays at row 0, now
  // the former row 1.
  const { row, column } = tabularKeys.getTabularCellIndexFromKey(key);
  const cell = tabularKeys.getKeyFromRowCol(
    Math.min(row, rest.row - 1),
    Math.min(column, rest.column - 1),
  );
  return { block: rest, key: tableOps.checkAndFindValidKeyPosition(cell, rest) };
}

/**
 * An element may be present as a key with no value; such a key doesn't count as left.
 */
function getKeys(elements: ElementMap): readonly string[] {
  return Object.keys(elements).filter((key) => elements[key]);
}
