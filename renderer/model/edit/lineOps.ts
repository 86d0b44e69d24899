import { blockUtils } from "../records/blockUtils.ts";
import { graphemeText } from "../records/graphemeText.ts";
import { idGenerator } from "../records/idGenerator.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type { Block, EditorModel, LineModel } from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";
import { insertModelAt } from "./blockInsertion.ts";
import {
  canJoin,
  joinBlockLists,
  joinBlocksAndNormalizeStyleForLine,
  joinBlocksIfPossible,
} from "./blockJoining.ts";
import { withoutHeading } from "./lawfulLines.ts";
import { replaceTextInBlockForComposition } from "./textPatternHandler.ts";
import { typedFormat } from "./typedFormat.ts";

/** Changes one line, or the lines of one editor. Positions count characters. */
export const lineOps = {
  splitLineAt,
  removeCharAt,

  joinBlocksAndNormalizeStyleForLine,

  insertLinesAt,
  insertModelAt,
  replaceTextInBlockForComposition,

  removeBlock,
  replaceBlock: (line: LineModel, block: Block, blockIndex: number): LineModel =>
    immutableUpdate.setFromProps(line, ["blocks", blockIndex], block),
  replaceBlockInEditor: (
    editor: EditorModel,
    block: Block,
    lineIndex: number,
    blockIndex: number,
  ): EditorModel =>
    immutableUpdate.setFromProps(editor, ["lines", lineIndex, "blocks", blockIndex], block),
  removeCompositeBlockInEditor(
    editor: EditorModel,
    lineIndex: number,
    blockIndex: number,
  ): EditorModel {
    const line = editor.lines[lineIndex];
    if (!line) return editor;
    return immutableUpdate.setFromProps(
      editor,
      ["lines", lineIndex],
      removeBlock(line, blockIndex),
    );
  },
};

/** The part with the content keeps the id, so that an empty line above it is the new one. Above a
 * heading that is plain, and in a list the numbers start there. */
function splitLineAt(line: LineModel, index: number): [LineModel, LineModel] {
  if (index <= 0 && line.blocks.length > 0) {
    const above = withoutHeading(cloneLineProperty(line));
    const { listItemResetIndex: start, listTypeSkip } = line.style ?? {};
    if (start === undefined || listTypeSkip) return [above, line];
    const setStart = (part: LineModel, value?: number) =>
      blockStyles.setLineStyle(part, "listItemResetIndex", value);
    return [setStart(above, start), setStart(line)];
  }
  const [head, tail] = splitBlocksAt(line, index);
  return [tail.length > 0 ? { ...line, blocks: head } : line, cloneLineProperty(line, tail)];
}

/** The blocks before and behind the position; a text around it is cut. */
export function splitBlocksAt(
  line: LineModel,
  index: number,
): [readonly Block[], readonly Block[]] {
  const found = modelQueries.blockFromIndex(line, index);
  if (!found) return [line.blocks, []];
  const { block, blockIndex, startIndex } = found;
  const [head, tail] = [line.blocks.slice(0, blockIndex), line.blocks.slice(blockIndex + 1)];
  if (index === startIndex || !blockUtils.isTextBlock(block)) return [head, [block, ...tail]];
  const [before, after] = blockUtils.splitBlock(block, index - startIndex);
  return [
    [...head, before],
    [after, ...tail],
  ];
}

/**
 * A new line that goes on with the list, indent and paragraph format of this one, but neither with
 * its mark for a paragraph without bullet nor with its restart number.
 */
function cloneLineProperty(line: LineModel, blocks: readonly Block[] = []): LineModel {
  const clone = { id: idGenerator.nextId(), blocks };
  const { listTypeSkip: _skip, listItemResetIndex: _reset, ...style } = line.style ?? {};
  return line.style ? { ...clone, style } : clone;
}

function removeCharAt(line: LineModel, index: number): LineModel {
  const found = modelQueries.blockFromIndex(line, index);
  if (!found) return line;
  const { block, blockIndex, startIndex, endIndex } = found;
  if (!blockUtils.isTextBlock(block) || startIndex === endIndex)
    return removeBlock(line, blockIndex);
  const text = graphemeText.strPslice(block, index - startIndex, 1, "");
  return lineOps.replaceBlock(line, { ...block, text }, blockIndex);
}

/** Texts that become neighbours are joined when they are of one format. */
function removeBlock(line: LineModel, blockIndex: number): LineModel {
  const blocks = immutableUpdate.remove(line.blocks, blockIndex);
  return { ...line, blocks: joinBlocksIfPossible(blocks, blockIndex - 1) };
}

/**
 * The lines that take this line's place. Its words join the first and the last of the inserted
 * lines, and keep their own where they can't. A piece of a line takes the format of its new place,
 * and so do lines without any format (`isPureText`), which take that of what they have `removed`;
 * others keep their own.
 */
function insertLinesAt(
  line: LineModel,
  index: number,
  lines: readonly LineModel[],
  isTextMode: boolean,
  isPureText = false,
  removed?: Block,
): readonly LineModel[] {
  const takesFormat = lines.length === 1 || isPureText;
  const [first, ...others] = takesFormat
    ? mergeStyleForLines(line, index, lines, isTextMode, removed)
    : lines;
  if (!first) return [line];
  if (line.blocks.length === 0 && others.length === 0) return [fillEmptyLine(line, first)];
  const [head, tail] = splitBlocksAt(line, index);
  const isAbove = !canJoin(head, first.blocks);
  const inserted = [
    ...(isAbove ? [{ ...line, blocks: head }] : []),
    // Without words before them whole lines stay what they are.
    head.length === 0 || isAbove ? first : { ...line, blocks: joinBlockLists(head, first.blocks) },
    ...others,
  ];
  if (tail.length === 0) return inserted;
  const last = inserted.at(-1) as LineModel;
  // An item of several lines is whole: its last one doesn't begin the line below.
  const isWholeItem =
    head.length === 0 && !first.style?.listTypeSkip && Boolean(last.style?.listTypeSkip);
  // Nor does the last paragraph of a section become the heading below it.
  const isSection =
    head.length === 0 &&
    last !== first &&
    last.blocks.length > 0 &&
    isHeading(line) &&
    !isHeading(last);
  if (isWholeItem || isSection || !canJoin(last.blocks, tail)) {
    return [...inserted, cutOff(line, head, tail)];
  }
  // The line that whole lines were put in front of stays what it is, too, and so does its rest.
  const isPlain = last.blocks.length === 0 && !last.style;
  const rest = head.length === 0 ? line : isPlain ? cloneLineProperty(line) : last;
  return [...inserted.slice(0, -1), { ...rest, blocks: joinBlockLists(last.blocks, tail) }];
}

const isHeading = ({ style }: LineModel): boolean => style?.listType === "section";

/** Words behind a block that was put into their line; those of an item stay with it. */
function cutOff(line: LineModel, head: readonly Block[], tail: readonly Block[]): LineModel {
  if (head.length === 0) return line;
  const rest = { ...line, id: idGenerator.nextId(), blocks: tail };
  return blockStyles.isItem(line) ? blockStyles.goOnWithItem(rest) : rest;
}

/** A line without a format of its own becomes the inserted one, which references may know. So does a
 * justified one, when a heading or an item comes, and stays justified. */
function fillEmptyLine(line: LineModel, inserted: LineModel): LineModel {
  const isPlain = Object.keys(line.style ?? {}).length === 0;
  if (isPlain && inserted.style) return inserted;
  if (inserted.style?.listType && !line.style?.listType) {
    return { ...inserted, style: { ...line.style, ...inserted.style } };
  }
  return inserted.blocks.length > 0 ? { ...line, blocks: inserted.blocks } : line;
}

/** Inserted content takes the format of the block it lands in, as far as it has none of its own. */
function mergeStyleForLines(
  line: LineModel,
  index: number,
  lines: readonly LineModel[],
  isTextMode: boolean,
  removed: Block | undefined,
): readonly LineModel[] {
  const reference =
    (removed && typedFormat.likeRemoved(removed, line, index)) ?? findReference(line, index);
  if (!reference) return lines;
  return lines.map((item) => ({
    ...item,
    blocks: item.blocks.map((block) => blockUtils.copyFormatByMode(block, reference, isTextMode)),
  }));
}

/** Beside others that is what both sides have, and at the start of a line what goes on to its end. */
function findReference(line: LineModel, index: number): Block | undefined {
  const found = modelQueries.blockFromIndex(line, index);
  if (index !== found?.startIndex) return found?.block;
  const previous = line.blocks[found.blockIndex - 1];
  return blockUtils.formatShared(
    blockUtils.formatAtEdge(found.block, previous),
    previous ?? line.blocks.at(-1),
  );
}
