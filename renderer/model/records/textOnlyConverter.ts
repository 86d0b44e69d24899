import { tabularKeys } from "../tables/tabularKeys.ts";
import { blockContents } from "./blockContents.ts";
import { blockKinds } from "./blockKinds.ts";
import { type CslNode, cslNodeTextRenderer } from "./cslNodeTextRenderer.ts";
import { decimalComma } from "./decimalComma.ts";
import { modelFactory } from "./modelFactory.ts";
import { writePlainFormulas } from "./plainFormulas.ts";
import type { Block, EditorModel, LineModel, TabularBlock } from "./types.ts";

type ToLatex = (lines: readonly LineModel[]) => string;

/**
 * The bare text of content, as other programs get it from the clipboard: tables as spreadsheets take
 * them, checkboxes as signs, copied references as what they show, other composites as their command with
 * their elements, nothing escaped, no styles.
 */
export const textOnlyConverter = {
  /** @param writeFormula for those in a table that have no plain signs */
  toLatex: (lines: readonly LineModel[], writeFormula?: ToLatex): string =>
    lines
      .map(({ blocks }) => blocks.map((block) => toText(block, writeFormula)).join(""))
      .join("\n"),
  toLatexFromEditor: (editor: Pick<EditorModel, "lines"> | undefined): string =>
    textOnlyConverter.toLatex(editor?.lines ?? []),
};

function toText(block: Block, writeFormula: ToLatex | undefined): string {
  if (block.type !== "composite") return block.text.replaceAll(decimalComma, ",");
  if (block.text === "\\cite" || block.text === "\\bibliography") {
    const { cslInfo } = block as { readonly cslInfo?: { readonly nodes?: readonly CslNode[] } };
    return cslNodeTextRenderer.render(cslInfo?.nodes ?? []);
  }
  if (typeof block.copiedText === "string") return block.copiedText;
  if (blockKinds.isCheckbox(block)) return "checked" in block && block.checked ? "☑ " : "☐ ";
  if (blockKinds.isTable(block) || blockKinds.isLatexTable(block)) {
    return toColumns(block as TabularBlock, writeFormula);
  }
  // A folded group says its summary.
  const elements = blockContents
    .list(block)
    .filter(({ place }) => place.kind === "element" || place.kind === "footnote")
    .map(({ editor }) => textOnlyConverter.toLatexFromEditor(editor));
  return `${block.text}{${elements.join("|")}}`;
}

/** With tabs between the cells, which are one line each, and the caption below. */
function toColumns({ column, elements, row }: TabularBlock, writeFormula?: ToLatex): string {
  const write = (block: Block) =>
    writeFormula && (blockKinds.isInlineMathArea(block) || blockKinds.isSingleBlock(block))
      ? writeFormula([modelFactory.createLineFromBlock(block)])
      : toText(block, writeFormula);
  const toCell = (key: string) =>
    (elements[key] ? writePlainFormulas(elements[key]).lines : [])
      .map(({ blocks }) => blocks.map(write).join(""))
      .join(" ")
      .replace(/\s+/g, " ");
  const rows = Array.from({ length: row }, (_row, rowIndex) =>
    Array.from({ length: column }, (_cell, index) =>
      toCell(tabularKeys.getKeyFromRowCol(rowIndex, index)),
    ).join("\t"),
  );
  return [...rows, ...(elements.caption ? [toCell("caption")] : [])].join("\n");
}
