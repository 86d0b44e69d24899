/*
 * Shows the first line of an editor model as an area of its own and turns what happens in it into
 * callbacks for the owner. Carets and block changes reported by the base class are completed with
 * line index 0 and passed on through props. No copy of the model is kept here, so an edit shows
 * only once the owner hands the new model back as data.
 */
import type { ReactNode } from "react";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import type { Block, CursorRoute, EditorModel, LineModel } from "../../model/records/types.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { cursorPositionResolver } from "../caret/cursorPositionResolver.ts";
import type {
  ChangeInfo,
  CursorPosition,
  LineInfo,
  LineViewProps,
  SelectionInfo,
  ZoomPos,
} from "../types.ts";
import { baseLineStyleCache } from "./baseLineStyleCache.ts";
import { EditLineBase } from "./EditLineBase.tsx";
import { lineClassBuilder } from "./lineClassBuilder.ts";
import { reportCaret } from "./reportCaret.ts";
import { addMarginEm } from "./stripMargins.ts";

export interface SingleLineEditAreaProps extends LineViewProps {
  readonly data: EditorModel;
  readonly keyName?: string | undefined;
  readonly className?: string | undefined;
  readonly showBorder?: boolean | undefined;
  readonly showBorderOnSelected?: boolean | undefined;
  readonly mgTopEm?: number | undefined;
  readonly mgBottomEm?: number | undefined;
  readonly onSelectedChanged?: ((route: CursorRoute, info?: SelectionInfo) => void) | undefined;
  readonly onDataChanged?: ((editor: EditorModel, info?: ChangeInfo) => void) | undefined;
}

/**
 * One shared object instead of a new one per call. Having no indentIndex, it makes getClass fall
 * back to 0, so a section line here gets "sindent-0".
 */
const noPlace: LineInfo = {};

/** What the area draws beside the line. */
const areaProps = ["className", "mgTopEm", "mgBottomEm", "showBorder"] as const;

/** An area of one math line: a single element is both the area and its line. */
export class SingleLineEditArea extends EditLineBase<SingleLineEditAreaProps> {
  get editor(): HTMLElement | null {
    return this.line;
  }

  /**
   * Later lines of the model are never drawn. The cast hides that an empty lines array would give
   * undefined, and render reads line.blocks at once, so the model must hold at least one line.
   */
  override getLineData(props = this.props): LineModel {
    return props.data.lines[0] as LineModel;
  }

  override getLineInfo(): LineInfo {
    return noPlace;
  }

  getModel = (): EditorModel => this.props.data;
  getKeyName = (): string | undefined => this.props.keyName;
  getFontSizeRatio = (): number => this.props.fontSizeRatio ?? 1;

  select(position: CursorPosition, info?: SelectionInfo): void {
    reportCaret(this.props.onSelectedChanged, position, info);
  }

  /**
   * Nothing is reported while the line isn't mounted or when no caret position is found for the
   * point.
   */
  selectCursorFromPosition(target: HTMLElement, point: ZoomPos, info?: SelectionInfo): void {
    const position =
      this.line && cursorPositionResolver.buildCursorPosition(this.line, target, point);
    if (position) this.select(position, info);
  }

  /**
   * The props in areaProps are compared here by identity, on top of the base class's own check, so
   * that a change of a margin alone still redraws the area.
   */
  override shouldComponentUpdate(next: SingleLineEditAreaProps): boolean {
    return (
      super.shouldComponentUpdate(next) || areaProps.some((name) => next[name] !== this.props[name])
    );
  }

  /**
   * lineIndex and charIndex stand after the spread, so they win over values of the same name in
   * the route.
   */
  protected override onBlockSelectedChanged(
    _blockIndex: number,
    charIndex: number,
    route: Partial<CursorRoute>,
    info?: SelectionInfo,
  ): void {
    this.props.onSelectedChanged?.({ ...route, lineIndex: 0, charIndex }, info);
  }

  protected override onBlockDataChanged(
    blockIndex: number,
    _charIndex: number,
    block: Block,
    info?: ChangeInfo,
  ): void {
    // For block 2 the path is lines, 0, blocks, 2: the new block takes that place in the model
    // given to the owner.
    const path = ["lines", 0, "blocks", blockIndex];
    this.props.onDataChanged?.(immutableUpdate.setFromProps(this.props.data, path, block), info);
  }

  protected override shouldCollectTextMetrics(): boolean {
    return true;
  }

  override render(): ReactNode {
    const { className, mgBottomEm, mgTopEm, selected, showBorder, showBorderOnSelected } =
      this.props;
    const line = this.getLineData();
    const { baseline, lineStyle, views } = this.renderStrippedBlocks(line);
    // The copy is needed because mergeStyle returns its argument itself when the other one is
    // missing. The outline and margins set below would otherwise be written into a style record
    // that other lines may share.
    const style = { ...baseLineStyleCache.mergeStyle(lineStyle, this.getBaseStyle()) };
    // showBorder draws the outline whether or not the area is selected. A selected area has it too
    // unless showBorderOnSelected is exactly false; leaving it undefined counts as yes.
    if (showBorder || (selected && showBorderOnSelected !== false)) {
      style.outline = this.context.fixedContextHandler.getOutlineSelected();
    }
    addMarginEm(style, "marginTop", mgTopEm);
    addMarginEm(style, "marginBottom", mgBottomEm);
    return (
      <editarea-line
        ref={this.setLine}
        className={classNames(
          lineClassBuilder.getClass(line, noPlace, this.props, "ltr"),
          className,
        )}
        style={style}
      >
        {baseline}
        {line.blocks.length === 0 && <emptyblock aria-label="empty line"> </emptyblock>}
        {views}
      </editarea-line>
    );
  }
}
