/*
 * Draws one delimiter block and keeps track of how far it reaches. The block's text picks a row of
 * the delimiter catalogue, and that row decides shape, element and class. The stretch state lives
 * in DelimiterStretch, not in React state: the line calls setHeightInfo or clearCustomHeight,
 * waits for the promise if one comes back, and can then read getVerticalInfo. Both calls also
 * write on the block whether it counts as normal, which the MathML writer reads.
 */
import { Component, type CSSProperties, type ReactNode } from "react";
import type { CompositeViewProps, ViewElement } from "../../editor-view/types.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import type { Block, SingleBlock } from "../../model/records/types.ts";
import { annotationStyles } from "../../model/styles/annotationStyles.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { getComputedFontSize } from "../../ui/dom/elementGeometry.ts";
import { EditorContext } from "../EditorContext.ts";
import { StretchyDelimiter } from "../glyphs/StretchyDelimiter.tsx";
import { DelimiterStretch } from "./DelimiterStretch.tsx";
import { type Delimiter, delimiters, findDelimiter } from "./delimiterCatalogue.ts";
import "./elements.ts";
import "./delimiterBlocks.css";

/**
 * One delimiter of a math line. It stands there like a character until the line, which alone knows
 * what lies between two partners, tells it how far to reach.
 */
export class BracketBlockView extends Component<CompositeViewProps> {
  static override contextType = EditorContext;
  declare context: React.ContextType<typeof EditorContext>;

  /**
   * The context is handed over as a function, so each measurement reads the current value and not
   * the one from construction.
   */
  private readonly stretch = new DelimiterStretch(this, () => this.context);
  private element: HTMLElement | null = null;

  getModel = (): Block => this.props.data;

  override componentDidMount(): void {
    // Before this the stretch drops every change and returns no promise.
    this.stretch.mount();
  }

  override componentWillUnmount(): void {
    this.stretch.unmount();
  }

  /**
   * A new stretch isn't compared here, because it arrives through forceUpdate, which skips this
   * check. The selection matters to the empty delimiter alone, the one kind whose drawing shows
   * it.
   */
  override shouldComponentUpdate(next: Readonly<CompositeViewProps>): boolean {
    const { data, fontSizeRatio, lineSelected, ruleEnds } = this.props;
    return (
      next.data.style !== data.style ||
      next.fontSizeRatio !== fontSizeRatio ||
      next.ruleEnds !== ruleEnds ||
      (this.delimiter.kind === "empty" && next.lineSelected !== lineSelected)
    );
  }

  private get delimiter(): Delimiter {
    // A text that the catalogue doesn't know is drawn as its first row, the opening parenthesis.
    return findDelimiter(this.props.data.text) ?? (delimiters[0] as Delimiter);
  }

  /** Angles and slashes look different as characters, so they are always drawn. */
  private isAlwaysDrawn(): boolean {
    return this.delimiter.kind === "angle" || this.delimiter.kind === "slash";
  }

  // What the line asks for and reads

  isNormalBracket = (): boolean => this.stretch.isNormal();

  /** To this many pixels above and below the baseline, at the line's font size. */
  setHeightInfo(
    heightTop: number,
    heightBottom: number,
    fontSize: number,
    symmetric: boolean,
  ): Promise<void> | undefined {
    // Marked even when the stretch turns out unchanged and nothing is drawn anew.
    this.markNormal(false);
    return this.stretch.set({
      heightTop,
      heightBottom,
      fontSize,
      symmetric,
      shape: this.delimiter.shape,
    });
  }

  clearCustomHeight(): Promise<void> | undefined {
    // Kinds that can stand as characters just drop their stretch. The drawn ones need a height
    // even at normal size, so they get one font size, split 4 to 1 around the baseline: at 20 px
    // that is 16 above and 4 below.
    if (!this.isAlwaysDrawn()) {
      this.markNormal(true);
      return this.stretch.clear();
    }
    if (!this.element) return undefined;
    const fontSize = getComputedFontSize(this.element);
    const top = (4 * fontSize) / 5;
    const change = this.setHeightInfo(top, fontSize - top, fontSize, true);
    // Has to follow setHeightInfo, which has just marked the block as stretched.
    this.markNormal(true);
    return change;
  }

  /**
   * Null while no height below the baseline is set, or when it is zero. A symmetric delimiter
   * takes the larger half on both sides of the math axis, which lies above the baseline. With
   * halves of 10 and 8 at 12 px in Chrome, the axis is at 1 + 2.64 = 3.64, which gives 13.64 above
   * and 6.36 below, together still 20.
   */
  getVerticalInfo(): { heightTop: number; heightBottom: number } | null {
    const { calculatedHalfBottom, calculatedHalfTop, fontSize, heightBottom, symmetric } =
      this.stretch.state;
    if (!heightBottom) return null;
    const [top = 0, bottom = 0] = [calculatedHalfTop, calculatedHalfBottom];
    if (!symmetric) return { heightTop: top, heightBottom: bottom };
    const half = Math.max(top, bottom);
    const axis = (fontSize ?? 0) * (1 / 12 + (appEnvironment.isChrome() ? 0.22 : 0.27));
    return { heightTop: half + axis, heightBottom: half - axis };
  }

  /** Not a change of the document: the writers of LaTeX and MathML read it. */
  private markNormal(isNormal: boolean): void {
    (this.getModel() as SingleBlock).___normal = isNormal;
  }

  // Rendering

  private readonly setElement = (element: ViewElement | null): void => {
    this.element = element;
    // Leads from the page's element back to this view.
    if (element) element.componentInstance = this;
  };
  override render(): ReactNode {
    const { data } = this.props;
    const { isOpening, kind } = this.delimiter;
    const isNormal = this.isNormalBracket();
    const Element = isOpening ? "opensymbolblock" : "closesymbolblock";
    return (
      <Element
        ref={this.setElement}
        className={classNames("bracket-symbol", isNormal && "normal", this.isNarrow() && "sm-2")}
        type={kind}
        style={this.getStyle()}
        data-annotation-ids={annotationStyles.getAnnotationClassNames(data.style)}
      >
        {this.renderHiddenSpan(isNormal)}
        {this.renderDelimiter(isNormal)}
      </Element>
    );
  }

  private getStyle(): CSSProperties {
    const { data, ruleEnds } = this.props;
    const { fixedContextHandler, baseMathModeFontFamily } = this.context;
    // The stretched height wins; without one, a drawn kind gets 1em and the others keep the height
    // of their character.
    const height = this.stretch.state.height ?? (this.isAlwaysDrawn() ? "1em" : undefined);
    // Later entries override earlier ones: with ruleEnds the block's own text decoration is
    // removed and the element becomes a CSS anchor under that name.
    return {
      ...(blockStyles.getHtmlFromStyle(
        data,
        undefined,
        baseMathModeFontFamily,
        fixedContextHandler.getMtFuncs().getBaseTextModeFont(),
      ) as CSSProperties),
      ...(ruleEnds && { textDecoration: undefined, anchorName: ruleEnds }),
      ...(height && { height }),
    };
  }

  private isNarrow(): boolean {
    // Without a height parseFloat gives NaN, both comparisons fail and the angle isn't narrow.
    // "1.5em" counts as narrow, "2em" doesn't.
    const height = Number.parseFloat(this.stretch.state.height ?? "");
    return this.delimiter.kind === "angle" && height > 0 && height < 1.8;
  }

  /** Characters that are typed stand there like any other while they aren't stretched. */
  private renderHiddenSpan(isNormal: boolean): ReactNode {
    const { blockText, command, normalText } = this.delimiter;
    // Only parentheses, brackets and braces have a block text that differs from their command, so
    // "(" goes without the hidden character at normal size, while "\left|" keeps it.
    return isNormal && blockText !== command ? null : this.stretch.renderHiddenSpan(normalText);
  }

  private renderDelimiter(isNormal: boolean): ReactNode {
    const { normalText, shape } = this.delimiter;
    // Only the empty delimiter lacks a shape; it gets a placeholder element.
    if (!shape) {
      const isLineSelected = this.props.lineSelected && "line-selected";
      return <empty className={classNames(isNormal && "normal-size", isLineSelected)} />;
    }
    if (isNormal && !this.isAlwaysDrawn()) return <bracket-span>{normalText}</bracket-span>;
    const { baseMathModeFontFamily, fixedContextHandler, mathFontSizeBase } = this.context;
    return (
      <StretchyDelimiter
        fixedContextHandler={fixedContextHandler}
        baseMathModeFontFamily={baseMathModeFontFamily}
        delimiter={shape}
        fontSize={mathFontSizeBase * (this.props.fontSizeRatio ?? 1)}
        fontSizeEm={this.stretch.state.fontSizeEm}
      />
    );
  }
}
