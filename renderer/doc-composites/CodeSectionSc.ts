/*
 * Ties the code section command to its view, its symbol entry and the block it inserts, which is
 * built with one editor named rawCode.
 */
import type { CompositeBlock } from "../model/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { CodeSection } from "./CodeSection.tsx";

/** Program code in a document. It has no form in LaTeX. */
export class CodeSectionSc extends CustomSymbolComponent {
  readonly isHeavy = true;
  getViewComponent = () => CodeSection;
  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: ["\\code-section"],
      symbol: "Code Section",
      insertInTextModeOnly: true,
    });

  /**
   * Both getModel and toModel end here, so a block has the same structure whichever of them
   * creates it.
   */
  override getModel = (): CompositeBlock =>
    this.getModelFromStructure({ rawCode: "editor" }, "\\code-section");
  toModel = (): CompositeBlock => this.getModel();
  toLatex = (): string => "";
}
