/*
 * Turns the record of a line into elements, block after block, and reports edits and selections to
 * the subclass by block index and character index. The walk over the blocks also notes whether
 * something must be fitted to its drawn size; after the commit, that note helps decide what is
 * queued for the batch updater. Subclasses supply the record, the line info and the receivers of
 * changes. Records are compared by identity, so an edit has to bring a new record to be drawn.
 */
import {
  Component,
  type CSSProperties,
  type MouseEvent,
  type ReactElement,
  type ReactNode,
} from "react";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { corruptionRecovery } from "../../model/records/corruptionRecovery.ts";
import { type GraphemeString, graphemeText } from "../../model/records/graphemeText.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  LineModel,
  SingleBlock,
  TextBlock,
  TextDirection,
} from "../../model/records/types.ts";
import { annotationStyles } from "../../model/styles/annotationStyles.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { listBullets } from "../../model/styles/listBullets.ts";
import { EditorContext } from "../../symbols/EditorContext.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type { SymbolDefinition } from "../../symbols/types.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { editAreaDom } from "../editAreaDom.ts";
import { LineElement } from "../elements.ts";
import { layoutConstants } from "../layoutConstants.ts";
import { lineSizeStore } from "../lazy/lineSizeStore.ts";
import type {
  ChangeInfo,
  LineInfo,
  LineViewProps,
  PreviousBlockInfo,
  RedrawSteps,
  SelectionInfo,
  ViewElement,
} from "../types.ts";
import { BlockGuard } from "./BlockGuard.tsx";
import { baseLineStyleCache } from "./baseLineStyleCache.ts";
import {
  findRuledRuns,
  isRuled,
  nameRuleEnds,
  type RuledRun,
  renderBaseline,
  withRuleEnds,
} from "./formulaRules.tsx";
import { HyperLinkBlock } from "./HyperLinkBlock.tsx";
import { lineBracketPass } from "./lineBracketPass.ts";
import { lineClassBuilder } from "./lineClassBuilder.ts";
import { type LineMetrics, lineMetricInfo } from "./lineMetricInfo.ts";
import { mathSpacingCategories } from "./mathSpacingCategories.ts";
import { SectionPrefix } from "./SectionPrefix.tsx";

interface LineState {
  /** A block couldn't be drawn, and only a guard around each tells which. */
  readonly isGuarded: boolean;
}

interface RenderedBlocks {
  /**
   * Lacks the heavy blocks when there is a holder for movable blocks: renderBlocks hands those to
   * it instead.
   */
  readonly views: readonly ReactNode[];
  readonly metrics: LineMetrics | undefined;
}

/**
 * Draws one line in one of three layouts: a line of the document, of a text area, or of mathematics.
 * What needs the drawn elements (the height of delimiters, the place of scripts, the line's size)
 * is queued on the editor's batch updater.
 */
export abstract class EditLineBase<P extends LineViewProps> extends Component<P, LineState> {
  static override contextType = EditorContext;
  declare context: React.ContextType<typeof EditorContext>;
  override state: LineState = { isGuarded: false };

  /**
   * React calls this when something below throws while rendering. The next render then puts a
   * guard around each block, so that one broken block no longer takes the whole line with it.
   * Nothing here sets the flag back, so the line stays guarded until it is unmounted.
   */
  static getDerivedStateFromError = (): LineState => ({ isGuarded: true });

  line: HTMLElement | null = null;
  /** Read by the batch updater, which then skips what this line has queued. */
  willComponentUnmount = false;
  /**
   * Written by renderBlocks during render and read by queuePostRender after the commit, so it
   * speaks of the blocks that were drawn last.
   */
  private hasBracketOrScript = false;

  /**
   * React passes null when the element goes away, so steps that run later must check the line
   * first. The element also points back to its component, which lets code that starts from the DOM
   * find it.
   */
  protected readonly setLine = (element: ViewElement | null): void => {
    this.line = element;
    if (element) element.componentInstance = this;
  };

  abstract getLineData(props?: P): LineModel;
  abstract getLineInfo(props?: P): LineInfo;

  /**
   * With a base of 20 and a ratio of 0.7 this gives 14; without a ratio the base counts as it is.
   */
  getMathFontSizePixel = (): number =>
    this.context.mathFontSizeBase * (this.props.fontSizeRatio ?? 1);
  getRoundEm = (em: number): number => editAreaDom.getEmRound(em, this.getMathFontSizePixel());

  // Lifecycle

  override shouldComponentUpdate(next: P): boolean {
    // A prop outside redrawProps, such as stripInfo or displayMode, doesn't cause a redraw alone;
    // its new value shows when something else redraws the line. A new prop that changes the look
    // by itself belongs in that list.
    const { props } = this;
    return (
      redrawProps.some((name) => next[name] !== props[name]) ||
      this.getLineData(next) !== this.getLineData() ||
      !isSameLineInfo(this.getLineInfo(next), this.getLineInfo())
    );
  }

  override componentDidMount(): void {
    // React has set the ref by now. Movable blocks go into the line before measuring is queued, so
    // that the fitting finds them in place.
    this.placeMovableBlocks();
    this.queuePostRender(undefined);
    const { parentEditAreaId, storeCacheSize } = this.props;
    if (storeCacheSize && parentEditAreaId) {
      this.getMtFuncs().delayRegisterLazyLineAdded(parentEditAreaId, this.getLineData().id);
    }
  }

  override componentDidUpdate(previous: P): void {
    this.placeMovableBlocks();
    this.queuePostRender(previous);
  }

  override componentWillUnmount(): void {
    // Steps queued earlier may still be waiting for their turn; with this flag set, storeCacheSize
    // does nothing.
    this.willComponentUnmount = true;
    const { parentEditAreaId, storeCacheSize } = this.props;
    if (storeCacheSize && parentEditAreaId) {
      this.getMtFuncs().delayRegisterLineRemoved(parentEditAreaId, this.getLineData().id);
    }
  }

  private placeMovableBlocks(): void {
    if (this.line) this.props.movableBlocks?.place(this.line, this.getLineData());
  }

  /** Delimiters and scripts are fitted again only when the line or its size changed. */
  private queuePostRender(previous: P | undefined): void {
    const { props } = this;
    // Undefined at mount, so a new line counts as changed and its size is wanted. The test of
    // isSameLine below also keeps previous from being read when there is none. When only the
    // selection changed, both needs are false and nothing is queued; a new font ratio alone asks
    // for fitting but not for the size.
    const isSameLine = previous && this.getLineData(previous) === this.getLineData();
    const isChanged =
      !isSameLine ||
      previous.fontSizeRatio !== props.fontSizeRatio ||
      !isSameLineInfo(this.getLineInfo(previous), this.getLineInfo());
    const needsSize = props.storeCacheSize && !isSameLine;
    const needsFitting = isChanged && this.hasBracketOrScript;
    if (!needsFitting && !needsSize) return;
    const steps = () => this.measure(needsFitting, needsSize);
    // Asked for by the updater rather than worked out here, so it reflects where the line stands
    // at that time; a line that is gone counts as depth 0.
    const getDepth = () => (this.line ? editAreaDom.getLineDepth(this.line) : 0);
    this.context.fixedContextHandler.getBatchUpdater().push({ steps, getDepth }, this);
  }

  /**
   * A generator: yield* passes each step of the bracket pass on to whoever runs the queue, so the
   * steps of this line can take turns with those of others. The line is checked again because it
   * may have been unmounted since it was queued.
   */
  private *measure(needsFitting: boolean, needsSize: boolean | undefined): RedrawSteps {
    const funcs = this.getMtFuncs();
    if (needsFitting && this.line) {
      const settings = funcs.getBracketSettings();
      yield* lineBracketPass.run(this.line, settings, funcs.getDocZoomContainer());
    }
    // Comes after the fitting, since fitted delimiters and scripts can change the height that is
    // stored.
    if (needsSize) this.storeCacheSize();
  }

  /** Keeps the line's size for the placeholder that may stand for it later. */
  storeCacheSize(): void {
    const { parentEditAreaId } = this.props;
    if (this.willComponentUnmount || !this.line || !parentEditAreaId) return;
    lineSizeStore.store(this.line, this.getLineData(), parentEditAreaId, this.getMtFuncs());
  }

  protected getMtFuncs() {
    return this.context.fixedContextHandler.getMtFuncs();
  }

  // Changes from the blocks

  protected abstract onBlockDataChanged(
    blockIndex: number,
    charIndex: number,
    block: Block,
    info?: ChangeInfo,
  ): void;
  protected abstract onBlockSelectedChanged(
    blockIndex: number,
    charIndex: number,
    route: Partial<CursorRoute>,
    info?: SelectionInfo,
  ): void;

  // Rendering

  override render(): ReactNode {
    const { isTextMode, rootLevel } = this.props;
    // Has to come first: both layouts read line.blocks and its length without a check of their
    // own.
    corruptionRecovery.makeSureBlocks(this.getLineData());
    return rootLevel || isTextMode ? this.renderTextLine() : this.renderMathLine();
  }

  private renderTextLine(): ReactNode {
    const { props } = this;
    const line = this.getLineData();
    const direction = this.getDirection();
    // A section counts as a heading only in the document itself, not in a table of contents or a
    // nested area. Heading levels start at 1 while indentIndex starts at 0, so an indentIndex of 1
    // is announced as level 2.
    const isSection =
      Boolean(props.rootLevel) && !props.inTableOfContent && line.style?.listType === "section";
    const spacing = props.spaceResolved;
    const base = this.getBaseStyle();
    const style = isSection
      ? lineClassBuilder.wrapStyleWithSection(
          base,
          this.getLineInfo().indentIndex ?? 0,
          props.pageSection,
        )
      : base;
    return (
      <LineElement
        ref={this.setLine}
        className={lineClassBuilder.getClass(line, this.getLineInfo(), props, direction)}
        style={baseLineStyleCache.mergeStyle(style, line.customViewStyle)}
        data-line-id={isSection ? line.id : undefined}
        role={isSection ? "heading" : undefined}
        aria-level={isSection ? (this.getLineInfo().indentIndex ?? 0) + 1 : undefined}
        data-psc={spacing?.beforeSpacingSet || spacing?.afterSpacingSet ? 1 : undefined}
      >
        {props.firstLinePrefix && <first-line-prefix>{props.firstLinePrefix}</first-line-prefix>}
        {this.renderPrefix(line, direction)}
        <blocks dir={direction}>
          <baselineblock className="inline" />
          {line.blocks.length === 0 && renderEmptyBlock(direction)}
          {this.renderBlocks(line, false).views}
        </blocks>
      </LineElement>
    );
  }

  private renderMathLine(): ReactNode {
    const line = this.getLineData();
    const direction = this.getDirection();
    // The ruled runs, the margins and the views come from one call, because all of them depend on
    // the same blocks.
    const { baseline, lineStyle, views } = this.renderStrippedBlocks(line);
    const style = baseLineStyleCache.mergeStyle(lineStyle, this.getBaseStyle());
    return (
      <LineElement
        ref={this.setLine}
        dir={direction}
        className={lineClassBuilder.getClass(line, this.getLineInfo(), this.props, "ltr")}
        style={baseLineStyleCache.mergeStyle(style, line.customViewStyle)}
      >
        {baseline}
        {line.blocks.length === 0 && renderEmptyBlock(direction)}
        {this.renderTag()}
        {views}
      </LineElement>
    );
  }

  /** The equation tag of the line. */
  protected renderTag(): ReactNode {
    // Only renderMathLine asks for it, so a line in the text layout shows no tag whatever a
    // subclass returns.
    return null;
  }

  private getDirection(): TextDirection {
    // The line's own direction wins over that of the area, and left to right is the last resort.
    return this.getLineData().style?.textDirection ?? this.props.textDirection ?? "ltr";
  }

  protected getBaseStyle(): CSSProperties | undefined {
    const { isTextMode, renderAsPlainText, rootLevel, spaceResolved, style } = this.props;
    const settings = this.getMtFuncs().getPageSettings();
    // A text line takes its own line height first, then that of the page, then 1.4: with 2 on the
    // line and 1.6 on the page it gets 2. Mathematics knows only the page setting or 1.2, and no
    // paragraph spacing. A line drawn as plain text gets the text values here even when render
    // chose the mathematical layout.
    const base =
      isTextMode || rootLevel || renderAsPlainText
        ? baseLineStyleCache.getCacheBaseStyle(
            this.getLineData().style?.lineHeightEm ?? settings.textLineHeight ?? 1.4,
            spaceResolved?.beforeSpacingSet,
            spaceResolved?.afterSpacingSet,
          )
        : baseLineStyleCache.getCacheBaseStyle(settings.mathLineHeight ?? 1.2);
    return baseLineStyleCache.mergeStyle(base, style);
  }

  // Prefix of lists and sections

  private renderPrefix(line: LineModel, direction: TextDirection): ReactNode {
    const { inTableOfContent, pageSection, rootLevel } = this.props;
    // Dropping the list type here keeps both bullets and section numbers out of a table of
    // contents.
    const listType = inTableOfContent ? undefined : line.style?.listType;
    const { indentCounters, indentIndex = 0 } = this.getLineInfo();
    if (listType === "section" && rootLevel) {
      const text = listBullets.getSection(indentIndex, indentCounters, pageSection);
      return (
        <SectionPrefix
          text={text}
          level={indentIndex}
          pageSection={pageSection}
          direction={direction}
          style={blockStyles.getHtmlFromStyleForBullet(line)}
        />
      );
    }
    const text = listBullets.getItemText(listType, indentIndex, indentCounters);
    // A line without a bullet still gets an empty prefix element in front of its blocks.
    if (!text || !listBullets.isBulletListType(listType)) return <prefix />;
    // A skipped number is hidden by visibility rather than left out, so it keeps its width and the
    // text stays in line with the items around it.
    return (
      <prefix
        style={{
          ...blockStyles.getHtmlFromStyleForBullet(line),
          flexShrink: 0,
          minWidth: "1em",
          textAlign: direction === "rtl" ? "right" : "left",
          ...(line.style?.listTypeSkip && { visibility: "hidden" }),
        }}
        onDoubleClick={stop}
        onMouseDown={this.onPrefixMouseDown}
      >
        {text}
      </prefix>
    );
  }

  /**
   * The press is stopped first, so the browser doesn't begin a selection of its own. Then the
   * whole item is reported as selected, by way of block 0 and character 0.
   */
  private readonly onPrefixMouseDown = (event: MouseEvent): void => {
    stop(event);
    this.onBlockSelectedChanged(0, 0, { controlled: true, listTypeSelect: "all" }, {});
  };

  // Blocks

  /** The blocks of a line whose unused letter space an enclosing composite wants stripped. */
  protected renderStrippedBlocks(line: LineModel): {
    baseline: ReactNode;
    views: readonly ReactNode[];
    lineStyle: CSSProperties | undefined;
  } {
    const { stripInfo, textDecoration } = this.props;
    // Found before the blocks are drawn, because renderBlocks has to mark the blocks at which a
    // rule begins or ends.
    const runs = findRuledRuns(line.blocks, textDecoration);
    const { metrics, views } = this.renderBlocks(line, this.shouldCollectTextMetrics(), runs);
    const baseline = renderBaseline(runs);
    // nameRuleEnds is given nothing but a block index, so lines can't be told apart by the names.
    // The scope makes an anchor name count only inside this line; otherwise a rule could attach
    // itself to a block of another line.
    const scope = runs.length > 0 ? { anchorScope: "all" } : undefined;
    // A composite has a height of its own, so a line that holds one keeps its space, as does a
    // line whose metrics weren't collected.
    if (!metrics || metrics.haveComposite || !stripInfo) {
      return { baseline, views, lineStyle: scope };
    }
    const { lowerSmallMarginBottomEm, upperSmallMarginTopEm } = layoutConstants;
    // Each side is judged alone: with stripUp and stripDown both set and only an upper character
    // present, the top keeps its space and the bottom gets the small margin. Only the top can be
    // given its own amount, through stripUpEm.
    const top = stripInfo.stripUp && !metrics.haveUpperChar;
    const bottom = stripInfo.stripDown && !metrics.haveLowerChar;
    return {
      baseline,
      views,
      lineStyle: {
        ...scope,
        ...(top && {
          marginTop: `${this.getRoundEm(stripInfo.stripUpEm ?? upperSmallMarginTopEm)}em`,
        }),
        ...(bottom && { marginBottom: `${this.getRoundEm(lowerSmallMarginBottomEm)}em` }),
      },
    };
  }

  protected shouldCollectTextMetrics(): boolean {
    // Spares the work of reading every text for lines inside an area. Without metrics,
    // renderStrippedBlocks leaves the margins alone.
    const { isFirstLine, isLastLine, stripInfo } = this.props;
    return Boolean((isFirstLine || isLastLine) && (stripInfo?.stripUp || stripInfo?.stripDown));
  }

  protected renderBlocks(
    line: LineModel,
    collectsMetrics: boolean,
    runs: readonly RuledRun[] = [],
  ): RenderedBlocks {
    const metrics = collectsMetrics ? lineMetricInfo.initMetricInfo() : undefined;
    const views: ReactNode[] = [];
    const movableViews: ReactElement[] = [];
    const { movableBlocks } = this.props;
    // Counts as the cursor does: a text adds its length in graphemes, any other block adds one.
    // For "ab", a fraction and "c", the blocks begin at 0, 2 and 3.
    let charIndex = 0;
    let previous: Partial<PreviousBlockInfo> = {};
    // Cleared at every render, so that a line whose last delimiter was deleted is no longer
    // fitted.
    this.hasBracketOrScript = false;
    // Walks the indexes because the recovery takes the array and a position. Unlike forEach,
    // keys() also visits holes in an array, so a missing block reaches the recovery too.
    for (const index of line.blocks.keys()) {
      const block = corruptionRecovery.makeSureBlock(line.blocks, index, line.id);
      if (blockUtils.isTextBlock(block)) {
        const text = graphemeText.getGraphemeString(block);
        if (metrics) lineMetricInfo.fillMetricsForTextBlock(text, metrics);
        const parts = this.renderTextBlock(block, text, previous, line.blocks[index + 1]);
        views.push(...(isRuled(runs, index) ? withRuleEnds(parts, index) : parts));
        charIndex += text.length;
        previous = { block };
      } else {
        // LaTeX that nobody could read may bear the name of a composite.
        const definition =
          block.type === "unknown-command"
            ? undefined
            : symbolRegistry.getCustomSymbolComponent(block.text);
        if (metrics) lineMetricInfo.fillMetricsForNonTextBlock(block, metrics);
        // Some scripts need fitting only for certain blocks, so the definition is asked about this
        // very block.
        if (definition?.isBracket || definition?.isDynamicPowerIndexPosition?.(block)) {
          this.hasBracketOrScript = true;
        }
        const ruleEnds = isRuled(runs, index) ? nameRuleEnds(index) : undefined;
        const view = this.renderSymbol(line, index, charIndex, definition, previous, ruleEnds);
        // Heavy views leave the line only when there is a holder for them; otherwise they are
        // drawn in their place like the rest.
        if (movableBlocks && definition?.isHeavy) movableViews.push(view);
        else views.push(view);
        charIndex += 1;
        previous = {
          block,
          category: definition?.category,
          isOperatorName: definition?.isOperatorName,
        };
      }
    }
    // Called with an empty list as well, so that the holder learns when the last heavy block of
    // the line is gone.
    movableBlocks?.setViews(line.id, movableViews);
    return { views, metrics };
  }

  private renderSymbol(
    line: LineModel,
    index: number,
    charIndex: number,
    definition: SymbolDefinition | undefined,
    previous: Partial<PreviousBlockInfo>,
    ruleEnds: string | undefined,
  ): ReactElement {
    const { props } = this;
    // The cast holds because renderBlocks sends text blocks to renderTextBlock.
    const block = line.blocks[index] as CompositeBlock | SingleBlock;
    const View = definition?.getViewComponent?.();
    // A command that this version does not know stays in the document and shows its name. The caret
    // has no place inside it.
    if (!View) {
      return (
        <compositeblock key={block.id} className="no-editor inline">
          {block.text}
        </compositeblock>
      );
    }
    // A block with a style of its own starts afresh: in a line with fracLevel 2, one set to
    // "\\displaystyle" gets fracLevel 0 and displayMode true. Any other style there gives
    // displayMode false, whatever the line has.
    const { mathModeType } = block.style ?? {};
    // A route goes only to the block that begins at its charIndex. With the caret at 2 in the
    // example of "ab" and a fraction, the fraction gets the route and its neighbours get
    // undefined.
    const view = (
      <View
        // What is inside doesn't redraw for a new style of setting alone.
        key={`${block.id}${mathModeType ?? ""}`}
        data={block as CompositeBlock}
        selected={props.selected?.charIndex === charIndex ? props.selected : undefined}
        extendedSelected={
          props.extendedSelected?.charIndex === charIndex ? props.extendedSelected : undefined
        }
        onDataChanged={(changed, info) => this.onBlockDataChanged(index, charIndex, changed, info)}
        onSelectedChanged={(route, info) =>
          this.onBlockSelectedChanged(index, charIndex, route, info)
        }
        customDataStr={getSpacingClass(block, definition, previous, line.blocks[index + 1])}
        previousBlockInfo={previous.block ? (previous as PreviousBlockInfo) : undefined}
        isLastBlock={index === line.blocks.length - 1}
        lineSelected={props.selected !== undefined}
        isRootLine={props.rootLevel}
        isLineParentTextMode={Boolean(props.isTextMode || props.rootLevel)}
        dgTextInfo={props.isTextMode ? props.dgTextInfo : undefined}
        textDirection={this.getDirection()}
        isFirstMathModeLevel={mathModeType ? true : props.isFirstMathModeLevel}
        allowTag={props.allowTag}
        stripInfo={props.stripInfo}
        fracLevel={mathModeType ? 0 : props.fracLevel}
        fontSizeRatio={props.fontSizeRatio}
        displayMode={mathModeType ? mathModeType === "\\displaystyle" : props.displayMode}
        renderContext={props.renderContext}
        textDecoration={props.textDecoration}
        ruleEnds={ruleEnds}
        noSpacingRule={props.noSpacingRule}
      />
    );
    // Movable ones are drawn elsewhere, where nothing else would hold them.
    const Frame = definition?.isHeavy ? props.movableBlocks?.Frame : undefined;
    // In the usual case the view stands bare; a guard is added after an error in this line, or
    // when the block needs the frame of a movable one.
    if (!this.state.isGuarded && !Frame) return view;
    return (
      <BlockGuard key={block.id} block={block} Frame={Frame}>
        {view}
      </BlockGuard>
    );
  }

  private renderTextBlock(
    block: TextBlock,
    text: GraphemeString,
    previous: Partial<PreviousBlockInfo>,
    next: Block | undefined,
  ): ReactElement<{ style?: CSSProperties }>[] {
    const {
      isTextMode,
      noSpacingRule,
      renderAsPlainText,
      renderContext,
      rootLevel,
      textDecoration,
    } = this.props;
    const funcs = this.getMtFuncs();
    const style = blockStyles.getHtmlFromStyle(
      block,
      textDecoration as Parameters<typeof blockStyles.getHtmlFromStyle>[1],
      this.context.baseMathModeFontFamily,
      funcs.getBaseTextModeFont(),
    ) as CSSProperties;
    const annotationIds = annotationStyles.getAnnotationClassNames(block.style);
    const isPlain = isTextMode || rootLevel || renderAsPlainText || noSpacingRule;
    if (!isPlain) {
      // One block can become several elements. If "a+b" comes back as three runs, only "a" is told
      // of the block before and only "b" of the block behind; the run between them gets neither.
      return mathSpacingCategories
        .getTextBlockInfo(block, text, previous, renderContext)
        .map((run, index, runs) => (
          <block
            key={run.key}
            className={classNames(
              run.category,
              mathSpacingCategories.buildClassForSign(
                index === 0 ? previous.block : undefined,
                index === runs.length - 1 ? next : undefined,
              ),
            )}
            style={style}
            data-annotation-ids={annotationIds}
          >
            {run.text}
          </block>
        ));
    }
    const link = block.style?.hyperLink;
    // Only a document that is read gets the link with a popup. While editing, the link is an
    // ordinary block with a class and its address as data, so its text can be edited like any
    // other.
    if (link && funcs.isReadOnly()) {
      return [
        <HyperLinkBlock
          key={block.id}
          text={block.text}
          link={link}
          style={style}
          annotationIds={annotationIds}
        />,
      ];
    }
    const isBehindBlock = previous.block && !blockUtils.isTextBlock(previous.block);
    // Empty when nothing matches, so its length can be read below without a check. Behind a
    // formula, "), so" gives ")," and thus both classes, while ", so" gives one sign and only the
    // first class. At the start of a line or behind another text it stays empty.
    const [closing] = (isBehindBlock && closingSigns.exec(block.text)) || [""];
    const isBeforeBlock = next && !blockUtils.isTextBlock(next) && openingSign.test(block.text);
    return [
      <block
        key={block.id}
        className={classNames(
          link && "role-hyper-link",
          closing && "ends-phrase",
          closing.length > 1 && "by-two-signs",
          isBeforeBlock && "begins-phrase",
        )}
        data-hyper-link-url={link}
        data-annotation-ids={annotationIds}
        style={style}
      >
        {block.text.replaceAll(thinSpace, unbrokenThinSpace)}
      </block>,
    ];
  }
}

/** Browsers break lines behind the first, which parts "100 000" and "5 km". */
const thinSpace = "\u2009";
/**
 * One character stands for one, so offsets in the drawn text still match the record, which keeps
 * its thin spaces.
 */
const unbrokenThinSpace = "\u202f";

/** What doesn't begin a line. The browser keeps it with a word, but not with a formula. */
const closingSigns = /^[.,;:!?)\]’”»-]{1,2}/;
/**
 * Looks at the very end of the text: "see (" matches in front of a formula, but "see ( " with a
 * space behind the sign doesn't.
 */
const openingSign = /[([{‘“„«]$/;

function renderEmptyBlock(direction: TextDirection): ReactNode {
  return <emptyblock aria-label="empty line">{direction === "rtl" ? "\u00a0" : " "}</emptyblock>;
}

/**
 * Keeps the browser from its default action, such as moving the focus, and the handlers further up
 * from seeing the event.
 */
function stop(event: MouseEvent): void {
  event.preventDefault();
  event.stopPropagation();
}

function getSpacingClass(
  block: Block,
  definition: SymbolDefinition | undefined,
  previous: Partial<PreviousBlockInfo>,
  next: Block | undefined,
): string | undefined {
  // The first match wins, so an operator name is spaced as one even if its category is "Relation".
  // Undefined leaves the block without a spacing class.
  if (definition?.isOperatorName)
    return mathSpacingCategories.buildClassForOperatorName(previous, next);
  if (definition?.category === "Relation") {
    return mathSpacingCategories.buildClassForSign(previous.block, next);
  }
  if (blockUtils.isPowerIndex(block)) {
    return mathSpacingCategories.buildClassForScript(previous, next);
  }
  if (blockUtils.isIntegral(block)) return mathSpacingCategories.buildClassForIntegral(previous);
  if (blockUtils.isOIntegral(block)) return mathSpacingCategories.buildClassForOIntegral(previous);
  return undefined;
}

/**
 * Compared by identity: a spaceResolved built anew with the same content redraws the line. The
 * record and the line info are compared apart from these.
 */
const redrawProps = [
  "selected",
  "extendedSelected",
  "fontSizeRatio",
  "isFirstLine",
  "isLastLine",
  "pageSection",
  "allowTag",
  "firstLinePrefix",
  "dgTextInfo",
  "textDecoration",
  "spaceResolved",
] as const;

/** The records are new at every render of the area; only their content counts. */
export function isSameLineInfo(a: LineInfo, b: LineInfo): boolean {
  // Counters [1, 2] in two different arrays are the same, [1, 2] and [1, 3] are not. Two infos
  // without counters match, but a missing list and an empty one differ, because undefined is not
  // 0.
  const [counters, others] = [a.indentCounters, b.indentCounters];
  return (
    a.indentIndex === b.indentIndex &&
    counters?.length === others?.length &&
    (!counters || counters.every((counter, level) => counter === others?.[level]))
  );
}
