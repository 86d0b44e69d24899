/*
 * Defines the big operators listed in `bigOperators` on top of the integral definition, from which
 * they take the model and the LaTeX and MathML conversions. What differs is the view, the list
 * entry and the icon, which has its squares over and under the sign.
 */
import type { ReactNode } from "react";
import type { SymbolInfo } from "../../symbols/types.ts";
import { SmallSquare } from "../paletteSquares.tsx";
import { IntegralLikeSc } from "./IntegralLikeSc.tsx";
import { bigOperators } from "./limitOperators.ts";
import { SummationLike } from "./SummationLike.tsx";

class SummationLikeSc extends IntegralLikeSc {
  override getViewComponent(): typeof SummationLike {
    return SummationLike;
  }

  override getSymbolInfo(): SymbolInfo {
    // An entry marked `isExpanded` passes that on; the others get `hasExpanded` instead, never
    // both.
    const { description, filterTag, isExpanded } = bigOperators[this.command] ?? {};
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.command, this.getSymbol()],
      symbol: this.getSymbol(),
      description,
      filterTag,
      height: 35,
      ...(isExpanded ? { isExpanded } : { hasExpanded: true }),
      renderSymbol: (expanded) => this.renderIcon(expanded),
    });
  }

  protected override renderIcon(isExpanded: boolean | undefined): ReactNode {
    return (
      <span className="icon-sum-symbol">
        <SmallSquare isHidden={!isExpanded} />
        <span>{this.getSymbol()}</span>
        <SmallSquare isHidden={!isExpanded} />
      </span>
    );
  }
}

export const bigOperatorDefinitions = Object.keys(bigOperators).map(
  (command) => new SummationLikeSc(command),
);
