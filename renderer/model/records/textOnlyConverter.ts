import { blockContents } from "./blockContents.ts";
import { type CslNode, cslNodeTextRenderer } from "./cslNodeTextRenderer.ts";
import { decimalComma } from "./decimalComma.ts";
import type { Block, EditorModel, LineModel } from "./types.ts";

/**
 * The bare text of content, as other programs get it from the clipboard: composites as their
 * command with their elements, nothing escaped, no styles.
 */
export const textOnlyConverter = {
  toLatex: (lines: readonly LineModel[]): string =>
    lines.map(({ blocks }) => blocks.map(toText).join("")).join("\n"),
  toLatexFromEditor: (editor: Pick<EditorModel, "lines"> | undefined): string =>
    textOnlyConverter.toLatex(editor?.lines ?? []),
};

function toText(block: Block): string {
  if (block.type !== "composite") return block.text.replaceAll(decimalComma, ",");
  if (block.text === "\\cite" || block.text === "\\bibliography") {
    const { cslInfo } = block as { readonly cslInfo?: { readonly nodes?: readonly CslNode[] } };
    return cslNodeTextRenderer.render(cslInfo?.nodes ?? []);
  }
  // A folded group says its summary.
  const elements = blockContents
    .list(block)
    .filter(({ place }) => place.kind === "element" || place.kind === "footnote")
    .map(({ editor }) => textOnlyConverter.toLatexFromEditor(editor));
  return `${block.text}{${elements.join("|")}}`;
}
