import { getShownLine } from "../numbering/getShownLine.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  EditResult,
  LineModel,
  VisitContext,
} from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";
import { editorVisitor } from "./editorVisitor.ts";
import { withoutHeading } from "./lawfulLines.ts";
import { lineOps } from "./lineOps.ts";

/**
 * A block that fills its line goes between the words before the caret and those behind it, and no
 * empty line stays on either side.
 *
 * @param caretAtBlock where the caret goes, as if the block were a document; it finds a place itself
 */
export function insertOnOwnLine(
  context: VisitContext,
  block: Block,
  caretAtBlock?: CursorRoute,
): EditResult {
  const { compositeParent, editorModel, editorSelected, removedLines = [] } = context;
  const { lineIndex, charIndex } = editorSelected;
  const { goOnWithItem, isItem, setListType } = blockStyles;
  const line = editorModel.lines[lineIndex] as LineModel;
  const next = editorModel.lines[lineIndex + 1];
  const [before, rest] = lineOps.splitLineAt(line, charIndex);
  // The blank between the words has nothing to part any more.
  const after = /^ \S/.test(rest.blocks[0]?.text ?? "") ? lineOps.removeCharAt(rest, 0) : rest;
  const blockLine = modelFactory.createLineFromBlock(block);
  // A list that has gone into the block has its marks there.
  const place =
    removedLines.length > 1
      ? setListType(getShownLine(editorModel.lines, lineIndex), undefined, true)
      : line;
  const inserted =
    before.blocks.length > 0
      ? [before, isItem(line) ? goOnWithItem(blockLine, line) : blockLine]
      : [
          withoutHeading(
            immutableUpdate.merge(before, { style: place.style, blocks: blockLine.blocks }),
          ),
        ];

  const blockIndex = lineIndex + inserted.length - 1;
  const caret = caretAtBlock
    ? { ...caretAtBlock, lineIndex: blockIndex }
    : enterBlock(block, blockIndex, after.blocks.length === 0 && !!next?.blocks.length);
  // Whoever writes on gets a line for it. One waits at the end of the document only, as there is
  // nothing to click on below; out of a theorem, a cell or a box the way down leads anyway.
  const isNeeded = !next && (!compositeParent || caret.lineIndex > blockIndex);
  if (after.blocks.length > 0) inserted.push(isItem(line) ? goOnWithItem(after) : after);
  else if (isNeeded) inserted.push(withoutHeading(after));
  return editorVisitor.updateLinesToVisitResult(context, inserted, caret);
}

/**
 * The part to fill in or else the first one. A rule or a page break has none: people write on below
 * it, or beside it where other words stand there.
 */
function enterBlock(block: Block, lineIndex: number, hasWordsBelow: boolean): CursorRoute {
  const place = modelQueries.buildSelectedForInsertedNewModel(block, { lineIndex, charIndex: 0 });
  const elements = (block as CompositeBlock).elements ?? {};
  const key = Object.keys(elements).find((name) => elements[name]);
  if (place.selected) return place;
  if (key === undefined) {
    return hasWordsBelow ? { lineIndex, charIndex: 1 } : { lineIndex: lineIndex + 1, charIndex: 0 };
  }
  return { lineIndex, charIndex: 0, key, selected: { lineIndex: 0, charIndex: 0 } };
}
