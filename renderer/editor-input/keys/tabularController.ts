/*
 * Runs commands on the table around the caret and turns their outcome into key results. Merging,
 * unmerging and styling hand a callback to one shared helper, which visits the table, puts the
 * changed block back into its editor and passes on the new caret route. Moving between cells
 * changes no model and just enters another cell. Removing a table first shortens the route to the
 * innermost one, then deletes it as a single block.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import { editorVisitor, type TabularVisit } from "../../model/edit/editorVisitor.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { lineOps } from "../../model/edit/lineOps.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditResult, TabularBlock } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { type BorderPreset, setBorderStyleForTabular } from "../../model/tables/tableBorders.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { enterElement } from "./elementSwitchController.ts";
import { keyHandledResults } from "./keyHandledResults.ts";

const { toKeyHandledResult } = keyHandledResults;

/** Commands on table cells: moving between them, merging, their styles. */
export const tabularController = {
  handleNextCell: (cm: ContainerModel) => goToCell(cm, tabularKeys.nextCell),
  handlePreviousCell: (cm: ContainerModel) => goToCell(cm, tabularKeys.previousCell),

  mergeTableCells: (cm: ContainerModel): KeyHandledResult =>
    toKeyHandledResult(
      changeTable(cm, ({ block, keys, selected }) => {
        // The caret ends at the start of the top left cell of the merged range: for cells in rows
        // 1 to 2 and columns 2 to 3 that is row 1, column 2. The old route might lead into a cell
        // that is now covered.
        const { minRow, minCol } = tabularKeys.getMinMaxTabularKeyIndex(keys);
        const merged = tableOps.mergeCells(block, keys);
        const { lineIndex, charIndex } = selected;
        return {
          table: tableOps.makeSureNoWidthForHiddenColumn(merged),
          selected: {
            lineIndex,
            charIndex,
            key: tabularKeys.getKeyFromRowCol(minRow, minCol),
            selected: { lineIndex: 0, charIndex: 0 },
          },
        };
      }),
    ),

  // Splits just the first of the selected keys. Widths are worked out after the split, from its
  // result and the given table width.
  unmergeTableCells: (cm: ContainerModel, tableWidth: number): KeyHandledResult =>
    toKeyHandledResult(
      changeTable(cm, ({ block, keys, selected }) => ({
        table: tableOps.recalculateColumnWidth(
          tableOps.unmergeCells(block, keys[0] ?? ""),
          tableWidth,
        ),
        selected,
      })),
    ),

  // The value isn't checked: for "border" it has to be a BorderPreset, for other names whatever
  // the style takes.
  setTabularEditorsStyle(cm: ContainerModel, name: string, value: unknown): KeyHandledResult {
    const edit = changeTable(cm, ({ block, keys, selected }) => ({
      table:
        name === "border"
          ? setBorderStyleForTabular(block, keys, value as BorderPreset)
          : blockStyles.setStyleForTabular(block, keys, name, value),
      selected,
    }));
    return edit
      ? keyHandledResults.setStyle(edit.editorModel, true)
      : keyHandledResults.emptyResult();
  },

  removeMostNestedTabular(cm: ContainerModel): KeyHandledResult {
    const table = cm.cursorSelected && tabularController.goOutMostNestedTabular(cm.cursorSelected);
    if (!table) return keyHandledResults.emptyResult();
    // The route ends at the table, and the context denies a selection, so that the table is what
    // gets removed and not the cells selected in it.
    const context = { model: cm.model, cursorSelected: table, isInSelection: () => false };
    const edit = insertRemoveOps.removeCurrentForDelete(context, true);
    const keyInfo = { selection: false, clearHiddenIputText: true };
    // An outcome without an editorModel isn't a finished edit, and counts as none.
    return toKeyHandledResult(edit && "editorModel" in edit ? edit : undefined, keyInfo);
  },

  /** The route to the innermost table around the caret. */
  goOutMostNestedTabular(route: CursorRoute): CursorRoute | undefined {
    const { lineIndex, charIndex, key, selected } = route;
    // The deepest level is tried first, so an inner table wins over the outer one. For a caret in
    // a table at index 1 within a cell of a table at index 2, the route keeps index 2 with its key
    // and ends at index 1, without key or selected.
    const inner = selected && tabularController.goOutMostNestedTabular(selected);
    if (inner) return { ...route, selected: inner };
    const isInCell = key !== undefined && tabularKeys.isKeyInTabularFormat(key);
    return isInCell ? { lineIndex, charIndex } : undefined;
  },
};

function goToCell(
  cm: ContainerModel,
  findCell: (key: string, rowCount: number, columnCount: number) => string,
): KeyHandledResult {
  const { model, cursorSelected: route } = cm;
  const table = route && (modelQueries.findTabularBlock(model, route) as TabularBlock | undefined);
  const key = route && modelQueries.findLeafParentSelected(route)?.key;
  if (!table || key === undefined) return keyHandledResults.emptyResult();
  // A cell with no entry in elements counts as visible.
  const visible = (cell: string) => !table.elements[cell]?.hidden;
  let cell = findCell(key, table.row, table.column);
  // What a merged cell covers is no place for the caret.
  while (!visible(cell)) {
    const next = findCell(cell, table.row, table.column);
    // Getting the same cell back means that there is nowhere further to go, so the caret enters
    // the cell it started from. The loop relies on this: findCell has to reach a visible cell or
    // repeat itself.
    if (next === cell) return enterElement(route, key);
    cell = next;
  }
  return enterElement(route, cell);
}

function changeTable(
  cm: ContainerModel,
  change: (visit: TabularVisit) => { table: TabularBlock; selected: CursorRoute },
): EditResult | undefined {
  return editorVisitor.travelForTabular(cm, (visit) => {
    const { table, selected } = change(visit);
    const { editor, blockIndex } = visit;
    // The line comes from the route that the callback returns, the block index from the visit. A
    // callback must therefore keep the lineIndex it was given, or the table would replace a block
    // in another line.
    return {
      editorModel: lineOps.replaceBlockInEditor(editor, table, selected.lineIndex, blockIndex),
      editorSelected: selected,
    };
  });
}
