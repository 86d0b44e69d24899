/*
 * Shows a vertical bar that grows with the delimiters around it. The heights come in through
 * `setHeightInfo` and go out through `clearCustomHeight`; `DelimiterStretch` keeps them, and the
 * class name, style and content are derived from its state. Both calls also note in the block
 * whether the bar is plain, which decides the LaTeX written for it.
 */
import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import type { CompositeBlock } from "../../model/records/types.ts";
import { DelimiterStretch } from "../../symbols/delimiters/DelimiterStretch.tsx";
import { StretchyDelimiter } from "../../symbols/glyphs/StretchyDelimiter.tsx";
import { classNames } from "../../ui/dom/classNames.ts";

export interface MiddleVertBlock extends CompositeBlock {
  /** The bar isn't stretched; LaTeX then has a plain one. */
  ___normal?: boolean | undefined;
}

/** A bar as high as the pair of delimiters around it, which the line tells it. */
export class MiddleVert extends CompositeBlockView<MiddleVertBlock> {
  protected override readonly containerClassName = "middle-vert-symbol";
  /**
   * The context is passed as a function, so it is read when it is needed and not when the field is
   * set up.
   */
  private readonly stretch = new DelimiterStretch(this, () => this.context);

  override componentDidMount(): void {
    this.stretch.mount();
    super.componentDidMount();
  }

  /**
   * Mirrors `componentDidMount`: the stretch is mounted before the base class and unmounted after
   * it, so it is there for the whole life of the view.
   */
  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.stretch.unmount();
  }

  /**
   * The flag is set on the block itself, where `MiddleVertSc.toLatex` finds it. The promise of the
   * stretch is returned so that the caller can wait for it.
   */
  setHeightInfo(
    heightTop: number,
    heightBottom: number,
    fontSize: number,
    symmetric: boolean,
  ): Promise<void> | undefined {
    this.props.data.___normal = false;
    return this.stretch.set({ heightTop, heightBottom, fontSize, symmetric, shape: "open-vert" });
  }

  clearCustomHeight(): Promise<void> | undefined {
    this.props.data.___normal = true;
    return this.stretch.clear();
  }

  /** Scripts behind the bar stand by its ends. */
  override getVerticalInfo() {
    // Both heights are needed. If either is missing or 0 there is no vertical info, as with a bar
    // that isn't stretched.
    const { heightBottom, heightTop } = this.stretch.state;
    return heightTop && heightBottom ? { heightTop, heightBottom } : undefined;
  }

  protected override getClassName(): string | undefined {
    return classNames(this.containerClassName, this.stretch.isNormal() && "normal");
  }

  /**
   * The height is added only when the stretch has one, so a plain bar keeps the style of the base
   * class.
   */
  protected override getCompositeBlockStyle(): CSSProperties | undefined {
    const { height } = this.stretch.state;
    return { ...super.getCompositeBlockStyle(), ...(height && { height }) };
  }

  /**
   * A plain bar is an ordinary character. A stretched one is drawn as a glyph, with the same
   * character kept in the hidden span beside it.
   */
  protected override renderComponent(): ReactNode {
    if (this.stretch.isNormal()) return <bracket-span>|</bracket-span>;
    const { baseMathModeFontFamily, fixedContextHandler } = this.context;
    return (
      <>
        {this.stretch.renderHiddenSpan("|")}
        <StretchyDelimiter
          fixedContextHandler={fixedContextHandler}
          baseMathModeFontFamily={baseMathModeFontFamily}
          delimiter="open-vert"
          fontSize={this.getMathFontSizePixel()}
          fontSizeEm={this.stretch.state.fontSizeEm}
        />
      </>
    );
  }
}
