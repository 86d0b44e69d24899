import { routeCorrector } from "../../editor-view/editor/routeCorrector.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { lineOps, splitBlocksAt } from "../../model/edit/lineOps.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type { CursorRoute, EditorModel, LineModel } from "../../model/records/types.ts";

/** The carets that removals have left. */
const gaps = new WeakSet<CursorRoute>();

/**
 * Who takes a word or a formula out of a sentence may write another one in its place. Once the caret
 * has left that, the blank that parts nothing any more goes.
 */
export const wordGap = {
  mark(caret: CursorRoute | undefined): void {
    if (caret) gaps.add(caret);
  },

  /** The route to the blank, when the caret goes from there to another place. */
  findLeft(
    model: EditorModel,
    from: CursorRoute | undefined,
    to: CursorRoute,
  ): CursorRoute | undefined {
    if (!from || !gaps.has(from) || routeCorrector.isTheSameLineAndChar(from, to)) return undefined;
    const place = { model, getJointSelected: () => from, isPlainTextOnly: () => false };
    const kind = placeRules.placeKind(place);
    if (kind !== "text" && kind !== "inline-only") return undefined;
    const { charIndex } = modelQueries.findLeafSelected(from);
    const line = modelQueries.getSelectedLineFromRoot(model, from);
    const index = line && findBlank(line, charIndex);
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

/** Of two the first one; the one before a comma, or at the start of the line. More are meant as room,
 * and French has one before its other signs. */
function findBlank(line: LineModel, index: number): number | undefined {
  const [head, tail] = splitBlocksAt(line, index);
  const [before, after] = [head.at(-1), tail[0]].map((block) => (block?.type ? "x" : block?.text));
  const isBlankBehind = /^ (?! )/.test(after ?? "");
  if (before === undefined) return isBlankBehind ? index : undefined;
  const isBlankBefore = /(?<! ) $/.test(before);
  const isBehindParted = isBlankBehind || /^[,.)]+(?: |$)/.test(after ?? "");
  return isBlankBefore && isBehindParted ? index - 1 : undefined;
}
