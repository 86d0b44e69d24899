/*
 * Draws an editor model as a single element that holds the text of the first block of its first
 * line, or an empty box when there is none. render picks the block, buildStyle puts the style
 * together from text style, base line style, outline and margins, and strip adjusts the margins by
 * the letters in the text. The element carries this instance as componentInstance, so that code
 * holding the element can reach the caret methods. Caret positions go out through reportCaret; the
 * selection comes back as the selected prop.
 */
import { Component, type CSSProperties, type ReactNode } from "react";
import { blockUtils } from "../../model/records/blockUtils.ts";
import type { CursorRoute, EditorModel, StripInfo, TextBlock } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { EditorContext } from "../../symbols/EditorContext.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { cursorPositionResolver } from "../caret/cursorPositionResolver.ts";
import { editAreaDom } from "../editAreaDom.ts";
import { layoutConstants } from "../layoutConstants.ts";
import type { CursorPosition, SelectionInfo, ViewElement, ZoomPos } from "../types.ts";
import { baseLineStyleCache } from "./baseLineStyleCache.ts";
import { lineMetricInfo } from "./lineMetricInfo.ts";
import { reportCaret } from "./reportCaret.ts";
import { addMarginEm, getMarginEm } from "./stripMargins.ts";

export interface BlockEditAreaProps {
  readonly model: EditorModel;
  readonly keyName?: string | undefined;
  readonly className?: string | undefined;
  readonly selected?: CursorRoute | undefined;
  readonly showBorder?: boolean | undefined;
  readonly fontSizeRatio?: number | undefined;
  readonly mgTopEm?: number | undefined;
  readonly mgBottomEm?: number | undefined;
  readonly stripInfo?: StripInfo | undefined;
  readonly textDecoration?: string | undefined;
  readonly onSelectedChanged?: ((route: CursorRoute, info?: SelectionInfo) => void) | undefined;
}

/** An area that is empty or holds one run of text: a single element, the text itself. */
export class BlockEditArea extends Component<BlockEditAreaProps> {
  static override contextType = EditorContext;
  declare context: React.ContextType<typeof EditorContext>;

  editor: HTMLElement | null = null;

  /**
   * Kept as a field so that React sees the same ref in each render; a new function would be called
   * again after each update, the old one with null first.
   */
  private readonly setEditor = (element: ViewElement | null): void => {
    this.editor = element;
    if (element) element.componentInstance = this;
  };

  getModel = (): EditorModel => this.props.model;
  getKeyName = (): string | undefined => this.props.keyName;
  getFontSizeRatio = (): number => this.props.fontSizeRatio ?? 1;
  /**
   * A base size of 20 and a ratio of 0.7 give 14 pixels, the size that getRoundEm hands to the
   * rounding.
   */
  getMathFontSizePixel = (): number => this.context.mathFontSizeBase * this.getFontSizeRatio();
  getRoundEm = (em: number): number => editAreaDom.getEmRound(em, this.getMathFontSizePixel());

  select(position: CursorPosition, info?: SelectionInfo): void {
    reportCaret(this.props.onSelectedChanged, position, info);
  }

  selectCursorFromPosition(target: HTMLElement, point: ZoomPos, info?: SelectionInfo): void {
    const position =
      this.editor && cursorPositionResolver.buildCursorPosition(this.editor, target, point);
    if (position) this.select(position, info);
  }

  override shouldComponentUpdate(next: BlockEditAreaProps): boolean {
    return redrawProps.some((name) => next[name] !== this.props[name]);
  }

  override render(): ReactNode {
    const { className, model, selected } = this.props;
    const first = model.lines[0]?.blocks[0];
    // A first block that isn't text, or whose text is empty, counts as no block: the area then
    // gets the empty box, whose entries win over those of buildStyle.
    const block = first && blockUtils.isTextBlock(first) && first.text ? first : undefined;
    const style = this.buildStyle(block);
    return (
      <editarea-block
        ref={this.setEditor}
        className={classNames(className, selected && "selected")}
        style={block ? style : { ...style, ...emptyBoxStyle }}
      >
        {block?.text}
      </editarea-block>
    );
  }

  private buildStyle(block: TextBlock | undefined): CSSProperties {
    const { props } = this;
    const { fixedContextHandler } = this.context;
    const funcs = fixedContextHandler.getMtFuncs();
    const textStyle = block
      ? blockStyles.getHtmlFromStyle(
          block,
          props.textDecoration,
          this.context.baseMathModeFontFamily,
          funcs.getBaseTextModeFont(),
        )
      : {};
    const lineHeight = funcs.getPageSettings().mathLineHeight ?? 1.2;
    // Later entries win: the base line style overrides the text style where both set a property.
    const style: CSSProperties = {
      ...(textStyle as CSSProperties),
      ...baseLineStyleCache.getCacheBaseStyle(lineHeight),
    };
    // An outline takes no room in the layout, so the text stays put when the caret enters.
    if (props.showBorder || props.selected)
      style.outline = fixedContextHandler.getOutlineSelected();
    // Comes after the text and base styles are in place, because strip reads the margins that the
    // style already has.
    this.strip(style, block);
    addMarginEm(style, "marginTop", props.mgTopEm);
    addMarginEm(style, "marginBottom", props.mgBottomEm);
    return style;
  }

  /** Takes away the space above or below letters that don't reach into it. */
  private strip(style: CSSProperties, block: TextBlock | undefined): void {
    const { stripInfo } = this.props;
    if (!stripInfo) return;
    const metrics = lineMetricInfo.initMetricInfo();
    if (block) lineMetricInfo.fillMetricsForTextBlock(block.text, metrics);
    const { lowerSmallMarginBottomEm, upperSmallMarginTopEm } = layoutConstants;
    // The two values add up: an own margin of 0.5 and a rounded strip value of -0.25 give 0.25em.
    // When haveUpperChar is set, the margin stays as it was.
    if (stripInfo.stripUp && !metrics.haveUpperChar) {
      const own = getMarginEm(style, "marginTop");
      style.marginTop = `${own + this.getRoundEm(stripInfo.stripUpEm ?? upperSmallMarginTopEm)}em`;
    }
    if (stripInfo.stripDown && !metrics.haveLowerChar) {
      const own = getMarginEm(style, "marginBottom");
      style.marginBottom = `${own + this.getRoundEm(lowerSmallMarginBottomEm)}em`;
    }
  }
}

/** A box that the caret can enter. */
const emptyBoxStyle: CSSProperties = {
  display: "inline-block",
  height: "1.2em",
  width: "0.5em",
  verticalAlign: "-0.17em",
};

/**
 * Compared by identity, so an edited model has to arrive as a new object to be drawn. A new
 * onSelectedChanged alone causes no redraw and needs none: select reads it from the props when it
 * is called.
 */
const redrawProps = [
  "model",
  "className",
  "showBorder",
  "selected",
  "fontSizeRatio",
  "mgTopEm",
  "mgBottomEm",
  "textDecoration",
] as const;
