/*
 * Draws a small accent above a value, preferring a drawing made from the font's glyph data and
 * falling back to a character from the accentGlyphs table. The command in the block's text is the
 * key to both. The box style sets height and distance from the value, and the shift class adjusts
 * the fallback character to the letter under it.
 */
import type { CSSProperties, ReactNode } from "react";
import { textMetrics } from "../../editor-view/lines/textMetrics.ts";
import { accentBoxStyle, accentDrawing } from "../../symbols/glyphs/accents.tsx";
import { accentGlyphs } from "./accentGlyphs.ts";
import { OverSymbol } from "./OverSymbol.tsx";
import "../elements.ts";

/** A small accent over a value: from the font's glyph data, or a character of the font. */
export class Accent extends OverSymbol {
  protected override readonly containerClassName = "over-symbol";

  protected override renderComponent(): ReactNode {
    const { text, elements } = this.props.data;
    const accent = accentGlyphs[text];
    // A nullish result means there is no drawing for this command and font, and the table's
    // character is shown instead.
    const drawing = accentDrawing(this.getFamily(), {
      command: text,
      fontSize: this.getMathFontSizePixel(),
      base: elements.value,
      fixedContextHandler: this.context.fixedContextHandler,
      notifyData: elements.value,
      drawingRef: this.drawing.ref,
    });
    return (
      <>
        <symbol key="symbol" className={accent?.className} style={this.getBoxStyle()}>
          {drawing ?? <inner className={this.getShiftClass()}>{accent?.glyph}</inner>}
        </symbol>
        {this.renderValue()}
      </>
    );
  }

  private getBoxStyle(): CSSProperties {
    const { text, elements } = this.props.data;
    const [low, other] = accentGlyphs[text]?.margins ?? [0, 0];
    // Letters are passed on only for a single line made up of blocks without a type: "a" and "b"
    // give "ab". Several lines, or any typed block among them, give an empty string.
    const blocks = elements.value?.lines.length === 1 ? elements.value.lines[0]?.blocks : undefined;
    const letters = blocks?.every(({ type }) => !type) ? blocks.map((block) => block.text) : [];
    // The font's style is spread last, so whatever it sets replaces the height and margin given
    // here.
    return {
      height: this.getRoundEmStr(text === "\\ring" ? 0.45 : 0.4),
      marginBottom: this.getRoundEmStr(this.isLow() ? low : other),
      ...accentBoxStyle(this.getFamily(), text, this.isLow(), false, letters.join("")),
    };
  }

  private getShiftClass(): string | undefined {
    const { data } = this.props;
    const letter = this.getOnlyText();
    if (!letter || !accentGlyphs[data.text]?.followsLetter) return undefined;
    // Bold on either the accent's block or the letter counts, and it is tested before the letter's
    // shape, so a bold letter never gets a sign class.
    const isBold = [data, letter].some(({ style }) => style?.mathType === "\\mathbf");
    if (isBold || /^\d$/.test(letter.text)) return "ignore-shift";
    if (textMetrics.isUpperLeftSign(letter.text)) return "left-sign";
    return textMetrics.isUpperRightSign(letter.text) ? "right-sign" : undefined;
  }
}
