import { blockKinds } from "../records/blockKinds.ts";
import { idGenerator } from "../records/idGenerator.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { type PlaceKind, placeRules } from "../records/placeRules.ts";
import { textModeBlocks } from "../records/textModeBlocks.ts";
import type { CompositeBlock, EditingContext, LineModel } from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";
import { pasteAdapter } from "./pasteAdapter.ts";
import { fillRows } from "./selectedRows.ts";

type Lines = readonly LineModel[];

// A block or a template that is asked for with lines selected goes around them. Where a part of them
// can't stand, the answer is nothing, and the selection stays.

/** The lines as the only content of that part of the block. */
export function fillElement(
  block: CompositeBlock,
  key: string,
  selected: Lines,
  state: EditingContext,
): CompositeBlock | undefined {
  const lines = fitLines(selected, placeRules.kindInside(block, key), state);
  if (!lines) return undefined;
  return takesRows(block, key)
    ? fillRows(block, lines)
    : withLines(block, key, modelFactory.createEditorWith(lines).lines);
}

/** The template with the lines behind its first marker, which stays; itself without one. */
export function fillMarker(
  template: Lines,
  selected: Lines,
  state: EditingContext,
  kind: PlaceKind = placeRules.placeKind(state),
): Lines | undefined {
  if (selected.length === 0) return template;
  for (const [index, line] of template.entries()) {
    const at = line.blocks.findIndex(blockKinds.isCursorPlacement);
    if (at >= 0) {
      const lines = fitLines(selected, kind, state);
      return lines && template.toSpliced(index, 1, ...putBehind(line, at, lines));
    }
    const filled = fillMarkerInside(line, selected, state);
    if (filled !== line) return filled && template.with(index, filled);
  }
  return template;
}

function fillMarkerInside(
  line: LineModel,
  selected: Lines,
  state: EditingContext,
): LineModel | undefined {
  for (const [index, block] of line.blocks.entries()) {
    if (!blockKinds.isComposite(block)) continue;
    for (const key of textModeBlocks.getElementKeys(block)) {
      const kind = placeRules.kindInside(block, key);
      const given = block.elements[key]?.lines ?? [];
      const lines = fillMarker(given, selected, state, kind);
      if (lines === given) continue;
      if (!lines) return undefined;
      const filled = takesRows(block, key) ? fillRows(block, lines) : withLines(block, key, lines);
      return { ...line, blocks: line.blocks.with(index, filled) };
    }
  }
  return line;
}

function putBehind(line: LineModel, at: number, selected: Lines): Lines {
  const [head, tail] = [line.blocks.slice(0, at), line.blocks.slice(at + 1)];
  const isAlone = line.blocks.length === 1;
  // A style of the marker is for what is written there.
  const style = line.blocks[at]?.style;
  const marker = modelFactory.createComposite("\\cursor-placement");
  return selected.map((given, index) => ({
    ...(index > 0 || isAlone ? given : line),
    blocks: [
      ...(index === 0 ? [...head, marker] : []),
      ...given.blocks.map((block) =>
        style ? { ...block, style: { ...style, ...block.style } } : block,
      ),
      ...(index === selected.length - 1 ? tail : []),
    ],
  }));
}

const takesRows = (block: CompositeBlock, key: string): boolean =>
  key === "0_0" &&
  blockKinds.isTabularCompositeBlock(block) &&
  placeRules.kindInside(block, key) === "math";

function withLines(block: CompositeBlock, key: string, lines: Lines): CompositeBlock {
  const editor = { ...(block.elements[key] ?? modelFactory.createEmptyEditor()), lines };
  return { ...block, elements: { ...block.elements, [key]: editor } };
}

function fitLines(selected: Lines, kind: PlaceKind, state: EditingContext): Lines | undefined {
  const [only] = selected.length === 1 ? selected : [];
  const source = {
    isTextMode: state.isTextModeSelected(),
    isPureText: false,
    isInsideInlineMath: false,
    inlineMathDisplayStyle: false,
    // The line that the selection came from stays in the document with its id.
    // It keeps its number, too.
    lines: (only ? [blockStyles.setListType(only, undefined, true)] : selected).map((line) => ({
      ...line,
      id: idGenerator.nextId(),
    })),
  };
  const target = { kind, isTheorem: state.isInsideTheorem(), isTable: state.isTableSelected() };
  const { isLost, lines } = pasteAdapter.processLinesTo(source, target);
  return isLost ? undefined : lines;
}
