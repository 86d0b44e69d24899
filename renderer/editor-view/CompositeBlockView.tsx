import { Component, type CSSProperties, type ReactNode } from "react";
import { scheduler } from "../model/environment/scheduler.ts";
import { corruptionRecovery } from "../model/records/corruptionRecovery.ts";
import { immutableUpdate } from "../model/records/immutableUpdate.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { modelQueries } from "../model/records/modelQueries.ts";
import { placeRules } from "../model/records/placeRules.ts";
import type {
  CompositeBlock,
  CursorRoute,
  EditorModel,
  StripInfo,
} from "../model/records/types.ts";
import { annotationStyles } from "../model/styles/annotationStyles.ts";
import { blockStyles } from "../model/styles/blockStyles.ts";
import { fontSizeResolver } from "../model/styles/fontSizeResolver.ts";
import { EditorContext } from "../symbols/EditorContext.ts";
import { settingsOnMount } from "../symbols/settingsOnMount.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { editAreaDom } from "./editAreaDom.ts";
import { stripInfoCache } from "./lines/stripInfoCache.ts";
import type {
  ChangeInfo,
  ChildArea,
  ChildEditAreaProps,
  CompositeViewProps,
  DocZoomContainer,
  MathTypeFuncs,
  SelectionInfo,
  ViewElement,
  ZoomRect,
} from "./types.ts";
import { zoomRectGeometry } from "./zoomRectGeometry.ts";

type AreaCallbacks = Pick<ChildEditAreaProps, "onDataChanged" | "onSelectedChanged" | "ref">;

/**
 * The base of the views of all composites. It draws the block's outer element, gives each element
 * of the composite to an edit area, and hands their changes and caret moves to the line. Subclasses
 * draw the content in `renderComponent`; what needs measuring they queue on the editor's batch
 * updater from `afterViewRender`.
 */
export abstract class CompositeBlockView<
  B extends CompositeBlock = CompositeBlock,
  S extends object = object,
> extends Component<CompositeViewProps<B>, S> {
  static override contextType = EditorContext;
  declare context: React.ContextType<typeof EditorContext>;

  /** Element key to its area, as long as that is mounted. */
  readonly refMap = new Map<string, ChildArea>();
  compositeBlock: HTMLElement | null = null;
  /** Read by the batch updater and by everyone who measures this view later. */
  willComponentUnmount = false;
  protected readonly containerClassName: string | undefined;
  /** The block counts as selected wherever inside it the caret is. */
  protected readonly showSelectedAnyLevel: boolean = false;
  /** The same, and also when it is selected as an object. */
  protected readonly showSelectedEvenNotDescendant: boolean = false;
  protected readonly ignoreLtrDirection: boolean = false;

  private readonly areaCallbacks = new Map<string, AreaCallbacks>();
  /** Shown for elements that the block doesn't have; the first edit puts them into it. */
  private readonly missingElements = new Map<string, EditorModel>();

  // What other code asks of a view. Most composites answer only some of it.

  /** Lays the block out anew after something inside it changed its width. */
  notifyChildrenWidthChange?(): Promise<unknown> | undefined;
  /** How far delimiters around the block have to reach. */
  getVerticalInfo?(baselineY: number): { heightTop: number; heightBottom: number } | undefined;
  /** The box that scripts attach to. */
  getPowerIndexInfo?():
    | { readonly rect: Pick<ZoomRect, "top" | "bottom">; readonly shouldConsiderAsChar?: boolean }
    | undefined;
  getEditContentTopBottom?(): ZoomRect | undefined;

  getModel = (): B => this.props.data;

  // Settings that open with the block

  /** The document as the block came into it, when its settings opened at once. */
  private insertedInto: EditorModel | undefined;

  /** Whether the user has just inserted the block, and is asked what it shall be. */
  protected opensWithSettings(): boolean {
    const isOpening = settingsOnMount.take(this.props.data.id);
    if (isOpening) this.insertedInto = this.getMtFuncs().getCurrentRootModel();
    return isOpening;
  }

  /** For OK with nothing changed: the next time Cancel only closes. */
  protected keepInsertion(): void {
    this.insertedInto = undefined;
  }

  /** Takes a new block away where other changes have come since, which stay. */
  protected removeInsertion?(): void;

  /** Who cancels there doesn't want the block. The last step brought it only as long as nothing has
   * changed since, also not back and forth. */
  protected readonly takeBackInsertion = (): void => {
    const { insertedInto } = this;
    const editor = this.getMtFuncs();
    this.keepInsertion();
    // The dialog gives the focus back first.
    scheduler.next(() => {
      const isLast = insertedInto === editor.getCurrentRootModel() && !editor.canRedo();
      if (isLast) editor.requestUndo();
      else if (insertedInto) this.removeInsertion?.();
    });
  };

  // Lifecycle

  override shouldComponentUpdate(
    next: Readonly<CompositeViewProps<B>>,
    nextState: Readonly<S>,
  ): boolean {
    return nextState !== this.state || redrawProps.some((name) => next[name] !== this.props[name]);
  }

  override componentDidMount(): void {
    this.willComponentUnmount = false;
    this.afterViewRender();
    this.afterViewRenderWhenDataChanged();
    // Just inserted or brought back: there is no caret in it that the page would follow.
    if (this.isSelectModeOnly()) this.comeIntoView();
  }

  protected comeIntoView(): void {
    // A block that is alone in its editor has a place of its own.
    if (this.getMtFuncs().getOneMode()) return;
    scheduler.next(() => {
      if (this.compositeBlock) this.getMtFuncs().scrollToBlock?.(this.compositeBlock);
    });
  }

  override componentDidUpdate(
    previous: Readonly<CompositeViewProps<B>>,
    previousState: Readonly<S>,
  ): void {
    this.afterViewRender(previous, previousState);
    if (previous.data !== this.props.data) {
      this.afterViewRenderWhenDataChanged(previous, previousState);
    }
  }

  override componentWillUnmount(): void {
    this.willComponentUnmount = true;
  }

  /** After each render; the first one has nothing before it. */
  protected afterViewRender(
    _previous?: Readonly<CompositeViewProps<B>>,
    _previousState?: Readonly<S>,
  ): void {}
  protected afterViewRenderWhenDataChanged(
    _previous?: Readonly<CompositeViewProps<B>>,
    _previousState?: Readonly<S>,
  ): void {}

  // Rendering

  protected abstract renderComponent(): ReactNode;

  override render(): ReactNode {
    const { data } = this.props;
    const isMarked =
      (this.showSelectedEvenNotDescendant && this.isSelected()) ||
      (this.showSelectedAnyLevel && this.isChildSelected()) ||
      this.isDirectChildSelected();
    return (
      <compositeblock
        ref={this.getCompositeInstance}
        className={classNames(
          this.getClassName(),
          isMarked && "selected",
          this.isInlineMode() && "inline",
        )}
        style={this.getCompositeBlockStyle()}
        dir={this.ignoreLtrDirection ? undefined : "ltr"}
        role={this.getRole()}
        aria-label={this.getAriaLabel()}
        data-annotation-ids={annotationStyles.getAnnotationClassNames(data.style)}
      >
        {this.renderComponent()}
      </compositeblock>
    );
  }

  private readonly getCompositeInstance = (element: ViewElement | null): void => {
    this.compositeBlock = element;
    if (element) element.componentInstance = this;
  };

  protected getClassName(): string | undefined {
    return this.containerClassName;
  }

  protected getRole(): string | undefined {
    return undefined;
  }

  /** It is read in place of what the block holds. */
  protected getAriaLabel(): string | undefined {
    return this.props.data.text.replace(/^\\/, "");
  }

  protected getCompositeBlockStyle(): CSSProperties | undefined {
    const { data, ruleEnds } = this.props;
    const style = this.getFormat();
    // No word could be without a line that is drawn here. So each draws its own, as formulas do.
    const isDrawnElsewhere = ruleEnds || Object.keys(data.elements).some(this.drawsDecoration);
    return isDrawnElsewhere ? { ...style, textDecoration: undefined, anchorName: ruleEnds } : style;
  }

  private getFormat(): CSSProperties {
    const { data, textDecoration } = this.props;
    return blockStyles.getHtmlFromStyle(
      data,
      textDecoration as Parameters<typeof blockStyles.getHtmlFromStyle>[1],
      this.context.baseMathModeFontFamily,
      this.getMtFuncs().getBaseTextModeFont(),
    ) as CSSProperties;
  }

  private readonly drawsDecoration = (key: string): boolean => {
    const kind = placeRules.kindInside(this.props.data, key);
    return kind === "math" || placeRules.holdsWords(kind);
  };

  /** For the words and formulas in an element. In a formula, a line below is below all of it. */
  protected getInnerDecoration = (key: string): string | undefined => {
    const { textDecoration } = this.getFormat();
    const isBelowAll = this.props.ruleEnds && textDecoration === "underline";
    return this.drawsDecoration(key) && !isBelowAll ? (textDecoration as string) : undefined;
  };

  // The areas of the elements

  /** For an element that every block of this kind has. */
  protected buildMetaDataFromName(key: string): ChildEditAreaProps {
    return this.buildAreaProps(
      key,
      corruptionRecovery.makeSureEditorModel(key, this.props.data.elements),
    );
  }

  protected buildMetaDataDirectChildOrEmpty(key: string): ChildEditAreaProps {
    return this.buildAreaProps(key, this.getElementOrEmpty(key));
  }

  protected buildAreaProps(key: string, data: EditorModel): ChildEditAreaProps {
    const { dgTextInfo, noSpacingRule, stripInfo } = this.props;
    return {
      data,
      id: data.id,
      keyName: key,
      selected: this.getElementRoute(key),
      fontSizeRatio: this.getComputedFontSizeRatio(),
      stripInfo,
      dgTextInfo,
      noSpacingRule,
      textDecoration: this.getInnerDecoration(key),
      // What is still to be filled in shows while the caret is near.
      showBorder: this.isSelected() && modelQueries.isEditorEmpty(data),
      ...this.getAreaCallbacks(key),
    };
  }

  private getElementOrEmpty(key: string): EditorModel {
    const element = this.props.data.elements[key] ?? this.missingElements.get(key);
    if (element) return element;
    const empty = modelFactory.createEmptyEditor();
    this.missingElements.set(key, empty);
    return empty;
  }

  private getElementRoute(key: string): CursorRoute | undefined {
    const { selected } = this.props;
    return selected?.key === key ? selected.selected : undefined;
  }

  /** Made once for each element, or the areas would redraw for new functions alone. */
  private getAreaCallbacks(key: string): AreaCallbacks {
    const known = this.areaCallbacks.get(key);
    if (known) return known;
    const callbacks: AreaCallbacks = {
      onDataChanged: (editor: EditorModel, info?: ChangeInfo) => this.setElement(key, editor, info),
      onSelectedChanged: (selected: CursorRoute, info?: SelectionInfo) =>
        this.props.onSelectedChanged({ key, selected }, info),
      ref: (area) => {
        if (area) this.refMap.set(key, area);
        else this.refMap.delete(key);
      },
    };
    this.areaCallbacks.set(key, callbacks);
    return callbacks;
  }

  protected setElement(key: string, editor: EditorModel | undefined, info?: ChangeInfo): void {
    const { data, onDataChanged } = this.props;
    onDataChanged(immutableUpdate.setFromProps(data, ["elements", key], editor), info);
  }

  getEditorDomByKey(key: string): HTMLElement | undefined {
    return this.refMap.get(key)?.editor ?? undefined;
  }

  selectElement(key: string, selected: CursorRoute = { lineIndex: 0, charIndex: 0 }): void {
    this.props.onSelectedChanged({ key, selected });
  }

  // The caret

  isSelected = (): boolean => this.props.selected !== undefined;
  /** The caret is inside an element, at any depth. */
  isChildSelected = (): boolean => this.props.selected?.key !== undefined;
  /** The caret is in an element and not in a composite inside it. */
  isDirectChildSelected = (): boolean =>
    this.isChildSelected() && this.props.selected?.selected?.selected === undefined;
  /** The caret, and no range, is beside the block or directly in an element. */
  isDirectSelectedNoSelectionMode = (): boolean =>
    this.isSelected() &&
    !this.props.extendedSelected &&
    this.props.selected?.selected?.selected === undefined;
  /** The block is selected as an object. */
  isSelectModeOnly = (): boolean => Boolean(this.props.selected?.controlled);

  // Sizes

  /** Of the letters around the block, with the block's own size on top. */
  getComputedFontSizeRatio(): number {
    const { data, fontSizeRatio = 1 } = this.props;
    const around = this.context.mathFontSizeBase * fontSizeRatio;
    return fontSizeRatio * fontSizeResolver.getFontSizeRatio(data.style?.fontSize, around);
  }
  /** For a block that begins mathematics in the middle of text. */
  protected getMathFont = (): CSSProperties =>
    blockStyles.basicMathStyle(
      this.getMtFuncs().getSubMathFont(),
      this.context.baseMathModeFontFamily,
    );
  getMathFontSizePixel = (scale = 1): number =>
    this.context.mathFontSizeBase * this.getComputedFontSizeRatio() * scale;
  /** An em length that is whole pixels, so that strokes and letters stay sharp. */
  getRoundEm = (em: number, scale = 1): number =>
    editAreaDom.getEmRound(em, this.getMathFontSizePixel(scale));
  getRoundEmStr = (em: number): string => `${this.getRoundEm(em)}em`;
  /** Of fraction bars and the like, in pixels. */
  getLineThickness = (): number => Math.max(1, Math.round(this.getMathFontSizePixel() * 0.05));

  /** In pixels of the document at zoom 1, like the width and the height. */
  getElementRect = (element: Element): ZoomRect =>
    zoomRectGeometry.getBCRect(element, this.getDzContainer());
  getElementWidth = (element: Element): number =>
    zoomRectGeometry.getBCWidth(element, this.getDzContainer());
  getElementHeight = (element: Element): number =>
    zoomRectGeometry.getBCHeight(element, this.getDzContainer());

  // Where the block stands

  getFracLevel = (): number => this.props.fracLevel ?? 0;
  isFirstMathModeLevel = (): boolean => Boolean(this.props.isFirstMathModeLevel);
  /** Set as inside a line of text. Composites that only exist displayed answer no. */
  isInlineMode(): boolean {
    return !this.props.displayMode;
  }
  protected getMergedStripInfoWithProps = (request: StripInfo): StripInfo =>
    stripInfoCache.mergeWithCache(request, this.props.stripInfo);

  getMtFuncs = (): MathTypeFuncs => this.context.fixedContextHandler.getMtFuncs();
  getDzContainer = (): DocZoomContainer => this.getMtFuncs().getDocZoomContainer();
}

/** Where the block stands changes only together with its line, which then draws it anew. */
const redrawProps = [
  "data",
  "selected",
  "customDataStr",
  "extendedSelected",
  "fontSizeRatio",
  "isLastBlock",
  "allowTag",
  "dgTextInfo",
  "textDecoration",
  "ruleEnds",
] as const;
