/*
 * Counts formulas and the fractions, roots and the like in them. A whole model is walked to its
 * full depth and fills all counters, while a single line is only looked at one level down for its
 * math sections. Both use the same test for what a math section is, so the two numbers differ only
 * where formulas lie deeper.
 */
import { blockContents, type HeldEditor } from "../../renderer/model/records/blockContents.ts";
import { textModeBlocks } from "../../renderer/model/records/textModeBlocks.ts";
import type { Block, EditorModel, LineModel } from "../../renderer/model/records/types.ts";
import type { DocumentInfoCounts } from "../../renderer/spellcheck/types.ts";

type MathCounts = Omit<DocumentInfoCounts, "words" | "chars" | "charsAll" | "lineBreaks">;
type Structure = Exclude<keyof MathCounts, "mathSections" | "inlineMath">;

const mathBlocks = new Set([
  "\\math-container",
  "\\inline-math",
  "\\align",
  "\\gather",
  "\\z-schema",
]);

/**
 * Variants share a counter: one \frac and one \dfrac make two mathFractions. Each value must be a
 * key of the counts in countMathInfo.
 */
const structures: ReadonlyMap<string, Structure> = new Map([
  ["\\frac", "mathFractions"],
  ["\\cfrac", "mathFractions"],
  ["\\dfrac", "mathFractions"],
  ["\\tfrac", "mathFractions"],
  ["\\sqrt", "mathSqrts"],
  ["\\power", "mathPowers"],
  ["\\power-index", "mathPowers"],
  ["\\vec", "mathVectors"],
  ["\\overrightarrow", "mathVectors"],
  ["\\matrix", "mathMatrices"],
  ["\\smallmatrix", "mathMatrices"],
]);

export const mathCounter = {
  /** At every depth. */
  countMathInfo(model: EditorModel): MathCounts {
    const counts = {
      mathSections: 0,
      inlineMath: 0,
      mathFractions: 0,
      mathSqrts: 0,
      mathPowers: 0,
      mathVectors: 0,
      mathMatrices: 0,
    };
    visitBlocks(model, (block, isRoot) => {
      if (isMathBlock(block)) counts.mathSections++;
      if (isInlineMath(block)) counts.inlineMath++;
      // A block that stands directly in a line of the model is never taken for a structure, only
      // one inside another block.
      const structure = isRoot ? undefined : findStructure(block);
      if (structure) counts[structure]++;
    });
    return counts;
  },

  /** Those of the line itself and of the text in its tables, theorems and the like; what lies
   * deeper isn't looked for, so that this stays quick. */
  countSections({ blocks }: LineModel): number {
    // What is found inside isn't opened in turn, so a formula two levels down is missed here,
    // though countMathInfo finds it.
    const inner = blocks
      .filter(textModeBlocks.blockStillTextModeFromRoot)
      .flatMap(blockContents.listWritten)
      .flatMap(({ editor }) => editor.lines.flatMap((line) => line.blocks));
    return [...blocks, ...inner].filter(isMathBlock).length;
  },
};

/**
 * A block is visited before its contents. Only the outermost call leaves isRoot true.
 */
function visitBlocks(
  model: HeldEditor,
  visit: (block: Block, isRoot: boolean) => void,
  isRoot = true,
): void {
  for (const block of model.lines.flatMap(({ blocks }) => blocks)) {
    visit(block, isRoot);
    for (const { editor } of blockContents.listWritten(block)) visitBlocks(editor, visit, false);
  }
}

/**
 * Plain text has no type, and it may read just like one of these commands.
 */
const isMathBlock = (block: Block): boolean => !!block.type && mathBlocks.has(block.text);

/**
 * Such a block raises mathSections as well. A container without displayMode counts as inline.
 */
const isInlineMath = (block: Block): boolean =>
  block.type === "composite" &&
  (block.text === "\\inline-math" || (block.text === "\\math-container" && !block.displayMode));

function findStructure(block: Block): Structure | undefined {
  if (block.type !== "composite") return undefined;
  // With an index alone it is no power.
  if (block.text === "\\power-index" && !block.elements.powerValue) return undefined;
  return structures.get(block.text);
}
