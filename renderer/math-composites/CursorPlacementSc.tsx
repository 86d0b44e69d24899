/*
 * Puts a marker into the content that can be seen in the editor but leaves nothing in LaTeX. The
 * symbol and the view share one drawing, the marker constant at the end of the module, and the
 * block holds no elements, so the command alone is its whole content.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CompositeBlock, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import "./cursorPlacement.css";

const command = "\\cursor-placement";

/** Marks in a template where the caret goes when it is inserted. */
export class CursorPlacementSc extends CustomSymbolComponent {
  getViewComponent = () => CursorPlacement;
  override getModelMeta = (): ModelMeta => ({ text: command, elements: {} });

  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: [command],
      symbol: "cursor-placement",
      // Wrapped in a function because marker is declared further down: reading it while the module
      // is still loading would throw.
      renderSymbol: () => marker,
    });

  toModel = (): CompositeBlock => modelFactory.createComposite(command);
  /**
   * An empty string, so LaTeX made from a template doesn't show where the marker stood.
   */
  toLatex = (): string => "";
}

class CursorPlacement extends CompositeBlockView {
  protected override readonly containerClassName = "cursor-placement-symbol";

  protected override renderComponent(): ReactNode {
    return marker;
  }
}

const marker = (
  <span className="cursor-placement-marker">
    <svg viewBox="0 0 256 512" fill="none" stroke="grey" strokeWidth="40" aria-hidden="true">
      <path d="M40 60Q128 60 128 130V382Q128 452 40 452M216 60Q128 60 128 130M216 452Q128 452 128 382M80 256H176" />
    </svg>
  </span>
);
