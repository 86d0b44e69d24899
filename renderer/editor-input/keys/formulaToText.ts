/*
 * Cuts an inline formula in two around the selected signs and puts these between the halves as
 * plain text. What is left on either side becomes a formula of its own, and the lines built from
 * all three replace the whole formula in the text around it. The caret is then moved back over the
 * second half, so that it stands behind the words.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { splitBlocksAt } from "../../model/edit/lineOps.ts";
import { SelectionRange } from "../../model/edit/SelectionRange.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  EditResult,
  LineModel,
} from "../../model/records/types.ts";
import { stepOutMover } from "../arrows/stepOutMover.ts";
import { formulaEdges } from "./formulaEdges.ts";

/**
 * Words that were typed into a formula go into the text around it, which they cut in two. Nothing
 * for a selection in a part of the formula, or in a formula that stands alone.
 */
export function takeOutOfFormula(cm: ContainerModel): EditResult | undefined {
  const { cursorSelected: main, extendedCursorSelected: extended, model } = cm;
  const formula = cm.findInlineMathScope();
  const lines = formula?.elements.mathValue?.lines;
  // In a nested part the innermost context is not the formula itself, and the cut below only knows
  // the formula's own lines.
  const isWithoutPart = cm.getStyleCascadeContext().at(-1) === formula;
  if (!main || !extended || !lines || !isWithoutPart || !formulaEdges.isInText(cm)) {
    return undefined;
  }
  const range = new SelectionRange(main, extended);
  const start = range.getJoinStartSelected();
  const from = modelQueries.findLeafSelected(start);
  const to = modelQueries.findLeafSelected(range.getJoinEndSelected());
  const [first, last] = [lines[from.lineIndex], lines[to.lineIndex]] as [LineModel, LineModel];
  const before = [
    ...lines.slice(0, from.lineIndex),
    { ...first, blocks: splitBlocksAt(first, from.charIndex)[0] },
  ];
  const after = [
    modelFactory.createLineFromBlocks(splitBlocksAt(last, to.charIndex)[1]),
    ...lines.slice(to.lineIndex + 1),
  ];
  // With "word" selected in "abwordcd", head holds a formula "ab" and tail a formula "cd".
  const [head, tail] = [toFormula(formula, before), toFormula(formula, after)];
  const text = insertRemoveOps.getSelectionData(cm).map(({ blocks }) => toText(formula, blocks));
  // A selection within one line gets both halves on that line. With several lines, head opens the
  // first and tail closes the last.
  const inserted = text.map((blocks, index) =>
    modelFactory.createLineFromBlocks([
      ...(index === 0 ? head : []),
      ...blocks,
      ...(index === text.length - 1 ? tail : []),
    ]),
  );
  // Stepping out leads behind the formula. The same route with the formula's own index lies before
  // it, so the two places enclose just this block.
  const behind = stepOutMover.changeSelected(start);
  const { charIndex } = modelQueries.findLeafParentSelected(start) as CursorRoute;
  const edit = insertRemoveOps.replaceLines(
    {
      model,
      cursorSelected: modelQueries.changeLeafSelected(behind, { charIndex }),
      extendedCursorSelected: behind,
      isInSelection: () => true,
    },
    true,
    inserted,
  );
  // For a formula at index 3, "ab" as one block, four letters and "cd" as one block end at 9; one
  // back gives 8.
  return edit && { ...edit, editorSelected: moveBack(edit.editorSelected, tail.length) };
}

function moveBack(route: CursorRoute, count: number): CursorRoute {
  const { charIndex } = modelQueries.findLeafSelected(route);
  return modelQueries.changeLeafSelected(route, { charIndex: charIndex - count });
}

/** A formula like the given one, where there is something for it. */
function toFormula({ style }: CompositeBlock, lines: readonly LineModel[]): Block[] {
  // A side without blocks gives no formula, so none is left empty and the caret goes back by 0.
  if (lines.every(({ blocks }) => blocks.length === 0)) return [];
  const mathValue = modelFactory.createEditorWith(lines);
  const formula = modelFactory.createComposite("\\inline-math");
  return [{ ...formula, ...(style && { style }), elements: { mathValue } }];
}

/** What only a formula can hold stays one. */
const toText = (formula: CompositeBlock, blocks: readonly Block[]): Block[] =>
  blocks.flatMap((block) =>
    blockUtils.isTextBlock(block)
      ? modelFactory.createTextBlock(block.text)
      : toFormula(formula, [modelFactory.createLineFromBlock(block)]),
  );
