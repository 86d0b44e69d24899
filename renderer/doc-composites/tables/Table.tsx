/*
 * Draws an editable table of text and turns menu choices, dialog results and edge drags into new
 * table data, sent out through `onDataChanged`. Cell operations first ask `getSelectedKeys` which
 * cells are meant. A drag starts from lines measured on the page and ends in `handleResizeEnd`,
 * which lets `tableResizer` work out the sizes. Cells that were drawn gather in `drawnCells` until
 * the end of the batch, when their contents are fitted together. The handles are refreshed
 * separately, after data changes and drags.
 */
import { createRef, type ReactNode } from "react";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import { reverseZoomStyles } from "../../editor-view/reverseZoomStyles.ts";
import { SettingsBulb } from "../../editor-view/SettingsBulb.tsx";
import type { CompositeViewProps } from "../../editor-view/types.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import type { TableBlock } from "../../model/tables/tableBlock.ts";
import { type BorderPreset, setBorderStyleForTabular } from "../../model/tables/tableBorders.ts";
import { tableCells } from "../../model/tables/tableCells.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { getElementRect } from "../../ui/dom/elementGeometry.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { CaptionedTable } from "./CaptionedTable.tsx";
import { CellSettingsMenu, type CellVerticalAlign } from "./CellSettingsMenu.tsx";
import "../elements.ts";
import "./Table.css";
import { fittedContents } from "./fittedContents.ts";
import { getFittedWidths } from "./fittedWidths.ts";
import { TableCell } from "./TableCell.tsx";
import { TableResizeOverlay } from "./TableResizeOverlay.tsx";
import { TableSettingsDialog } from "./TableSettingsDialog.tsx";
import { type ResizeLines, tableHelpers } from "./tableHelpers.ts";
import { type ResizeEnd, tableResizer } from "./tableResizer.ts";

interface TableState {
  /** The cells whose settings are open. */
  readonly selectedCellsForSettings?: readonly string[] | undefined;
}

/**
 * A table of text with its caption, its settings, and edges that can be dragged. The toolbar calls
 * its public operations on the table that holds the caret. Print and export find their way by its
 * elements and attributes.
 */
export class Table extends CaptionedTable<TableState> {
  override state: TableState = {};
  protected override readonly containerClassName = "matrix-symbol table-symbol role-tabular";
  protected override readonly showSelectedAnyLevel = true;
  private readonly tableElement = createRef<HTMLTableElement>();
  private readonly bulb = createRef<SettingsBulb>();
  private readonly overlay = createRef<TableResizeOverlay>();
  /**
   * Cells waiting to be fitted: filled by `noteDrawn`, emptied by `fitContents`. As a set it holds
   * a cell once, even if it was noted several times in a batch.
   */
  private readonly drawnCells = new Set<HTMLElement>();
  /**
   * Puts off the refresh of the handles, so that it isn't done at once for every change of the
   * data.
   */
  private readonly redrawing = scheduler.createLaterRunObject("latest", 200);

  override isInlineMode(): boolean {
    return false;
  }

  // Lifecycle

  override componentDidMount(): void {
    super.componentDidMount();
    // Without hovering these listeners are no use; `afterViewRender` shows and hides the handles
    // there, following the selection.
    if (appEnvironment.isMobileOrTablet()) return;
    this.compositeBlock?.addEventListener("pointerenter", this.showHandles);
    this.compositeBlock?.addEventListener("pointerleave", this.hideHandles);
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // A refresh still waiting would otherwise run for a table that has left the page.
    this.redrawing.cancel();
  }

  private readonly showHandles = (): void => {
    // Asked at each showing, as editing may be allowed at one time and not at another. Hiding
    // needs no such check.
    if (this.getMtFuncs().allowEdit()) this.overlay.current?.show();
  };

  private readonly hideHandles = (): void => this.overlay.current?.hide();

  private readonly refreshHandles = (): void => this.overlay.current?.refresh();

  private readonly noteDrawn = (cell: HTMLElement): void => {
    // Releases the cell right away, while the new fit waits for `fitContents`, so the two steps
    // stay in that order for every noted cell.
    fittedContents.release(cell);
    this.drawnCells.add(cell);
  };

  private readonly fitContents = (): void => {
    // Passes a copy, so that clearing the set doesn't empty the list just handed over.
    fittedContents.fit([...this.drawnCells]);
    this.drawnCells.clear();
  };

  protected override afterViewRender(previous?: Readonly<CompositeViewProps>): void {
    const { columnWidths, style } = (previous?.data ?? {}) as Partial<TableBlock>;
    const table = this.getTable();
    // Compared by identity, which works because a resize builds a new `columnWidths` or `style`
    // instead of changing the old one. New widths affect cells whose own content is the same, so
    // all of them are noted. On the first render there is no `previous`, and this step is skipped.
    if (previous && (columnWidths !== table.columnWidths || style !== table.style)) {
      for (const { cells } of this.tableElement.current?.rows ?? []) {
        for (const cell of cells) this.noteDrawn(cell);
      }
    }
    // Queued at the end of the batch, so that fitting comes after the other updates rather than
    // between them.
    if (this.drawnCells.size > 0) this.getMtFuncs().getBatchUpdater().pushToEnd(this.fitContents);
    // A finger doesn't hover.
    if (!appEnvironment.isMobileOrTablet()) return;
    if (this.isChildSelected()) this.showHandles();
    else this.hideHandles();
  }

  protected override afterViewRenderWhenDataChanged(): void {
    // Edited content can move rows and columns, and the handles have to follow the edges.
    this.redrawing.later(this.refreshHandles);
  }

  // What is selected

  requestCellCount = (): number => this.getSelectedKeys().length;

  /**
   * The selected element may also be the caption, whose key is "caption" and which the cell
   * operations must leave alone.
   */
  private isAnyCellSelected(): boolean {
    const key = this.props.selected?.key;
    return key !== undefined && tabularKeys.isKeyInTabularFormat(key);
  }

  /**
   * Decides whether the bulb with the cell menu is drawn.
   */
  private isDirectCellSelected(): boolean {
    return this.isAnyCellSelected() && this.isDirectChildSelected();
  }

  /** Several cells, or the one that holds the caret. */
  private getSelectedKeys(): readonly string[] {
    const key = this.props.selected?.key;
    if (key === undefined || !this.isAnyCellSelected()) return [];
    const route = this.getMtFuncs().getJointSelected();
    // Falls back to the single key when there is no joint selection or when no cell keys are found
    // for it. The result is empty only without a selected cell or if the lookup itself returns an
    // empty list.
    return (route && modelQueries.findLeafKeysJoinedSelected(route)) ?? [key];
  }

  // The operations of the cell menu

  changeVAlign = (align: CellVerticalAlign): void => {
    // The keys are read before the menu closes and the data changes, so the operation applies to
    // the cells selected at the click.
    const keys = this.getSelectedKeys();
    if (keys.length === 0) return;
    this.closeBulbChildren();
    this.props.onDataChanged(
      blockStyles.setStyleForTabular(this.getTable(), keys, "v-align", align),
    );
  };

  /** The menu stays open, with the focus: borders are put together of several presets. */
  changeBorders = (preset: BorderPreset): void => {
    const keys = this.getSelectedKeys();
    if (keys.length === 0) return;
    const changed = setBorderStyleForTabular(this.getTable(), keys, preset);
    this.props.onDataChanged(changed, { focusAcquired: true });
  };

  /**
   * The keys are fixed at this moment. If the selection moves while the dialog is open, the dialog
   * still concerns the same cells.
   */
  openCellSettings = (): void => this.openSettings(this.getSelectedKeys());

  openTableSettings = (): void =>
    this.openSettings(tabularKeys.getAllValidTabularKeys(this.getTable()));

  override addCaption(): void {
    // The base class moves the selection to the caption, so the menu about cells is closed first.
    this.closeBulbChildren();
    super.addCaption();
  }

  private openSettings(keys: readonly string[]): void {
    // Without keys no dialog opens, but the menu closes all the same.
    if (keys.length > 0) this.setState({ selectedCellsForSettings: keys });
    this.closeBulbChildren();
  }

  /**
   * Called without a table, it just closes the dialog. Either way the keys are cleared, which
   * takes the dialog off the page.
   */
  private readonly closeSettings = (changed?: TableBlock): void => {
    if (changed) this.props.onDataChanged(changed);
    this.setState({ selectedCellsForSettings: undefined });
  };

  private closeBulbChildren(): void {
    this.bulb.current?.closeChildren();
  }

  // Resizing

  private readonly requestLines = (): ResizeLines =>
    tableHelpers.buildResizeLines(
      this.getTable(),
      this.tableElement.current as HTMLTableElement,
      this.getDzContainer(),
    );

  private readonly handleResizeEnd = (end: ResizeEnd): void => {
    const table = this.getTable();
    const area = this.tableElement.current?.parentElement as HTMLElement;
    // The property arrives as text. If it isn't set, the text is empty and `Number` makes 0 of it.
    const align = Number(getComputedStyle(area).getPropertyValue("--table-align"));
    const resized =
      end.axis === "row"
        ? tableResizer.handleRowResize(table, end, this.measureRows)
        : tableResizer.handleColumnResize(table, end, this.getElementWidth(area), align);
    // The row branch has tried heights on the page. They are put back to those of the old table,
    // because React compares with what it last rendered: if a row was rendered at 40, tried at 60
    // and ends at 40, React would write nothing and the 60 would stay.
    this.measureRows(table);
    this.props.onDataChanged(resized, { preventScroll: true });
    // The next drag may follow at once.
    this.getMtFuncs().getBatchUpdater().push(this.refreshHandles);
  };

  /** The edges lie over the beginnings of cells. */
  private readonly selectCell = (event: MouseEvent | TouchEvent): void => {
    const { left, top } = pointerEvents.getLeftTopFromEvent(event);
    // The topmost element at the point is the overlay's edge, so the whole stack is searched for
    // the first cell beneath it. Without a cell or an edit area the click does nothing.
    const cell = document.elementsFromPoint(left, top).find((element) => element.matches("td"));
    const area = cell?.querySelector<HTMLElement>("editarea");
    if (area) this.getMtFuncs().selectFromPos(area, event);
  };

  /** Tries heights on the page itself; React knows nothing of it and finds what it has drawn. */
  private readonly measureRows = ({ rowHeights }: TableBlock) => {
    // `tBodies[0].rows` holds this table's own rows and not those of tables nested in its cells.
    // Before the table is mounted the list is empty.
    const rows = [...(this.tableElement.current?.tBodies[0]?.rows ?? [])];
    for (const [index, row] of rows.entries()) {
      const height = rowHeights?.[index];
      // No height, or 0, clears the style and leaves the row to its content, the same rule as in
      // `renderRow`.
      row.style.height = height ? `${height}px` : "";
    }
    // Screen rectangles include the zoom, while stored heights don't. At a ratio of 2, a row from
    // 100 to 180 becomes 50 to 90, a height of 40. All heights are written before any rectangle is
    // read, so the browser needs one layout instead of one per row.
    const { zoomRatio } = this.getDzContainer();
    return rows.map((row) => {
      const { bottom, top } = getElementRect(row);
      return { top: top / zoomRatio, bottom: bottom / zoomRatio };
    });
  };

  // Rendering

  protected override renderComponent(): ReactNode {
    const table = this.getTable();
    // One calculation yields both the frame's style and the column widths, so the two fit each
    // other.
    const widths = getFittedWidths(table);
    return (
      <matrix className="table" style={widths.frame}>
        {this.renderCaption("above")}
        <table ref={this.tableElement} data-table-id={table.id}>
          <colgroup>
            {Array.from({ length: table.column }, (_, column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a column is its place
              <col key={column} style={{ width: widths.columns[column] }} />
            ))}
          </colgroup>
          <tbody>{Array.from({ length: table.row }, (_, row) => this.renderRow(row))}</tbody>
        </table>
        <TableResizeOverlay
          ref={this.overlay}
          getDZContainer={this.getDzContainer}
          requestLines={this.requestLines}
          onResizeEnd={this.handleResizeEnd}
          onClick={this.selectCell}
        />
        {this.renderCaption("below")}
        {this.isDirectCellSelected() && this.getMtFuncs().allowEdit() && this.renderBulb()}
        {this.renderSettingsDialog()}
      </matrix>
    );
  }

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
    // Places without an editor and hidden ones get no `td`, so a row may have fewer elements than
    // the table has columns. An index into `tr.cells` is therefore not a column number.
    if (!editor || hidden) return null;
    const { dgTextInfo, selected } = this.props;
    // The last row and column count from where the cell ends: with three rows, a cell in row 1
    // with a `rowSpan` of 2 gives 1 + 2 = 3 and is last. The key is the editor's id, not the
    // place, so a cell keeps its element when rows or columns shift.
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
        onDrawn={this.noteDrawn}
        selected={selected?.key === key ? selected.selected : undefined}
        fontSizeRatio={this.getComputedFontSizeRatio()}
        dgTextInfo={dgTextInfo}
        textDecoration={this.getInnerDecoration(key)}
      />
    );
  }

  /**
   * An instance field, so cells get the same function at every render and not a new prop each
   * time.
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
    // The bulb and its menu take the same zoom container and offset; the menu's style is adjusted
    // against the zoom.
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
    // The dialog gets the current table but the keys from when it was opened.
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
