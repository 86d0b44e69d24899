// What computer algebra takes from an editor's document, and puts into it.
import { getController } from "../editor-input/editorContainerController.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { joinBlocks } from "../model/edit/blockJoining.ts";
import { equationRows } from "../model/edit/equationRows.ts";
import {
  enterLineBehind,
  insertBehindLine,
  moveBehindInsertion,
} from "../model/edit/insertBehindLine.ts";
import { findFormulaRoute } from "../model/records/findFormulaRoute.ts";
import { renewIds } from "../model/records/idRenewal.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { modelQueries } from "../model/records/modelQueries.ts";
import type { CursorRoute, EditorModel, TabularBlock } from "../model/records/types.ts";
import { toResultLines } from "./resultLines.ts";
import type { CasBlocks } from "./types.ts";

/** What computer algebra works on: the selected part of a line, or the caret's whole formula. */
export function getCasInputBlocks(editor: MathEditor): CasBlocks | undefined {
  const containerModel = editor.getContainerModel();
  if (!containerModel.isMathModeSelected()) return undefined;
  if (containerModel.isInSelection()) {
    const lines = getController(editor).getSelectionData(containerModel);
    const [line] = lines;
    if (lines.length === 1 && line && line.blocks.length > 0) {
      return structuredClone(joinSelectedRow(line.blocks));
    }
  }
  const { mainModel, mainSelected } = editor.getEditState();
  const route = mainSelected && findFormulaRoute(mainModel, mainSelected);
  const blocks = route ? readFormula(mainModel, route) : [];
  return blocks.length > 0 ? structuredClone(blocks) : undefined;
}

/** The line of the formula at the caret: there its result belongs. */
export function getCasInputLineId(editor: MathEditor): string | undefined {
  const { mainModel, mainSelected } = editor.getEditState();
  if (!mainSelected || !editor.getContainerModel().isMathModeSelected()) return undefined;
  const route = findFormulaRoute(mainModel, mainSelected);
  return modelQueries.getSelectedLineFromRoot(mainModel, route)?.id;
}

/** Puts the blocks on a line of their own below the formula; true when the editor took them. The
 * caret goes there, unless the user has moved on since the formula was read. */
export function insertCasResultBlocks(
  editor: MathEditor,
  blocks: CasBlocks,
  lineId = getCasInputLineId(editor),
): boolean {
  const { extendedMainSelected: extended, mainModel, mainSelected } = editor.getEditState();
  if (!mainSelected || !lineId || blocks.length === 0) return false;
  const copy = modelFactory.createLineFromBlocks(structuredClone(blocks));
  // The variable comes from the formula, or from a field that answers again and again.
  renewIds(copy);
  // As if they had been typed: "=" and "−2" apart would be spaced like a difference.
  const { blocks: result } = joinBlocks(copy);
  const lines = toResultLines(result).map((part) => modelFactory.createLineFromBlocks(part));
  const model = lines.reduceRight((all, line) => insertBehindLine(all, lineId, line), mainModel);
  if (model === mainModel) return false;
  const follow = (route: CursorRoute) =>
    lines.reduce((moved) => moveBehindInsertion(mainModel, moved, lineId), route);
  const selection =
    lineId === getCasInputLineId(editor)
      ? { selected: enterLineBehind(mainModel, findFormulaRoute(mainModel, mainSelected), lineId) }
      : { selected: follow(mainSelected), extendedSelected: extended && follow(extended) };
  // Undo takes back the result alone, however fast it came after typing.
  return editor.change({ ...selection, model, undo: "own-step" });
}

/** Of aligned equations, one may be selected with both of its cells. */
function joinSelectedRow(blocks: CasBlocks): CasBlocks {
  const [block, ...others] = blocks;
  const cells = block && equationRows.findCells(block, "0_0");
  if (!cells || others.length > 0) return blocks;
  const grid = block as TabularBlock;
  const isOne = grid.row === 1 && grid.column === cells.length;
  return isOne ? equationRows.read(grid, cells) : blocks;
}

/** Of an equation among others, with all of its cells. */
function readFormula(editor: EditorModel, route: CursorRoute): CasBlocks {
  const { charIndex, key = "", lineIndex, selected } = route;
  const block = modelQueries.getBlockFromLineCharIndex(editor, lineIndex, charIndex);
  const element = block?.type === "composite" && block.elements[key];
  if (!selected || !element) return editor.lines[lineIndex]?.blocks ?? [];
  const cells = selected.selected ? undefined : equationRows.findCells(block, key);
  return cells
    ? equationRows.read(block, cells, selected.lineIndex)
    : readFormula(element, selected);
}
