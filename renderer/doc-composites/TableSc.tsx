/*
 * Defines the table symbol: its menu entry with a drawn icon, the view it uses and the block it
 * inserts. The model is built from the row and column counts asked for, with an empty editor for
 * each cell.
 */
import { modelFactory } from "../model/modelFactory.ts";
import { tabularKeys } from "../model/tabularKeys.ts";
import type { TabularBlock } from "../model/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { Table } from "./Table.tsx";

/** A table of text. */
export class TableSc extends CustomSymbolComponent {
  readonly isHeavy = true;
  getViewComponent = () => Table;
  getLatexName = (): string => "\\table";

  getSymbolInfo = (): SymbolInfo => ({
    type: "composite",
    names: ["\\table"],
    searchText: "\\table",
    height: 30,
    insertInTextModeOnly: true,
    renderSymbol: () => (
      <svg width="19" height="15" viewBox="0 0 19 15" fill="none" stroke="currentColor" aria-hidden>
        <path d="M3.5 1.5h12v12h-12zM3.5 5.5h12M3.5 9.5h12M7.5 1.5v12M11.5 1.5v12" />
      </svg>
    ),
  });

  override getModel(info?: SymbolInfo): TabularBlock {
    // A count that is missing or 0 becomes 3, so a table never starts without cells for that
    // reason.
    const row = info?.row || 3;
    const column = info?.column || 3;
    // The bounds are inclusive, hence the minus one: 3 rows and 3 columns run from 0 to 2 each.
    const keys = tabularKeys.getKeysOfRange({
      minRow: 0,
      minCol: 0,
      maxRow: row - 1,
      maxCol: column - 1,
    });
    // Each key gets an editor made for it alone, so that cells don't share one object.
    const elements = keys.map((key) => [key, modelFactory.createEmptyEditor()]);
    return {
      ...modelFactory.createComposite("\\table"),
      elements: Object.fromEntries(elements),
      row,
      column,
    };
  }
}
