/*
 * Adds to a tabular composite a caption that can be created, drawn above or below, entered, moved
 * and deleted. The caption lives in `elements.caption` of the table's data, beside the cells, and
 * its position and info in `capPos` and `cpi`. Changes build a new table and leave through
 * `onDataChanged`; subclasses call `renderCaption` once for each place.
 */
import type { MouseEvent, ReactNode } from "react";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import { TabularComposite } from "../../math-composites/grids/TabularComposite.ts";
import type { CaptionPosition } from "../../model/records/captionRecords.ts";
import type { TableBlock } from "../../model/tables/tableBlock.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { CaptionFrame } from "../captions/CaptionFrame.tsx";
import { tableHelpers } from "./tableHelpers.ts";

const captionStyle = { display: "inline", minWidth: 50 } as const;

/** What the tables of text have in common: a caption, which the toolbar adds. */
export abstract class CaptionedTable<S extends object = object> extends TabularComposite<S> {
  override getTable(): TableBlock {
    return this.props.data as TableBlock;
  }

  addCaption(): void {
    const table = this.getTable();
    if (table.elements.caption) return;
    // The selection names an element that exists only in the new data, so both changes belong to
    // one batch.
    batchedUpdates.in(() => {
      this.props.onDataChanged(tableHelpers.addCaption(table));
      this.selectElement("caption");
    });
  }

  /** Nothing when the caption stands at the other place. */
  protected renderCaption(place: CaptionPosition): ReactNode {
    const table = this.getTable();
    const { caption } = table.elements;
    // A table without `capPos` has its caption below: the call for "above" then returns null and
    // the one for "below" draws it.
    if (!caption || (table.capPos ?? "below") !== place) return null;
    return (
      <CaptionFrame
        key={`tc-${place}`}
        cType="table"
        blockId={table.id}
        captionInfo={table.cpi}
        capPos={table.capPos}
        selected={this.props.selected}
        firstLine={caption.lines[0]}
        editor={this.getMtFuncs()}
        onCaptionPrefixMouseDown={this.enterCaption}
        onDeleteCaption={this.deleteCaption}
        onCaptionPosChange={(capPos) => this.setFields({ capPos })}
        onCaptionInfoChange={(cpi) => this.setFields({ cpi })}
      >
        <EditArea
          {...this.buildMetaDataFromName("caption")}
          className="table-caption"
          style={captionStyle}
          isTextMode
          showBorder={false}
          showBorderOnSelected={false}
        />
      </CaptionFrame>
    );
  }

  private readonly enterCaption = (event: MouseEvent): void => {
    event.preventDefault();
    event.stopPropagation();
    this.selectElement("caption");
  };

  private readonly deleteCaption = (): void => {
    // Takes the caption out of a copy and leaves the old `elements` untouched. `capPos` and `cpi`
    // stay on the table.
    const { caption: _caption, ...elements } = this.getTable().elements;
    batchedUpdates.in(() => {
      this.setFields({ elements });
      // The selection may have been in the caption that goes away, so it moves to the first cell.
      this.selectElement("0_0");
    });
  };

  /**
   * Spreads over the table in the current props. Fields that change together belong in one call,
   * since a second call before the props are renewed would start from the old table and lose the
   * first change.
   */
  private setFields(fields: Partial<TableBlock>): void {
    this.props.onDataChanged({ ...this.getTable(), ...fields });
  }
}
