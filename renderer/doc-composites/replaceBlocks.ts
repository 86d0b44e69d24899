/*
 * Swaps composites anywhere in a document, including those nested in elements and footnote lines,
 * without changing the given model. Three functions call each other down the tree: models to
 * lines, lines to blocks, blocks to inner models. What holds no change is returned as the same
 * object, so callers can compare by identity.
 */
import type { Block, CompositeBlock, EditorModel, LineModel } from "../model/types.ts";

/** The document with the given blocks in place of those of the same ids, wherever they stand. */
export function replaceBlocks<E extends EditorModel>(
  editor: E,
  replacements: readonly CompositeBlock[],
): E {
  // If two replacements share an id, the later one wins.
  const byId = new Map(replacements.map((block) => [block.id, block]));
  return replaceComposites(editor, ({ id }) => byId.get(id));
}

/** Asks for each composite of the document. One that gets no replacement is searched itself. */
export function replaceComposites<E extends EditorModel>(
  editor: E,
  findReplacement: (block: CompositeBlock) => CompositeBlock | undefined,
): E {
  const replaceBlock = (block: Block): Block => {
    if (block.type !== "composite") return block;
    const replacement = findReplacement(block);
    // Put in as it is: blocks inside a replacement are not asked for.
    if (replacement) return replacement;
    const elements = mapValues(block.elements, (element) => element && replaceIn(element));
    const fnLines = block.fnLines && mapItems(block.fnLines, replaceInLine);
    // Works because both helpers return their input when nothing changed.
    if (elements === block.elements && fnLines === block.fnLines) return block;
    // The key fnLines is added just where the block had one.
    return { ...block, elements, ...(fnLines && { fnLines }) };
  };
  const replaceInLine = (line: LineModel): LineModel => {
    const blocks = mapItems(line.blocks, replaceBlock);
    return blocks === line.blocks ? line : { ...line, blocks };
  };
  const replaceIn = <T extends EditorModel>(model: T): T => {
    const lines = mapItems(model.lines, replaceInLine);
    return lines === model.lines ? model : { ...model, lines };
  };
  return replaceIn(editor);
}

/**
 * One changed item is enough for a new array; the unchanged ones in it are still the same objects.
 */
function mapItems<T>(items: readonly T[], change: (item: T) => T): readonly T[] {
  const changed = items.map(change);
  return changed.some((item, index) => item !== items[index]) ? changed : items;
}

/**
 * The same rule for records: the original comes back unless some value differs.
 */
function mapValues<T>(
  record: Readonly<Record<string, T>>,
  change: (value: T) => T,
): Readonly<Record<string, T>> {
  const entries = Object.entries(record).map(([key, value]) => [key, change(value)] as const);
  return entries.some(([key, value]) => value !== record[key])
    ? Object.fromEntries(entries)
    : record;
}
