/*
 * Draws one row of the sheet: its number, counted from 1, and a cell for each text. A formula
 * shows the value that getShownValue gives for its place, while other texts show as they are. The
 * row is memoized, because a scroll or a new selection would otherwise redraw each row in sight.
 */
import { memo, type ReactNode } from "react";
import { spreadsheetColumns } from "../../renderer/plot/charts/spreadsheetColumns.ts";
import { classNames } from "../../renderer/ui/dom/classNames.ts";
import type { CellPosition } from "./cells.ts";
import type { SheetColumn } from "./SheetHistory.ts";

interface SheetRowProps {
  readonly index: number;
  readonly texts: readonly string[];
  readonly columns: readonly SheetColumn[];
  readonly isSelected: boolean;
  /** Changes whenever formulas were computed. */
  readonly revision: number;
  /**
   * Asked only for formulas. The comparison below leaves it out, so a new function alone doesn't
   * redraw a row.
   */
  readonly getShownValue: (position: CellPosition) => string;
}

export const SheetRow = memo(
  function SheetRow({
    columns,
    getShownValue,
    index,
    isSelected,
    texts,
  }: SheetRowProps): ReactNode {
    return (
      <div className="sheet-row" role="row" tabIndex={-1} style={{ top: index * rowHeight }}>
        <div className={classNames("sheet-row-name", isSelected && "selected")} data-row={index}>
          {index + 1}
        </div>
        {texts.map((text, column) => {
          const isFormula = spreadsheetColumns.isFormula(text);
          const shown = isFormula ? getShownValue({ row: index, column }) : text;
          // Number("") is 0, so without the trim test an empty cell would count as a number.
          const isNumber = shown.trim() !== "" && !Number.isNaN(Number(shown));
          return (
            <div
              // biome-ignore lint/suspicious/noArrayIndexKey: a cell is its place
              key={column}
              role="gridcell"
              tabIndex={-1}
              className={classNames(
                "sheet-cell",
                isNumber && "number",
                isFormula && shown.startsWith("#") && "error",
              )}
              style={{ width: columns[column]?.width }}
            >
              {shown}
            </div>
          );
        })}
      </div>
    );
  },
  (previous, next) =>
    previous.texts === next.texts &&
    previous.columns === next.columns &&
    previous.index === next.index &&
    previous.isSelected === next.isSelected &&
    (previous.revision === next.revision || !next.texts.some(spreadsheetColumns.isFormula)),
);

/**
 * In pixels. SheetSurface also divides scroll and pointer offsets by it, so rows must be placed
 * with this same height.
 */
export const rowHeight = 22;
