import { joinBlocksAndNormalizeStyleForLine } from "./blockJoining.ts";
import { blockKinds } from "./blockKinds.ts";
import { blockUtils } from "./blockUtils.ts";
import { modelFactory } from "./modelFactory.ts";
import { modelNeighbours } from "./modelNeighbours.ts";
import { type PlaceKind, placeRules } from "./placeRules.ts";
import { tabularKeys } from "./tabularKeys.ts";
import { textModeBlocks } from "./textModeBlocks.ts";
import type { Block, CompositeBlock, LineModel } from "./types.ts";

type Lines = readonly LineModel[];

interface FittedLines {
  readonly lines: Lines;
  /** Whether something came as its text only, or nothing was left of it. */
  readonly change: "as-text" | "lost" | undefined;
}

/**
 * Fits lines of text to a place that doesn't take every block. Displayed formulas become part of
 * their line; code gets them as LaTeX. Of any other block that may not stand there the words stay.
 */
export function fitToNarrowPlace(lines: Lines, kind: PlaceKind): FittedLines {
  let change: FittedLines["change"];
  const fitBlock = (block: Block): Lines => {
    if (blockUtils.isTextBlock(block)) {
      return [lineOf(kind === "plain" ? modelFactory.createTextBlock(block.text) : block)];
    }
    const formula = toInlineFormula(block);
    if (formula && placeRules.mayStand("\\inline-math", kind)) return [lineOf(formula)];
    const fillsLine = blockKinds.isSingeLineBlock(block);
    if (!fillsLine && placeRules.mayStand(block.text, kind)) return [lineOf(block)];
    change ??= "as-text";
    if (formula) return toSourceLines([lineOf(formula)], false);
    const words = getWords(block);
    if (words.length > 0) return words.flatMap(fitLine);
    if (!fillsLine) return toSourceLines([lineOf(block)], false);
    change = "lost";
    return [];
  };
  const fitLine = ({ blocks }: LineModel): Lines =>
    blocks.map(fitBlock).reduce(joinAtSeam, [lineOf()]).map(joinBlocksAndNormalizeStyleForLine);
  const fitted = lines.flatMap(fitLine);
  return { lines: fitted, change };
}

/** Content as plain text: mathematics in LaTeX. */
export function toSourceLines(lines: Lines, isMath: boolean): Lines {
  return modelNeighbours
    .writePlainText(lines, isMath)
    .split("\n")
    .map((text) => modelFactory.createPureTextLine(text));
}

const lineOf = (...blocks: readonly Block[]) => modelFactory.createLineFromBlocks(blocks);

function joinAtSeam(head: Lines, [first, ...rest]: Lines): Lines {
  const last = head.at(-1) as LineModel;
  return first
    ? [...head.slice(0, -1), { ...last, blocks: [...last.blocks, ...first.blocks] }, ...rest]
    : head;
}

function toInlineFormula(block: Block): CompositeBlock | undefined {
  if (blockKinds.isInlineMathArea(block)) return block;
  if (blockKinds.isMathContainer(block)) return { ...block, displayMode: undefined };
  if (!blockKinds.isSingleBlock(block) && !blockKinds.isMultiline(block)) return undefined;
  const grid = toInnerGrid(block);
  const mathValue = grid
    ? modelFactory.createEditorWith([lineOf(grid)])
    : modelFactory.createEditorWith(block.elements.mathValue?.lines);
  return { ...modelFactory.createComposite("\\inline-math"), elements: { mathValue } };
}

/** Equations below each other, as they stand inside a formula. */
export function toInnerGrid(block: Block | undefined): CompositeBlock | undefined {
  if (!blockKinds.isGather(block) && !blockKinds.isAlign(block)) return undefined;
  const { style: _style, ...rest } = block;
  return { ...rest, text: blockKinds.isGather(block) ? "\\gathered" : "\\aligned" };
}

/** The text areas of a block, the cells of a row on one line. */
function getWords(block: Block): Lines {
  if (block.type !== "composite") return [];
  const rows = new Map<string | number, Lines>();
  for (const key of textModeBlocks.getElementKeys(block)) {
    const isText = placeRules.kindInside(block, key) !== "math";
    // The labels of a drawing say nothing without it.
    if (!isText || (blockKinds.isDiagramBlock(block) && key !== "caption")) continue;
    const lines = block.elements[key]?.lines ?? [];
    const isCell = tabularKeys.isKeyInTabularFormat(key);
    const row = isCell ? tabularKeys.getTabularCellIndexFromKey(key).row : key;
    const before = rows.get(row);
    const blank = lineOf(modelFactory.createTextBlock(" "));
    rows.set(row, before ? joinAtSeam(joinAtSeam(before, [blank]), lines) : lines);
  }
  return [...rows.values()].flat();
}
