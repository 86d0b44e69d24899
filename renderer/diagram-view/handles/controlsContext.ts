import type { MouseEvent, TouchEvent } from "react";
import type { TransformedEntities } from "../../diagram/entities/selectionTransforms.ts";
import type {
  DiagramBlock,
  DiagramEntity,
  LabelRefMap,
  SubSelection,
} from "../../diagram/types.ts";
import type { DocZoomContainer } from "../../editor-view/types.ts";
import type { Point } from "../../model/records/types.ts";

/**
 * What the handles of the selection know of their diagram. They report each step of a drag, which
 * is shown, and its end, when the diagram commits what it shows.
 */
export interface ControlsContext {
  /** As it was before the drag. */
  readonly diagramModel: DiagramBlock;
  readonly refMap: LabelRefMap;
  readonly subSelection: SubSelection | undefined;
  readonly getDzContainer: () => DocZoomContainer;
  readonly getRootElement: () => Element | null;
  readonly onEntityMoving: (entity: DiagramEntity) => void;
  readonly onEntitiesChanging: (changed: TransformedEntities) => void;
  /** With an entity that takes the place of the one shown last. */
  readonly onEntityMoved: (entity?: DiagramEntity) => void;
  readonly onSnapPoint: (point: Point | undefined) => void;
  readonly onSubSelectionChanged: (subSelection: SubSelection | undefined) => void;
  /** Keeps the press from the editor, which would place its caret. */
  readonly claimPress: (event: MouseEvent | TouchEvent) => void;
  /** For a press that was no drag: false when it wasn't on a label that can be selected. */
  readonly selectLabelBelow?: (() => boolean) | undefined;
}
