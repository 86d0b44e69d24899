import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditorModel, TableRuleLine } from "../../model/records/types.ts";
import type { TableBlock } from "../../model/tables/tableBlock.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";

type Rules = readonly (TableRuleLine | null | undefined)[];

/** A `\latex-table` as documents store it. Widths are centimetres. */
export interface LatexTableBlock extends TableBlock {
  /** From the top edge to the bottom edge, so one more than there are rows. */
  readonly hLines?: Rules | undefined;
  readonly vLines?: Rules | undefined;
  /** The width in pixels that "full-width" stands for in the border designer. */
  readonly ___designedWidth?: number | undefined;
}

interface LatexTableContent
  extends Pick<LatexTableBlock, "hLines" | "vLines" | "tableWidth" | "columnWidths"> {
  readonly cells?: Readonly<Record<string, Partial<EditorModel>>>;
}

const fullRule: TableRuleLine = { nOfLines: 1 };

/** A new table with empty cells, and a rule at every line that isn't given. */
export function createLatexTable(
  row: number,
  column: number,
  { cells = {}, ...fields }: LatexTableContent = {},
): LatexTableBlock {
  const range = { minRow: 0, minCol: 0, maxRow: row - 1, maxCol: column - 1 };
  const editors = tabularKeys
    .getKeysOfRange(range)
    .map((key) => [key, { ...modelFactory.createEmptyEditor(), ...cells[key] }]);
  return {
    ...modelFactory.createComposite("\\latex-table"),
    elements: Object.fromEntries(editors),
    row,
    column,
    hLines: Array.from({ length: row + 1 }, () => fullRule),
    vLines: Array.from({ length: column + 1 }, () => fullRule),
    ...fields,
  };
}

/** A rule is either drawn in full or in sections. */
export function getSafeLineInfo(lines: Rules | undefined, index: number): TableRuleLine {
  const line = lines?.[index] ?? {};
  return line.borders && line.nOfLines ? { ...line, nOfLines: undefined } : line;
}
