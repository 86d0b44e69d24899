import { modelFactory } from "../../model/records/modelFactory.ts";
import type { TabularBlock } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import type { BorderSeparation } from "./borderSeparation.ts";

export type ColumnAlign = "left" | "center" | "right";
export type TagDirection = "horizontal" | "vertical";

/** A grid of mathematics. Which of the fields it has depends on its command. */
export interface GridBlock extends TabularBlock {
  /** The opening sign of the brackets around a matrix. */
  readonly bracket?: string | undefined;
  readonly borderSeparation?: BorderSeparation | undefined;
  readonly layoutType?: string | undefined;
  /** Of an array's columns, by index; a column without one is centred. */
  readonly aligns?: Readonly<Record<string, ColumnAlign | undefined>> | undefined;
  /** The rules of an array stand before these rows and columns, or behind the last one. */
  readonly hLines?: readonly number[] | undefined;
  readonly vLines?: readonly number[] | undefined;
  /** In which order the equation tags of a displayed grid count. */
  readonly tagDirection?: TagDirection | undefined;
}

/** A new grid; cells without content are empty. */
export function createGrid(
  command: string,
  row: number,
  column: number,
  content: Readonly<Record<string, string>> = {},
): GridBlock {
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
