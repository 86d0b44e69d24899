import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { HandledResults } from "../../editor-view/editor/handlers.ts";
import type { KeyHandledResult, KeyInfo } from "../../editor-view/types.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditResult } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { emptyFormula } from "../selection/emptyFormula.ts";
import { confirmedDeletion } from "./confirmedDeletion.ts";
import { environmentSteps } from "./environmentSteps.ts";
import { formulaEdges } from "./formulaEdges.ts";
import { keyHandledResults } from "./keyHandledResults.ts";
import { lineStyleHandler } from "./lineStyleHandler.ts";

/** The moves to a word's edge, which the controller knows. */
interface WordMoves {
  moveToPreviousBreak(cm: ContainerModel, extend: boolean): KeyHandledResult | undefined;
  moveToNextBreak(cm: ContainerModel, extend: boolean): KeyHandledResult | undefined;
}

type Removal = ReturnType<typeof insertRemoveOps.removeCurrent>;

/** Backspace and Delete, for characters and for words. */
export class BackspaceDeleteController {
  private readonly target: WordMoves;

  constructor(target: WordMoves) {
    this.target = target;
  }

  handleBackspace(pressedAt: ContainerModel, keyInfo?: KeyInfo): HandledResults {
    const beside = formulaEdges.leaveToWords(pressedAt, "before");
    if (beside && keyInfo?.isRepeated) return keyHandledResults.emptyResult();
    const cm = beside ?? pressedAt;
    return (
      removeMarked(cm, keyInfo, true) ??
      removeListMarker(cm) ??
      leaveEmptyFormula(cm) ??
      leaveCell(cm, keyInfo) ??
      markBeside(cm, 1, keyInfo) ??
      toResult(insertRemoveOps.removeCurrent(cm), keyInfo)
    );
  }

  handleDelete(pressedAt: ContainerModel, keyInfo?: KeyInfo): HandledResults {
    const beside = formulaEdges.leaveToWords(pressedAt, "behind");
    if (beside && keyInfo?.isRepeated) return keyHandledResults.emptyResult();
    const cm = beside ?? pressedAt;
    return (
      removeMarked(cm, keyInfo, false) ??
      markBeside(cm, 0, keyInfo) ??
      toResult(insertRemoveOps.removeCurrentForDelete(cm), keyInfo)
    );
  }

  handleWordBackspace(cm: ContainerModel, keyInfo?: KeyInfo): HandledResults {
    const findBreak = () => this.target.moveToPreviousBreak(cm, false);
    return removeWord(cm, findBreak, keyInfo) ?? this.handleBackspace(cm, keyInfo);
  }

  handleWordDelete(cm: ContainerModel, keyInfo?: KeyInfo): HandledResults {
    const findBreak = () => this.target.moveToNextBreak(cm, false);
    return removeWord(cm, findBreak, keyInfo) ?? this.handleDelete(cm, keyInfo);
  }
}

/** Selected bullets, or what the last such key has marked. A key that is held down stops there: only
 * a press of its own confirms. */
function removeMarked(
  cm: ContainerModel,
  keyInfo: KeyInfo | undefined,
  isBackspace: boolean,
): KeyHandledResult | undefined {
  if (cm.isListBulletSelected()) return lineStyleHandler.removeListType(cm);
  const pending = cm.confirmDeleted();
  if (!pending) return undefined;
  return keyInfo?.isRepeated
    ? keyHandledResults.emptyResult()
    : confirmedDeletion.handleDeleteFromConfirmInfo(cm, pending, isBackspace);
}

/** At the start of a list item first its marker goes, then the line leaves the list. */
function removeListMarker(cm: ContainerModel): KeyHandledResult | undefined {
  if (!cm.isCursorBeginInTextLine() || !cm.isSelectedLineListType()) return undefined;
  if (isBelowNewLine(cm)) return undefined;
  return cm.isListTypeSkip() || cm.isSelectedLineSection()
    ? lineStyleHandler.removeListType(cm)
    : lineStyleHandler.skipListType(cm);
}

/** Enter at the start of a heading or an item puts an empty line above it, which goes first. */
function isBelowNewLine(cm: ContainerModel): boolean {
  const { cursorSelected: caret, model } = cm;
  if (!caret || cm.isListTypeSkip() || cm.getSelectedLine()?.blocks.length === 0) return false;
  const lineIndex = modelQueries.findLeafSelected(caret).lineIndex - 1;
  const place = modelQueries.changeLeafSelected(caret, { lineIndex });
  const above = modelQueries.getSelectedLineFromRoot(model, place);
  return above?.blocks.length === 0 && (cm.isSelectedLineSection() || blockStyles.isItem(above));
}

/** It goes with that. */
function leaveEmptyFormula({ cursorSelected, model }: ContainerModel) {
  const formula = cursorSelected && emptyFormula.find(model, cursorSelected);
  return formula && keyHandledResults.cursorPosition(formula, false);
}

function leaveCell(cm: ContainerModel, keyInfo: KeyInfo | undefined) {
  const edit = cm.isInSelection() ? undefined : environmentSteps.leaveCell(cm);
  return edit && keyHandledResults.toKeyHandledResult(edit, keyInfo);
}

/** A theorem, a table or the like with something written in it is only marked, and any by a key that
 * was held for letters. */
function markBeside(
  cm: ContainerModel,
  side: 0 | 1,
  keyInfo: KeyInfo | undefined,
): KeyHandledResult | undefined {
  const { cursorSelected: caret } = cm;
  const line = cm.getSelectedLine();
  if (!caret || !line || cm.isInSelection()) return undefined;
  const isBeside =
    modelQueries.isSingeLineBlockInLine(line) &&
    modelQueries.findLeafSelected(caret).charIndex === side;
  // Equations come with their "=".
  const isWritten = () => /[^\s=]/.test(blockContents.readLetters({ lines: [line] }));
  return isBeside && (keyInfo?.isRepeated || isWritten())
    ? keyHandledResults.confirmDelete(modelQueries.changeLeafSelected(caret, { charIndex: 0 }))
    : undefined;
}

function toResult(removal: Removal, keyInfo: KeyInfo | undefined): KeyHandledResult {
  return removal && "selected" in removal
    ? keyHandledResults.confirmDelete(removal.selected)
    : keyHandledResults.toKeyHandledResult(removal as EditResult | undefined, keyInfo);
}

/** Nothing where no word stands beside the caret: the key then does what it does for characters. */
function removeWord(
  cm: ContainerModel,
  findBreak: () => KeyHandledResult | undefined,
  keyInfo: KeyInfo | undefined,
): KeyHandledResult | undefined {
  if (cm.isInSelection() || cm.confirmDeleted()) return undefined;
  const { toSelected } = (findBreak()?.data ?? {}) as { readonly toSelected?: CursorRoute };
  if (!toSelected) return undefined;
  const range = {
    model: cm.model,
    cursorSelected: toSelected,
    extendedCursorSelected: cm.cursorSelected,
    isInSelection: () => true,
  };
  return toResult(insertRemoveOps.removeCurrent(range, true), keyInfo);
}
