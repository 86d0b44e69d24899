/*
 * Draws a value with a line over it, the line being composed from one repeated rule glyph. The
 * base class supplies the drawing ref, the test for a low value and the rendering of the value
 * itself.
 */
import type { ReactNode } from "react";
import { HorizontalComposedSymbol } from "../symbols/glyphs/HorizontalComposedSymbol.tsx";
import { OverSymbol } from "./OverSymbol.tsx";
import "./elements.ts";

/** A piece of a rule in the fonts' glyph slots. */
const rule = "\u23e8";

export class Overline extends OverSymbol {
  protected override readonly containerClassName = "over-line-symbol";

  /**
   * The bottom margin is negative so that the line's box overlaps the value after it. A low value
   * takes -0.48em instead of -0.23em, which brings the line closer.
   */
  protected override renderComponent(): ReactNode {
    const { baseMathModeFontFamily, fixedContextHandler } = this.context;
    return (
      <>
        <line-border
          key="line"
          style={{
            height: this.getRoundEmStr(0.33),
            marginTop: this.getRoundEmStr(0.1),
            marginBottom: this.getRoundEmStr(this.isLow() ? -0.48 : -0.23),
          }}
        >
          <HorizontalComposedSymbol
            ref={this.drawing.ref}
            fixedContextHandler={fixedContextHandler}
            baseMathModeFontFamily={baseMathModeFontFamily}
            repeatChar={rule}
          />
        </line-border>
        {this.renderValue()}
      </>
    );
  }
}
