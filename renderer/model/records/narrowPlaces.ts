import { joinBlocksAndNormalizeStyleForLine } from "../edit/blockJoining.ts";
import { mathCharacters } from "../edit/mathCharacters.ts";
import { tabularKeys } from "../tables/tabularKeys.ts";
import { blockContents } from "./blockContents.ts";
import { blockKinds } from "./blockKinds.ts";
import { blockUtils } from "./blockUtils.ts";
import { modelFactory } from "./modelFactory.ts";
import { modelNeighbours } from "./modelNeighbours.ts";
import { modelQueries } from "./modelQueries.ts";
import { placeRules } from "./placeRules.ts";
import type { Block, CompositeBlock, LineModel, TabularBlock } from "./types.ts";

type Lines = readonly LineModel[];

export interface FittedLines {
  readonly lines: Lines;
  /** Whether something came as its text only, or nothing was left of it. */
  readonly change: "as-text" | "lost" | undefined;
}

/** Fits lines to places that don't take every block. What one doesn't take becomes its text. */
export const narrowPlaces = {
  /** Displayed formulas become part of their line. */
  fitText(lines: Lines, mayStand: (command: string) => boolean): FittedLines {
    const fillsLine = blockKinds.isSingeLineBlock;
    return fitLines(lines, {
      keep(block) {
        if (blockUtils.isTextBlock(block)) return [lineOf(block)];
        const takesFormulas = mayStand("\\inline-math");
        const formula = toInlineFormula(block);
        if (formula) return takesFormulas ? [lineOf(formula)] : undefined;
        const script = takesFormulas ? undefined : toTypedScript(block);
        if (script) return narrowPlaces.fitText([script], mayStand).lines;
        return !fillsLine(block) && mayStand(block.text) ? [lineOf(block)] : undefined;
      },
      write(block) {
        const formula = toInlineFormula(block);
        const isSilent = fillsLine(block) || pictures.has(block.text);
        return formula || !isSilent ? toSourceLines([lineOf(formula ?? block)], false) : [];
      },
    });
  },

  /** Text becomes letters and signs of the formula. */
  fitMath: (lines: Lines): FittedLines =>
    fitLines(lines, {
      keep(block) {
        if (blockUtils.isTextBlock(block)) return toFormula(block.text);
        const grid = toInnerGrid(block);
        if (grid) return [lineOf(grid)];
        const matrix = toMatrix(block);
        if (matrix) return matrix;
        const script = toMathScript(block);
        if (script) return [lineOf(script)];
        if (placeRules.mayStand(block.text, "math")) return [lineOf(block)];
        if (spacing.has(block.text)) return [];
        return toInlineFormula(block)?.elements.mathValue?.lines;
      },
      write: () => [],
    }),

  withoutTheorems: (line: LineModel): Lines =>
    fitLines([line], {
      keep: (block) => (blockKinds.isTheorem(block) ? undefined : [lineOf(block)]),
      write: () => [],
    }).lines,
};

function toFormula(text: string): Lines {
  const lines = modelNeighbours.readTypedFormula(text);
  return lines.length > 0 ? lines : [lineOf(...mathCharacters.toBlocks(text))];
}

/** Raised and lowered text as it is typed where it can't be raised: x^2, 10^{-3}. */
function toTypedScript(block: Block): LineModel | undefined {
  const { tsuperValue, tsubValue } = blockKinds.isComposite(block) ? block.elements : {};
  const content = (tsuperValue ?? tsubValue)?.lines.flatMap(({ blocks }) => blocks);
  if (!content) return undefined;
  const sign = modelFactory.createTextBlock(tsuperValue ? "^" : "_");
  if (modelQueries.getTotalChar(content) === 1) return lineOf(sign, ...content);
  const [open, close] = ["{", "}"].map((brace) => modelFactory.createTextBlock(brace));
  return lineOf(sign, open as Block, ...content, close as Block);
}

/** Raised and lowered text is a power or an index in a formula. */
function toMathScript(block: Block): Block | undefined {
  const { tsuperValue, tsubValue } = blockKinds.isComposite(block) ? block.elements : {};
  const content = tsuperValue ?? tsubValue;
  if (!content) return undefined;
  const value = modelFactory.createEditorWith(narrowPlaces.fitMath(content.lines).lines);
  return tsuperValue
    ? { ...modelFactory.createComposite("\\power"), elements: { powerValue: value } }
    : { ...modelFactory.createComposite("\\index"), elements: { indexValue: value } };
}

/** The cells of a table, without their look and what merges them, and below them its caption. */
function toMatrix(table: Block): Lines | undefined {
  if (!blockKinds.isTable(table) && !blockKinds.isLatexTable(table)) return undefined;
  const { column, elements, row } = table as TabularBlock;
  const keys = Object.keys(elements).filter((key) => tabularKeys.isKeyInRange(key, row, column));
  const toCell = (key: string) => [
    key,
    modelFactory.createEditorWith(narrowPlaces.fitMath(elements[key]?.lines ?? []).lines),
  ];
  const matrix = {
    ...modelFactory.createComposite("\\matrix"),
    row,
    column,
    elements: Object.fromEntries(keys.map(toCell)),
  };
  const caption = elements.caption?.lines.filter(({ blocks }) => blocks.length > 0) ?? [];
  return [lineOf(matrix), ...narrowPlaces.fitMath(caption).lines];
}

/** What only shapes the text; nobody misses it in a formula. */
const spacing = new Set([
  "\\line-break",
  "\\page-break",
  "\\horizontal-line",
  "\\cursor-placement",
]);

interface Rules {
  /** The lines that a block gives there, the first and the last as parts of those around it. */
  keep(block: Block): Lines | undefined;
  /** The text of a block without words of its own. */
  write(block: Block): Lines;
}

function fitLines(lines: Lines, { keep, write }: Rules): FittedLines {
  let change: FittedLines["change"];
  const fitBlock = (block: Block): Lines => {
    const kept = keep(block);
    if (kept) return kept;
    const words = getWords(block);
    const text = words.length > 0 ? words.flatMap(fitLine) : write(block);
    if (text.length === 0) change = "lost";
    change ??= "as-text";
    return text;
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

/** Their labels and captions say nothing without them. */
const pictures = new Set(["\\diagram", "\\image-container", "\\inline-image"]);

/** The text areas of a block, the cells of a row on one line. */
function getWords(block: Block): Lines {
  if (block.type !== "composite" || pictures.has(block.text)) return [];
  const rows = new Map<string | number, Lines>();
  for (const { editor, place } of blockContents.listWritten(block)) {
    const { key, kind } = place;
    const isText = placeRules.kindInside(block, key) !== "math";
    // A footnote stands behind its mark.
    if (!isText || (kind !== "element" && kind !== "hidden")) continue;
    const { lines } = editor;
    if (lines.every(({ blocks }) => blocks.length === 0)) continue;
    const isCell = tabularKeys.isKeyInTabularFormat(key);
    const row = isCell ? tabularKeys.getTabularCellIndexFromKey(key).row : key;
    const before = rows.get(row);
    const blank = lineOf(modelFactory.createTextBlock(" "));
    rows.set(row, before ? joinAtSeam(joinAtSeam(before, [blank]), lines) : lines);
  }
  return [...rows.values()].flat();
}
