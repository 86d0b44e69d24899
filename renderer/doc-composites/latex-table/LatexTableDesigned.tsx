/*
 * Draws the table as the designer needs it and connects it with the overlay and the properties
 * panel. After mounting it subscribes to tablePropertiesBus, publishes the first column's widths
 * and measures its cells a little later for the overlay. Widths arrive through notifiy, rules
 * through the overlay, and both end in onDataChanged, after which the cells are measured again.
 */
import { createRef, type ReactNode } from "react";
import { scheduler } from "../../model/environment/scheduler.ts";
import { cellEdge, LatexTable } from "./LatexTable.tsx";
import { LatexTableBorderSelection } from "./LatexTableBorderSelection.tsx";
import type { LatexTableBlock } from "./latexTableBlock.ts";
import type { DataEntry } from "./latexTableGrid.ts";
import {
  type TableProperties,
  type TablePropertiesHandler,
  tablePropertiesBus,
} from "./tablePropertiesBus.ts";

/** The table inside the border designer: its rules and columns take clicks, its cells don't. */
export class LatexTableDesigned extends LatexTable implements TablePropertiesHandler {
  private readonly overlay = createRef<LatexTableBorderSelection>();
  private readonly measuring = scheduler.createLaterRunObject("latest", "a-little-while");

  override componentDidMount(): void {
    super.componentDidMount();
    tablePropertiesBus.subscribeModelHandler(this);
    // Column 0 is also the overlay's first selection, so the panel and the marked column agree
    // from the start.
    this.selectColumn(0);
    // The dialog around it has its size by then.
    this.measuring.later(this.measure);
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // Without this, a measurement still waiting could run after the component is gone.
    this.measuring.cancel();
    tablePropertiesBus.unsubscribeModelHandler();
  }

  protected override afterViewRenderWhenDataChanged(previous?: unknown): void {
    // Without previous data there is nothing to do, as the delayed run after mounting covers the
    // first drawing.
    if (previous) this.measure();
  }

  private readonly measure = (): void => {
    if (this.compositeBlock)
      this.overlay.current?.measure(this.compositeBlock, this.getDzContainer());
  };

  notifiy(properties: TableProperties): void {
    const { columnIndex, columnWidth, tableWidth } = properties;
    const current = this.getTableProperties(columnIndex);
    // Properties that the table already has end here, so they cause no new table and no further
    // rendering.
    if (current.columnWidth === columnWidth && current.tableWidth === tableWidth) return;
    const table = this.getTable();
    // With 3 columns, none of them set, a width of 2 for column 1 gives [undefined, 2, undefined].
    const columnWidths = Array.from({ length: table.column }, (_, index) =>
      index === columnIndex ? toStoredWidth(columnWidth) : table.columnWidths?.[index],
    );
    // "grow" is stored as a missing field, which getTableProperties reads back as "grow"; hence
    // the old value is taken out first.
    const { tableWidth: _width, ...others } = table;
    this.props.onDataChanged({
      ...others,
      columnWidths,
      ...(tableWidth === "full-width" && { tableWidth }),
    } as LatexTableBlock);
  }

  private getTableProperties(columnIndex: number): TableProperties {
    const { columnWidths, tableWidth = "grow" } = this.getTable();
    // A width of 0 counts as "auto" too, like a missing one.
    return { tableWidth, columnWidth: columnWidths?.[columnIndex] || "auto", columnIndex };
  }

  private readonly selectColumn = (column: number): void =>
    tablePropertiesBus.changeData(this.getTableProperties(column));

  protected override getCellAttributes(entry: DataEntry, editorId: string): object {
    return {
      "data-rindex": entry.originRow,
      "data-cindex": entry.originColumn,
      "data-rowspan": entry.originalRowSpan,
      "data-colspan": entry.originalColSpan,
      "data-editorid": editorId,
    };
  }

  /**
   * The edges show whether or not the table is selected.
   */
  protected override getNoneBorderStyle(): string {
    return cellEdge;
  }

  /**
   * The overlay takes the place of the settings bulb, so the designer can't open a second one
   * inside itself.
   */
  protected override renderSettings(): ReactNode {
    return (
      <LatexTableBorderSelection
        ref={this.overlay}
        table={this.getTable()}
        onTableChange={this.props.onDataChanged}
        onColumnSelect={this.selectColumn}
      />
    );
  }
}

function toStoredWidth(width: TableProperties["columnWidth"]): number | undefined {
  return width === "auto" ? undefined : width;
}
