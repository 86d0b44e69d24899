import type { Block, CompositeBlock, LineModel, TabularBlock } from "../records/types.ts";
import { tableOps } from "../tables/tableOps.ts";
import { tabularKeys } from "../tables/tabularKeys.ts";
import { alignRelations } from "./selectedRows.ts";

/** Of equations below each other, each has a cell in `\gather`, and two in `\align`. */
export const equationRows = {
  /** The keys of the cells that make one equation with the given one; nothing in other blocks. */
  findCells(block: Block, key: string): readonly string[] | undefined {
    const isGrid = /^\\(align|gather)(ed)?$/.test(block.text);
    if (!isGrid || !tabularKeys.isKeyInTabularFormat(key)) return undefined;
    const { row, column } = tabularKeys.getTabularCellIndexFromKey(key);
    const left = column - (column % 2);
    return isAligned(block)
      ? [left, left + 1].map((index) => tabularKeys.getKeyFromRowCol(row, index))
      : [key];
  },

  /** By the id of one of its lines. */
  findCellsOfLine(block: Block, id: string): readonly string[] | undefined {
    if (block.type !== "composite") return undefined;
    const cell = Object.entries(block.elements).find(([, editor]) =>
      editor?.lines.some((line) => line.id === id),
    );
    return cell && equationRows.findCells(block, cell[0]);
  },

  read: ({ elements }: CompositeBlock, cells: readonly string[], line = 0): readonly Block[] =>
    cells.flatMap((key) => elements[key]?.lines[line]?.blocks ?? []),

  /** A value without a relation stands where the right sides are, if there are any. */
  insertBelow(grid: TabularBlock, cells: readonly string[], line: LineModel): TabularBlock {
    const sides = (isAligned(grid) && alignRelations([line])[0]) || [line];
    const written = cells.filter((key) => equationRows.read(grid, [key]).length > 0);
    const column = sides.length < cells.length ? written.slice(-sides.length) : cells;
    const keys = column.map(tabularKeys.nextRowFormKey);
    const grown = tableOps.insertNewRowBelow(grid, cells[0] ?? "0_0");
    return tableOps.modifyEditors(grown, keys, (cell, key) => ({
      ...cell,
      lines: sides.slice(keys.indexOf(key), keys.indexOf(key) + 1),
    }));
  },
};

const isAligned = ({ text }: Block): boolean => text.startsWith("\\align");
