import { LatexParser } from "../conversion/reading/LatexParser.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import type { Block, CompositeBlock, LineModel } from "../model/records/types.ts";

/** With a label behind it, perhaps. */
const caption = /\\caption\*?\s*(?:\[[^\]]*\]\s*)?\{.*\}\s*$/;

/** "\caption" belongs to the table or the picture above it, or waits as text for the one that comes. */
export const typedCaptions = {
  isCaption: (latex: string): boolean => caption.exec(latex)?.index === 0,

  /** At the end of the text. */
  findWaiting: (text: string): string | undefined => caption.exec(text)?.[0],

  /** Nothing for what has a caption, or takes none. */
  addTo(
    block: Block | undefined,
    latex: string,
    capPos: "above" | "below",
  ): CompositeBlock | undefined {
    if (!takesCaption(block) || block.elements.caption) return undefined;
    const grid = "\\begin{tabular}{c}x\\end{tabular}";
    const table = findTable(parser.parse(`\\begin{table}${grid}${latex}\\end{table}`));
    if (!table?.elements.caption) return undefined;
    const elements = { ...block.elements, caption: table.elements.caption };
    const { label } = table;
    return { ...block, elements, ...(capPos === "above" && { capPos }), ...(label && { label }) };
  },

  /** Nothing unless it has a caption, and no name. */
  name: (block: Block | undefined, label: string): CompositeBlock | undefined =>
    takesCaption(block) && block.elements.caption && !block.label ? { ...block, label } : undefined,

  find: (lines: readonly LineModel[]): CompositeBlock | undefined =>
    lines.flatMap(({ blocks }) => blocks).find(takesCaption),
};

const parser = new LatexParser();

function findTable(lines: readonly LineModel[]): CompositeBlock | undefined {
  return lines.flatMap(({ blocks }) => blocks).find(isTable);
}

const isTable = (block: Block | undefined): block is CompositeBlock =>
  blockKinds.isLatexTable(block) || blockKinds.isTable(block);

const takesCaption = (block: Block | undefined): block is CompositeBlock =>
  isTable(block) ||
  blockKinds.isImageContainerBlock(block) ||
  (blockKinds.isDiagramBlock(block) && blockKinds.isSingeLineBlock(block));
