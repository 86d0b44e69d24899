/*
 * Describes the long division composite to the symbol registry: its palette entry, the elements
 * its model declares, the component that draws it and its two export writers. The work itself is
 * done elsewhere, and this class only ties the pieces together under one command name.
 */
import type { ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type { SymbolInfo } from "../../symbols/types.ts";
import { LongDivision } from "./LongDivision.tsx";
import { LongDivisionLayoutIcon } from "./LongDivisionLayoutIcon.tsx";
import { longDivisionToLatex } from "./longDivisionLatex.ts";
import { longDivisionToMathml } from "./longDivisionMathml.ts";

/** A division with the lines of its calculation. */
export class LongDivisionSc extends CustomSymbolComponent {
  private readonly info = this.fillSymbolInfo<SymbolInfo>({
    type: "composite",
    names: ["\\longdivision"],
    symbol: "longdivision",
    description: "Long Division Layout",
    height: 40,
    renderSymbol: () => (
      <span className="division-palette-icon">
        <LongDivisionLayoutIcon layout="left-top" />
      </span>
    ),
  });

  getLatextName = (): string => "\\longdivision";
  getSymbol = (): string => "longdivision";
  getSymbolInfo = () => this.info;
  getViewComponent = () => LongDivision;
  /**
   * The key "divident" has to keep this spelling, because the drawn layouts and both writers look
   * the element up under it. The working lines continue the pattern r_0, r_1, whose numbers decide
   * which lines get a rule.
   */
  override getModelMeta = (): ModelMeta => ({
    text: "\\longdivision",
    keyInsertOnSelection: "divident",
    keyInsertCursor: "quotient",
    elements: {
      quotient: { onRemove: "all" },
      divisor: { onRemove: "all" },
      divident: { onRemove: "all" },
      r_0: { onRemove: "only" },
      r_1: { onRemove: "only" },
    },
  });

  /** LaTeX has no such command; one that is typed gives an empty division. */
  toModel = () => this.getModel();
  toLatex = longDivisionToLatex;
  toMathml = longDivisionToMathml;
}
