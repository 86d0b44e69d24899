/*
 * Draws an array on top of the plain matrix view, adding an alignment for each column and rules
 * between rows and columns. Alignments and rules are read from the block on each render, and
 * changes to them are written back as new fields of that block. Rules are numbered by the boundary
 * they stand on, from 0 before the first row or column up to the count after the last. The border
 * design and the settings bulb exclude each other through the shared showBorderDesign state.
 */
import type { CSSProperties, ReactNode } from "react";
import { Button } from "../../ui/controls/Button.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { ArrayBorderDesign } from "./ArrayBorderDesign.tsx";
import type { ColumnAlign, GridBlock } from "./gridBlocks.ts";
import { AlignChoice, LayoutSelect } from "./MatrixSettings.tsx";
import { MatrixView } from "./MatrixView.tsx";

/** An array: each column has its alignment, and rules stand where the user puts them. */
export class MatrixArray extends MatrixView {
  // Rows

  protected override getRowClass(row: number): string | undefined {
    // A row draws the rule above it, so the one below the last row needs a class of its own. With
    // 2 rows and hLines [0, 2], row 0 gets "hline" and row 1 gets "last-hline".
    const { hLines = [], row: count } = this.getTable();
    return classNames(
      hLines.includes(row) && "hline",
      row === count - 1 && hLines.includes(count) && "last-hline",
    );
  }

  protected override renderColumn(row: number, column: number): ReactNode {
    const { column: count, vLines = [] } = this.getTable();
    const className = classNames(
      vLines.includes(column) && "vline",
      column === count - 1 && vLines.includes(count) && "last-vline",
    );
    return super.renderColumn(row, column, className);
  }

  protected override getColumnStyle(_row: number, column: number): CSSProperties | undefined {
    // Without an alignment the result is undefined and the cell gets no inline style.
    const textAlign = this.getTable().aligns?.[column];
    return textAlign && { textAlign };
  }

  /** The rules at the outer edges stay there. */
  protected override withSize(row: number, column: number): GridBlock {
    const before = this.getTable();
    // The edge rule is moved first and rules beyond the new edge are dropped after that; the other
    // way round, shrinking would lose the edge rule. From 4 rows to 2, [1, 3, 4] becomes [1, 3, 2]
    // and then [1, 2]. From 2 rows to 4, [0, 2] becomes [0, 4].
    const move = (rules: readonly number[] | undefined, from: number, to: number) =>
      rules?.map((rule) => (rule === from ? to : rule)).filter((rule) => rule <= to);
    return {
      ...super.withSize(row, column),
      ...(before.hLines && { hLines: move(before.hLines, before.row, row) }),
      ...(before.vLines && { vLines: move(before.vLines, before.column, column) }),
    };
  }

  // Settings

  private getCaretColumn(): string {
    // Cell keys read row_column, so "1_2" gives "2". With nothing selected the first column is
    // meant.
    return this.props.selected?.key?.split("_")[1] ?? "0";
  }

  /**
   * Copies the alignments before setting one, so the block at hand is not mutated. Spreading works
   * for a block that has none yet.
   */
  private readonly changeCurrentColumnAlign = (align: ColumnAlign): void =>
    this.setFields({ aligns: { ...this.getTable().aligns, [this.getCaretColumn()]: align } });

  protected override renderSettingParts(): ReactNode {
    const { aligns, text } = this.getTable();
    return (
      <>
        <LayoutSelect value={text} onChange={this.onLayoutChange} />
        <AlignChoice
          value={aligns?.[this.getCaretColumn()] ?? "center"}
          onChange={this.changeCurrentColumnAlign}
        />
        <Button compact onClick={() => this.setState({ showBorderDesign: true })}>
          Lines …
        </Button>
      </>
    );
  }

  protected override renderPlaceHolderAtEnd(): ReactNode {
    const { column, hLines = [], row, vLines = [] } = this.getTable();
    // The design is laid over the matrix element, which the ref holds only after the first mount.
    if (!this.state.showBorderDesign || !this.matrix.current) return null;
    return (
      <ArrayBorderDesign
        matrix={this.matrix.current}
        zoom={this.getDzContainer()}
        // Another size of the grid has other places for rules.
        key={`${row}_${column}`}
        hLines={hLines}
        vLines={vLines}
        onHLineChanged={(rules) => this.setFields({ hLines: rules })}
        onVLineChanged={(rules) => this.setFields({ vLines: rules })}
        onClose={() => this.setState({ showBorderDesign: false })}
      />
    );
  }
}
