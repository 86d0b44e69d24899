import { blockKinds } from "../records/blockKinds.ts";
import { blockUtils } from "../records/blockUtils.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelQueries } from "../records/modelQueries.ts";
import { placeRules } from "../records/placeRules.ts";
import type { Block, BlockStyle, CursorRoute, EditorModel, LineModel } from "../records/types.ts";
import { annotationStyles } from "../styles/annotationStyles.ts";
import { emptyLineFormat } from "../styles/emptyLineFormat.ts";
import { findTarget } from "./blockInsertion.ts";
import { writtenEnd } from "./writtenEnd.ts";

/**
 * Which format a typed letter gets, as in other word processors:
 *
 * 1. What a button has switched on or off since the caret came there comes first.
 * 2. In place of a selection, and where something was just removed, it is the format of the first sign
 *    that went, be it plain, or the one chosen for the empty lines or cells that were selected. Who removes
 *    all of several written lines begins anew.
 * 3. In an empty line that Enter has begun it is that of the line above, unless that is a heading. What
 *    was marked there in a colour doesn't go on. Who comes back to an empty line, writes beside a block or
 *    begins the text in one goes on in the typeface of the text around. What was chosen for selected lines
 *    or cells holds in the empty ones, too (`emptyLineFormat`).
 * 4. Elsewhere it is that of the text before the caret, and at a line's start of what follows. Behind a
 *    formula, a note or a mark it is that of the text that goes on there, or else their own.
 *
 * Links and fonts of mathematics mark a stretch of text and go on only inside of it. Notes are kept by
 * `keepNotes`.
 */
export const typedFormat = {
  inEmptyLine,
  insteadOf,
  likeRemoved,
  beginsAnew,

  /** By itself, without what was chosen or removed there. */
  atCaret(model: EditorModel, caret: CursorRoute, isTextMode: boolean): BlockStyle {
    const line = modelQueries.getSelectedLineFromRoot(model, caret);
    const { charIndex } = modelQueries.findLeafSelected(caret);
    const inText = isTextMode ? inEmptyLine(model, caret) : undefined;
    return inText ?? (line ? at(line, charIndex, isTextMode) : {});
  },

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
    const { charIndex } = modelQueries.findLeafSelected(caret);
    return line && insteadOf(removed, line, charIndex, true, inEmptyLine(after, caret));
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
    if (!above || !line || !isParagraph(above) || !isUnwritten(line)) return undefined;
    const given = inEmptyLine(model, caret);
    const { bgColor, ...style } = isUnwritten(above)
      ? { ...given, ...emptyLineFormat.letterOf(above).style }
      : atEnd(above);
    return insteadOf({ ...letter, style: { ...style, ...chosen } }, line, charIndex, true, given);
  },
};

const letter = modelFactory.createTextBlock("x");

function beginsAnew(before: EditorModel, after: EditorModel): boolean {
  const isWritten = before.lines.some(({ blocks }) => blocks.length > 0);
  return isWritten && before.lines.length > 1 && modelQueries.isEditorEmpty(after);
}

const isUnwritten = ({ blocks }: LineModel): boolean => blocks.every(blockKinds.isCheckbox);

/** A table, a picture or a displayed formula by itself. */
const isBlock = ({ blocks: [first, ...others] }: LineModel): boolean =>
  first !== undefined && others.length === 0 && !blockKinds.isPartOfText(first);

const isParagraph = (line: LineModel): boolean =>
  line.style?.listType !== "section" && !isBlock(line);

const isText = (line: LineModel): boolean => !isUnwritten(line) && isParagraph(line);

/** Also beside a block and behind a proof, from where text goes to a line of its own. */
function inEmptyLine(model: EditorModel, caret: CursorRoute): BlockStyle | undefined {
  const line = modelQueries.getSelectedLineFromRoot(model, caret);
  if (!line) return undefined;
  const { charIndex } = modelQueries.findLeafSelected(caret);
  const isBegun = !isUnwritten(line) && !isBlock(line) && charIndex <= writtenEnd(line);
  if (isBegun) return undefined;
  const [typeface, { style: chosen }] = [typefaceAt(model, caret), emptyLineFormat.letterOf(line)];
  return chosen ? { ...typeface, ...chosen } : typeface;
}

/** That of its line or of the text above, unless that below has another. Its size and weight may be
 * those of a title. */
function typefaceAt(model: EditorModel, caret: CursorRoute): BlockStyle | undefined {
  const { lines } = modelQueries.getSelectedEditor(model, caret) ?? model;
  const { lineIndex } = modelQueries.findLeafSelected(caret);
  const line = lines[lineIndex];
  if (line && isText(line)) return findTypeface([line]);
  const above = lines.slice(0, lineIndex).findLast(isText);
  const below = lines.slice(lineIndex + 1).find(isText);
  if (!above && !below) return typefaceOfBlock(model, caret);
  const typeface = above && findTypeface([above]);
  const isShared =
    !below || below.blocks.some(({ style }) => style?.fontName === typeface?.fontName);
  return isShared ? typeface : undefined;
}

/** A cell is like the others of its table. A block without text is like the text around it, unless it
 * has a typeface of its own. */
function typefaceOfBlock(model: EditorModel, caret: CursorRoute): BlockStyle | undefined {
  const place = outOfBlock(caret);
  const { key = "" } = modelQueries.findLeafSelected(place);
  const block = modelQueries.getSelectedBlockFromRoot(model, place);
  if (!caret.selected || !blockKinds.isComposite(block) || block.style?.fontName) return undefined;
  if (!placeRules.holdsWords(placeRules.kindInside(block, key))) return undefined;
  const parts = Object.values(block.elements).flatMap((part) => part?.lines ?? []);
  const written = parts.filter(isText);
  return written.length > 0 ? findTypeface(written) : typefaceAt(model, place);
}

/** That of the longest text. Commands and file names among the words have one of their own. */
function findTypeface(lines: readonly LineModel[]): BlockStyle | undefined {
  const words = lines
    .flatMap(({ blocks }) => blocks.filter(blockKinds.isTextBlockModel))
    .filter(({ style }) => style?.fontName !== typewriter);
  const [longest] = words.toSorted((a, b) => b.text.length - a.text.length);
  const { fontName } = longest?.style ?? {};
  return fontName ? { fontName } : undefined;
}

/** Courier New */
const typewriter = "pcr";

const outOfBlock = ({ selected, ...level }: CursorRoute): CursorRoute =>
  selected?.selected ? { ...level, selected: outOfBlock(selected) } : level;

const atEnd = (line: LineModel): BlockStyle =>
  at(line, modelQueries.getTotalChar(line.blocks), true);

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
  given = at(line, index, isTextMode),
): BlockStyle | undefined {
  const like = likeRemoved(removed, line, index);
  if (!like) return undefined;
  const wanted = formatLike(like, isTextMode);
  if (isSame(wanted, given)) return undefined;
  return { ...Object.fromEntries(Object.keys(given).map((name) => [name, undefined])), ...wanted };
}

const isSame = (a: BlockStyle, b: BlockStyle): boolean =>
  blockUtils.are2TextBlockSameFormat({ ...letter, style: a }, { ...letter, style: b });
