/*
 * Provides an editable table of text with a caption, a cell menu and a settings dialog, leaving
 * the resize handles to subclasses. Props supply the table and the selection; an operation finds
 * the selected keys, builds a new table and passes it to `onDataChanged`, which leads to the next
 * render. The keys of an open dialog are the only state. Column and row sizes are written to the
 * elements just as the data has them.
 */
import { createRef, type ReactNode } from "react";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import { reverseZoomStyles } from "../../editor-view/reverseZoomStyles.ts";
import { SettingsBulb } from "../../editor-view/SettingsBulb.tsx";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { type BorderPreset, setBorderStyleForTabular } from "../../model/tables/tableBorders.ts";
import { tableCells } from "../../model/tables/tableCells.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { CaptionedTable } from "./CaptionedTable.tsx";
import { CellSettingsMenu, type CellVerticalAlign } from "./CellSettingsMenu.tsx";
import "../elements.ts";
import "./Table.css";
import type { TableBlock } from "../../model/tables/tableBlock.ts";
import { TableCell } from "./TableCell.tsx";
import { TableSettingsDialog } from "./TableSettingsDialog.tsx";

interface TableState {
  /** The cells whose settings are open. */
  readonly selectedCellsForSettings?: readonly string[] | undefined;
}

/**
 * A table of text with its caption and settings. The toolbar calls its public operations on the
 * table that holds the caret. Print and export find their way by its elements and attributes.
 */
export abstract class TableBase extends CaptionedTable<TableState> {
  override state: TableState = {};
  protected override readonly containerClassName = "matrix-symbol table-symbol role-tabular";
  protected override readonly showSelectedAnyLevel = true;
  /**
   * Open to subclasses, whose handles have to be placed by the drawn table. It is null until the
   * table is mounted.
   */
  protected readonly tableElement = createRef<HTMLTableElement>();
  private readonly bulb = createRef<SettingsBulb>();

  /** Draws the handles for resizing. */
  protected abstract renderResize(): ReactNode;

  override isInlineMode(): boolean {
    return false;
  }

  // What is selected

  requestCellCount = (): number => this.getSelectedKeys().length;

  private isAnyCellSelected(): boolean {
    // No selection gives undefined, and a selected caption gives "caption"; the cell operations
    // treat both as no cell.
    const key = this.props.selected?.key;
    return key !== undefined && tabularKeys.isKeyInTabularFormat(key);
  }

  /**
   * Stricter than the check for a cell key alone: the bulb also needs the selection to be directly
   * in this table's child.
   */
  private isDirectCellSelected(): boolean {
    return this.isAnyCellSelected() && this.isDirectChildSelected();
  }

  /** Several cells, or the one that holds the caret. */
  private getSelectedKeys(): readonly string[] {
    const key = this.props.selected?.key;
    // An empty list tells the callers to do nothing. It also means that a joint selection isn't
    // looked up while the caption is selected.
    if (key === undefined || !this.isAnyCellSelected()) return [];
    const route = this.getMtFuncs().getJointSelected();
    return (route && modelQueries.findLeafKeysJoinedSelected(route)) ?? [key];
  }

  // The operations of the cell menu

  changeVAlign = (align: CellVerticalAlign): void => {
    const keys = this.getSelectedKeys();
    // Nothing is sent without cells, so a stray call causes no change of the data.
    if (keys.length === 0) return;
    // An alignment is a finished choice, unlike a border preset, so the menu closes.
    this.closeBulbChildren();
    this.props.onDataChanged(
      blockStyles.setStyleForTabular(this.getTable(), keys, "v-align", align),
    );
  };

  /** The menu stays open, with the focus: borders are put together of several presets. */
  changeBorders = (preset: BorderPreset): void => {
    const keys = this.getSelectedKeys();
    if (keys.length === 0) return;
    // Works on the table in the current props, so a second preset builds on the first once that
    // has come back through them.
    const changed = setBorderStyleForTabular(this.getTable(), keys, preset);
    this.props.onDataChanged(changed, { focusAcquired: true });
  };

  /**
   * Unlike the table settings, which take all valid keys, this passes the selected cells alone.
   * Both use the same dialog.
   */
  openCellSettings = (): void => this.openSettings(this.getSelectedKeys());

  openTableSettings = (): void =>
    this.openSettings(tabularKeys.getAllValidTabularKeys(this.getTable()));

  override addCaption(): void {
    // The menu refers to the selected cells, and the selection is about to leave them for the
    // caption.
    this.closeBulbChildren();
    super.addCaption();
  }

  private openSettings(keys: readonly string[]): void {
    // The state gets a list of keys and not the cells themselves, so the dialog can be given the
    // newest table at each render.
    if (keys.length > 0) this.setState({ selectedCellsForSettings: keys });
    this.closeBulbChildren();
  }

  private readonly closeSettings = (changed?: TableBlock): void => {
    // A table is passed when something is to be saved. Its absence means the dialog was closed
    // without changes, and no data is sent.
    if (changed) this.props.onDataChanged(changed);
    this.setState({ selectedCellsForSettings: undefined });
  };

  private closeBulbChildren(): void {
    // The bulb exists only while a cell is directly selected and editing is allowed. At other
    // times the ref is null and nothing happens.
    this.bulb.current?.closeChildren();
  }

  // Rendering

  protected override renderComponent(): ReactNode {
    const table = this.getTable();
    // Tables may have no style. A `left` of 0 and a width of 0 or less are left off the element,
    // so the stylesheet and the browser decide. A width of 300 is written as 300 pixels.
    const { left, width } = table.style ?? {};
    return (
      <matrix className="table">
        {this.renderCaption("above")}
        <table
          ref={this.tableElement}
          data-table-id={table.id}
          style={{ left: left || undefined, width: width && width > 0 ? width : undefined }}
        >
          <colgroup>
            {Array.from({ length: table.column }, (_, column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a column is its place
              <col key={column} style={{ width: table.columnWidths?.[column] || undefined }} />
            ))}
          </colgroup>
          <tbody>{Array.from({ length: table.row }, (_, row) => this.renderRow(row))}</tbody>
        </table>
        {this.renderResize()}
        {this.renderCaption("below")}
        {this.isDirectCellSelected() && this.getMtFuncs().allowEdit() && this.renderBulb()}
        {this.renderSettingsDialog()}
      </matrix>
    );
  }

  /**
   * A missing height, null or 0 sets no style, and the row takes the height of its content. A
   * given height acts as a minimum, as table rows grow with what they hold.
   */
  private renderRow(row: number): ReactNode {
    const table = this.getTable();
    return (
      <tr
        key={this.getKeyForRow(row)}
        ref={this.getRowRef()}
        style={{ height: table.rowHeights?.[row] || undefined }}
      >
        {Array.from({ length: table.column }, (_, column) => this.renderCell(row, column))}
      </tr>
    );
  }

  private renderCell(row: number, column: number): ReactNode {
    const table = this.getTable();
    const { colSpan, editor, hidden, key, rowSpan } = tableCells.getCellInfo(table, row, column);
    // Hidden places must not draw a `td`: beside a cell with a `colSpan` of 2, an extra one would
    // push the rest of the row to the right.
    if (!editor || hidden) return null;
    const { dgTextInfo, selected } = this.props;
    // `row + rowSpan` is the first row after the cell. In a table of four rows, a cell at row 2
    // spanning two rows reaches 4 and so lies at the bottom edge, although it doesn't start in the
    // last row.
    return (
      <TableCell
        key={editor.id}
        editor={editor}
        row={row}
        column={column}
        isLastRow={row + rowSpan === table.row}
        isLastColumn={column + colSpan === table.column}
        defaultBorderColor={this.context.fixedContextHandler.getDefaultBorderColor()}
        renderArea={this.renderCellArea}
        selected={selected?.key === key ? selected.selected : undefined}
        fontSizeRatio={this.getComputedFontSizeRatio()}
        dgTextInfo={dgTextInfo}
      />
    );
  }

  /**
   * The key made from row and column ties the edit area to its cell in the data, so both must be
   * the cell's own starting place.
   */
  private readonly renderCellArea = (row: number, column: number): ReactNode => (
    <EditArea
      {...this.buildMetaDataFromName(tabularKeys.getKeyFromRowCol(row, column))}
      isTextMode
      showBorder={false}
      showBorderOnSelected={false}
    />
  );

  private renderBulb(): ReactNode {
    // Both the bulb and the menu need the zoom: the bulb gets the container itself, the menu a
    // style worked out from it.
    const zoom = this.getDzContainer();
    return (
      <SettingsBulb
        ref={this.bulb}
        icon={<Icon name="table" />}
        style={{ left: -26, top: -26 }}
        appliedDzContainer={zoom}
        reversedScaleDZOrigin="right bottom"
        closeOnClickOutside
      >
        <CellSettingsMenu
          style={reverseZoomStyles.applyReverseZoomStyle({ left: -26, top: -26 }, zoom)}
          cellCount={this.requestCellCount()}
          onVAlignChange={this.changeVAlign}
          onBorderSelect={this.changeBorders}
          onOpenCellSettings={this.openCellSettings}
          onOpenTableSettings={this.openTableSettings}
          onRequestAddCaption={() => this.addCaption()}
        />
      </SettingsBulb>
    );
  }

  private renderSettingsDialog(): ReactNode {
    // Undefined draws nothing. Opening sets the keys and `closeSettings` clears them, so the
    // dialog is mounted anew each time it is opened after closing.
    const { selectedCellsForSettings } = this.state;
    return (
      selectedCellsForSettings && (
        <TableSettingsDialog
          table={this.getTable()}
          selectedKeys={selectedCellsForSettings}
          requestPickerSettings={this.getMtFuncs().requestColorPickerSettings}
          onClose={this.closeSettings}
        />
      )
    );
  }
}
