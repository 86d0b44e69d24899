/*
 * Draws word operators on top of the integral view: the word comes from `limitNames`, with an
 * optional rule or arrow. Without an explicit choice, limits stand over and under the word in
 * display mode and beside it inline. For limits beside it, the word is measured on a canvas that
 * the module shares.
 */
import type { ReactNode } from "react";
import type { MathFontFamilyRecord } from "../../model/fonts/mathFontRecord.ts";
import { mathFontTables } from "../../model/fonts/mathFontTables.ts";
import { smallRatio } from "../ElementArea.tsx";
import { IntegralLike } from "./IntegralLike.tsx";
import { limitNames } from "./limitNames.ts";
import type { LimitMargins } from "./limitOffsetTables.ts";
import "./names.css";

/** A word with limits; displayed, they stand over and under it. */
export class LimLike extends IntegralLike {
  protected override readonly containerClassName = "lim-like-symbol";

  private getName() {
    return limitNames[this.props.data.text];
  }
  protected override getSymbol(): string {
    return this.getName()?.label ?? "";
  }
  /**
   * An arrow takes precedence over a rule.
   */
  protected override getSymbolClassName(): string | undefined {
    return this.getName()?.arrow ? "on-arrow" : this.getName()?.rule;
  }
  /** The long forms are as wide as the word. */
  protected override renderBelowSign(): ReactNode {
    const { arrow } = this.getName() ?? {};
    return arrow && <span className="arrow">{arrow === "→" ? "⟶" : "⟵"}</span>;
  }
  override isLimitKind(): boolean {
    return this.props.data.isLimitKind ?? !this.isInlineMode();
  }

  protected override getLimitMargins(family: MathFontFamilyRecord): LimitMargins {
    const { namedLimit } = family;
    const command = this.props.data.text;
    // `renderLimit` divides by `smallRatio` again, so these numbers are in em of the limit itself:
    // -0.35 arrives there as -0.35em.
    if (this.isLimitKind()) {
      const upper = command === "\\varlimsup" ? 0 : -0.35;
      return { upper: upper * smallRatio, lower: -0.18 * smallRatio, upperLeft: 0, lowerLeft: 0 };
    }
    // Both limits begin where the word ends, as a word has no slant to follow.
    const left = measureWidthEm(
      this.getSymbol(),
      mathFontTables.mathFontFamilyFromKey("raw", this.context.baseMathModeFontFamily),
    );
    return {
      upper: (namedLimit?.sideUpperEm ?? -0.6) * smallRatio,
      lower: (namedLimit?.sideLowerEm ?? -0.63) * smallRatio,
      upperLeft: left,
      lowerLeft: left,
    };
  }
}

let canvas: CanvasRenderingContext2D | null | undefined;

/** Measured anew each time: the font may have come meanwhile. */
function measureWidthEm(text: string, fontFamily: string): number {
  // Created at the first call and kept. A failed attempt leaves null, which `??=` tries again next
  // time.
  canvas ??= document.createElement("canvas").getContext("2d");
  if (!canvas) return 0;
  // Measuring at 100px makes the result easy to turn into em: 145px is 1.45em.
  canvas.font = `100px ${fontFamily}`;
  return canvas.measureText(text).width / 100;
}
