import type { CSSProperties, ReactNode } from "react";
import { getEditorLatex } from "../conversion/writing/editorLatex.ts";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../editor-view/lines/EditArea.tsx";
import { classNames } from "../ui/dom/classNames.ts";
import "./mathAreas.css";

/** Sets the math font and its size for everything inside. */
export class MathArea extends CompositeBlockView {
  protected override readonly showSelectedAnyLevel = true;

  override isInlineMode(): boolean {
    return !this.props.data.displayMode;
  }

  protected override getClassName(): string | undefined {
    return classNames(
      "math-container-symbol role-mathmode-area",
      !this.isInlineMode() && "display",
    );
  }

  protected override getRole(): string {
    return "math";
  }

  /** Its letters alone say neither what is raised nor what is a fraction. */
  protected override getAriaLabel(): string {
    try {
      return getEditorLatex(this.props.data.elements.mathValue);
    } catch {
      return "formula";
    }
  }

  protected override getCompositeBlockStyle(): CSSProperties {
    // Mathematics says itself what is slanted: in italic text, its digits stand upright.
    const { fontStyle: _fontStyle, ...style } = super.getCompositeBlockStyle() ?? {};
    return {
      ...style,
      ...this.getMathFont(),
      fontSize: this.getMathFontSizePixel(),
      outlineColor: this.context.fixedContextHandler.isDarkMode() ? "#2a352a" : undefined,
    };
  }

  protected override renderComponent(): ReactNode {
    const { displayMode, style } = this.props.data;
    const isDisplayStyle = Boolean(displayMode) || style?.mathModeType === "\\displaystyle";
    return (
      <EditArea
        // Blocks don't redraw for a new style of setting alone.
        key={isDisplayStyle ? "display" : "text"}
        {...this.buildMetaDataFromName("mathValue")}
        className="math-mode-font"
        displayMode={isDisplayStyle}
        isFirstMathModeLevel
        noAreaContainer
        showBorder={false}
        showBorderOnSelected={false}
        allowTag={displayMode}
      />
    );
  }
}
