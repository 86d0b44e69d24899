import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { lineOps, splitBlocksAt } from "../../model/edit/lineOps.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CursorRoute, EditResult } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { placeLooseScript } from "../../symbols/looseScripts.ts";
import { stepOutMover } from "../arrows/stepOutMover.ts";
import { depthOf, keyOf, moveBy, placeOf, removeBefore, shiftAt } from "./caretSteps.ts";
import { confirmedDeletion } from "./confirmedDeletion.ts";
import { findElement } from "./elementSwitchController.ts";
import { type Input, scriptContent } from "./scriptContent.ts";

export type InsertAt = (place: ContainerModel) => EditResult | undefined;

/** What typing changes beside the caret: signs that only say where a script stands, and the "=" that
 * aligned equations come with. */
export const termEdits = {
  insertBeforeIndex,
  removeBraces,
  removeBlankBeforePart,
  closeLooseGroup,
  giveToLetter,
  findGivenRelation,
  passGivenRelation,
  takePointIn,
  removeEmptyScript,
};

function insertBeforeIndex(place: ContainerModel, insertAt: InsertAt): EditResult | undefined {
  const { cursorSelected: caret } = place;
  const edit = caret && insertAt(place.withCaret(moveBy(caret, -1)));
  return edit && { ...edit, editorSelected: moveBy(edit.editorSelected, 1) };
}

/** "T^a{}_b" has its index behind the power, and so has "{T^a}_b". */
function removeBraces(edit: EditResult, place: ContainerModel, length: number): EditResult {
  const caret = place.cursorSelected as CursorRoute;
  const behind = removeBefore(place.withCaret(caret, edit.editorModel)) ?? edit;
  const start = place.withCaret(moveBy(caret, 1 - length), behind.editorModel);
  const { editorModel } = removeBefore(start) ?? behind;
  return { ...edit, editorModel, editorSelected: shiftAt(edit.editorSelected, depthOf(caret), -2) };
}

/** The caret's part loses the blank before it. */
function removeBlankBeforePart(cm: ContainerModel): EditResult | undefined {
  const caret = cm.cursorSelected as CursorRoute;
  const behind = stepOutMover.changeSelected(caret);
  const edit = removeBefore(cm.withCaret(moveBy(behind, -1)));
  return edit && { ...edit, editorSelected: shiftAt(caret, depthOf(behind), -1) };
}

/** Braces that only say what belongs together aren't kept. */
function closeLooseGroup(cm: ContainerModel): EditResult | undefined {
  const length = scriptContent.findLooseGroup(cm);
  if (length === undefined) return undefined;
  const caret = cm.cursorSelected as CursorRoute;
  const edit = removeBefore(cm.withCaret(moveBy(caret, -length)));
  return edit && { ...edit, editorSelected: moveBy(caret, -1) };
}

/** The place behind the loose script, which may belong to what comes. */
function giveToLetter(input: Input, cm: ContainerModel, scriptId: string): ContainerModel {
  const [first] = [input].flat();
  const next = typeof first === "string" ? modelFactory.createTextBlock(first) : first;
  const edit = editorVisitor.handleEditor(cm, ({ editorModel, editorSelected }) => {
    const { charIndex, lineIndex } = editorSelected;
    const line = editorModel.lines[lineIndex];
    const blocks = line ? splitBlocksAt(line, charIndex)[0] : [];
    const script = blocks.at(-1);
    if (!blockUtils.isPowerIndex(script) || script.id !== scriptId) return undefined;
    const placed = placeLooseScript(script, blocks.at(-2), next);
    const at = blocks.length - 1;
    return {
      editorModel: lineOps.replaceBlockInEditor(editorModel, placed, lineIndex, at),
      editorSelected,
    };
  });
  return edit ? cm.withCaret(cm.cursorSelected as CursorRoute, edit.editorModel) : cm;
}

/** The place before the "=" that comes next. A relation at the end of a cell is meant to be the one that
 * the next cell came with, or lacks, but LaTeX has an "&" for that. */
function findGivenRelation(
  input: Input,
  cm: ContainerModel,
  isLatex: boolean,
): ContainerModel | undefined {
  const { cursorSelected: caret } = cm;
  if (scriptContent.isBeforeGivenRelation(cm)) return cm;
  const key = caret ? keyOf(caret) : "";
  const isInCell = tabularKeys.isKeyInTabularFormat(key);
  if (isLatex || !isInCell || !scriptContent.isWholeRelation(input, cm)) return undefined;
  const { column, row } = tabularKeys.getTabularCellIndexFromKey(key);
  const find = (at: number) => {
    const found = findElement(caret, tabularKeys.getKeyFromRowCol(at, column + 1));
    return found && cm.withCaret(found);
  };
  const place = find(row);
  if (!place) return undefined;
  // Below others an arrow at the start is one more of them.
  const isLeading = scriptContent.isEmpty(cm) && scriptContent.isArrow(input);
  if (isLeading && !scriptContent.isArrow(find(row - 1)?.getSelectedLine()?.blocks ?? [])) {
    return undefined;
  }
  const isRightSide = column % 2 === 0 && scriptContent.isEmptySide(place);
  return isRightSide || scriptContent.isBeforeGivenRelation(place) ? place : undefined;
}

/** Behind the "=" that the cell came with. Another relation takes its place. */
function passGivenRelation(input: Input, cm: ContainerModel): ContainerModel {
  if (scriptContent.isEmptySide(cm)) return cm;
  const behind = cm.withCaret(moveBy(cm.cursorSelected as CursorRoute, 1));
  const isOther = input !== "=" && scriptContent.isRelation(input);
  const removed = isOther ? removeBefore(behind) : undefined;
  return removed ? cm.withCaret(removed.editorSelected, removed.editorModel) : behind;
}

/** The point behind a script becomes that of the number in it. */
function takePointIn(
  cm: ContainerModel,
  inside: CursorRoute,
  point: string,
): ContainerModel | undefined {
  const removed = removeBefore(cm);
  const place = removed && cm.withCaret(inside, removed.editorModel);
  const edit = place && insertRemoveOps.insertInput(point, place);
  return edit && placeOf(cm, edit);
}

/** An index beside an empty power stays, and the caret goes behind it. */
function removeEmptyScript(cm: ContainerModel, caret: CursorRoute): EditResult | undefined {
  const pending = insertRemoveOps.removeCurrent(cm);
  if (!pending || !("selected" in pending)) return undefined;
  const rest = confirmedDeletion.removeAt(cm.model, pending.selected);
  if (!rest) return undefined;
  const { editor, selected } = rest;
  const isInOther = depthOf(selected) === depthOf(caret);
  return {
    editorModel: editor,
    editorSelected: isInOther ? stepOutMover.changeSelected(selected) : selected,
  };
}
