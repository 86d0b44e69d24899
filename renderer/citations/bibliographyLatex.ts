// The sources of a document in LaTeX.

import { withoutHeading } from "../conversion/reading/TextSources.ts";
import type { BibItem, BibliographyBlock, CslTreeNode } from "../model/records/citationRecords.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, BlockStyle } from "../model/records/types.ts";
import type { ConvertOptions, LatexWriter } from "../symbols/types.ts";
import { bibDocumentHelper } from "./bibDocumentHelper.ts";

/**
 * BibTeX makes the list when the database lies beside the document. Without it the entries stand as
 * on the page: a definition brings them along, so that the text itself keeps its usual command.
 */
export function writeBibliography(
  block: BibliographyBlock,
  options: ConvertOptions,
  converter: LatexWriter,
): string {
  // The text of a file that is missing may name several
  const files = (block.bibDb?.name ?? "").split(",").map(toName);
  const command = `\\bibliography{${files}}`;
  if (!options.headers) return command;
  const entries = writeEntries(block, options, converter);
  // LaTeX has one list that BibTeX makes
  if (options.headers.has("\\bibliography")) return entries || command;
  // Without a style BibTeX makes no list
  const ofFile = "\\bibliographystyle{plain}\\bibtexlist{#1}";
  const list = entries ? `\\IfFileExists{#1.bib}{${ofFile}}{${entries}}` : ofFile;
  options.headers.set(
    "\\bibliography",
    `\\let\\bibtexlist\\bibliography
\\RenewDocumentCommand{\\bibliography}{m}{{${withoutHeading}%
${list}}}`,
  );
  return command;
}

export const writeCitationKey = (item: BibItem): string =>
  toName(bibDocumentHelper.getCitationKey(item));

/** LaTeX takes any name but one with signs of its own. */
const toName = (name = ""): string => name.replace(/[\\{}%#$&~^,]/g, "-");

function writeEntries(
  { bibDb, cslInfo }: BibliographyBlock,
  options: ConvertOptions,
  converter: LatexWriter,
): string {
  const items = bibDb?.items ?? [];
  const entries = (cslInfo?.nodes ?? []).flatMap(({ meta, node }) => {
    const item = items.find(({ id }) => id === meta?.dbItemId);
    if (!item) return [];
    const text = converter.toLatexFromEditor(
      modelFactory.createEditorWith([modelFactory.createLineFromBlocks(toBlocks(node, {}))]),
      { ...options, inTable: true },
    );
    // LaTeX has numbers of its own
    const [number = "", mark] =
      /^\s*(?:\d+\.|\[(?:\d+|([\p{L}\w+.-]{1,12}))\])\s*/u.exec(text) ?? [];
    const option = mark ? `[${mark}]` : "";
    return `\\bibitem${option}{${writeCitationKey(item)}} ${text.slice(number.length)}`;
  });
  if (entries.length === 0) return "";
  return `\\begin{thebibliography}{${entries.length}}\n${entries.join("\n")}\n\\end{thebibliography}`;
}

function toBlocks(node: CslTreeNode, style: BlockStyle): readonly Block[] {
  const write = (text: string, own: BlockStyle = style): Block =>
    modelFactory.createTextBlock(text, { style: own });
  switch (node.type) {
    case "text":
      return [write(node.text)];
    case "linkable":
      return node.nodes.map((part) =>
        typeof part === "string"
          ? write(part)
          : write(part.text, { ...style, hyperLink: part.href }),
      );
    case "html": {
      const { fontStyle, fontWeight } = node.attributes?.styles ?? {};
      const own = {
        ...style,
        ...((fontStyle === "italic" || ["i", "em"].includes(node.tag)) && { isItalic: true }),
        ...((fontWeight === "bold" || node.tag === "b") && { isBold: true }),
      };
      const blocks = node.children.flatMap((child) => toBlocks(child, own));
      const script = textScripts[node.tag];
      if (!script) return blocks;
      const elements = { [script.element]: modelFactory.createEditorWithSingleLineBlocks(blocks) };
      return [{ ...modelFactory.createComposite(script.command), elements }];
    }
  }
}

const textScripts: Readonly<Record<string, { command: string; element: string }>> = {
  sup: { command: "\\super-script", element: "tsuperValue" },
  sub: { command: "\\sub-script", element: "tsubValue" },
};
