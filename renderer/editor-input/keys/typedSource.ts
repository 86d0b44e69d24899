import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { HandledResults } from "../../editor-view/editor/handlers.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelNeighbours } from "../../model/records/modelNeighbours.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";
import { placeOf } from "./caretSteps.ts";
import { findTypedLatex } from "./typedLatex.ts";

/**
 * Remembers what a formula was typed as, from its first sign on. While it is typed, each sign can only be
 * guessed at; with the last one the reader of pasted LaTeX knows what the whole means.
 */
export class TypedSource {
  private text = "";
  /** As typing has left them. Whatever else changes them or moves the caret ends the record. */
  private caret: CursorRoute | undefined;
  private content: EditorModel | undefined;

  end(): void {
    this.caret = undefined;
  }

  /** @param typed nothing for what was chosen */
  follow(typed: string | undefined, cm: ContainerModel, type: () => HandledResults) {
    const { content } = findFormula(cm) ?? {};
    const isBegun = content !== undefined && modelQueries.isEditorEmpty(content);
    const text = this.isKnown(cm) ? this.text : isBegun ? "" : undefined;
    const result = type();
    this.end();
    const { changeInfo, editorChangeInfo: edit } = result && "action" in result ? result : {};
    // "->" has become an arrow, which LaTeX writes otherwise.
    const isReplaced = changeInfo?.asTyped !== undefined && typed !== "$";
    if (text === undefined || typed === undefined || !edit?.selected || isReplaced) return result;
    this.content = findFormula(cm.withCaret(edit.selected, edit.model))?.content;
    this.caret = this.content && edit.selected;
    this.text = text + typed;
    return result;
  }

  private isKnown = (cm: ContainerModel): boolean =>
    this.caret !== undefined &&
    this.caret === cm.cursorSelected &&
    this.content === findFormula(cm)?.content;

  /** The place at the end of the formula, once that is read as a whole. Nothing for one without LaTeX. */
  read(cm: ContainerModel): ContainerModel | undefined {
    const formula = this.isKnown(cm) ? findFormula(cm) : undefined;
    const latex = formula && findTypedLatex(this.text.replace(/\$$/, ""));
    if (!latex) return undefined;
    const lines = modelNeighbours.readTypedFormula(`$${latex}$`);
    if (lines.length === 0) return undefined;
    const range = {
      model: cm.model,
      cursorSelected: formula.toRoute({ lineIndex: 0, charIndex: 0 }),
      extendedCursorSelected: formula.toRoute(modelQueries.getEndOfEditor(formula.content)),
      isInSelection: () => true,
    };
    const edit = insertRemoveOps.replaceLines(range, false, lines);
    return edit && placeOf(cm, edit);
  }
}

interface Formula {
  readonly content: EditorModel;
  readonly toRoute: (place: CursorRoute) => CursorRoute;
}

/** The innermost one with the caret, and the way to a place in it. */
function findFormula({ cursorSelected, model }: ContainerModel): Formula | undefined {
  const find = (editor: EditorModel, route: CursorRoute): Formula | undefined => {
    const { charIndex, key = "", lineIndex, selected } = route;
    const block = modelQueries.getBlockFromLineCharIndex(editor, lineIndex, charIndex);
    const content = block?.type === "composite" ? block.elements[key] : undefined;
    if (!content || !selected) return undefined;
    const inner = find(content, selected);
    if (inner) return { ...inner, toRoute: (at) => ({ ...route, selected: inner.toRoute(at) }) };
    const isFormula = blockKinds.isMathContainer(block) || blockKinds.isInlineMathArea(block);
    return isFormula ? { content, toRoute: (at) => ({ ...route, selected: at }) } : undefined;
  };
  return cursorSelected && find(model, cursorSelected);
}
