/*
 * Serves one line of an edit area to the shared line base: record and line info come straight from
 * the props, and a block's change or selection goes up to the parent with the line's index in
 * front.
 */
import type { Block, CursorRoute } from "../model/types.ts";
import { EditLineBase } from "./EditLineBase.tsx";
import type { ChangeInfo, EditLineProps, SelectionInfo } from "./types.ts";

/** A line of an edit area, which gives it its record and its place. */
export class EditLine extends EditLineBase<EditLineProps> {
  /**
   * Given other props, it answers for those instead of the current ones.
   */
  override getLineData(props = this.props) {
    return props.line;
  }

  override getLineInfo(props = this.props) {
    return props.lineInfo;
  }

  protected override onBlockDataChanged(
    blockIndex: number,
    charIndex: number,
    block: Block,
    info?: ChangeInfo,
  ): void {
    // A parent without the callback hears nothing.
    const { lineIndex, onChildDataChanged } = this.props;
    onChildDataChanged?.(lineIndex, blockIndex, charIndex, block, info);
  }

  protected override onBlockSelectedChanged(
    blockIndex: number,
    charIndex: number,
    route: Partial<CursorRoute>,
    info?: SelectionInfo,
  ): void {
    const { lineIndex, onChildSelectedChanged } = this.props;
    onChildSelectedChanged?.(lineIndex, blockIndex, charIndex, route, info);
  }
}
