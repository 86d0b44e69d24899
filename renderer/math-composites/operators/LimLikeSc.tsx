/*
 * Defines the word operators by adapting the integral definition, whose LaTeX conversion they
 * keep. Their words, arrows and rules come from `limitNames`, keyed by command. New blocks start
 * with the lower limit alone, and `signToMathml` builds the base that the inherited `toMathml`
 * wraps in limits.
 */
import type { ReactNode } from "react";
import type { CompositeBlock } from "../../model/records/types.ts";
import type { MathmlNode, SymbolInfo } from "../../symbols/types.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { SmallSquare } from "../paletteSquares.tsx";
import { IntegralLikeSc } from "./IntegralLikeSc.tsx";
import { LimLike } from "./LimLike.tsx";
import { limitNames } from "./limitNames.ts";

class LimLikeSc extends IntegralLikeSc {
  readonly isOperatorName = true;

  override getSymbol(): string {
    return limitNames[this.command]?.symbol ?? "";
  }
  override getViewComponent(): typeof LimLike {
    return LimLike;
  }

  override getSymbolInfo(): SymbolInfo {
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.command],
      symbol: this.getSymbol(),
      height: 30,
      // The square for the lower limit is shown in every case, so the expanded state is ignored.
      renderSymbol: () => this.renderIcon(true),
    });
  }

  protected override renderIcon(isExpanded: boolean | undefined): ReactNode {
    const { arrow, label, rule } = limitNames[this.command] ?? {};
    // A "sup" rule is drawn above the word, and another rule below it; without a rule there is no
    // border class.
    const border = rule && (rule === "sup" ? "border-top" : "border-bottom");
    return (
      <span className="icon-lim">
        <span className={classNames("align-center", border)}>{label}</span>
        {arrow}
        <SmallSquare className="square-up" isHidden={!isExpanded} />
      </span>
    );
  }

  /** With the lower limit alone. */
  override getModel(): CompositeBlock {
    const block = super.getModel() as CompositeBlock;
    // Only the upper limit is taken out, on a copy, so the block from the base class isn't
    // changed.
    const { from: _from, ...elements } = block.elements;
    return { ...block, elements };
  }

  protected override signToMathml(hasLimits: boolean): MathmlNode {
    const { arrow, rule } = limitNames[this.command] ?? {};
    // A plain word gets `movablelimit` and no `largeop` when it has limits; without limits the
    // base class decides.
    if (!rule && !arrow) {
      const word: MathmlNode = { type: "mo", value: this.getSymbol(), movablelimit: true };
      return hasLimits ? word : super.signToMathml(hasLimits);
    }
    const base: MathmlNode = { type: "mo", value: "lim", largeop: true };
    // The mark becomes part of the base, with or without limits. Only "sup" puts a bar over "lim";
    // otherwise the arrow goes under it, or "_" when there is none.
    return rule !== "sup"
      ? {
          type: "munder",
          accentunder: true,
          base,
          underscript: { type: "mo", value: arrow ?? "_" },
        }
      : { type: "mover", accent: true, base, overscript: { type: "mo", value: "¯" } };
  }
}

export const limitDefinitions = Object.keys(limitNames).map((command) => new LimLikeSc(command));
