import { compositeElementIterator } from "../../editor-view/compositeElementIterator.ts";
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { splitBlocksAt } from "../../model/edit/lineOps.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type { CompositeBlock, CursorRoute, EditorModel } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { stepOutMover } from "../arrows/stepOutMover.ts";
import { emptyFormula } from "../selection/emptyFormula.ts";
import { confirmedDeletion } from "./confirmedDeletion.ts";

/** They end with the formula though another part may follow. */
const scriptKeys = new Set(["powerValue", "indexValue", "from", "to"]);

/** At the edges of a formula in a text some keys mean that text. */
export const formulaEdges = {
  /**
   * The place behind the formula, while the caret is at the end of what is written in it: also in a
   * power, a limit, a root, a denominator or a last cell there. Nothing from anywhere else.
   *
   * @param passesRest also from a cell that only empty ones follow, or out of a bracket
   */
  findPlaceBehind(cm: ContainerModel, passesRest = false): CursorRoute | undefined {
    const place =
      cm.cursorSelected && !cm.isInSelection() && find(cm.model, cm.cursorSelected, passesRest);
    return place === "end" ? undefined : place || undefined;
  },

  /**
   * The caret without the first sign of "$$": the empty formula in a text that it has begun, or the
   * sign at the end of a formula on a line of its own.
   */
  findPlaceOfDisplay(cm: ContainerModel): ContainerModel | undefined {
    const formula = cm.getStyleCascadeContext().at(-1);
    const { blocks = [] } = cm.getSelectedLine() ?? {};
    if (!formula || cm.isInSelection() || !formulaEdges.isInText(cm)) return undefined;
    const empty = cm.cursorSelected && emptyFormula.find(cm.model, cm.cursorSelected);
    const rest = empty && confirmedDeletion.removeAt(cm.model, empty);
    if (rest) return cm.withCaret(rest.selected, rest.editor);
    const isAtEnd = cm.leafCursorSelected?.charIndex === modelQueries.getTotalChar(blocks);
    const isEnded =
      blockKinds.isSingleBlock(formula) && isAtEnd && blocks.at(-1)?.text.endsWith("$");
    const edit = isEnded ? insertRemoveOps.removeCurrent(cm, true) : undefined;
    return edit && "editorModel" in edit
      ? cm.withCaret(edit.editorSelected, edit.editorModel)
      : undefined;
  },

  /** An editor for one formula has no text around that. */
  isInText: (cm: ContainerModel): boolean => cm.target.oneMode !== "math-mode",

  /** Beside the formula that the caret stands at an edge of. One that has got a second line is left
   * by other keys. */
  leaveOneLine(cm: ContainerModel): ContainerModel | undefined {
    if (!formulaEdges.isInText(cm)) return undefined;
    const empty = cm.cursorSelected && emptyFormula.find(cm.model, cm.cursorSelected);
    const rest = empty && confirmedDeletion.removeAt(cm.model, empty);
    if (rest) return cm.withCaret(rest.selected, rest.editor);
    if (cm.findInlineMathScope()?.elements.mathValue?.lines.length !== 1) return undefined;
    const place = formulaEdges.findPlaceBehind(cm) ?? findPlaceBefore(cm);
    return place && cm.withCaret(place);
  },

  /** Beside the words next to the formula, while the caret is at that edge of it and in no part: who
   * erases there means them. A key that is held down stops there. */
  leaveToWords(cm: ContainerModel, side: "before" | "behind"): ContainerModel | undefined {
    const lines = cm.findInlineMathScope()?.elements.mathValue?.lines ?? [];
    if (cm.confirmDeleted() || lines.length !== 1 || lines[0]?.blocks.length === 0)
      return undefined;
    const isBefore = side === "before";
    const behind = isBefore || !isWithoutPart(cm) ? undefined : formulaEdges.findPlaceBehind(cm);
    const place = isBefore ? findPlaceBefore(cm) : behind;
    const outside = place && cm.withCaret(place);
    const line = outside?.getSelectedLine();
    const index = (outside?.leafCursorSelected?.charIndex ?? 0) - Number(isBefore);
    const beside = line && modelQueries.blockFromIndex(line, index)?.block;
    return blockKinds.isTextBlockModel(beside) ? outside : undefined;
  },

  /** Behind a formula in a cell, while the caret is at its end and in no part of it. */
  leaveInCell(cm: ContainerModel): ContainerModel | undefined {
    const place = isWithoutPart(cm) ? formulaEdges.findPlaceBehind(cm) : undefined;
    const outside = place && cm.withCaret(place);
    return outside?.isAtTabularCell() ? outside : undefined;
  },
};

const isWithoutPart = (cm: ContainerModel) =>
  cm.getStyleCascadeContext().at(-1) === cm.findInlineMathScope();

function findPlaceBefore(cm: ContainerModel): CursorRoute | undefined {
  const { cursorSelected: route, leafCursorSelected: leaf } = cm;
  if (!route || leaf?.charIndex !== 0 || cm.isInSelection() || !isWithoutPart(cm)) return undefined;
  const { charIndex } = modelQueries.findLeafParentSelected(route) as CursorRoute;
  return modelQueries.changeLeafSelected(stepOutMover.changeSelected(route), { charIndex });
}

function find(
  editor: EditorModel,
  route: CursorRoute,
  passesRest: boolean,
): CursorRoute | "end" | undefined {
  const { charIndex, key, lineIndex, selected } = route;
  const line = editor.lines[lineIndex];
  if (!line) return undefined;
  const length = modelQueries.getTotalChar(line.blocks);
  const isLastLine = lineIndex === editor.lines.length - 1;
  if (!selected) {
    const [, rest] = splitBlocksAt(line, charIndex);
    const isBehind = passesRest ? rest.every(({ text }) => text === ")") : rest.length === 0;
    return isLastLine && isBehind ? "end" : undefined;
  }

  const block = modelQueries.getBlockFromLineCharIndex(editor, lineIndex, charIndex);
  const element = block?.type === "composite" && key ? block.elements[key] : undefined;
  const inner = element && find(element, selected, passesRest);
  if (inner !== "end") return inner && { ...route, selected: inner };
  if (blockKinds.isInlineMathArea(block)) return { lineIndex, charIndex: charIndex + 1 };
  const isLast = isLastLine && charIndex === length - 1;
  return isLast && block?.type === "composite" && endsWith(block, key, passesRest)
    ? "end"
    : undefined;
}

function endsWith(block: CompositeBlock, key = "", passesRest = false): boolean {
  if (placeRules.kindInside(block, key) !== "math") return false;
  if (blockKinds.isTabularCompositeBlock(block)) {
    const { column = 1, elements, row = 1 } = block;
    const cells = Array.from({ length: row * column }, (_, index) =>
      tabularKeys.getKeyFromRowCol(Math.floor(index / column), index % column),
    );
    const following = cells.slice(cells.indexOf(key) + 1);
    return passesRest
      ? following.every((cell) => !elements[cell] || modelQueries.isEditorEmpty(elements[cell]))
      : following.length === 0;
  }
  return scriptKeys.has(key) || compositeElementIterator.next(block, key) === null;
}
