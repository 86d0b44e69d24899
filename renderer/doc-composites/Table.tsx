/*
 * Renders a table block as an HTML table whose cells are editable text areas. The cells are first
 * sorted into rows, then each row is drawn with its spans, height and borders. The base class
 * supplies the table's data and the row keys, and each cell's key links its area to the matching
 * element of the block.
 */
import type { CSSProperties, DetailedHTMLProps, HTMLAttributes, ReactNode } from "react";
import { EditArea } from "../editor-view/EditArea.tsx";
import { TabularComposite } from "../math-composites/TabularComposite.ts";
import { type TableCellInfo, tableCells } from "../model/tableCells.ts";
import "./Table.css";

/**
 * JSX accepts only tags that it has a type for, and matrix isn't an HTML element.
 */
declare module "react" {
  namespace JSX {
    interface IntrinsicElements {
      matrix: DetailedHTMLProps<HTMLAttributes<HTMLElement>, HTMLElement>;
    }
  }
}

/** The grid of a table with its cells as areas of text. Print and export find their way by its
 * elements and attributes. */
export class Table extends TabularComposite {
  protected override readonly containerClassName = "matrix-symbol table-symbol role-tabular";
  protected override readonly showSelectedAnyLevel = true;

  override isInlineMode(): boolean {
    return false;
  }

  protected override renderComponent(): ReactNode {
    const table = this.getTable();
    // Each row gets a list even if no cell lands in it, so a row's place in the array stays its
    // row number and rowHeights can be read by that index.
    const rows: TableCellInfo[][] = Array.from({ length: table.row }, () => []);
    tableCells.cellLoop(table, (cell) => {
      // A hidden cell gets no td. In HTML, a td in a place that another cell spans would push the
      // rest of its row to the right.
      if (!cell.hidden) rows[cell.rIndex]?.push(cell);
    });
    return (
      <matrix className="table">
        <table data-table-id={table.id}>
          <colgroup>
            {Array.from({ length: table.column }, (_, column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a column is its place
              <col key={column} style={{ width: table.columnWidths?.[column] || undefined }} />
            ))}
          </colgroup>
          <tbody>{rows.map((cells, index) => this.renderRow(cells, index))}</tbody>
        </table>
      </matrix>
    );
  }

  private renderRow(cells: readonly TableCellInfo[], index: number): ReactNode {
    // A height of 0 counts as not set, like a missing one, and leaves the height to the browser.
    // Column widths are treated the same way.
    const height = this.getTable().rowHeights?.[index] || undefined;
    return (
      <tr key={this.getKeyForRow(index)} style={{ height }}>
        {cells.map((cell) => (
          <td
            key={cell.key}
            data-rindex={cell.rIndex}
            data-cindex={cell.cIndex}
            rowSpan={cell.rowSpan || 1}
            colSpan={cell.colSpan || 1}
            style={this.getCellStyle(cell)}
          >
            <EditArea
              {...this.buildMetaDataFromName(cell.key)}
              isTextMode
              showBorder={false}
              showBorderOnSelected={false}
            />
          </td>
        ))}
      </tr>
    );
  }

  private getCellStyle({ editor }: TableCellInfo): CSSProperties {
    const border = `1px solid ${this.context.fixedContextHandler.getDefaultBorderColor()}`;
    // The borders are bits of one number: 1 left, 2 top, 4 right, 8 bottom. A value of 5 is 1 + 4
    // and draws left and right. A missing or null value means 15, all four sides, while 0 is kept
    // and draws none.
    const sides = (editor?.style?.border as number | null | undefined) ?? 15;
    return {
      borderLeft: sides & 1 ? border : undefined,
      borderTop: sides & 2 ? border : undefined,
      borderRight: sides & 4 ? border : undefined,
      borderBottom: sides & 8 ? border : undefined,
      verticalAlign: editor?.style?.["v-align"] as CSSProperties["verticalAlign"],
    };
  }
}
