import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import type { EditorModel } from "../../model/records/types.ts";
import { cellNeighbours } from "../../model/tables/cellNeighbours.ts";
import {
  type CellBorders,
  type CellSide,
  defaultCellPadding,
  type TableBlock,
  type TableCellStyle,
} from "../../model/tables/tableBlock.ts";
import { type Mixable, mixedValues } from "./mixedValues.ts";

/** What the settings dialog shows and changes of a cell. */
type CellLook = Pick<TableCellStyle, "borders" | "padding" | "backgroundColor">;
/** Of several cells. */
export type CommonLook = Exclude<Mixable<CellLook>, symbol>;

const plainBorder = { thickness: 1, borderType: "solid" } as const;
const plainBorders = {
  left: plainBorder,
  top: plainBorder,
  right: plainBorder,
  bottom: plainBorder,
};

/** The cells on each side of a cell, and their side on the edge that they share with it. */
const sharedEdges = [
  { side: "left", facing: "right", findCells: cellNeighbours.getLeftAvailableCellKeys },
  { side: "top", facing: "bottom", findCells: cellNeighbours.getAboveAvailableCellKeys },
  { side: "right", facing: "left", findCells: cellNeighbours.getRightAvailableCellKeys },
  { side: "bottom", facing: "top", findCells: cellNeighbours.getBelowAvailableCellKeys },
] as const satisfies readonly { side: CellSide; facing: CellSide; findCells: unknown }[];

/** The settings that several cells have in common, and how they are put back into them. */
export const cellStyles = {
  getCommonLook({ elements }: TableBlock, keys: readonly string[]): CommonLook {
    const shown = keys.flatMap((key) => elements[key] ?? []).filter(({ hidden }) => !hidden);
    return mixedValues.specificValue(mixedValues.mixArr(shown.map(getLook)), {});
  },

  /** An edge between two cells shows only one of their borders, so both get the same. */
  applyLook(table: TableBlock, keys: readonly string[], look: CommonLook): TableBlock {
    const borders = mixedValues.specificValue(look.borders, undefined);
    return keys.reduce((changed, key) => {
      const next = mergeStyle(changed, key, look);
      // A covered cell has its edges inside the merged one.
      if (next.elements[key]?.hidden || !borders) return next;
      return sharedEdges.reduce(
        (result, { side, facing, findCells }) =>
          findCells(key, result).reduce(
            (neighbours, neighbour) =>
              mergeStyle(neighbours, neighbour, { borders: { [facing]: borders[side] } }),
            result,
          ),
        next,
      );
    }, table);
  },
};

function getLook({ style }: EditorModel): CellLook {
  if (!style) return { borders: plainBorders, padding: defaultCellPadding };
  const { borders, padding, backgroundColor } = style as TableCellStyle;
  // A side that one cell lacks would otherwise count as equal to that of the others.
  return { borders: { ...plainBorders, ...borders }, padding, backgroundColor };
}

function mergeStyle(
  table: TableBlock,
  key: string,
  look: CommonLook | { readonly borders: Mixable<CellBorders> },
): TableBlock {
  const cell = table.elements[key];
  if (!cell) return table;
  const style = mixedValues.merge<TableCellStyle>(
    (cell.style ?? {}) as TableCellStyle,
    look as Mixable<TableCellStyle>,
  );
  mixedValues.verifyObjectClean(style);
  return immutableUpdate.setFromProps(table, ["elements", key, "style"], style);
}
