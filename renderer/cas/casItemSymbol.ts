import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { ModelMeta, SymbolInfo } from "../symbols/types.ts";
import { CasItemView } from "./CasItemView.tsx";

/** A row of a worksheet: an expression and what is computed with it. Other formats don't have it. */
class CasItemSymbol extends CustomSymbolComponent {
  private readonly info = this.fillSymbolInfo<SymbolInfo>({
    type: "composite",
    names: ["\\tvi-cas-item"],
    symbol: "",
    displayName: "CAS Worksheet Row",
    description: "Worksheet row: an expression and what is computed with it",
    insertInTextModeOnly: true,
  });

  getLatextName = (): string => "\\tvi-cas-item";
  getSymbol = (): string => "";
  getSymbolInfo = () => this.info;
  getViewComponent = () => CasItemView;
  override getModelMeta = (): ModelMeta => ({
    text: "\\tvi-cas-item",
    elements: { value: { onRemove: "not" } },
  });
  toModel = () => this.getModel();
  toLatex = (): string => "";
}

export const casItemSymbol = new CasItemSymbol();
