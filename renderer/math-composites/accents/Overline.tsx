/*
 * Draws a straight line over a value, across its full width and at four tenths of the height of
 * its own box. The drawing depends on the measured size and font size alone, so no `changedData`
 * is passed.
 */
import type { ReactNode } from "react";
import { MeasuredSvg } from "../../symbols/glyphs/MeasuredSvg.tsx";
import { strokeWidthForFontSize } from "../../ui/dom/elementGeometry.ts";
import { OverSymbol } from "./OverSymbol.tsx";
import "../elements.ts";

export class Overline extends OverSymbol {
  protected override readonly containerClassName = "over-line-symbol";

  protected override renderComponent(): ReactNode {
    // The negative margin lets the value move up into the box. Height and margins add up to 0.02
    // em over low letters and to 0.2 em over others.
    const style = {
      height: this.getRoundEmStr(0.33),
      marginTop: this.getRoundEmStr(0.1),
      marginBottom: this.getRoundEmStr(this.isLow() ? -0.41 : -0.23),
    };
    return (
      <>
        <line-border key="line" style={style}>
          <MeasuredSvg
            ref={this.drawing.ref}
            fixedContextHandler={this.context.fixedContextHandler}
            renderSvg={(width, height, fontSize) => (
              <path
                d={`M0,${0.4 * height}H${width}`}
                stroke="currentColor"
                strokeWidth={strokeWidthForFontSize(fontSize)}
              />
            )}
          />
        </line-border>
        {this.renderValue()}
      </>
    );
  }
}
