import { tabularKeys } from "../tables/tabularKeys.ts";
import type { ContentPlace } from "./blockContents.ts";
import { blockKinds, type CommandBlock } from "./blockKinds.ts";
import type { Block, ElementMap } from "./types.ts";

/** Finds the elements that go on with the text mode of the line around them. */
export const textModeBlocks = {
  blockStillTextModeFromRoot,
  blockStillTextModeFromRootIncludeDiagram: (block: Block): block is CommandBlock =>
    blockStillTextModeFromRoot(block) || (blockKinds.isDiagramBlock(block) && !!block.elements),

  /** Whether what the block holds there is text of the document. */
  isText: (block: Block, { key, kind }: ContentPlace): boolean =>
    kind === "footnote" ||
    blockStillTextModeFromRoot(block) ||
    (blockKinds.isDiagramBlock(block) && key === "caption"),

  getElementKeys(block: Block): string[] {
    if (!("elements" in block) || !block.elements) return [];
    return getExistKeyWithValue(block.elements).filter(
      (key) => !tabularKeys.isOutsideGrid(key, block),
    );
  },
  getExistKeyWithValue,
};

function blockStillTextModeFromRoot(block: Block): block is CommandBlock {
  return blockKinds.holdsWords(block) && !!block.elements;
}

function getExistKeyWithValue(elements: ElementMap): string[] {
  return Object.keys(elements).filter((key) => elements[key]);
}
