/*
 * Edits the block that ends just before the caret, and only where that is integral-like; otherwise
 * there is no edit.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { lineOps, splitBlocksAt } from "../../model/edit/lineOps.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import type { EditResult } from "../../model/records/types.ts";

/** Has the operator before the caret its limits over and under it, or beside it. */
export function placeLimits(cm: ContainerModel, isLimitKind: boolean): EditResult | undefined {
  return editorVisitor.handleEditor(cm, ({ editorModel, editorSelected }) => {
    const { charIndex, lineIndex } = editorSelected;
    const line = editorModel.lines[lineIndex];
    // Only the part before the caret is kept, so its last block is the operator and `before.length
    // - 1` its index. One block replaces one, which is why the caret's route can stay as it is.
    const before = line ? splitBlocksAt(line, charIndex)[0] : [];
    const operator = before.at(-1);
    if (!blockUtils.isIntegralLikeBlock(operator)) return undefined;
    const placed = { ...operator, isLimitKind };
    return {
      editorModel: lineOps.replaceBlockInEditor(editorModel, placed, lineIndex, before.length - 1),
      editorSelected,
    };
  });
}
