/*
 * Draws a table from the grid that latexTableGrid computes out of the block, where rules have
 * entries of their own beside those of the cells. One grid is made per rendering and feeds both
 * the column widths and the rows, so the two agree on the number of columns. Cell contents are
 * looked up by the row and column they come from, not by their place in the grid. Subclasses
 * change the look and behaviour through the hooks for cell attributes, missing borders and
 * settings; here the settings open the design dialog.
 */
import type { CSSProperties, ReactNode } from "react";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import { SettingsBulb } from "../../editor-view/SettingsBulb.tsx";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { CaptionedTable } from "../tables/CaptionedTable.tsx";
import { LatexTableDesignDialog } from "./LatexTableDesignDialog.tsx";
import "./latexTable.css";
import type { LatexTableBlock } from "./latexTableBlock.ts";
import {
  type BorderInfo,
  type BorderSide,
  type DataEntry,
  type GridEntry,
  latexTableGrid,
} from "./latexTableGrid.ts";

/** In pixels. */
const designedWidth = 500;
const ruleColumnWidth = 2;
/**
 * In pixels, for a column whose cells are all hidden under merged ones; it keeps such a column
 * visible although no cell of its own is drawn there.
 */
const coveredColumnWidth = 20;

/** Dotted, because a solid edge would cut the rules that it crosses. */
export const cellEdge = "1px dotted rgb(128 128 128 / 60%)";

const areaStyle = { padding: "0 7px" } as const;

/** A table as LaTeX prints it: with double and partial rules, and those of booktabs. */
export class LatexTable extends CaptionedTable {
  protected override readonly containerClassName: string = "role-tabular latex-table-symbol";

  override getTable(): LatexTableBlock {
    return this.props.data as LatexTableBlock;
  }

  override isInlineMode(): boolean {
    return false;
  }

  /**
   * The table's own width of 100% is relative to this container, so the container has to be
   * stretched as well.
   */
  protected override getCompositeBlockStyle(): CSSProperties | undefined {
    const style = super.getCompositeBlockStyle();
    return this.getTable().tableWidth === "full-width" ? { ...style, width: "100%" } : style;
  }

  protected override renderComponent(): ReactNode {
    // Only the designer's copy carries ___designedWidth, as a number of pixels; a table in the
    // document falls back to 100%.
    const { ___designedWidth = "100%", tableWidth } = this.getTable();
    const grid = latexTableGrid.process(this.getTable());
    return (
      <>
        {this.renderCaption("above")}
        <table style={{ width: tableWidth === "full-width" ? ___designedWidth : undefined }}>
          <colgroup>{this.renderColumns(grid)}</colgroup>
          <tbody>{grid.map((entries, index) => this.renderRow(entries, index))}</tbody>
        </table>
        {this.renderCaption("below")}
        {this.renderSettings()}
      </>
    );
  }

  private renderColumns(grid: readonly (readonly GridEntry[])[]): ReactNode {
    const { columnWidths } = this.getTable();
    // Counts data columns only, because columnWidths has no entries for rule columns. With grid
    // columns line, data, line, data it runs -1, 0, 0, 1, so the second data column reads
    // columnWidths[1]. The lookup at -1 gives undefined, which does no harm for a column without
    // cells.
    let column = -1;
    // The first row sets the number of columns; an empty grid gives none.
    return grid[0]?.map((_, index) => {
      // A row that has no entry at this place adds nothing, since flatMap drops the empty array.
      const entries = grid.flatMap((row) => row[index] ?? []);
      if (entries.some(({ type }) => type === "data")) column += 1;
      // biome-ignore lint/suspicious/noArrayIndexKey: a column is its place
      return <col key={index} style={{ width: getColumnWidth(entries, columnWidths?.[column]) }} />;
    });
  }

  /** Also a row whose cells all lie under merged ones: they count it. */
  private renderRow(entries: readonly GridEntry[], index: number): ReactNode {
    // Hidden cells count here too, so a row that draws no cell can still have the key of its
    // origin row. Rows made only of rules fall back to their place in the grid.
    const data = entries.find((entry) => entry.type === "data");
    return (
      <tr key={data ? this.getKeyForRow(data.originRow) : index} ref={this.getRowRef()}>
        {entries.map((entry, column) => !entry.hidden && this.renderEntry(entry, column))}
      </tr>
    );
  }

  private renderEntry(entry: GridEntry, index: number): ReactNode {
    switch (entry.type) {
      case "data":
        return this.renderCell(entry, index);
      case "line":
        // The border goes on an inner div rather than on the cell itself; the class tells the
        // stylesheet which way the rule runs.
        return (
          <td key={index} className={`non-select rule-${entry.direction}`}>
            <div style={this.mapBorderStyle(entry.borderInfo)} />
          </td>
        );
      case "extra-line":
        return (
          <td
            key={index}
            className="non-select"
            style={{
              ...this.mapBorderStyle(entry.borderInfo),
              maxWidth: 0,
              padding: entry.joinSection ? 0 : undefined,
            }}
          />
        );
      case "nothing":
        return <td key={index} className="non-select" style={{ padding: 0 }} />;
    }
  }

  private renderCell(entry: DataEntry, index: number): ReactNode {
    // The origin, not the grid place, names the content: rule rows and columns shift the grid, but
    // the key stays that of the block's own cell.
    const key = tabularKeys.getKeyFromRowCol(entry.originRow, entry.originColumn);
    const area = this.buildMetaDataFromName(key);
    return (
      <td
        key={`${area.id}-${index}`}
        className="role-cell-data"
        colSpan={entry.colSpan}
        rowSpan={entry.rowSpan}
        style={{
          ...this.mapBorderStyle(entry.borderInfo),
          textAlign: blockStyles.getLatexTableCellStyle(
            area.data,
            "align",
          ) as CSSProperties["textAlign"],
          paddingTop: entry.extraPaddingTop ? 4 : undefined,
          paddingBottom: entry.extraPaddingBottom ? 4 : undefined,
        }}
        {...this.getCellAttributes(entry, area.id)}
      >
        <EditArea
          {...area}
          className="lttb"
          style={areaStyle}
          isTextMode
          showBorder={false}
          showBorderOnSelected={false}
        />
      </td>
    );
  }

  /** What the border designer finds the cells by. */
  protected getCellAttributes(_entry: DataEntry, _editorId: string): object | undefined {
    return undefined;
  }

  /**
   * Translates each side by itself: a missing side or "none" sets no border, "transparent" asks
   * getNoneBorderStyle, "bold-exist" is 2 pixels wide and the remaining values are 1 pixel.
   */
  private mapBorderStyle(border: BorderInfo): CSSProperties {
    const toStyle = (side: BorderSide | undefined) => {
      if (!side || side === "none") return undefined;
      if (side === "transparent") return this.getNoneBorderStyle();
      return side === "bold-exist" ? "2px solid" : "1px solid";
    };
    return {
      borderTop: toStyle(border.top),
      borderRight: toStyle(border.right),
      borderBottom: toStyle(border.bottom),
      borderLeft: toStyle(border.left),
    };
  }

  /** Where no rule is, the writer sees the cells' edges. */
  protected getNoneBorderStyle(): string {
    // The unselected state keeps a transparent border of the same 1 pixel, so selecting the table
    // doesn't move its contents.
    return this.isSelected() ? cellEdge : "1px dotted transparent";
  }

  protected renderSettings(): ReactNode {
    const { allowEdit, getMathTypeClss, getMtSettings, getPageSettings } = this.getMtFuncs();
    // The bulb needs both a selected table and permission to edit; otherwise the dialog can't be
    // opened from here.
    if (!this.isSelected() || !allowEdit()) return null;
    return (
      <SettingsBulb
        key="design"
        icon={<Icon name="table" />}
        style={{ left: -25, top: -25 }}
        appliedDzContainer={this.getDzContainer()}
        reversedScaleDZOrigin="right bottom"
        childHasOnClose
      >
        <LatexTableDesignDialog
          model={this.getTable()}
          designedWidth={designedWidth}
          pageSettings={getPageSettings()}
          mtSettings={getMtSettings()}
          MathTypeClss={getMathTypeClss()}
          onOk={this.props.onDataChanged}
        />
      </SettingsBulb>
    );
  }
}

/** @param width that the table has for the column, in centimetres */
function getColumnWidth(entries: readonly GridEntry[], width: number | null | undefined) {
  const cells = entries.filter(({ type }) => type === "data");
  // A partial rule with a width of its own would interrupt the horizontal ones.
  if (cells.length === 0) {
    // A column that holds at least one vertical rule entry gets 0 and leaves its width to the
    // content; other columns without cells get 2 pixels.
    return entries.some((entry) => entry.type === "line" && entry.direction === "column")
      ? 0
      : ruleColumnWidth;
  }
  // This comes before the stored width, so a fully covered column is 20 pixels wide even when the
  // table has centimetres for it.
  if (cells.every(({ hidden }) => hidden)) return coveredColumnWidth;
  // A stored 2.5 becomes "2.5cm"; null or undefined leaves the width to the browser.
  return typeof width === "number" ? `${width}cm` : undefined;
}
