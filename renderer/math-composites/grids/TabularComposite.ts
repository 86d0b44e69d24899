import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { paintNearWindow } from "../../editor-view/lazy/paintNearWindow.ts";
import type { ChangeInfo } from "../../editor-view/types.ts";
import type { CompositeBlock, CursorRoute, TabularBlock } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { type TabularState, tabularRowColumnOps } from "./tabularRowColumnOps.ts";

/** In rows: a shorter one fits the window, and there watching costs more than painting. */
const longGrid = 30;

/** Of a removal that would leave nothing: the caller removes the whole block. */
interface RemovalResult {
  readonly removeSelf: true;
}

/**
 * The base of the views of all grids. The context menu and the keys of the editor find it through
 * the class "role-tabular" and change rows and columns by its operations.
 */
export abstract class TabularComposite<S extends object = object> extends CompositeBlockView<
  CompositeBlock,
  S
> {
  /** Cell editor to the key of the row that it stood in last. */
  private readonly cacheRowIds = new Map<string, string>();

  getTable(): TabularBlock {
    return this.props.data as TabularBlock;
  }

  insertRowAbove(info?: ChangeInfo, keys?: readonly string[]): void {
    this.edit((state) => tabularRowColumnOps.insertRowAbove(state, keys), info);
  }

  insertRowBelow(movesCaret = false, info?: ChangeInfo, keys?: readonly string[]): void {
    this.edit((state) => tabularRowColumnOps.insertRowBelow(state, movesCaret, keys), info);
  }

  insertColumnOnLeft(info?: ChangeInfo, keys?: readonly string[]): void {
    this.edit((state) => tabularRowColumnOps.insertColumnOnLeft(state, keys), info);
  }

  insertColumnOnRight(movesCaret = false, info?: ChangeInfo, keys?: readonly string[]): void {
    this.edit((state) => tabularRowColumnOps.insertColumnOnRight(state, movesCaret, keys), info);
  }

  removeCurrentRow(keys?: readonly string[]): RemovalResult | undefined {
    return this.edit((state) => tabularRowColumnOps.removeCurrentRow(state, keys));
  }

  removeCurrentColumn(keys?: readonly string[]): RemovalResult | undefined {
    return this.edit((state) => tabularRowColumnOps.removeCurrentColumn(state, keys));
  }

  private edit(
    change: (state: TabularState) => TabularState,
    info?: ChangeInfo,
  ): RemovalResult | undefined {
    const { onDataChanged, onSelectedChanged, selected } = this.props;
    if (!selected) return undefined;
    const next = change({ model: this.getTable(), selected });
    if (next.model.row < 1 || next.model.column < 1) return { removeSelf: true };
    batchedUpdates.in(() => {
      onDataChanged(next.model, info);
      if (next.selected !== selected) onSelectedChanged(next.selected);
    });
    return undefined;
  }

  /** Stays with a row as long as one of its cells does, so that the page keeps the drawn cells
   * when rows come and go above it. */
  protected getKeyForRow(row: number): string {
    const { column, elements } = this.getTable();
    const ids = Array.from({ length: column }, (_, index) => {
      return elements[tabularKeys.getKeyFromRowCol(row, index)]?.id;
    }).filter((id) => id !== undefined);
    const known = ids.map((id) => this.cacheRowIds.get(id)).find((key) => key !== undefined);
    const key = known ?? `n${Math.random()}`;
    for (const id of ids) this.cacheRowIds.set(id, key);
    return key;
  }

  /** Of the element of each row. */
  protected getRowRef(): typeof paintNearWindow | undefined {
    return this.getTable().row >= longGrid ? paintNearWindow : undefined;
  }

  /** The caret is in another grid that stands in one of the cells. */
  protected isTabularDescendantSelected(): boolean {
    let level: CursorRoute | undefined = this.props.selected?.selected;
    for (; level; level = level.selected) {
      if (level.key !== undefined && tabularKeys.isKeyInTabularFormat(level.key)) return true;
    }
    return false;
  }
}
