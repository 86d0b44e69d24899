/*
 * Draws one or two lines under a value. The line box is sized in `getLineStyle` and the path is
 * drawn inside it from the top edge down, so both have to agree on the distance between the two
 * lines.
 */
import type { CSSProperties, ReactNode } from "react";
import { MeasuredSvg } from "../../symbols/glyphs/MeasuredSvg.tsx";
import { strokeWidthForFontSize } from "../../ui/dom/elementGeometry.ts";
import { OverSymbol } from "./OverSymbol.tsx";
import "../elements.ts";

/** One line or two under a value. */
export class Underline extends OverSymbol {
  protected override readonly containerClassName = "under-line-symbol";

  /**
   * Replaces the check of the bracket setting in `OverSymbol`: the class `ig-ex-br` is set here
   * whatever the document wants.
   */
  protected override getClassName(): string {
    return `${this.containerClassName} ig-ex-br`;
  }

  private isDouble = (): boolean => this.props.data.text === "\\underline-double";

  protected override renderComponent(): ReactNode {
    return (
      <>
        {this.renderValue()}
        <line-border key="line" style={this.getLineStyle()}>
          <MeasuredSvg
            ref={this.drawing.ref}
            fixedContextHandler={this.context.fixedContextHandler}
            renderSvg={(width, _height, fontSize) => {
              // Rounded down, while `getLineStyle` rounds to the nearest. For the same font size
              // the second line thus never lies lower than the room kept for it: at 18 it is 3
              // against 4.
              const gap = Math.floor(fontSize / 5);
              return (
                <path
                  d={`M0,0H${width}${this.isDouble() ? `M0,${gap}H${width}` : ""}`}
                  fill="none"
                  stroke="currentColor"
                  strokeWidth={strokeWidthForFontSize(fontSize)}
                />
              );
            }}
          />
        </line-border>
      </>
    );
  }

  /** In pixels, so that the lines stay sharp. They stand closer where no letter reaches down. */
  private getLineStyle(): CSSProperties {
    // At a size of 24 with a descender, two lines have a gap of 5 and an offset of 4, and 9 / 3.6
    // is rounded to 3 for `taken`. A single line has no gap, and `taken` is 2.
    const size = this.getMathFontSizePixel();
    const thickness = strokeWidthForFontSize(size);
    const gap = this.isDouble() ? Math.round(size / 5) : 0;
    const offset = this.hasDescender() ? Math.round(size / 6) : 0;
    const taken = Math.round(this.isDouble() ? (offset + gap) / 3.6 : offset / 2);
    // With no offset the bottom margin cancels the thickness, so a single line adds nothing to the
    // height and a double one adds just its gap.
    return {
      height: thickness + gap,
      marginTop: offset,
      marginBottom: offset ? thickness - taken : -thickness,
    };
  }
}
