/*
 * Defines the symbols behind a table of contents: the list itself, the mark for a text that it
 * should contain, and the parts that its entries are made of. Each definition ties a command to
 * its view, its model and its LaTeX form. A list that is made for a known document is built at
 * once, and its id is left for the view, which checks the entries again after mounting. The parts
 * share one class and differ by the command and the view given to the constructor.
 */
import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlNode,
  SymbolDefinition,
  SymbolInfo,
} from "../../symbols/types.ts";
import { TableOfContent } from "./TableOfContent.tsx";
import { tocBuilder } from "./tocBuilder.ts";
import {
  PrefixBlockView,
  TableOfContentItem,
  TocPageNumber,
  TocUnderlinePlaceholder,
} from "./tocParts.tsx";
import type { PrefixBlock, TableOfContentBlock } from "./tocRecords.ts";

class TableOfContentSc extends CustomSymbolComponent {
  private readonly info = this.fillSymbolInfo<SymbolInfo>({
    type: "composite",
    names: ["\\table-of-content", "\\tableofcontents"],
    symbol: "Table Of Content",
    description: "Table of contents: the headings and captions",
    insertInTextModeOnly: true,
    renderSymbol: () => <span>Table of Content</span>,
  });

  getSymbol = (): string => "Table Of Content";
  getSymbolInfo = () => this.info;
  getViewComponent = () => TableOfContent;
  override getModelMeta = (): ModelMeta => ({ text: "\\table-of-content", elements: {} });

  /** Lists the headings at once when it is told where the document is. */
  override getModel(info?: SymbolInfo): TableOfContentBlock {
    // The list inside gets an id of its own, apart from that of the block. It stays empty if no
    // document is given.
    const block = {
      ...modelFactory.createComposite("\\table-of-content"),
      tableOfContent: { id: idGenerator.nextId(), lines: [] },
    };
    if (!info?.document) return block;
    // Read and cleared by the view's componentDidMount, which has to recognise this block by its
    // id.
    TableOfContent.newListId = block.id;
    return tocBuilder.build(block, info.document, {}, "default");
  }

  /**
   * Passes no document, so a list that comes from text starts empty and leaves newListId alone.
   */
  toModel = (): TableOfContentBlock => this.getModel();
  toLatex = ({ tocSettings = {} }: TableOfContentBlock, { textType }: ConvertOptions): string => {
    if (textType !== "latex-latex") return "Table of Content";
    // Sections count as wanted when nothing is set, the captions don't. With imageCaption alone
    // the result is \tableofcontents and \listoffigures; images and drawings share the list of
    // figures, which is written once even if both are on. With showSection false and no captions
    // the result is empty.
    const { drawingCaption, imageCaption, showSection = true, tableCaption } = tocSettings;
    const lists = [
      ...(showSection ? ["\\tableofcontents "] : []),
      // LaTeX has a list of its own for each
      ...(imageCaption || drawingCaption ? ["\\listoffigures "] : []),
      ...(tableCaption ? ["\\listoftables "] : []),
    ];
    return lists.join("\n");
  };
}

/** A place in the text that the user wants to have listed. */
class TableOfContentItemSc extends CustomSymbolComponent {
  private readonly info = this.fillSymbolInfo<SymbolInfo>({
    type: "composite",
    names: ["\\table-of-content-item"],
    symbol: "",
    description: "Text that the table of contents lists",
    insertInTextModeOnly: true,
  });

  getSymbol = (): string => "";
  getSymbolInfo = () => this.info;
  getViewComponent = () => TableOfContentItem;
  override getModelMeta = (): ModelMeta => ({
    text: "\\table-of-content-item",
    keyInsertOnSelection: "value",
    elements: { value: { onRemove: "all" } },
  });
  toModel = () => null;
  /** LaTeX has no such mark, but the text belongs to the document. */
  toLatex = ({ elements }: CompositeBlock, options: ConvertOptions, writer: LatexWriter): string =>
    writer.toLatexFromEditor(elements.value, options);
  toMathml = (): MathmlNode => ({ type: "empty" });
}

type PartView = typeof PrefixBlockView | typeof TocPageNumber | typeof TocUnderlinePlaceholder;

/** What an entry consists of besides its text. Nobody inserts it. */
class TocPartSc extends CustomSymbolComponent {
  private readonly command: string;
  private readonly view: PartView;

  constructor(command: string, view: PartView) {
    super();
    this.command = command;
    this.view = view;
  }

  getSymbol = (): string => "";
  /**
   * Made on each call and not kept in a field as in the classes above: a field would be filled
   * right after super(), before the constructor has set the command.
   */
  getSymbolInfo = (): SymbolInfo => ({
    type: "composite",
    names: [this.command],
    symbol: "",
    searchText: "",
    insertInTextModeOnly: true,
    isHidden: true,
  });
  getViewComponent = () => this.view;
  override getModelMeta = (): ModelMeta => ({ text: this.command, elements: {} });
  toModel = () => null;
  toLatex = (block: CompositeBlock, { textType }: ConvertOptions): string => {
    // The prefix is text of its entry and is kept for each kind of output. The leader and the page
    // number give nothing in a LaTeX document and their bare command elsewhere.
    if (this.command === "\\prefix-block") return (block as PrefixBlock).prefixText ?? "";
    return textType === "latex-latex" ? "" : this.command;
  };
  toMathml = (): MathmlNode => ({ type: "empty" });
}

/**
 * The two system commands must match the strings that getShownLines in TableOfContent.tsx writes
 * into its blocks.
 */
export const tableOfContentsDefinitions: readonly SymbolDefinition[] = [
  new TableOfContentSc(),
  new TableOfContentItemSc(),
  new TocPartSc("\\prefix-block", PrefixBlockView),
  new TocPartSc("\\system-toc-underline-placeholder", TocUnderlinePlaceholder),
  new TocPartSc("\\system-toc-page-number", TocPageNumber),
];
