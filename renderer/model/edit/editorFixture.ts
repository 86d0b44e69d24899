/*
 * Builds small editor models from strings and blocks, prints them back as strings, and derives an
 * editing state from a model and a caret position. Positions can be written as slash-separated
 * paths, which `route` parses and `pathOf` writes. `stateOf` follows the position down through the
 * nested elements once, and its answers about the surroundings come from that chain of ancestors.
 */
import { blockKinds } from "../records/blockKinds.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelQueries } from "../records/modelQueries.ts";
import { textModeBlocks } from "../records/textModeBlocks.ts";
import type {
  Block,
  BlockStyle,
  CompositeBlock,
  CursorRoute,
  EditingContext,
  EditorModel,
  LineModel,
} from "../records/types.ts";
import { SelectionRange } from "./SelectionRange.ts";

// Short documents for tests, and the state that an editor would have on them.

type Content = string | Block;

export const text = (value: string, style?: BlockStyle): Block =>
  modelFactory.createTextBlock(value, style && { style });

export const lineOf = (...content: readonly Content[]): LineModel =>
  modelFactory.createLineFromBlocks(
    content.map((item) => (typeof item === "string" ? text(item) : item)),
  );

/**
 * A line is recognised by its `blocks` field; a string or a single block becomes a line of its
 * own.
 */
export const editorOf = (...lines: readonly (LineModel | Content)[]): EditorModel =>
  modelFactory.createEditorWith(
    lines.map((line) => (typeof line === "object" && "blocks" in line ? line : lineOf(line))),
  );

/** An element that is given as a text holds that text; an empty one is an empty editor. */
export function composite(
  command: string,
  elements: Readonly<Record<string, string | EditorModel>> = {},
  fields: Partial<CompositeBlock> = {},
): CompositeBlock {
  const editors = Object.entries(elements).map(([key, content]) => [
    key,
    typeof content === "string" ? modelFactory.createEditorWith(content) : content,
  ]);
  // `elements` is spread last, so it replaces the created ones as well as those in `fields`.
  return {
    ...modelFactory.createComposite(command),
    ...fields,
    elements: Object.fromEntries(editors),
  };
}

/** "0/3" is character 3 of line 0; "1/0/value/0/2" goes on in the element "value" there. */
function route(path: string): CursorRoute {
  const [lineIndex, charIndex, key, ...rest] = path.split("/");
  const level = { lineIndex: Number(lineIndex), charIndex: Number(charIndex) };
  return key === undefined ? level : { ...level, key, selected: route(rest.join("/")) };
}

/** The inverse of `route`. */
export function pathOf({ lineIndex, charIndex, key, selected }: CursorRoute): string {
  // A key without a position inside it is left out, and so are the `keys` of selected cells.
  const level = `${lineIndex}/${charIndex}`;
  return selected ? `${level}/${key}/${pathOf(selected)}` : level;
}

/** "ab[\frac value:x sub1:]" for each line, without ids and styles. */
export function show(editor: EditorModel | undefined): string {
  // The dot between blocks shows where neighbours were left unjoined: "a·b" is two blocks, "ab" is
  // one. A missing editor gives an empty string.
  return (editor?.lines ?? []).map((line) => line.blocks.map(showBlock).join("·")).join("⏎");
}

function showBlock(block: Block): string {
  if (block.type !== "composite") return block.text;
  const elements = Object.entries(block.elements).map(([key, editor]) => ` ${key}:${show(editor)}`);
  return `[${block.text}${elements.join("")}]`;
}

/** The editor's state with the caret at `selected`, or a selection from `extended` to it. */
export function stateOf(
  model: EditorModel,
  selected: CursorRoute | string,
  extended?: CursorRoute | string,
  fields: Partial<EditingContext> = {},
): EditingContext {
  const cursorSelected = typeof selected === "string" ? route(selected) : selected;
  const other = typeof extended === "string" ? route(extended) : extended;
  const range = other && new SelectionRange(cursorSelected, other);
  // With a selection, the surroundings are judged from the position that its two ends share, not
  // from the caret, which may stand deeper.
  const joint = range ? range.getJoinStartSelected() : cursorSelected;
  const ancestors = findAncestors(model, joint);
  const innermost = ancestors.at(-1);
  // At the root there are no ancestors, so this is true; a single ancestor that is not in text
  // makes the whole position math.
  const isTextMode = ancestors.every(isInText);
  const withoutShortcuts = () =>
    stateOf(model, selected, extended, { ...fields, keepsTyped: true });
  const isInside = (test: (block: Block) => boolean) => () =>
    ancestors.some(({ block }) => test(block));
  // When cells are selected, the table is looked up from the joint position; otherwise the
  // innermost block stands in for it.
  const cells = modelQueries.findLeafSelected(joint).keys;
  const table = cells ? modelQueries.findTabularBlock(model, joint) : innermost?.block;
  return {
    model,
    cursorSelected,
    extendedCursorSelected: other,
    leafCursorSelected: modelQueries.findLeafSelected(cursorSelected),
    isPlainTextOnly: () => false,
    // Passing a second position is enough, even when it equals the caret.
    isInSelection: () => !!other,
    isTextModeSelected: () => isTextMode,
    isMathModeSelected: () => !isTextMode,
    isRootLineSelected: () => ancestors.length === 0,
    insideCodeSection: isInside(blockKinds.isCodeSection),
    isInsideTextSymbol: isInside(blockKinds.isTextSymbol),
    insideZSpec: isInside(blockKinds.isZSpec),
    isInsideTheorem: isInside(blockKinds.isTheorem),
    isAtSubSuperScript: () =>
      blockKinds.isTextSubScript(innermost?.block) ||
      blockKinds.isTextSuperScript(innermost?.block),
    isAtTabularCell: () => blockKinds.isTabularCompositeBlock(innermost?.block),
    isTabularCellsSelected: () => !!cells,
    isTableSelected: isInside(blockKinds.isTable),
    findBinomSelected: () => (blockKinds.isBinom(table) ? table : undefined),
    isPlotCasesSelected: isInside(blockKinds.isPlotCases),
    // Ancestors run from the outside in, so the last match is the formula nearest to the caret.
    findInlineMathScope: () =>
      ancestors.findLast(({ block }) => blockKinds.isInlineMathArea(block))?.block,
    getTabularCellKeysSelected: () => cells ?? [],
    getJointSelected: () => joint,
    withoutShortcuts,
    ...fields,
  };
}

interface Ancestor {
  readonly block: CompositeBlock;
  readonly key: string;
}

/**
 * Outermost first. The chain ends where the route has no key or no position inside, or where the
 * block lacks that element, so a route that does not fit the model yields a shorter chain and no
 * error.
 */
function findAncestors(editor: EditorModel, selected: CursorRoute): Ancestor[] {
  const { key, lineIndex, charIndex } = selected;
  const block = modelQueries.getBlockFromLineCharIndex(editor, lineIndex, charIndex);
  const child = block?.type === "composite" && key ? block.elements[key] : undefined;
  if (!child || !key || !selected.selected) return [];
  return [{ block: block as CompositeBlock, key }, ...findAncestors(child, selected.selected)];
}

/**
 * Code sections are named separately so that they count as text too.
 */
function isInText({ block }: Ancestor): boolean {
  return textModeBlocks.blockStillTextModeFromRoot(block) || blockKinds.isCodeSection(block);
}
