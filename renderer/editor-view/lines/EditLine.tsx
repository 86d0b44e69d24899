/*
 * Fills in what the base class leaves open for a line whose record and line info arrive as props.
 * Edits and selections inside a block are passed up to the callbacks of the props with the index
 * of the line put in front. That index is looked up at the moment of the event, so it still fits
 * after lines were added or removed above.
 */
import type { ReactNode } from "react";
import { tagInfoVisibility } from "../../model/records/tagInfoVisibility.ts";
import type { Block, CursorRoute } from "../../model/records/types.ts";
import type { ChangeInfo, EditLineProps, SelectionInfo } from "../types.ts";
import { EditLineBase } from "./EditLineBase.tsx";

/** A line of an edit area, which gives it its record and its place. */
export class EditLine extends EditLineBase<EditLineProps> {
  override getLineData(props = this.props) {
    return props.line;
  }

  override getLineInfo(props = this.props) {
    return props.lineInfo;
  }

  protected override renderTag(): ReactNode {
    const { allowTag, fontSizeRatio, line, selected } = this.props;
    if (!allowTag) return null;
    return this.getMtFuncs().renderLineTag?.({
      tagPosition: "line",
      tagInfo: line.tagInfo,
      isSelected: selected !== undefined,
      fontSizeRatio,
      onTagInfoChanged: (tagInfo) => {
        // Reads the props again when the tag changes: the record may have been replaced since this
        // callback was made, and building on the old one would drop the edits in between.
        const { findLineIndex, onDataChanged, line: current } = this.props;
        onDataChanged?.(findLineIndex(current), tagInfoVisibility.setTagInfo(current, tagInfo));
      },
    });
  }

  protected override onBlockDataChanged(
    blockIndex: number,
    charIndex: number,
    block: Block,
    info?: ChangeInfo,
  ): void {
    const { findLineIndex, line, onChildDataChanged } = this.props;
    onChildDataChanged?.(findLineIndex(line), blockIndex, charIndex, block, info);
  }

  protected override onBlockSelectedChanged(
    blockIndex: number,
    charIndex: number,
    route: Partial<CursorRoute>,
    info?: SelectionInfo,
  ): void {
    const { findLineIndex, line, onChildSelectedChanged } = this.props;
    onChildSelectedChanged?.(findLineIndex(line), blockIndex, charIndex, route, info);
  }
}
