/*
 * Draws the rows of a plot's piecewise function and lets the user choose the sign in each
 * condition. The base class supplies the grid and its cells; this one puts the word "if" and a
 * select box between them. The chosen sign is read from and written to the editor in column 0 of
 * the row, so it travels with that editor through every change of the model.
 */
import type { ReactNode } from "react";
import type { EditorModel } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { BracketMatrix } from "./BracketMatrix.tsx";

export type Comparison = "<" | ">" | "=" | "≤" | "≥" | "≠";

const comparisons = (["<", ">", "=", "≤", "≥", "≠"] as const).map((sign) => ({
  key: sign,
  value: sign,
}));

const signFont = { fontFamily: "Asana-Math, Asana" };

/** The pieces of a function in a plot: a value, and the comparison for which it holds. The sign of
 * the comparison belongs to the editor of the value. */
export class PlotCases extends BracketMatrix {
  protected override renderRowContent(row: number): ReactNode {
    const { column } = this.getTable();
    // With three columns a row reads: cell 0, "if", cell 1, sign, cell 2. With two columns there
    // is no sign, and with one no "if" either.
    return Array.from({ length: column }, (_, index) => [
      index === 1 && (
        <td className="non-select plot-case-if" key="if">
          if
        </td>
      ),
      index === 2 && (
        <td className="non-select" key="compare">
          {this.renderComparison(row)}
        </td>
      ),
      this.renderColumn(row, index),
    ]);
  }

  private renderComparison(row: number): ReactNode {
    return (
      // A press on it doesn't move the caret.
      <span onMouseDown={pointerEvents.onMouseDownStopPropagation}>
        <SelectBox<Comparison>
          data={comparisons}
          value={this.getComparison(row)}
          width={30}
          title="Comparison"
          standoutOnHover
          hideCaret
          selectBoxStyle={{ ...signFont, height: 15, cursor: "pointer" }}
          inputStyle={{ ...signFont, fontSize: 17, lineHeight: "0.9em", color: "black" }}
          itemsStyle={{ ...signFont, fontSize: 17 }}
          onChange={(value) => this.handleComparisonChanged(row, value)}
        />
      </span>
    );
  }

  private getValueCell(row: number) {
    const key = tabularKeys.getKeyFromRowCol(row, 0);
    return { key, editor: this.props.data.elements[key] as ValueEditor | undefined };
  }

  /**
   * Editors without a stored sign, and rows without an editor, show ">".
   */
  getComparison = (row: number): Comparison => this.getValueCell(row).editor?.comparison ?? ">";

  handleComparisonChanged(row: number, comparison: Comparison): void {
    // Replaces the editor by a copy with the new sign and keeps its other fields. Without an
    // editor in column 0 the choice is dropped.
    const { editor, key } = this.getValueCell(row);
    if (editor) this.setElement(key, { ...editor, comparison } as ValueEditor);
  }

  protected override hasSettings(): boolean {
    return false;
  }
}

export interface ValueEditor extends EditorModel {
  readonly comparison?: Comparison | undefined;
}
