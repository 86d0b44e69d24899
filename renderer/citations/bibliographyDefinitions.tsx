/*
 * Defines the two composite symbols that put citations and their list into a document, and exports
 * one instance of each. A symbol creates its block with empty citation data, names the React view
 * that draws it and converts it to LaTeX or MathML. The list block carries its own database, while
 * a citation holds only item ids and the name of a list, so its LaTeX keys are looked up in the
 * documents of the convert options. Plain text comes from the stored nodes in both.
 */
import { escapeText } from "../conversion/writing/latexText.ts";
import type { BibliographyBlock, CiteBlock } from "../model/records/citationRecords.ts";
import { citedSources } from "../model/records/citedSources.ts";
import { cslNodeTextRenderer } from "../model/records/cslNodeTextRenderer.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CompositeBlock, EditorModel, LineModel, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import { settingsOnMount } from "../symbols/settingsOnMount.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlNode,
  SymbolDefinition,
  SymbolInfo,
} from "../symbols/types.ts";
import { BibBibliography } from "./BibBibliography.tsx";
import { BibCite } from "./BibCite.tsx";
import { writeBibliography, writeCitationKey } from "./bibliographyLatex.ts";

class BibBibliographySc extends CustomSymbolComponent {
  private readonly info = this.fillSymbolInfo<SymbolInfo>({
    type: "composite",
    names: ["\\bibliography"],
    symbol: "bibliography",
    insertInTextModeOnly: true,
  });

  getSymbol = (): string => "bibliography";
  getLatextName = (): string => "\\bibliography";
  getSymbolInfo = () => this.info;
  getViewComponent = () => BibBibliography;
  override getModelMeta = (): ModelMeta => ({ text: "\\bibliography", elements: {} });

  override getModel(info?: SymbolInfo): BibliographyBlock {
    const block: BibliographyBlock = {
      ...modelFactory.createComposite("\\bibliography"),
      cslInfo: { nodes: [] },
      bibDb: { name: "" },
      bibLineStyle: { detectUrl: true, urlHighlight: true },
    };
    return settingsOnMount.remember(block, info);
  }

  /** The database of a LaTeX document is a file beside it. Its name stays. */
  toModel(
    _command: string,
    _option?: readonly LineModel[] | null,
    lines: readonly LineModel[] = [],
  ): CompositeBlock {
    // Joined without a separator, so a name split over blocks comes back whole: "re" and "fs" give
    // "refs". Several names, as in "a,b", stay one string here, which writeBibliography splits at
    // the commas.
    const name = lines.flatMap(({ blocks }) => blocks.map(({ text }) => text)).join("");
    return { ...this.getModel(), bibDb: { name } } as BibliographyBlock;
  }

  /**
   * Other than for plain text, this may also put a definition of the command into
   * `options.headers`.
   */
  toLatex(block: BibliographyBlock, options: ConvertOptions, converter: LatexWriter): string {
    return options.textType === "plain"
      ? cslNodeTextRenderer.render(block.cslInfo?.nodes ?? [])
      : writeBibliography(block, options, converter);
  }

  toMathml = (): MathmlNode => ({ type: "mtext", value: "bibliography" });
}

class BibCiteSc extends CustomSymbolComponent {
  private readonly info = this.fillSymbolInfo<SymbolInfo>({
    type: "composite",
    names: ["\\cite"],
    symbol: "cite",
    insertInTextModeOnly: true,
  });

  getSymbol = (): string => "cite";
  getLatextName = (): string => "\\cite";
  getSymbolInfo = () => this.info;
  getViewComponent = () => BibCite;
  override getModelMeta = (): ModelMeta => ({ text: "\\cite", elements: {} });

  override getModel(info?: SymbolInfo): CiteBlock {
    // Empty `bibIds` are what CitationHandler.finishCitation takes as a citation that cites
    // nothing yet.
    const block: CiteBlock = {
      ...modelFactory.createComposite("\\cite"),
      cslInfo: { bibIds: [], nodes: [], bibDbName: citedSources.defaultListName },
    };
    return settingsOnMount.remember(block, info);
  }

  /**
   * Ignores what the command brings: the citation starts without ids.
   */
  toModel = (): CompositeBlock => this.getModel();

  toLatex({ cslInfo }: CiteBlock, { documents, textType }: ConvertOptions): string {
    const text = cslNodeTextRenderer.render(cslInfo?.nodes ?? []);
    if (textType === "plain") return text;
    if (!documents) return "\\cite{}";
    const keys = findCitationKeys(cslInfo, documents);
    // One that was pasted without its list keeps its words
    const isWithoutList = keys.length === 0 && textType === "latex-latex";
    // Keys "Lee84" and "Kim90" give `\cite{Lee84, Kim90}`. Without keys, text types other than
    // "latex-latex" get an empty `\cite{}`, even if the citation has a text.
    return isWithoutList && text ? escapeText(text) : `\\cite{${keys.join(", ")}}`;
  }

  toMathml = (): MathmlNode => ({ type: "mtext", value: "cite" });
}

function findCitationKeys(
  cslInfo: CiteBlock["cslInfo"],
  documents: readonly EditorModel[],
): readonly string[] {
  // The first document with a list of that name decides, even if that list has no items. Keys
  // follow the order of the list, not of `bibIds`: ids b, a with items a, b give the keys of a, b.
  // An id without an item is left out.
  const name = citedSources.getListName(cslInfo);
  const lists = documents.map((document) => citedSources.findList(document, name));
  const items = lists.find((list) => list)?.bibDb?.items ?? [];
  return items.filter(({ id }) => cslInfo?.bibIds?.includes(id)).map(writeCitationKey);
}

export const bibliographyDefinitions: readonly SymbolDefinition[] = [
  new BibCiteSc(),
  new BibBibliographySc(),
];
