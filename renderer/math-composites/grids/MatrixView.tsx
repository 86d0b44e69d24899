import { type CSSProperties, createRef, type ReactElement, type ReactNode } from "react";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import { SingleLineEditArea } from "../../editor-view/lines/SingleLineEditArea.tsx";
import type { EditAreaProps } from "../../editor-view/types.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { StripInfo } from "../../model/records/types.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { GridBulb } from "./GridBulb.tsx";
import type { GridBlock } from "./gridBlocks.ts";
import { TabularComposite } from "./TabularComposite.ts";
import "../elements.ts";
import "./matrices.css";

interface MatrixViewState {
  /** The rules of an array are being edited on the grid itself. */
  readonly showBorderDesign: boolean;
}

/** A control of the settings panel made the change and keeps the focus. */
const fromPanel = { focusAcquired: true } as const;

/**
 * The base of the grids of mathematics: a table of cells whose middle stands at the height of a
 * minus sign, with what subclasses put around it.
 */
export abstract class MatrixView extends TabularComposite<MatrixViewState> {
  override state: MatrixViewState = { showBorderDesign: false };
  protected readonly matrix = createRef<HTMLElement>();

  protected override getClassName(): string | undefined {
    return "matrix-symbol matrix-like role-tabular";
  }

  override getTable(): GridBlock {
    return this.props.data as GridBlock;
  }

  // What subclasses add

  protected renderBeforeTable(): ReactNode {
    return null;
  }
  protected renderAfterTable(): ReactNode {
    return null;
  }
  protected renderPlaceHolderAtEnd(): ReactNode {
    return null;
  }
  protected hasSettings(): boolean {
    return true;
  }
  /** The parts of the settings panel beside rows and columns. */
  protected renderSettingParts(): ReactNode {
    return null;
  }
  protected getColumnStyle(_row: number, _column: number): CSSProperties | undefined {
    return undefined;
  }
  protected shouldShowSmaller(): boolean {
    return false;
  }
  /** Of the formulas in the cells. LaTeX sets those of a matrix as in a line of text. */
  protected isDisplayStyle(): boolean {
    return false;
  }
  /** Rows of letters alone are as high as the others. */
  protected getCellStripInfo(): StripInfo | undefined {
    return undefined;
  }
  /** The block has a place in a line of mathematics, and so a baseline. */
  protected hasBaseLine(): boolean {
    return true;
  }

  // Rendering

  protected override renderComponent(): ReactNode {
    return (
      <>
        {this.hasBaseLine() && <base-line-indicator />}
        <matrix ref={this.matrix} className={this.props.data.text.slice(1)}>
          {this.renderBeforeTable()}
          {this.renderTable()}
          {this.renderAfterTable()}
          {this.renderPlaceHolderAtEnd()}
          {this.renderSetting()}
        </matrix>
      </>
    );
  }

  protected renderTable(): ReactNode {
    const rows = Array.from({ length: this.getTable().row }, (_, row) => this.renderRow(row));
    return (
      <table>
        <tbody>{rows}</tbody>
      </table>
    );
  }

  protected getRowClass(_row: number): string | undefined {
    return this.shouldShowSmaller() ? "smaller" : undefined;
  }

  protected renderRow(row: number): ReactNode {
    return (
      <tr key={this.getKeyForRow(row)} ref={this.getRowRef()} className={this.getRowClass(row)}>
        {this.renderRowContent(row)}
      </tr>
    );
  }

  protected renderRowContent(row: number): ReactNode {
    const { column } = this.getTable();
    return Array.from({ length: column }, (_, index) => this.renderColumn(row, index));
  }

  protected renderColumn(row: number, column: number, className?: string): ReactNode {
    return (
      <td
        key={this.getCellId(row, column)}
        className={className}
        style={this.getColumnStyle(row, column)}
      >
        {this.renderCell(row, column)}
      </td>
    );
  }

  protected getCellId(row: number, column: number): string {
    const key = tabularKeys.getKeyFromRowCol(row, column);
    return this.props.data.elements[key]?.id ?? key;
  }

  protected renderCell(row: number, column: number): ReactNode {
    const key = tabularKeys.getKeyFromRowCol(row, column);
    return (
      <CellArea
        {...this.buildMetaDataDirectChildOrEmpty(key)}
        className="editor-cell"
        fontSizeRatio={this.getComputedFontSizeRatio() * (this.shouldShowSmaller() ? 0.75 : 1)}
        displayMode={this.isDisplayStyle()}
        stripInfo={this.getCellStripInfo()}
        showBorderOnSelected={false}
      />
    );
  }

  // Settings

  protected renderSetting(): ReactNode {
    return this.hasSettings() && this.isSettingShown() ? this.renderBulb() : null;
  }

  private isSettingShown(): boolean {
    return (
      this.isChildSelected() &&
      !this.isTabularDescendantSelected() &&
      !this.state.showBorderDesign &&
      this.getMtFuncs().allowEdit()
    );
  }

  private renderBulb(): ReactNode {
    const { column, id, row } = this.getTable();
    return (
      <GridBulb
        id={id}
        zoom={this.getDzContainer()}
        row={row}
        column={column}
        onRowChange={(rows) => this.resize(rows, column)}
        onColumnChange={(columns) => this.resize(row, columns)}
      >
        {this.renderSettingParts()}
      </GridBulb>
    );
  }

  /** Cells that go keep their content until the document is saved, so a number can be typed. */
  private resize(row: number, column: number): void {
    const { onDataChanged, onSelectedChanged, selected } = this.props;
    const resized = this.withSize(row, column);
    const key = selected?.key;
    batchedUpdates.in(() => {
      onDataChanged(resized, fromPanel);
      if (selected && key !== undefined && !tabularKeys.isKeyInRange(key, row, column)) {
        onSelectedChanged(tableOps.findSafeCursorBackward(resized, selected, key), fromPanel);
      }
    });
  }

  protected withSize(row: number, column: number): GridBlock {
    return tableOps.adjustModelByRowCollumn(this.getTable(), row, column) as GridBlock;
  }

  protected readonly onLayoutChange = (text: string): void => this.setFields({ text });

  protected setFields(fields: Readonly<Record<string, unknown>>): void {
    this.props.onDataChanged({ ...this.props.data, ...fields }, fromPanel);
  }
}

/** A cell of one line, as nearly all are, costs much less than one of several. */
function CellArea(props: EditAreaProps): ReactElement {
  return modelQueries.isSingleLineEditor(props.data) ? (
    <SingleLineEditArea {...props} />
  ) : (
    <EditArea {...props} className={classNames(props.className, "several-lines")} />
  );
}
