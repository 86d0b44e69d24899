/*
 * Turns positions into records and back. A position counts characters over the blocks of a line,
 * and one walk over the blocks with their ranges serves the lookups by position. A route is a
 * chain of levels: a level with `selected` names a composite block by line and character and one
 * of its elements by `key`, and the leaf at the end is the caret or selection itself. Lookups
 * follow that chain down from the root editor and give undefined where it doesn't fit the
 * document. Nothing here changes its input; edits return new records.
 */
import { blockKinds } from "./blockKinds.ts";
import { blockUtils } from "./blockUtils.ts";
import { graphemeText } from "./graphemeText.ts";
import { immutableUpdate } from "./immutableUpdate.ts";
import { modelNeighbours } from "./modelNeighbours.ts";
import { tagInfoVisibility } from "./tagInfoVisibility.ts";
import type {
  Block,
  BlockInfo,
  BlockRange,
  CompositeBlock,
  CursorRoute,
  EditorModel,
  LineModel,
} from "./types.ts";

/** Answers where things stand in lines, editors and routes. */
export const modelQueries = {
  // Positions in a line
  getTotalChar: (blocks: readonly Block[]): number =>
    blocks.reduce((sum, block) => sum + blockUtils.getCharCount(block), 0),
  blockFromIndex,
  blockIndexFromCharIndex: (line: LineModel, position: number): number | undefined =>
    blockFromIndex(line, position)?.blockIndex,
  getBlockFromLineCharIndex(
    editor: EditorModel,
    lineIndex: number,
    position: number,
  ): Block | undefined {
    const line = editor.lines[lineIndex];
    return line && blockFromIndex(line, position)?.block;
  },
  getBlocksInfo(line: LineModel): BlockInfo[] {
    const infos: BlockInfo[] = [];
    // The braces keep the result of `push` from being returned: a number would end the walk after
    // the first block.
    blockEach(line, (block, blockIndex, start, end) => {
      infos.push({ block, blockIndex, start, end });
    });
    return infos;
  },
  blockEach,
  toRawIndex,
  toCharIndex,
  /**
   * The caret behind the given text units. Where two texts meet, characters may join: what is put
   * into a line is therefore measured in units, and the caret found by them.
   */
  caretBehindRaw(line: LineModel, rawPosition: number): number {
    // A raw position inside a character gives the character that holds it, whose start lies before
    // that position; the caret then goes behind the whole character. With one character of two
    // units, raw position 1 gives character 0, which starts at 0, so the caret is 1. Raw position
    // 2 is the end already and stays 1.
    const position = toCharIndex(line, rawPosition);
    return toRawIndex(line, position) < rawPosition ? position + 1 : position;
  },

  isEditorEmpty,
  /** An equation tag counts as content. */
  isEditorEmptyCheckTag: (editor: EditorModel): boolean =>
    isEditorEmpty(editor) &&
    !tagInfoVisibility.shouldShowTagInfo(editor) &&
    !tagInfoVisibility.shouldShowTagInfo(editor.lines[0]),
  isSingleLineEditor: (editor: EditorModel): boolean => editor.lines.length === 1,
  isEmptyOrOneTextEditor(editor: EditorModel): boolean {
    const blocks = editor.lines.length === 1 ? editor.lines[0]?.blocks : undefined;
    return (
      !!blocks &&
      (blocks.length === 0 || (blocks.length === 1 && blockKinds.isTextBlockModel(blocks[0])))
    );
  },
  isSingleCharEditor: (editor: EditorModel): boolean =>
    editor.lines.length === 1 && modelQueries.getTotalChar(editor.lines[0]?.blocks ?? []) === 1,
  isFirstLineWithSingleBlockLine: (lines: readonly LineModel[]): boolean =>
    isSingeLineBlockInLine(lines[0]),
  isSingeLineBlockInLine,
  /** It may stand in a line of text, but no words do. */
  isRowOfFigures: ({ blocks }: LineModel): boolean =>
    blocks.some(blockKinds.isFigure) && blocks.every(blockKinds.isFigureOrBlank),
  isLineWithSingleTheorem: (line: LineModel): boolean =>
    line.blocks.length === 1 && blockKinds.isTheorem(line.blocks[0]),
  isTheoremLatexName: (command: string): boolean => command === "\\theorem",

  // Routes
  findLeafSelected,
  findLeafParentSelected,
  changeLeafSelected,
  // Keys at the leaf win; those of the level above count only when the leaf has none.
  findLeafKeysJoinedSelected: (route: CursorRoute): readonly string[] | undefined =>
    findLeafSelected(route).keys ?? findLeafParentSelected(route)?.keys,
  getSelectedEditor,
  getEndOfEditor: ({ lines }: EditorModel): CursorRoute => ({
    lineIndex: lines.length - 1,
    charIndex: modelQueries.getTotalChar(lines.at(-1)?.blocks ?? []),
  }),
  getSelectedLineFromRoot,
  getSelectedBlockFromRoot(root: EditorModel, route: CursorRoute): Block | undefined {
    const line = getSelectedLineFromRoot(root, route);
    return line && blockFromIndex(line, findLeafSelected(route).charIndex)?.block;
  },
  findTabularBlock,
  buildSelectedForInsertedNewModel,

  // Edits and ids
  replaceBlockInEditor(editor: EditorModel, lineIndex: number, block: Block): EditorModel {
    // The block is sought by id in the given line only. When the line or the id isn't there, the
    // editor itself comes back, so callers can tell by identity that nothing changed.
    const blockIndex = editor.lines[lineIndex]?.blocks.findIndex(({ id }) => id === block.id) ?? -1;
    if (blockIndex < 0) return editor;
    return immutableUpdate.setFromProps(editor, ["lines", lineIndex, "blocks", blockIndex], block);
  },
};

/**
 * Walks the blocks in order and stops at the first answer that isn't undefined, so null or false
 * would end it as well. Blocks of 3 and 1 characters are visited with the ranges 0 to 2 and 3 to
 * 3.
 */
function blockEach<T>(
  line: LineModel,
  visit: (
    block: Block,
    blockIndex: number,
    startIndex: number,
    /** Of the block's last character. */
    endIndex: number,
    previousBlock: Block | undefined,
  ) => T | undefined,
): T | undefined {
  let start = 0;
  for (const [blockIndex, block] of line.blocks.entries()) {
    const next = start + blockUtils.getCharCount(block);
    const answer = visit(block, blockIndex, start, next - 1, line.blocks[blockIndex - 1]);
    if (answer !== undefined) return answer;
    start = next;
  }
  return undefined;
}

/** The block whose characters hold the position; none at the end of the line. */
function blockFromIndex(line: LineModel, position: number): BlockRange | undefined {
  // Both ends belong to the range, so a position between two blocks gives the one behind it: with
  // blocks of 3 and 1 characters, position 3 is in the second, and position 4 is in none.
  return blockEach(line, (block, blockIndex, startIndex, endIndex) =>
    position >= startIndex && position <= endIndex
      ? { block, blockIndex, startIndex, endIndex }
      : undefined,
  );
}

/** The position with texts measured in UTF-16 units, as the spell-check worker counts. */
function toRawIndex(line: LineModel, position: number): number {
  let rest = position;
  let raw = 0;
  for (const block of line.blocks) {
    const count = blockUtils.getCharCount(block);
    const isText = blockKinds.isTextBlockModel(block);
    // A position at a border isn't below the count and passes on to the next block with a rest of
    // 0. One at or past the end of the line leaves the loop and gives the full raw length. A block
    // that isn't text counts as one unit.
    if (rest < count) return raw + (isText ? graphemeText.rawIndexAt(block, rest) : rest);
    rest -= count;
    raw += isText ? block.text.length : 1;
  }
  return raw;
}

/** The inverse: the character that holds the raw position. */
function toCharIndex(line: LineModel, rawPosition: number): number {
  let rest = rawPosition;
  let position = 0;
  for (const block of line.blocks) {
    const isText = blockKinds.isTextBlockModel(block);
    const length = isText ? block.text.length : 1;
    // This must measure blocks as `toRawIndex` does, or the two would drift apart behind the first
    // text with characters of several units. Past the end it gives the number of characters in the
    // line.
    if (rest < length) return position + (isText ? graphemeText.clusterIndexAt(block, rest) : rest);
    rest -= length;
    position += blockUtils.getCharCount(block);
  }
  return position;
}

function isEditorEmpty(editor: EditorModel): boolean {
  // Empty means one line without blocks; an editor with no lines at all doesn't count.
  return editor.lines.length === 1 && editor.lines[0]?.blocks.length === 0;
}

function isSingeLineBlockInLine(line: LineModel | undefined): boolean {
  return line?.blocks.length === 1 && blockKinds.isSingeLineBlock(line.blocks[0]);
}

function findLeafSelected(route: CursorRoute): CursorRoute {
  let leaf = route;
  while (leaf.selected) leaf = leaf.selected;
  return leaf;
}

/**
 * The last level that still has a `selected`, which is the innermost block around the leaf;
 * undefined when the route is itself a leaf.
 */
function findLeafParentSelected(route: CursorRoute): CursorRoute | undefined {
  let parent: CursorRoute | undefined;
  for (let level = route; level.selected; level = level.selected) parent = level;
  return parent;
}

/** A field that is given without value is removed. */
function changeLeafSelected(route: CursorRoute, fields: Partial<CursorRoute>): CursorRoute {
  // Copies the levels on the way down and changes only the leaf, so the given route stays as it
  // was.
  if (route.selected) {
    return { ...route, selected: changeLeafSelected(route.selected, fields) };
  }
  const leaf: Record<string, unknown> = { ...route, ...fields };
  // Spreading a field set to undefined would leave its name on the leaf, so it is deleted, from
  // the copy.
  for (const [name, value] of Object.entries(fields)) {
    if (value === undefined) delete leaf[name];
  }
  return leaf as unknown as CursorRoute;
}

function getSelectedEditor(root: EditorModel, route: CursorRoute): EditorModel | undefined {
  let editor: EditorModel | undefined = root;
  // Only levels with a `selected` are entered, so the result is the editor in which the leaf
  // stands. A missing block, one that isn't composite or an unknown key makes `editor` undefined
  // and ends the loop.
  for (let level = route; editor && level.selected; level = level.selected) {
    const block = blockAt(editor, level);
    editor = block?.type === "composite" ? block.elements[level.key ?? ""] : undefined;
  }
  return editor;
}

function getSelectedLineFromRoot(root: EditorModel, route: CursorRoute): LineModel | undefined {
  return getSelectedEditor(root, route)?.lines[findLeafSelected(route).lineIndex];
}

/** The table around the caret, or the one whose cells are selected. */
function findTabularBlock(root: EditorModel, route: CursorRoute): CompositeBlock | undefined {
  const leaf = findLeafSelected(route);
  // Selected cells are noted at the leaf, which then stands on the table itself; a mere caret
  // stands in a cell, and the table is the level above. Only that nearest block is tried: a caret
  // in a fraction inside a cell finds no table.
  const level = leaf.keys ? leaf : findLeafParentSelected(route);
  if (!level) return undefined;
  // Cut off there, the route has `level` as its leaf, and the lookup stops at the editor that
  // holds the block instead of going into it.
  const editor = getSelectedEditor(root, cutBelow(route, level));
  const block = editor && blockAt(editor, level);
  return blockKinds.isTabularCompositeBlock(block) ? block : undefined;
}

/** The route that ends at the given level. */
function cutBelow(route: CursorRoute, last: CursorRoute): CursorRoute {
  // Levels are compared by identity, so `last` must be taken from this very route; with an equal
  // copy nothing would be cut.
  const { selected, ...level } = route;
  return selected && route !== last ? { ...level, selected: cutBelow(selected, last) } : level;
}

function blockAt(editor: EditorModel, { lineIndex, charIndex }: CursorRoute): Block | undefined {
  return modelQueries.getBlockFromLineCharIndex(editor, lineIndex, charIndex);
}

/**
 * The caret once the block has been put in at the leaf `route`: in the part of a new composite
 * that waits to be filled, otherwise behind the block.
 */
function buildSelectedForInsertedNewModel(block: Block, route: CursorRoute): CursorRoute {
  const { lineIndex, charIndex } = route;
  const key = block.type === "composite" ? findElementToFill(block) : undefined;
  if (key === undefined)
    return { lineIndex, charIndex: charIndex + blockUtils.getCharCount(block) };
  // The outer position stays in front of the new block, since that is how a level names the block
  // it enters.
  return { lineIndex, charIndex, key, selected: { lineIndex: 0, charIndex: 0 } };
}

function findElementToFill({ text, elements }: CompositeBlock): string | undefined {
  const isWaiting = (key: string | undefined) => {
    const editor = key === undefined ? undefined : elements[key];
    return !!editor && isEditorEmpty(editor);
  };
  // The element named by the command's metadata is taken only while it is empty; otherwise the
  // first empty one in the order of the keys. If none is empty, the caller puts the caret behind
  // the block.
  const preferred = modelNeighbours.getMetaDataByName(text)?.keyInsertCursor;
  return isWaiting(preferred) ? preferred : Object.keys(elements ?? {}).find(isWaiting);
}
