import { tabularKeys } from "../tables/tabularKeys.ts";
import { blockSpecs } from "./blockSpecs.ts";
import type { Block, CompositeBlock, TextBlock } from "./types.ts";

type AnyBlock = Block | null | undefined;

/** A test that fails says nothing about the block's type, hence the command in the type. */
export type CommandBlock<Command extends string = `\\${string}`> = CompositeBlock & {
  readonly text: Command;
};

const isTableLatexTableOrBinom = composite(
  "\\table",
  "\\latex-table",
  "\\binom",
  "\\tbinom",
  "\\dbinom",
);
const isBinom = composite("\\binom", "\\tbinom", "\\dbinom");
const isMathContainer = composite("\\math-container");
const isAlign = composite("\\align");
const isGather = composite("\\gather");
const isTable = composite("\\table");
const isLatexTable = composite("\\latex-table");
const isTheorem = composite("\\theorem");
const isExercise = composite("\\exercise");
const isDiagramBlock = composite("\\diagram");

/** Tests of blocks by their command. A missing block is none of them. */
export const blockKinds = {
  isComposite: (block: AnyBlock): block is CompositeBlock => block?.type === "composite",
  isTextBlockModel: (block: AnyBlock): block is TextBlock => !!block && !block.type,

  // Math in text
  isMathContainer,
  isInlineMath: (block: AnyBlock): block is CommandBlock =>
    isMathContainer(block) && !block.displayMode,
  /** Both commands that hold inline math. */
  isInlineMathArea: (block: AnyBlock): block is CommandBlock =>
    isMathContainer(block) ? !block.displayMode : isInlineMathCommand(block),
  /** Math that stands at text level by itself. */
  isSingleBlock: (block: AnyBlock): block is CommandBlock =>
    isMathContainer(block) ? !!block.displayMode : isAlign(block) || isGather(block),
  isAlign,
  isGather,
  isMultiline: composite("\\multiline"),
  /** A Z notation box. */
  isZSpec: composite("\\z-schema", "\\z-syntax"),

  /** Composites that stand alone on their line. */
  isSingeLineBlock,
  beginsPart: (block: AnyBlock): boolean => !!specOf(block)?.beginsPart,
  /** Letters, and what stands among them as a word does. */
  isPartOfText: (block: Block): boolean => !isSingeLineBlock(block) && !isLatexTable(block),
  /** Its areas are lines of words, and no code or formulas. */
  holdsWords,
  /** Its areas are texts of any number of lines, like the document. */
  holdsText: (block: AnyBlock): block is CommandBlock => specOf(block)?.inside === "text",
  /** A table, a picture or a drawing: what can have a caption. */
  isFigure,
  isFigureOrBlank: (block: Block): boolean =>
    block.type ? isFigure(block) : block.text.trim() === "",

  // Tables
  /** Composites that are edited as a grid of cells; a binomial only keeps its parts that way. */
  isTabularCompositeBlock: (block: AnyBlock): block is CommandBlock =>
    hasCells(block) && !isBinom(block),
  isTabularNotBinomAndTableAndLatexTable: (block: AnyBlock): block is CommandBlock =>
    hasCells(block) && !isTableLatexTableOrBinom(block),
  isTabularPreferCellAsSingleLine: (block: AnyBlock): block is CommandBlock =>
    !!specOf(block)?.hasLinesAsCells,
  isBinom,
  isTable,
  isLatexTable,
  isPlotCases: composite("\\plot-cases"),

  // Styles
  /** Composites that are styled like the text around them. */
  isRootCompositeBlockAsTextBlockProperty,
  styleInheritToChildren: (block: AnyBlock): block is CommandBlock =>
    holdsWords(block) || isRootCompositeBlockAsTextBlockProperty(block),

  isTheorem,
  isExercise,
  isLongDivision: composite("\\longdivision"),
  isTextSymbol: composite("\\text"),
  isPrescript: composite("\\prescript"),
  isUnderline: composite("\\underline"),
  isCheckbox: composite("\\checkbox"),
  isPageBreak: composite("\\page-break"),
  isCodeSection: composite("\\code-section"),
  isTextSuperScript: composite("\\super-script"),
  isTextSubScript: composite("\\sub-script"),
  isAnchorTag: composite("\\anchor-tag"),
  isAnchorTagRef: composite("\\anchor-tag-ref"),
  isBibCite: composite("\\cite"),
  isBibBibliography: composite("\\bibliography"),
  isDiagramBlock,
  isImageContainerBlock: composite("\\image-container"),
  isInlineImageBlock: composite("\\inline-image"),
  isCursorPlacement: composite("\\cursor-placement"),
};

function composite<Command extends string>(
  ...commands: readonly Command[]
): (block: AnyBlock) => block is CommandBlock<Command> {
  const set: ReadonlySet<string> = new Set(commands);
  return (block): block is CommandBlock<Command> =>
    block?.type === "composite" && set.has(block.text);
}

const specOf = (block: AnyBlock) =>
  block?.type === "composite" ? blockSpecs[block.text] : undefined;

function isSingeLineBlock(block: AnyBlock): block is CommandBlock {
  const fillsLine = specOf(block)?.fillsLine;
  return typeof fillsLine === "function" ? fillsLine(block as CompositeBlock) : !!fillsLine;
}

function isRootCompositeBlockAsTextBlockProperty(block: AnyBlock): block is CommandBlock {
  return !!specOf(block)?.isLikeLetter;
}

function holdsWords(block: AnyBlock): block is CommandBlock {
  const inside = specOf(block)?.inside;
  return inside === "text" || inside === "inline-only";
}

function isFigure(block: AnyBlock): block is CommandBlock {
  const kind = specOf(block)?.countsAs;
  return kind === "image" || kind === "table" || kind === "diagram";
}

function isInlineMathCommand(block: AnyBlock): block is CommandBlock {
  return block?.type === "composite" && block.text === "\\inline-math";
}

function hasCells(block: AnyBlock): block is CommandBlock {
  if (block?.type !== "composite") return false;
  for (const key in block.elements) return tabularKeys.isKeyInTabularFormat(key);
  return false;
}
