/*
 * Inserts a diagram for a kind of plot, chosen in a dialog or given by the caller.
 * showPlotSelection either inserts at once or stores the kind and requests a render, which shows
 * the dialog with that kind selected. A choice closes the dialog first and then takes the same way
 * through insert.
 */
import type { ReactNode } from "react";
import { getController } from "../../editor-input/editorContainerController.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { FloorHandlers, HandlersOf } from "../../editor-view/editor/handlers.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { itemSymbolInfoFactory } from "./itemSymbolInfoFactory.ts";
import { PlotTypeSelectDialog } from "./PlotTypeSelectDialog.tsx";
import type { PlotKind } from "./types.ts";

/** Inserts diagrams that hold a plot, a chart or a commutative diagram. */
class PlotSelectionHandler extends EditorHandler {
  private kind: PlotKind | undefined;

  /** Asks for the kind, unless it is to be inserted directly. */
  readonly showPlotSelection = (kind?: PlotKind, direct = false): void => {
    // Without a kind there is nothing to insert, so the dialog opens even when direct is set.
    if (kind && direct) {
      this.insert(kind);
      return;
    }
    // Set at each opening, also to undefined, so that an earlier kind isn't preselected again.
    this.kind = kind;
    this.target.requestRender(this);
  };

  private readonly close = (): void => this.target.closeRender(this);

  private readonly select = (kind: PlotKind): void => {
    this.close();
    this.insert(kind);
  };

  /** Once the dialog has given the focus back. */
  private insert(kind: PlotKind): void {
    scheduler.next(() => {
      const { target } = this;
      // Read inside the callback, so the selection is the one at that moment. The matches come in
      // document order, and the last text line among them is used. Without an editor element the
      // list is empty and nothing is inserted.
      const lines = target.getEditorHtmlElement()?.querySelectorAll("line.selected") ?? [];
      // In a formula the diagram goes behind it.
      const line = [...lines].findLast(editAreaDom.isTextEditLine)?.parentElement;
      if (!line) return;
      const width = zoomRectGeometry.getBCWidth(line, target.getDocZoomContainer());
      const info = itemSymbolInfoFactory.get(kind, width);
      if (!info) return;
      target.handleResult(
        getController(target).handleBySymbolInfo(info, target.getContainerModel()),
      );
    });
  }

  render(): ReactNode {
    return (
      <PlotTypeSelectDialog selectedItem={this.kind} onSelect={this.select} onClose={this.close} />
    );
  }
}

/**
 * Using satisfies checks the handlers but keeps their exact type, which the declaration below
 * passes on to AllEditorHandlers.
 */
export const plotHandlers = {
  plotSelectionHandler: (editor) => new PlotSelectionHandler(editor),
} satisfies FloorHandlers;

declare module "../../editor-view/editor/handlers.ts" {
  interface AllEditorHandlers extends HandlersOf<typeof plotHandlers> {}
}
