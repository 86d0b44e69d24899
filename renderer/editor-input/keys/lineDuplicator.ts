/*
 * Both ways build a new model beside the old one and return it with a caret in the copy. Which one
 * runs depends on whether the caret is in a cell that prefers a single line. A plain line is
 * cloned within its own editor, while a row needs its whole table rebuilt and put back in place of
 * the old block.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { lineOps } from "../../model/edit/lineOps.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { modelSerializer } from "../../model/records/modelSerializer.ts";
import type { EditResult, LineModel, TabularBlock } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";

/** Puts a copy of the caret's line below it; in mathematics that is laid out in rows, of its row. */
export const lineDuplicator = {
  handle: (cm: ContainerModel): EditResult | undefined =>
    cm.isAtTabularCellPreferSingleLine() ? duplicateRow(cm) : duplicateLine(cm),
};

function duplicateLine(cm: ContainerModel): EditResult | undefined {
  return editorVisitor.handleEditor(
    cm,
    ({ editorModel, editorSelected }) => {
      const { lineIndex, charIndex } = editorSelected;
      const clone = modelSerializer.cloneLine(editorModel.lines[lineIndex] as LineModel);
      // Only one item can begin the numbers anew.
      const copy = blockStyles.setLineStyle(clone, "listItemResetIndex", undefined);
      const lines = immutableUpdate.insert(editorModel.lines, lineIndex + 1, copy);
      return {
        editorModel: { ...editorModel, lines },
        editorSelected: { lineIndex: lineIndex + 1, charIndex },
      };
    },
    false,
  );
}

function duplicateRow(cm: ContainerModel): EditResult | undefined {
  const charIndex = cm.leafCursorSelected?.charIndex ?? 0;
  return editorVisitor.travelForTabular(cm, ({ editor, selected, block, blockIndex }) => {
    const { key } = selected;
    if (key === undefined || !tabularKeys.isKeyInTabularFormat(key)) return undefined;
    const table = copyRowBelow(block, key);
    // Looked up in the grown table, as the old one may end with this row. Without a key below, the
    // caret stays in its cell.
    const below = tableOps.getBelowAvailableCellKey(key, table);
    return {
      editorModel: lineOps.replaceBlockInEditor(editor, table, selected.lineIndex, blockIndex),
      editorSelected: { ...selected, key: below ?? key, selected: { lineIndex: 0, charIndex } },
      customData: { isOneLineChanged: true },
    };
  });
}

function copyRowBelow(table: TabularBlock, key: string): TabularBlock {
  const { row } = tabularKeys.getTabularCellIndexFromKey(key);
  const grown = tableOps.insertNewRowBelow(table, key);
  // Keys and cells come from the table before the insertion, where `row` still means the caret's
  // row. A cell of row 1 is stored under the key for row 2.
  const copies = tabularKeys.getAllKeysFromRow(table, row).flatMap((cellKey) => {
    const cell = table.elements[cellKey];
    return cell ? [[tabularKeys.nextRowFormKey(cellKey), modelSerializer.cloneEditor(cell)]] : [];
  });
  // The copies are spread last, so they replace what the inserted row holds under the same keys.
  return { ...grown, elements: { ...grown.elements, ...Object.fromEntries(copies) } };
}
