/*
 * Renders one `td` of a table from the cell's editor record: its style comes from `getCellStyle`,
 * its content from `renderArea`, with an `sbd` div on top that knows whether the cell is in the
 * last row or column. `memo` compares the props one by one, so the parent has to pass the same
 * functions again for an unchanged cell to be skipped. After each render the `td` is handed to
 * `onDrawn`.
 */
import { type CSSProperties, memo, type ReactNode, useLayoutEffect, useRef } from "react";
import type { DiagramTextInfo } from "../../editor-view/types.ts";
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import {
  type CellSide,
  defaultCellPadding,
  type TableCellStyle,
} from "../../model/tables/tableBlock.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { cellBorderInfo } from "./cellBorderInfo.ts";

interface TableCellProps {
  readonly editor: EditorModel;
  readonly row: number;
  readonly column: number;
  readonly isLastRow: boolean;
  readonly isLastColumn: boolean;
  readonly defaultBorderColor: string;
  /** Draws the cell's area, always by the newest props of the table. */
  readonly renderArea: (row: number, column: number) => ReactNode;
  readonly onDrawn: (cell: HTMLElement) => void;

  // What else the area depends on
  readonly selected: CursorRoute | undefined;
  /**
   * Like `selected`, this and the two fields below are not read by the component. They are props
   * so that `memo` sees them change and lets the area be drawn again.
   */
  readonly fontSizeRatio: number;
  readonly dgTextInfo: DiagramTextInfo | undefined;
  readonly textDecoration: string | undefined;
}

/** Drawn anew only for its own changes: a letter typed into a large table costs one cell. */
export const TableCell = memo(function TableCell(props: TableCellProps): ReactNode {
  const { column, defaultBorderColor, editor, isLastColumn, isLastRow, renderArea, row } = props;
  const cell = useRef<HTMLTableCellElement>(null);
  // Without a dependency list this runs after each render of the cell, not just the first, and
  // before the browser paints, so changes that `onDrawn` makes to the element don't flicker.
  useLayoutEffect(() => {
    if (cell.current) props.onDrawn(cell.current);
  });
  return (
    <td
      ref={cell}
      data-rindex={row}
      data-cindex={column}
      rowSpan={editor.rowSpan}
      colSpan={editor.colSpan}
      style={getCellStyle(editor.style, defaultBorderColor)}
    >
      {renderArea(row, column)}
      <div
        className={classNames("sbd no-print", isLastRow && "sbd-lr", isLastColumn && "sbd-lc")}
      />
    </td>
  );
});

/**
 * A side missing from `borders` gives undefined, and React then sets no border there. With
 * `style.border` 5, only left (1) and right (4) are drawn; with no style at all, the four sides
 * become 1px solid in the default colour.
 */
function getCellStyle(style: TableCellStyle | undefined, defaultColor: string): CSSProperties {
  const { borders } = cellBorderInfo.getBorderInfo(style, defaultColor);
  const border = (side: CellSide): string | undefined => {
    const drawn = borders[side];
    return (
      drawn &&
      `${drawn.thickness}px ${drawn.borderType} ${colorUtils.getHtmlColor(drawn.borderColor)}`
    );
  };
  return {
    padding: `${style?.padding ?? defaultCellPadding}em`,
    ...(style?.backgroundColor && colorUtils.getGroundStyle(style.backgroundColor)),
    verticalAlign: style?.["v-align"],
    borderLeft: border("left"),
    borderTop: border("top"),
    borderRight: border("right"),
    borderBottom: border("bottom"),
  };
}
