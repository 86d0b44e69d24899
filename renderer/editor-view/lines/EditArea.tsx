/*
 * Draws the lines of one editor model and passes what happens in them upwards. Rendering goes from
 * resolvePlaces, which walks the lines once for numbers and spacing, through renderLine to one
 * EditLine for each line. Changes take the opposite way: a line calls back with its index, the
 * area sets the new block or line into its model and hands the result to its own onDataChanged.
 * The area keeps no copy of the model, so the screen follows once the parent passes new data.
 * Clicks come in through selectCursorFromPosition, which goes down into nested areas until one
 * owns the position.
 */
import { Component, type ReactNode } from "react";
import { writtenEnd } from "../../model/edit/writtenEnd.ts";
import { LineNumberingTracker } from "../../model/numbering/LineNumberingTracker.ts";
import { corruptionRecovery } from "../../model/records/corruptionRecovery.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { tagInfoVisibility } from "../../model/records/tagInfoVisibility.ts";
import type {
  Block,
  CursorRoute,
  EditorModel,
  LineModel,
  ParagraphSpacing,
} from "../../model/records/types.ts";
import { paragraphSpacing } from "../../model/styles/paragraphSpacing.ts";
import { EditorContext } from "../../symbols/EditorContext.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { cursorPositionResolver } from "../caret/cursorPositionResolver.ts";
import { MovableBlocks } from "../movableBlocks.tsx";
import type {
  ChangeInfo,
  CursorPosition,
  EditAreaProps,
  LineInfo,
  MathTypeFuncs,
  ResolvedSpacing,
  SelectionInfo,
  ViewElement,
  ZoomPos,
} from "../types.ts";
import { EditLine } from "./EditLine.tsx";
import { reportCaret } from "./reportCaret.ts";

/** What a line gets from the lines around it. */
export interface LinePlace {
  readonly lineInfo: LineInfo;
  /**
   * Undefined in an area that is neither in text mode nor at root level: spacing between
   * paragraphs isn't worked out there.
   */
  readonly spaceResolved: ResolvedSpacing | undefined;
}

/**
 * Draws one editor: the document, a table cell, an element of a composite. It hands each line its
 * place among the others (list and section numbers, spacing) and reports changes of its lines as
 * changes of its own model.
 */
export class EditArea<
  P extends EditAreaProps = EditAreaProps,
  S extends object = object,
> extends Component<P, S> {
  static override contextType = EditorContext;
  declare context: React.ContextType<typeof EditorContext>;

  /** The rendered `editarea`; code outside finds this view through its `componentInstance`. */
  editor: HTMLElement | null = null;

  /** Only lines of text hold blocks that are worth it. */
  protected readonly movableBlocks =
    this.props.rootLevel || this.props.isTextMode ? new MovableBlocks() : undefined;

  /**
   * A field and not a method, so that the ref stays the same between renders and React doesn't
   * detach and attach it each time.
   */
  readonly setEditor = (element: ViewElement | null): void => {
    this.editor = element;
    if (element) element.componentInstance = this;
  };

  getModel = (): EditorModel => this.props.data;
  getKeyName = (): string | undefined => this.props.keyName;
  getFontSizeRatio = (): number => this.props.fontSizeRatio ?? 1;
  isOneLineEditor = (): boolean => this.props.data.lines.length === 1;
  /**
   * Empty means exactly one line with no blocks at all; a line that holds a block with empty text
   * doesn't count.
   */
  isEditorEmpty = (): boolean =>
    this.isOneLineEditor() && this.props.data.lines[0]?.blocks.length === 0;

  /**
   * The listed props are compared by identity, the style by its entries, so a parent may build an
   * equal style object in each render without causing a redraw here.
   */
  override shouldComponentUpdate(next: P, _nextState: S): boolean {
    const { props } = this;
    return (
      redrawProps.some((name) => next[name] !== props[name]) ||
      !isSameStyle(next.style, props.style)
    );
  }

  // The caret

  select(position: CursorPosition, info?: SelectionInfo): void {
    const { data, isTextMode, onSelectedChanged, rootLevel } = this.props;
    const line = data.lines[position.lineIndex];
    // Who presses somewhere or comes from another line goes on with the proof that ends there.
    const goesOn =
      position.requestGeoPos && !info?.isExtendingSelection && (isTextMode || rootLevel);
    // The minimum can move the caret back but never forward: with a written end of 9, a press at
    // 12 lands at 9 and one at 4 stays at 4. While a selection is being extended the index is kept
    // as it came.
    const charIndex = Math.min(
      position.charIndex,
      line && goesOn ? writtenEnd(line) : position.charIndex,
    );
    reportCaret(onSelectedChanged, { ...position, charIndex }, info);
  }

  selectCursorFromPosition(target: HTMLElement, point: ZoomPos, info?: SelectionInfo): void {
    if (!this.editor) return;
    const position = cursorPositionResolver.buildCursorPosition(this.editor, target, point);
    if (!position) return;
    // The position may belong to an editor nested in this one, such as a table cell. Then that
    // editor's own view takes over with the found line as the target, and this area reports
    // nothing itself.
    if (position.editor === this.editor) {
      this.select(position, info);
      return;
    }
    const inner = (position.editor as ViewElement<EditArea>).componentInstance;
    inner?.selectCursorFromPosition(position.line, point, info);
  }

  // Changes from the lines

  private readonly findLineIndex = ({ id }: LineModel): number =>
    this.props.data.lines.findIndex((line) => line.id === id);

  readonly onChildDataChanged = (
    lineIndex: number,
    blockIndex: number,
    _charIndex: number,
    block: Block,
    info?: ChangeInfo,
  ): void => {
    const path = ["lines", lineIndex, "blocks", blockIndex];
    this.props.onDataChanged?.(immutableUpdate.setFromProps(this.props.data, path, block), info);
  };

  readonly onDataChanged = (lineIndex: number, line: LineModel, info?: ChangeInfo): void => {
    const path = ["lines", lineIndex];
    this.props.onDataChanged?.(immutableUpdate.setFromProps(this.props.data, path, line), info);
  };

  readonly onChildSelectedChanged = (
    lineIndex: number,
    _blockIndex: number,
    charIndex: number,
    route: Partial<CursorRoute>,
    info?: SelectionInfo,
  ): void => {
    // The route is spread first, so that the line and character index of this area win over any
    // that it brings from further inside.
    this.props.onSelectedChanged?.({ ...route, lineIndex, charIndex }, info);
  };

  // Rendering

  override render(): ReactNode {
    const { props } = this;
    // Has to come before the steps below, since the test for a single line, the rendering of the
    // lines and the class name all read the same data.
    corruptionRecovery.makeSureLines(props.data);
    const isOneLine = Boolean(props.optimizeForOneLine) && this.isOneLineEditor();
    // In these cases the lines are direct children of the editarea. Otherwise a container holds
    // them, and with two or more lines a letter hidden from screen readers stands before it.
    const isPlain = props.isTextMode || props.rootLevel || props.noAreaContainer || isOneLine;
    const lines = this.renderLines();
    return (
      <editarea
        ref={this.setEditor}
        className={this.getClassName(isOneLine)}
        style={this.getStyle()}
      >
        {!isPlain && props.data.lines.length > 1 && (
          <area-baseline aria-hidden="true">a</area-baseline>
        )}
        {isPlain ? lines : <area-container>{lines}</area-container>}
        {this.movableBlocks && <this.movableBlocks.Layer />}
        {this.renderTag()}
      </editarea>
    );
  }

  protected getMtFuncs = (): MathTypeFuncs => this.context.fixedContextHandler.getMtFuncs();

  /**
   * Adds no class by default. A subclass can override it; getClassName puts the result behind the
   * className prop.
   */
  protected getBaseClassname(): string | undefined {
    return undefined;
  }

  /** Its lines keep their sizes for placeholders. */
  protected shouldStoreCacheSize(): boolean {
    return false;
  }

  /** The equation tag of the whole area, which is a cell of aligned equations. */
  private renderTag(): ReactNode {
    const { allowEditorTag, data, fontSizeRatio, isEditorTagSelected, selected } = this.props;
    if (!allowEditorTag) return null;
    // Without a renderLineTag among the functions no tag is drawn, even if the area allows one.
    return this.getMtFuncs().renderLineTag?.({
      tagPosition: "editarea",
      tagInfo: data.tagInfo,
      isSelected: isEditorTagSelected || selected !== undefined,
      fontSizeRatio,
      // Reads the data from the props again when the tag changes, as the data taken at the start
      // of the rendering may be outdated by then.
      onTagInfoChanged: (tagInfo) =>
        this.props.onDataChanged?.(tagInfoVisibility.setTagInfo(this.props.data, tagInfo)),
    });
  }

  protected renderLines(): ReactNode {
    // The movable blocks get the current lines before any EditLine that is handed them is created.
    this.movableBlocks?.keepLines(this.props.data.lines);
    return this.resolvePlaces().map((place, index) => this.renderLine(index, place));
  }

  /** One walk over the lines: what each gets from those before and behind it. The numbers begin anew
   * with the first one that is asked for. */
  protected resolvePlaces(first = 0, end = this.props.data.lines.length): LinePlace[] {
    const { data, isTextMode, rootLevel = false } = this.props;
    const numbering = new LineNumberingTracker();
    const settings = this.getMtFuncs().getPageSettings();
    const hasSpacing = isTextMode || rootLevel;
    const findSpacing = (line: LineModel | undefined) =>
      line && paragraphSpacing.extractSpacing(line, settings, rootLevel);
    let previous: ParagraphSpacing | undefined = findSpacing(data.lines[first - 1]);
    let current = findSpacing(data.lines[first]);
    return data.lines.slice(first, end).map((_, offset) => {
      const index = first + offset;
      const line = corruptionRecovery.makeSureLine(data.lines, index, data.id);
      // Every line of the range goes through the tracker in order, also where there is no spacing,
      // because the numbers depend on the lines already passed.
      const lineInfo = numbering.next(line);
      if (!hasSpacing) return { lineInfo, spaceResolved: undefined };
      const { resolvedSpacing, nextSpacing } = paragraphSpacing.resolveCurrentLineMarginForSpacing(
        previous,
        current,
        data.lines[index + 1],
        settings,
        rootLevel,
      );
      // The window moves on by one line. previous must take over current before that is
      // overwritten, and the spacing already found for the next line is used again instead of
      // being extracted a second time.
      previous = current;
      current = nextSpacing;
      return { lineInfo, spaceResolved: resolvedSpacing };
    });
  }

  protected renderLine(index: number, { lineInfo, spaceResolved }: LinePlace): ReactNode {
    const { props } = this;
    const line = props.data.lines[index] as LineModel;
    return (
      <EditLine
        key={line.id}
        line={line}
        findLineIndex={this.findLineIndex}
        lineInfo={lineInfo}
        spaceResolved={spaceResolved}
        selected={props.selected?.lineIndex === index ? props.selected : undefined}
        extendedSelected={
          props.extendedSelected?.lineIndex === index ? props.extendedSelected : undefined
        }
        isFirstLine={props.rootLevel ? undefined : index === 0}
        isLastLine={props.rootLevel ? undefined : index === props.data.lines.length - 1}
        parentEditAreaId={props.data.id}
        movableBlocks={this.movableBlocks}
        storeCacheSize={this.shouldStoreCacheSize()}
        style={props.lineStyle}
        onChildDataChanged={this.onChildDataChanged}
        onDataChanged={this.onDataChanged}
        onChildSelectedChanged={this.onChildSelectedChanged}
        fontSizeRatio={this.getFontSizeRatio()}
        fracLevel={props.fracLevel}
        stripInfo={props.stripInfo}
        dgTextInfo={props.dgTextInfo}
        renderContext={props.renderContext}
        displayMode={props.displayMode}
        isFirstMathModeLevel={props.isFirstMathModeLevel}
        noSpacingRule={props.noSpacingRule}
        textDecoration={props.textDecoration}
        textDirection={props.textDirection}
        rootLevel={props.rootLevel}
        isTextMode={props.isTextMode}
        pageSection={props.pageSection}
        allowTag={props.allowTag}
        renderAsPlainText={props.renderAsPlainText}
        inTableOfContent={props.inTableOfContent}
        firstLinePrefix={index === 0 && props.rootLevel ? props.firstLinePrefix : undefined}
      />
    );
  }

  private getClassName(isOneLine: boolean): string | undefined {
    const { props } = this;
    const isEmpty = this.isEditorEmpty();
    // A border appears on request, in an empty area that asks for it, or with the caret inside.
    // For the last case an unset showBorderOnSelected counts as yes; it takes an explicit false to
    // turn it off.
    const showsBorder =
      props.showBorder ||
      (props.borderIfEmpty && isEmpty) ||
      (props.selected && props.showBorderOnSelected !== false);
    return classNames(
      props.className,
      this.getBaseClassname(),
      showsBorder && "selected",
      (props.noAreaContainer || isOneLine) && "no-area-container",
      props.isTextMode && "text-mode",
      props.readOnly && "read-only",
    );
  }

  private getStyle(): React.CSSProperties | undefined {
    const { mgBottomEm, mgTopEm, style } = this.props;
    // With both margins unset or 0 the parent's style object is passed on as it is. Otherwise a
    // margin of 0.3 becomes 0.3em and replaces the one in the style, while a margin of 0 leaves
    // that entry alone.
    if (!mgTopEm && !mgBottomEm) return style;
    return {
      ...style,
      ...(mgTopEm && { marginTop: `${mgTopEm}em` }),
      ...(mgBottomEm && { marginBottom: `${mgBottomEm}em` }),
    };
  }
}

/**
 * Data is compared by identity, so a model changed in place would not be redrawn. The callbacks
 * aren't listed: the handlers above look them up in the props on each call and so reach the newest
 * ones without a redraw.
 */
const redrawProps = [
  "data",
  "className",
  "selected",
  "extendedSelected",
  "pageSection",
  "showBorder",
  "showBorderOnSelected",
  "fontSizeRatio",
  "allowTag",
  "allowEditorTag",
  "isEditorTagSelected",
  "firstLinePrefix",
  "mgTopEm",
  "mgBottomEm",
  "borderIfEmpty",
  "dgTextInfo",
  "textDecoration",
] as const;

/**
 * Looks one level deep: two separate objects with the same width and color are equal, but a nested
 * object has to be the same one. If just one of the two is missing they differ, even when the
 * other has no entries.
 */
function isSameStyle(a: object | undefined, b: object | undefined): boolean {
  if (a === b) return true;
  if (!a || !b) return false;
  const entries = Object.entries(a);
  return (
    entries.length === Object.keys(b).length &&
    entries.every(([key, value]) => (b as Record<string, unknown>)[key] === value)
  );
}
