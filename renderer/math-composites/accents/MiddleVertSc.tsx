/*
 * Defines the `\middle|` command: its palette entry, an empty block as its model, and its LaTeX
 * and MathML. The bar has no elements, so `toModel` ignores what it is given and returns a fresh
 * block.
 */
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type { MathmlNode, SymbolInfo } from "../../symbols/types.ts";
import { MiddleVert, type MiddleVertBlock } from "./MiddleVert.tsx";

export class MiddleVertSc extends CustomSymbolComponent {
  getLatextName = (): string => "\\middle|";
  getSymbol = (): string => "middle|";
  getViewComponent = () => MiddleVert;
  override getModel = (): CompositeBlock => modelFactory.createComposite("\\middle|");
  toModel = (): CompositeBlock => this.getModel();

  getSymbolInfo(): SymbolInfo {
    return this.fillSymbolInfo({
      type: "composite",
      names: ["\\middle|"],
      symbol: "middle|",
      description: "Vertical Bar with Height extended by surrounding brackets",
      renderSymbol: () => (
        <span style={{ fontFamily: "Asana-Math, Asana", fontSize: "1.2em" }}>|</span>
      ),
    });
  }

  /**
   * `MiddleVert` sets the flag when its height is set or cleared. A block without the flag counts
   * as stretched and gives `\middle|`.
   */
  toLatex = ({ ___normal: isNormal }: MiddleVertBlock): string => (isNormal ? " | " : "\\middle| ");
  toMathml = (): MathmlNode => ({ type: "mo", value: "|", fence: true });
}
