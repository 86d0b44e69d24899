import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { HandledResults } from "../../editor-view/editor/handlers.ts";
import { routeCorrector } from "../../editor-view/editor/routeCorrector.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelNeighbours } from "../../model/records/modelNeighbours.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { modelSerializer } from "../../model/records/modelSerializer.ts";
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";
import { placeOf } from "./caretSteps.ts";
import { findTypedLatex } from "./typedLatex.ts";

/** A formula while it is typed, and what has been typed of it by then. */
interface Typed {
  readonly text: string;
  readonly content: EditorModel;
  readonly caret: CursorRoute;
}

/**
 * Remembers what a formula was typed as, from its first sign on. While it is typed, each sign can only be
 * guessed at. Where that has left LaTeX to be seen, the reader of pasted LaTeX knows with the last sign what
 * the whole means.
 */
export class TypedSource {
  /** Who takes signs back is at an earlier one again. Whatever else changes the formula leads to none. */
  private states: readonly Typed[] = [];

  /** @param typed nothing for what was chosen */
  follow(typed: string | undefined, cm: ContainerModel, type: () => HandledResults) {
    const text = this.findText(cm);
    const result = type();
    const { changeInfo, editorChangeInfo: edit } = result && "action" in result ? result : {};
    // LaTeX writes the arrow that "->" becomes otherwise, but undo gives these signs back.
    const asTyped = typed === "$" ? undefined : changeInfo?.asTyped;
    const caret = asTyped ? asTyped.mainSelected : edit?.selected;
    const model = asTyped ? asTyped.mainModel : edit?.model;
    const content = caret && findFormula(cm.withCaret(caret, model))?.content;
    if (text === undefined || typed === undefined || !content) return result;
    this.states = [...(text ? this.states : []), { text: text + typed, content, caret }];
    return result;
  }

  private findText(cm: ContainerModel): string | undefined {
    const { content } = findFormula(cm) ?? {};
    if (!content) return undefined;
    const { cursorSelected: caret } = cm;
    const isEmpty = modelQueries.isEditorEmpty(content);
    const state = this.states.findLast((each) =>
      each.caret === caret
        ? each.content === content
        : !isEmpty &&
          routeCorrector.isTheSameLineAndChar(each.caret, caret) &&
          modelSerializer.stringifyStripId(each.content) ===
            modelSerializer.stringifyStripId(content),
    );
    return state?.text ?? (isEmpty ? "" : undefined);
  }

  /** The place at the end of the formula, once that is read as a whole. Nothing for one without LaTeX. */
  read(cm: ContainerModel): ContainerModel | undefined {
    const formula = findFormula(cm);
    const text = this.findText(cm)?.replace(/\$$/, "") ?? "";
    const latex = findTypedLatex(text);
    if (!formula || !latex || !showsSource(formula.content, text)) return undefined;
    const lines = modelNeighbours.readTypedFormula(`$${latex}$`).map((line, index) => {
      const { tagInfo } = formula.content.lines[index] ?? {};
      return tagInfo ? { ...line, tagInfo } : line;
    });
    if (lines.length === 0) return undefined;
    const range = {
      model: cm.model,
      cursorSelected: formula.toRoute({ lineIndex: 0, charIndex: 0 }),
      extendedCursorSelected: formula.toRoute(modelQueries.getEndOfEditor(formula.content)),
      isInSelection: () => true,
    };
    const edit = insertRemoveOps.replaceLines(range, false, lines);
    const place = edit && placeOf(cm, edit);
    const content = place && findFormula(place)?.content;
    // Backspace leads back there.
    if (content) this.states = [...this.states, { text, content, caret: edit.editorSelected }];
    return place;
  }
}

/** Whether braces or commands are still to be seen, and no others than those of "\\{". What shows none has
 * been understood, also where LaTeX would have it otherwise, as in "x^0.5". */
function showsSource(content: EditorModel, text: string): boolean {
  let count = 0;
  blockContents.visitBlocks(content, (block) => {
    const isSign = block.type !== "composite" && /^[{}]$/.test(block.text);
    if (isSign) count++;
    else if (!block.type || block.type === "unknown-command") {
      count += block.text.match(/[{}]|\\[a-zA-Z$%&#_]/g)?.length ?? 0;
    }
  });
  return count > (text.match(/\\(?:[{}]|[lr]brace)/g)?.length ?? 0);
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
