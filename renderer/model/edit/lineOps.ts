import { blockUtils } from "../records/blockUtils.ts";
import { graphemeText } from "../records/graphemeText.ts";
import { idGenerator } from "../records/idGenerator.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type { Block, EditorModel, LineModel } from "../records/types.ts";
import { insertModelAt } from "./blockInsertion.ts";
import {
  joinBlockLists,
  joinBlocksAndNormalizeStyleForLine,
  joinBlocksIfPossible,
} from "./blockJoining.ts";
import { replaceTextInBlockForComposition } from "./textPatternHandler.ts";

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

/** The part with the content keeps the id, so that an empty line above it is the new one. */
function splitLineAt(line: LineModel, index: number): [LineModel, LineModel] {
  if (index <= 0 && line.blocks.length > 0) return [cloneLineProperty(line), line];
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

/** The lines that take this line's place. */
function insertLinesAt(
  line: LineModel,
  index: number,
  lines: readonly LineModel[],
  isTextMode: boolean,
): readonly LineModel[] {
  const inserted = mergeStyleForLines(line, index, lines, isTextMode);
  const [first, last] = [inserted[0], inserted.at(-1)];
  if (!first || !last) return [line];
  const [head, tail] = splitBlocksAt(line, index);
  const startsAlone = modelQueries.isFirstLineWithSingleBlockLine(lines);
  const endsAlone = modelQueries.isLastLineWithSingleBlockLine(lines);

  if (inserted.length > 1 && head.length === 0 && !startsAlone && !endsAlone) {
    // Whole lines stay what they are, and so does the line that they are put in front of.
    const rest = last.blocks.length === 0 || tail.length > 0 ? line : last;
    return [...inserted.slice(0, -1), { ...rest, blocks: joinBlockLists(last.blocks, tail) }];
  }
  if (inserted.length === 1 && !startsAlone) {
    const blocks = joinBlockLists(joinBlockLists(head, first.blocks), tail);
    return [takeStyleOfFirst(line, first, blocks)];
  }
  const before = startsAlone
    ? immutableUpdate.setProp(line, "blocks", head)
    : takeStyleOfFirst(line, first, joinBlockLists(head, first.blocks));
  const after = endsAlone
    ? { ...line, id: idGenerator.nextId(), blocks: tail }
    : { ...last, blocks: joinBlockLists(last.blocks, tail) };
  return [
    ...(before.blocks.length > 0 || !startsAlone ? [before] : []),
    ...inserted.slice(startsAlone ? 0 : 1, endsAlone ? undefined : -1),
    ...(after.blocks.length > 0 || !endsAlone ? [after] : []),
  ];
}

/** An empty line without a format of its own becomes the first inserted one where that has a format:
 * references know a heading by its id. */
function takeStyleOfFirst(line: LineModel, first: LineModel, blocks: readonly Block[]): LineModel {
  const isPlain = line.blocks.length === 0 && Object.keys(line.style ?? {}).length === 0;
  return isPlain && first.style ? { ...first, blocks } : { ...line, blocks };
}

/** Inserted content takes the format of the block it lands in, as far as it has none of its own. */
function mergeStyleForLines(
  line: LineModel,
  index: number,
  lines: readonly LineModel[],
  isTextMode: boolean,
): readonly LineModel[] {
  const found = modelQueries.blockFromIndex(line, index);
  if (!found) return lines;
  const reference =
    index === found.startIndex
      ? blockUtils.formatAtEdge(found.block, line.blocks[found.blockIndex - 1])
      : found.block;
  return lines.map((item) => ({
    ...item,
    blocks: item.blocks.map((block) => blockUtils.copyFormatByMode(block, reference, isTextMode)),
  }));
}
