/*
 * Turns a "$" typed over a selection into a selection of everything inside the one formula that
 * was selected. The callback checks that the range holds that single block, and `findEnds` gives
 * the two ends within it. Each end is joined to the block's own line and character index, which
 * makes a full route.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { blockKinds, type CommandBlock } from "../../model/records/blockKinds.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { keyHandledResults } from "./keyHandledResults.ts";

/**
 * "$" leads into a selected formula, whose content is selected then: what is typed takes its place.
 * Inside of a formula the sign would only cost what is selected. Nothing where it goes around words.
 */
export function typeDollarOverSelection(cm: ContainerModel): KeyHandledResult | undefined {
  if (!cm.isInSelection()) return undefined;
  if (placeRules.placeKind(cm) === "math") return keyHandledResults.emptyResult();
  const found = editorVisitor.handleEditor(
    cm,
    ({ editorModel, selection }) => {
      const range = selection?.withoutOuterBreaks(editorModel.lines);
      // Without a range the list is empty and `formula` undefined, so the check below has to
      // refuse both that and a second block.
      const [formula, ...others] = range?.getBlocks(editorModel.lines) ?? [];
      const isFormula = blockKinds.isInlineMathArea(formula) || blockKinds.isSingleBlock(formula);
      if (!range || !isFormula || others.length > 0) return undefined;
      const { charIndex, lineIndex } = range.fromSelected;
      const [start, end] = findEnds(formula);
      // The caret goes to the end of the content, the other side of the selection to its start.
      return {
        editorModel,
        editorSelected: { lineIndex, charIndex, ...end },
        editorExtendedSelected: { lineIndex, charIndex, ...start },
      };
    },
    false,
  );
  return found?.editorExtendedSelected
    ? keyHandledResults.selection(found.editorExtendedSelected, found.editorSelected)
    : undefined;
}

type End = Pick<CursorRoute, "key" | "selected">;

function findEnds({ column = 1, elements, row = 1 }: CommandBlock): readonly [End, End] {
  const { getKeyFromRowCol } = tabularKeys;
  // A formula with one content has both ends under the same key. A grid runs from its first cell
  // to its last: with 2 rows and 3 columns, from (0, 0) to (1, 2).
  const [first, last] = elements.mathValue
    ? ["mathValue", "mathValue"]
    : [getKeyFromRowCol(0, 0), getKeyFromRowCol(row - 1, column - 1)];
  const start = { lineIndex: 0, charIndex: 0 };
  const content = elements[last];
  // Where the last key has no content, the end falls back to place 0, 0.
  const end = content ? modelQueries.getEndOfEditor(content) : start;
  return [
    { key: first, selected: start },
    { key: last, selected: end },
  ];
}
