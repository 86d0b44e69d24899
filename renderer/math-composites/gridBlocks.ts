/*
 * Builds a tabular block with an editor for each cell, where `content` uses the same keys as the
 * cells.
 */
import { modelFactory } from "../model/modelFactory.ts";
import { tabularKeys } from "../model/tabularKeys.ts";
import type { TabularBlock } from "../model/types.ts";

/** A new grid; cells without content are empty. */
export function createGrid(
  command: string,
  row: number,
  column: number,
  content: Readonly<Record<string, string>> = {},
): TabularBlock {
  // The bounds are inclusive: 2 rows and 3 columns give maxRow 1 and maxCol 2, so six cells.
  const range = { minRow: 0, minCol: 0, maxRow: row - 1, maxCol: column - 1 };
  const cells = tabularKeys
    .getKeysOfRange(range)
    .map((key) => [key, modelFactory.createEditorWith(content[key])]);
  return {
    ...modelFactory.createComposite(command),
    elements: Object.fromEntries(cells),
    row,
    column,
  };
}
