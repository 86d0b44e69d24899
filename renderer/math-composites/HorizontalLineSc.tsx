/*
 * Defines the \horizontal-line command together with its view. The symbol class describes the
 * palette entry and makes a composite that has no elements to edit, and the view draws that
 * composite as nested spans shaped by the imported style sheet.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CompositeBlock, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import "./horizontalLine.css";

/** A rule across the page, in a line of its own. */
export class HorizontalLineSc extends CustomSymbolComponent {
  /**
   * The view class is declared further down and is looked up only when this is called, after the
   * module has been evaluated.
   */
  getViewComponent = () => HorizontalLine;
  override getModelMeta = (): ModelMeta => ({ text: "\\horizontal-line", elements: {} });

  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: ["\\horizontal-line"],
      symbol: "Horizontal Line",
      insertInTextModeOnly: true,
    });

  toModel = (): CompositeBlock => modelFactory.createComposite("\\horizontal-line");
  /**
   * Nothing is written for the rule, so a document turned into LaTeX loses it.
   */
  toLatex = (): string => "";
}

class HorizontalLine extends CompositeBlockView {
  protected override readonly containerClassName = "horizontal-line-symbol";
  protected override readonly showSelectedEvenNotDescendant = true;

  override isInlineMode(): boolean {
    return false;
  }

  protected override renderComponent(): ReactNode {
    return (
      <span className="rule">
        <span />
      </span>
    );
  }
}
