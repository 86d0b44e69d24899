// The drawn elements that the next Backspace or Delete would remove.
import { domCharIndex } from "../../editor-view/caret/domCharIndex.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { CursorRoute, TabularBlock } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { renderedEditorFinder } from "../selection/renderedEditorFinder.ts";

/**
 * In a table, the cell where row and column cross carries both flags; outside one, marks are only
 * primary.
 */
export interface RemovalMark {
  readonly element: HTMLElement;
  /** It goes with the next key. The others would go after a switch between row and column. */
  readonly isPrimary: boolean;
  readonly isAlternative: boolean;
}

/** @param rowOnly the columns of the table have to stay */
export function findRemovalMarks(
  root: HTMLElement,
  pending: CursorRoute,
  rowOnly: boolean,
): readonly RemovalMark[] {
  const found = renderedEditorFinder.getSelectedEditorWithLeafSelected(root, pending);
  if (!found) return [];
  const [editor, leaf] = found;
  const line = editAreaDom.findLineByIndex(editor, leaf.lineIndex);
  const block = line && domCharIndex.findSelectedBlock(line, leaf.charIndex);
  if (!block) return [];
  // A cell's key has to be caught first, because it stands for a whole row or column and the code
  // below would mark that single cell.
  if (leaf.key !== undefined && tabularKeys.isKeyInTabularFormat(leaf.key)) {
    return findCellMarks(block, leaf.key, Boolean(leaf.columnDeleteSelected), rowOnly);
  }
  // A list of keys goes before the single key, and with neither the block itself is marked.
  const keys = leaf.keys ?? (leaf.key === undefined ? undefined : [leaf.key]);
  const elements = keys
    ? keys.map((key) => renderedEditorFinder.findElementEditor(block, key))
    : [block];
  return elements.flatMap((element) =>
    element ? [{ element, isPrimary: true, isAlternative: false }] : [],
  );
}

function findCellMarks(
  block: HTMLElement,
  key: string,
  isColumn: boolean,
  rowOnly: boolean,
): readonly RemovalMark[] {
  // The cells are listed from the block's model and then looked up among the drawn elements, so
  // without a model there are no marks.
  const table = editAreaDom.viewOf(block)?.getModel?.() as TabularBlock | undefined;
  if (!table) return [];
  const at = tabularKeys.getTabularCellIndexFromKey(key);
  return tabularKeys.getAllValidTabularKeys(table).flatMap((cellKey) => {
    const cell = tabularKeys.getTabularCellIndexFromKey(cellKey);
    const isInRow = cell.row === at.row;
    // With rowOnly, cells that share just the column get no mark at all.
    const isInColumn = !rowOnly && cell.column === at.column;
    const element =
      (isInRow || isInColumn) &&
      renderedEditorFinder.findElementEditor(block, cellKey)?.parentElement;
    if (!element) return [];
    // With the caret at row 1, column 2 and no column chosen, cell (1, 0) is primary, (0, 2)
    // alternative and (1, 2) both. Choosing the column swaps the first two.
    const [isPrimary, isAlternative] = isColumn ? [isInColumn, isInRow] : [isInRow, isInColumn];
    return [{ element, isPrimary, isAlternative }];
  });
}
