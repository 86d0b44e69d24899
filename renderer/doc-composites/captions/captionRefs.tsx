/*
 * Defines the three symbols that refer to an image, table or diagram caption. They share one class
 * and differ in command, view and the words shown in or searched by the symbol list. The chosen
 * caption's id travels in the symbol info and is stored in the new block, from which the view and
 * the LaTeX writer can work.
 */
import { latexReferences } from "../../conversion/writing/latexReferences.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type { SymbolDefinition, SymbolInfo } from "../../symbols/types.ts";
import { DiagramCaptionRef, ImageCaptionRef, TableCaptionRef } from "./CaptionRef.tsx";

type CaptionRefView = typeof ImageCaptionRef | typeof TableCaptionRef | typeof DiagramCaptionRef;

/** A reference to the caption of another block: it shows that caption's word and number. */
class CaptionRefSc extends CustomSymbolComponent {
  private readonly command: string;
  private readonly view: CaptionRefView;
  /**
   * Built once in the constructor, so that each call of getSymbolInfo returns the same object.
   */
  private readonly info: SymbolInfo;

  constructor(
    command: string,
    view: CaptionRefView,
    description: string,
    sample: string,
    /** What else authors call it, whose search should find it. */
    words = "",
  ) {
    super();
    this.command = command;
    this.view = view;
    // Calls a method of the base class, so it has to come after super().
    this.info = this.fillSymbolInfo({
      type: "composite",
      names: [command],
      symbol: "ref",
      insertInTextModeOnly: true,
      noFocusOnCloseAutoComplete: true,
      description,
      searchText: `${command} ${description} ${words}`,
      // A fixed sample for the list, not the number of a real caption.
      renderSymbol: () => <span>{sample}</span>,
    });
  }

  getSymbol = (): string => "ref";
  getSymbolInfo = () => this.info;
  getViewComponent = () => this.view;
  /**
   * No elements: the block holds no text of its own to edit, only the id of its target.
   */
  override getModelMeta = (): ModelMeta => ({ text: this.command, elements: {} });

  /**
   * The id comes from whoever inserts the symbol. Without an info, refTagId is undefined and the
   * block points to no caption yet.
   */
  override getModel(info?: SymbolInfo): CompositeBlock {
    return { ...modelFactory.createComposite(this.command), refTagId: info?.tagId };
  }

  toLatex = latexReferences.toCaption;
}

/**
 * "figure" is given to both images and diagrams, so a search for that word can find either.
 */
export const captionRefDefinitions: readonly SymbolDefinition[] = [
  new CaptionRefSc(
    "\\image-caption-ref",
    ImageCaptionRef,
    "Reference to Image Caption",
    "Image 1",
    "figure",
  ),
  new CaptionRefSc("\\table-caption-ref", TableCaptionRef, "Reference to Table Caption", "Table 1"),
  new CaptionRefSc(
    "\\diagram-caption-ref",
    DiagramCaptionRef,
    "Reference to Diagram/Drawing Caption",
    "Drawing 1",
    "figure",
  ),
];
