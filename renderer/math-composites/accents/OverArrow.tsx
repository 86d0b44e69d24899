/*
 * Draws an arrow or harpoon over a value, as long as the value is wide. The command picks an entry
 * of `arrowAccents`; its character is tried first in the construction of the font family, and its
 * path is used when the family gives none. The family and the value are passed as `changedData`,
 * since the drawing depends on both.
 */
import type { CSSProperties, ReactNode } from "react";
import { graphemeText } from "../../model/records/graphemeText.ts";
import {
  accentArrowConstruction,
  arrowAccentBoxStyle,
} from "../../symbols/glyphs/accentArrows.tsx";
import { constructionBoxStyle } from "../../symbols/glyphs/arcs.tsx";
import { MeasuredSvg } from "../../symbols/glyphs/MeasuredSvg.tsx";
import { OverSymbol } from "./OverSymbol.tsx";
import "../elements.ts";
import { type ArrowAccent, arrowAccentPath, arrowAccents } from "./arrowAccentPath.ts";

/** An arrow or a harpoon as long as the value under it. */
export class OverArrow extends OverSymbol {
  protected override readonly containerClassName = "over-arrow-symbol";

  protected override renderComponent(): ReactNode {
    const { data } = this.props;
    const family = this.getFamily();
    // The command must be a key of `arrowAccents`, since the margins and the character are read
    // from the entry unchecked.
    const arrow = arrowAccents[data.text] as ArrowAccent;
    return (
      <>
        <arrow-symbol key="arrow" style={this.getArrowStyle(arrow)}>
          <MeasuredSvg
            ref={this.drawing.ref}
            fixedContextHandler={this.context.fixedContextHandler}
            changedData={{ family: family.id, value: data.elements.value }}
            style={constructionBoxStyle(family, "arrow")}
            renderSvg={(width, height, fontSize) => {
              // Over a short value the arrow is drawn at nine tenths, 18 for a font size of 20.
              // The construction gets the full font size as well.
              const size = this.isShort() ? 0.9 * fontSize : fontSize;
              return (
                accentArrowConstruction(family, arrow.char, width, height, size, fontSize) ?? (
                  <path d={arrowAccentPath(arrow, width, size)} fill="currentColor" />
                )
              );
            }}
          />
        </arrow-symbol>
        {this.renderValue()}
      </>
    );
  }

  /**
   * Without a text the value is either empty, which counts as short, or holds something else such
   * as a fraction, which doesn't. A text is short when it is a single character.
   */
  private isShort(): boolean {
    const { value } = this.props.data.elements;
    const letter = this.getOnlyText()?.text;
    return letter === undefined
      ? !value?.lines.some(({ blocks }) => blocks.length > 0)
      : graphemeText.isSingleChar(letter);
  }

  /**
   * The family's box style is spread last, so where it sets a height or margin it wins over the
   * defaults here.
   */
  private getArrowStyle({ margins: [low, other] }: ArrowAccent): CSSProperties {
    return {
      height: this.getRoundEmStr(0.6),
      marginBottom: this.getRoundEmStr(this.isLow() ? low : other),
      ...arrowAccentBoxStyle(this.getFamily(), this.isLow()),
    };
  }
}
