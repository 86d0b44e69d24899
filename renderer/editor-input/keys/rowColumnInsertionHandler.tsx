/*
 * Draws an indicator over the editor and turns what is chosen there into edits of the table around
 * the caret. Showing asks the target to render this handler, and closing ends that. A choice
 * inserts at once, while writing on moves the caret or ends the row.
 */
import type { ReactNode } from "react";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import { getController } from "../editorContainerController.ts";
import type { RowColumnView } from "../types.ts";
import { environmentSteps } from "./environmentSteps.ts";
import { type InsertionSide, RowColumnInsertionIndicator } from "./RowColumnInsertionIndicator.tsx";

/** Enter in a matrix: shows where a row or column can be inserted, and inserts it. */
export class RowColumnInsertionHandler extends EditorHandler {
  show = (): void => this.target.requestRender(this);

  render(): ReactNode {
    return (
      <RowColumnInsertionIndicator
        editor={this.target}
        rowOnly={this.target.getContainerModel().isPlotCasesSelected()}
        onSelect={this.handleSelect}
        onWriteOn={this.writeOn}
        onClose={this.handleClose}
      />
    );
  }

  /**
   * An arrow function keeps `this` when the indicator calls it. The table is looked up anew for
   * each choice, from the cursor position of that moment; without one, nothing is inserted.
   */
  private readonly handleSelect = (side: InsertionSide): void => {
    const { cursorPos } = this.target.getContainerModel();
    const table =
      cursorPos && (editAreaDom.findTabularComponentInstance(cursorPos) as RowColumnView);
    // The indicator stays open, with the focus.
    const info = { focusAcquired: true };
    if (side === "left") table?.insertColumnOnLeft?.(info);
    else if (side === "right") table?.insertColumnOnRight?.(true, info);
    else if (side === "top") table?.insertRowAbove?.(info);
    else table?.insertRowBelow?.(true, info);
  };

  private readonly writeOn = (isInserted: boolean): void => {
    const { target } = this;
    const cm = target.getContainerModel();
    const start = isInserted ? environmentSteps.findRowStart(cm) : undefined;
    // After an insertion with no row start found, neither branch runs: `endRow` is only for when
    // nothing was inserted.
    if (start) target.setSelected(start);
    else if (!isInserted) target.handleResult(getController(target).endRow(cm));
  };

  private readonly handleClose = (): void => this.target.closeRender(this);
}
