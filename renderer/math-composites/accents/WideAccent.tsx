/*
 * Draws a hat or tilde that follows the width of its value. `WideAccent` holds the layout and asks
 * the font family for a drawing first; the subclasses supply the margins and a path for families
 * that have none. `renderAccent` runs once the size is measured, while `getLetterStyle` may narrow
 * the box beforehand, so the path is then computed for the narrowed width.
 */
import type { CSSProperties, ReactNode } from "react";
import { textMetrics } from "../../editor-view/lines/textMetrics.ts";
import {
  accentBoxStyle,
  familyDrawsWideAccents,
  wideAccentAttachment,
  wideAccentDrawing,
} from "../../symbols/glyphs/accents.tsx";
import { MeasuredSvg } from "../../symbols/glyphs/MeasuredSvg.tsx";
import { strokeWidthForFontSize } from "../../ui/dom/elementGeometry.ts";
import { OverSymbol } from "./OverSymbol.tsx";

/** A hat or a tilde as wide as its value. */
abstract class WideAccent extends OverSymbol {
  /** Between the accent's box and the value, in em: over low letters, and over others. */
  protected abstract readonly margins: readonly [low: number, other: number];
  /** For fonts that have none: a path in pixels. */
  protected abstract getPath(width: number, height: number, fontSize: number): string;

  protected override renderComponent(): ReactNode {
    const { data } = this.props;
    const family = this.getFamily();
    // Both margins are negative and pull the value up, further when its letters are low. The style
    // from `accentBoxStyle` is spread after this margin and replaces it where it sets one.
    const [low, other] = this.margins;
    return (
      <>
        <symbol
          key="symbol"
          style={{
            marginBottom: this.getRoundEmStr(this.isLow() ? low : other),
            ...accentBoxStyle(family, data.text, this.isLow(), true),
          }}
        >
          <MeasuredSvg
            ref={this.drawing.ref}
            fixedContextHandler={this.context.fixedContextHandler}
            changedData={{ family: family.id, data }}
            dimensionChangedInStyle
            style={this.getLetterStyle()}
            renderSvg={this.renderAccent}
          />
        </symbol>
        {this.renderValue()}
      </>
    );
  }

  /**
   * A field and not a method, so `MeasuredSvg` gets the same function at each render. It reads the
   * props when it draws and so works with the current block.
   */
  private readonly renderAccent = (width: number, height: number, fontSize: number): ReactNode => {
    const { elements, style, text } = this.props.data;
    const { value } = elements;
    const family = this.getFamily();
    return (
      wideAccentDrawing(family, text, width, height, fontSize, value, style?.mathType) ?? (
        <path
          d={this.getPath(width, height, fontSize)}
          fill="none"
          stroke="currentColor"
          strokeWidth={strokeWidthForFontSize(fontSize)}
          strokeLinejoin="bevel"
        />
      )
    );
  };

  /** Over the tall stroke of a single letter the accent is narrow and stands aside. */
  private getLetterStyle(): CSSProperties | undefined {
    const { elements, style } = this.props.data;
    const family = this.getFamily();
    const letter = this.getOnlyText()?.text;
    const isDrawn =
      familyDrawsWideAccents(family) ||
      wideAccentAttachment(family, elements.value, style?.mathType) !== undefined;
    // The narrow box is meant for the path of the subclass only. A family that draws the accent
    // itself, or has an attachment point for this value, keeps the normal box, as does a value
    // that is no plain text.
    if (!letter || isDrawn) return undefined;
    if (textMetrics.isUpperLeftSign(letter)) return narrowLeft;
    return textMetrics.isUpperRightSign(letter) ? narrowRight : undefined;
  }
}

/**
 * Both boxes are equally narrow and differ in the shift: slightly to the left, or clearly to the
 * right.
 */
const narrowLeft: CSSProperties = { width: "0.4em", transform: "translateX(-0.04em)" };
const narrowRight: CSSProperties = { width: "0.4em", transform: "translateX(0.2em)" };

export class WideHat extends WideAccent {
  protected override readonly containerClassName = "wide-hat-symbol";
  protected override readonly margins = [-0.34, -0.16] as const;

  /**
   * The hat rises by a third of its width until the box is full. At height 12 and font size 18 the
   * margin is 1 and the bottom 11: a width of 12 puts the tip at 7, a width of 30 at 1, and a
   * wider hat stays at 1 and gets flatter.
   */
  protected override getPath(width: number, height: number, fontSize: number): string {
    const margin = fontSize / 18;
    const bottom = height - margin;
    const top = Math.max(margin, bottom - width / 3);
    return `M0,${bottom}L${width / 2},${top}L${width},${bottom}`;
  }
}

export class WideTilde extends WideAccent {
  protected override readonly containerClassName = "wide-tilde-symbol";
  protected override readonly margins = [-0.27, -0.1] as const;

  protected override getPath(width: number, height: number, fontSize: number): string {
    const margin = fontSize / 18;
    // A quarter of the width, at most a third of the height, but at least a ninth of the font
    // size, so that the wave stays visible over narrow values. At width 40, height 12 and font
    // size 18 this is 4.
    const rise = Math.max(Math.min(width / 4, height / 3), fontSize / 9);
    // In a box too low for the wave the bottom moves down, so that the top keeps its margin. In
    // the example bottom is 11 and top 7.
    const bottom = Math.max(height - margin, rise + margin);
    const top = bottom - rise;
    // The first curve ends at half the width, three quarters of the rise below the top: 20,10 in
    // the example. The `S` command mirrors the control point before it, which makes the wave pass
    // through that point without a corner. It starts at the bottom left and ends at the top right.
    const ends = [
      `${width / 16},${top} ${width / 4},${top} ${width / 2},${top + 0.75 * rise}`,
      `${(15 * width) / 16},${top + rise / 2} ${width},${top}`,
    ];
    return `M0,${bottom}C${ends[0]}S${ends[1]}`;
  }
}
