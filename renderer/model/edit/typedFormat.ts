import { blockKinds } from "../records/blockKinds.ts";
import { blockUtils } from "../records/blockUtils.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type { Block, BlockStyle, CursorRoute, EditorModel, LineModel } from "../records/types.ts";
import { annotationStyles } from "../styles/annotationStyles.ts";
import { findTarget } from "./blockInsertion.ts";

/**
 * Which format a typed letter gets, as in other word processors:
 *
 * 1. What a button has switched on or off since the caret came there comes first.
 * 2. In place of a selection, and where something was just removed, it is the format of the first sign
 *    that went, be it plain. Who removes all of several lines begins anew.
 * 3. In an empty line that Enter has begun it is that of the line above, unless that is a heading. What
 *    was marked there in a colour doesn't go on.
 * 4. Elsewhere it is that of the text before the caret, and at a line's start of what follows. Behind a
 *    formula, a note or a mark it is that of the text that goes on there, or else their own.
 *
 * Links and fonts of mathematics mark a stretch of text and go on only inside of it. Notes are kept by
 * `keepNotes`.
 */
export const typedFormat = {
  at,
  insteadOf,
  likeRemoved,
  beginsAnew,

  /** What waits at the caret that a removal has left; nothing when the place gives it anyway. */
  afterRemoval(
    before: EditorModel,
    after: EditorModel,
    caret: CursorRoute,
  ): BlockStyle | undefined {
    const [full, rest] = [before, after].map((model) =>
      modelQueries.getSelectedEditor(model, caret),
    );
    if (before === after || beginsAnew(full ?? before, rest ?? after)) return undefined;
    // What went began where the caret stands now.
    const removed = modelQueries.getSelectedBlockFromRoot(before, caret);
    const line = removed && modelQueries.getSelectedLineFromRoot(after, caret);
    return line && insteadOf(removed, line, modelQueries.findLeafSelected(caret).charIndex, true);
  },

  /** What waits at the caret behind Enter. `chosen` waited where the caret was. */
  afterBreak(
    model: EditorModel,
    caret: CursorRoute,
    chosen: BlockStyle | undefined,
  ): BlockStyle | undefined {
    const { lineIndex, charIndex } = modelQueries.findLeafSelected(caret);
    const { lines } = modelQueries.getSelectedEditor(model, caret) ?? model;
    const [above, line] = [lines[lineIndex - 1], lines[lineIndex]];
    const isHeading = above?.style?.listType === "section";
    if (!above || !line || isHeading || modelQueries.isSingeLineBlockInLine(above))
      return undefined;
    if (!line.blocks.every(blockKinds.isCheckbox)) return undefined;
    const { bgColor, ...style } = at(above, modelQueries.getTotalChar(above.blocks), true);
    return insteadOf({ ...letter, style: { ...style, ...chosen } }, line, charIndex, true);
  },
};

const letter = modelFactory.createTextBlock("x");

function beginsAnew(before: EditorModel, after: EditorModel): boolean {
  return before.lines.length > 1 && modelQueries.isEditorEmpty(after);
}

/** By itself, without what was chosen or removed there. */
function at(line: LineModel, index: number, isTextMode: boolean): BlockStyle {
  const target = findTarget(line, index, letter, isTextMode);
  return target ? formatLike(target.reference, isTextMode) : {};
}

const formatLike = (block: Block, isTextMode: boolean): BlockStyle =>
  annotationStyles.stripAnnotationStyles(
    blockUtils.copyFormatByMode(letter, block, isTextMode).style,
  ) ?? {};

/** The removed block as the model for what comes in its place, unless it was none of a sentence. */
function likeRemoved(removed: Block, line: LineModel, index: number): Block | undefined {
  if (!blockKinds.isPartOfText(removed)) return undefined;
  const [before, behind] = [index - 1, index].map(
    (position) => modelQueries.blockFromIndex(line, position)?.block,
  );
  return blockUtils.formatAtEdge(blockUtils.formatAtEdge(removed, before), behind);
}

/** For what is typed in place of a removed block. Names also what the place would give and the block
 * hadn't; nothing when both are the same. */
function insteadOf(
  removed: Block,
  line: LineModel,
  index: number,
  isTextMode: boolean,
): BlockStyle | undefined {
  const like = likeRemoved(removed, line, index);
  if (!like) return undefined;
  const wanted = formatLike(like, isTextMode);
  const given = at(line, index, isTextMode);
  const isSame = blockUtils.are2TextBlockSameFormat(
    { ...letter, style: wanted },
    { ...letter, style: given },
  );
  if (isSame) return undefined;
  return { ...Object.fromEntries(Object.keys(given).map((name) => [name, undefined])), ...wanted };
}
