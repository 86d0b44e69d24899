/*
 * Draws a stacked fraction: numerator, line, denominator. One decision, whether the fraction is
 * set smaller, is made from the command and the surroundings and then steers the font size, the
 * spacing, the height of the line and the margins. Each fraction passes its level plus one to its
 * parts, which is how a \frac inside another one learns that it is nested.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { getMathFontFamily } from "../model/fonts/mathFontFamilies.ts";
import type { EditorModel } from "../model/records/types.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { type AreaMargins, ElementArea } from "./ElementArea.tsx";
import "./elements.ts";
import "./fractions.css";

export class Frac extends CompositeBlockView {
  protected override readonly containerClassName = "fraction-symbol";

  /** Inside a line of text and inside other fractions, unless the command says otherwise. */
  private isSmaller(): boolean {
    const { text } = this.props.data;
    // Commands other than \frac ignore the surroundings: \tfrac is smaller, \dfrac and \cfrac are
    // not.
    if (text !== "\\frac") return text === "\\tfrac";
    return this.getFracLevel() > 0 || (this.isInlineMode() && this.isFirstMathModeLevel());
  }

  protected override getClassName(): string | undefined {
    return classNames(this.containerClassName, this.isSmaller() && "frac-inline");
  }

  protected override renderComponent(): ReactNode {
    const isSmaller = this.isSmaller();
    return (
      <>
        {this.renderArea("value", isSmaller)}
        <span className="frac-line">
          <inline
            style={{
              borderBottom: `solid ${this.getLineThickness()}px`,
              verticalAlign: isSmaller ? "0.35em" : undefined,
            }}
          />
        </span>
        {this.renderArea("sub1", isSmaller)}
      </>
    );
  }

  private renderArea(key: "value" | "sub1", isSmaller: boolean): ReactNode {
    // The ratio is taken out of the props so that it can be multiplied: 1 becomes 0.75, and 0.7
    // becomes 0.525. The props are spread first, so the values set after them win.
    const { fontSizeRatio = 1, ...props } = this.buildMetaDataFromName(key);
    const isNumerator = key === "value";
    return (
      <ElementArea
        {...props}
        className={`frac-edit-area ${isNumerator ? "enumerator" : "denominator"}`}
        fontSizeRatio={isSmaller ? fontSizeRatio * 0.75 : fontSizeRatio}
        fracLevel={this.getFracLevel() + 1}
        noSpacingRule={isSmaller || props.noSpacingRule}
        stripInfo={this.getMergedStripInfoWithProps(
          isNumerator ? { stripUp: true } : { stripDown: true },
        )}
        {...this.getMargins(isNumerator, isSmaller)}
      />
    );
  }

  /**
   * Values of the font come first, then the fixed defaults. The operator ?? keeps a font value of
   * 0. For a smaller fraction in a font without values, -0.4 goes below the numerator, and -0.57
   * above and -0.05 below the denominator, each passed through getRoundEm with 0.75.
   */
  private getMargins(isNumerator: boolean, isSmaller: boolean): AreaMargins {
    const em = (length: number) => this.getRoundEm(length, isSmaller ? 0.75 : 1);
    const family = getMathFontFamily(this.context.baseMathModeFontFamily).fraction;
    const own = isSmaller ? family?.small : family?.normal;
    if (isNumerator) {
      return { mgBottomEm: em(own?.numeratorMarginBottomEm ?? (isSmaller ? -0.4 : -0.5)) };
    }
    // A denominator that is nothing but a matrix may have a margin of its own; if the font gives
    // none, the usual one for denominators applies.
    const ofMatrix = isOnlyMatrix(this.props.data.elements.sub1)
      ? own?.matrixDenominatorMarginTopEm
      : undefined;
    return {
      mgTopEm: em(ofMatrix ?? own?.denominatorMarginTopEm ?? (isSmaller ? -0.57 : -0.41)),
      mgBottomEm: isSmaller ? em(-0.05) : undefined,
    };
  }
}

/**
 * Asks for exactly one line with exactly one block. A missing editor counts as no lines and gives
 * false.
 */
function isOnlyMatrix(editor: EditorModel | undefined): boolean {
  const [line, ...otherLines] = editor?.lines ?? [];
  return (
    otherLines.length === 0 && line?.blocks.length === 1 && line.blocks[0]?.text === "\\matrix"
  );
}
