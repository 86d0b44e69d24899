import { routeCorrector } from "../../editor-view/editor/routeCorrector.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { lineOps, splitBlocksAt } from "../../model/edit/lineOps.ts";
import { SelectionRange } from "../../model/edit/SelectionRange.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type {
  CursorRoute,
  EditorModel,
  LineModel,
  SelectionContext,
} from "../../model/records/types.ts";

type State = Pick<SelectionContext, "cursorSelected" | "extendedCursorSelected" | "model">;

/** The carets that removals have left, and whether a blank stood before what is behind them. */
const gaps = new WeakMap<CursorRoute, boolean>();

/**
 * Who takes a word or a formula out of a sentence may write another one in its place. Once the caret
 * has left that, the blank that parts nothing any more goes.
 */
export const wordGap = {
  /** @param before the state that the removal has changed */
  mark(before: State, model: EditorModel, caret: CursorRoute): void {
    gaps.set(caret, wasBehindBlank(before, model, caret));
  },

  /** The route to the blank, when the caret goes from there to another place. */
  findLeft(
    model: EditorModel,
    from: CursorRoute | undefined,
    to: CursorRoute,
  ): CursorRoute | undefined {
    if (!from || !gaps.has(from) || routeCorrector.isTheSameLineAndChar(from, to)) return undefined;
    const place = { model, getJointSelected: () => from, isPlainTextOnly: () => false };
    if (!placeRules.holdsWords(placeRules.placeKind(place))) return undefined;
    const { charIndex } = modelQueries.findLeafSelected(from);
    const line = modelQueries.getSelectedLineFromRoot(model, from);
    const index = line && findBlank(line, charIndex, gaps.get(from) === true);
    return index === undefined
      ? undefined
      : modelQueries.changeLeafSelected(from, { charIndex: index });
  },

  removeBlank: (model: EditorModel, blank: CursorRoute): EditorModel | undefined =>
    editorVisitor.handleEditor(
      {
        model,
        cursorSelected: blank,
        extendedCursorSelected: undefined,
        isInSelection: () => false,
      },
      (context) => {
        const { charIndex, lineIndex } = context.editorSelected;
        const line = context.editorModel.lines[lineIndex] as LineModel;
        const rest = lineOps.removeCharAt(line, charIndex);
        return editorVisitor.updateLineToVisitResult(context, rest, context.editorSelected);
      },
    )?.editorModel,
};

/** Whether what is behind the caret now had a blank before it. */
function wasBehindBlank(
  { model: former, cursorSelected: main, extendedCursorSelected: extended }: State,
  model: EditorModel,
  caret: CursorRoute,
): boolean {
  const end = main && extended ? new SelectionRange(main, extended).getJoinEndSelected() : main;
  const line = modelQueries.getSelectedLineFromRoot(model, caret);
  const formerLine = end && modelQueries.getSelectedLineFromRoot(former, end);
  if (!line || !formerLine) return false;
  const { charIndex } = modelQueries.findLeafSelected(caret);
  const count = modelQueries.getTotalChar(line.blocks) - charIndex;
  const start = modelQueries.getTotalChar(formerLine.blocks) - count;
  // Several words may go one after the other.
  const known = extended ? undefined : gaps.get(end);
  if (known !== undefined && start === modelQueries.findLeafSelected(end).charIndex) return known;
  const before = splitBlocksAt(formerLine, start)[0].at(-1);
  return !before?.type && / $/.test(before?.text ?? "");
}

/** Of two the first one; the one before a comma, or at the start of the line. More are meant as room,
 * and so is the one that French has before its other signs. */
function findBlank(line: LineModel, index: number, isSpaced: boolean): number | undefined {
  const [head, tail] = splitBlocksAt(line, index);
  const [before, after] = [head.at(-1), tail[0]].map((block) => (block?.type ? "x" : block?.text));
  const isBlankBehind = /^ (?! )/.test(after ?? "");
  if (before === undefined) return isBlankBehind ? index : undefined;
  const isBlankBefore = /(?<! ) $/.test(before);
  const signs = isSpaced ? /^[,.)]+(?: |$)/ : /^[,.;:!?)]+(?: |$)/;
  const isBehindParted = isBlankBehind || signs.test(after ?? "");
  return isBlankBefore && isBehindParted ? index - 1 : undefined;
}
