import { blockUtils } from "../records/blockUtils.ts";
import { graphemeText } from "../records/graphemeText.ts";
import { idGenerator } from "../records/idGenerator.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type {
  Block,
  BlockStyle,
  ClipboardEnvelope,
  EditorModel,
  LineModel,
} from "../records/types.ts";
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

/** How lines were copied that come from a clipboard. */
export type CopiedAs = Partial<
  Pick<ClipboardEnvelope, "isPureText" | "isFromLineStart" | "ownsRest">
>;

/** What a place says of the format of new content, beside the text there. */
export interface PlaceOfNew {
  readonly removed?: Block | undefined;
  readonly chosen?: BlockStyle | undefined;
}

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
  if (!line.style) return clone;
  // What has turned by itself may turn back by itself, but an item runs as its list does.
  const isTurned = line.rtla && style.textDirection === "rtl" && !blockStyles.isItem(line);
  return isTurned ? { ...clone, style, rtla: true } : { ...clone, style };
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
 * and so do lines without any format (`isPureText`); others keep their own. The words behind new
 * content keep that of their line.
 *
 * @param asNew for content that wasn't in the document
 * @param copiedAs of lines that come from the clipboard
 */
function insertLinesAt(
  place: LineModel,
  index: number,
  lines: readonly LineModel[],
  isTextMode: boolean,
  asNew?: PlaceOfNew,
  copiedAs?: CopiedAs,
): readonly LineModel[] {
  const takesFormat = lines.length === 1 || copiedAs?.isPureText;
  const style = takesFormat && findFormat(place, index, asNew);
  const copied = style ? mergeStyleForLines(lines, style, isTextMode) : lines;
  const [first, ...others] = copied;
  const last = others.at(-1);
  if (!first) return [place];
  if (place.blocks.length === 0 && !last) return [fillEmptyLine(place, first)];
  // A copy that begins behind the words of a heading or an item has only their break, which makes the
  // line that Enter makes there.
  const isBreakOnly = last && copiedAs?.isFromLineStart === false && isEmptyItem(first);
  const fitting = isBreakOnly
    ? [{ id: first.id, blocks: [], style: splitLineAt(place, 0)[0].style }, ...others]
    : copied;
  const [head, tail] = splitBlocksAt(place, index);
  // What is cut from a document comes back as it was, but the lines of a plain text are further items.
  const isInList = last && copiedAs?.isPureText && blockStyles.isItem(place);
  const isInFront = isInList && head.length === 0 && tail.length > 0;
  const [item, line] = isInFront ? splitLineAt(place, 0) : [place, place];
  const goOn = (plain: readonly LineModel[]) => (isInList ? goOnWithList(item, plain) : plain);
  // Selected whole lines end with their last break, which is an empty line here. At the end of a
  // template that is a line to write on. An empty heading is for the words behind it.
  const isBreak = last && (!last.style || (tail.length === 0 && isHeading(last)));
  const endsWithBreak = isBreak && last.blocks.length === 0;
  if (endsWithBreak && (copiedAs || tail.length > 0)) {
    const whole = goOn(fitting.slice(0, -1));
    return insertWholeLinesAt(line, [head, tail], whole, copiedAs?.isFromLineStart);
  }
  if (copiedAs && isEmptyItem(line)) return goOnWithList(line, fitting);
  const inserted = joinHead(line, head, goOn(fitting));
  if (tail.length === 0) return inserted;
  // An item of several lines is whole: its last one doesn't begin the line below.
  const isWholeItem = head.length === 0 && !first.style?.listTypeSkip && last?.style?.listTypeSkip;
  // Nor does the last paragraph of a section become the heading below it.
  const isSection =
    head.length === 0 && last && last.blocks.length > 0 && isHeading(line) && !isHeading(last);
  const end = inserted.at(-1) as LineModel;
  if (isWholeItem || isSection || !canJoin(end.blocks, tail)) {
    return [...inserted, cutOff(line, head, tail)];
  }
  // The line that others were put in front of stays what it is, too.
  // What gets something around it had the format of the words behind.
  const ownsRest = copiedAs ? copiedAs.ownsRest : !asNew;
  const behind = last && isTextMode && !ownsRest ? cloneLineProperty(line) : end;
  const rest = head.length === 0 ? line : behind;
  return [...inserted.slice(0, -1), { ...rest, blocks: joinBlockLists(end.blocks, tail) }];
}

/** Whole lines stay what they are, and so does the line that they come to. An empty item waits for
 * them, and behind a written one they are the next ones. Words go on with words. */
function insertWholeLinesAt(
  line: LineModel,
  [head, tail]: readonly [readonly Block[], readonly Block[]],
  whole: readonly LineModel[],
  isFromLineStart = false,
): readonly LineModel[] {
  if (isEmptyItem(line)) return goOnWithList(line, whole);
  if (head.length === 0) return [...whole, line];
  const next = cloneLineProperty(line, tail);
  if (tail.length > 0) return [...joinHead(line, head, whole), next];
  const below = withoutHeading(next);
  const isListed = [line, ...whole.slice(0, 1)].some(({ style }) => style?.listType);
  return isFromLineStart && isListed
    ? [line, ...goOnWithList(below, whole)]
    : [...joinHead(line, head, whole), below];
}

/** The first line behind the words. Without these it stays what it is. */
function joinHead(
  line: LineModel,
  head: readonly Block[],
  lines: readonly LineModel[],
): readonly LineModel[] {
  const [first, ...others] = lines;
  if (!first || head.length === 0) return lines;
  return canJoin(head, first.blocks)
    ? [{ ...line, blocks: joinBlockLists(head, first.blocks) }, ...others]
    : [{ ...line, blocks: head }, first, ...others];
}

/** Or an empty heading. */
const isEmptyItem = ({ blocks, style }: LineModel): boolean =>
  blocks.length === 0 && Boolean(style?.listType);

/** Plain lines become what the empty one is, or follow the words of a written one, and go on with its
 * list. */
function goOnWithList(item: LineModel, lines: readonly LineModel[]): readonly LineModel[] {
  if (lines.some(({ style }) => style?.listType)) return lines;
  return lines.map((line, index) => {
    const isItem = index === 0 && item.blocks.length === 0;
    if (!isItem && modelQueries.isSingeLineBlockInLine(line)) return line;
    const { style } = isItem ? item : withoutHeading(cloneLineProperty(item));
    return style ? { ...line, style: { ...style, ...line.style } } : line;
  });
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

/** Inserted content takes the format of its place, as far as it has none of its own. */
function mergeStyleForLines(
  lines: readonly LineModel[],
  style: BlockStyle,
  isTextMode: boolean,
): readonly LineModel[] {
  const reference = modelFactory.createTextBlock("", { style });
  return lines.map((item) => ({
    ...item,
    blocks: item.blocks.map((block) => blockUtils.copyFormatByMode(block, reference, isTextMode)),
  }));
}

/** What is new goes on like the text before it or what it replaces, but for what was chosen. */
function findFormat(line: LineModel, index: number, asNew?: PlaceOfNew): BlockStyle | undefined {
  const { chosen, removed } = asNew ?? {};
  const reference =
    (removed && typedFormat.likeRemoved(removed, line, index)) ??
    findReference(line, index, asNew !== undefined);
  return chosen ? { ...reference?.style, ...chosen } : reference?.style;
}

/** Beside others that is what both sides have, and at the start of a line what goes on to its end. A
 * copied piece comes back to that end as it was. */
function findReference(line: LineModel, index: number, isNew: boolean): Block | undefined {
  const found = modelQueries.blockFromIndex(line, index);
  const last = line.blocks.at(-1);
  if (!found) return isNew && last ? blockUtils.formatAtEdge(last, undefined) : undefined;
  if (index !== found.startIndex) return found.block;
  const previous = line.blocks[found.blockIndex - 1];
  return blockUtils.formatShared(blockUtils.formatAtEdge(found.block, previous), previous ?? last);
}
