/*
 * Works out the grid step that a move snaps to, and which entities a selection rectangle catches.
 * For the rectangle, labels and connections are first turned into temporary shapes, so that one
 * hit test covers them together with the real shapes. The hits then go back to real ids, and from
 * there to whatever is selected in their place.
 */
import type { DocZoomContainer } from "../editor-view/types.ts";
import type { Box } from "../model/records/types.ts";
import { connectionPathService } from "./arrows/connectionPathService.ts";
import { findSelectableId } from "./diagramSelection.ts";
import { entitySettings } from "./entities/entitySettings.ts";
import { labelEditorOps } from "./entities/labelEditorOps.ts";
import { shapeHitTests } from "./paths/shapeHitTests.ts";
import type { DiagramBlock, DiagramEntity, LabelRefMap, TemporaryShape } from "./types.ts";

/** What is where on the canvas. */
export const diagramPlacement = {
  /** 0 when moves don't snap to the grid. */
  getGridSizeIfSnapEnabled: (
    diagram: DiagramBlock,
    { ctrlKey }: { readonly ctrlKey?: boolean } = {},
  ): number =>
    !ctrlKey &&
    entitySettings.getSettings(diagram, "grid") &&
    entitySettings.getSettings(diagram, "textSnapToGrid")
      ? entitySettings.getSettings(diagram, "gridSize")
      : 0,

  /** What a selection rectangle catches; a member of a group stands for its group. */
  getShapeIdsIntersectWithRect(
    rect: Box,
    diagram: DiagramBlock,
    editorRef: LabelRefMap,
    baseElement: Element,
    zoom: DocZoomContainer,
  ): readonly string[] {
    const { elements, connections = [], shapes = [] } = diagram;
    const connected = connectionPathService.getIdRectMap(connections, {
      editorRef,
      editors: elements,
    });
    const candidates: readonly DiagramEntity[] = [
      ...shapes,
      ...labelEditorOps.createEditorRectShapesTemporary(elements, editorRef, baseElement, zoom),
      ...connectionPathService.createConnectionShapesTemporary(connections, connected),
    ];
    const hits = shapeHitTests.getShapesIntersectOrInsideWithRect(candidates, rect);
    // A temporary shape names the entity it stands for in realId. A real shape has none and keeps
    // its own id.
    const ids = hits.map((hit) => (hit as TemporaryShape).realId ?? hit.id);
    // Two hit members of one group both give the group's id, and the set keeps it once.
    return [...new Set(ids.map((id) => findSelectableId(diagram, id)))];
  },
};
