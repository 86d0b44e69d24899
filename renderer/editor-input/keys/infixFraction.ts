import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { splitBlocksAt } from "../../model/edit/lineOps.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { Block, CompositeBlock, EditResult } from "../../model/records/types.ts";

/**
 * Inserts what "\over b" or "\choose b" became. Its upper part is all that stands before the caret
 * in the same part of the formula, or in the same braces.
 */
export function insertInfixFraction(
  fraction: CompositeBlock,
  cm: ContainerModel,
  takesBrace: boolean,
): EditResult | undefined {
  return editorVisitor.handleEditor(cm, (context) => {
    const { charIndex, lineIndex } = context.editorSelected;
    const line = context.editorModel.lines[lineIndex];
    if (!line) return undefined;
    const [before, after] = splitBlocksAt(line, charIndex);
    const start = findGroupStart(before);
    const outside = before.slice(0, takesBrace ? start - 1 : start);
    const above = before.slice(start);
    const [upper = ""] = Object.keys(fraction.elements);
    const elements = {
      ...fraction.elements,
      [upper]: modelFactory.createEditorWithSingleLineBlocks(above),
    };
    return editorVisitor.updateLineToVisitResult(
      context,
      { ...line, blocks: [...outside, { ...fraction, elements }, ...after] },
      { lineIndex, charIndex: modelQueries.getTotalChar(outside) + 1 },
    );
  });
}

/** Behind the last brace that is still open. */
function findGroupStart(blocks: readonly Block[]): number {
  let closed = 0;
  const brace = blocks.findLastIndex(({ text }) => {
    if (text === "}") closed += 1;
    return text === "{" && closed-- === 0;
  });
  return brace + 1;
}
