/*
 * Defines the fields for page number, page count and section titles, as symbols that can be
 * inserted in text only. One class serves all five commands, and each instance is given its
 * command, its shown name and the view that draws it. Inserting and parsing both end in
 * `getModel`, and nothing is written to LaTeX.
 */
import { modelFactory } from "../model/modelFactory.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { ModelMeta, SymbolDefinition, SymbolInfo } from "../symbols/types.ts";
import { PageNumberField, type PageSectionBlock, PageSectionField } from "./PageFieldViews.tsx";

type View = typeof PageNumberField | typeof PageSectionField;

/** Stands in the header or the footer, and is filled in on every printed page. */
class PageFieldSc extends CustomSymbolComponent {
  private readonly info: SymbolInfo;
  private readonly view: View;

  constructor(command: string, symbol: string, view: View) {
    super();
    this.view = view;
    this.info = this.fillSymbolInfo({
      type: "composite",
      names: [command],
      symbol,
      insertInTextModeOnly: true,
    });
  }

  /**
   * The cast holds because the constructor passes exactly one name.
   */
  private getCommand = (): string => this.info.names[0] as string;
  getSymbol = (): string => this.info.symbol as string;
  getSymbolInfo = () => this.info;
  getViewComponent = () => this.view;
  override getModelMeta = (): ModelMeta => ({ text: this.getCommand(), elements: {} });

  override getModel(): PageSectionBlock {
    const block = modelFactory.createComposite(this.getCommand());
    // Section fields start with `isolateStyle` on, whatever their level, because the test looks at
    // the beginning of the command. The number and the count are left without the flag.
    return this.getCommand().startsWith("\\page-section")
      ? { ...block, isolateStyle: true }
      : block;
  }

  toModel = () => this.getModel();
  toLatex = (): string => "";
}

export const pageFieldDefinitions: readonly SymbolDefinition[] = [
  new PageFieldSc("\\page-number", "Page Number", PageNumberField),
  new PageFieldSc("\\page-count", "Page Count", PageNumberField),
  new PageFieldSc("\\page-section-level-1", "Section Level 1", PageSectionField),
  new PageFieldSc("\\page-section-level-2", "Section Level 2", PageSectionField),
  new PageFieldSc("\\page-section-level-3", "Section Level 3", PageSectionField),
];
