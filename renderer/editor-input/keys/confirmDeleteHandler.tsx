/*
 * Keeps no mark of its own: each call reads `confirmDeleted` from the editor's state, to draw the
 * overlay or to switch a table's mark between row and column. The removal itself doesn't happen
 * here.
 */
import type { ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { ConfirmDeleteOverlay } from "./ConfirmDeleteOverlay.tsx";

/**
 * Shows what a first Backspace or Delete has marked in the editor's state. The second one removes
 * it; everything else that the user does takes the mark away.
 */
export class ConfirmDeleteHandler extends EditorHandler {
  override readonly isForReaders = false;
  isConfirmDeleteWithTabular(): boolean {
    const { confirmDeleted } = this.getState();
    // Only the last level of the route counts. Without a key there the composite is marked as a
    // whole, and the answer is false, even inside a table's cell.
    const key = confirmDeleted && modelQueries.findLeafSelected(confirmDeleted).key;
    return Boolean(key && tabularKeys.isKeyInTabularFormat(key));
  }

  requestConfirmDeleteTabularToggleRowColumn(): void {
    const { confirmDeleted } = this.getState();
    if (this.deactivated || !confirmDeleted) return;
    if (this.target.getContainerModel().isPlotCasesSelected()) return;
    const { columnDeleteSelected } = modelQueries.findLeafSelected(confirmDeleted);
    // A mark without the flag means a row, so the first switch turns it to the column. The route
    // to the cell stays.
    const change = { columnDeleteSelected: !columnDeleteSelected };
    this.setState({ confirmDeleted: modelQueries.changeLeafSelected(confirmDeleted, change) });
  }

  render(): ReactNode {
    const { confirmDeleted } = this.getState();
    if (this.deactivated || !confirmDeleted) return null;
    const cm = this.target.getContainerModel();
    return (
      <ConfirmDeleteOverlay
        editor={this.target}
        confirmDeleteInfo={confirmDeleted}
        isTabular={cm.quickRowColumnInsertionSupport()}
        rowOnly={cm.isPlotCasesSelected()}
      />
    );
  }
}
