import { blockKinds } from "../records/blockKinds.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type { Block, EditorModel, EditResult, LineModel, VisitContext } from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";
import { lineOps } from "./lineOps.ts";
import { endsProof, findWrittenEnd, writtenEnd } from "./writtenEnd.ts";

type Lines = readonly LineModel[];

const isAlone = modelQueries.isSingeLineBlockInLine;

// Behind a block that fills its line, a table with a caption, or the sign that ends a proof, people
// write on in the line below: in the empty one that waits there, or in a new one.

/** The place for what is `written` at the caret. In a list that still belongs to the block's item, but
 * a page break has none. */
export function goBelowBlock(context: VisitContext, written: readonly Block[] = []): VisitContext {
  const { editorModel, editorSelected } = context;
  if (!isBehindEnd(context, written)) return context;
  const place = beginLineBelow(editorModel, editorSelected.lineIndex);
  const { lineIndex } = place.editorSelected;
  const below = place.editorModel.lines[lineIndex] as LineModel;
  const [block] = editorModel.lines[editorSelected.lineIndex]?.blocks ?? [];
  if (!blockStyles.isItem(below) || blockKinds.isPageBreak(block)) return { ...context, ...place };
  const path = ["lines", lineIndex];
  const model = immutableUpdate.setFromProps(
    place.editorModel,
    path,
    blockStyles.goOnWithItem(below),
  );
  return { ...context, ...place, editorModel: model };
}

function isBehindEnd(context: VisitContext, written: readonly Block[]): boolean {
  const { editorModel, editorSelected } = context;
  const { charIndex, lineIndex } = editorSelected;
  const line = editorModel.lines[lineIndex];
  if (!line || charIndex === 0) return false;
  return (
    isAlone(line) ||
    (isBehindCaption(line, charIndex) && !written.every(blockKinds.isFigureOrBlank)) ||
    (endsProof(line) && charIndex > findWrittenEnd(context))
  );
}

/** Words beside a table would look like the end of its caption. Another table may stand there. */
const isBehindCaption = (line: LineModel, charIndex: number): boolean =>
  charIndex === writtenEnd(line) &&
  modelQueries.isRowOfFigures(line) &&
  line.blocks.some((block) => blockKinds.isLatexTable(block) && hasCaption(block));

const hasCaption = (block: Block): boolean =>
  blockKinds.isFigure(block) && block.elements.caption !== undefined;

/** Where Enter, as words do, leads to the line below. */
export const isBehindBlock = (line: LineModel, charIndex: number): boolean =>
  charIndex > 0 && (isAlone(line) || isBehindCaption(line, charIndex));

/** The caret in the line below a block; in a list that is the next item. */
export function beginLineBelow(editorModel: EditorModel, index: number): EditResult {
  const { lines } = editorModel;
  const editorSelected = { lineIndex: index + 1, charIndex: 0 };
  const waiting = waitsBelow(lines, index) ? lines[index + 1] : undefined;
  const below = waiting
    ? immutableUpdate.setIndex(lines, index + 1, blockStyles.beginItem(waiting))
    : immutableUpdate.insert(lines, index + 1, createLineBelow(lines, index));
  return { editorModel: immutableUpdate.merge(editorModel, { lines: below }), editorSelected };
}

/** An empty heading or an item of another list isn't there to write on. */
function waitsBelow(lines: Lines, index: number): boolean {
  const [block, next] = [lines[index], lines[index + 1]];
  return (
    next !== undefined &&
    writtenEnd(next) === 0 &&
    String(next.style?.listType) === String(block?.style?.listType)
  );
}

/** Goes on with the item or the paragraph that the block stands in, as Enter does. */
function createLineBelow(lines: Lines, index: number): LineModel {
  const block = lines[index] as LineModel;
  const words = lines
    .slice(0, index)
    .findLast((line) => !isAlone(line) && !modelQueries.isRowOfFigures(line));
  const format = block.style ? block : words;
  const [, below] = lineOps.splitLineAt(
    format && !format.style?.listType ? format : block,
    Number.POSITIVE_INFINITY,
  );
  // What has a caption is aligned for itself.
  return block.blocks.some(hasCaption)
    ? blockStyles.setLineStyle(below, "align", words?.style?.align)
    : below;
}
