import { bigOperatorSigns } from "./bigOperatorSigns.ts";
import { blockKinds, type CommandBlock } from "./blockKinds.ts";
import { graphemeText } from "./graphemeText.ts";
import { idGenerator } from "./idGenerator.ts";
import type { Block, BlockStyle, CompositeBlock, TextBlock } from "./types.ts";

type AnyBlock = Block | null | undefined;

const isIntegral = isOneOf("\\int", "\\iint", "\\iiint");
const isOIntegral = isOneOf("\\oint", "\\oiint", "\\oiiint");
const isOperatorWithLimits = isOneOf(
  ...Object.keys(bigOperatorSigns),
  "\\lim",
  "\\liminf",
  "\\limsup",
  "\\sup",
  "\\injlim",
  "\\projlim",
  "\\varinjlim",
  "\\varprojlim",
  "\\varliminf",
  "\\varlimsup",
);
const isPowerIndex = isOneOf("\\power-index", "\\power", "\\index");

/** Counts, cuts and formats blocks, and tells families of math blocks. */
export const blockUtils = {
  isTextBlock: blockKinds.isTextBlockModel,
  getCharCount,

  splitBlock,
  splitBlockAndInsertMultipleModels,

  copyFormatByMode,
  formatAtEdge,
  formatShared,
  are2TextBlockSameFormat: (a: AnyBlock, b: AnyBlock): boolean =>
    blockKinds.isTextBlockModel(a) &&
    blockKinds.isTextBlockModel(b) &&
    haveSameStyle(a.style, b.style),

  isCompositeBlockWithNestedEditor: (value: Block | string): value is CompositeBlock =>
    typeof value !== "string" &&
    value.type === "composite" &&
    Object.values(value.elements ?? {}).some(Boolean),

  addRootStyleForMath: <K extends keyof BlockStyle>(
    block: CompositeBlock,
    name: K,
    value: BlockStyle[K],
  ): CompositeBlock => ({ ...block, style: { ...block.style, [name]: value } }),
  overriddeRootStyleForMath: (
    block: CompositeBlock,
    style: BlockStyle | undefined,
  ): CompositeBlock => ({ ...block, style }),

  // Scripts. A `\power-index` that holds one element behaves like the command with that element.
  isPower: (block: AnyBlock): block is CommandBlock =>
    isPowerIndex(block) && !!block.elements.powerValue && !block.elements.indexValue,
  isIndex: (block: AnyBlock): block is CommandBlock =>
    isPowerIndex(block) && !!block.elements.indexValue && !block.elements.powerValue,
  isPowerIndex,

  // Operators that take limits
  isIntegral,
  isOIntegral,
  isIntegralOrOIntegral: (block: AnyBlock): block is CommandBlock =>
    isIntegral(block) || isOIntegral(block),
  isIntegralLikeBlock,

  // Delimiters
  isOpenBlock,
  isCloseBlock,
  isOpenClose: (block: AnyBlock): boolean => isOpenBlock(block) || isCloseBlock(block),
  isOpenCloseOrPowerIndex: (block: AnyBlock): boolean =>
    isOpenBlock(block) || isCloseBlock(block) || isPowerIndex(block),
};

function isOneOf(...commands: readonly string[]): (block: AnyBlock) => block is CommandBlock {
  const set = new Set(commands);
  return (block): block is CommandBlock => block?.type === "composite" && set.has(block.text);
}

function isIntegralLikeBlock(block: AnyBlock): block is CommandBlock {
  return isIntegral(block) || isOIntegral(block) || isOperatorWithLimits(block);
}

// `\left` and `\right` go before a sign or another command; `\leftarrow` is no delimiter.
function isOpenBlock(block: AnyBlock): boolean {
  return block?.type === "single" && /^([([{]$|\\left(?![a-z]))/i.test(block.text);
}

function isCloseBlock(block: AnyBlock): boolean {
  return block?.type === "single" && /^([)\]}]$|\\right(?![a-z]))/i.test(block.text);
}

/** The positions that the block takes in its line. */
function getCharCount(block: Block): number {
  return blockKinds.isTextBlockModel(block) ? graphemeText.lengthByCache(block) : 1;
}

/** The first half keeps the id. */
function splitBlock(block: TextBlock, localIndex: number): [TextBlock, TextBlock] {
  const text = graphemeText.getGraphemeString(block);
  return [
    { ...block, text: text.substring(0, localIndex) },
    { ...block, id: idGenerator.nextId(), text: text.substring(localIndex) },
  ];
}

/** The blocks that take the text block's place; empty halves are left out. */
function splitBlockAndInsertMultipleModels(
  block: TextBlock,
  inserted: readonly Block[],
  localIndex: number,
): Block[] {
  const [before, after] = splitBlock(block, localIndex);
  // Without a first half the id is free for the second.
  const tail = before.text ? after : { ...after, id: block.id };
  return [...(before.text ? [before] : []), ...inserted, ...(after.text ? [tail] : [])];
}

/**
 * The block in the format of the block it is put into or beside. What its own style names stays,
 * also where it names no value.
 */
function copyFormatByMode<B extends Block>(block: B, neighbour: Block, isTextMode: boolean): B {
  if (!neighbour.style && !block.style) return block;
  const style: Record<string, unknown> = {};
  for (const [name, value] of Object.entries(neighbour.style ?? {})) {
    if (takesStyle(block, name, isTextMode)) style[name] = value;
  }
  Object.assign(style, block.style);
  for (const name of Object.keys(style)) {
    if (style[name] === undefined) delete style[name];
  }
  if (haveSameStyle(style, block.style)) return block;
  return { ...block, style };
}

/**
 * The block as the model for what is put between it and its neighbour. Links, math fonts and
 * annotations mark a stretch of text: they go on only when both sides share them. A word is annotated
 * as a whole, also while it is typed.
 */
function formatAtEdge(block: Block, neighbour: Block | undefined, isSameWord = false): Block {
  const entries = Object.entries(block.style ?? {});
  const kept = entries.filter(
    ([name, value]) =>
      !(name === "hyperLink" || name === "mathType" || name.startsWith("annotation:")) ||
      (isSameWord && name.startsWith("annotation:")) ||
      isSame(value, neighbour?.style?.[name as keyof BlockStyle]),
  );
  return kept.length === entries.length ? block : { ...block, style: Object.fromEntries(kept) };
}

/** The block with the formats that the other one has, too. */
function formatShared(block: Block, neighbour: Block | undefined): Block {
  const entries = Object.entries(block.style ?? {});
  const shared = entries.filter(([name, value]) =>
    isSame(value, neighbour?.style?.[name as keyof BlockStyle]),
  );
  return { ...block, style: Object.fromEntries(shared) };
}

/**
 * In text, whatever stands within a sentence takes its format, so that it goes on behind it.
 * Letters of math take every style, other blocks of math what shows on them as a whole.
 */
function takesStyle(block: Block, name: string, isTextMode: boolean): boolean {
  if (name.startsWith("annotation:")) return true;
  if (isTextMode) return name !== "mathModeType" && blockKinds.isPartOfText(block);
  return blockKinds.isTextBlockModel(block) || shownOnWhole.has(name);
}

const shownOnWhole: ReadonlySet<string> = new Set(["color", "bgColor", "fontSize", "mathModeType"]);

function haveSameStyle(a: object | undefined, b: object | undefined): boolean {
  return isSame(a ?? {}, b ?? {});
}

/** Colours and sizes may be records. A key without value counts as absent. */
function isSame(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (typeof a !== "object" || typeof b !== "object" || !a || !b) return false;
  const [left, right] = [a as Record<string, unknown>, b as Record<string, unknown>];
  return [...Object.keys(left), ...Object.keys(right)].every((key) =>
    isSame(left[key], right[key]),
  );
}
