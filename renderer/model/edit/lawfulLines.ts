import { blockContents, type HeldEditor } from "../records/blockContents.ts";
import { blockKinds } from "../records/blockKinds.ts";
import { findChangedElements, findChangedLines } from "../records/changedParts.ts";
import { idGenerator } from "../records/idGenerator.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelQueries } from "../records/modelQueries.ts";
import { placeRules } from "../records/placeRules.ts";
import type { Block, CursorRoute, EditorModel, LineModel } from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";

type Lines = readonly LineModel[];
type Routes = readonly (CursorRoute | undefined)[];

/** One pass through what an edit has touched. */
interface Pass {
  /** Everybody who opens a stored document gets the same ids. */
  readonly isStored: boolean;
  /** The lines that took the place of one. */
  readonly parts: Map<LineModel, Lines>;
}

/**
 * Puts right what an edit may leave behind, whichever way it came:
 *
 * 1. A block that fills its line stands there alone. What is beside it gets lines of its own.
 * 2. In a list these belong to the item that they stood in.
 * 3. A page break is no item. It belongs to the one above, and what follows it keeps the number.
 * 4. A heading consists of words, and stands in the document itself.
 *
 * Looks only at lines that differ from the former document, and gives back the very records that
 * need no change. The routes lead to the same letters as before. What is read from the store has no
 * former document.
 */
export function makeLawful(
  model: EditorModel,
  former?: EditorModel,
  routes: Routes = [],
): { readonly model: EditorModel; readonly routes: Routes } {
  const pass: Pass = { isStored: !former, parts: new Map() };
  const lawful = fitEditor(model, former, true, pass);
  return {
    model: lawful,
    routes:
      pass.parts.size > 0
        ? routes.map((route) => route && follow(route, model, lawful, pass.parts))
        : routes,
  };
}

function fitEditor<E extends HeldEditor>(
  editor: E,
  former: HeldEditor | undefined,
  isDocument: boolean,
  pass: Pass,
): E {
  const { start, end, formerEnd } = findChangedLines(editor.lines, former?.lines ?? []);
  if (start === end) return editor;
  const known = former?.lines.slice(start, formerEnd) ?? [];
  const knownLines = byId(known);
  const knownBlocks = byId(known.flatMap(({ blocks }) => blocks));
  const touched = editor.lines.slice(start, end);
  const lines = touched.flatMap((line): LineModel | Lines => {
    const before = knownLines.get(line.id);
    if (line === before || (isDocument && !line.blocks.some(blockKinds.isComposite))) return line;
    const blocks = immutableUpdate.mapItems(line.blocks, (block) =>
      fitBlock(block, knownBlocks.get(block.id), pass),
    );
    const parts = separate(immutableUpdate.merge(line, { blocks }), before, pass.isStored);
    if (parts.length > 1) pass.parts.set(line, parts);
    return isDocument ? parts : parts.map(withoutHeading);
  });
  const isSame =
    lines.length === touched.length && lines.every((line, index) => line === touched[index]);
  const fitted = isSame
    ? editor.lines
    : immutableUpdate.spliceInsArr(editor.lines, start, end - start, lines);
  const numbered = passNumbersOn(fitted, start, start + lines.length);
  const kept = former ? keepLists(numbered, start, start + lines.length, knownLines) : numbered;
  return kept === editor.lines ? editor : { ...editor, lines: kept };
}

function passNumbersOn(lines: Lines, start: number, end: number): Lines {
  const { beginItem, goOnWithItem, isItem, isPart, setLineStyle, setListType } = blockStyles;
  let passed = lines;
  for (let index = start; index < end; index++) {
    const [above, line, below] = [passed[index - 1], passed[index] as LineModel, passed[index + 1]];
    if (!blockKinds.isPageBreak(line.blocks[0]) || !isItem(line) || isPart(line)) continue;
    const isInList = above && isItem(above);
    const pageBreak = isInList ? goOnWithItem(line) : setListType(line, undefined, true);
    passed = immutableUpdate.setIndex(passed, index, pageBreak);
    if (!below || !isPart(below)) continue;
    const number = line.style?.listItemResetIndex;
    const item = setLineStyle(beginItem(below), "listItemResetIndex", number);
    passed = immutableUpdate.setIndex(passed, index + 1, item);
  }
  return passed;
}

/** A block that has come between two items belongs to the upper one, or the list would start anew. */
function keepLists(
  lines: Lines,
  start: number,
  end: number,
  known: ReadonlyMap<string, LineModel>,
): Lines {
  const isOutside = (line: LineModel | undefined) =>
    modelQueries.isSingeLineBlockInLine(line) && !line?.style?.listType;
  let kept = lines;
  for (let index = start; index < end; index++) {
    const [above, line] = [kept[index - 1], lines[index] as LineModel];
    if (!above || known.has(line.id) || !isOutside(line) || !blockStyles.isItem(above)) continue;
    let next = index + 1;
    while (isOutside(lines[next])) next++;
    const below = lines[next];
    if (below && blockStyles.isItem(below)) {
      kept = immutableUpdate.setIndex(kept, index, blockStyles.goOnWithItem(line, above));
    }
  }
  return kept;
}

const byId = <T extends { readonly id: string }>(records: readonly T[]): ReadonlyMap<string, T> =>
  new Map(records.map((record) => [record.id, record]));

/** Looks into the areas that hold text. */
function fitBlock(block: Block, former: Block | undefined, pass: Pass): Block {
  if (!blockKinds.isComposite(block) || block === former) return block;
  if (placeRules.kindInside(block, "value") !== "text") return block;
  const known = blockKinds.isComposite(former) ? former.elements : {};
  const touched = { ...block, elements: findChangedElements(block.elements, known) };
  const fitted = blockContents.map(touched, (editor, { key, kind }) => {
    // What is folded away changes only with the whole block.
    const isTouched = kind === "element" || (kind === "hidden" && !former);
    return isTouched && placeRules.kindInside(block, key) === "text"
      ? fitEditor(editor, known[key], false, pass)
      : editor;
  });
  if (fitted === touched) return block;
  return { ...fitted, elements: { ...block.elements, ...fitted.elements } };
}

function separate(line: LineModel, former: LineModel | undefined, isStored: boolean): Lines {
  if (!line.blocks.some(blockKinds.isSingeLineBlock)) return [line];
  const runs = cutIntoRuns(isStored ? withoutGaps(line.blocks) : line.blocks);
  const [only, ...others] = runs;
  if (only && others.length === 0) {
    return [withoutHeading(only.length < line.blocks.length ? { ...line, blocks: only } : line)];
  }
  // References know a heading by its line, wherever its words stood in that.
  const isKept = (run: readonly Block[]) =>
    line.style?.listType === "section"
      ? !blockKinds.isSingeLineBlock(run[0])
      : run.some(({ id }) => id === former?.blocks[0]?.id);
  const keptIndex = Math.max(0, runs.findIndex(isKept));
  return runs.map((blocks, index) => {
    const part =
      index === keptIndex
        ? { ...line, blocks }
        : {
            id: isStored ? `${line.id}.${index}` : idGenerator.nextId(),
            blocks,
            ...(line.style && { style: line.style }),
          };
    if (index > 0 && blockStyles.isItem(line)) return blockStyles.goOnWithItem(part);
    return blockKinds.isSingeLineBlock(blocks[0]) ? withoutHeading(part) : part;
  });
}

/** The blank that parted words from a block begins no line. While somebody writes, the caret may stand
 * behind it. */
const withoutGaps = (blocks: readonly Block[]): readonly Block[] =>
  blocks.map((block, index) =>
    blockKinds.isTextBlockModel(block) && blockKinds.isSingeLineBlock(blocks[index - 1])
      ? { ...block, text: block.text.replace(/^ +/, "") }
      : block,
  );

/** Each block that fills its line, and the words between them. */
function cutIntoRuns(blocks: readonly Block[]): readonly (readonly Block[])[] {
  const runs: Block[][] = [];
  let words: Block[] | undefined;
  for (const block of blocks) {
    if (!block.text) continue;
    if (words && !blockKinds.isSingeLineBlock(block)) {
      words.push(block);
      continue;
    }
    runs.push([block]);
    words = blockKinds.isSingeLineBlock(block) ? undefined : runs.at(-1);
  }
  return runs;
}

/** Only words of the document make headings. */
export const withoutHeading = (line: LineModel): LineModel =>
  line.style?.listType === "section" ? blockStyles.setListType(line, undefined, true) : line;

/** The route to the same letter, and the same record where that hasn't moved. */
function follow(
  route: CursorRoute,
  from: EditorModel,
  to: EditorModel,
  parts: ReadonlyMap<LineModel, Lines>,
): CursorRoute {
  const line = from.lines[route.lineIndex];
  if (from === to || !line) return route;
  const added = from.lines
    .slice(0, route.lineIndex)
    .reduce((sum, above) => sum + (parts.get(above)?.length ?? 1) - 1, 0);
  const place = findPart(parts.get(line) ?? [line], route);
  const lineIndex = route.lineIndex + added + place.lineIndex;
  const { charIndex } = place;
  const { selected, key = "" } = route;
  const [before, after] = [
    modelQueries.getBlockFromLineCharIndex(from, route.lineIndex, route.charIndex),
    modelQueries.getBlockFromLineCharIndex(to, lineIndex, charIndex),
  ].map((block) => (blockKinds.isComposite(block) ? block.elements[key] : undefined));
  const inside = selected && before && after ? follow(selected, before, after, parts) : selected;
  return immutableUpdate.merge(route, { lineIndex, charIndex, selected: inside });
}

/** Between words and a block the caret belongs to the words. */
function findPart(
  parts: Lines,
  { charIndex, controlled, keys, selected }: CursorRoute,
): { readonly lineIndex: number; readonly charIndex: number } {
  const isAtBlock = !!selected || !!controlled || !!keys;
  const isAlone = modelQueries.isSingeLineBlockInLine;
  let rest = charIndex;
  for (const [lineIndex, part] of parts.entries()) {
    const next = parts[lineIndex + 1];
    const length = modelQueries.getTotalChar(part.blocks);
    const staysAtEnd = !next || (!isAtBlock && (!isAlone(part) || isAlone(next)));
    if (rest < length || (rest === length && staysAtEnd)) return { lineIndex, charIndex: rest };
    rest -= length;
  }
  return { lineIndex: 0, charIndex };
}
