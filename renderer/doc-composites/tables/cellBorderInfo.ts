import type { ColorValue } from "../../model/records/types.ts";
import type { BorderStyle, CellSide, TableCellStyle } from "../../model/tables/tableBlock.ts";

type ResolvedBorder = Required<BorderStyle>;

const sideBits: Readonly<Record<CellSide, number>> = { left: 1, top: 2, right: 4, bottom: 8 };
const allSides = 15;

/** Which sides of a cell are drawn, and how. */
export const cellBorderInfo = {
  getBorderInfo(
    style: TableCellStyle | undefined,
    defaultColor: ColorValue,
  ): { readonly borders: { readonly [side in CellSide]?: ResolvedBorder } } {
    const drawn = style?.border ?? allSides;
    const borders = Object.entries(sideBits)
      .filter(([, bit]) => drawn & bit)
      .map(([side]) => {
        const border = style?.borders?.[side as CellSide];
        return [side, cellBorderInfo.getBorderStyleOrDefault(border, defaultColor)];
      });
    return { borders: Object.fromEntries(borders) };
  },

  /** A side without a colour takes the default one, which can be seen in both themes. */
  getBorderStyleOrDefault: (
    style: BorderStyle | undefined,
    defaultColor: ColorValue,
  ): ResolvedBorder => ({
    borderColor: style?.borderColor ?? defaultColor,
    borderType: style?.borderType ?? "solid",
    thickness: style?.thickness ?? 1,
  }),
};
