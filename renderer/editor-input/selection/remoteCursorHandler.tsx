/*
 * Passes the cursors of the other parties to a mounted layer that draws them, and hands what they
 * have selected inside diagrams to the diagrams themselves. New cursors go to the layer first,
 * since the diagram step reads the parties and the drawn cursors back from it. The set of diagrams
 * that got a selection is kept from one call to the next, so that those left out the next time can
 * be told to drop theirs. Outside of collaboration mode the layer isn't rendered, and updates that
 * arrive without a layer are ignored.
 */
import type { ReactNode } from "react";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { Party, RemoteCursor, ZoomPos } from "../../editor-view/types.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { collaboratorColorPalette } from "./collaboratorColorPalette.ts";
import { findDiagramAround, RemoteCursorLayer } from "./RemoteCursorLayer.tsx";

/** What another person has selected in a diagram. */
interface RemoteDiagramSelection {
  readonly siteId: number;
  readonly siteName: string;
  readonly color: string;
  /** The selected entities. */
  readonly ids: readonly string[];
  /**
   * The whole route from the root of the document, not cut down to the part inside the diagram.
   */
  readonly rootSelected: CursorRoute;
  readonly eRootSelected?: CursorRoute | undefined;
}

/** The view of a diagram, which draws those selections itself. */
interface DiagramView {
  remoteSelect(selections: readonly RemoteDiagramSelection[]): void;
  unsetRemote(): void;
}

/** Shows where the others are while a document is edited together. */
export class RemoteCursorHandler extends EditorHandler {
  private layer: RemoteCursorLayer | null = null;
  /** The diagrams that show a selection. */
  private selectedDiagrams: ReadonlySet<unknown> = new Set();

  render(): ReactNode {
    const { target } = this;
    if (!target.inColMode()) return null;
    const isZoomed = (target.props.docZoomPercentage ?? 100) !== 100;
    return <RemoteCursorLayer ref={this.setLayer} editor={target} isZoomed={isZoomed} />;
  }

  private readonly setLayer = (layer: RemoteCursorLayer | null): void => {
    this.layer = layer;
  };

  setRemoteCursors(parties: readonly Party[], cursors: readonly RemoteCursor[]): void {
    if (!this.layer) return;
    this.layer.setRemoteCursors(parties, cursors);
    this.selectInDiagrams(this.layer);
  }

  /** Fresh routes come with the next answer of the others; until then the last ones have to do. */
  processUpdateRemoteCursorPositions(): void {
    const { layer, target } = this;
    const siteIds = layer?.getSiteIds();
    if (!layer || !siteIds?.length) return;
    layer.placeAnew();
    target.props.onColEvent?.({ type: "remote-cursor-reposition", siteIds });
  }

  notifyMainSelectedPosition(position: ZoomPos | undefined, isControlled: boolean): void {
    // A controlled position is passed on as none.
    this.layer?.notifyMainSelectedPosition(isControlled ? undefined : position);
  }

  clear(): void {
    this.layer?.clear();
    // Goes over the editor's diagrams and not just the remembered ones, so nothing depends on the
    // set being complete.
    for (const diagram of this.target.diagrams) (diagram as DiagramView).unsetRemote();
    this.selectedDiagrams = new Set();
  }

  private selectInDiagrams(layer: RemoteCursorLayer): void {
    const { diagrams } = this.target;
    const names = new Map(layer.getParties().map((party) => [party.siteId, party.displayName]));
    const selections = new Map<unknown, RemoteDiagramSelection[]>();
    for (const { position, remoteCursor } of layer.getDrawnCursors()) {
      const diagram = editAreaDom.viewOf(findDiagramAround(position.attachGeoPosElement));
      // The caret may stand outside of a diagram, or in one that this editor doesn't list; such a
      // cursor is left to the layer.
      if (!diagrams.has(diagram)) continue;
      const { extendedSelected, selected, siteId } = remoteCursor;
      const selection = {
        siteId,
        siteName: names.get(siteId) ?? "Unknown",
        color: collaboratorColorPalette.generate(siteId),
        ids: modelQueries.findLeafSelected(selected).controlSelectedInfo?.selectedIds ?? [],
        rootSelected: selected,
        eRootSelected: extendedSelected,
      };
      // Gathered per diagram, because remoteSelect is called once with the full list: two people
      // in one diagram make one call with two selections.
      selections.set(diagram, [...(selections.get(diagram) ?? []), selection]);
    }
    for (const diagram of this.selectedDiagrams) {
      // With A and B remembered and B and C selected now, A is unset while B and C get their new
      // lists. A diagram that has left the editor since then is skipped.
      if (diagrams.has(diagram) && !selections.has(diagram)) (diagram as DiagramView).unsetRemote();
    }
    for (const [diagram, list] of selections) (diagram as DiagramView).remoteSelect(list);
    this.selectedDiagrams = new Set(selections.keys());
  }
}
