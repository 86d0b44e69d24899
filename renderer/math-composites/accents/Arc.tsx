/*
 * Draws an arc over or under a value, at the size measured for it. Both classes share `renderArc`
 * and differ in the order of value and symbol and in the margin that sets their distance. A width
 * change in the value reaches the svg through the `drawing` ref kept by `OverSymbol`, so each arc
 * has to hand that ref on.
 */
import type { ReactNode } from "react";
import { arcPathBuilder } from "../../symbols/glyphs/arcPathBuilder.ts";
import { arcChangeKey, arcDrawing, constructionBoxStyle } from "../../symbols/glyphs/arcs.tsx";
import { MeasuredSvg } from "../../symbols/glyphs/MeasuredSvg.tsx";
import { OverSymbol } from "./OverSymbol.tsx";

/** An arc from end to end of the value. */
export class OverArc extends OverSymbol {
  protected override readonly containerClassName: string = "over-arc-symbol";

  /**
   * Width, height and font size are known only inside `renderSvg`, so the choice is made there:
   * the family's own arc if `arcDrawing` returns one, else a path from `arcPathBuilder`.
   */
  protected renderArc(isUnder: boolean): ReactNode {
    const family = this.getFamily();
    return (
      <MeasuredSvg
        ref={this.drawing.ref}
        fixedContextHandler={this.context.fixedContextHandler}
        changedData={arcChangeKey(family)}
        style={constructionBoxStyle(family, "arc")}
        renderSvg={(width, height, fontSize) => {
          const drawing = arcDrawing(family, width, height, fontSize, isUnder);
          if (drawing) return drawing;
          const { thinAtEnd } = family.arcs;
          const arc = arcPathBuilder.getPathInfo(width, height, fontSize, isUnder, thinAtEnd);
          return (
            <path
              d={arc.path}
              fill={arc.fill ?? "currentColor"}
              stroke="currentColor"
              strokeWidth={`${arc.strokeWidth}em`}
            />
          );
        }}
      />
    );
  }

  protected override renderComponent(): ReactNode {
    // Negative, so the value moves up towards the arc. A family's own 0 is kept, since only a
    // missing margin falls back.
    const marginBottom = this.getRoundEmStr(this.getFamily().arcs.overMarginEm ?? -0.15);
    return (
      <>
        <symbol key="symbol" style={{ marginBottom }}>
          {this.renderArc(false)}
        </symbol>
        {this.renderValue({ stripUp: true })}
      </>
    );
  }
}

export class UnderArc extends OverArc {
  protected override readonly containerClassName = "under-arc-symbol";

  protected override getClassName(): string {
    return `${this.containerClassName} ig-ex-br`;
  }

  protected override renderComponent(): ReactNode {
    // `hasDescender` is also true for a value that isn't plain text, so a fraction gets
    // `otherUnderMarginEm`.
    const { otherUnderMarginEm = 0, smallUnderMarginEm = 0 } = this.getFamily().arcs;
    const marginTop = this.getRoundEmStr(
      this.hasDescender() ? otherUnderMarginEm : smallUnderMarginEm,
    );
    return (
      <>
        {this.renderValue()}
        <symbol key="symbol" style={{ marginTop }}>
          {this.renderArc(true)}
        </symbol>
      </>
    );
  }
}
