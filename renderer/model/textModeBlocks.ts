/*
 * Sorts out which blocks carry the text mode of their line into their elements, and lists the keys
 * of the elements that hold something. A composite block is judged by its command and must have
 * elements; a diagram takes part only through its caption. The key lists come from one helper that
 * skips empty entries.
 */
import { blockKinds, type CommandBlock } from "./blockKinds.ts";
import { tabularKeys } from "./tabularKeys.ts";
import type { Block, ElementMap } from "./types.ts";

const textModeCommands = new Set([
  "\\table",
  "\\theorem",
  "\\latex-table",
  "\\text-mode-group",
  "\\exercise",
  "\\underline-section",
  "\\text-mode-group-inline",
  "\\image-container",
  "\\inline-image",
  "\\super-script",
  "\\sub-script",
  "\\inline-boxed",
  "\\boxed-container",
]);

/** Finds the elements that go on with the text mode of the line around them. */
export const textModeBlocks = {
  blockStillTextModeFromRoot,
  blockStillTextModeFromRootIncludeDiagram: (block: Block): block is CommandBlock =>
    blockStillTextModeFromRoot(block) || (blockKinds.isDiagramBlock(block) && !!block.elements),

  keysOfBlockStillTextModeFromRoot(block: Block): string[] {
    if (blockStillTextModeFromRoot(block)) return getExistKeyWithValue(block.elements);
    return blockKinds.isDiagramBlock(block) && block.elements?.caption ? ["caption"] : [];
  },

  /** A table that has shrunk may keep cells outside its grid; they don't count. */
  getElementKeys(block: Block): string[] {
    if (!("elements" in block) || !block.elements) return [];
    const keys = getExistKeyWithValue(block.elements);
    const { row, column } = block;
    // Without both sizes there is no grid to check against. With row 2, a cell at row index 1
    // stays and one at index 2 is left out; keys that name no cell stay whatever the size.
    if (row == null || column == null) return keys;
    return keys.filter((key) => {
      if (!tabularKeys.isKeyInTabularFormat(key)) return true;
      const index = tabularKeys.getTabularCellIndexFromKey(key);
      return index.row < row && index.column < column;
    });
  },
  getExistKeyWithValue,
};

function blockStillTextModeFromRoot(block: Block): block is CommandBlock {
  return block.type === "composite" && !!block.elements && textModeCommands.has(block.text);
}

function getExistKeyWithValue(elements: ElementMap): string[] {
  return Object.keys(elements).filter((key) => elements[key]);
}
