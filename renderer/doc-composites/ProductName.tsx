/*
 * Defines a symbol that stands for a fixed name in text. The symbol class supplies the block to
 * insert and the exports to LaTeX and MathML, and a small view draws the name in the editor. All
 * of them read one constant, so the forms can't drift apart.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CompositeBlock } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { MathmlNode, SymbolInfo } from "../symbols/types.ts";

/**
 * It goes into LaTeX as it is, so a name with a character special to LaTeX, such as & or _, would
 * need escaping in toLatex.
 */
const name = "Tolvane";

/** The product's name, which is styled and deleted like one character. */
export class ProductNameSc extends CustomSymbolComponent {
  private readonly info = this.fillSymbolInfo<SymbolInfo>({
    type: "composite",
    names: ["\\tolvane"],
    symbol: name,
    insertInTextModeOnly: true,
  });

  getSymbol = (): string => name;
  getSymbolInfo = () => this.info;
  getViewComponent = () => ProductName;
  override getModel = (): CompositeBlock => modelFactory.createComposite("\\tolvane");
  toModel = () => this.getModel();
  toLatex = (): string => name;
  toMathml = (): MathmlNode => ({ type: "mtext", value: name });
}

class ProductName extends CompositeBlockView {
  protected override renderComponent(): ReactNode {
    return <span>{name}</span>;
  }
}
