/*
 * Computes what dragging the selected entities makes of a diagram. prepareMove runs once at the
 * start and gathers what stays the same during the drag: the entities, the box around them, what
 * they may snap to and, when duplicating, a diagram with copies. moveStep then takes this together
 * with the pointer's whole distance from the press and returns a moved diagram, keeping nothing
 * between calls.
 */
import { diagramClipboard } from "../diagram/diagramClipboard.ts";
import { diagramPlacement } from "../diagram/diagramPlacement.ts";
import { entityBounds } from "../diagram/entities/entityBounds.ts";
import { entityClassifier } from "../diagram/entities/entityClassifier.ts";
import { type MoveResult, moveEntities } from "../diagram/entities/entityMoving.ts";
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import { SelectionCarrier } from "../diagram/entities/SelectionCarrier.ts";
import type {
  DiagramBlock,
  DiagramEntity,
  LabelRefMap,
  ShapeEntity,
  ZoomInfo,
} from "../diagram/types.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { modelSerializer } from "../model/records/modelSerializer.ts";
import type { Box, Point } from "../model/records/types.ts";

/** A drag of the selection. Each step is computed anew from how everything stood before it. */
export interface EntityMove {
  /**
   * The copies when duplicating, otherwise the selected entities. They belong to the diagram in
   * copy, or without one to the diagram that prepareMove was given.
   */
  readonly entities: readonly DiagramEntity[];
  /** The diagram with copies of what was selected, which move in its place. */
  readonly copy: DiagramBlock | undefined;
  readonly gridSize: number;
  /**
   * Empty unless a single shape or label is dragged and the setting for snapping to other shapes
   * is on.
   */
  readonly otherShapes: readonly ShapeEntity[];
  readonly groupBox: Box;
}

/** Nothing when nothing is selected. */
export function prepareMove(
  diagram: DiagramBlock,
  carrier: SelectionCarrier,
  editorRef: LabelRefMap,
  duplicate: boolean,
): EntityMove | undefined {
  const selected = carrier.getSelectedEntities();
  const [single, ...others] = selected;
  if (!single) return undefined;
  // Measured on the originals, which also fits the copies, as they are merged in at the same
  // position.
  const groupBox = entityBounds.getFromEntities(selected, { editorRef, editors: diagram.elements });
  // Several entities dragged together don't snap to other shapes, but the grid and the guides
  // still apply to them.
  const snapsToShapes =
    others.length === 0 &&
    (entityClassifier.isGeneralShape(single) || entityClassifier.isDiagramEditor(single)) &&
    entitySettings.getSettings(diagram, "snapToOtherShapes");
  const duplicated = duplicate
    ? duplicateSelectedEntities(diagram, carrier.selectedIdSet())
    : undefined;
  return {
    entities: duplicated?.entities ?? selected,
    copy: duplicated?.diagram,
    gridSize: diagramPlacement.getGridSizeIfSnapEnabled(diagram),
    otherShapes: snapsToShapes ? (diagram.shapes ?? []).filter((shape) => shape !== single) : [],
    groupBox,
  };
}

interface MoveCircumstances {
  /** Nothing snaps. */
  readonly isCtrl: boolean;
  /**
   * Switches off the guides alone; the grid and the other shapes still attract.
   */
  readonly ignoresGuides: boolean;
  readonly refMap: LabelRefMap;
  readonly zoom: ZoomInfo;
}

/** The diagram when the pointer is that far from the press. */
export function moveStep(
  diagram: DiagramBlock,
  { copy, entities, gridSize, groupBox, otherShapes }: EntityMove,
  delta: Point,
  { ignoresGuides, isCtrl, refMap, zoom }: MoveCircumstances,
): MoveResult {
  // A diagram may have no guides of its own, so both lists fall back to empty ones.
  const { horizontalGuides = [], verticalGuides = [] } = diagram;
  // With a grid of 10, isCtrl gives a grid size of 0 and empty lists for shapes and guides, while
  // ignoresGuides alone keeps the 10 and the shapes.
  const hasGuides = !isCtrl && !ignoresGuides;
  const snapping = {
    shapesToSnap: isCtrl ? [] : otherShapes,
    snapToGridSize: isCtrl ? 0 : gridSize,
    groupBox,
    vGuidesToSnap: hasGuides ? verticalGuides : [],
    hGuidesToSnap: hasGuides ? horizontalGuides : [],
    editorGuideSnapInfo: { refMap },
  };
  // The delta counts from the press, so it has to be applied to the diagram as it was then. Steps
  // of 5 and then 8 end at 8 when nothing snaps; starting from the previous step's result would
  // give 13.
  return moveEntities(copy ?? diagram, entities, delta, snapping, zoom);
}

/**
 * Copies by the way of the clipboard: the selection is extracted as a diagram of its own, cloned
 * and merged back into the full one.
 */
function duplicateSelectedEntities(diagram: DiagramBlock, ids: ReadonlySet<string>) {
  const part = diagramClipboard.extractSelectedEntities(diagram, ids);
  // A clone has fresh ids for everything.
  const lines = [modelFactory.createLineFromBlocks(modelSerializer.cloneBlocks([part]))];
  const route = { lineIndex: 0, charIndex: 0, controlled: true };
  const merged = diagramClipboard.mergeLines(lines, diagram, route, { keepPosition: true });
  // A new carrier is needed because the old one knows the originals. This one finds the copies in
  // the merged diagram, so the drag moves them and leaves the originals in place.
  const copies = new SelectionCarrier(merged.block, merged.selected);
  return { diagram: merged.block, entities: copies.getSelectedEntities() };
}
